/*
 * Pins down how ClanCodec turns backend JSON into clan data and player actions into request
 * bodies. Replies are mostly damaged on purpose: wrong types, values out of range, duplicates and
 * overlong lists. What is bad gets clamped or dropped while the rest of the reply survives, and a
 * text that is no JSON object counts as a network failure. Bodies are compared as strings, so the
 * order of their keys matters too.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Clan/ClanBadge.h"
#include "Core/Clan/ClanCodec.h"

using namespace Tornik::Core::Clan;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace
{
// Joins copies with commas, so 3 and "{}" give "{},{},{}", ready to stand between the brackets of
// a JSON array.
std::string Repeated(int count, const std::string& item)
{
    std::string list;
    for (int i = 0; i < count; ++i)
        list += (i > 0 ? "," : "") + item;
    return list;
}

// The first card of a feed that holds only this one.
std::optional<ClanFeedCard> Card(const std::string& json)
{
    const auto view = ClanCodec::FeedView(R"({"ok":true,"cards":[)" + json + "]}");
    // Empty both when the whole feed is refused and when only its card is dropped, so a test can't
    // tell these apart by this result.
    return view && !view->Cards.empty() ? std::optional(view->Cards.front()) : std::nullopt;
}
}

TEST(ClanCodec, ReadsTheWholeViewOfAClan)
{
    const auto view = ClanCodec::View(R"({"ok":true,
        "clan":{"cid":"c1","name":"Kurtlar","tag":"KRT","entry":"request","league":7.9,"count":12,"badge":9,"flagWait":-5,
            "members":[{"u":"u1","nick":"Ali","role":"leader","at":1700000000000},3,{"u":"u2","role":"boss","idle":true}],
            "requests":[{"u":"u3"}],"tips":[13,13,14.5,15,12],"caps":{"deputies":3},
            "rank":{"rank":3,"p":40,"up":{"rank":2,"p":55}},
            "meet":{"id":4,"k":1,"at":1000,"all":2000,"end":3000,"n":[1,-2,3],"who":[{"u":"u1","a":1},{"u":"","a":1},{"u":"u2"}]},
            "week":{"week":7,"p":1e300,"levels":[300,-1,"x"],"coins":[1,2,3,4,5,6],"next":{"goal":2,"target":50}}},
        "me":{"cid":"c1","role":"deputy","v":2,"unread":4,"top":90,"notify":1,"mute":["u9","u9",""],
            "cooldown":60000,"invites":[{"cid":"c2"},{"name":"no id"}],"chests":[{"week":6,"lv":3,"frame":true}]}})");
    ASSERT_TRUE(view && view->Clan && view->Week && view->Place && view->Meet);
    EXPECT_EQ(view->Clan->Entry, ClanEntry::Request);
    EXPECT_EQ(view->Clan->League, 5) << "clamped, then truncated";
    // 9 is clamped to the highest badge, just as the negative wait below is raised to 0.
    EXPECT_EQ(view->Badge, 3);
    EXPECT_EQ(view->FlagWaitMs, 0);
    // The bare 3 between the two objects is no member and is skipped.
    ASSERT_THAT(view->Members, SizeIs(2));
    EXPECT_EQ(view->Members[0].Role, ClanRole::Leader);
    // The unknown role "boss" falls back to the lowest one instead of costing the player their
    // place.
    EXPECT_EQ(view->Members[1].Role, ClanRole::Member);
    // The second 13 is a duplicate, 14.5 is no whole number and 12 is no tip, which leaves 13 and
    // 15.
    EXPECT_THAT(view->Tips, ElementsAre(13, 15));
    // The clan above has 55 points and this one 40.
    EXPECT_EQ(view->Place->Gap(), 15);
    EXPECT_THAT(view->Meet->Counts, ElementsAre(1, 0, 3));
    // The entry with an empty id is dropped, and so is u2, which has no "a".
    EXPECT_THAT(view->Meet->Who, SizeIs(1));
    // 1e300 doesn't fit in 32 bits and stops at the largest value instead of overflowing.
    EXPECT_EQ(view->Week->Points, 0x7FFFFFFF);
    // Bad levels become 0 and keep their places, as the position says which level is meant. Coins
    // differ: six entries are too many, and the whole list is dropped.
    EXPECT_THAT(view->Week->Levels, ElementsAre(300, 0, 0));
    EXPECT_THAT(view->Week->Coins, IsEmpty()) << "a chest has five levels";
    EXPECT_EQ(view->Week->NextGoalKind, 2);
    // The repeated id counts once and the empty one not at all.
    EXPECT_THAT(view->Muted, ElementsAre("u9"));
    EXPECT_THAT(view->InvitedTo, SizeIs(1));
    // -1 tells a chest without an emblem from one holding emblem 0.
    EXPECT_EQ(view->Chests.at(0).Emblem, -1);
    EXPECT_TRUE(view->InClan() && view->V11);
}

TEST(ClanCodec, AnOlderBackendGivesNoneOfTheNewerParts)
{
    const auto view = ClanCodec::View(R"({"ok":true,"clan":{"name":"no id","badge":2,"members":[{}]},
        "me":{"cid":"c1","v":1,"unread":4,"top":90,"mute":["u"]}})");
    ASSERT_TRUE(view);
    // A clan without a cid is no clan, so its badge and members go with it. V11 needs a higher "v"
    // than 1, and without it the unread count, top and mute list are ignored although they are
    // sent.
    EXPECT_FALSE(view->Clan || view->V11);
    EXPECT_THAT(view->Members, IsEmpty());
    EXPECT_EQ(view->MyCid, "c1");
    EXPECT_EQ(view->Unread + view->Top + view->Badge, 0);
    EXPECT_THAT(view->Muted, IsEmpty());
}

TEST(ClanCodec, ListsEndAtTheirLimits)
{
    const auto members = [](const std::string& list)
    { return ClanCodec::View(R"({"ok":true,"clan":{"cid":"c","members":[)" + list + "]}}")->Members.size(); };
    EXPECT_EQ(members(Repeated(130, "{}")), 120u);
    // The 119 numbers fill 119 of the 120 places, so only the first of the five objects still gets
    // in.
    EXPECT_EQ(members(Repeated(119, "1") + "," + Repeated(5, "{}")), 1u) << "whatever stands in a place uses it up";

    std::string ids;
    for (int i = 0; i < 40; ++i)
        ids += (i > 0 ? ",\"" : "\"") + std::to_string(i) + "\"";
    // Forty ids are sent and 29 stay.
    EXPECT_THAT(ClanCodec::Reply("{\"mute\":[" + ids + "]}").Muted, SizeIs(29));

    std::string clans;
    for (int i = 0; i < 10; ++i)
        clans += (i > 0 ? ",\"c" : "\"c") + std::to_string(i) + "\":{\"p\":5000}";
    const auto points = ClanCodec::Points(Tornik::Core::Meta::MiniJson::Parse("{" + clans + "}"));
    // Ten clans are sent and eight stay; their 5000 points are clamped to 1000.
    EXPECT_THAT(points, SizeIs(8));
    EXPECT_EQ(points.at("c0"), 1000);
}

TEST(ClanCodec, RepliesThatAreNoAnswerSaySo)
{
    // An empty text, an array, JSON that breaks off and a bare number: none of them is an object.
    for (const std::string_view text : {"", "[]", "{\"ok\":", "42"})
    {
        EXPECT_FALSE(ClanCodec::View(text) || ClanCodec::Find(text) || ClanCodec::Rank(text) ||
                     ClanCodec::FeedView(text) || ClanCodec::PlayerLine(text, "u"));
        for (const std::string& why : {ClanCodec::Reply(text).Why, ClanCodec::Claim(text).Why,
                                       ClanCodec::FlagCheck(text).Why, ClanCodec::RoomTicket(text).Why})
            EXPECT_EQ(why, "network") << text;
        EXPECT_THAT(ClanCodec::Flags(text), IsEmpty());
    }
    // A reason given by the backend is passed on, and "network" only stands in where there is none
    // to read.
    EXPECT_EQ(ClanCodec::Claim(R"({"ok":false,"why":"early"})").Why, "early");
    // The string "true" isn't the boolean, so this reply isn't taken as a success.
    EXPECT_FALSE(ClanCodec::View(R"({"ok":"true"})"));
}

TEST(ClanCodec, ActionRepliesCarryWhatTheActionChanged)
{
    // The pin wins over notify and is clamped from 9 to 4. Only without a pin does Value come from
    // notify.
    EXPECT_EQ(ClanCodec::Reply(R"({"pin":9,"notify":1})").Value, 4);
    EXPECT_EQ(ClanCodec::Reply(R"({"notify":1})").Value, 1);
    EXPECT_THAT(ClanCodec::Reply(R"({"n":[1,2,3]})").Counts, ElementsAre(1, 2, 3));
    // "re" has one number too many, and "n" doesn't step in for it, though it would be valid by
    // itself.
    EXPECT_THAT(ClanCodec::Reply(R"({"re":[1,2,3,4],"n":[1,2,3]})").Counts, IsEmpty());
    const auto check = ClanCodec::FlagCheck(R"({"ok":true,"clan":{"cid":"c"},"same":5,"diff":["a",1,"b"]})");
    EXPECT_TRUE(check.Similar);
    EXPECT_THAT(check.Diff, ElementsAre("a", "b"));
    // A full code has 22 digits, so "01" is dropped without spoiling its neighbour.
    EXPECT_THAT(ClanCodec::Flags(R"({"flags":["0104000000000000000000","01"]})"), SizeIs(1));
}

TEST(ClanCodec, FindsTheClanOfAPlayer)
{
    const std::string reply =
        R"({"players":[{"id":"a"},{"id":"b","clan":{"cid":"c","tag":"KRT","name":"Kurtlar","count":3,"rank":2}},
        {"id":"d","clan":{"cid":"c","tag":"KRT","name":"Kurtlar"}}]})";
    EXPECT_EQ(ClanCodec::PlayerLine(reply, "b")->Count, 3);
    // Player a has no clan, d has one without count and rank, e isn't in the reply, and an empty
    // id matches nobody.
    for (const std::string_view without : {"a", "d", "e", ""})
        EXPECT_FALSE(ClanCodec::PlayerLine(reply, without)) << without;
}

TEST(ClanFeed, KeepsTheCardsThatMakeSense)
{
    // Kinds are matched with their case, so "Say" is unknown. Numbers are checked per kind: 12 can
    // be said but is no tip, a meet needs its "t", and a pin may be 0 but not negative. The first
    // pair is spelled out because the braces after it take their type from it.
    for (const auto& [json, isKept] : {std::pair(R"({"k":"Say","n":1})", false),
                                       {R"({"k":"say","n":13})", false},
                                       {R"({"k":"say","n":12})", true},
                                       {R"({"k":"tip","n":12})", false},
                                       {R"({"k":"meet","n":2})", false},
                                       {R"({"k":"meet","n":2,"t":1})", true},
                                       {R"({"k":"pin","n":0})", true},
                                       {R"({"k":"pin","n":-1})", false},
                                       {R"({"k":"kick"})", false},
                                       {R"({"k":"join"})", true}})
        EXPECT_EQ(Card(json).has_value(), isKept) << json;

    EXPECT_EQ(Card(R"({"k":"league","n":7,"x":0})")->Message, 0);
    // A card that gives no count happened once.
    EXPECT_EQ(Card(R"({"k":"league","x":0})")->Repeat, 1);
    EXPECT_TRUE(Card(R"({"k":"room","room":"r"})")->Joinable());
    EXPECT_TRUE(Card(R"({"k":"room","room":"r","st":1})")->Faded());
    EXPECT_TRUE(ClanCodec::FeedView(R"({"ok":true,"read":null})")->V11);

    std::string talk;
    for (int id = 1; id <= 130; ++id)
        talk += (id > 1 ? "," : "") + std::string(R"({"k":"join","id":)") + std::to_string(id) + "}";
    // Here the surplus isn't cut from the end as with members: of 130 cards the last is still
    // there, since players want the newest talk.
    const auto cards = ClanCodec::FeedView(R"({"ok":true,"cards":[)" + talk + "]}")->Cards;
    EXPECT_EQ(cards.size(), 120u);
    EXPECT_EQ(cards.back().Id, 130) << "the latest come last";
}

TEST(ClanFeed, NotificationsSpeakForTheirSender)
{
    // A card that names someone other than its sender is refused. If either of the two names is
    // absent, there is nothing to contradict and the card passes.
    EXPECT_FALSE(ClanCodec::News(R"({"k":"join","u":"a"})", "b"));
    EXPECT_TRUE(ClanCodec::News(R"({"k":"join"})", "b"));
    EXPECT_TRUE(ClanCodec::News(R"({"k":"join","u":"a","off":true})", "")->Off);
    EXPECT_EQ(ClanCodec::Call(R"({"room":"r"})", "b")->From, "b");
    // A call needs a room to go to and someone who calls; the sender fills in for a missing
    // "from", but not if it is empty too.
    EXPECT_FALSE(ClanCodec::Call(R"({"from":"b"})", "b"));
    EXPECT_FALSE(ClanCodec::Call(R"({"room":"r"})", ""));
}

TEST(ClanCodec, WritesBodiesToTheLetter)
{
    // Some empty values are left out, such as the cid of GetBody and the parts of Rename, while
    // Mute and Settings write theirs. Message 10 loses its addressee and message 3 keeps it.
    // Leagues are clamped to -1 and 5. In the name, the quote and the line break are escaped but
    // the ğ stays as it is.
    const std::pair<std::string, std::string_view> bodies[] = {
        {ClanCodec::GetBody(), R"({"v":2})"},
        {ClanCodec::GetBody("c1"), R"({"cid":"c1","v":2})"},
        {ClanCodec::FeedBody(true), R"({"v":2,"seen":true})"},
        {ClanCodec::Say(10, "u"), R"({"n":10})"},
        {ClanCodec::Say(3, "u"), R"({"n":3,"to":"u"})"},
        {ClanCodec::Meet(1, 1'700'000'000'000), R"({"k":1,"at":1700000000000})"},
        {ClanCodec::Mute("", false), R"({"u":"","on":false})"},
        {ClanCodec::Players("u"), R"({"ids":["u"]})"},
        {ClanCodec::Role("u", true), R"({"u":"u","role":"deputy"})"},
        {ClanCodec::Lang(""), "{}"},
        {ClanCodec::Settings(ClanEntry::Closed, -7, ""), R"({"entry":"closed","league":-1,"lang":""})"},
        {ClanCodec::Create("Da\"ğ\n", "T", "0", ClanEntry::Open, 9, "tr"),
         R"({"name":"Da\"ğ\n","tag":"T","flag":"0","entry":"open","league":5,"lang":"tr"})"},
        {ClanCodec::Rename("", "K9X"), R"({"tag":"K9X"})"},
        {ClanCodec::Rename("", ""), "{}"},
    };
    for (const auto& [body, expected] : bodies)
        EXPECT_EQ(body, expected);
}
