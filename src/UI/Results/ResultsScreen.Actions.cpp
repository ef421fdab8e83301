/*
 * Decides what the buttons of the results do and how the player leaves them. SetButtons picks a
 * primary and a secondary action for the mode, BindButtons wires clicks to them, and Act carries
 * them out, mostly by leaving a request in the session and loading a scene through Go. Online,
 * SetUpRoom also listens to the room, which can take the player into the next race without a
 * click. _leavesRoom tells whether going to the menu gives up the room, and _due holds a step that
 * a running load has put off.
 */
#include "UI/Results/ResultsScreen.h"

#include <algorithm>

#include "Core/Net/LobbyRules.h"
#include "Core/Social/FriendsLayout.h"
#include "Kit/Kit.h"
#include "Kit/Texts/LevelText.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/People.h"

namespace Tornik::UI
{
using namespace Services;
using Core::LevelRef;
using Core::Results::ResultsPlan::OffersReplay;
using Core::Social::Presence;
using Mode = ResultsRace::Mode;

namespace
{
constexpr std::int32_t FirstRaces = 3; // lead on to the next level at once

// They can be asked again for a race, or to be friends.
void RememberRacers(const Net::NetService& net)
{
    auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    if (!friends)
        return;
    std::vector<Core::Social::PlayerCard> cards;
    // Cards are keyed by account, not by the id in the room, so peers without an account are
    // passed over, as is the player.
    for (const auto& peer : net.Roster())
        if (peer->Id != net.LocalId() && !peer->Account.empty())
        {
            Core::Social::PlayerCard& card = cards.emplace_back();
            card.Id = peer->Account;
            card.Nick = peer->Name;
            card.Element = peer->Element;
            card.Rating = peer->Rating;
        }
    friends->RecordRecent(cards);
}
}

void ResultsScreen::BindButtons()
{
    const auto bind = [this](const char* name, std::function<void()> act)
    {
        // A button that the layout lacks is skipped without complaint.
        if (auto* const button = _root->Find<Ui::Button>(name))
            button->On(Ui::EventKind::Click,
                       [this, act = std::move(act)](Ui::UiEvent&)
                       {
                           // Asked at the click, not at the binding, so buttons can go dead and
                           // come alive without being bound again.
                           if (ButtonsLive())
                               act();
                       });
    };
    // _buttons is read when clicked as well: SetButtons can change the action later and this
    // binding still fits.
    bind("res-primary", [this] { Act(_buttons.Primary); });
    bind("res-second", [this] { Act(_buttons.Secondary); });
    bind("res-replay", [this] { Replay(); });
    bind("res-leave", [this] { LeaveSeries(); });
    bind("res-ready-btn", [this] { _table->SayReady(); });
    // The scrim closes the card without asking ButtonsLive.
    if (Ui::Element* const scrim = _root->Find("res-card-scrim"))
        scrim->On(Ui::EventKind::Click,
                  [this](Ui::UiEvent&)
                  {
                      UiSound::Click();
                      CloseCard();
                  });
    SetButtons();
}

void ResultsScreen::SetButtons()
{
    const Mode mode = _race->Kind();
    _buttons =
        Core::Results::ResultsPlan::Buttons(mode, !_race->Online() && PlayerProgress::RacesPlayed() < FirstRaces);
    // Without entries left another cup race can't be offered, so the plan's pair gives way to the
    // menu alone.
    if (mode == Mode::LiveCup && ResultsRace::CupEntriesLeft() < 1)
        _buttons = {Action::Menu, Action::None};
    const std::string sub = SubLabel(_buttons.Primary);
    Kit::SetText(*_root, "res-primary-text", Caption(_buttons.Primary));
    Kit::SetText(*_root, "res-primary-sub", sub);
    Kit::SetText(*_root, "res-second", Caption(_buttons.Secondary));
    Kit::SetHidden(*_root, "res-primary-sub", sub.empty());
    Kit::SetHidden(*_root, "res-second", _buttons.Secondary == Action::None);
    // Replay needs both a mode that offers it and a recording in the session.
    Kit::SetHidden(*_root, "res-replay", !OffersReplay(mode) || !_race->Session().HasRecording());
}

std::string ResultsScreen::Caption(Action action)
{
    // The place in the list is the number of the action, so the order must follow the enum. A new
    // action needs its caption at the same place, and the size raised with it.
    constexpr std::array<std::string_view, 13> captions = {
        "",          "HARİTA",        "TEKRAR",           "TEKRAR DENE", "MENÜ",  "YENİDEN EŞLEŞ",
        "ODAYA DÖN", "SONRAKİ YARIŞ", "TURNUVADAN AYRIL", "KUPA TÖRENİ", "DEVAM", "SIRADAKİ YARIŞ",
        "TEKRAR KOŞ"};
    return L::T(captions[static_cast<std::size_t>(action)]);
}

// An empty text makes SetButtons hide the line under the primary caption.
std::string ResultsScreen::SubLabel(Action action) const
{
    switch (action)
    {
    case Action::Map:
        // Shown if this race brought more stars than there were before: from 1 to 2 it appears,
        // from 2 to 2 it doesn't.
        return _race->Session().Last.PreviousStars < _race->Session().Last.Stars ? L::T("Yıldızın haritada dolar")
                                                                                 : std::string();
    case Action::Again:
        return L::T("Aynı parkur");
    case Action::Retry:
        return L::T("Aynı kupa parkuru");
    case Action::Rematch:
        return L::T("Yeni rakipler");
    case Action::BackToRoom:
        return L::T(_race->Kind() == Mode::Ceremony ? "Aynı ekiple yeni turnuva" : "Aynı ekip, yeni yarış");
    case Action::NextRace:
    {
        // Series() is null without a series, so this action belongs to modes that have one.
        const auto& series = *_race->Series();
        const std::int32_t race = series.NextRace();
        const std::string track = LevelText::Title({series.Plan.WorldAt(race), series.Plan.LevelAt(race)});
        return track.empty() ? L::T("Puan durumu") : L::F("Puan durumu · {0}", track);
    }
    case Action::Ceremony:
        return L::T("Şampiyon belli oldu");
    case Action::NextLevel:
        return LevelText::Title(NextLevel());
    case Action::CupAgain:
        return L::F("Yeni rakipler · {0} hak kaldı", ResultsRace::CupEntriesLeft());
    default:
        return {};
    }
}

void ResultsScreen::Act(Action action)
{
    GameSession& session = _race->Session();
    switch (action)
    {
    case Action::Map:
        session.ReturnToMapRequested = true;
        Go(GameScene::MainMenu);
        break;
    case Action::Again:
    case Action::Retry:
        // A fresh request that takes over nothing but the cup; Replay, in contrast, copies all
        // that was asked.
        session.Next = RaceRequest{.Cup = session.Last.Asked.Cup};
        Go(GameScene::Race, L::T("TEKRAR"));
        break;
    case Action::CupAgain:
        // Falls through on purpose: a cup rematch sets both flags, an ordinary one just
        // RematchRequested.
        session.RematchCup = true;
        [[fallthrough]];
    case Action::Rematch:
        session.RematchRequested = true;
        Go(GameScene::MainMenu);
        break;
    case Action::NextRace:
        OpenTable();
        break;
    case Action::Ceremony:
        OpenCeremony();
        break;
    case Action::LeaveSeries:
        LeaveSeries();
        break;
    case Action::BackToRoom:
        // After the ceremony the finished series is cleared before the way back, so that the room
        // is ready for a new one.
        if (_race->Kind() == Mode::Ceremony && _race->Net())
            _race->Net()->ClearSeries();
        session.ReturnToRoomRequested = true;
        Go(GameScene::MainMenu);
        break;
    case Action::NextLevel:
        StartNextLevel();
        break;
    case Action::Menu:
        // The room is given up, if it has to be, before the menu loads; then the default case does
        // the loading.
        LeaveRoom();
        [[fallthrough]];
    default:
        Go(GameScene::MainMenu);
    }
}

void ResultsScreen::Go(GameScene scene, std::string title)
{
    // Clicks even when there is no SceneFlow, in which case nothing is loaded. The load isn't
    // awaited.
    UiSound::Click();
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>())
        flow->LoadAsync(scene, std::move(title)).Forget();
}

void ResultsScreen::Replay()
{
    GameSession& session = _race->Session();
    if (!session.HasRecording())
        return;
    RaceRequest again = session.Last.Asked; // the same boxes give the same items
    again.IsReplay = true;
    session.Next = again;
    Go(GameScene::Race, L::T("TEKRAR"));
}

LevelRef ResultsScreen::NextLevel() const
{
    const LevelRef level = _race->Session().SelectedLevel;
    const LevelRef next = {level.WorldIndex, level.LevelIndex + 1, false};
    // The limit is tested before the lock, so IsUnlocked isn't asked about a level past the
    // world's last. After that one, or before a locked one, the result is the level just raced; it
    // never moves on to another world.
    const bool isOpen = level.IsStory() && next.LevelIndex <= LevelRef::LevelsPerWorld &&
                        PlayerProgress::IsUnlocked(next.WorldIndex, next.LevelIndex);
    return isOpen ? next : level;
}

void ResultsScreen::StartNextLevel()
{
    GameSession& session = _race->Session();
    // Taken once, before SelectedLevel changes: NextLevel counts from that field, so asking again
    // below could give the level after this one.
    const LevelRef next = NextLevel();
    session.SelectedLevel = next;
    session.Match = Core::Modes::MatchConfig::Practice();
    Analytics::Log("results_next_race", {{"world", next.WorldIndex}, {"level", next.LevelIndex}});
    Go(GameScene::Race, L::Upper(LevelText::Title(next)));
}

// The player stays with the room, which may go on at any moment.
void ResultsScreen::SetUpRoom()
{
    Net::NetService* const net = _race->Net();
    if (!net)
    {
        People::SetPresence(Presence::Online);
        return;
    }
    RememberRacers(*net);
    const bool keepsRoom = Core::Net::PostRace::KeepsRoom(net->Mode());
    People::SetPresence(keepsRoom ? Presence::InLobby : Presence::Online);
    // Read by LeaveRoom. A friendly room is kept for as long as the player looks at the results,
    // but is left on the way to the menu.
    _leavesRoom = !keepsRoom || _race->Kind() == Mode::Friendly;
    // The subscriptions live in _room, and clearing it is how LeaveRoom and LeaveSeries stop
    // following.
    _room.push_back(net->RaceStarting.Subscribe([this] { FollowRoom(); }));
    if (!keepsRoom)
        _room.push_back(net->PartyCalled.Subscribe([this](const std::string&) { FollowParty(); }));
    // Last, so that whatever it raises finds the handlers above in place.
    net->ApplyPending();
}

void ResultsScreen::LeaveRoom()
{
    Net::NetService* const net = _race->Net();
    // A room that is kept and still there is not left; one that is gone is left in any case.
    if (!net || !(_leavesRoom || net->RoomGone()))
        return;
    // Before Leave, so that nothing raised while leaving can start a race or call the party.
    _room.clear();
    net->Leave();
    People::SetPresence(Presence::Online);
}

// Another one: in the room that both are still in, else in one of the player's own.
std::optional<PlayerCardPanel::Race> ResultsScreen::RaceWith(const Core::Social::PlayerCard& player)
{
    const auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    const auto* const known = friends ? friends->Find(player.Id) : nullptr;
    // Besides being a friend, the player must have a presence that allows an invitation; otherwise
    // the card offers no race.
    if (!known || known->State != Core::Social::FriendState::Friend ||
        !Core::Social::FriendsLayout::CanInvite(known->Presence))
        return {};
    const auto* const net = _race->Net();
    // Being together counts only in a room that outlasts the race; peers are matched by account,
    // as the cards are.
    const bool isInRoom =
        net && Core::Net::PostRace::KeepsRoom(net->Mode()) &&
        std::ranges::any_of(net->Roster(), [&player](const auto& peer) { return peer->Account == player.Id; });
    if (isInRoom && net->SeriesActive())
        return {}; // which goes on by itself
    return PlayerCardPanel::Race{{},
                                 L::T("ÇAĞIR"),
                                 [this, player, isInRoom]
                                 {
                                     // Settled when the card was made, not at the click. The
                                     // player is captured by value for the same reason: the
                                     // caller's card may be gone by then.
                                     if (isInRoom)
                                         return Act(Action::BackToRoom);
                                     // Must be noted before Act, which starts the load of the
                                     // menu.
                                     _race->Session().FriendToCall = player;
                                     Act(Action::Menu);
                                 }};
}

void ResultsScreen::LeaveSeries()
{
    // Unlike LeaveRoom, this asks no conditions: whoever leaves the series leaves the room with
    // it.
    _room.clear();
    if (_race->Net())
        _race->Net()->Leave();
    People::SetPresence(Presence::Online);
    Go(GameScene::MainMenu);
}

// Nothing may interrupt a load of scenes: what the room asks for meanwhile waits for its end.
bool ResultsScreen::MustWait(Follow step)
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    // Holds one step, so a later request replaces an earlier one. When nothing is loading it is
    // emptied, and the caller goes on at once.
    _due = flow && flow->IsLoading() ? step : nullptr;
    return _due != nullptr;
}

void ResultsScreen::FollowParty()
{
    // Set even if the step has to wait, so that pressing Menu meanwhile doesn't give up the room
    // the party is called to.
    _leavesRoom = false;
    if (MustWait(&ResultsScreen::FollowParty))
        return;
    _race->Session().ReturnToRoomRequested = true;
    Go(GameScene::MainMenu);
}

void ResultsScreen::FollowRoom()
{
    const Net::NetService& net = *_race->Net();
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    // MustWait stands first because it also notes the step; after it, a missing flow or start ends
    // the matter.
    if (MustWait(&ResultsScreen::FollowRoom) || !flow || !net.Start())
        return;
    const LevelRef level = {net.Start()->World, net.Start()->Level, true};
    _race->Session().SelectedLevel = level;
    const auto* const series = net.Series();
    // With 1 of 4 races played this names race 2 of 4. A plan of a single race gets no subtitle.
    const std::string subtitle = series && series->Plan.Races() > 1
                                     ? L::F("{0}. YARIŞ / {1}", series->PlayedRaces + 1, series->Plan.Races())
                                     : std::string();
    // Loads directly instead of through Go: nobody clicked, so there is no sound, and a subtitle
    // goes along.
    flow->LoadAsync(GameScene::Race, L::Upper(LevelText::Title(level)), subtitle).Forget();
}
}
