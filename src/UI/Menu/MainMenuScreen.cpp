#include "UI/Menu/MainMenuScreen.h"

#include <algorithm>
#include <array>

#include "Base/Text.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Meta/Story/HomeScene.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Object.h"
#include "Engine/Ui/Panel.h"
#include "Kit/DoubleTaps.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/GameSession.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/Save/CloudSave.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Services/TrialHook.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Ads/AdConsentSheet.h"
#include "UI/Ads/TestAdOverlay.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Friends/InviteHowSheet.h"
#include "UI/Friends/InviteSheet.h"
#include "UI/Friends/People.h"
#include "UI/Home/HomeSets.h"
#include "UI/Lobby/OnlineMenu.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Lobby/RoomSetupSheet.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuGrade.h"
#include "UI/Modes/CupEndSheet.h"
#include "UI/Modes/CupSheet.h"
#include "UI/Modes/EliteSheet.h"
#include "UI/Modes/LeagueSheet.h"
#include "UI/Modes/PlaySheet.h"
#include "UI/Modes/SeasonEndSheet.h"
#include "UI/Modes/StandingsSheet.h"
#include "UI/Modes/TournamentSheet.h"
#include "UI/Music/NowPlayingStrip.h"
#include "UI/Music/TraxSheet.h"
#include "UI/News/NewsSheet.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Profile/ProfileSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Season/EventsSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Shop/CrownShopSheet.h"
#include "UI/Shop/ShopSheet.h"
#include "UI/Story/ComicSheet.h"
#include "UI/Story/GuideChoiceSheet.h"
#include "UI/Story/HowToSheet.h"
#include "UI/Story/PlaceSheet.h"
#include "UI/Story/StoryMapScreen.h"
#include "UI/System/CloudChoiceSheet.h"
#include "UI/System/UpdateSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Services::GamepadReader::Latches;

namespace
{
// The strip with the song comes up only where it is seen, and where none of the cards lies that share its place.
bool MustSongWait(const MenuContext& context)
{
    constexpr std::array<std::string_view, 4> Cards = {"clan-strip", "ops-card", "invite-card", "rejoin-card"};
    const auto isShown = [&context](std::string_view name)
    {
        const auto* const card = context.Root->Find(name);
        return card && card->IsShown();
    };
    return !context.Sight.IsSeen() || std::ranges::any_of(Cards, isShown) ||
           Core::Meta::FirstLaunch::NeedsName(SaveService::State());
}
}

MainMenuScreen::MainMenuScreen(Parts parts) : _parts(std::move(parts)) {}
MainMenuScreen::~MainMenuScreen() = default;

void MainMenuScreen::Started()
{
    _startedAt = Clock::Frame().Real;
    GameSession& session = GameSession::Current();
    session.Next = {}; // what could never begin
    TrialHook<MenuHabits>::Join(_context.Habits);
    People::SetPresence(Core::Social::Presence::Online);

    MetaProgress::SyncLiveOps();
    MetaProgress::EvaluateBadges(static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size()));
    if (_parts.Camera)
    {
        MenuGrade::Attach(_parts.Camera.Get());
        _context.Breath = &_parts.Camera->Add<MenuCameraBreath>();
    }
    _context.Camera = _parts.Camera;
    _context.Mascot = _parts.Mascot;
    _context.Sets = _parts.Sets;
    _context.Stage = &_stage;
    _context.Play = [this](const std::string& title, const std::string& subtitle) { Play(title, subtitle); };
    _context.PlayOnline = [this] { PlayOnline(); };
    _context.StartGuided = [this](std::string_view via) { StartGuided(via); };
    _context.StartCamp = [this](std::string_view via) { return StartCamp(via); };
    _context.StartLesson = [this](Core::Meta::CampStep lesson, bool isWatched) { StartLesson(lesson, isWatched); };
    _context.PlayDemo = [this](Core::ItemKind item, Core::Lessons::DemoVariant variant) { PlayDemo(item, variant); };
    _context.ReplayIntro = [this]
    {
        if (IntroCinematic::Playing())
            return;
        IntroCinematic::Play(Owner().Scene(), _context, _parts.Sets, [this] { AskWhatComesFirst(); });
    };
    _context.Nav.Presenter = &_stage;

    OpenDocument();
    _room = std::make_unique<RoomCamera>(*_context.Root);
    _context.Room = _room.get();
    _context.Line = _parts.Line;
    _context.Net = ServiceLocator::TryGet<Net::NetService>();
    AddSheets();
    if (_context.Net)
        _online = std::make_unique<OnlineMenu>(_context);
    auto& friends = _context.Nav.Add<FriendsSheet>(_context); // which calls them into the lobby
    _context.OpenFriends = [&friends] { friends.Open(); };
    _cards = std::make_unique<ScreenCardView>(_context);
    _context.Cards = _cards.get();
    _subscriptions.push_back(_context.Sight.Whenever([this] { TellNews(); })); // before home tells its own
    _home = std::make_unique<HomeScreen>(_context);
    _context.Home = _home.get();
    _subscriptions.push_back(_context.Sight.Whenever([this] { AnnounceModes(); }));
    _strip = std::make_unique<NowPlayingStrip>(*_context.Root, [this] { return MustSongWait(_context); });
    _context.NowPlaying = _strip.get();
    SetUpFocus();
    _home->InitSelection();
    FollowProgress();
    FollowBackend();
    _home->RefreshAll();
    ShowHomeWorld();
    Audio::SoundSettings::Apply(); // the save may be another one by now
    if (auto* const sound = ServiceLocator::TryGet<Audio::AudioDirector>())
    {
        sound->SetIntensity(0);
        sound->PlayAlbum();
    }
    const bool mayRejoin = _online && _online->Start();
    BeginWithFilm(session, mayRejoin);
    AnswerReturn(session);
}

void MainMenuScreen::AddSheets()
{
    MenuNavigator& nav = _context.Nav;
    nav.Add<SettingsSheet>(_context);
    nav.Add<PlaySheet>(_context);
    nav.Add<LeagueSheet>(_context);
    nav.Add<EliteSheet>(_context);
    nav.Add<CupSheet>(_context);
    nav.Add<CupEndSheet>(_context);
    nav.Add<EventsSheet>(_context);
    nav.Add<DailySheet>(_context);
    nav.Add<TraxSheet>(_context);
    nav.Add<NewsSheet>(_context);
    auto& wheel = nav.Add<WheelSheet>(_context);
    _context.OpenWheel = [&wheel](const Core::Meta::PendingWheel& won) { return wheel.Open(&won); };
    nav.Add<SeasonEndSheet>(_context);
    nav.Add<RoomSetupSheet>(_context);
    nav.Add<StandingsSheet>(_context);
    nav.Add<TournamentSheet>(_context);
    nav.Add<PlayerCardSheet>(_context);
    nav.Add<InviteHowSheet>(_context);
    auto& invites = nav.Add<InviteSheet>(_context);
    nav.Add<InviteCodeCard>(_context);
    nav.Add<NickSheet>(_context);
    nav.Add<ClanFlagSheet>(_context);
    auto& clan = nav.Add<ClanSheet>(_context);
    _context.OpenClan = [&clan](ClanPage page) { clan.Open(page); };
    auto& profile = nav.Add<ProfileSheet>(_context);
    _context.OpenProfile = [&profile] { profile.Open(); };
    nav.Add<CloudChoiceSheet>(_context);
    auto& map = nav.Add<StoryMapScreen>(_context);
    _context.OpenStory = [&map] { map.OpenStory(); };
    _context.PickTrack = [this, &map](Core::LevelRef current)
    {
        map.OpenLobbyTrack(current.WorldIndex, current.LevelIndex,
                           [this](std::int32_t world, std::int32_t level) {
                               _context.Lobby->SetTrack({world, level, true});
                           });
    };
    nav.Add<PlaceSheet>(_context);
    nav.Add<HowToSheet>(_context);
    nav.Add<GuideChoiceSheet>(_context);
    nav.Add<ComicSheet>(_context);
    nav.Add<UpdateSheet>(_context);
    nav.Add<AlbumSheet>(_context);
    nav.Add<CharactersSheet>(_context);
    nav.Add<ShopSheet>(_context);
    auto& crowns = nav.Add<CrownShopSheet>(_context);
    _context.OpenCrownShop = [&crowns] { crowns.Open(); };
    _context.OpenInvites = [&invites] { invites.Open(); };
    nav.Add<AdConsentSheet>(_context);
}

void MainMenuScreen::OpenDocument()
{
    _context.Root = Ui::Panel::Current().Open("ui/menu.xml");
    Ui::Element& root = *_context.Root;
    L::LocalizeTree(root);
    DoubleTaps::Guard(root);
    _context.Toaster = std::make_unique<ToastView>(root);
    root.On(Ui::EventKind::GeometryChanged,
            [this](Ui::UiEvent&)
            {
                SafeAreaPadding::DrawIn(_context.Root->Find("safe"));
                if (_home)
                    _home->PlaceNamePlate();
            });
    root.On(Ui::EventKind::Click,
            [](Ui::UiEvent& event)
            {
                if (const auto* const button = Kit::ClickedButton(event); button && !button->HasClass("own-haptic"))
                    Haptics::Tap();
            });
}

void MainMenuScreen::SetUpFocus()
{
    _focus = std::make_unique<FocusNavigator>(
        *_context.Root,
        [this]
        {
            if (MenuSheet* const top = _context.Nav.Top())
                return top->SheetElement();
            const bool isInLobby = _context.InLobby();
            return isInLobby ? _context.Lobby->RootElement() : nullptr;
        },
        std::vector{Ref<Ui::Element>(_context.Root->Find("invite-card")),
                    Ref<Ui::Element>(_context.Root->Find("rejoin-card"))});
    _context.Focus = _focus.get();
}

void MainMenuScreen::FollowProgress()
{
    _subscriptions.push_back(_context.Nav.HomeShown.Subscribe([this] { ShowHomeWorld(); }));
    _subscriptions.push_back(MetaProgress::CupRewardGranted().Subscribe(
        [this](const Core::Meta::CupRankReward& reward)
        {
            _context.Toast(L::F("Haftalık Kupa: {0}. oldun · {1}", reward.Rank,
                                reward.Gems > 0 ? L::F("+{0} gem", reward.Gems) : L::F("+{0} coin", reward.Coins)));
            _home->RefreshWallet();
        }));
    _subscriptions.push_back(MetaProgress::EliteBadgeGranted().Subscribe(
        [this](std::int32_t rank)
        { _context.Toast(L::F("Elit dönemi bitti: {0}. sıra rozeti ve Şampiyon Zeplini senin", rank)); }));
}

void MainMenuScreen::ShowHomeWorld() const
{
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const std::int32_t world = Core::Meta::HomeScene::WorldFor(
        config.HomeWeekly, state.RacesPlayed,
        Core::Meta::LiveCupMirror::Current(state, MetaProgress::Week(), config).TrackWorld, _context.Habits.HomeWorld);
    if (_parts.Sets && _parts.Sets->World() != world)
        _parts.Sets->Show(world);
}

void MainMenuScreen::Frame()
{
    if (!_context.Root)
        return;
    if (_context.Breath)
        _context.Breath->Active =
            !_context.IsBusy() && !_room->IsMoving() && !(_context.Line && _context.Line->CameraBusy());
    const bool isFilm = IntroCinematic::Playing();
    const bool isBack = Services::GamepadReader::KeyBack() || Latches().BackPressed;
    if (isFilm && (isBack || Services::GamepadReader::KeySubmit() || Latches().SubmitPressed || Latches().PausePressed))
        IntroCinematic::SkipIfPlaying();
    else if (isBack && !(_ad && _ad->Close())) // which lies above all sheets
        _context.Nav.Back();
    _focus->Tick(!isFilm);
    NoticePad();
    if (_online)
        _online->Frame();
    if (_loadRace && !MustWait(0))
        std::exchange(_loadRace, {})();
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>(); _mustReload && !isFilm && flow && !flow->IsLoading())
    {
        _mustReload = false;
        flow->LoadAsync(GameScene::MainMenu).Forget();
    }
    if (!_guidedVia.empty())
        StartGuided(std::string(_guidedVia));
}

void MainMenuScreen::LateFrame()
{
    if (!_context.Root)
        return;
    _context.Sight.Look(LeadsOn());
    _ops->Tick();
    if (_online)
        _online->LateFrame();
    _context.Toaster->Hold(HomeSight::IsCovered());
    _context.Toaster->Tick();
}

void MainMenuScreen::NoticePad()
{
    const bool hasPad = Services::GamepadReader::Connected();
    if (_hadPad && *_hadPad != hasPad)
    {
        const std::string name = Services::GamepadReader::CurrentName();
        _context.Toast(hasPad ? L::F("Kumanda bağlandı: {0}", name) : L::T("Kumanda ayrıldı"));
        Analytics::Log(hasPad ? "gamepad_connected" : "gamepad_disconnected", {{"name", name}});
    }
    _hadPad = hasPad;
}

void MainMenuScreen::Destroyed()
{
    _subscriptions.clear();
    _focus.reset();
    _ops.reset();
    _ad.reset();
    _cards.reset();
    _online.reset();
    _strip.reset();
    _home.reset();
    if (_context.Root)
        _context.Root->Remove();
}
}
