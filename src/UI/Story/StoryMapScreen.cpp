#include "UI/Story/StoryMapScreen.h"

#include <algorithm>
#include <array>
#include <random>

#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMapLayout.h"
#include "Engine/Clock.h"
#include "Engine/Device/Phone.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneOverlay.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Story/ComicSheet.h"
#include "UI/Story/PlaceSheet.h"
#include "UI/Story/StoryText.h"

namespace Tornik::UI
{
namespace Map = Core::Meta::StoryMapLayout;
namespace PlayerProgress = Services::PlayerProgress;
namespace StoryGates = Core::Meta::StoryGates;

namespace
{
constexpr std::int64_t TickMs = 16;
constexpr std::int64_t SwitchMs = 140;  // a world fades before the next one comes
constexpr std::int64_t ArrivalMs = 300; // until the map covers the world behind it
constexpr float FadeLength = 48;
constexpr std::array Panels = {"smap-goal", "smap-jump", "smap-card", "smap-lock"}; // which lie over the map
}

StoryMapScreen::StoryMapScreen(MenuContext& context) : MenuSheet(context, "story-map")
{
    auto* const viewport = Find("smap-viewport");
    auto* const content = Find("smap-content");
    auto* const road = Find("smap-road");
    auto* const layer = Find("smap-layer");
    if (!viewport || !content || !road || !layer)
        return;
    _view = std::make_unique<StoryMapView>(*viewport, *content, [this] { Moved(); });
    _road = road->Add<StoryRoad>();
    _layer = std::make_unique<StoryMapLayer>(
        *layer, StoryMapLayer::Taps{[this](std::int32_t level) { TapNode(level); }, [this] { TapGate(); }});
    _reveal = std::make_unique<StoryReveal>(
        StoryReveal::Stage{*_layer, *_road, [this](std::int32_t level, bool glide) { Select(level, glide); },
                           [this](const std::string& text) { Context.Toast(text); }});
    BindBack("smap-back");
    OnClick("smap-start", [this] { StartRace(); });
    OnClick("smap-random", [this] { PickRandom(); });
    OnClick("smap-goal",
            [this]
            {
                const auto who = StoryText::CharacterOf(_place.World);
                if (!who) // its prize is the cup, which waits at the last level
                    return _view->GlideTo(Map::NodeX(StoryGates::Levels), false);
                if (auto* const room = Context.Nav.Get<CharactersSheet>())
                    room->Open(*who);
            });
    OnClick("smap-jump", [this] { Select(_place.CurrentLevelShown(), true); });
    OnClick("smap-place-info",
            [this]
            {
                if (auto* const about = Context.Nav.Get<PlaceSheet>())
                    about->Open(_place.World, _selected);
            });
    OnClick("smap-lock-go", [this] { SwitchWorld(LastOpenWorld()); });
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Relayout(); });
    for (const char* const name : Panels) // they come and grow also while the map stands still
        if (auto* const panel = Find(name))
            panel->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { _mustCover = _mustFade = true; });
    _tick = SheetElement()->Every(TickMs, [this] { Tick(); });
    _tick.Pause();
    WorldArt::ReadPanoramaAhead(PlayerProgress::World());
}

std::optional<Core::Meta::ScreenCard> StoryMapScreen::Card() const
{
    return _place.IsStory() ? std::optional(Core::Meta::ScreenCard::Map) : std::nullopt;
}

// ---- The ways in and out

void StoryMapScreen::OpenStory()
{
    std::int32_t world = std::clamp(PlayerProgress::World(), 0, StoryPlace::Worlds() - 1);
    while (world > 0 && !PlayerProgress::WorldUnlocked(world))
        --world;
    Open(Mode::Story, world, StoryPlace{Mode::Story, world}.DefaultLevel(), nullptr);
}

void StoryMapScreen::OpenWorld(std::int32_t world)
{
    Open(Mode::Story, world, StoryPlace{Mode::Story, world}.DefaultLevel(), nullptr);
}

void StoryMapScreen::OpenAfterRace(const StoryReveal::Race& race)
{
    Open(Mode::Story, std::clamp(race.World, 0, StoryPlace::Worlds() - 1), race.Level, &race);
}

void StoryMapScreen::OpenLobbyTrack(std::int32_t world, std::int32_t level, Pick pick)
{
    _pick = std::move(pick);
    Open(Mode::LobbyTrack, std::clamp(world, 0, StoryPlace::Worlds() - 1), level, nullptr);
}

void StoryMapScreen::Open(Mode mode, std::int32_t world, std::int32_t level, const StoryReveal::Race* race)
{
    if (!_view)
        return;
    _place.For = mode;
    SheetElement()->SetClass("smap--lobby", mode == Mode::LobbyTrack);
    DropSwitch();
    Show();
    ShowWorld(world, level, race);
    if (_place.IsStory() && _place.IsOpen())
        PlayerProgress::SetWorld(world);
    _arrival = SheetElement()->After(ArrivalMs, [this] { SetWorldBehind(_isCovered); });
    _view->ZoomIn();
    _tick.Resume();
    if (!race)
        MaybeComic();
}

// What lies over it may show the world.
void StoryMapScreen::Cover(bool covered)
{
    if (std::exchange(_isCovered, covered) != covered)
        SetWorldBehind(covered);
    MenuSheet::Cover(covered);
}

// In the room the player may have chosen or opened a character.
void StoryMapScreen::Resume()
{
    RefreshHud();
    RefreshJump();
    RefreshCard();
    _layer->ShowRacer();
}

void StoryMapScreen::Hide()
{
    _isCovered = false;
    _tick.Pause();
    DropSwitch();
    _arrival.Cancel();
    SetWorldBehind(true);
    if (_reveal)
        _reveal->Drop();
    if (_place.IsStory() && Context.Home)
        Context.Home->RefreshAdventureCard();
    MenuSheet::Hide();
}

// The map hides it, so it needn't be drawn.
void StoryMapScreen::SetWorldBehind(bool isShown) const
{
    if (auto* const camera = Context.Camera ? Context.Camera->Get<Camera>() : nullptr)
        camera->SetEnabled(isShown);
}

// ---- Which world, which level

void StoryMapScreen::ShowWorld(std::int32_t world, std::int32_t level, const StoryReveal::Race* race)
{
    _place.World = world;
    _reveal->Drop();
    const std::string before = std::exchange(_panoClass, WorldArt::Panorama(world));
    for (const char* const land : {"smap-before", "smap-pano", "smap-beyond"})
    {
        std::string shown = before;
        WorldArt::Swap(Find(land), shown, _panoClass);
    }
    SetHidden("smap-dim", _place.IsOpen());
    _layer->IsPinBusy = false;
    _layer->Build(_place);
    _road->Show(world);
    _road->SetDone(StoryReveal::DoneTarget(_place));
    RefreshHud();
    _mustCentre = true;
    Relayout();
    Select(level, false);
    if (race)
        _reveal->Begin(_place, *race, Clock::Frame().Real);
}

void StoryMapScreen::SwitchWorld(std::int32_t world)
{
    if (world < 0 || world == _place.World || world >= StoryPlace::Worlds())
        return;
    UiSound::Click();
    WorldArt::ReadPanoramaAhead(world);
    _switch.Cancel(); // the last one that was tapped counts
    auto* const content = Find("smap-content");
    content->AddClass("smap__content--fade");
    _switch = SheetElement()->After(SwitchMs,
                                    [this, content, world]
                                    {
                                        content->RemoveClass("smap__content--fade");
                                        ShowWorld(world, StoryPlace{_place.For, world}.DefaultLevel(), nullptr);
                                        if (!_place.IsStory() || !_place.IsOpen())
                                            return;
                                        PlayerProgress::SetWorld(world);
                                        MaybeComic();
                                    });
}

// The faded world comes back, as no other follows it.
void StoryMapScreen::DropSwitch()
{
    _switch.Cancel();
    if (auto* const content = Find("smap-content"))
        content->RemoveClass("smap__content--fade");
}

void StoryMapScreen::TapGate()
{
    const std::int32_t next = _place.World + 1;
    if (PlayerProgress::WorldUnlocked(next))
        return SwitchWorld(next);
    UiSound::Click();
    Context.Toast(L::F("{0} için {1} dünyasında {2} yıldız daha", TrackText::World(next),
                       TrackText::World(_place.World), PlayerProgress::WorldStarsMissing(next)));
}

void StoryMapScreen::TapNode(std::int32_t level)
{
    if (!_place.IsOpen())
        return;
    UiSound::Click();
    if (_place.NodeOpen(level))
        Select(level, true);
    else
        Context.Toast(_place.IsStory() ? L::F("Önce {0}. seviyeyi bitir", level - 1)
                                       : L::T("İlk yarış öğretici: odada oynanmaz"));
}

void StoryMapScreen::Select(std::int32_t level, bool glide)
{
    _selected = _place.Selectable(level);
    _layer->Mark(_selected);
    RefreshCard();
    _view->GlideTo(Map::NodeX(_selected), !glide);
}

void StoryMapScreen::StartRace()
{
    if (!_place.IsOpen())
        return Context.Toast(L::T("Bu dünya kilitli"));
    if (!_place.IsStory())
    {
        Hide();
        if (_pick)
            _pick(_place.World, _selected);
        return;
    }
    if (!_place.NodeOpen(_selected))
        return;
    PlayerProgress::SetWorld(_place.World);
    auto& session = Services::GameSession::Current();
    session.SelectedLevel = {_place.World, _selected, false};
    session.Match = Core::Modes::MatchConfig::Practice();
    _tick.Pause();
    DropSwitch();
    const auto* const level = _place.Level(_selected);
    Context.Play(level ? L::Upper(L::T(level->Title())) : std::string(),
                 Format("{0} · {1}", TrackText::World(_place.World), _selected));
}

void StoryMapScreen::PickRandom()
{
    std::vector<std::pair<std::int32_t, std::int32_t>> tracks;
    for (StoryPlace place{_place.For, 0}; place.World < StoryPlace::Worlds(); ++place.World)
        for (std::int32_t level = 1; place.IsOpen() && level <= StoryGates::Levels; ++level)
            if (place.NodeOpen(level) && (place.World != _place.World || level != _selected))
                tracks.emplace_back(place.World, level);
    if (tracks.empty())
        return;
    static std::minstd_rand chance{std::random_device{}()};
    const auto [world, level] = tracks[chance() % tracks.size()];
    if (world == _place.World)
        Select(level, true);
    else
        ShowWorld(world, level, nullptr);
    const auto* const definition = _place.Level(level);
    Context.Toast(L::F("Rastgele: {0} {1} · {2}", TrackText::World(world), level,
                       definition ? L::T(definition->Title()) : std::string()));
}

// What a world is about is told on the first visit.
void StoryMapScreen::MaybeComic()
{
    if (auto* const comic = Context.Nav.Get<ComicSheet>();
        comic && _place.IsStory() && _place.IsOpen() &&
        !StoryGates::IntroSeen(Services::SaveService::State(), _place.World))
        comic->Open(_place.World, {}, [this] { StartRace(); });
}

// ---- Shape and motion

void StoryMapScreen::Relayout()
{
    if (!_view)
        return;
    _view->Fit();
    const Ui::Edges insets = SafeAreaPadding::Insets(SheetElement()->Panel());
    _band = SafeAreaPadding::SideMargin(insets);
    const auto place = [this](std::string_view name, auto side, float value)
    {
        if (auto* const element = Find(name))
            element->Set(side, value);
    };
    place("smap-back", &Ui::Style::Left, _band);
    place("smap-title", &Ui::Style::Left, _band + 118);
    place("smap-medals", &Ui::Style::Right, _band);
    for (const auto name : {"smap-back", "smap-title", "smap-medals"})
        place(name, &Ui::Style::MarginTop, insets.Top);
    for (const auto name : {"smap-card", "smap-lock"})
    {
        place(name, &Ui::Style::Right, _band);
        place(name, &Ui::Style::MarginBottom, insets.Bottom);
    }
    place("smap-goal", &Ui::Style::Left, _band);
    _view->SetNotch(Phone::IsCameraLeft() ? insets.Left : 0);
    if (!std::exchange(_mustCentre, _mustCentre && !(SheetElement()->LayoutRect().Width > 0)))
        _view->SetScroll(_view->Scroll());
    else
        _view->GlideTo(Map::NodeX(_selected), true);
}

void StoryMapScreen::Moved()
{
    _mustFade = true;
    RefreshJump();
    HideCoveredSigns();
}

void StoryMapScreen::HideCoveredSigns()
{
    std::vector<Rect> panels;
    for (const char* const name : Panels)
        if (const auto* const panel = Find(name); panel && panel->IsShown())
        {
            const Rect place = panel->LayoutRect(); // it may be on its way in
            const float scale = _view->Scale();
            panels.push_back(
                {_view->Scroll() + place.X / scale, place.Y / scale, place.Width / scale, place.Height / scale});
        }
    _mustCover = !_layer->Cover(panels);
}

// What passes under a notch would be cut by it.
void StoryMapScreen::FadeAtNotch()
{
    const Ui::Edges insets = SafeAreaPadding::Insets(SheetElement()->Panel());
    const bool isLeft = Phone::IsCameraLeft();
    const float notch = isLeft ? insets.Left : insets.Right;
    if (notch <= 1)
        return;
    const float edge = isLeft ? notch : _view->Width() - notch;
    _mustFade = !_layer->FadeAt(_view->Scroll() + edge / _view->Scale(), isLeft, FadeLength / _view->Scale());
}

void StoryMapScreen::Tick()
{
    const double now = Clock::Frame().Real;
    _view->Tick(now);
    _layer->Tick(now);
    if (Services::SceneOverlay::Covering())
        _reveal->Wait(now);
    _reveal->Tick(now);
    if (_mustCover)
        HideCoveredSigns();
    if (std::exchange(_mustFade, false))
        FadeAtNotch();
}
}
