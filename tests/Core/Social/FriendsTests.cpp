/*
 * Checks the friends list, the invite inbox and the pending invites without a network or a clock:
 * cards are built by hand, and the time in seconds is passed in. Rows are compared by their keys,
 * which shows order and content at once. In the inbox and pending tests later calls build on the
 * state left by earlier ones, so their steps can't be reordered.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Social/FriendsLayout.h"
#include "Core/Social/InviteInbox.h"
#include "Core/Social/PendingInvites.h"
#include "Core/Social/SocialRules.h"

using namespace Tornik::Core::Social;
using testing::ElementsAre;

namespace
{
PlayerCard Player(std::string id)
{
    PlayerCard card;
    card.Id = std::move(id);
    return card;
}
FriendEntry Entry(std::string id, std::string nick, Presence presence, FriendState state = FriendState::Friend)
{
    return {{.Id = std::move(id), .Nick = std::move(nick)}, state, presence};
}
// A key is the row's kind as a number and the player's id: 0 is an invite, 2 a friend, 3 a request
// received, 4 one sent, 5 a recent player.
std::vector<std::string> Keys(const FriendsLayout::Rows& rows)
{
    std::vector<std::string> keys;
    for (const FriendRowModel& row : rows)
        keys.push_back(row.Key());
    return keys;
}
RaceInviteRef Invite(std::string from, std::int64_t sent)
{
    RaceInvite invite;
    invite.FromId = std::move(from);
    invite.SentUnix = sent;
    return std::make_shared<RaceInvite>(invite);
}
}

TEST(FriendsLayout, PutsThoseWhoCanRaceFirst)
{
    const FriendEntry entries[] = {Entry("u", "umut", Presence::Offline),
                                   Entry("c", "Can", Presence::Racing),
                                   Entry("z", "zeki", Presence::Online),
                                   Entry("a", "Ali", Presence::InLobby),
                                   Entry("o", "Oya", Presence::Offline, FriendState::OutgoingRequest),
                                   Entry("i", "Işıl", Presence::Online, FriendState::IncomingRequest)};
    const RaceInviteRef live[] = {Invite("z", 0)};
    // z gets an invite row and keeps the friend row. Those online or in a lobby come before the
    // racing, and the offline come last. Requests don't show here.
    EXPECT_THAT(Keys(FriendsLayout::Friends(live, {}, entries)), ElementsAre("0:z", "2:a", "2:z", "2:c", "2:u"));
    EXPECT_THAT(Keys(FriendsLayout::Requests(std::span(entries).subspan(5), entries)), ElementsAre("3:i", "4:o"));
    // i is online too, but isn't a friend yet.
    EXPECT_EQ(FriendsLayout::OnlineCount(entries), 3);

    const PlayerCard recent[] = {Player("a"), Player(""), Player("new")};
    const std::string known[] = {"a"};
    EXPECT_THAT(Keys(FriendsLayout::Recent(recent, known)), ElementsAre("5:new"));
}

TEST(FriendsLayout, KeepsRowsWhereThePlayerSeesThem)
{
    const auto rows = [](std::initializer_list<const char*> ids)
    {
        FriendsLayout::Rows result;
        for (const char* id : ids)
            result.push_back({FriendRowKind::Friend, Player(id), Presence::Online, {}});
        return result;
    };
    const std::string shown[] = {"2:b", "2:x", "2:a"};
    // b and a stay in the order shown, x is gone, and c goes to the end because it is new.
    const auto kept = FriendsLayout::KeepOrder(shown, rows({"a", "c", "b"}));
    EXPECT_THAT(Keys(kept), ElementsAre("2:b", "2:a", "2:c"));
}

TEST(SocialRules, RemembersTwelvePlayersEachOnce)
{
    std::vector<PlayerCard> recent;
    for (int i = 0; i < 13; ++i)
        SocialRules::PushRecent(recent, Player(std::to_string(i)));
    SocialRules::PushRecent(recent, Player(""));
    // The thirteen pushes left 12 down to 1, newest first. Index 2 is player 10, who moves to the
    // front instead of appearing twice.
    SocialRules::PushRecent(recent, recent[2]);
    EXPECT_EQ(recent.size(), 12u);
    EXPECT_EQ(recent[0].Id, "10");
    EXPECT_EQ(recent[11].Id, "1");

    EXPECT_TRUE(SocialRules::Matches("Zıpzıp Jöle", "ZIP"));
    EXPECT_FALSE(SocialRules::Matches("Zıpzıp Jöle", " .! "));
    EXPECT_TRUE(SocialRules::InviteIsFresh(100, 160));
    EXPECT_FALSE(SocialRules::InviteIsFresh(100, 161) || SocialRules::InviteIsFresh(100, 99));
    EXPECT_EQ(SocialRules::PresenceName(9), "Çevrim dışı");
}

TEST(InviteInbox, TakesWhatStillHolds)
{
    InviteInbox inbox;
    using enum InviteArrival;
    EXPECT_EQ(inbox.Receive(nullptr, 100), Ignored);
    EXPECT_EQ(inbox.Receive(Invite("", 100), 100), Ignored);
    // An invite holds for 60 seconds: at 100, one sent at 39 is 61 old, and one sent at 101 lies
    // in the future. The one sent at 49 still holds, but is only noted as missed.
    EXPECT_EQ(inbox.Receive(Invite("a", 39), 100), Ignored);
    EXPECT_EQ(inbox.Receive(Invite("a", 101), 100), Ignored);
    EXPECT_EQ(inbox.Receive(Invite("a", 49), 100), Missed);
    EXPECT_EQ(inbox.Receive(Invite("a", 100), 100), Shown);
    EXPECT_TRUE(inbox.Missed().empty()) << "the new one replaces it";
    EXPECT_EQ(inbox.Receive(Invite("b", 105), 105), Queued);
    EXPECT_EQ(inbox.Receive(Invite("a", 108), 108), Refreshed);
    EXPECT_TRUE(inbox.IsBanner(117)) << "the card came up anew";
    // The banner lasts ten seconds, and the repeat at 108 started them again.
    EXPECT_FALSE(inbox.IsBanner(118));
    for (int i = 0; i < 9; ++i)
        (void)inbox.Receive(Invite("m" + std::to_string(i), 49), 100);
    // Newest first and eight at most, so m0 fell off the end.
    EXPECT_EQ(inbox.Missed().size(), 8u);
    EXPECT_EQ(inbox.Missed().back()->FromId, "m1");
}

TEST(InviteInbox, TheNextComesUpByItselfOnlyWhenTheFirstRunsOut)
{
    InviteInbox inbox;
    inbox.Receive(Invite("a", 100), 100);
    inbox.Receive(Invite("b", 130), 130);
    inbox.Receive(Invite("c", 131), 131);
    // a runs out at 160, 60 seconds after it was sent. Only then does b come up, with a banner of
    // its own.
    EXPECT_FALSE(inbox.Tick(159));
    EXPECT_TRUE(inbox.Tick(160));
    EXPECT_EQ(inbox.Missed().front()->FromId, "a");
    EXPECT_TRUE(inbox.IsBanner(169));

    const RaceInviteRef top = inbox.Active();
    inbox.Accept(top);
    EXPECT_EQ(inbox.Active()->FromId, "c");
    EXPECT_FALSE(inbox.IsBanner(170));
    // Reopening shows the banner for five seconds, not ten.
    inbox.Reopen(170);
    EXPECT_TRUE(inbox.IsBanner(174));
    EXPECT_FALSE(inbox.IsBanner(175));
    inbox.Muted = true;
    inbox.Reopen(175);
    EXPECT_FALSE(inbox.IsBanner(175));
    inbox.Decline();
    EXPECT_EQ(inbox.Active(), nullptr);
    EXPECT_EQ(inbox.Missed().size(), 1u) << "what is declined isn't missed";
}

TEST(PendingInvites, LastAMinuteOrUntilTheFriendComes)
{
    PendingInvites pending;
    pending.Add({"a", "Ali", 1, 100});
    pending.Add({"b", "Banu", 2, 100});
    pending.Add({"a", "Ali", 1, 110});
    pending.Add({"", "", 0, 100});
    // The second a replaces the first, and the empty id isn't taken.
    EXPECT_EQ(pending.Count(), 2u);
    EXPECT_FALSE(pending.Prune(160, {}));
    // Prune tells whether it removed something. At 161 b is 61 seconds old, while the renewed a is
    // only 51.
    EXPECT_TRUE(pending.Prune(161, {}));
    EXPECT_TRUE(pending.Contains("a") && !pending.Contains("b"));
    const std::string inRoom[] = {"a"};
    EXPECT_TRUE(pending.Prune(161, inRoom));
    pending.Add({"a", "Ali", 1, 100});
    EXPECT_TRUE(pending.Prune(99, {})) << "the clock went back";
}
