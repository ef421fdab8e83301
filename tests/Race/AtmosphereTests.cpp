#include <gtest/gtest.h>

#include "Engine/Clock.h"
#include "Engine/Render/Material.h"
#include "Race/AtmosphereView.h"
#include "Race/RunningRace.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeAnimator.h"

namespace Tornik::Race
{
namespace
{
struct Atmosphere : testing::Test
{
    static float Strength() { return ShaderGlobals::Get("_TornikAtmoColor").W; }
    static float Mode() { return ShaderGlobals::Get("_TornikAtmoMode").X; }
    static Color Fog() { return Scenes::Current().Environment.FogColor; }
    Core::RunnerState& Runner(std::size_t index) const { return Race.Race()->Entrants()[index].Sim->State(); }

    RunningRace Stage;
    RaceController& Race = Stage.Load();
    AtmosphereView& View = *Scenes::Current().GetAll<AtmosphereView>().front();
};

TEST_F(Atmosphere, GivesWayOnlyToWhatIsAsStrong)
{
    const Color clear = Fog();
    View.Trigger(1, 2, 1, Track::CameraImpact::None);
    Stage.Frames(30);
    EXPECT_EQ(Strength(), 1);
    EXPECT_NE(Fog(), clear);
    View.Trigger(0, 0.7f, 0.6f, Track::CameraImpact::None);
    Stage.Frames(1);
    EXPECT_EQ(Mode(), 2) << "the stronger one goes on";
    View.Trigger(AtmosphereView::HourglassAir, 1, 1, Track::CameraImpact::None);
    Stage.Frames(30);
    EXPECT_EQ(Mode(), 11);
    Stage.Frames(40);
    EXPECT_EQ(Strength(), 0);
    EXPECT_EQ(Fog(), clear);
}

TEST_F(Atmosphere, ColoursTheWorldOfWhoIsHitAndHoldsBothForAMoment)
{
    while (!Race.Race()->Started())
        Stage.Frames(10);
    const auto hit = [&](std::size_t victim, std::int32_t by)
    {
        Core::RunnerState& state = Runner(victim);
        state.LastHitBy = Core::ItemKind::Nova;
        state.LastHitFrom = by;
        state.LastHitTick = Race.Race()->Tick();
        ++state.HitsTaken;
        state.StunRemaining = 1;
        Stage.Frames(1);
    };
    const auto isHeld = [&](std::size_t runner) {
        return Race.Stage().Views()[runner]->Owner().Get<Tornik::Runner::SlimeAnimator>()->HoldUntil >
               Clock::Frame().Real;
    };

    hit(2, 0);
    EXPECT_TRUE(isHeld(0) && isHeld(2)) << "the player's own blow";
    EXPECT_EQ(Strength(), 0) << "of others only their bodies change";
    hit(0, 1);
    Stage.Frames(20);
    EXPECT_GT(Strength(), 0.5f);
    EXPECT_EQ(Mode(), static_cast<float>(Race.Stage().Elements[1]) + 1);
}
}
}
