/*
 * Tests what a bot presses, often without running a race: a Scene places runners and items by
 * hand, and Ask hands the bot the state of runner 0 for one tick. Where a decision only shows over
 * time, the bot runs a course instead, through RunAlone or a RaceSim stepped by the test. Most
 * bots start from Perfect, which takes chance out, and a test then spoils the traits it looks at.
 * Random traits are tried over many seeds.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "Bots/BotInput.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Items/ItemField.h"
#include "Core/Levels/PieceLibrary.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;

// Does everything it can, with every chance at 1.
BotProfile Perfect()
{
    BotProfile profile = BotProfile::Hard();
    profile.MissChance = 0;
    profile.MaxReactionDelayTicks = 0;
    profile.SavusSpreadTicks = 0;
    // Member pointers let one loop set the four chances; a chance not listed here keeps the value
    // of Hard.
    for (float BotProfile::*chance : {&BotProfile::ItemSmartChance, &BotProfile::DodgeChance, &BotProfile::SavusChance,
                                      &BotProfile::TimedVaultChance})
        profile.*chance = 1;
    return profile;
}

// A race whose runners stand where a test puts them, and a bot that is asked for the first one.
struct Scene : ItemField
{
    using ItemField::ItemField;

    // Does not step the race, so the bot can be asked again while everything stands still.
    RunnerInputFrame Ask(BotInput& bot, std::int32_t tick = 1000) { return bot.Next(At(0), Race->Query(), tick); }
    // Defenses and attacks have separate slots, each with its own ticks left. The ticks matter, as
    // a bot uses up an item it is about to lose.
    void Hold(ItemKind kind, std::int32_t ticks = 600)
    {
        const bool defense = ItemKinds::IsDefense(kind);
        (defense ? At(0).HeldItem : At(0).HeldAttack) = kind;
        (defense ? At(0).HeldItemTicks : At(0).HeldAttackTicks) = ticks;
    }
    template <typename Change>
    void ChangeItems(const Change& change)
    {
        // Items are changed by way of a snapshot: what the change leaves alone is loaded back as
        // it was.
        ItemSnapshot items;
        Items().SaveTo(items);
        change(items);
        Items().LoadFrom(items);
    }
};

RunnerState RunAlone(std::vector<SegmentSpec> segments, const BotProfile& profile)
{
    // Flat ground before and after gives the bot room to run up, and to land before the finish.
    segments.insert(segments.begin(), SegmentSpec::Flat(60));
    segments.push_back(SegmentSpec::Flat(60));
    return PlayabilityValidator::Run(std::make_shared<const TrackProfile>(TrackProfile::Build(segments)), profile, 1)
        .End;
}

TEST(BotInput, RunsIntoWhatItOverlooks)
{
    BotProfile blind = Perfect();
    blind.MissChance = 1;
    blind.DodgeChance = 0;
    EXPECT_EQ(RunAlone({SegmentSpec::Gap(6)}, Perfect()).FallCount, 0);
    EXPECT_EQ(RunAlone({SegmentSpec::Gap(6)}, blind).FallCount, 1);
    EXPECT_EQ(RunAlone({SegmentSpec::LowObstacle(20, 1)}, Perfect()).ObstacleHits, 0);
    EXPECT_EQ(RunAlone({SegmentSpec::LowObstacle(20, 1)}, blind).ObstacleHits, 1); // then it sees the bar
}

TEST(BotInput, JumpsOverATrapUnlessUnderARoof)
{
    for (const bool tunnel : {false, true})
    {
        Scene scene(1, {SegmentSpec::Flat(60), tunnel ? SegmentSpec::Tunnel(20, 2.8f) : SegmentSpec::Flat(20),
                        SegmentSpec::Flat(60)});
        // The tunnel reaches from 60 to 80, so the runner is under its roof with the trap 1.5
        // ahead.
        scene.Put(0, 70);
        scene.ChangeItems([](ItemSnapshot& items) { items.Traps[0] = {.Active = true, .X = 71.5f}; });
        BotInput bot(Perfect(), 1);
        const RunnerInputFrame frame = scene.Ask(bot);
        EXPECT_EQ(frame.JumpPressed, !tunnel);
        EXPECT_EQ(frame.SlidePressed, tunnel);
    }
}

TEST(BotInput, JumpsOverALowBallAndSlidesUnderAHighOne)
{
    for (const float height : {0.0f, 1.5f})
    {
        Scene scene(1);
        scene.ChangeItems(
            [height](ItemSnapshot& items)
            { items.Balls[0] = {.Active = true, .X = 102.5f, .Y = ItemSystem::BeachBallRadius + height, .VelX = -5}; });
        BotInput bot(Perfect(), 1);
        const RunnerInputFrame frame = scene.Ask(bot);
        EXPECT_EQ(frame.JumpPressed, height == 0);
        EXPECT_EQ(frame.SlidePressed, height > 0);
    }
}

TEST(BotInput, ClimbsOntoABoatFromTheWater)
{
    const auto track = std::make_shared<const TrackProfile>(
        TrackProfile::Build(PieceLibrary::Specs({"Flat_45", "Tekneler_88", "Flat_45"})));
    const auto runner = std::make_shared<RunnerSim>(MovementParams{}, track);
    RaceSim race(track, {{"", runner, std::make_shared<BotInput>(Perfect(), 1), true}}, 1);
    while (race.Tick() <= RaceSim::StartTick)
        race.Step();
    RunnerState& s = runner->State();
    // Put at the height of the track within the ferry's stretch. The check after one step makes
    // sure that it is in the water and not yet aboard, as the climb would prove nothing otherwise.
    s.X = track->Ferries()[0].Start + 6;
    s.Y = track->HeightAt(s.X);
    race.Step();
    EXPECT_TRUE(s.InWave && s.FerryIndex < 0);
    for (int tick = 0; tick < 60 && s.FerryIndex < 0; ++tick)
        race.Step();
    EXPECT_EQ(s.FerryIndex, 0);
}

// Where the nearest rivals are, and whether a clever bot uses the item now.
TEST(BotInput, WaitsForTheGoodMomentOfAnItem)
{
    // Ahead and Behind are distances from the bot at 400; a negative Ahead puts the first rival
    // behind as well, at 340 for -60.
    struct Case
    {
        ItemKind Kind;
        float Ahead;
        float Behind;
        bool Use;
    };
    // Many cases stand in pairs on both sides of a limit: a trap is laid for a rival 14 behind but
    // not 16. Nova looks ahead first: with someone 21 ahead it is kept, though another is 5
    // behind. With nobody ahead the distance behind decides, 9.5 against 10.5.
    for (const Case& c : {Case{ItemKind::Saw, 30, 50, true},       Case{ItemKind::Saw, 50, 50, false},
                          Case{ItemKind::Trap, 50, 14, true},      Case{ItemKind::Trap, 50, 16, false},
                          Case{ItemKind::Boost, 9, 50, true},      Case{ItemKind::Boost, 11, 50, false},
                          Case{ItemKind::Magnet, 29, 50, true},    Case{ItemKind::Magnet, 2, 50, false},
                          Case{ItemKind::Rock, 2.5f, 50, true},    Case{ItemKind::Rock, 3.5f, 50, false},
                          Case{ItemKind::Nova, 19, 5, true},       Case{ItemKind::Nova, 21, 5, false},
                          Case{ItemKind::Nova, -60, 9.5f, true},   Case{ItemKind::Nova, -60, 10.5f, false},
                          Case{ItemKind::Shield, 20, 20, false},   Case{ItemKind::GumRain, 80, 80, true},
                          Case{ItemKind::Seagull, 49, 50, true},   Case{ItemKind::Seagull, 51, 50, false},
                          Case{ItemKind::BeachBall, 44, 50, true}, Case{ItemKind::BeachBall, 46, 50, false},
                          Case{ItemKind::AshCloud, 79, 50, true},  Case{ItemKind::AshCloud, 81, 50, false}})
    {
        Scene scene(3);
        scene.Put(0, 400);
        scene.Put(1, 400 + c.Ahead);
        scene.Put(2, 400 - c.Behind);
        scene.Hold(c.Kind);
        BotInput bot(Perfect(), 1);
        const auto used = [&]
        {
            const auto frame = scene.Ask(bot);
            return frame.ItemPressed || frame.AbilityPressed;
        };
        EXPECT_EQ(used(), c.Use) << static_cast<int>(c.Kind) << " " << c.Ahead << " " << c.Behind;
        // With 45 ticks left it no longer waits, even where it has just held back, as with a saw
        // and the rival 50 ahead.
        scene.Hold(c.Kind, 45);
        EXPECT_TRUE(used()) << static_cast<int>(c.Kind) << " is about to be lost";
    }
}

TEST(BotInput, UsesItemsAtRandomIfItIsNotClever)
{
    BotProfile simple = Perfect();
    simple.ItemSmartChance = 0;
    std::int32_t earliest = 1000;
    std::int32_t latest = 0;
    for (std::uint32_t seed = 0; seed < 200; ++seed)
    {
        Scene scene(1);
        scene.Hold(ItemKind::Shield, 200);
        BotInput bot(simple, seed);
        std::int32_t tick = 0;
        // The race stands still, so only the tick passed in moves on. A bot that never pressed
        // would end at 300 and break the upper limit of 169.
        while (tick < 300 && !scene.Ask(bot, tick).ItemPressed)
            ++tick;
        earliest = std::min(earliest, tick);
        latest = std::max(latest, tick);
    }
    // The presses must stay within 30 to 169 and also come near both ends, so a fixed delay would
    // not pass.
    EXPECT_GE(earliest, 30);
    EXPECT_LT(earliest, 40);
    EXPECT_LE(latest, 169);
    EXPECT_GT(latest, 159);
}

TEST(BotInput, KeepsABoostForTheNextGate)
{
    Scene scene(2, {SegmentSpec::Flat(200), SegmentSpec::CaveIn(90, 3.8f), SegmentSpec::Flat(100)});
    const auto& decks = scene.Race->Query().Ledges();
    ASSERT_TRUE(decks[0].EnteredByGate());
    scene.Put(1, 1000);
    scene.Hold(ItemKind::Boost);
    BotInput bot(Perfect(), 1);
    // Only the last place, 7 before the deck, is near enough to the gate; at 100 and 8 the boost
    // is saved.
    for (const float ahead : {100.0f, 8.0f, 7.0f})
    {
        scene.Put(0, decks[0].Start - ahead);
        scene.Put(1, decks[0].Start - ahead + 5); // which would be worth a boost otherwise
        EXPECT_EQ(scene.Ask(bot).ItemPressed, ahead < 7.35f) << ahead;
    }
}

TEST(BotInput, ChoosesAtForks)
{
    using Strategy = BotInput::ForkStrategy;
    const auto boxesTaken = [](Strategy strategy, float chance)
    {
        std::vector<SegmentSpec> segments(1, SegmentSpec::Flat(60));
        for (int i = 0; i < 20; ++i)
        {
            segments.push_back(SegmentSpec::ItemBox(8, 0, BoxTags::Fork));
            segments.push_back(SegmentSpec::Flat(40));
        }
        const auto track = std::make_shared<const TrackProfile>(TrackProfile::Build(segments));
        const auto runner = std::make_shared<RunnerSim>(MovementParams{}, track);
        const auto bot = std::make_shared<BotInput>(Perfect(), 5);
        bot->Strategy = strategy;
        bot->ForkActChance = chance;
        RaceSim race(track, {{"", runner, bot, true}}, 1);
        int attacks = 0;
        // picked is the count before the step, so a higher one afterwards means that a box was
        // taken just now, and LastItem tells its kind.
        for (int picked = 0; !race.Finished(); picked = runner->State().ItemsPicked)
        {
            race.Step();
            attacks += runner->State().ItemsPicked > picked && !ItemKinds::IsDefense(runner->State().LastItem);
        }
        EXPECT_GE(runner->State().ItemsPicked, 19);
        return attacks;
    };
    EXPECT_GE(boxesTaken(Strategy::AttackOnly, 1), 19);
    EXPECT_EQ(boxesTaken(Strategy::DefenseOnly, 1), 0);
    // With no chance to act, the strategy has no effect and the bot takes no attack at all.
    EXPECT_EQ(boxesTaken(Strategy::AttackOnly, 0), 0);
    const int some = boxesTaken(Strategy::AttackOnly, 0.5f);
    EXPECT_GT(some, 3);
    EXPECT_LT(some, 17);
    EXPECT_EQ(boxesTaken(Strategy::AttackOnly, 0.5f), some);
}

TEST(BotInput, TimesItsDuckAgainstAnAttack)
{
    constexpr std::int32_t Contact = 200;
    // How many ticks before contact it ducks; -1 for never. The contact comes later than it first seemed.
    const auto press = [](const BotProfile& profile, std::uint32_t seed)
    {
        Scene scene(2);
        RunnerState& s = scene.At(0);
        s.ThreatContactTick = Contact;
        s.ThreatTriggerTick = 100;
        s.ThreatFrom = 1;
        s.ThreatKind = ItemKind::Lightning;
        BotInput bot(profile, seed);
        for (std::int32_t tick = 100; tick < Contact + 60; ++tick)
        {
            // Contact moves from 200 to 230 after the threat is known. A duck fixed at first sight
            // would come 30 ticks too early, so the bot has to follow the current value.
            if (tick == 110)
                s.ThreatContactTick = Contact + 30;
            if (scene.Ask(bot, tick).SlamPressed)
                return s.ThreatContactTick - tick;
        }
        return -1;
    };
    const std::int32_t aim = ItemSystem::DodgeAimBeforeTicks(ItemTuning());
    EXPECT_EQ(press(Perfect(), 1), aim);

    BotProfile clumsy = Perfect();
    clumsy.SavusChance = 0;
    int never = 0;
    // Without the skill, about half of the seeds never duck and the rest do so 22 to 45 ticks
    // ahead.
    for (std::uint32_t seed = 0; seed < 200; ++seed)
    {
        const std::int32_t before = press(clumsy, seed);
        never += before == -1;
        EXPECT_TRUE(before == -1 || (before >= 22 && before <= 45)) << before;
    }
    EXPECT_NEAR(never, 100, 25);
}

TEST(BotInput, DoesNothingOnceItHasFinished)
{
    Scene scene(2);
    scene.Hold(ItemKind::GumRain);
    scene.At(0).Finished = true;
    BotInput bot(BotProfile::Easy(), 3);
    // The bot's state is saved before and after the call; equal words mean that asking it changed
    // nothing it would carry on to later ticks.
    std::vector<std::uint32_t> before(bot.StateSize());
    std::vector<std::uint32_t> after(bot.StateSize());
    bot.SaveState(before.data());
    EXPECT_EQ(scene.Ask(bot), RunnerInputFrame::None);
    bot.SaveState(after.data());
    EXPECT_EQ(after, before);
}
}
}
