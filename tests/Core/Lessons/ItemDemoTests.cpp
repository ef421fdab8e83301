#include <gtest/gtest.h>

#include "Core/Lessons/DemoRun.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core::Lessons
{
namespace
{
// Every item does what its demonstration shows, and is countered by what the player is told to do.
TEST(ItemDemo, EndsAsItShould)
{
    for (int item = 1; item <= static_cast<int>(ItemKind::Door); ++item)
        for (const DemoVariant variant : {DemoVariant::Use, DemoVariant::Counter})
        {
            const DemoScenario scenario = ItemDemo::Build(static_cast<ItemKind>(item), variant);
            const auto race = ItemDemo::Create(scenario, {});
            DemoRun run(scenario, *race);
            while (race->RaceTick() < scenario.LengthTicks - scenario.RestTicks && !race->Finished())
            {
                race->Step();
                run.Track();
            }
            EXPECT_EQ(run.Reason(), "") << "item " << item << (variant == DemoVariant::Use ? "" : " countered");
        }
}

TEST(DemoInput, PressesAtATickAndNotAgain)
{
    const std::vector<SegmentSpec> course = {SegmentSpec::Flat(100)};
    const TrackQuery track(std::make_shared<const TrackProfile>(TrackProfile::Build(course)));
    DemoInput script;
    script.UseItemTick = 3;
    script.AbilityTick = 5;
    script.JumpTick = 7;
    script.HoldJump = true;
    for (std::int32_t tick = 0; tick < 10; ++tick)
    {
        const RunnerInputFrame frame = script.Next({}, track, tick);
        EXPECT_EQ(frame.ItemPressed, tick == 3) << tick;
        EXPECT_EQ(frame.AbilityPressed, tick == 5) << tick;
        EXPECT_EQ(frame.JumpPressed && frame.JumpHeld, tick == 7) << tick;
    }
}

// The counter is what the player has to do: without it, the item does its work.
TEST(ItemDemo, IsNotCounteredByDoingNothing)
{
    struct Idle : IRunnerInput
    {
        RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t) override { return {}; }
    };
    for (int item = 1; item <= static_cast<int>(ItemKind::Door); ++item)
    {
        const auto kind = static_cast<ItemKind>(item);
        if (!ItemDemo::HasCounter(kind))
            continue;
        const DemoScenario scenario = ItemDemo::Build(kind, DemoVariant::Counter);
        EXPECT_NE(ItemDemo::Cue(scenario).Kind, CueKind::None) << item;
        const auto race = ItemDemo::Create(scenario, {}, {}, {}, {}, std::make_shared<Idle>());
        DemoRun run(scenario, *race);
        while (race->RaceTick() < scenario.LengthTicks - scenario.RestTicks)
        {
            race->Step();
            run.Track();
        }
        EXPECT_FALSE(run.Passes()) << "item " << item;
    }
}
}
}
