#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Clan/ClanFeedCard.h"
#include "Core/Clan/ClanView.h"

namespace Tornik::Services::Backend
{
namespace Clan = Core::Clan;

// The player's clan, and all clans. Everything that asks the backend returns at once and calls back later, in any case;
// what it gives is none when nobody answered or the answer made no sense, and a reply carries the reason.
class IClanService
{
public:
    template <typename T>
    using Done = std::function<void(T)>;
    using Replied = Done<Clan::ClanReply>;

    virtual ~IClanService() = default;

    [[nodiscard]] virtual const Clan::ClanView* Current() const = 0; // null before the first answer
    virtual Event<>& Changed() = 0;                                  // Current, Unread or IsOnline
    virtual Event<const Clan::ClanRoomCall&>& RoomCalled() = 0;
    virtual Event<const Clan::ClanNewsItem&>& News() = 0;
    [[nodiscard]] virtual bool IsOnline(const std::string& uid) const = 0; // a member of the clan
    [[nodiscard]] virtual std::int32_t Unread() const = 0;

    virtual void Refresh(Done<std::optional<Clan::ClanView>> done) = 0;
    virtual void Get(std::string cid, Done<std::optional<Clan::ClanView>> done) = 0;
    virtual void Find(std::string lang, Done<std::optional<Clan::ClanFindView>> done) = 0;
    virtual void Rank(Done<std::optional<Clan::ClanRankView>> done) = 0;
    virtual void Line(std::string uid, Done<std::optional<Clan::ClanLine>> done) = 0;

    // Membership. What succeeds has changed Current when it calls back.
    virtual void Create(std::string name, std::string tag, std::string flag, Clan::ClanEntry entry, std::int32_t league,
                        std::string lang, Replied done) = 0;
    virtual void Join(std::string cid, Replied done) = 0;
    virtual void Request(std::string cid, Replied done) = 0;
    virtual void CancelRequest(std::string cid, Replied done) = 0;
    virtual void Approve(std::string uid, bool accept, Replied done) = 0;
    virtual void Invite(std::string uid, Replied done) = 0;
    virtual void Leave(Replied done) = 0;
    virtual void Kick(std::string uid, Replied done) = 0;
    virtual void SetRole(std::string uid, bool deputy, Replied done) = 0;
    virtual void Transfer(std::string uid, Replied done) = 0;

    virtual void Settings(Clan::ClanEntry entry, std::int32_t league, std::string lang, Replied done) = 0;
    virtual void Rename(std::string name, std::string tag, Replied done) = 0;
    virtual void SetFlag(std::string code, Replied done) = 0;
    virtual void CheckFlag(std::string code, Done<Clan::ClanFlagCheck> done) = 0;
    virtual void SuggestFlags(Done<std::optional<std::vector<std::string>>> done) = 0;
    virtual void Claim(std::int32_t week, Done<Clan::ClanClaim> done) = 0;
    virtual void JoinRoom(std::string room, Done<Clan::ClanRoomTicket> done) = 0;

    virtual void Feed(Done<std::optional<std::vector<Clan::ClanFeedCard>>> done) = 0;
    virtual void ReadFeed(bool seen, Done<std::optional<Clan::ClanFeedView>> done) = 0; // seen: the player looks at it
    virtual void Say(std::int32_t message, Replied done) = 0;
    virtual void Say(std::int32_t message, std::string toUid, Replied done) = 0;
    virtual void React(std::int32_t cardId, std::int32_t reaction, Replied done) = 0;
    virtual void Meet(std::int32_t kind, std::int64_t atMs, Replied done) = 0;
    virtual void MeetAnswer(std::int32_t meetId, std::int32_t answer, Replied done) = 0;
    virtual void MeetCancel(std::int32_t meetId, Replied done) = 0;
    virtual void Pin(std::int32_t notice, Replied done) = 0;
    virtual void Mute(std::string uid, bool on, Replied done) = 0;
    virtual void Prefs(std::int32_t notify, Replied done) = 0;
};
}
