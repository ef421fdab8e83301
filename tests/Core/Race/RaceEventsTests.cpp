/*
 * Checks which news RaceEvents makes of two views of a runner: Live, which may still be run anew,
 * and Certain, which holds. A test changes these states and calls News, which lets Events look at
 * both and then reads what was added since the listener's mark. What the own runner did is told
 * from Live, what others did waits for Certain. The tests begin with a look at untouched states,
 * because later looks are compared with what was seen before.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Race/RaceEvents.h"

namespace Tornik::Core
{
namespace
{
using Kind = RaceEvent::Kind;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr std::int32_t Me = 0;
constexpr std::int32_t Other = 1;

// What happens to one runner, as it's shown and as it turns out to be.
struct RaceEventsTest : testing::Test
{
    // The count tells a new hit from an old one. A rerun may move the same hit from tick 100 to
    // 105, but its count stays 1.
    static void Hit(RunnerState& state, std::int32_t tick, std::int32_t count, std::int32_t from)
    {
        state.LastHitTick = tick;
        state.HitsTaken = count;
        state.LastHitFrom = from;
        state.LastHitBy = ItemKind::Saw;
    }
    // Since moves `heard` past what it returned, so a second call without a change gives nothing.
    // Each listener therefore needs a mark of its own.
    std::vector<Kind> News(std::int32_t runner, std::uint32_t& heard)
    {
        Events.Look(runner, Me, Live, Certain);
        std::vector<Kind> news;
        for (const RaceEvent& event : Events.Since(heard))
            news.push_back(event.What);
        return news;
    }
    std::vector<Kind> News(std::int32_t runner) { return News(runner, Heard); }

    RunnerState Live;
    RunnerState Certain;
    RaceEvents Events;
    std::uint32_t Heard = 0;
};
}

TEST_F(RaceEventsTest, TellOfTheOwnHitAtOnceAndOnlyOnce)
{
    EXPECT_THAT(News(Other), IsEmpty());
    Hit(Live, 100, 1, Me);
    EXPECT_THAT(News(Other), ElementsAre(Kind::Hit));
    Hit(Live, 105, 1, Me); // the same, run anew
    EXPECT_THAT(News(Other), IsEmpty());
    // The truth catches up with a hit already told from Live, which must not be told twice.
    Hit(Certain, 105, 1, Me);
    EXPECT_THAT(News(Other), IsEmpty());
    Hit(Live, 110, 2, Me);
    EXPECT_THAT(News(Other), ElementsAre(Kind::Hit));
}

TEST_F(RaceEventsTest, WaitForTheTruthAboutOthers)
{
    EXPECT_THAT(News(Me), IsEmpty());
    Hit(Live, 100, 1, Other);
    EXPECT_THAT(News(Me), IsEmpty());
    Live = {}; // it never happened
    EXPECT_THAT(News(Me), IsEmpty());
    Hit(Certain, 130, 1, Other);
    EXPECT_THAT(News(Me), ElementsAre(Kind::Hit));
    EXPECT_THAT(News(Me), IsEmpty());
}

TEST_F(RaceEventsTest, TellOfTheOwnMagnetAtOnceAndOfOthersForSure)
{
    (void)News(Other);
    Live.PulledBy = Me;
    EXPECT_THAT(News(Other), ElementsAre(Kind::Pull));
    Certain.PulledBy = Me;
    EXPECT_THAT(News(Other), IsEmpty());
    // The end of a pull is no news, only its beginning.
    Live.PulledBy = Certain.PulledBy = -1;
    EXPECT_THAT(News(Other), IsEmpty());
    Live.PulledBy = 2;
    EXPECT_THAT(News(Other), IsEmpty());
    Certain.PulledBy = 2;
    EXPECT_THAT(News(Other), ElementsAre(Kind::Pull));
}

TEST_F(RaceEventsTest, RememberWhomAWindWentTo)
{
    (void)News(Me);
    // The target is known only while the wind blows. The event comes once WindsUsed rises, when
    // both states already say -1, so the target has to be kept from this earlier look.
    Live.WindTarget = Certain.WindTarget = Other;
    EXPECT_THAT(News(Me), IsEmpty());
    Live.WindTarget = Certain.WindTarget = -1; // it has ended
    Live.WindsUsed = Certain.WindsUsed = 1;
    // News moves Heard on. This copy of the old mark allows the same event to be read once more.
    std::uint32_t heard = Heard;
    EXPECT_THAT(News(Me), ElementsAre(Kind::Wind));
    EXPECT_EQ(Events.Since(heard).back().State.WindTarget, Other);
}

TEST_F(RaceEventsTest, TellEveryoneTheSame)
{
    std::uint32_t sound = 0;
    std::uint32_t picture = 0;
    (void)News(Me);
    Live.AbilitiesUsed = 1;
    Live.LastAbilityTick = 50;
    EXPECT_THAT(News(Me, sound), ElementsAre(Kind::Skill));
    Live.DoorsTaken = Certain.DoorsTaken = 1;
    EXPECT_THAT(News(Me, picture), ElementsAre(Kind::Skill, Kind::Door)) << "who looks later misses nothing";
    EXPECT_THAT(News(Me, sound), ElementsAre(Kind::Door));
    // Meanwhile `picture` no longer listens. A listener left 198 events behind must not cost the
    // other one any news.
    for (std::int32_t i = 2; i < 200; ++i)
    {
        Live.DoorsTaken = Certain.DoorsTaken = i;
        EXPECT_THAT(News(Me, sound), ElementsAre(Kind::Door)) << i;
    }
}

TEST_F(RaceEventsTest, BeginAnewWhenTheRaceWasSetBack)
{
    (void)News(Other);
    const RunnerState start = Live;
    for (int loop = 0; loop < 3; ++loop)
    {
        SCOPED_TRACE(loop);
        Hit(Live, 100, 1, Me);
        Live.MirrorsCopied = 1;
        Live.AbilitiesUsed = 1;
        Live.LastAbilityTick = 100;
        Certain = Live;
        // All three come out of a single look, in a fixed order that differs from the one in which
        // the fields were set above.
        EXPECT_THAT(News(Other), ElementsAre(Kind::Hit, Kind::Skill, Kind::Mirror));
        Live = Certain = start;
        // The counters fall back to their start. After SetBack the next look reports just that and
        // takes the states as its new base, so the same hit at tick 100 is news again in the next
        // round.
        Events.SetBack();
        EXPECT_THAT(News(Other), ElementsAre(Kind::SetBack));
    }
}
}
