/*
 * Answers the questions of the clan interface from public fields that its owner fills in
 * beforehand. The callback runs inside the call itself, except for a line that is held back until
 * ReleaseLine. Calls that would change the clan mostly get a reply with "network" as the reason;
 * flags and creation are answered with success but leave View as it is, and Prefs really stores
 * its value. RaiseNews plays the part of the backend: it updates View and then tells the
 * listeners.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "Core/Clan/ClanNews.h"
#include "Services/Backend/IClanService.h"

namespace Tornik::UI
{
// Clans without a backend, to look at: what is asked for is answered at once from what was put in here, and what would
// change a clan is refused as if nobody answered.
class ClanPreviewService final : public Services::Backend::IClanService
{
public:
    using ClanView = Core::Clan::ClanView;
    using ClanReply = Core::Clan::ClanReply;

    // An empty View and a View without a clan are different: the first is a backend that doesn't
    // answer, the second a player who belongs to no clan.
    std::optional<ClanView> View; // of the player; none: nobody answers
    std::optional<Core::Clan::ClanFindView> Found;
    std::optional<Core::Clan::ClanRankView> Ranking;
    std::optional<Core::Clan::ClanFeedView> Talk;
    std::map<std::string, Core::Clan::ClanLine> Lines; // by account
    // Used for an account that has no entry in Lines. If this is empty as well, the answer is
    // empty.
    std::optional<Core::Clan::ClanLine> AnyLine;       // of all others
    std::map<std::string, ClanView> Others;            // by clan
    std::vector<std::string> Ideas;                    // flags
    // While it is set, CheckFlag turns down whatever flag it is given.
    std::optional<Core::Clan::ClanCard> Similar;       // to every flag that is checked
    std::vector<std::string> SimilarDiff;
    std::set<std::string, std::less<>> Online;
    std::string Me = "me";  // whose own news are none
    // There is room for one held answer. A second request replaces the first, whose callback then
    // never runs.
    bool HoldLines = false; // the last one that was asked for comes with ReleaseLine
    // Counts requests, not answers, so a held line is counted when it is asked for.
    std::int32_t LineCalls = 0;
    std::int32_t GetCalls = 0;

    void ReleaseLine()
    {
        // The field is emptied before the call: the callback may ask for another line, and that
        // one must not be wiped out afterwards. A second release without a new request does
        // nothing.
        if (const auto held = std::exchange(_heldLine, nullptr))
            held();
    }
    // As if it had just happened in the clan.
    void RaiseNews(Core::Clan::ClanNewsItem item)
    {
        using Core::Clan::ClanNewsKind;
        // A kind that the caller has set is kept. Otherwise it is decided from the player's own
        // muted members and notify setting, so these must be in View before the news is raised.
        if (View && item.Kind == ClanNewsKind::None && !item.Off)
            item.Kind = Core::Clan::ClanNews::Decide(item.Card, Me, View->Muted, View->Notify);
        // Counted before the events, so that listeners who ask for Unread already get the new
        // number. News that stays without a kind isn't counted, but both events are still raised.
        if (View && item.Kind != ClanNewsKind::None)
            ++View->Unread;
        _news(item);
        _changed();
    }

    // Points into View itself: changes to it show through the pointer, and it must not be used
    // after View has been emptied.
    [[nodiscard]] const ClanView* Current() const override { return View ? &*View : nullptr; }
    Event<>& Changed() override { return _changed; }
    Event<const Core::Clan::ClanRoomCall&>& RoomCalled() override { return _roomCalled; }
    Event<const Core::Clan::ClanNewsItem&>& News() override { return _news; }
    [[nodiscard]] bool IsOnline(const std::string& uid) const override { return Online.contains(uid); }
    [[nodiscard]] std::int32_t Unread() const override { return View ? View->Unread : 0; }

    // Hands out View as it stands and doesn't raise Changed.
    void Refresh(Done<std::optional<ClanView>> done) override { Answer(done, View); }
    void Get(std::string cid, Done<std::optional<ClanView>> done) override
    {
        ++GetCalls;
        Answer(done, Of(Others, cid));
    }
    void Find(std::string, Done<std::optional<Core::Clan::ClanFindView>> done) override { Answer(done, Found); }
    void Rank(Done<std::optional<Core::Clan::ClanRankView>> done) override { Answer(done, Ranking); }
    void Line(std::string uid, Done<std::optional<Core::Clan::ClanLine>> done) override
    {
        ++LineCalls;
        // The account and the callback are moved into the closure because it may outlive this
        // call. The line is looked up when the closure runs, so what is put into Lines while it is
        // held still counts.
        auto answer = [this, uid = std::move(uid), done = std::move(done)]
        {
            const auto line = Of(Lines, uid);
            Answer(done, line ? line : AnyLine);
        };
        if (HoldLines)
            _heldLine = std::move(answer);
        else
            answer();
    }
    void ReadFeed(bool, Done<std::optional<Core::Clan::ClanFeedView>> done) override { Answer(done, Talk); }
    void Feed(Done<std::optional<std::vector<Core::Clan::ClanFeedCard>>> done) override
    {
        Answer(done, Talk ? std::optional(Talk->Cards) : std::nullopt);
    }
    void SuggestFlags(Done<std::optional<std::vector<std::string>>> done) override
    {
        Answer(done, std::optional(Ideas));
    }
    void CheckFlag(std::string, Done<Core::Clan::ClanFlagCheck> done) override
    {
        // The number falls with each difference: one entry in SimilarDiff gives 6 - 1 = 5, two
        // give 4. Without Similar, every flag is fine.
        Answer(done, Similar ? Core::Clan::ClanFlagCheck{false, "similar", Similar,
                                                         6 - static_cast<std::int32_t>(SimilarDiff.size()), SimilarDiff}
                             : Core::Clan::ClanFlagCheck{.Ok = true, .Why = {}, .Similar = {}, .Diff = {}});
    }
    // Success without effect: View keeps its old flag, and Changed isn't raised.
    void SetFlag(std::string, Replied done) override { Answer(done, Good()); }
    void Create(std::string, std::string, std::string, Core::Clan::ClanEntry, std::int32_t, std::string,
                Replied done) override
    {
        Answer(done, Good());
    }

    void Join(std::string, Replied done) override { Refuse(done); }
    void Request(std::string, Replied done) override { Refuse(done); }
    void CancelRequest(std::string, Replied done) override { Refuse(done); }
    void Approve(std::string, bool, Replied done) override { Refuse(done); }
    void Invite(std::string, Replied done) override { Refuse(done); }
    void Leave(Replied done) override { Refuse(done); }
    void Kick(std::string, Replied done) override { Refuse(done); }
    void SetRole(std::string, bool, Replied done) override { Refuse(done); }
    void Transfer(std::string, Replied done) override { Refuse(done); }
    void Settings(Core::Clan::ClanEntry, std::int32_t, std::string, Replied done) override { Refuse(done); }
    void Rename(std::string, std::string, Replied done) override { Refuse(done); }
    // Claim and JoinRoom have reply types of their own, so they can't go through Refuse, which is
    // for plain replies.
    void Claim(std::int32_t, Done<Core::Clan::ClanClaim> done) override { Answer(done, No<Core::Clan::ClanClaim>()); }
    void JoinRoom(std::string, Done<Core::Clan::ClanRoomTicket> done) override
    {
        Answer(done, No<Core::Clan::ClanRoomTicket>());
    }
    void Say(std::int32_t, Replied done) override { Refuse(done); }
    void Say(std::int32_t, std::string, Replied done) override { Refuse(done); }
    void React(std::int32_t, std::int32_t, Replied done) override { Refuse(done); }
    void Meet(std::int32_t, std::int64_t, Replied done) override { Refuse(done); }
    void MeetAnswer(std::int32_t, std::int32_t, Replied done) override { Refuse(done); }
    void MeetCancel(std::int32_t, Replied done) override { Refuse(done); }
    void Pin(std::int32_t, Replied done) override { Refuse(done); }
    void Mute(std::string, bool, Replied done) override { Refuse(done); }
    void Prefs(std::int32_t notify, Replied done) override
    {
        // Needs a View with V11; otherwise it is refused like the rest. The stored value is what
        // RaiseNews goes by from then on.
        const bool canChoose = View && View->V11;
        if (canChoose)
            View->Notify = notify;
        Answer(done, canChoose ? Good() : No<ClanReply>());
    }

private:
    // The type_identity_t keeps the second argument out of the deduction: T comes from the
    // callback alone, and the answer converts to it. Without that, a std::nullopt or a plain value
    // where an optional is wanted wouldn't compile. A caller who passes no callback is passed
    // over.
    template <typename T>
    static void Answer(const Done<T>& done, const std::type_identity_t<T>& answer)
    {
        if (done)
            done(answer);
    }
    // Works for each reply type that can be made empty and has a Why.
    template <typename T>
    static T No()
    {
        T none{};
        none.Why = "network";
        return none;
    }
    static ClanReply Good()
    {
        ClanReply reply;
        reply.Ok = true;
        return reply;
    }
    static void Refuse(const Replied& done) { Answer(done, No<ClanReply>()); }
    // Gives a copy of the entry, or nothing for an unknown id; it never adds one to the map, as
    // operator[] would.
    template <typename T>
    static std::optional<T> Of(const std::map<std::string, T>& known, const std::string& id)
    {
        const auto found = known.find(id);
        return found == known.end() ? std::nullopt : std::optional(found->second);
    }

    // Empty unless a line is being held.
    std::function<void()> _heldLine;
    Event<> _changed;
    Event<const Core::Clan::ClanRoomCall&> _roomCalled;
    Event<const Core::Clan::ClanNewsItem&> _news;
};
}
