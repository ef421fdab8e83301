/*
 * Runs the lesson coach against a real race simulation and checks what it says, when it says it
 * and what it counts as learned. GuidedCourse steps the race, turns the new runner state into
 * moves and hands both to the director; a Beginner reads the director's prompt through a pointer
 * and answers it in the next race step. That loop closes only if the test sets the Beginner's
 * Prompt once the course exists and copies the course's clock into it before each Step. Two tests
 * tick the director directly with a made-up runner state, to fix a situation the race would not
 * hold still for.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "Core/Lessons/DemoInput.h"
#include "Core/Lessons/GuidedRace.h"
#include "Core/Lessons/LessonDirector.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/Reminders.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Core::Lessons
{
namespace
{
// The course's clock moves by this much per Step, so a loop of 60 * 90 steps covers ninety
// seconds.
constexpr double Frame = 1.0 / 60;

// Somebody who knows nothing: runs, and presses what the coach says, when it says so.
struct Beginner final : IRunnerInput
{
    // Points into the course's director, so it can be set only after the course is built. While it
    // is null, Next presses nothing.
    const CoachPrompt* Prompt = nullptr;
    double Now = 0;
    // The Since of the last prompt answered, which serves as the prompt's identity: one press for
    // each. The course's clock starts at 100, so -1 matches no prompt.
    double Pressed = -1;
    // Read by GuidedCourse::Step too, which reports it to the move tracker.
    std::int32_t PressTick = -1;
    double Reaction = 0.3;

    RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t tick) override
    {
        RunnerInputFrame frame;
        // Worked out before this tick's press is noted, so holding starts one tick later: a press
        // at tick 100 is held from 101 to 129, or to 103 when Reaction is 0.
        frame.JumpHeld =
            PressTick >= 0 && tick - PressTick < (Reaction > 0 ? 30 : 4); // who is quick lets go as quickly
        // The exact comparison of doubles holds because Pressed is a copy of Since. A prompt that
        // restarted with a new Since would be pressed again.
        if (!Prompt || !Prompt->Active || Prompt->Wait || Now - Prompt->Since < Reaction || Pressed == Prompt->Since)
            return frame;
        Pressed = Prompt->Since;
        PressTick = tick;
        frame.JumpPressed = Prompt->Target == CoachTarget::Jump;
        // One target stands for both moves, so both buttons go down together.
        frame.SlidePressed = frame.SlamPressed = Prompt->Target == CoachTarget::Duck;
        frame.ItemPressed = Prompt->Target == CoachTarget::Item;
        frame.AbilityPressed = Prompt->Target == CoachTarget::Skill;
        return frame;
    }
};

// The guided race on a short course with a bit of everything, and seven boxes, four of which teach.
struct GuidedCourse
{
    // The cast yields null for any other kind of input. The raw pointer stays good because the
    // race keeps the shared one, which is moved into the entrant below.
    explicit GuidedCourse(std::shared_ptr<IRunnerInput> input, bool isGuided = true)
        : Hands(dynamic_cast<const Beginner*>(input.get())), Director(isGuided)
    {
        std::vector<SegmentSpec> segments = {SegmentSpec::Flat(60)};
        // Wall, low obstacle and two descents, each followed by 50 m of level ground, and then the
        // same again, so a lesson missed in the first round gets another chance.
        for (int round = 0; round < 2; ++round)
            for (const SegmentSpec& part : {SegmentSpec::Wall(16, 0.35f), SegmentSpec::LowObstacle(20, 1),
                                            SegmentSpec::Descent(40, 10), SegmentSpec::Descent(40, 10)})
            {
                segments.push_back(part);
                segments.push_back(SegmentSpec::Flat(50));
            }
        for (int box = 0; box < 7; ++box)
        {
            // Boxes 0, 2, 4 and 6 are for defense, 1, 3 and 5 for attack.
            segments.push_back(SegmentSpec::ItemBox(8, 0, box % 2 == 0 ? BoxTags::Defense : BoxTags::Attack));
            segments.push_back(SegmentSpec::Flat(60));
        }
        Track = std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
        std::vector<RaceEntrant> entrants;
        entrants.push_back({.Name = "sen",
                            .Sim = std::make_shared<RunnerSim>(MovementParams(), Track),
                            .Input = std::move(input),
                            .IsPlayer = true,
                            .Element = Element::Fire});
        Race = std::make_shared<RaceSim>(Track, std::move(entrants), 7);
        Race->Items().Tutorial = GuidedRace::Rules(*Track, 0);
        // The countdown is run off here, before the callbacks are set and without moving Now, so
        // the director's first tick comes after the start.
        while (!Race->Started())
            Race->Step();
        Moves.Reset(State());
        // The callbacks capture this, so a course must stay where it was constructed: a copy or a
        // move would leave them writing into the old object.
        Director.OnPrompt = [this](const CoachPrompt& prompt) { ++Shown[prompt.Lesson]; };
        Director.OnResolved = [this](const CoachPrompt& prompt) { Learned.insert(prompt.Lesson); };
        Director.OnCard = [this](CardKind kind) { Cards.push_back(kind); };
        Director.OnRefill = [this](std::string_view step) { Refill.emplace_back(step); };
    }
    [[nodiscard]] const RunnerState& State() const { return Race->Entrants()[0].Sim->State(); }

    // The order matters: the race moves first, then the clock, then the moves are read from the
    // new state, and the director judges last. A prompt it raises here can be answered at the next
    // Step at the earliest.
    void Step()
    {
        Race->Step();
        Now += Frame;
        std::vector<MoveEvent> moves;
        const std::int32_t tick = Race->RaceTick();
        // A script doesn't tell when it pressed, so the current tick stands in for its last press.
        const std::int32_t press = Hands ? Hands->PressTick : tick;
        Moves.Poll(State(), tick - 1, press, press, moves);
        // Ready takes both: Nova in the attack slot and no cooldown left.
        const bool isReady = State().HeldAttack == ItemKind::Nova && State().AbilityCooldown <= 0;
        Director.Tick({.Now = Now,
                       .Runner = State(),
                       .Track = Race->Query(),
                       .Moves = moves,
                       .Player = Player,
                       .IsAbilityReady = isReady,
                       .Tick = tick});
    }

    const Beginner* Hands; // none: a script
    std::shared_ptr<const TrackProfile> Track;
    std::shared_ptr<RaceSim> Race;
    MoveTracker Moves;
    LessonDirector Director;
    // What the director knows about the player. Tests fill it before the first Step or read it
    // after the last.
    Meta::MetaState Player;
    // Limits in the tests count from here: Now < 140 allows forty seconds, Now < 300 two hundred.
    double Now = 100;
    std::map<LessonId, int> Shown;
    std::set<LessonId> Learned;
    std::vector<CardKind> Cards;
    // Holds strings, since the views passed to the callback need not outlive it.
    std::vector<std::string> Refill;
};
}

// One who only does what the coach says learns the moves, uses both slots, and isn't told again what worked.
TEST(LessonDirector, TeachesWhoeverListens)
{
    const auto beginner = std::make_shared<Beginner>();
    GuidedCourse course(beginner);
    beginner->Prompt = &course.Director.Prompt();
    // The time limit turns a runner who gets stuck into a failed assertion below instead of an
    // endless loop.
    while (!course.State().Finished && course.Now < 300)
    {
        beginner->Now = course.Now;
        course.Step();
        // Checked after each frame: a prompt and a card must not be up together.
        EXPECT_FALSE(course.Director.Prompt().Active && course.Director.Card().Active);
    }
    ASSERT_TRUE(course.State().Finished);
    for (const LessonId lesson : {LessonId::Jump, LessonId::Slide, LessonId::Slam, LessonId::Item, LessonId::Skill})
        EXPECT_TRUE(course.Learned.contains(lesson)) << TextOf(lesson).Name;
    // The moves may be prompted twice at most, item and skill up to four times.
    for (const auto& [lesson, times] : course.Shown)
        EXPECT_LE(times, lesson == LessonId::Item || lesson == LessonId::Skill ? 4 : 2) << TextOf(lesson).Name;
    EXPECT_EQ(std::ranges::count(course.Cards, CardKind::Item), 1);
    EXPECT_EQ(std::ranges::count(course.Cards, CardKind::Single), 1);
    EXPECT_EQ(course.Refill.front(), "next");
    EXPECT_TRUE(course.Player.RefillDone);
    // Two of each, as the four boxes that teach hold Boost, Nova, Boost, Nova.
    EXPECT_EQ(course.State().AbilitiesUsed, 2);
    EXPECT_EQ(course.State().ItemsUsed, 2);
}

// However quickly one does what the coach says, it was the right moment.
TEST(LessonDirector, NeverSaysItTooEarly)
{
    // A reaction of 0 also shortens the hold to a tap of a few ticks, so the earliest press is
    // tried with the shortest jump.
    for (const double reaction : {0.0, 0.1, 0.2, 0.3})
    {
        SCOPED_TRACE(reaction);
        const auto beginner = std::make_shared<Beginner>();
        beginner->Reaction = reaction;
        GuidedCourse course(beginner);
        beginner->Prompt = &course.Director.Prompt();
        // The wall comes before the low obstacle on the course, so the loop covers the jump lesson
        // on its way to the slide.
        while (!course.Learned.contains(LessonId::Slide) && course.Now < 140)
        {
            beginner->Now = course.Now;
            course.Step();
        }
        EXPECT_TRUE(course.Learned.contains(LessonId::Jump) && course.Learned.contains(LessonId::Slide));
        EXPECT_EQ(course.State().ObstacleHits, 0);
    }
}

// Who jumps too early and crashes is told again.
TEST(LessonDirector, TeachesNothingByACrash)
{
    struct Hasty final : IRunnerInput
    {
        RunnerInputFrame Next(const RunnerState& s, const TrackQuery& track, std::int32_t) override
        {
            // Looks 0.7 s ahead and jumps while the obstacle is still more than 0.65 s away: at 10
            // m/s, between 6.5 and 7 m before it. PressWindowTests puts the earliest tap for a
            // wall of this height at about 0.55.
            const ObstacleSpan* const next = track.TryGetNextObstacle(s.X, s.Speed * 0.7f);
            return {.JumpPressed = s.Grounded && next && next->Start - s.X > s.Speed * 0.65f};
        }
    };
    GuidedCourse course(std::make_shared<Hasty>());
    while (course.State().ObstacleHits == 0 && course.Now < 140)
        course.Step();
    // Makes sure that the crash did happen; without it the check below would prove nothing.
    ASSERT_EQ(course.State().ObstacleHits, 1);
    EXPECT_FALSE(course.Learned.contains(LessonId::Jump));
}

// Whoever does nothing is told twice, then left alone.
TEST(LessonDirector, DoesntNag)
{
    // Prompt is left null, so this runner never presses.
    GuidedCourse course(std::make_shared<Beginner>());
    for (int frame = 0; frame < 60 * 90; ++frame)
        course.Step();
    // Several lessons must have come up, or the limit of two would be tested on next to nothing.
    EXPECT_GT(course.Shown.size(), 2u);
    for (const auto& [lesson, times] : course.Shown)
        EXPECT_LE(times, 2) << TextOf(lesson).Name;
    EXPECT_TRUE(course.Learned.empty());
}

// The hand moves, and the seconds count, from the first word on.
TEST(LessonDirector, DoesntBeginAnewWhileAThreatComes)
{
    GuidedCourse course(std::make_shared<DemoInput>());
    RunnerState threatened = course.State();
    threatened.ThreatContactTick = 90;
    threatened.ThreatKind = ItemKind::Missile;
    const double first = course.Now;
    // The race stands still and each tick gets the same threatened state; only the clock runs, for
    // about sixty ticks.
    for (; course.Now < first + 1; course.Now += Frame)
        course.Director.Tick({.Now = course.Now,
                              .Runner = threatened,
                              .Track = course.Race->Query(),
                              .Moves = {},
                              .Player = course.Player});
    EXPECT_TRUE(course.Director.Prompt().Active);
    EXPECT_EQ(course.Director.Prompt().Lesson, LessonId::Dodge);
    // Exactly the time of the first tick: the prompt came at once and none of the later ticks
    // restarted it.
    EXPECT_EQ(course.Director.Prompt().Since, first);
}

// A jump that may still end in a crash has nothing to do with the item that is used meanwhile.
TEST(LessonDirector, KnowsWhichMoveIsStillOnTrial)
{
    GuidedCourse course(std::make_shared<DemoInput>());
    RunnerState s = course.State();
    // Half a second before the first wall at this speed. The runner stays there, so the jump
    // reported below is never decided.
    s.X = course.Track->Obstacles().front().Start - 5;
    s.Speed = 10;
    s.HeldItem = ItemKind::Boost;
    const auto tick = [&](std::vector<MoveEvent> moves)
    {
        // A whole second per tick, not a frame.
        ++course.Now;
        course.Director.Tick(
            {.Now = course.Now, .Runner = s, .Track = course.Race->Query(), .Moves = moves, .Player = course.Player});
    };
    tick({});
    tick({});
    ASSERT_EQ(course.Director.Prompt().Lesson, LessonId::Item);
    tick({{.Kind = MoveKind::Jump}});
    // The item leaves the slot in the same tick in which its use is reported, as in a real race.
    s.HeldItem = ItemKind::None;
    tick({{.Kind = MoveKind::ItemUse}});
    // Exactly one lesson: the item use settles its own prompt and must not settle the jump as
    // well.
    EXPECT_THAT(course.Learned, testing::ElementsAre(LessonId::Item));
}

// After a long time away even a master is reminded of everything, once.
TEST(LessonDirector, RemindsWhoHasBeenAway)
{
    for (const bool wasAway : {false, true})
    {
        GuidedCourse course(std::make_shared<DemoInput>(), false);
        course.Player.RacesPlayed = 9;
        Meta::PlayerMastery::SeedVeteran(course.Player);
        Meta::PlayerMastery::Record(course.Player, MoveKind::Dodge);
        Meta::Reminders::OnSessionStart(course.Player, 1'000'000);
        // 1,209,600 seconds are fourteen days. The bool adds the last one, so the two rounds stand
        // on either side of the limit: 1,209,599 is not yet away, 1,209,600 is.
        EXPECT_EQ(Meta::Reminders::OnSessionStart(course.Player, 1'000'000 + 1'209'599 + wasAway), wasAway);
        for (int frame = 0; frame < 60 * 60; ++frame)
            course.Step();
        // Must come before the line below, whose operator[] would put the key into the map.
        EXPECT_EQ(course.Shown.contains(LessonId::Slide), wasAway);
        EXPECT_LE(course.Shown[LessonId::Slide], 1);
    }
}

TEST(GuidedRace, FillsTheBoxesThatTeach)
{
    const GuidedCourse course(std::make_shared<Beginner>());
    const TutorialRules rules = GuidedRace::Rules(*course.Track, 0);
    // Box 4 is the first that the rules leave without a set item.
    const ItemKind expected[] = {ItemKind::Boost, ItemKind::Nova, ItemKind::Boost, ItemKind::Nova, ItemKind::None};
    for (std::int32_t box = 0; box < 5; ++box)
        EXPECT_EQ(rules.ItemFor(0, box), expected[box]) << box;
    EXPECT_EQ(rules.ItemFor(3, 0), ItemKind::Boost);
    EXPECT_FALSE(rules.IsOpen(6));
}

TEST(IntroLesson, NamesTheFirstNewMoveThatTheCourseAsksFor)
{
    // A single piece between level stretches, so the lesson can come from that piece alone.
    const auto track = [](const SegmentSpec& part) {
        return TrackProfile::Build(std::vector{SegmentSpec::Flat(30), part, SegmentSpec::Flat(30)});
    };
    Meta::MetaState player;
    EXPECT_EQ(IntroLesson(track(SegmentSpec::Wall(16, 1.35f)), player), "Duvar gelince ZIPLA");
    EXPECT_EQ(IntroLesson(track(SegmentSpec::LowObstacle(20, 1)), player), "Alçak engelde EĞİL: altından kay");
    EXPECT_EQ(IntroLesson(track(SegmentSpec::Gap(8)), player), "Boşlukta havada bir daha ZIPLA");
    EXPECT_EQ(IntroLesson(track(SegmentSpec::Descent(40, 12)), player), "Yokuşta havada EĞİL: hızlan");
    // From here on the same wall is asked about while the player learns, so the order of the
    // records counts: with the jump known the dodge is next, and with both known there is nothing
    // left to say.
    Meta::PlayerMastery::Record(player, MoveKind::Jump);
    EXPECT_EQ(IntroLesson(track(SegmentSpec::Wall(16, 1.35f)), player), "Halka yeşile dönünce EĞİL");
    Meta::PlayerMastery::Record(player, MoveKind::Dodge);
    EXPECT_EQ(IntroLesson(track(SegmentSpec::Wall(16, 1.35f)), player), "");
}
}
