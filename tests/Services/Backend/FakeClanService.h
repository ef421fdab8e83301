#pragma once

#include <map>

#include <gtest/gtest.h>

#include "Services/Backend/IClanService.h"

namespace Tornik::Tests
{
// A backend's clans that answer when the test says so: by Answer, the oldest question first.
class FakeClanService : public Services::Backend::IClanService
{
    using Reply = Core::Clan::ClanReply;

public:
    Core::Clan::ClanView Own;
    std::map<std::string, Core::Clan::ClanLine> Lines; // by account
    std::map<std::string, Core::Clan::ClanView> Clans; // by id
    Reply Joined;
    std::int32_t NotRead = 0;
    std::vector<std::string> Asked;

    void Answer()
    {
        ASSERT_FALSE(_waiting.empty());
        const auto answer = std::move(_waiting.front());
        _waiting.erase(_waiting.begin());
        answer();
    }

    const Core::Clan::ClanView* Current() const override { return &Own; }
    Event<>& Changed() override { return _changed; }
    Event<const Core::Clan::ClanRoomCall&>& RoomCalled() override { return _called; }
    Event<const Core::Clan::ClanNewsItem&>& News() override { return _news; }
    bool IsOnline(const std::string&) const override { return false; }
    std::int32_t Unread() const override { return NotRead; }

    void Get(std::string cid, Done<std::optional<Core::Clan::ClanView>> done) override
    {
        Later(std::move(done), Find(Clans, cid));
    }
    void Line(std::string uid, Done<std::optional<Core::Clan::ClanLine>> done) override
    {
        Later(std::move(done), Find(Lines, uid));
    }
    void Join(std::string cid, Replied done) override
    {
        Asked.push_back("join " + cid);
        Later(std::move(done), Joined);
    }
    void Request(std::string cid, Replied done) override
    {
        Asked.push_back("request " + cid);
        Later(std::move(done), Joined);
    }

    // Nobody asks the rest yet.
    void Refresh(Done<std::optional<Core::Clan::ClanView>>) override {}
    void Find(std::string, Done<std::optional<Core::Clan::ClanFindView>>) override {}
    void Rank(Done<std::optional<Core::Clan::ClanRankView>>) override {}
    void Create(std::string, std::string, std::string, Core::Clan::ClanEntry, std::int32_t, std::string,
                Replied) override
    {
    }
    void CancelRequest(std::string, Replied) override {}
    void Approve(std::string, bool, Replied) override {}
    void Invite(std::string, Replied) override {}
    void Leave(Replied) override {}
    void Kick(std::string, Replied) override {}
    void SetRole(std::string, bool, Replied) override {}
    void Transfer(std::string, Replied) override {}
    void Settings(Core::Clan::ClanEntry, std::int32_t, std::string, Replied) override {}
    void Rename(std::string, std::string, Replied) override {}
    void SetFlag(std::string, Replied) override {}
    void CheckFlag(std::string, Done<Core::Clan::ClanFlagCheck>) override {}
    void SuggestFlags(Done<std::optional<std::vector<std::string>>>) override {}
    void Claim(std::int32_t, Done<Core::Clan::ClanClaim>) override {}
    void JoinRoom(std::string, Done<Core::Clan::ClanRoomTicket>) override {}
    void Feed(Done<std::optional<std::vector<Core::Clan::ClanFeedCard>>>) override {}
    void ReadFeed(bool, Done<std::optional<Core::Clan::ClanFeedView>>) override {}
    void Say(std::int32_t, Replied) override {}
    void Say(std::int32_t, std::string, Replied) override {}
    void React(std::int32_t, std::int32_t, Replied) override {}
    void Meet(std::int32_t, std::int64_t, Replied) override {}
    void MeetAnswer(std::int32_t, std::int32_t, Replied) override {}
    void MeetCancel(std::int32_t, Replied) override {}
    void Pin(std::int32_t, Replied) override {}
    void Mute(std::string, bool, Replied) override {}
    void Prefs(std::int32_t, Replied) override {}

private:
    template <typename T>
    static std::optional<T> Find(const std::map<std::string, T>& known, const std::string& id)
    {
        const auto found = known.find(id);
        return found == known.end() ? std::nullopt : std::optional(found->second);
    }
    template <typename T>
    void Later(Done<T> done, T answer)
    {
        _waiting.push_back([done = std::move(done), answer = std::move(answer)] { done(answer); });
    }

    std::vector<std::function<void()>> _waiting;
    Event<> _changed;
    Event<const Core::Clan::ClanRoomCall&> _called;
    Event<const Core::Clan::ClanNewsItem&> _news;
};
}
