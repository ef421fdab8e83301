/*
 * Feeds JSON written by hand to the codecs and invite rules and checks what they let through. A
 * bad number is clamped or replaced, a bad entry is dropped, and unreadable text gives no result,
 * an error or a default. What goes out is compared as exact text, so the order of fields counts.
 * The last test goes on from a parsed state to the steps, coins and lines shown for it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Wallet/InviteRewards.h"
#include "Core/Social/InviteProgress.h"
#include "Core/Social/InviteRules.h"
#include "Core/Social/PlatformCodec.h"
#include "Core/Social/ProfileCodec.h"

using namespace Tornik::Core;
using namespace Social;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
constexpr std::string_view Uuid = "01234567-89ab-cdef-0123-456789abcdef";

// The arguments aren't escaped, so they must hold no quotes; expires goes in bare, as a JSON
// number.
std::string RoomInvite(std::string_view from, std::string_view nick, std::string_view invite, std::string_view expires)
{
    return R"({"from":")" + std::string(from) + R"(","nick":")" + std::string(nick) + R"(","inv":")" +
           std::string(invite) + R"(","room":")" + std::string(Uuid) + R"(.node1","exp":)" + std::string(expires) + "}";
}
// The empty entry in front is there to be skipped by the reader. count must be at least 1, or the
// comma would leave broken JSON.
std::string Entries(int count, const std::string& rest)
{
    std::string json;
    for (int i = 0; i < count; ++i)
        json += (i > 0 ? ",{\"id\":\"p" : "{\"id\":\"p") + std::to_string(i) + "\",\"n\":\"Ali\",\"e\":1," + rest + "}";
    return "{\"entries\":[{}," + json + "]}";
}

InviteRow Row(std::int32_t races, std::int32_t joint)
{
    InviteRow row;
    row.Counts = row.Coins = row.Ladder = true;
    row.Races = races;
    row.Joint = joint;
    return row;
}
}

TEST(PlatformCodec, ReadsOnlyPlayersThatCanBe)
{
    // State 1 is a friend, 2 a request received and 3 one sent; 4 drops the entry, as do a missing
    // card, an id with a dot and a nick of two letters. Element 12 becomes 9, rating -5 becomes 0,
    // and a rating written as text gives 1000.
    const auto lists = PlatformCodec::ParseFriends(R"({"friends":[
        {"card":{"id":"a","nick":"Ali","element":12,"rating":-5},"state":1},
        {"card":{"id":"b","nick":"Banu","rating":"1500"},"state":2},
        {"card":{"id":"c","nick":"Can"},"state":3},
        {"card":{"id":"d","nick":"Deniz"},"state":4},{"state":1},7,
        {"card":{"id":"e.f","nick":"Efe"},"state":1},{"card":{"id":"g","nick":"ab"},"state":1}],
        "blocked":["x","y/z",3]})")
                           .value();
    ASSERT_THAT(lists.Friends, SizeIs(2));
    EXPECT_EQ(lists.Friends[0].Card, (PlayerCard{"a", "Ali", 9, 0}));
    // Sent requests stay in Friends, told apart by their State; only received ones go to Requests.
    EXPECT_EQ(lists.Friends[1].State, FriendState::OutgoingRequest);
    ASSERT_THAT(lists.Requests, SizeIs(1));
    EXPECT_EQ(lists.Requests[0].Card.Rating, 1000);
    EXPECT_THAT(lists.Blocked, ElementsAre("x"));

    // The player's own id is left out.
    EXPECT_THAT(PlatformCodec::ParseCards(R"({"results":[{"id":"me","nick":"Ben Ben"},{"id":"a","nick":"Ali"}]})",
                                          "results", "me"),
                SizeIs(1));
    EXPECT_FALSE(PlatformCodec::ParseFriends("nonsense"));
}

TEST(PlatformCodec, TakesNoListThatHasNoEnd)
{
    // Each row carries the fields both parsers look for. Doubling it past 100,000 characters gives
    // 2048 rows of the same player, so the lists are cut by count, and repeats aren't merged.
    std::string rows = R"({"id":"a","nick":"Ali","card":{"id":"a","nick":"Ali"},"state":2})";
    while (rows.size() < 100'000)
        rows += "," + rows;
    const std::string json = R"({"friends":[)" + rows + "]}";
    EXPECT_THAT(PlatformCodec::ParseFriends(json)->Requests, SizeIs(PlatformCodec::MaxCards));
    EXPECT_THAT(PlatformCodec::ParseCards(json, "friends", ""), SizeIs(PlatformCodec::MaxCards));
}

TEST(PlatformCodec, SomebodyWhoIsThereIsNeverOffline)
{
    EXPECT_EQ(PlatformCodec::StatusJson(Presence::InLobby), R"({"st":2})");
    // A status that came at all means somebody is there, so even 0 and unreadable text give
    // Online.
    for (const std::string_view text : {R"({"st":0})", R"({"st":7})", R"({"st":"2"})", ""})
        EXPECT_EQ(PlatformCodec::ParseStatus(text), Presence::Online) << text;
    EXPECT_EQ(PlatformCodec::ParseStatus(R"({"st":3})"), Presence::Racing);
}

TEST(PlatformCodec, InvitationsSpeakForTheirSender)
{
    const auto invite = PlatformCodec::TryParseRoomInvite(RoomInvite("a", "!", Uuid, "1700000060"), "a");
    ASSERT_TRUE(invite);
    // The message carries only its expiry, and the sending time is taken as 60 seconds before it.
    EXPECT_EQ(invite->SentUnix, 1'700'000'000);
    EXPECT_EQ(invite->FromNick, "") << "a bad name alone does no harm";
    const std::string shouting = "01234567-89AB-cdef-0123-456789abcdef";
    // The sender named inside must be the one it came from. A zero expiry, capitals in the invite
    // id and an empty one are refused too.
    EXPECT_FALSE(PlatformCodec::TryParseRoomInvite(RoomInvite("a", "Ali", Uuid, "1700000060"), "b"));
    EXPECT_FALSE(PlatformCodec::TryParseRoomInvite(RoomInvite("a", "Ali", Uuid, "0"), "a"));
    EXPECT_FALSE(PlatformCodec::TryParseRoomInvite(RoomInvite("a", "Ali", shouting, "1700000060"), "a"));
    EXPECT_FALSE(PlatformCodec::TryParseRoomInvite(RoomInvite("a", "Ali", "", "1700000060"), "a"));

    // This form has its time in milliseconds, cut to whole seconds. With an empty sender the name
    // inside stands.
    const auto old =
        PlatformCodec::TryParseInvite(R"({"from":"a","nick":"Ali","room":"AB1CD","ts":1700000000999})", "");
    EXPECT_EQ(old->Invite.SentUnix, 1'700'000'000);
    EXPECT_FALSE(PlatformCodec::TryParseInvite(R"({"from":"a","nick":"Ali","room":"AB1C","ts":1})", ""));
}

TEST(PlatformCodec, BoardsEndAtTheirLimits)
{
    EXPECT_THAT(PlatformCodec::ParseCupBoard(Entries(1500, "\"t\":600")), SizeIs(1000));
    // 600 is the least t taken and 100000 the highest r; an entry without its value is dropped.
    EXPECT_THAT(PlatformCodec::ParseCupBoard(Entries(1, "\"t\":599")), IsEmpty());
    EXPECT_THAT(PlatformCodec::ParseCupBoard(Entries(1, "\"x\":1")), IsEmpty());
    EXPECT_THAT(PlatformCodec::ParseEliteTop(Entries(250, "\"r\":100000")), SizeIs(100));
    EXPECT_THAT(PlatformCodec::ParseEliteTop(Entries(1, "\"r\":100001")), IsEmpty());
}

TEST(ProfileCodec, PublishesWhatItReadsBack)
{
    Meta::ProfileCard card;
    card.Title = "nonsense";
    // The repeat and the nonsense don't use up a place, so V10, K1 and V100 are left.
    card.Showcase = {"V10", "V10", "nonsense", "K1", "V100", "R1"};
    card.StoryStars = 5000;
    card.Races = 20;
    card.Wins = 50;
    EXPECT_EQ(PlatformCodec::ProfileSetJson(-3, 250'000, &card),
              R"({"element":0,"rating":100000,"card":{"title":"","show":"V10,K1,V100","best":-1,"frame":-1,"pass":-1,)"
              R"("races":20,"wins":50,"cups":0,"stars":1000}})");
    Meta::ProfileCard read;
    read.Nick = "Ali";
    EXPECT_TRUE(ProfileCodec::TryParse("{" + ProfileCodec::Body(card) + "}", read));
    // The 50 wins went out as they were, but reading caps them at the 20 races.
    EXPECT_EQ(read.Wins, 20);
    EXPECT_THAT(read.Showcase, ElementsAre("V10", "K1", "V100"));
    // The body holds no nick, so the one set before reading stays.
    EXPECT_EQ(read.Nick, "Ali");
    EXPECT_FALSE(ProfileCodec::TryParse("[]", read));
    EXPECT_EQ(PlatformCodec::RowsJson(""), R"({"rows":{}})");
    EXPECT_EQ(PlatformCodec::RowsJson("[1]"), R"({"rows":[1]})");
}

TEST(InviteRules, ReadsWhatCameOfACode)
{
    using enum InviteWhy;
    // The by needs an id but no nick, an empty list of cands means no code, and ok must be a real
    // boolean.
    for (const auto& [json, why] : {std::pair(R"({"ok":true,"cands":[]})", NoCode),
                                    {R"({"ok":true,"cands":[{"id":"a"},{"id":"b"}]})", None},
                                    {R"({"ok":true,"by":{"nick":"x"}})", Error},
                                    {R"({"ok":true,"by":{"id":"x"},"gift":50})", None},
                                    {R"({"ok":false,"why":"none"})", NoCode},
                                    {R"({"ok":"true"})", Error},
                                    {"", Error}})
        EXPECT_EQ(InviteRules::ParseEnter(json).Why, why) << json;
    const auto bond = InviteRules::ParseEnter(R"({"ok":true,"by":{"id":"x","nick":"Xan"},"gift":1e30})");
    EXPECT_TRUE(bond.Bonded());
    EXPECT_EQ(bond.Gift, INT32_MAX) << "never wraps";
    EXPECT_FALSE(InviteRules::ParseEnter(R"({"ok":true,"cands":[{"id":"a"}]})").Bonded());

    // An empty second argument is left out of the JSON, and so is an ack of 0 below.
    EXPECT_EQ(InviteRules::EnterJson("K7MX2P", "", "t"), R"({"code":"K7MX2P","dev":"t"})");
    EXPECT_EQ(InviteRules::GetJson("t", 0), R"({"dev":"t"})");
    EXPECT_EQ(InviteRules::GetJson("t", 9), R"({"dev":"t","ack":9})");
    EXPECT_EQ(InviteRules::Trace(""), "");
    EXPECT_EQ(InviteRules::Trace("id").size(), 64u);
    EXPECT_NE(InviteRules::Trace("id"), InviteRules::Trace("id2"));
}

TEST(InviteRules, KnowsTheFriendsWhoWereBrought)
{
    EXPECT_FALSE(InviteRules::ParseState(R"({"code":"K7MX2P"})"));
    auto state = InviteRules::ParseState(R"({"window":{"open":true,"until":86400001},"now":0,"gone":-2,"lad":2,
        "rows":[{"id":"a","nick":"Ali","n":10,"l":true,"g":true,"p":3},{"n":9,"l":true},{"n":25,"l":true}],
        "news":[{"k":"ten","at":5},{"k":"ladder","c":2,"at":9},{"k":"new","at":9},{"k":"pal","u":"a","at":6}]})");
    ASSERT_TRUE(state);
    // 86400001 ms is one day and a millisecond, and a day begun counts whole.
    EXPECT_EQ(InviteProgress::DaysLeft(*state), 2);
    EXPECT_EQ(InviteRules::EntrySlotOf(&*state), InviteEntrySlot::Open);
    EXPECT_EQ(InviteRules::EntrySlotOf(nullptr), InviteEntrySlot::Hidden);
    // The rows with 10 and 25 count, the one with 9 doesn't, and gone is taken as 0, not -2.
    EXPECT_EQ(InviteRules::Brought(*state), 2);
    EXPECT_TRUE(InviteRules::StepDone(*state, 1)) << "granted already";
    EXPECT_FALSE(InviteRules::StepDone(*state, 2) || InviteRules::StepDone(*state, 4));
    // That is one 50 and one 150; only the first row has g and p.
    EXPECT_EQ(InviteProgress::Earned(*state, 50, 150), 200);
    // The news at 5 is fresh after 4 but not after 5, so the mark itself is excluded. Of the three
    // later pieces only one counts.
    EXPECT_THAT(InviteRules::Fresh(*state, 4), SizeIs(2));
    EXPECT_THAT(InviteRules::Fresh(*state, 5), SizeIs(1));
    EXPECT_EQ(InviteRules::NickOf(*state, "a"), "Ali");
    state->Gone = 15;
    // 15 gone and 2 in the rows would make 17, but ten is the most.
    EXPECT_EQ(InviteRules::Brought(*state), 10);
    EXPECT_EQ(Meta::InviteRewards::StepsFor(4), 2);

    EXPECT_EQ(InviteProgress::NextFor(Row(0, 0)), InviteNext::FirstRace);
    EXPECT_EQ(InviteProgress::NextFor(Row(12, 2)), InviteNext::Pal);
    EXPECT_EQ(InviteProgress::NextFor(Row(12, 3)), InviteNext::None);
    EXPECT_EQ(InviteRules::Pips(Row(5, 0)), 2);
    EXPECT_EQ(InviteRules::RaceLine(Row(5, 0)), "{0} / 10 yarış");
    // The joint races get a line only once the ten races are done.
    EXPECT_EQ(InviteRules::JointLine(Row(5, 0)), "");
    EXPECT_EQ(InviteRules::JointLine(Row(10, 0)), "birlikte {0}/3 yarış");
}
