#pragma once

#include <map>
#include <set>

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
    Reply Joined;                                      // the reply to whatever changes a clan
    std::optional<Core::Clan::ClanFindView> Found;
    std::optional<Core::Clan::ClanRankView> Ranking;
    std::optional<Core::Clan::ClanFeedView> Talk;
    std::vector<std::string> Ideas; // flags
    Core::Clan::ClanFlagCheck Checked{.Ok = true, .Why = {}, .Similar = {}, .Diff = {}};
    Core::Clan::ClanClaim Claimed;
    Core::Clan::ClanRoomTicket Ticket;
    std::set<std::string, std::less<>> Online;
    bool IsReachable = true; // for a new view
    bool HasTold = true;     // what Own is
    std::int32_t NotRead = 0;
    int Reads = 0; // of the talk, by a player who sees it
    std::vector<std::string> Asked;

    void AnswerAll()
    {
        while (!_waiting.empty())
            Answer();
    }
    void Answer()
    {
        ASSERT_FALSE(_waiting.empty());
        const auto answer = std::move(_waiting.front());
        _waiting.erase(_waiting.begin());
        answer();
    }

    [[nodiscard]] bool IsAsked() const { return !_waiting.empty(); } // anything that waits for its answer

    const Core::Clan::ClanView* Current() const override { return HasTold ? &Own : nullptr; }
    Event<>& Changed() override { return _changed; }
    Event<const Core::Clan::ClanRoomCall&>& RoomCalled() override { return _called; }
    Event<const Core::Clan::ClanNewsItem&>& News() override { return _news; }
    bool IsOnline(const std::string& uid) const override { return Online.contains(uid); }
    std::int32_t Unread() const override { return NotRead; }

    void Get(std::string cid, Done<std::optional<Core::Clan::ClanView>> done) override
    {
        Later(std::move(done), Find(Clans, cid));
    }
    void Line(std::string uid, Done<std::optional<Core::Clan::ClanLine>> done) override
    {
        Later(std::move(done), Find(Lines, uid));
    }
    void Refresh(Done<std::optional<Core::Clan::ClanView>> done) override
    {
        Later(std::move(done), IsReachable ? std::optional(Own) : std::nullopt);
    }
    void Find(std::string, Done<std::optional<Core::Clan::ClanFindView>> done) override
    {
        Later(std::move(done), Found);
    }
    void Rank(Done<std::optional<Core::Clan::ClanRankView>> done) override { Later(std::move(done), Ranking); }
    void ReadFeed(bool seen, Done<std::optional<Core::Clan::ClanFeedView>> done) override
    {
        Reads += seen ? 1 : 0;
        Later(std::move(done), Talk);
    }
    void SuggestFlags(Done<std::optional<std::vector<std::string>>> done) override
    {
        Later(std::move(done), std::optional(Ideas));
    }
    void CheckFlag(std::string code, Done<Core::Clan::ClanFlagCheck> done) override
    {
        Asked.push_back("check " + code);
        Later(std::move(done), Checked);
    }
    void Claim(std::int32_t week, Done<Core::Clan::ClanClaim> done) override
    {
        Asked.push_back("claim " + std::to_string(week));
        Later(std::move(done), Claimed);
    }
    void JoinRoom(std::string room, Done<Core::Clan::ClanRoomTicket> done) override
    {
        Asked.push_back("room " + room);
        Later(std::move(done), Ticket);
    }

    void Create(std::string name, std::string tag, std::string flag, Core::Clan::ClanEntry, std::int32_t, std::string,
                Replied done) override
    {
        Act("create " + name + " " + tag + " " + flag, std::move(done));
    }
    void Join(std::string cid, Replied done) override { Act("join " + cid, std::move(done)); }
    void Request(std::string cid, Replied done) override { Act("request " + cid, std::move(done)); }
    void CancelRequest(std::string cid, Replied done) override { Act("withdraw " + cid, std::move(done)); }
    void Approve(std::string uid, bool ok, Replied done) override
    {
        Act((ok ? "let " : "refuse ") + uid, std::move(done));
    }
    void Invite(std::string uid, Replied done) override { Act("invite " + uid, std::move(done)); }
    void Leave(Replied done) override { Act("leave", std::move(done)); }
    void Kick(std::string uid, Replied done) override { Act("kick " + uid, std::move(done)); }
    void SetRole(std::string uid, bool up, Replied done) override
    {
        Act((up ? "raise " : "lower ") + uid, std::move(done));
    }
    void Transfer(std::string uid, Replied done) override { Act("lead " + uid, std::move(done)); }
    void Settings(Core::Clan::ClanEntry entry, std::int32_t league, std::string, Replied done) override
    {
        Act("settings " + std::to_string(static_cast<int>(entry)) + " " + std::to_string(league), std::move(done));
    }
    void Rename(std::string name, std::string tag, Replied done) override
    {
        Act("rename '" + name + "' '" + tag + "'", std::move(done));
    }
    void SetFlag(std::string code, Replied done) override { Act("flag " + code, std::move(done)); }
    void Feed(Done<std::optional<std::vector<Core::Clan::ClanFeedCard>>>) override {}
    void Say(std::int32_t message, Replied done) override { Act("say " + std::to_string(message), std::move(done)); }
    void Say(std::int32_t message, std::string to, Replied done) override
    {
        Act("say " + std::to_string(message) + " to " + to, std::move(done));
    }
    void React(std::int32_t card, std::int32_t reaction, Replied done) override
    {
        Act("react " + std::to_string(card) + " " + std::to_string(reaction), std::move(done));
    }
    void Meet(std::int32_t kind, std::int64_t, Replied done) override
    {
        Act("meet " + std::to_string(kind), std::move(done));
    }
    void MeetAnswer(std::int32_t, std::int32_t answer, Replied done) override
    {
        Act("answer " + std::to_string(answer), std::move(done));
    }
    void MeetCancel(std::int32_t, Replied done) override { Act("cancel", std::move(done)); }
    void Pin(std::int32_t notice, Replied done) override { Act("pin " + std::to_string(notice), std::move(done)); }
    void Mute(std::string uid, bool, Replied done) override { Act("mute " + uid, std::move(done)); }
    void Prefs(std::int32_t notify, Replied done) override
    {
        Act("prefs " + std::to_string(notify),
            [this, notify, done = std::move(done)](const Reply& reply)
            {
                if (reply.Ok)
                    Own.Notify = notify;
                done(reply);
            });
    }

private:
    template <typename T>
    static std::optional<T> Find(const std::map<std::string, T>& known, const std::string& id)
    {
        const auto found = known.find(id);
        return found == known.end() ? std::nullopt : std::optional(found->second);
    }
    void Act(std::string what, Replied done)
    {
        Asked.push_back(std::move(what));
        Later(std::move(done), Joined);
    }
    template <typename T>
    void Later(Done<T> done, T answer)
    {
        _waiting.push_back(
            [done = std::move(done), answer = std::move(answer)]
            {
                if (done)
                    done(answer);
            });
    }

    std::vector<std::function<void()>> _waiting;
    Event<> _changed;
    Event<const Core::Clan::ClanRoomCall&> _called;
    Event<const Core::Clan::ClanNewsItem&> _news;
};
}
