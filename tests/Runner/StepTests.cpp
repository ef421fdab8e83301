#include <gtest/gtest.h>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Runner/StepCadence.h"
#include "Runner/VaultPose.h"

namespace Tornik::Runner
{
// A runner that takes 0.2 m a step.
TEST(StepCadence, DrawsOneStepAtATimeWhateverArrives)
{
    constexpr float snap = 4;
    StepCadence cadence;
    EXPECT_EQ(cadence.Rebase(1, {0, 0, 0}, {0.2f, 0, 0}, snap).X, 0);
    EXPECT_EQ(cadence.Offset(0).X, 0);
    // Three at once: it goes the last one, and is 0.4 m behind.
    EXPECT_NEAR(cadence.Rebase(3, {0.2f, 0, 0}, {0.8f, 0, 0}, snap).X, 0.6f, 1e-5f);
    EXPECT_NEAR(cadence.Offset(0).X, -0.4f, 1e-5f);
    EXPECT_NEAR(cadence.Offset(0.07f).X, -0.2f, 1e-5f);
    cadence.Clear();

    // None: it goes on as before once, then stands until the next.
    cadence.Rebase(1, {0, 0, 0}, {0.2f, 0, 0}, snap);
    EXPECT_NEAR(cadence.Rebase(0, {0.2f, 0, 0}, {0.2f, 0, 0}, snap).X, 0, 1e-5f);
    EXPECT_NEAR(cadence.Offset(0).X, 0.2f, 1e-5f);
    EXPECT_EQ(cadence.Rebase(0, {0.2f, 0, 0}, {0.2f, 0, 0}, snap).X, 0.2f);
    EXPECT_NEAR(cadence.Offset(1).X, 0.2f, 1e-5f);
    cadence.Rebase(1, {0.2f, 0, 0}, {0.4f, 0, 0}, snap);
    EXPECT_LT(cadence.Offset(1).X, 0.02f);

    // A jump is no step.
    cadence.Clear();
    EXPECT_EQ(cadence.Rebase(2, {0, 0, 0}, {4.01f, 0, 0}, snap).X, 0);
    EXPECT_EQ(cadence.Offset(0).X, 0);
}

TEST(VaultPose, LiftsTheRunnerOverTheBar)
{
    const auto track = Core::TrackProfile::Build(std::vector{Core::SegmentSpec::Flat(60)});
    const Core::ObstacleSpan bar{20, 21, 0, 1, Core::ObstacleKind::Low};
    EXPECT_NEAR(VaultPose::Lift(track, bar, 20, 0.125f), 0.617f, 0.001f);
    EXPECT_EQ(VaultPose::Lift(track, bar, 20, 0), 0);
    EXPECT_EQ(VaultPose::Lift(track, bar, 20, 1.6f), 0);
    // Over the whole jump the feet clear the bar and never sink while the runner rises.
    float before = 0;
    for (float height = 0.25f; height < 1.6f; height += 0.05f)
    {
        const float feet = height + VaultPose::Lift(track, bar, 20.5f, height);
        EXPECT_GE(feet, std::max(before, 1.04f));
        before = feet;
    }
    EXPECT_NEAR(VaultPose::Window(bar, 18.95f), 0, 1e-5f);
    EXPECT_EQ(VaultPose::Window(bar, 19.55f), 1);
    EXPECT_EQ(VaultPose::Window(bar, 21.45f), 1);
    EXPECT_NEAR(VaultPose::Window(bar, 22.95f), 0, 1e-5f);
    EXPECT_EQ(VaultPose::Tuck(track, bar, 20, 0.25f), 1);
    EXPECT_EQ(VaultPose::TryBar(track, {}), nullptr);
}
}
