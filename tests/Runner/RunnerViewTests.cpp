#include <gtest/gtest.h>

#include "Core/Race/Truth.h"
#include "Runner/SlimeAnimator.h"
#include "RunnerStage.h"

namespace Tornik::Runner
{
namespace
{
using Core::ItemKind;

class RunnerViewTest : public testing::Test, protected RunnerStage
{
protected:
    RunnerViewTest() : RunnerStage(true)
    {
        State().Speed = 0;
        Frames(1);
    }

    // As a rollback does it.
    void Correct(float dx, float dy)
    {
        State().X += dx;
        State().Y += dy;
        View->AddCorrection(dx, dy);
    }
    [[nodiscard]] float DrawnX() const { return Runner->Position().X; }
    [[nodiscard]] Color BodyColor() const { return View->Body.Slime->Properties.GetColor("_BaseColor"); }

    Object* const Runner = &View->Owner();
};

void ExpectColor(Color actual, Color expected)
{
    EXPECT_NEAR(actual.R, expected.R, 0.002f);
    EXPECT_NEAR(actual.G, expected.G, 0.002f);
    EXPECT_NEAR(actual.B, expected.B, 0.002f);
    EXPECT_NEAR(actual.A, expected.A, 0.002f);
}
}

TEST_F(RunnerViewTest, HidesSmallCorrectionsAndShowsLargeOnesAtOnce)
{
    Correct(0.5f, 0);
    Frames(1);
    EXPECT_NEAR(DrawnX(), 20.08f, 0.01f); // a sixtieth of a second of 0.07 s to the half
    Frames(3);
    EXPECT_NEAR(DrawnX(), 20.25f, 0.02f);
    Frames(120);
    EXPECT_FLOAT_EQ(DrawnX(), 20.5f);

    Correct(4, 0);
    Frames(1);
    EXPECT_LT(DrawnX(), 21.5f);
    Correct(4.01f, 0);
    Frames(1);
    EXPECT_FLOAT_EQ(DrawnX(), 28.51f); // with what was left of the one before
    Correct(0, 4.01f);
    Frames(1);
    EXPECT_NEAR(Runner->Position().Y, State().Y + View->HalfHeightWorld(), 0.001f);
}

TEST_F(RunnerViewTest, FliesBackWhenAnItemOrAnObstacleHasThrownIt)
{
    const float from = State().X;
    for (const auto counter : {&Core::RunnerState::RewindCount, &Core::RunnerState::ObstacleHits})
    {
        State().X = 10;
        ++(State().*counter);
        Frames(1);
        EXPECT_GT(DrawnX(), 18.5f);
        Frames(9); // 10 of 21 frames
        EXPECT_NEAR(DrawnX(), 12.7f, 0.1f);
        Frames(12);
        EXPECT_FLOAT_EQ(DrawnX(), 10);
        State().X = from;
        View->OnSimStepped(1);
        View->OnSimStepped(1);
    }
}

TEST_F(RunnerViewTest, StandsOnAPlatformThatCarriesIt)
{
    constexpr float Carried = 8;
    State().Speed = 11;
    State().FerryIndex = 0;
    for (const float own : {0.0f, 4.0f})
    {
        State().X += (Carried + own) / 60;
        View->OnSimStepped(1);
        View->SetPlatform(Carried, 0);
        EXPECT_NEAR(View->ShownSpeed(), own, 0.01f);
    }
    const float level = View->Owner().Position().Y;
    for (int step = 0; step < 30; ++step)
    {
        View->SetPlatform(Carried, 0.2f); // at the higher end of a car that tilts
        View->OnSimStepped(1);
        Frames(1);
    }
    EXPECT_NEAR(View->Owner().Position().Y, level + 0.2f, 0.01f);
    State().FerryIndex = -1;
    EXPECT_EQ(View->ShownSpeed(), 11);
}

TEST_F(RunnerViewTest, JumpsToTheStartWhenTheRaceBeginsAnew)
{
    State().X = 10;
    ++State().RewindCount;
    ++State().DoorsTaken;
    Frames(1);
    State() = {};
    View->OnSimStepped(1);
    Frames(1);
    EXPECT_FLOAT_EQ(DrawnX(), 0);
    EXPECT_FALSE(View->DoorPanning());
    EXPECT_FLOAT_EQ(Runner->LocalScale().X, View->Body.VisualScale);
}

TEST_F(RunnerViewTest, GoesThroughADoorWhileTheCameraGlides)
{
    State().DoorFromX = 21;
    State().X = 40;
    ++State().DoorsTaken;
    float focus = 20;
    float smallest = 1;
    float largest = 1;
    for (int frame = 0; frame < 21; ++frame)
    {
        Frames(1);
        const float now = DrawnX() + View->CameraShift().X;
        EXPECT_GE(now, focus - 0.001f);
        EXPECT_LT(now - focus, 2.2f) << frame; // 20 m in 21 frames, without a jump
        focus = now;
        const float scale = Runner->LocalScale().X / View->Body.VisualScale;
        EXPECT_EQ(View->DoorHidesShadow(), scale < 0.6f);
        smallest = std::min(smallest, scale);
        largest = std::max(largest, scale);
    }
    EXPECT_LT(smallest, 0.15f);
    EXPECT_NEAR(largest, 1.1f, 0.01f);
    Frames(1);
    EXPECT_FALSE(View->DoorPanning());
    EXPECT_FLOAT_EQ(DrawnX(), 40);

    // One that a rollback brings starts from where the runner was drawn; one that it takes back never was.
    ++State().DoorsTaken;
    Correct(20, 0);
    Frames(1);
    EXPECT_NEAR(DrawnX() + View->CameraShift().X, 40, 0.1f);
    --State().DoorsTaken;
    Correct(-20, 0);
    Frames(1);
    EXPECT_FALSE(View->DoorPanning());
    EXPECT_FLOAT_EQ(DrawnX(), 40);
}

TEST_F(RunnerViewTest, ShowsWhatCanBeDodgedOnlyWhenItIsCertain)
{
    Core::Truth truth;
    View->SetPoseSource(&truth, 1);
    const Color awake = BodyColor();
    State().HitsTaken = 1;
    State().StunRemaining = 1;
    State().StunImmune = 2;
    State().LastHitBy = ItemKind::Missile;
    for (int frame = 0; frame < 20; ++frame)
    {
        Frames(1);
        EXPECT_TRUE(View->Body.Slime->IsEnabled()) << "it flickers in frame " << frame;
    }
    ExpectColor(BodyColor(), awake);
    EXPECT_EQ(State().StunRemaining, 1);
    truth.States[1].HitsTaken = 1;
    Frames(1);
    ExpectColor(BodyColor(), Lerp(awake, View->Body.Stun, 0.7f));

    truth.States[1].HitsTaken = 0; // of the player's own runner no input is missing, and a saw can't be dodged
    truth.Me = 1;
    Frames(1);
    EXPECT_NE(BodyColor(), awake);
    truth.Me = 0;
    State().LastHitBy = ItemKind::Saw;
    Frames(1);
    EXPECT_NE(BodyColor(), awake);
}

TEST_F(RunnerViewTest, WearsTheFormThatItsItemGives)
{
    struct Case
    {
        ItemKind Form;
        Color Shown;
        bool HasEyes;
        bool HasShadow;
    };
    const Color own = View->PrimaryColor();
    const Case cases[] = {{ItemKind::Rock, Color::White(), false, true},
                          {ItemKind::Balloon, View->Body.Balloon, true, true},
                          {ItemKind::Ghost, View->Body.Ghost, true, false},
                          {ItemKind::None, own, true, true}};
    for (const Case& one : cases)
    {
        State().Transformation = one.Form;
        Frames(1);
        ExpectColor(BodyColor(), one.Shown);
        EXPECT_EQ(View->Body.Eyes->IsActive(), one.HasEyes);
        EXPECT_EQ(View->Body.Shadow->IsActive(), one.HasShadow);
        EXPECT_EQ(View->Body.Parts->IsActive(), one.Form == ItemKind::None);
        EXPECT_EQ(View->Body.Slime->GetMaterial(), View->CurrentBodyMaterial());
    }
    View->CoachGhost = true;
    Frames(1);
    ExpectColor(BodyColor(), View->Body.Ghost);
    View->CoachGhost = false;
    Frames(1);

    View->SetStatus(Color::FromHex(0x0000FF, 0.5f), Color::Black());
    ExpectColor(BodyColor(), Lerp(own, Color::FromHex(0x0000FF), 0.5f));
    View->SetStatus(Color::Clear(), Color::Black());
    View->SetXRay(true);
    View->SetBaseColor(Color::White());
    EXPECT_FALSE(View->Body.Eyes->IsActive());
    EXPECT_NE(BodyColor(), Color::White());
    View->SetXRay(false);
    ExpectColor(BodyColor(), Color::White());
}

TEST_F(RunnerViewTest, FlickersWhileItCannotBeStunned)
{
    State().StunImmune = 1;
    int changes = 0;
    bool wasShown = true;
    for (int frame = 0; frame < 60; ++frame)
    {
        Frames(1);
        const bool isShown = View->Body.Slime->IsEnabled();
        EXPECT_EQ(isShown, View->Body.Eyes->Child(0).Get<Renderer>()->IsEnabled());
        changes += isShown != wasShown;
        wasShown = isShown;
    }
    EXPECT_NEAR(changes, 14, 1);
    State().Finished = true;
    Frames(1);
    EXPECT_TRUE(View->Body.Slime->IsEnabled());
}

// It glows instead. A slime has no such glow, and flickers.
TEST(RunnerView, ThePlayersOwnCharacterIsSeenWhileItCannotBeStunned)
{
    for (const bool isSlime : {false, true})
    {
        const Core::Truth truth;
        RunnerStage stage(isSlime);
        stage.View->SetPoseSource(&truth, truth.Me);
        stage.State().StunImmune = 2;
        const Renderer* body = isSlime ? stage.View->Body.Slime.Get() : stage.View->Rig()->Owner().GetBelow<Renderer>();
        int seen = 0;
        for (int frame = 0; frame < 60; ++frame)
        {
            stage.Frames(1);
            seen += body->IsEnabled();
        }
        EXPECT_NEAR(seen, isSlime ? 30 : 60, isSlime ? 6 : 0);
    }
}

TEST_F(RunnerViewTest, ItsShadowTellsItsHeight)
{
    const auto alpha = [&] { return View->Body.Shadow->Get<Renderer>()->Properties.GetColor("_BaseColor").A; };
    EXPECT_NEAR(alpha(), 1, 0.001f);
    State().Grounded = false;
    State().Y += 4;
    Frames(2);
    EXPECT_NEAR(alpha(), 0.45f, 0.001f);
    EXPECT_NEAR(View->Body.Shadow->LocalScale().X, 0.935f, 0.001f);
    EXPECT_NEAR(View->Body.Shadow->Position().Y, 0.03f, 0.001f);
    State().InWave = true;
    Frames(1);
    EXPECT_FALSE(View->Body.Shadow->IsActive());
}

TEST_F(RunnerViewTest, ComesDownAndRunsOutWhereverItFinishes)
{
    const float standing = Runner->Position().Y, line = Runner->Position().X;
    const Color own = BodyColor();
    View->RunOut = 3;
    State().Grounded = false;
    State().Y += 4;
    State().VelY = 3;
    State().Transformation = ItemKind::Balloon;
    Frames(2);
    State().Finished = true; // the race leaves it there
    Frames(2);
    EXPECT_GT(Runner->Position().Y, standing + 4);
    ExpectColor(BodyColor(), own); // without its balloon
    Frames(60);
    EXPECT_NEAR(Runner->Position().Y, standing, 0.001f);
    EXPECT_NEAR(Runner->Position().X, line + 3, 0.001f);

    State().Finished = false; // taken back
    Frames(1);
    EXPECT_EQ(Runner->Position().X, line);
    EXPECT_NEAR(Runner->Position().Y, standing + 4, 0.001f);
}

TEST_F(RunnerViewTest, StandsOnStageAndGoesBackToItsPlace)
{
    View->SetStaging(5, -2, 55, RigClip::Ready, 0);
    Frames(2);
    EXPECT_EQ(Runner->Position(), Vec3(5, View->HalfHeightWorld(), -2));
    View->ClearStaging();
    Frames(1);
    EXPECT_EQ(Runner->Position(), Vec3(20, View->HalfHeightWorld(), Lane));
}

TEST_F(RunnerViewTest, EveryElementHasItsOwnBody)
{
    ASSERT_EQ(View->Body.PartSets.size(), 10u);
    for (std::size_t i = 0; i < View->Body.PartSets.size(); ++i)
    {
        const auto element = static_cast<Core::Element>(i);
        View->SetElement(element, Services::ElementThemes::DefaultFor(element));
        EXPECT_EQ(View->Body.Slime->Mesh, View->Body.PartSets[i]->Body);
        // All that it moves is there.
        using Set = SlimePartsSet;
        for (const auto part : {Set::FootF, Set::FootB, Set::PawF, Set::BrowB, Set::BrowF, Set::Mouth, Set::Crest})
        {
            const MeshPtr& mesh = View->Body.PartSlots[part].Shape->Mesh;
            ASSERT_TRUE(mesh);
            EXPECT_FALSE(mesh->Data().Positions.empty());
        }
    }
    // One without a set takes the first.
    View->Body.PartSets.resize(1);
    View->SetElement(Core::Element::Ice, Services::ElementThemes::DefaultFor(Core::Element::Ice));
    EXPECT_EQ(View->Body.Slime->Mesh, View->Body.PartSets[0]->Body);
}

// ---- The slime's life

TEST_F(RunnerViewTest, SquashesOnLandingAndMoreAfterASlam)
{
    const auto lowestAfterLanding = [&](bool isSlamming)
    {
        State().Grounded = false;
        State().Slamming = isSlamming;
        State().VelY = -12;
        Frames(10);
        State().Grounded = true;
        State().Slamming = false;
        Frames(1);
        const Object& body = View->Body.Slime->Owner();
        // Its foot stays on the ground.
        EXPECT_NEAR(body.LocalPosition().Y - 0.44f * body.LocalScale().Y, -0.44f, 0.001f);
        const float height = body.LocalScale().Y;
        Frames(60);
        EXPECT_NEAR(body.LocalScale().Y, 1, 0.001f);
        return height;
    };
    const float plain = lowestAfterLanding(false);
    const float slammed = lowestAfterLanding(true);
    EXPECT_LT(plain, 0.85f);
    EXPECT_LT(slammed, plain - 0.08f);
}

TEST_F(RunnerViewTest, BodyFollowsWhatHappensToIt)
{
    auto& animator = *Runner->Get<SlimeAnimator>();
    const Object& body = View->Body.Slime->Owner();
    State().Sliding = true;
    Frames(1);
    EXPECT_NEAR(body.LocalScale().X, 1.25f, 0.001f);
    EXPECT_NEAR(body.LocalScale().Y, 0.6f, 0.001f);
    State().Sliding = false;
    animator.Crush = 1;
    Frames(1);
    EXPECT_NEAR(body.LocalScale().X, 1.42f, 0.001f);
    EXPECT_NEAR(body.LocalScale().Y, 0.38f, 0.001f);
    animator.Crush = 0;
    animator.Frozen = true;
    Frames(1);
    const Vec3 frozen = body.LocalScale();
    State().Speed = 12;
    Frames(20);
    EXPECT_EQ(body.LocalScale(), frozen);
    animator.Frozen = false;
    View->Hold(0.1f);
    Frames(4);
    EXPECT_EQ(body.LocalScale(), frozen);
    Frames(4);
    EXPECT_NE(body.LocalScale(), frozen);

    // The smile turns over while it's stunned.
    State().StunRemaining = 1;
    Frames(60);
    EXPECT_NEAR(View->PartTransform(SlimePartsSet::Mouth)->LocalScale().Y, -0.9f, 0.01f);
}

TEST_F(RunnerViewTest, GoesOnWithoutWhatIsMissing)
{
    RunnerBody& body = View->Body;
    body.PartSets.clear();
    for (const Ref<Object>& part : {body.Eyes, body.Parts, body.Shield, body.Shadow, body.Figure})
        if (part)
            part->Destroy();
    State().ShieldRemaining = State().SledRemaining = State().StunImmune = 1;
    Frames(10);
    View->SetElement(Core::Element::Ice, Services::ElementThemes::DefaultFor(Core::Element::Ice));
    Frames(10);
    EXPECT_TRUE(Runner->FindChild("Sled"));
}
}
