#include <gtest/gtest.h>

#include "Core/Race/InputRecording.h"
#include "Core/Race/RaceSim.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"
#include "Race/HazardEdgeWatch.h"
#include "Runner/VehicleRide.h"
#include "Track/Look/ItemBoxLook.h"

namespace Tornik::Race
{
namespace
{
TEST(ItemBoxLook, TellsTheHeightOfABoxByItsShadow)
{
    EXPECT_EQ(Track::ItemBoxLook::ShadowClass(0.25f), 0);
    EXPECT_EQ(Track::ItemBoxLook::ShadowClass(0.75f), 2);
    EXPECT_EQ(Track::ItemBoxLook::ShadowClass(10), 12);

    using Segment = Core::SegmentSpec;
    const auto track =
        Core::TrackProfile::Build(std::vector{Segment::Flat(40), Segment::ItemBox(20, 2), Segment::Flat(40)});
    const auto shadow = Track::ItemBoxLook::ShadowSurface(track, static_cast<int>(track.ItemBoxes().size()) - 1);
    ASSERT_TRUE(shadow);
    EXPECT_FLOAT_EQ(shadow->SurfaceY, 0);
    EXPECT_FALSE(shadow->OnDeck);
}

TEST(HazardEdgeWatch, TellsEveryLandingOnce)
{
    using Segment = Core::SegmentSpec;
    const auto track = std::make_shared<const Core::TrackProfile>(
        Core::TrackProfile::Build(std::vector{Segment::Flat(40), Segment::Boulder(12, 6), Segment::Flat(400)}));
    ASSERT_EQ(track->Hazards().size(), 1u);
    std::vector<Core::RaceEntrant> entrants;
    entrants.push_back({.Name = "",
                        .Sim = std::make_shared<Core::RunnerSim>(Core::MovementParams(), track),
                        .Input = std::make_shared<Core::InputReplay>(std::span<const std::uint8_t>()),
                        .IsPlayer = true,
                        .Element = Core::Element::Water});
    Core::RaceSim race(track, std::move(entrants), 1);
    HazardEdgeWatch watch;
    int started = 0;
    int landed = 0;
    const std::int32_t period = track->Hazards()[0].PeriodTicks;
    for (int i = 0; i < Core::RaceSim::StartTick + 5 * period; ++i)
    {
        race.Step();
        watch.Observe(race);
        started += watch.Started(0);
        landed += watch.Landed(0);
    }
    EXPECT_NEAR(started, 5, 1);
    EXPECT_NEAR(landed, 5, 1);
}

TEST(VehicleRide, LastsAsLongAsTheSpeed)
{
    Core::RunnerState s;
    s.Speed = 12.6f;
    s.BoostRemaining = 1.2f;
    EXPECT_TRUE(Runner::VehicleRide::ShouldMount(s, nullptr));
    float glide = 0;
    int frames = 0;
    while (Runner::VehicleRide::KeepRiding(0, s, 10.5f, glide, 0.1f))
        ++frames;
    EXPECT_NEAR(frames, 30, 1);
    s.Finished = true;
    EXPECT_FALSE(Runner::VehicleRide::ShouldMount(s, nullptr));
}
}
}
