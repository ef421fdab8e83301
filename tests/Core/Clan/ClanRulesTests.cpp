/*
 * Checks the clan rules that need no backend: flags, meeting times, names, messages, feed times
 * and news. Most tests sit on a limit and try the last value that passes and the first that fails.
 * Time is handed in as milliseconds, so nothing waits for a real clock; only the daylight saving
 * test depends on the machine's zone, which Stay changes and puts back. The counter and the strip
 * queue keep state, so the steps of their tests build on each other and can't be reordered.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "Core/Clan/ClanFeedTime.h"
#include "Core/Clan/ClanFlag.h"
#include "Core/Clan/ClanMeet.h"
#include "Core/Clan/ClanMessages.h"
#include "Core/Clan/ClanNames.h"
#include "Core/Clan/ClanNews.h"
#include "Core/Clan/ClanStripQueue.h"

using namespace Tornik;
using namespace Core::Clan;
using Dates::FromUtc;
using Dates::Zone;

namespace
{
// Moves the machine there.
class Stay
{
public:
    explicit Stay(const char* zone) { setenv("TZ", zone, 1); }
    // An empty string means there was no TZ, and setting it to "" instead of removing it could
    // choose another zone than the machine's own.
    ~Stay() { _before.empty() ? unsetenv("TZ") : setenv("TZ", _before.c_str(), 1); }

private:
    // Initialized before the constructor's body runs, so it holds the zone from before setenv. It
    // is a copy because setenv may invalidate what getenv returned. Several Stay objects in one
    // scope unwind in reverse, each giving back the zone the one before it had set.
    const std::string _before = std::getenv("TZ") ? std::getenv("TZ") : "";
};

// Shape, Frame and PatternColor keep their defaults; tests that need them set them afterwards.
ClanFlag Flag(std::int32_t pattern, std::int32_t emblem, std::int32_t ground, std::int32_t emblemColor)
{
    ClanFlag flag;
    flag.Pattern = pattern;
    flag.Emblem = emblem;
    flag.Ground = ground;
    flag.EmblemColor = emblemColor;
    return flag;
}

// The default uid is neither "me" nor muted in the news test, so such a card comes from an
// ordinary clan mate.
ClanFeedCard Card(ClanFeedKind kind, std::int32_t message = 0, std::string uid = "u2", std::string to = {})
{
    ClanFeedCard card;
    card.Kind = kind;
    card.Message = message;
    card.Uid = std::move(uid);
    card.To = std::move(to);
    return card;
}
// For tests where only order, time and sender count; kind and message keep their defaults.
ClanFeedCard CardAt(std::int32_t id, std::int64_t atMs, std::string uid, std::int32_t repeat = 1)
{
    ClanFeedCard card;
    card.Id = id;
    card.AtMs = atMs;
    card.Uid = std::move(uid);
    card.Repeat = repeat;
    return card;
}

// Places in the palette, which runs from 0 to 17.
constexpr std::int32_t Coral = 3, Gold = 5, Sand = 7, Navy = 11, Cream = 16, Gray = 17;
}

TEST(ClanFlag, TakesOnlyCodesOfFlags)
{
    // Eleven pairs of decimal digits, 22 in all. The first is the shape, here 1, and the second
    // the pattern, here 4.
    const std::string code = "01040000" + std::string(14, '0');
    const auto flag = ClanFlag::TryDecode(code);
    ASSERT_TRUE(flag);
    EXPECT_EQ(flag->Shape, 1);
    EXPECT_EQ(flag->Pattern, 4);
    EXPECT_EQ(flag->Encode(), code);
    EXPECT_TRUE(ClanFlag::TryDecode("000047" + std::string(16, '0')));
    // One above the highest third pair, one digit too few, one too many, a letter, a sign, and
    // nothing at all.
    for (const std::string& bad : {"000048" + std::string(16, '0'), std::string(21, '0'), std::string(23, '0'),
                                   "0a" + std::string(20, '0'), "-1" + std::string(20, '0'), std::string()})
        EXPECT_FALSE(ClanFlag::TryDecode(bad)) << bad;

    // The fourth pair, 99, is out of range. Reading stops there, so the two 05 pairs after it are
    // lost as well and become 0.
    const ClanFlag damaged = ClanFlag::DecodeStart("010402" + std::string("99") + "050500000000" + "00");
    EXPECT_EQ(damaged.Encode(), "010402" + std::string(16, '0')) << "what can be read stays";
}

TEST(ClanFlag, IsJudgedByRangeThenContrastThenLikeness)
{
    EXPECT_EQ(Flag(10, 0, 0, 0).Judge(), ClanFlagVerdict::Invalid);
    EXPECT_EQ(Flag(4, 1, Cream, Sand).Judge(), ClanFlagVerdict::LowContrast);
    EXPECT_EQ(Flag(4, 1, Navy, Cream).Judge(), ClanFlagVerdict::Ok);
    EXPECT_EQ(Flag(0, 0, Coral, Cream).Judge(), ClanFlagVerdict::Blacklisted);
    // Same pattern, emblem and ground as the blacklisted flag above, but contrast is judged first
    // and hides the blacklist.
    EXPECT_EQ(Flag(0, 0, Coral, Gray).Judge(), ClanFlagVerdict::LowContrast);

    int passing = 0;
    for (std::int32_t a = 0; a < 18; ++a)
        for (std::int32_t b = a + 1; b < 18; ++b)
            passing += ClanFlag::ContrastOk(a, b) ? 1 : 0;
    // 79 of the 18 * 17 / 2 = 153 pairs. Changing a color or the contrast limit is likely to move
    // this number.
    EXPECT_EQ(passing, 79);
    EXPECT_FALSE(ClanFlag::ContrastOk(-1, 0) || ClanFlag::ContrastOk(0, 18));

    // Emblems up to 39 are open to all, even with a negative count, and 40 needs one owned. No
    // count opens 48 or -1, which lie outside the range.
    for (const auto& [emblem, owned, isOpen] : {std::tuple(39, 0, true),
                                                {40, 0, false},
                                                {40, 1, true},
                                                {47, 30, true},
                                                {48, 30, false},
                                                {5, -3, true},
                                                {-1, 0, false}})
        EXPECT_EQ(ClanFlag::EmblemOpen(emblem, owned), isOpen) << emblem << " of " << owned;
}

TEST(ClanFlag, IsTooSimilarWhenAKeyIsShared)
{
    ClanFlag a = Flag(4, 3, 0, Gold);
    a.Shape = 1;
    a.PatternColor = 1;
    // Shape, pattern and emblem stand as they are, but the colors 0, 1 and 5 turn into 0, 0 and 2:
    // near colors share a number, so a slight change of color doesn't make a new flag.
    EXPECT_EQ(a.Signature(), "1.4.3.0.0.2");
    // A key is the signature with one part blanked out, here the third. Two flags that differ in
    // that part alone have this key in common, so likeness can be found by looking up equal keys.
    EXPECT_EQ(a.Key(2), "1.4.*.0.0.2");
    for (std::int32_t changed = 0; changed <= 2; ++changed)
    {
        ClanFlag b = a;
        // The frame is no part of the signature, so it changes nothing in the counts below.
        b.Frame = 2;
        b.Shape += changed > 0 ? 1 : 0;
        b.Ground = changed > 1 ? Navy : b.Ground;
        bool shares = false;
        for (const std::string& key : a.Keys())
            shares |= std::ranges::count(b.Keys(), key) > 0;
        // With no change 6 parts agree, with another shape 5, and with another ground too 4. From
        // two differences on, no single blank can hide them all, so no key is shared.
        EXPECT_EQ(ClanFlag::SameParts(a, b), 6 - changed);
        EXPECT_EQ(ClanFlag::TooSimilar(a, b), changed < 2);
        EXPECT_EQ(shares, changed < 2);
    }
}

TEST(ClanMeet, StartsAtTheNextHalfHours)
{
    const auto first = [](int hour, int minute, int second, int ms)
    { return ClanMeetRules::FirstToday(FromUtc(2026, 5, 4, hour, minute, second, ms), Zone::Utc); };
    // A meeting needs five minutes of notice: at 20:25 sharp 20:30 (1230) is still possible, and a
    // millisecond later it is 21:00 (1260).
    EXPECT_EQ(first(20, 25, 0, 0), 1230);
    EXPECT_EQ(first(20, 25, 0, 1), 1260);
    EXPECT_EQ(first(23, 25, 0, 0), 1410);
    // 23:30 is the last start of a day, so after 23:25 today has none left.
    EXPECT_EQ(first(23, 25, 1, 0), -1);

    const std::int64_t late = FromUtc(2026, 5, 4, 22, 10);
    const std::int64_t morning = FromUtc(2026, 5, 4, 10);
    // At 22:10 today offers 22:30 (1350), while tomorrow is suggested for 21:00 (1260) whatever
    // the hour is now.
    EXPECT_EQ(ClanMeetRules::StartMinute(ClanMeetDay::Today, late, Zone::Utc), 1350);
    EXPECT_EQ(ClanMeetRules::StartMinute(ClanMeetDay::Tomorrow, late, Zone::Utc), 1260);
    // 1455 lies past midnight and comes back to 23:30 (1410).
    EXPECT_EQ(ClanMeetRules::Clamp(ClanMeetDay::Today, 1455, late, Zone::Utc), 1410);
    // 75 isn't on a half hour and goes down to 60.
    EXPECT_EQ(ClanMeetRules::Clamp(ClanMeetDay::Tomorrow, 75, late, Zone::Utc), 60);
    // Too early for today becomes the first start still possible, 10:30 (630).
    EXPECT_EQ(ClanMeetRules::Clamp(ClanMeetDay::Today, -30, morning, Zone::Utc), 630);
    // The day after May 31 is in the next month.
    EXPECT_EQ(ClanMeetRules::AtMs(ClanMeetDay::Tomorrow, 90, FromUtc(2026, 5, 31, 9), Zone::Utc),
              FromUtc(2026, 6, 1, 1, 30));
}

TEST(ClanMeet, FollowsTheClocksOfTheSeasons)
{
    const Stay europe("CET-1CEST,M3.5.0,M10.5.0/3"); // from 02:00 to 03:00 in March, and back in October
    // Minutes are read as a time on the wall clock, not as time passed since midnight, which
    // differs on the days when clocks change.
    const auto at = [](int month, int day, int minute)
    { return ClanMeetRules::LocalMinuteMs({.Year = 2026, .Month = month, .Day = day}, minute, Zone::Local); };
    EXPECT_EQ(at(7, 1, 60), FromUtc(2026, 6, 30, 23));
    EXPECT_EQ(at(3, 29, 150), FromUtc(2026, 3, 29, 1, 30)) << "02:30 doesn't exist and is 03:30";
    // 03:00 comes half an hour before the moment given for 02:30 above, so on this day a larger
    // minute can be an earlier time.
    EXPECT_EQ(at(3, 29, 180), FromUtc(2026, 3, 29, 1));
    EXPECT_EQ(at(10, 25, 150), FromUtc(2026, 10, 25, 1, 30)) << "02:30 comes twice and is the later one";
    EXPECT_EQ(at(10, 25, 90), FromUtc(2026, 10, 24, 23, 30));

    const Stay havana("CST5CDT,M3.2.0/0,M11.1.0/1"); // the game still runs after the flight
    EXPECT_EQ(at(3, 8, 0), FromUtc(2026, 3, 8, 5)) << "that day begins at 01:00";
    // Midnight is 04:00 UTC again, so the day before lasted only 23 hours. Adding 24 hours to find
    // the next day would miss it.
    EXPECT_EQ(at(3, 9, 0), FromUtc(2026, 3, 9, 4));

    const Stay lordHowe("LHST-10:30LHDT-11,M10.1.0,M4.1.0"); // where summer is half an hour
    // 02:30 at eleven hours ahead is 15:30 UTC of the day before. A fixed jump of a whole hour
    // would give the wrong time here.
    EXPECT_EQ(at(10, 4, 120), FromUtc(2026, 10, 3, 15, 30)) << "02:00 doesn't exist and is 02:30";
}

TEST(ClanMeet, SaysWhoMayDoWhatAndWhen)
{
    ClanMeet meet;
    meet.Id = 12;
    meet.Kind = 1;
    meet.My = 1;
    meet.By = "u1";
    meet.AtMs = 1'700'000'000'000;
    meet.AllMs = meet.AtMs + 300'000;
    meet.EndMs = meet.AtMs + 3'600'000;
    // Clan, player, meeting, start and phase. A meeting with another start gets another key, so it
    // isn't mistaken for one already announced.
    EXPECT_EQ(ClanMeetRules::ReminderKey("c1", "u9", meet, ClanMeetPhase::Soon), "c1:u9:12:1700000000000:1");
    // Holds the meeting by reference, so the changes made to it further down count here too.
    const auto phase = [&](std::int64_t after) { return ClanMeetRules::Reminder(&meet, meet.AtMs + after); };
    EXPECT_EQ(phase(-600'001), ClanMeetPhase::None);
    // Soon begins exactly ten minutes ahead, and Now lasts until just before the end.
    EXPECT_EQ(phase(-600'000), ClanMeetPhase::Soon);
    EXPECT_EQ(phase(0), ClanMeetPhase::Now);
    EXPECT_EQ(phase(3'600'000), ClanMeetPhase::None);
    EXPECT_EQ(ClanMeetRules::Phase(&meet, meet.EndMs), ClanMeetPhase::Over);

    EXPECT_TRUE(ClanMeetRules::CanBuild(&meet, "u1", meet.AtMs));
    // At the start only the one who called the meeting may build the room; the others may once
    // AllMs, five minutes later, has come.
    EXPECT_FALSE(ClanMeetRules::CanBuild(&meet, "u9", meet.AtMs));
    EXPECT_TRUE(ClanMeetRules::CanBuild(&meet, "u9", meet.AllMs));
    // There is no room to join yet.
    EXPECT_FALSE(ClanMeetRules::CanJoin(&meet, meet.AllMs));
    meet.Room = "r";
    meet.RoomState = 0;
    // An open room is to be joined, not doubled.
    EXPECT_FALSE(ClanMeetRules::CanBuild(&meet, "u1", meet.AllMs));
    EXPECT_TRUE(ClanMeetRules::CanJoin(&meet, meet.AllMs));
    meet.RoomState = 1;
    EXPECT_TRUE(ClanMeetRules::CanBuild(&meet, "u1", meet.AllMs)) << "the room races already";
    meet.Kind = 2;
    // The room still races, but for this kind that doesn't keep anyone out before the end.
    EXPECT_TRUE(ClanMeetRules::CanJoin(&meet, meet.AllMs));
    EXPECT_FALSE(ClanMeetRules::CanJoin(&meet, meet.EndMs));
    meet.My = 2;
    // With this answer the player gets no reminder, even at the start.
    EXPECT_EQ(phase(0), ClanMeetPhase::None);
}

TEST(ClanNames, AreLettersDigitsAndSingleSpaces)
{
    using enum ClanNameVerdict;
    // A blocked word counts only as a whole word: "Mod" is caught and "Modern" isn't.
    for (const auto& [name, verdict] : {std::pair("Kurt Sürüsü", Ok),
                                        {"Ab", Invalid},
                                        {"12345678901234567", Invalid},
                                        {" Kurt", Invalid},
                                        {"Kurt ", Invalid},
                                        {"Kurt  Ali", Invalid},
                                        {"Kurt-Ali", Invalid},
                                        {"Boss Mod", Blocked},
                                        {"Modern", Ok}})
        EXPECT_EQ(ClanNames::JudgeName(name), verdict) << name;
    // Length is counted in letters, not bytes: "ÇAĞ" takes five bytes in UTF-8 but passes as three
    // letters.
    for (const auto& [tag, verdict] :
         {std::pair("ÇAĞ", Ok), {"K9X", Ok}, {"AB", Invalid}, {"ABCDE", Invalid}, {"A B", Invalid}, {"MOD", Blocked}})
        EXPECT_EQ(ClanNames::JudgeTag(tag), verdict) << tag;
    // All four Turkish forms of i end as a plain i, which ordinary lowercasing wouldn't do, and
    // the space becomes an underscore.
    EXPECT_EQ(ClanNames::NickFold("İzMİR Ilık"), "izmir_ilik");
    EXPECT_EQ(ClanNames::Fold("ÇŞĞÜÖ ı"), "csguo_i");
}

TEST(ClanMessages, AreWordsOrFaces)
{
    EXPECT_EQ(ClanMessages::Text(8), "Hoş geldin!");
    EXPECT_EQ(ClanMessages::Text(9), "");
    EXPECT_EQ(ClanMessages::EmojiId(12), "sad");
    // 9 has no text, and 0 and 16 lie outside the messages.
    EXPECT_FALSE(ClanMessages::IsSpoken(9) || ClanMessages::IsSpoken(0) || ClanMessages::IsSpoken(16));
    EXPECT_TRUE(ClanMessages::IsSpoken(1) && ClanMessages::IsSpoken(14));
}

TEST(ClanFeedTime, TellsHowLongAgo)
{
    const std::int64_t now = FromUtc(2026, 5, 4, 13, 5);
    const auto ago = [&](std::int64_t ms) { return ClanFeedTime::Ago(now - ms, now, Zone::Utc, false); };
    EXPECT_EQ(ago(59'999).Kind, ClanAgoKind::Now);
    // A card from the future, as clocks that disagree can produce, counts as just now and not as a
    // negative age.
    EXPECT_EQ(ago(-9'999'999).Kind, ClanAgoKind::Now);
    EXPECT_EQ(ago(60'000).Minutes, 1);
    EXPECT_EQ(ago(3'599'999).Minutes, 59);
    // From a full hour on the time of day is shown instead of minutes.
    EXPECT_EQ(ago(3'600'000).Clock, "12:05");
    // The space before PM doesn't break, so the two stay on one line.
    EXPECT_EQ(ClanFeedTime::Clock(now, Zone::Utc, true), "1:05\u00A0PM");
    EXPECT_EQ(ClanFeedTime::Clock(FromUtc(2026, 5, 4, 0, 5), Zone::Utc, true), "12:05\u00A0AM");

    const std::int64_t midnight = FromUtc(2026, 5, 4);
    const auto day = [&](int daysAgo)
    { return ClanFeedTime::DayOf(midnight - daysAgo * 86'400'000LL + 60'000, midnight + 120'000, Zone::Utc).Kind; };
    EXPECT_EQ(day(0), ClanDayKind::Today);
    // Days follow the calendar: one millisecond before midnight is already yesterday.
    EXPECT_EQ(ClanFeedTime::DayOf(midnight - 1, midnight, Zone::Utc).Kind, ClanDayKind::Yesterday);
    EXPECT_EQ(day(6), ClanDayKind::Weekday);
    // Seven days ago has the same weekday as today, so its name would mislead.
    EXPECT_EQ(day(7), ClanDayKind::Date);
}

TEST(ClanFeedTime, MarksDaysAndTheFirstNewCardOfOthers)
{
    const std::int64_t day = FromUtc(2026, 5, 4);
    const ClanFeedCard cards[] = {CardAt(1, day + 10, "a"), CardAt(2, day + 20, "me"), CardAt(3, day + 30, "b"),
                                  CardAt(4, day + 86'400'000, "b")};
    // Read up to +15. Card 1 is older than that, card 2 is the player's own, and card 3 is the
    // first new one of someone else. Card 4 is new too but gets only the mark of its day.
    const auto marks = ClanFeedTime::Marks(cards, day + 15, "me", day + 86'400'000, Zone::Utc);
    std::string shown;
    for (const ClanFeedMark& mark : marks)
        shown += std::string(mark.HasDay ? "D" : "") + (mark.New ? "N" : "") + ".";
    EXPECT_EQ(shown, "D..N.D.");
    // Without a time of the last reading, nothing is marked as new.
    for (const ClanFeedMark& mark : ClanFeedTime::Marks(cards, 0, "me", day, Zone::Utc))
        EXPECT_FALSE(mark.New);
}

TEST(ClanNews, IsAnnouncedAsThePlayerWants)
{
    using enum ClanFeedKind;
    using enum ClanNewsKind;
    const std::string muted[] = {"loud"};
    const auto decide = [&](const ClanFeedCard& card, std::int32_t notify)
    { return ClanNews::Decide(card, "me", muted, notify); };
    // With notify 1 only meets and words addressed to the player show a strip. With 0 most cards
    // show one and lesser ones just count, and with 2 a room is silent. Muting silences what a
    // player says but not their rooms, and one's own cards are never announced.
    const std::tuple<ClanFeedCard, std::int32_t, ClanNewsKind> cases[] = {
        {Card(Chest), 1, None},
        {Card(Meet, 1), 1, Strip},
        {Card(Say, 1, "u", "me"), 1, Strip},
        {Card(Say, 1, "u", "x"), 1, None},
        {Card(Say, 9), 0, Count},
        {Card(Say, 9, "u", "x"), 0, Strip},
        {Card(Say, 1), 0, Strip},
        {Card(Chest), 0, Count},
        {Card(Say, 1, "loud"), 0, None},
        {Card(Room, 0, "loud"), 0, Strip},
        {Card(Room), 2, None},
        {Card(Room, 0, "me"), 0, None},
    };
    for (const auto& [card, notify, kind] : cases)
        EXPECT_EQ(decide(card, notify), kind) << static_cast<int>(card.Kind) << " " << card.Message << " " << notify;
}

TEST(ClanUnreadCounter, CountsEachCardOnce)
{
    ClanUnreadCounter counter;
    // Nothing was unread, so seeing the feed changes nothing.
    EXPECT_FALSE(counter.Seen(0));
    const auto add = [&](const ClanFeedCard& card) { return counter.Add(card, ClanNewsKind::Count); };
    counter.Reset(3, 50);
    EXPECT_TRUE(add(CardAt(51, 0, "a")));
    EXPECT_FALSE(add(CardAt(51, 0, "a")));
    // Card 40 was read before, and its repeat may already be among the 3 unread, so it isn't
    // counted again.
    EXPECT_FALSE(add(CardAt(40, 0, "a", 2)));
    EXPECT_EQ(counter.Value(), 4);
    counter.Reset(0, 50);
    EXPECT_TRUE(add(CardAt(40, 0, "a", 2))) << "said again after all was read";
    ClanFeedCard call;
    // Without an id or a room there is nothing to recognize the card by later, so it isn't
    // counted.
    EXPECT_FALSE(add(call));
    call.Room = "r1";
    EXPECT_TRUE(add(call));
    // A call without an id is told apart by its room.
    EXPECT_FALSE(add(call));
    EXPECT_TRUE(counter.Seen(60));
    // 55 is below the 60 just seen, so a card that arrives late doesn't bring the number back.
    EXPECT_FALSE(add(CardAt(55, 0, "a")));
}

TEST(ClanStripQueue, ShowsOneAndKeepsTheNewestWaiting)
{
    ClanStripQueue queue;
    const auto strip = [](std::int32_t id) { return ClanStrip{CardAt(id, 0, "a"), ClanMeetPhase::None}; };
    // Shown at once, as nothing else is showing. The second then waits and the third takes its
    // place, so 2 is never seen.
    queue.Push(strip(1), 10);
    queue.Push(strip(2), 11);
    queue.Push(strip(3), 11);
    EXPECT_FALSE(queue.Tick(13.9));
    // A strip stays four seconds: the first from 10 to 14, and the next, which starts then, to 18.
    // Tick returns true when what is showing changes.
    EXPECT_TRUE(queue.Tick(14));
    EXPECT_EQ(queue.Showing()->Card.Id, 3);
    EXPECT_FALSE(queue.Tick(17.9));
    EXPECT_TRUE(queue.Tick(18));
    EXPECT_FALSE(queue.Showing() || queue.Tick(30));
}
