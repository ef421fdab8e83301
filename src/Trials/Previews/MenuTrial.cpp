#include "Trials/Previews/MenuTrial.h"

#include <memory>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Social/RaceInvite.h"
#include "Services/AutoTest.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Story/GuideChoiceSheet.h"
#include "UI/Story/HowToSheet.h"
#include "UI/Story/PlaceSheet.h"
#include "UI/Story/StoryMapScreen.h"
#include "UI/System/CloudChoiceSheet.h"
#include "UI/System/OpsCard.h"
#include "UI/System/UpdateSheet.h"

namespace Tornik::UI
{
using namespace Services;

namespace
{
constexpr std::int32_t Levels = Core::LevelRef::LevelsPerWorld;

void ShowMap(MenuContext& menu, const std::string& command)
{
    const auto words = Text::Split(command, ' ');
    const std::int32_t world = TruncateToInt(AutoTest::NumberAfter(command, "map"));
    const std::int32_t level = words.size() > 2 ? Text::ParseInt(words[2]).value_or(1) : 1;
    auto& state = SaveService::State();
    for (std::int32_t i = 0; i < world * Levels + level - 1; ++i)
        state.SetStars(i / Levels, i % Levels + 1, 1 + (i * 7 + 2) % 3);
    if (!AutoTest::HasWord(command, "comic"))
        Core::Meta::StoryGates::MarkIntroSeen(state, world);
    auto& map = *menu.Nav.Get<StoryMapScreen>();
    if (AutoTest::HasWord(command, "room"))
        return map.OpenLobbyTrack(world, level, {});
    PlayerProgress::SetWorld(world);
    if (!AutoTest::HasWord(command, "won"))
    {
        map.OpenStory();
        if (AutoTest::HasWord(command, "place"))
            menu.Nav.Get<PlaceSheet>()->Open(world, level);
        return;
    }
    state.SetStars(world, level, 2);
    map.OpenAfterRace({.World = world, .Level = level, .From = 0, .To = 2});
}

void ShowHome(MenuContext& menu, const std::string& command)
{
    auto& state = SaveService::State();
    state.FirstStepsClaimed = Core::Meta::FirstSteps::All;
    for (const char* const tile : {"clan", "friends"})
        menu.Home->Offer(tile, true, [] {});
    if (AutoTest::HasWord(command, "full")) // the longest name, much money, and a friend who calls
    {
        state.Nick = "WWWWWWWWWW";
        state.Coins = 987'654;
        state.Gems = 54'321;
        state.RacesPlayed = 20;
        const auto call = std::make_shared<Core::Social::RaceInvite>();
        call->FromId = "friend";
        call->SentUnix = InviteController::Now() - Core::Social::InviteInbox::BannerSeconds; // its card is gone
        InviteController::Inbox().Receive(call, call->SentUnix);
    }
    menu.Home->RefreshAll();
}
}

CommandList MenuTrial::Commands()
{
    const auto number = [](const std::string& line, std::string_view word)
    { return TruncateToInt(AutoTest::NumberAfter(line, word)); };
    // Opens and is done.
    const auto opens = [](std::string_view words, std::string_view does, auto open)
    {
        return Command{.Words = words,
                       .Does = does,
                       .Open = [open](MenuContext& menu, const std::string& line)
                       {
                           open(menu, line);
                           return true;
                       }};
    };
    return {
        opens("settings [TOPIC]", "the settings, 0 to 4",
              [number](MenuContext& menu, const std::string& line)
              { menu.Nav.Get<SettingsSheet>()->Open(number(line, "settings")); }),
        opens("guide", "how a newcomer would like to begin",
              [](MenuContext& menu, const std::string&) { menu.Nav.Get<GuideChoiceSheet>()->Open(); }),
        opens("lessons LESSON", "the book of lessons",
              [number](MenuContext& menu, const std::string& line)
              { menu.Nav.Get<HowToSheet>()->OpenAt(static_cast<Core::Meta::CampStep>(number(line, "lessons"))); }),
        opens("map WORLD LEVEL [won|room|comic|place]",
              "the story map as a player has it who came so far: after a race there, to choose a room's track, on "
              "coming to the world anew, with what is told about the place",
              ShowMap),
        opens("cloud", "the choice between two saves",
              [](MenuContext& menu, const std::string&)
              {
                  menu.Nav.Get<CloudChoiceSheet>()->Open({.Local = {166, 42, 7, 38, 3, 10458, 212, "Deniz"},
                                                          .Cloud = {171, 44, 8, 40, 7, 9120, 180, "Deniz"}},
                                                         {});
              }),
        opens("nick", "the question for a newcomer's name",
              [](MenuContext& menu, const std::string&) { menu.Nav.Get<NickSheet>()->OpenFirstRun(); }),
        opens("update", "what a build sees that is too old",
              [](MenuContext& menu, const std::string&) { menu.Nav.Get<UpdateSheet>()->Open({}, "1.0.7"); }),
        opens("consent", "the question about advertisements",
              [](MenuContext& menu, const std::string&) { menu.Nav.Get<AdConsentSheet>()->Open({}); }),
        {.Words = "notice",
         .Does = "home with a word of the backend",
         .Open =
             [](MenuContext& menu, const std::string&)
         {
             Core::Meta::OpsState state;
             state.NoticeId = "trial";
             state.NoticeTr = "Cuma akşamı yeni bir kupa başlıyor. Yerini şimdiden ayır!";
             menu.Ops->Show(state, Dates::NowMs);
             return false;
         }},
        {.Words = "tiles [full]",
         .Does = "home with everything on it",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             ShowHome(menu, line);
             return false;
         }},
    };
}
}
