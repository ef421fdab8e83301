#pragma once

#include <map>
#include <memory>
#include <set>

#include "Base/Task.h"
#include "Core/Clan/ClanNews.h"
#include "Services/Backend/IClanService.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/Backend/SocialFeed.h"

namespace Tornik::Services::Backend
{
class NakamaClanService final : public IClanService, public std::enable_shared_from_this<NakamaClanService>
{
public:
    NakamaClanService(std::shared_ptr<PlatformSession> session, std::shared_ptr<SocialFeed> social);

    [[nodiscard]] const Clan::ClanView* Current() const override { return _current ? &*_current : nullptr; }
    Event<>& Changed() override { return _changed; }
    Event<const Clan::ClanRoomCall&>& RoomCalled() override { return _roomCalled; }
    Event<const Clan::ClanNewsItem&>& News() override { return _news; }
    [[nodiscard]] bool IsOnline(const std::string& uid) const override;
    [[nodiscard]] std::int32_t Unread() const override { return HearsNews() ? _unread.Value() : 0; }

    void Refresh(Done<std::optional<Clan::ClanView>> done) override;
    void Get(std::string cid, Done<std::optional<Clan::ClanView>> done) override;
    void Find(std::string lang, Done<std::optional<Clan::ClanFindView>> done) override;
    void Rank(Done<std::optional<Clan::ClanRankView>> done) override;
    void Line(std::string uid, Done<std::optional<Clan::ClanLine>> done) override;

    void Create(std::string name, std::string tag, std::string flag, Clan::ClanEntry entry, std::int32_t league,
                std::string lang, Replied done) override;
    void Join(std::string cid, Replied done) override;
    void Request(std::string cid, Replied done) override;
    void CancelRequest(std::string cid, Replied done) override;
    void Approve(std::string uid, bool accept, Replied done) override;
    void Invite(std::string uid, Replied done) override;
    void Leave(Replied done) override;
    void Kick(std::string uid, Replied done) override;
    void SetRole(std::string uid, bool deputy, Replied done) override;
    void Transfer(std::string uid, Replied done) override;

    void Settings(Clan::ClanEntry entry, std::int32_t league, std::string lang, Replied done) override;
    void Rename(std::string name, std::string tag, Replied done) override;
    void SetFlag(std::string code, Replied done) override;
    void CheckFlag(std::string code, Done<Clan::ClanFlagCheck> done) override;
    void SuggestFlags(Done<std::optional<std::vector<std::string>>> done) override;
    void Claim(std::int32_t week, Done<Clan::ClanClaim> done) override;
    void JoinRoom(std::string room, Done<Clan::ClanRoomTicket> done) override;

    void Feed(Done<std::optional<std::vector<Clan::ClanFeedCard>>> done) override;
    void ReadFeed(bool seen, Done<std::optional<Clan::ClanFeedView>> done) override;
    void Say(std::int32_t message, Replied done) override;
    void Say(std::int32_t message, std::string toUid, Replied done) override;
    void React(std::int32_t cardId, std::int32_t reaction, Replied done) override;
    void Meet(std::int32_t kind, std::int64_t atMs, Replied done) override;
    void MeetAnswer(std::int32_t meetId, std::int32_t answer, Replied done) override;
    void MeetCancel(std::int32_t meetId, Replied done) override;
    void Pin(std::int32_t notice, Replied done) override;
    void Mute(std::string uid, bool on, Replied done) override;
    void Prefs(std::int32_t notify, Replied done) override;

private:
    // What an action changes besides the backend.
    enum class Then : bool
    {
        Nothing,
        Refresh // the clan is another one: Current follows before the caller hears of it
    };

    void Act(const char* id, std::string body, Then then, Replied done);
    void ActV11(const char* id, std::string body, Then then, Replied done); // refused where the backend is older
    Task<> ActAsync(const char* id, std::string body, Then then, Replied done);
    // For wishes about one thing, of which only the latest counts. While one is on its way the next waits for its
    // answer, and all hear what came of the last.
    void ActLatest(const char* id, const std::string& thing, std::string body, Replied done);
    Task<> SendLatest(const char* id, std::string thing);
    // Calls back with what `read` makes of the reply.
    template <typename T, typename Read>
    void View(const char* id, std::string body, Read read, Done<T> done) const;
    Task<std::optional<Clan::ClanView>> RefreshAsync();

    [[nodiscard]] bool IsV11() const { return _current && _current->V11; }
    [[nodiscard]] bool HearsNews() const { return IsV11() && _current->InClan(); }
    [[nodiscard]] bool IsMember(const std::string& uid) const;
    void Adopt(Clan::ClanView view);
    void Forget();
    void OnStatus(const std::string& uid, bool isThere);
    void OnNews(const Notification& notification);
    void OnRoomCall(const Notification& notification);
    void Count(Clan::ClanNewsItem item);

    const std::shared_ptr<PlatformSession> _session;
    const std::shared_ptr<SocialFeed> _social;
    std::optional<Clan::ClanView> _current;
    std::int64_t _asked = 0; // how often for Current
    std::int64_t _known = 0; // the last question whose answer still counted: answers may overtake each other
    Clan::ClanUnreadCounter _unread;
    std::set<std::string, std::less<>> _online; // members
    struct Wish
    {
        std::string Body;
        std::vector<Replied> Waiting;
    };
    std::map<std::string, Wish> _wishes; // on their way, by what they are about
    Event<> _changed;
    Event<const Clan::ClanRoomCall&> _roomCalled;
    Event<const Clan::ClanNewsItem&> _news;
    std::vector<Subscription> _subscriptions;
};
}
