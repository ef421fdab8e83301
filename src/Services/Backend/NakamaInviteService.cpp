#include "Services/Backend/NakamaInviteService.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Core/Net/RoomWire.h"
#include "Core/Social/PlatformCodec.h"
#include "Core/Social/SocialRules.h"
#include "Services/Analytics.h"
#include "Services/Backend/Answering.h"
#include "Services/Net/NetLog.h"

namespace Tornik::Services::Backend
{
namespace PlatformCodec = Core::Social::PlatformCodec;
namespace SocialRules = Core::Social::SocialRules;
using Net::NetLog;

NakamaInviteService::NakamaInviteService(std::shared_ptr<PlatformSession> session,
                                         std::shared_ptr<IFriendsService> friends)
    : _session(std::move(session)), _friends(std::move(friends))
{
    _accountChanged = _session->AccountChanged().Subscribe(
        [this]
        {
            _shown.clear();
            _pending.reset();
        });
}

void NakamaInviteService::Send(std::string friendId, std::string roomCode, std::function<void(bool)> done)
{
    Analytics::Log("invite_send", {{"room", roomCode}});
    NetLog::Write("davet gonder oda " + NetLog::Room(roomCode));
    const auto read = [self = shared_from_this(), roomCode](const CallReply& reply)
    {
        std::string reason = reply.Error;
        const bool isSent = reply.Ok() && Core::Net::RoomWire::ParseInviteReply(reply.Payload, reason);
        NetLog::Write("davet " + (isSent ? "gonderildi" : "GONDERILEMEDI (" + reason + ")") + " oda " +
                      NetLog::Room(roomCode));
        if (!isSent && reply.Status != 0)
            self->_friends->Refresh(); // whoever has parted with the player is told of by the lists alone
        return isSent;
    };
    AnswerFrom(_session, "room_invite", Core::Net::RoomWire::RoomInvite(roomCode, friendId), read, std::move(done));
}

void NakamaInviteService::Handle(const Notification& notification, std::int64_t serverNowMs)
{
    if (notification.Code != PlatformCodec::RoomInviteCode || !Remember(notification.Id))
        return;
    auto invite = PlatformCodec::TryParseRoomInvite(notification.Content, notification.SenderId);
    constexpr std::int64_t lateSeconds = 30; // later it isn't even told as missed
    const std::int64_t serverNow = serverNowMs / 1000;
    if (!invite || serverNow - lateSeconds > invite->ExpiresUnix)
        return;
    const std::int64_t left =
        std::clamp<std::int64_t>(invite->ExpiresUnix - serverNow, 0, SocialRules::InviteTtlSeconds);
    invite->SentUnix = left + Dates::NowMs() / 1000 - SocialRules::InviteTtlSeconds;

    if (const FriendEntry* const sender = _friends->Find(invite->FromId))
    {
        invite->FromElement = sender->Card.Element;
        if (invite->FromNick.empty())
            invite->FromNick = sender->Card.Nick;
    }
    if (invite->FromNick.empty())
        invite->FromNick = "?";

    const bool isHeard = _received.HasHandlers();
    NetLog::Write("davet geldi oda " + NetLog::Room(invite->RoomCode) + (isHeard ? "" : " (menu disinda, bekletildi)"));
    const auto received = std::make_shared<const Core::Social::RaceInvite>(std::move(*invite));
    if (isHeard)
        _received(received);
    else
        _pending = received;
}

bool NakamaInviteService::Remember(const std::string& id)
{
    if (id.empty() || std::ranges::find(_shown, id) != _shown.end())
        return false;
    _shown.push_back(id);
    if (_shown.size() > MaxShown)
        _shown.pop_front();
    return true;
}

RaceInviteRef NakamaInviteService::TakePending()
{
    RaceInviteRef invite = std::exchange(_pending, nullptr);
    return invite && SocialRules::InviteIsFresh(invite->SentUnix, Dates::NowMs() / 1000) ? invite : nullptr;
}
}
