#include "Trials/Previews/MenuTrial.h"

#include <SDL2/SDL_gamecontroller.h>
#include <memory>
#include <utility>

#include "Base/Dates.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Engine/Input/Codes.h"
#include "Kit/Kit.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/BuildStamp.h"
#include "Services/PlayerSettings.h"
#include "Services/Save/CloudSave.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SamplePlayer.h"
#include "Trials/TrialPad.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/ScreenCardView.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Story/GuideChoiceSheet.h"
#include "UI/Story/HowToSheet.h"
#include "UI/Story/PlaceSheet.h"
#include "UI/Story/StoryMapScreen.h"
#include "UI/System/CloudChoiceSheet.h"
#include "UI/System/UpdateSheet.h"

namespace Tornik::UI
{
using Services::SaveService;
using Services::Backend::NickCheck;

namespace
{
constexpr std::int32_t Levels = Core::LevelRef::LevelsPerWorld;
constexpr std::int32_t Moves = static_cast<std::int32_t>(Core::Meta::MoveKind::ShieldBlock) + 1;
constexpr std::int64_t TypeMs = 200;
constexpr std::int64_t UseMs = 50; // until a gamepad is known, whose use then counts

// ---- The story

void ShowMap(MenuContext& menu, const Words& words)
{
    const std::int32_t world = words.Number("map");
    const std::int32_t level = std::max(1, words.Number(words.After("map")));
    auto& state = SamplePlayer(menu);
    for (std::int32_t i = 0; i < world * Levels + level - 1; ++i)
        state.SetStars(i / Levels, i % Levels + 1, 1 + (i * 7 + 2) % 3);
    if (!words.Has("comic"))
        Core::Meta::StoryGates::MarkIntroSeen(state, world);
    auto& map = *menu.Nav.Get<StoryMapScreen>();
    if (words.Has("room"))
        return map.OpenLobbyTrack(world, level, {});
    Services::PlayerProgress::SetWorld(world);
    if (!words.Has("won"))
    {
        map.OpenStory();
        if (words.Has("place"))
            menu.Nav.Get<PlaceSheet>()->Open(world, level);
        return;
    }
    state.SetStars(world, level, 2);
    map.OpenAfterRace({.World = world, .Level = level, .From = 0, .To = 2});
}

void ShowLessons(MenuContext& menu, const Words& words)
{
    auto& state = SamplePlayer(menu);
    if (!words.Has("paid"))
        state.CampLessons = Core::Meta::Camp::LessonMask;
    for (std::int32_t i = 0; i < 60; ++i)
        Core::Meta::PlayerMastery::Record(state, static_cast<Core::Meta::MoveKind>(i % Moves));
    auto& book = *menu.Nav.Get<HowToSheet>();
    if (const std::int32_t lesson = words.Number("lessons"); lesson > 0)
        book.OpenAt(static_cast<Core::Meta::CampStep>(lesson));
    else
        book.Open();
}

// ---- The player

// Every name is free.
class SampleNicks final : public Services::Backend::INickRegistry
{
public:
    Event<const std::string&>& Taken() override { return _taken; }
    Task<NickCheck> Check(std::string) override { co_return NickCheck::Available; }
    Task<NickCheck> Reserve(std::string, std::string) override { co_return NickCheck::Available; }
    Task<> SyncPending() override { co_return; }
    void Commit(std::string nick, NickCheck) override { Services::PlayerProfile::SetNick(nick); }

private:
    Event<const std::string&> _taken;
};

void ShowNick(MenuContext& menu, const Words& words)
{
    const std::string name = Sample("Deniz", "Denny");
    SamplePlayer(menu).Nick = name;
    Services::ServiceLocator::Register<Services::Backend::INickRegistry>(std::make_shared<SampleNicks>());
    Services::Backend::NickRegistryBase::Suppressed = false;
    auto& sheet = *menu.Nav.Get<NickSheet>();
    if (!words.Has("new"))
        return sheet.Open({});
    sheet.OpenFirstRun();
    if (!words.Has("empty"))
        menu.Root->After(TypeMs, [&sheet, name] { Type(*sheet.SheetElement(), name); });
}

// Languages that the game doesn't speak, to see a longer list. They can't be chosen, and go with the sheet.
void AddTongues(MenuContext& menu)
{
    auto& sheet = *menu.Nav.Get<SettingsSheet>();
    auto* const list = sheet.SheetElement()->Find("lang-grid");
    for (const std::string_view name :
         {"Deutsch", "Español", "Français", "Italiano", "Português (Brasil)", "Polski", "Bahasa Indonesia"})
    {
        auto* const option = list->Add<Ui::Button>("", "set__opt set__opt--preview");
        Kit::Text(*option, name, "set__opt-title", true);
        Kit::Box(*option, "set__opt-check");
        option->Every(0,
                      [&sheet, option]
                      {
                          if (!sheet.IsOpen())
                              option->Remove();
                      });
    }
}

void ShowSettings(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    if (words.Has("pad") && !SamplePad)
    {
        SamplePad.emplace("DualSense Wireless Controller", SDL_CONTROLLER_TYPE_PS5);
        menu.Root->After(UseMs,
                         []
                         {
                             if (SamplePad)
                                 SamplePad->Press(PadButtons::West); // which does nothing here
                         });
    }
    auto& settings = *menu.Nav.Get<SettingsSheet>();
    settings.Open(words.Number("settings"));
    for (const char* const row : {"haptics-row", "haptics-strength-row"}) // this device may not vibrate
        Kit::SetHidden(*settings.SheetElement(), row, false);
    if (words.Has("tongues"))
        AddTongues(menu);
}

// ---- What comes on its own

void ShowCloud(MenuContext& menu, const Words&)
{
    const std::string name = Sample("Deniz", "Denny");
    menu.Nav.Get<CloudChoiceSheet>()->Open({.Local = {166, 42, 7, 38, 3, 10458, 212, name},
                                            .Cloud = {171, 44, 8, 40, 7, 9120, 180, name},
                                            .CloudSavedAtMs = Dates::NowMs() - 3 * Dates::HourMs,
                                            .CloudFromOtherDevice = true},
                                           {});
}

void ShowCard(MenuContext& menu, const Words&)
{
    Commands::Open(menu, "friends");
    auto& friends = *menu.Nav.Get<FriendsSheet>();
    menu.Cards->Show(friends, *friends.Card());
}
}

CommandList MenuTrial::Commands()
{
    return {
        Shows("settings [TOPIC pad|tongues]",
              "the settings, 0 to 4; with a gamepad, or more languages than the game speaks", ShowSettings),
        Shows("guide", "how a newcomer would like to begin",
              [](MenuContext& menu, const Words&) { menu.Nav.Get<GuideChoiceSheet>()->Open(); }),
        Shows("lessons [LESSON paid]", "the book of lessons, at the next one or any; with what they pay", ShowLessons),
        Shows("map WORLD LEVEL [won|room|comic|place]",
              "the story map as a player has it who came so far: after a race there, to choose a room's track, on "
              "coming to the world anew, with what is told about the place",
              ShowMap),
        Shows("cloud", "the choice between two saves", ShowCloud),
        Shows("nick [new empty]", "another name for the player, or a newcomer's first", ShowNick),
        Shows("update [lost]", "what a build sees that is too old; without the way to the shop",
              [](MenuContext& menu, const Words& words)
              {
                  menu.Nav.Get<UpdateSheet>()->Open(words.Has("lost") ? "" : "https://example.com/moxtide",
                                                    Services::BuildStamp{}.Stamp);
              }),
        Shows("consent", "the question about advertisements",
              [](MenuContext& menu, const Words&) { menu.Nav.Get<AdConsentSheet>()->Open({}); }),
        Shows("visit", "the friends at a player's first visit, with the card that tells about them", ShowCard),
    };
}
}
