/*
 * Drives the menu through fixed scripts of steps and waits, and takes a picture at each stop. The
 * tours are coroutines of one pattern: hold a KeptGame to the end, wait for the menu to settle,
 * close what is open, then let an Album pace the pictures. They return their faults, which go to
 * TourEnd::Of. HomeCommands ties them to words; an Open that answers true has taken the menu over,
 * while false leaves it to go on as usual.
 */
#include "Trials/Tours/HomeTours.h"

#include <array>
#include <optional>

#include "Base/Files.h"
#include "Base/Text.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Race/Element.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Phone.h"
#include "Kit/PointerTap.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/AutoTest.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/DebugShot.h"
#include "Services/ElementThemes.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "Trials/KeptGame.h"
#include "Trials/Previews/SampleCall.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Story/StoryMapScreen.h"

namespace Tornik::UI
{
using Core::Element;

namespace
{
// One picture after the other, each after so many milliseconds.
class Album
{
public:
    // Keeps a view of the name, so the text has to outlive the album; the tours pass literals.
    Album(MenuContext& menu, std::string_view name) : _menu(menu), _name(name) {}

    // Waits for the saving as well, so that the next step can't change the screen under the
    // picture. "home" and "01-left" become "home-01-left.png".
    Task<> Shot(std::int64_t ms, std::string_view what) const
    {
        co_await After(*_menu.Root, ms);
        co_await Services::SaveShot(std::string(_name) + "-" + std::string(what) + ".png");
    }

private:
    MenuContext& _menu;
    std::string_view _name;
};

// Without a world the place stays as it is. A menu without sets or a mascot skips those steps and
// still gets its pictures.
Task<TourEnd::Faults> ShowCleanHome(MenuContext& menu, Element who, std::optional<std::int32_t> world)
{
    const KeptGame kept;
    const Album album(menu, "home");
    co_await After(*menu.Root, 2000);
    menu.Nav.CloseEverything();
    if (menu.Sets && world)
        menu.Sets->Show(*world);
    if (menu.Mascot)
    {
        menu.Mascot->SetElement(who, Services::ElementThemes::Shared().Get(who));
        menu.Mascot->SetCosmetics({}, {});
    }
    co_await album.Shot(4500, "ui");
    // Hiding this one element takes the controls away and leaves the scene behind them; it is
    // shown again at the end, so the menu can be used afterwards.
    Ui::Element* const everything = menu.Root->Find("safe");
    everything->AddClass("hidden");
    co_await album.Shot(600, "clean");
    everything->RemoveClass("hidden");
    co_return TourEnd::Faults{};
}

// The caller's id is made from the name, such as "debug-Mavi Tilki", so two names are two callers.
void Call(std::string_view nick, Element who)
{
    SampleCall({"debug-" + std::string(nick), std::string(nick), static_cast<std::int32_t>(who)});
}

Task<TourEnd::Faults> ShowHome(MenuContext& menu)
{
    const KeptGame kept;
    const Album album(menu, "home");
    co_await After(*menu.Root, 1500);
    menu.Nav.CloseEverything();
    // A player without a name gets one before home is refreshed, so that the pictures show it.
    if (!Services::PlayerProfile::HasNick())
        Services::PlayerProfile::SetNick("Pellwick");
    menu.Home->RefreshAll();
    co_await album.Shot(2000, "01-left");
    Phone::Turn(Phone::Orientation::LandscapeRight);
    co_await album.Shot(3000, "02-right");
    Phone::Turn(Phone::Orientation::LandscapeLeft);
    // Time for the phone to turn back, so that the calls come on a screen at rest.
    co_await After(*menu.Root, 3000);
    Call("Mavi Tilki", Element::Fire);
    co_await album.Shot(1000, "03-invite");
    // Comes about a second after the first call, for the picture of the queue.
    Call("Kar Tanesi", Element::Ice);
    co_await album.Shot(2000, "04-queue");
    co_await album.Shot(9000, "05-strip");
    menu.Nav.Get<FriendsSheet>()->Open();
    co_await album.Shot(2500, "06-friends");
    menu.Nav.CloseEverything();
    co_return TourEnd::Faults{};
}

// A player who has the first world behind them, and most of the second.
void PlayToTheSecondWorld()
{
    // One row for each world, one column for each level. The zeros make level 9 of the second
    // world the next one to play.
    constexpr std::array<std::array<std::int32_t, 10>, 2> Stars = {
        {{3, 3, 1, 3, 3, 1, 1, 1, 2, 3}, {3, 2, 3, 2, 1, 2, 1, 1, 0, 0}}};
    auto& state = Services::SaveService::State();
    // Goes through all the worlds, not just the two in the table: the others are set to 0 stars,
    // so nothing of the player's own progress shows on the map. Levels count from 1 and the table
    // from 0, so level 9 of world 1 reads Stars[1][8], which is 0.
    for (std::int32_t world = 0; world < HomeSets::Worlds; ++world)
    {
        Core::Meta::StoryGates::MarkIntroSeen(state, world);
        for (std::int32_t level = 1; level <= 10; ++level)
            state.SetStars(world, level,
                           world < 2 ? Stars[static_cast<std::size_t>(world)][static_cast<std::size_t>(level - 1)] : 0);
    }
    Services::PlayerProgress::SetWorld(1);
}

Task<TourEnd::Faults> ShowMap(MenuContext& menu)
{
    const KeptGame kept;
    const Album album(menu, "map");
    auto& map = *menu.Nav.Get<StoryMapScreen>();
    co_await After(*menu.Root, 1500);
    menu.Nav.CloseEverything();
    PlayToTheSecondWorld();
    map.OpenStory();
    co_await album.Shot(2500, "01-story");
    // Follows from the stars above: world 0 has stars on all its levels, 2 comes right after the
    // unfinished world 1, and 3 lies one further.
    constexpr std::array Worlds = {std::pair{0, "02-won"}, std::pair{3, "03-shut"}, std::pair{2, "04-next"}};
    for (const auto& [world, name] : Worlds)
    {
        map.OpenWorld(world);
        co_await album.Shot(2500, name);
    }
    // Level 9 is the first without stars in the table, hence from 0. One picture falls into the
    // reveal at 1.2 seconds, the other about 2.3 seconds later, when it is done.
    map.OpenAfterRace({.World = 1, .Level = 9, .From = 0, .To = 2});
    co_await album.Shot(1200, "05-reveal");
    co_await album.Shot(2300, "06-revealed");
    map.OpenLobbyTrack(1, 3, {});
    co_await album.Shot(2500, "07-lobby");
    menu.Nav.Get<SettingsSheet>()->Open(0);
    co_await album.Shot(1500, "08-settings");
    menu.Nav.CloseEverything();
    // The phone turns while the map is closed, so the map opens anew on the turned screen.
    Phone::Turn(Phone::Orientation::LandscapeRight);
    map.OpenStory();
    co_await album.Shot(2500, "09-right");
    Phone::Turn(Phone::Orientation::LandscapeLeft);
    menu.Nav.CloseEverything();
    co_return TourEnd::Faults{};
}

Task<TourEnd::Faults> TurnWheel(MenuContext& menu)
{
    const KeptGame kept;
    const Album album(menu, "wheel");
    co_await After(*menu.Root, 1500);
    menu.Nav.CloseEverything();
    Commands::Open(menu, "wheel item");
    // Looks the button up at each press and answers false if it is missing or can't be tapped. The
    // same button first turns the wheel and later takes what it brought.
    const auto press = [&menu]
    {
        const Ui::Element* const button = menu.Root->Find("wheel-spin");
        return button && PointerTap::Tap(*button);
    };
    co_await album.Shot(1500, "01-ready");
    TourEnd::Faults faults;
    // A fault is noted and the tour goes on, so the pictures show what was there instead.
    if (!press())
        faults.emplace_back("wheel: it can't be turned");
    co_await album.Shot(700, "02-spinning");
    co_await album.Shot(1900, "03-landing");
    co_await album.Shot(4200, "04-reveal");
    // Written before the second press, while what the wheel brought is still on show.
    Files::Replace(Device::DataFile("wheel-done.txt"), menu.Nav.Get<WheelSheet>()->Describe() + "\n");
    if (!press())
        faults.emplace_back("wheel: what it brought can't be taken");
    co_await album.Shot(900, "05-collect");
    menu.Nav.CloseEverything();
    co_return faults;
}

using Tour = Task<TourEnd::Faults> (*)(MenuContext&);

// Takes a plain function pointer, so a lambda passed here can't capture anything.
Command TourOf(std::string_view words, std::string_view does, Tour tour)
{
    return {.Words = words,
            .Does = does,
            .Open = [tour](MenuContext& menu, const std::string&)
            {
                TourEnd::Of(tour(menu));
                return true;
            }};
}
}

CommandList HomeCommands()
{
    // For words that need nothing done to the menu here: false lets it open as usual.
    constexpr auto GoOn = [](MenuContext&, const std::string&) { return false; };
    // "room" hands its line on under another name: the first four letters are cut off and the rest
    // is kept, so "room try" opens "characters room tour try".
    return {
        TourOf("home clean pipo", "home without anything on it, and the first character",
               [](MenuContext& menu) { return ShowCleanHome(menu, Element::Water, {}); }),
        {.Words = "home clean [set WORLD]",
         .Does = "home without anything on it, in the place of a world",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             // Without "set" there is no number to read, and the empty result leaves home's place
             // alone.
             TourEnd::Of(ShowCleanHome(menu, Element::Shadow, Text::ParseInt(AutoTest::WordAfter(line, "set"))));
             return true;
         }},
        {.Words = "room [skills|try|invite]",
         .Does = "the characters' room: looks, what they can do, somebody who tries it, what friends bring",
         .Open = [](MenuContext& menu, const std::string& line)
         { return Commands::Open(menu, "characters room tour" + line.substr(std::string_view("room").size())); }},
        {.Words = "home WORLD", .Does = "the menu as it is, in the place of a world", .Open = GoOn},
        {.Words = "probe SECONDS",
         .Does = "the menu as it is, and how its character moves: motion-probe.csv; also among other words",
         .Open = GoOn},
        {.Words = "film", .Does = "the opening film, and the menu as it is", .Open = GoOn},
        {.Words = "socialdemo",
         .Does = "the menu as it is, with friends who are there, one of whom calls after 20 seconds",
         .Open =
             [](MenuContext& menu, const std::string&)
         {
             auto* const friends = Services::ServiceLocator::TryGet<Services::Backend::IFriendsService>();
             // One check for two cases: the cast gives null both when there is no service and when
             // it is of another kind.
             if (auto* const local = dynamic_cast<Services::Backend::LocalFriendsService*>(friends))
                 local->SeedDemoNow();
             menu.Root->After(20'000, [] { Call("Mavi Tilki", Element::Fire); });
             return false;
         }},
        TourOf("home tour", "home on a phone held either way, with friends who call", &ShowHome),
        TourOf("map tour", "the story map as a player sees it who has come to the second world", &ShowMap),
        TourOf("wheel tour", "a turn of the wheel", &TurnWheel),
    };
}
}
