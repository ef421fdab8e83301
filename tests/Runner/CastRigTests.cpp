#include <gtest/gtest.h>

#include "Base/Log.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Race/RunnerState.h"
#include "RigStage.h"
#include "Runner/Rig/Costumes.h"
#include "Services/Cosmetics/CosmeticCatalog.h"

namespace Tornik::Runner
{
namespace
{
using Core::ItemKind;
using State = Core::RunnerState;

constexpr float FrameSeconds = 1.0f / 60;

class CastRigTest : public testing::Test, protected RigStage
{
protected:
    void Run(int frames, const State& state)
    {
        for (int i = 0; i < frames; ++i)
        {
            Rig.Apply(state, FrameSeconds);
            Frames(1);
        }
    }
    [[nodiscard]] bool Plays(RigClip clip) const { return Rig.StateTime(0, clip) >= 0; }
    [[nodiscard]] bool IsShown(const char* name) { return Figure.Find(name)->IsActive(); }
    [[nodiscard]] Renderer& RendererOf(const char* name) { return *Figure.Find(name)->GetBelow<Renderer>(); }
};

State Running(float speed = 10)
{
    State state;
    state.Speed = speed;
    return state;
}
}

TEST_F(CastRigTest, PlaysWhatItsRunnerDoes)
{
    struct Case
    {
        const char* What;
        RigClip Clip;
        std::function<void(State&)> Change;
        const char* Face = "Run";
    };
    const std::vector<Case> cases = {
        {"stands", RigClip::Idle, [](State& s) { s.Speed = 0.4f; }},
        {"runs", RigClip::Run, [](State&) {}},
        {"boosts", RigClip::Run, [](State& s) { s.BoostRemaining = 1; }, "Win"},
        {"is dizzy", RigClip::Dizzy, [](State& s) { s.DizzyRemaining = 1; }, "Dizzy"},
        {"slides", RigClip::Slide, [](State& s) { s.Sliding = true; }},
        {"jumps", RigClip::Jump, [](State& s) { s.Grounded = false, s.JumpsUsed = 1; }},
        {"jumps again", RigClip::Flip, [](State& s) { s.Grounded = false, s.JumpsUsed = 2; }, "Win"},
        {"slams", RigClip::Slam, [](State& s) { s.Grounded = false, s.Slamming = true; }},
        {"slips", RigClip::Slip, [](State& s) { s.SlipRemaining = 1; }, "Hit"},
        {"hangs", RigClip::Board, [](State& s) { s.HangFerry = 0; }, "Win"},
        {"sits on a sled", RigClip::Ride, [](State& s) { s.SledRemaining = 1; }, "Win"},
        {"is hit", RigClip::Hit, [](State& s) { s.StunRemaining = 1; }, "Hit"},
        {"has crashed", RigClip::Tumble, [](State& s) { s.StunRemaining = 1, ++s.ObstacleHits; }, "Hit"},
        {"finishes", RigClip::Win, [](State& s) { s.Finished = true; }, "Win"},
    };
    for (const Case& one : cases)
    {
        Run(15, Running());
        State state = Running();
        one.Change(state);
        Run(2, state);
        EXPECT_TRUE(Plays(one.Clip)) << one.What;
        EXPECT_TRUE(IsShown(one.Face) || (one.Face == std::string("Run") && IsShown("Blink"))) << one.What;
    }
}

TEST_F(CastRigTest, LandsBeforeItRunsOn)
{
    State flying = Running();
    flying.Grounded = false;
    Run(5, flying);
    Run(2, Running());
    EXPECT_TRUE(Plays(RigClip::Land));
    Run(20, Running());
    EXPECT_TRUE(Plays(RigClip::Run));
}

TEST_F(CastRigTest, CheersOnlyUpToTheThirdPlace)
{
    State finished = Running(0);
    finished.Finished = true;
    Rig.Rank = 3;
    Rig.Cheer = Core::Meta::CheerKind::Pose;
    Run(60, finished);
    EXPECT_TRUE(Plays(RigClip::Pose));
    Run(30, finished); // it lasts 1.2 s
    EXPECT_TRUE(Plays(RigClip::Win));
    Rig.Rank = 4;
    Run(2, finished);
    EXPECT_TRUE(Plays(RigClip::Lose));
}

// Each foot that is down stays where it came down, however fast its runner is.
TEST_F(CastRigTest, FeetDontSlide)
{
    constexpr float raceScale = 1.25f;
    Figure.SetLocalScale(raceScale);
    for (const float speed : {6.0f, 10.5f, 15.0f, 18.5f})
    {
        Run(30, Running(speed));
        const Object& foot = *Rig.Foot(0);
        float lowest = 1;
        for (int i = 0; i < 60; ++i)
        {
            Run(1, Running(speed));
            lowest = std::min(lowest, foot.Position().Y);
        }
        float slid = 0;
        float stood = 0;
        Vec3 before = foot.Position();
        for (int i = 0; i < 240; ++i)
        {
            Figure.SetPosition(Figure.Position() + Vec3{speed * FrameSeconds, 0, 0});
            Run(1, Running(speed));
            const Vec3 now = foot.Position();
            if (std::min(now.Y, before.Y) < lowest + 0.012f)
            {
                slid += std::abs(now.X - before.X);
                stood += speed * FrameSeconds;
            }
            before = now;
        }
        EXPECT_GT(stood, 0.3f) << speed;
        EXPECT_LT(slid, 0.2f * stood) << speed;
    }
}

TEST_F(CastRigTest, EarsSwingLateAndStandStillWhileHeld)
{
    Run(30, Running(0));
    const Object& ear = *Figure.Find("ear.L");
    const Quaternion rest = ear.Rotation();
    for (int i = 0; i < 8; ++i)
    {
        Figure.SetPosition(Figure.Position() + Vec3{0, 0.15f, 0}); // 9 m/s up
        Run(1, Running(0));
    }
    const float swung = Angle(ear.Rotation(), rest);
    EXPECT_GT(swung, 3);
    EXPECT_LT(swung, 45);
    Run(240, Running(0));
    EXPECT_LT(Angle(ear.Rotation(), rest), 6); // but for its breath
}

TEST_F(CastRigTest, WearsThingsInPlaceOfItsOwn)
{
    Rig.SetCosmetics({}, {});
    EXPECT_TRUE(IsShown("Cos_Crest"));
    EXPECT_TRUE(IsShown("Cos_Scarf"));

    // A cup's colour paints the item itself.
    const Color green = Color::FromHex(0x3DBE6E);
    Rig.SetCosmetics({"Cap_Red~cam", "", "Tie_Blue", ""}, {Color::White(), Color::White()});
    EXPECT_FALSE(IsShown("Cos_Crest"));
    EXPECT_FALSE(IsShown("Cos_Scarf"));
    EXPECT_EQ(RendererOf("Cos_Cap_Red").Properties.GetColor("_CosTint"), green);
    EXPECT_EQ(RendererOf("Cos_Tie_Blue").Properties.GetColor("_CosTint").A, 0);
    EXPECT_EQ(Figure.Find("Cos_Cap_Red")->Parent(), Rig.Socket(CastSocket::Hat));

    Rig.SetCosmetics({"Cap_Red~nohue", "", "", "Wings_Angel"}, {});
    EXPECT_FALSE(Figure.Find("Cos_Cap_Red"));
    const float top = Rig.MarkTop();
    Rig.SetCosmetics({}, {});
    EXPECT_GT(Rig.MarkTop(), 1);
    EXPECT_LT(top, Rig.MarkTop() + 0.01f); // wings don't lift the mark
}

TEST_F(CastRigTest, TakesATallHatOffBelowAGlider)
{
    Rig.SetCosmetics({"Hat_Castle"}, {});
    Run(1, Running());
    EXPECT_FALSE(IsShown("Cos_Crest"));
    EXPECT_LT(Figure.Find("ear.L")->LocalScale().Y, 0.1f);
    Rig.FlyerArms = FlyerPose::Bar;
    Run(1, Running());
    EXPECT_FALSE(IsShown("Cos_Hat_Castle"));
    EXPECT_TRUE(IsShown("Cos_Crest"));
    EXPECT_FLOAT_EQ(Figure.Find("ear.L")->LocalScale().Y, 1);
    Rig.FlyerArms.reset();
    Run(1, Running());
    EXPECT_TRUE(IsShown("Cos_Hat_Castle"));
}

TEST_F(CastRigTest, TakesAnotherFormAndComesBack)
{
    Renderer& body = RendererOf("Lightning");
    const MaterialPtr own = body.GetMaterial();
    const MaterialPtr ghost = Material::Find("Ghost");
    Rig.SetForm(ItemKind::Ghost, ghost);
    EXPECT_EQ(body.GetMaterial(), ghost);
    EXPECT_FALSE(body.CastsShadows);
    float largest = 0;
    for (int i = 0; i < 30; ++i)
    {
        Run(1, Running(0));
        largest = std::max(largest, Figure.LocalScale().X);
    }
    EXPECT_NEAR(largest, 1.2f, 0.01f);
    Rig.SetForm(ItemKind::None, nullptr);
    EXPECT_EQ(body.GetMaterial(), own);
    EXPECT_TRUE(body.CastsShadows);
    Run(120, Running(0));
    EXPECT_FLOAT_EQ(Figure.LocalScale().X, 1);

    Rig.Flash();
    EXPECT_FLOAT_EQ(Rig.FlashEmission().R, 0.85f);
    Run(10, Running(0));
    EXPECT_FLOAT_EQ(Rig.FlashEmission().R, 0);
}

TEST_F(CastRigTest, ShowsPosesAtOnce)
{
    Rig.PreviewPose(RigClip::Idle, 0, CastRig::Face::Run);
    const auto above = [this](const char* higher, const char* lower)
    { return Figure.Find(higher)->Position().Y - Figure.Find(lower)->Position().Y; };
    const CastRig::Arm* const arm = Rig.NearArm();
    ASSERT_TRUE(arm);
    const auto reach = [arm] { return arm->Hand->Position().Y - arm->Upper->Position().Y; };
    EXPECT_LT(reach(), 0);
    Rig.PreviewHang();
    EXPECT_GT(reach(), 0.05f);

    const float standing = above("thigh.L", "shin.L");
    Rig.PreviewVaultTuck(0);
    EXPECT_FLOAT_EQ(above("thigh.L", "shin.L"), standing);
    Rig.PreviewVaultTuck(1);
    EXPECT_LT(above("thigh.L", "shin.L"), 0.5f * standing);
    EXPECT_LT(above("thigh.R", "shin.R"), 0.5f * standing);
}

TEST_F(CastRigTest, HasEverythingThatIsSold)
{
    const int errors = Log::ErrorCount();
    for (const auto& row : Services::CosmeticCatalog::OfTheGame().Items())
    {
        if (row.Id == Core::Meta::Flyers::Default)
            continue;
        const TemplatePtr made = row.Slot == Core::Meta::CosmeticSlot::Vehicle ? Costumes::Vehicle(row.Id)
                                 : row.Slot == Core::Meta::CosmeticSlot::Flyer ? Costumes::Flyer(row.Id)
                                                                               : Costumes::Wearable(row.Id);
        ASSERT_TRUE(made) << row.Id;
        EXPECT_FALSE(made->Sample().GetAllBelow<Renderer>(Object::Which::All).empty()) << row.Id;
        ASSERT_EQ(Log::ErrorCount(), errors) << row.Id;
    }
    EXPECT_FALSE(Costumes::Wearable("Board_Red"));
    EXPECT_FALSE(Costumes::Flyer("Balloons"));
}
}
