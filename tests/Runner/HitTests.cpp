#include <utility>

#include <gtest/gtest.h>

#include "Engine/Render/Camera.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "RunnerStage.h"

namespace Tornik::Runner
{
namespace
{
using Core::HazardKind;
using Core::ItemKind;

class HitTest : public testing::Test, protected RunnerStage
{
protected:
    HitTest()
    {
        Effects.SetVfx(&Vfx);
        Frames(2);
    }
    ~HitTest() override { Vfx.SetToon(true); } // all figures go by it

    void Hit(ItemKind by, HazardKind hazard = HazardKind::Geyser)
    {
        State().LastHitBy = by;
        State().LastHitFrom = -1;
        State().LastHazard = hazard;
        State().LastHitTick += 100;
        State().StunRemaining = 1;
        ++State().HitsTaken;
        Frames(1);
    }
    [[nodiscard]] bool IsShown() const { return View->Rig()->Owner().IsActive() && !View->Body.Slime->IsEnabled(); }
    [[nodiscard]] bool HasActive(const char* name) const
    {
        const Object* object = View->Owner().Find(name);
        return object && object->IsActive();
    }

    VfxPlayer& Vfx = Scenes::Current().Add("Vfx").Add<VfxPlayer>();
    SlimeEffects& Effects = *View->Owner().Get<SlimeEffects>();
};
}

TEST_F(HitTest, TheClassicLookHasParticlesInPlaceOfGags)
{
    const auto fly = [this]
    {
        State().Transformation = ItemKind::Balloon;
        Frames(90);
        const auto seen = std::pair(Effects.CarryTopY() > View->HeadTopY(), View->Rig()->Owner().LocalScale().X);
        State().Transformation = ItemKind::None;
        Frames(90);
        return seen;
    };
    const auto [carried, ownSize] = fly();
    EXPECT_TRUE(carried);
    EXPECT_NEAR(ownSize, 1, 0.001f);

    Vfx.SetToon(false);
    const auto [carriedNow, blownUp] = fly();
    EXPECT_FALSE(carriedNow);
    EXPECT_NEAR(blownUp, 1.24f, 0.001f);

    Hit(ItemKind::Missile);
    EXPECT_TRUE(IsShown());
    EXPECT_GT(Vfx.Channel(VfxChannel::Puff).Count(), 0);
    EXPECT_EQ(Vfx.Channel(VfxChannel::ToonBillow).Count(), 0);

    Frames(90);
    EXPECT_EQ(Vfx.Channel(VfxChannel::Glow).Count(), 0);
    View->SetFrozen(true);
    Frames(1);
    EXPECT_GT(Vfx.Channel(VfxChannel::Glow).Count(), 0);
    View->SetFrozen(false);

    // Struck twice: the second, which is nearly over when it's known, doesn't leave it half seen through.
    Hit(ItemKind::Lightning);
    Effects.Zap(-0.3f);
    int changes = 0;
    bool wasShown = true;
    for (int frame = 0; frame < 90; ++frame)
    {
        Frames(1);
        changes += std::exchange(wasShown, IsShown()) != IsShown();
    }
    EXPECT_GT(changes, 10);
    EXPECT_TRUE(IsShown());
}

TEST_F(HitTest, ALandingRaisesDust)
{
    const auto countOf = [this](const char* name)
    { return View->Owner().Find(name)->GetBelow<ParticleSystem>(Object::Which::All)->Count(); };
    for (const bool jumpsAgain : {false, true}) // within the same frame
    {
        const int before = countOf("LandDust");
        State().Grounded = false;
        State().VelY = -12;
        Frames(2);
        ++State().LandingCount;
        State().Grounded = !jumpsAgain;
        State().VelY = jumpsAgain ? 8.0f : 0;
        State().LastLanding = Core::LandingQuality::Perfect;
        Frames(1);
        EXPECT_GE(countOf("LandDust"), before + 10) << jumpsAgain;
        EXPECT_GE(countOf("Sparkle"), 10);
    }
}

TEST_F(HitTest, WarmsUpWithoutATrace)
{
    auto& eye = Scenes::Current().Add("Eye").Add<Camera>();
    const int before = Vfx.Owner().ChildCount();
    Vfx.Warmup(eye);
    Frames(1);
    EXPECT_EQ(Vfx.Owner().ChildCount(), before);
    EXPECT_EQ(Vfx.Channel(VfxChannel::ToonFlash).Count(), 0);
}

TEST_F(HitTest, WhoeverIsCutKeepsTheHat)
{
    View->SetCosmetics({"Cap_Red"}, {});
    Hit(ItemKind::Saw, HazardKind::Saw);
    ASSERT_TRUE(HasActive("SliceHalves"));
    const Object* hat = View->Owner().Find("SliceHalves")->Find("Cos_Cap_Red");
    ASSERT_TRUE(hat);
    EXPECT_TRUE(hat->Get<Renderer>()->IsEnabled());
}

TEST_F(HitTest, SlimesAreHitToo)
{
    View->Body.RigOf = nullptr;
    View->Rig()->Owner().Destroy();
    for (const bool isToon : {true, false})
        for (const ItemKind by : {ItemKind::Missile, ItemKind::Snowman, ItemKind::Lightning, ItemKind::Saw})
        {
            Vfx.SetToon(isToon);
            Hit(by, HazardKind::Saw);
            Frames(10);
            State().StunRemaining = 0;
            Frames(90);
            EXPECT_TRUE(View->Body.Slime->IsEnabled()) << static_cast<int>(by);
            EXPECT_TRUE(View->Body.Eyes->IsActive()) << static_cast<int>(by);
        }
}

// A rollback takes the hit back, the character changes, or the runner is switched off: it comes out as it went in.
TEST_F(HitTest, ComesBackWholeWhateverEndsIt)
{
    View->SetFlyer("Umbrella");
    const std::pair<ItemKind, HazardKind> hits[] = {{ItemKind::Missile, {}},
                                                    {ItemKind::Snowman, {}},
                                                    {ItemKind::Lightning, {}},
                                                    {ItemKind::Saw, HazardKind::Saw},
                                                    {ItemKind::Trap, HazardKind::Boulder}};
    for (const auto& [by, hazard] : hits)
        for (const bool isOff : {false, true})
        {
            const Core::RunnerState before = State();
            State().Transformation = ItemKind::Balloon;
            Hit(by, hazard);
            Frames(4);
            Become(isOff ? Core::Element::Ice : Core::Element::Wind);
            Frames(2);
            if (isOff)
                View->Owner().SetActive(false);
            State() = before;
            Frames(2);
            View->Owner().SetActive(true);
            Frames(90);
            EXPECT_TRUE(IsShown()) << static_cast<int>(by);
            EXPECT_FALSE(View->Rig()->Frozen) << static_cast<int>(by);
            EXPECT_FALSE(View->Rig()->StunClip) << static_cast<int>(by);
            EXPECT_FALSE(View->Flyer().IsVisible()) << static_cast<int>(by);
            for (const char* effect : {"IceBlock", "XRaySkeleton", "SliceHalves", "BalloonBunch"})
                EXPECT_FALSE(HasActive(effect)) << effect << " " << static_cast<int>(by);
        }
}
}
