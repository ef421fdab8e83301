/*
 * Carries out the words of a command in a room, one small step per call. Go is called again and
 * again and never waits: what can't be done yet is left for a later call. Invitations are answered
 * in any state, friends and calls have their turn every few seconds, and the room code, getting
 * ready and the start need the lobby. What has been done is kept in fields, so that a repeated
 * call neither writes, asks nor calls twice.
 */
#include "Trials/Online/RoomVisit.h"

#include <algorithm>
#include <exception>
#include <memory>
#include <utility>

#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Services/AutoTest.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IInviteService.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Online/Finger.h"
#include "UI/Lobby/InviteController.h"

namespace Tornik::UI
{
using namespace Services;
using Finger::Tap;
using Net::NetState;

namespace
{
constexpr double StartSeconds = 1.5; // after somebody has come
constexpr double SocialSeconds = 3;  // between two tries

// False when it must be tried again.
bool Write(const std::string& file, const std::string& text)
{
    // A failed write ends here as a warning. The callers then leave their mark unset, so the same
    // text is written again on a later call.
    try
    {
        Files::Replace(Device::DataFile(file), text);
        return true;
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(file + " yazilamadi: " + error.what());
        return false;
    }
}

double Now()
{
    return Clock::Frame().Real;
}
}

RoomVisit::RoomVisit(std::string command, std::optional<Core::Modes::TournamentPlan> series)
    : _command(std::move(command)), _series(std::move(series)), _isHost(_command.starts_with("host"))
{
    // Only a host has a delay, and it needs at least three words: the number is looked for after
    // the second one. Otherwise it stays 0, and the player gets ready as soon as the room allows
    // it.
    const auto words = Text::Split(_command, ' ');
    if (_isHost && words.size() > 2)
        _readyDelay = AutoTest::NumberAfter(_command, words[1]);
}

bool RoomVisit::Is(std::string_view word) const
{
    return AutoTest::HasWord(_command, word);
}

void RoomVisit::Go(Net::NetService& net)
{
    Answer();
    if (Now() >= _nextSocial)
    {
        // Set before the work, so that a try that fails also waits three seconds for the next.
        _nextSocial = Now() + SocialSeconds;
        MakeFriends(net);
        Call(net);
    }
    if (net.State() != NetState::Lobby)
        return;
    TellCode(net);
    // A series counts as "ready" even without that word, as its host must be ready, too.
    if (Is("ready") || _series)
        GetReady(net);
    if (net.IsHost())
        Start(net);
}

void RoomVisit::Answer() const
{
    if (Is("rejoin") && Tap("rejoin-go"))
        Net::NetLog::Write("gelistirme: YARIŞA DÖN (autotest)");
    // Fetched before the tap, which may take the invitation away, because the log needs its room
    // code.
    const auto invite = InviteController::Inbox().Active();
    if (Is("accept") && Tap("invite-join") && invite)
        Net::NetLog::Write("autotest: davet kabul ediliyor " + Net::NetLog::Room(invite->RoomCode));
}

// Both sides must want it: who accepts calls accepts friends, too.
void RoomVisit::MakeFriends(const Net::NetService& net)
{
    auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
    if (!friends || net.LocalId().empty())
        return;
    if (Is("uid") && !_hasToldId)
        _hasToldId = Write("online-uid.txt", net.LocalId());
    // One request a round; others wait for the next round.
    if (Is("accept") && !friends->Requests().empty())
        friends->Accept(friends->Requests().front().Card.Id);
    const std::string wanted = AutoTest::WordAfter(_command, "befriend");
    if (wanted.empty() || _hasAsked)
        return;
    // Stays false when the request couldn't be sent, so the next round asks again.
    _hasAsked = friends->SendRequest({.Id = wanted, .Nick = "Test", .Rating = 1000});
    GameLog::Info("Online autotest: arkadaslik istegi " + wanted + (_hasAsked ? "" : " (olmadi)"));
}

void RoomVisit::Call(const Net::NetService& net)
{
    const std::string guest = AutoTest::WordAfter(_command, "invite");
    const std::string room = net.RoomCode();
    auto* const invites = ServiceLocator::TryGet<Backend::IInviteService>();
    const bool isHere = std::ranges::any_of(net.Roster(), [&guest](const auto& peer) { return peer->Id == guest; });
    if (guest.empty() || !invites || net.State() != NetState::Lobby || net.Mode() != Core::Modes::LobbyMode::Private ||
        room.empty() || _called == room || isHere)
        return;
    // Set before sending: if the answer came at once and were a failure, setting it afterwards
    // would undo the clear below, and the guest would never be called again.
    _called = room;
    invites->Send(guest, room,
                  [this, guest, alive = std::weak_ptr(_alive)](bool isSent)
                  {
                      // The answer may come when the menu and this object are gone. Until this
                      // check has passed, no field may be touched.
                      if (alive.expired())
                          return;
                      GameLog::Info("Online autotest: davet " + guest + (isSent ? " gitti" : " gitmedi, yeniden"));
                      if (!isSent)
                          _called.clear();
                  });
}

void RoomVisit::TellCode(const Net::NetService& net)
{
    // The write comes last, so it is tried only for a code that is new.
    if (net.RoomCode().empty() || _toldCode == net.RoomCode() || !Write("online-code.txt", net.RoomCode()))
        return;
    _toldCode = net.RoomCode();
    GameLog::Info("Online autotest: oda " + _toldCode);
}

void RoomVisit::GetReady(const Net::NetService& net)
{
    // Whatever interrupts the wait starts it anew. With a delay of 5, a guest who comes at 10
    // makes it due at 15; if they leave at 12 and are back at 20, it is due at 25.
    if (net.Roster().size() < 2 || net.LocalElement() < 0 || net.LocalReady() || net.SeriesActive())
    {
        _readyAt = -1;
        return;
    }
    if (_readyAt < 0)
        _readyAt = Now() + _readyDelay;
    // An open invite panel is closed first; the ready button is then pressed on a later call.
    if (Now() >= _readyAt && !Tap("lobby-invite-close") && Tap("lobby-ready"))
        GameLog::Info("Online autotest: HAZIR");
}

void RoomVisit::Start(Net::NetService& net)
{
    // The exchange empties _series, so it is started once only.
    if (_series && net.HostOverrideAvailable()) // somebody doesn't get ready
        net.HostStartSeries(*std::exchange(_series, {}), net.Match);
    if (!_isHost || Is("ready") || net.Roster().size() < 2)
        return;
    if (_startAt < 0)
        _startAt = Now() + StartSeconds;
    if (Now() < _startAt)
        return;
    // Cleared before the start, so that a room that is still in the lobby gets a new countdown of
    // 1.5 seconds instead of a start with every call.
    _startAt = -1;
    net.HostStart(net.TrackWorld(), net.TrackLevel());
}
}
