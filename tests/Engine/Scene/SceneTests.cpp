#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Log.h"
#include "Base/MainThread.h"
#include "Engine/Application.h"
#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Loading.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"

using namespace Tornik;

namespace
{
std::string s_calls; // what components were called for, in order

class Teller : public Component
{
public:
    explicit Teller(std::string name, int order = 0) : _name(std::move(name)), _order(order) {}
    void Created() override { Tell("created"); }
    void Enabled() override { Tell("enabled"); }
    void Started() override { Tell("started"); }
    void FixedStep() override { Tell("fixed"); }
    void Frame() override { Tell("frame"); }
    void LateFrame() override { Tell("late"); }
    void Disabled() override { Tell("disabled"); }
    void Destroyed() override { Tell("destroyed"); }
    [[nodiscard]] int Order() const override { return _order; }

private:
    void Tell(const char* what) { s_calls += _name + " " + what + ", "; }

    std::string _name;
    int _order;
};

// Scenes on the real main loop; nothing is drawn.
class SceneTest : public testing::Test
{
protected:
    SceneTest() { s_calls.clear(); }
    std::string Frame()
    {
        s_calls.clear();
        _application.RunFrame();
        return s_calls;
    }
    Scene& Here() { return Scenes::Current(); }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};
};
}

TEST_F(SceneTest, CallsComponentsThroughTheirLife)
{
    Object& object = Here().Add("Thing");
    object.Add<Teller>("b");
    object.Add<Teller>("a", -1);
    EXPECT_EQ(s_calls, "b created, b enabled, a created, a enabled, ");
    MainThread::Post([] { s_calls += "answer, "; });
    EXPECT_EQ(Frame(), "b started, a started, answer, a fixed, b fixed, a frame, b frame, a late, b late, ");
    object.Get<Teller>()->SetEnabled(false);
    EXPECT_EQ(Frame(), "a fixed, a frame, a late, ");
    s_calls.clear();
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(s_calls, "a disabled, a enabled, ");
    s_calls.clear();
    object.Destroy();
    EXPECT_EQ(s_calls, "a disabled, ");
    EXPECT_EQ(Frame(), "b destroyed, a destroyed, ");
}

TEST_F(SceneTest, WhatIsDestroyedIsNoLongerFoundButStaysUntilTheEndOfTheFrame)
{
    Object& parent = Here().Add("Parent");
    for (const char* name : {"A", "B", "C"})
        parent.AddChild(name);
    const Ref<Object> kept = parent.FindChild("B");
    for (int i = parent.ChildCount() - 1; i >= 0; --i)
        parent.Child(i).Destroy();
    EXPECT_FALSE(kept);
    EXPECT_EQ(Here().Find("B"), nullptr);
    parent.AddChild("B");
    EXPECT_EQ(parent.ChildCount(), 4);
    EXPECT_EQ(parent.FindChild("B"), &parent.Child(3));
    Frame();
    EXPECT_EQ(parent.ChildCount(), 1);
}

TEST_F(SceneTest, AnErrorInOneComponentStopsNeitherTheOthersNorTheFrame)
{
    class Failing final : public Component
    {
    public:
        void Frame() override { throw InvalidOperationError("broken on purpose"); }
    };
    Here().Add("Bad").Add<Failing>();
    Here().Add("Good").Add<Teller>("good");
    const int before = Log::ErrorCount();
    EXPECT_THAT(Frame(), testing::HasSubstr("good frame"));
    EXPECT_EQ(Log::ErrorCount(), before + 1);
}

TEST_F(SceneTest, LoadsTheNextSceneAndKeepsWhatIsToSurvive)
{
    Scenes::Define("Menu", [](Scene& scene) { scene.Add("Menu").Add<Teller>("menu"); });
    Scenes::Define("Broken", [](Scene&) { throw InvalidOperationError("no course"); });
    Object& old = Here().Add("Old");
    old.Add<Teller>("old");
    Object& service = Here().Add("Service");
    service.Add<Teller>("service");
    service.KeepAcrossScenes();
    Frame();

    const auto dropped = Scenes::Load("Broken");
    const auto load = Scenes::Load("Menu");
    EXPECT_FALSE(load->IsDone());
    EXPECT_THAT(Frame(), testing::EndsWith("old disabled, old destroyed, menu created, menu enabled, menu started, "));
    EXPECT_TRUE(load->IsDone());
    EXPECT_FALSE(dropped->IsDone());
    EXPECT_EQ(Here().Name, "Menu");
    EXPECT_THAT(Frame(), testing::HasSubstr("service frame, menu frame"));

    const auto broken = Scenes::Load("Broken");
    Frame();
    EXPECT_TRUE(broken->Done().HasFailed());
    EXPECT_THAT(Frame(), testing::HasSubstr("service frame"));
}

TEST_F(SceneTest, FramesGoOnWhileASceneIsBuilt)
{
    Scenes::SetFrameShare(0);
    Scenes::Define("Race",
                   [](Scene& scene)
                   {
                       auto land = Loading::Start([] { return 7; });
                       scene.Add("Runner").Add<Teller>("runner");
                       Object& trial = scene.Add("Trial");
                       trial.Destroy();
                       Loading::Pause();
                       EXPECT_EQ(trial.Name, "Trial"); // whoever builds may still look at what he threw away
                       Object& field = scene.Add("Land");
                       for (int i = land.Take(); i > 0; --i)
                           field.AddChild("Tree");
                   });
    Object& service = Here().Add("Service");
    service.Add<Teller>("service");
    service.KeepAcrossScenes();
    Frame();

    const auto load = Scenes::Load("Race");
    Frame(); // takes the last scene down
    EXPECT_THAT(Frame(), testing::EndsWith("runner created, runner enabled, "));
    EXPECT_FALSE(load->IsDone());
    float progress = 0;
    for (int frame = 0; frame < 1000 && !load->IsDone(); ++frame)
    {
        progress = load->Progress();
        EXPECT_THAT(Frame(), testing::MatchesRegex("service fixed, service frame, service late, (runner started, )?"));
    }
    ASSERT_TRUE(load->IsDone());
    EXPECT_GT(progress, 0) << "what waits for it can show how far it is";
    EXPECT_EQ(Here().Find("Land")->ChildCount(), 7);
    EXPECT_EQ(Frame(), "service fixed, runner fixed, service frame, runner frame, service late, runner late, ");
    EXPECT_FALSE(Here().Find("Trial"));
}

// Whoever leaves while a scene is built, or whose scene fails half-way.
TEST_F(SceneTest, ABuildThatEndsEarlyLeavesNothingBehind)
{
    Scenes::SetFrameShare(0);
    Scenes::Define("Broken",
                   [](Scene& scene)
                   {
                       scene.Add("Half").Add<Teller>("half");
                       Loading::Pause();
                       Loading::Start([]() -> int { throw InvalidOperationError("no course"); }).Take();
                   });
    const auto load = Scenes::Load("Broken");
    std::string calls;
    for (int frame = 0; frame < 1000 && !load->IsDone(); ++frame)
        calls = Frame();
    EXPECT_TRUE(load->Done().HasFailed());
    EXPECT_EQ(calls, "half disabled, half destroyed, ");
    EXPECT_EQ(Here().RootCount(), 0);

    Scenes::Load("Broken");
    Frame(); // and the application ends
}

// Sound, screen and services go before the application does.
TEST_F(SceneTest, ASceneIsFinishedBeforeTheProgramEnds)
{
    Scenes::SetFrameShare(0);
    Scenes::Define("Slow",
                   [](Scene& scene)
                   {
                       Loading::Pause();
                       scene.Add("Last");
                   });
    const auto load = Scenes::Load("Slow");
    Frame();
    ASSERT_FALSE(load->IsDone());
    bool wasThere = false;
    const Subscription quitting =
        Application::Current().Quitting.Subscribe([&] { wasThere = load->IsDone() && Here().Find("Last"); });
    Application::Current().Run(0);
    EXPECT_TRUE(wasThere);
}

TEST_F(SceneTest, WaitsGoOnTheirClocksAndEndWithTheirOwner)
{
    std::string order;
    const auto wait = [&](char name, Task<> until) -> Task<>
    {
        co_await until;
        order += name;
    };
    WaitOwner owner;
    Clock::SetTimeScale(0);
    Frame();
    wait('g', GameSeconds(0.1)).Forget();
    wait('r', RealSeconds(0.1)).Forget();
    wait('n', NextFrame()).Forget();
    wait('x', NextFrame(owner)).Forget();
    wait('e', EndOfFrame()).Forget();
    owner.Cancel();
    Frame();
    EXPECT_EQ(order, "ne");
    for (int i = 0; i < 10; ++i)
        Frame();
    EXPECT_EQ(order, "ner");
    Clock::SetTimeScale(1);
    for (int i = 0; i < 10; ++i)
        Frame();
    EXPECT_EQ(order, "nerg");
}

TEST(Transform, KeepsPlaceAndTurnUnderAnyParent)
{
    Scene scene("Test");
    Object& parent = scene.Add("Parent");
    parent.SetLocal({4, 1, -2}, Quaternion::Euler(10, 80, -30), {-2, 2, 2});
    Object& child = parent.AddChild("Child");
    const Quaternion turn = Quaternion::Euler(0, 45, 5);
    child.SetPosition({1, 2, 3});
    child.SetRotation(turn);
    EXPECT_LT(Length(child.Position() - Vec3{1, 2, 3}), 1e-4f);
    EXPECT_LT(Angle(child.Rotation(), turn), 0.1f);
    EXPECT_LT(Length(child.ToLocal(child.ToWorld({5, 6, 7})) - Vec3{5, 6, 7}), 1e-3f);
    EXPECT_LT(Length(parent.WorldScale() - Vec3{-2, 2, 2}), 1e-4f);

    const std::uint32_t stamp = child.Stamp();
    EXPECT_EQ(child.Stamp(), stamp);
    parent.SetLocalPosition({0, 0, 0});
    EXPECT_NE(child.Stamp(), stamp);
}

TEST(Animator, FadesFromPoseToPoseAndLaysOneOverTheOther)
{
    Scene scene("Test");
    Object& rig = scene.Add("Rig");
    Object& arm = rig.AddChild("arm");
    Object& leg = rig.AddChild("leg");
    const auto clip = [](const char* name, const char* bone, float degrees)
    {
        const Quaternion turn = Quaternion::Euler(0, 0, degrees);
        return Animator::State{name, std::make_shared<AnimationClip>(
                                         AnimationClip{name, 2, true, {{bone, {{.Time = 0, .Rotation = turn}}}}})};
    };
    auto& animator =
        rig.Add<Animator>(std::vector{clip("Idle", "arm", 0), clip("Wave", "arm", 80), clip("Kick", "leg", 40)}, 2);
    const auto angleOf = [](const Object& bone) { return bone.LocalRotation().EulerAngles().Z; };

    animator.CrossFade("Wave", 0.4f, 0, 0.5f);
    animator.Update(0.1f);
    EXPECT_NEAR(angleOf(arm), 20, 0.1f);
    EXPECT_TRUE(animator.GetStatus().IsFading);
    EXPECT_EQ(animator.GetStatus().Next, AnimationState("Wave"));
    EXPECT_NEAR(animator.GetStatus().NextTime, 0.3f, 0.001f);
    animator.CrossFade("Idle", 0.4f); // from where the arm is now
    animator.Update(0);
    EXPECT_NEAR(angleOf(arm), 20, 0.1f);
    animator.CrossFade("Kick", 0.4f);
    animator.Update(0.2f);
    animator.CrossFade("Idle", 0.4f); // neither it nor the clip before knows of the leg
    animator.Update(0);
    EXPECT_NEAR(angleOf(leg), 20, 0.1f);
    animator.Play("Wave");
    animator.Play("Nothing");
    animator.Update(0);
    EXPECT_NEAR(angleOf(arm), 80, 0.1f);

    animator.Play("Kick", 1);
    animator.SetLayerWeight(1, 0.5f);
    animator.Update(0);
    EXPECT_NEAR(angleOf(leg), 20, 0.1f);
    EXPECT_NEAR(angleOf(arm), 80, 0.1f);
}

TEST(Animator, SquashesBonesThatSomeClipScales)
{
    Scene scene("Test");
    Object& rig = scene.Add("Rig");
    Object& body = rig.AddChild("body");
    Object& hat = rig.AddChild("hat");
    hat.SetLocalScale(3); // by somebody else
    AnimationClip squash{
        "Squash", 1, false, {{"body", {{.Time = 0}, {.Time = 1, .Scale = {1, 0.5f, 1}}}, false, true}}};
    squash.Tracks.push_back({"hat", {{.Time = 0}}});
    auto& animator = rig.Add<Animator>(std::vector<Animator::State>{
        {"Squash", std::make_shared<AnimationClip>(std::move(squash))}, {"Rest", std::make_shared<AnimationClip>()}});
    animator.Update(0.5f);
    EXPECT_EQ(body.LocalScale(), (Vec3{1, 0.75f, 1}));
    EXPECT_EQ(hat.LocalScale(), (Vec3{3, 3, 3}));
    animator.Play("Rest");
    animator.Update(0);
    EXPECT_EQ(body.LocalScale(), Vec3::One());
}

TEST(Template, BringsAFileIntoTheSceneAgainAndAgain)
{
    const TemplatePtr runner = Template::Find("show/Wave");
    ASSERT_TRUE(runner);
    EXPECT_TRUE(runner->Sample().GetBelow<Animator>(Object::Which::All));
    Scene scene("Test");
    Object& parent = scene.Add("Course");
    const Object& one = runner->Place(parent);
    Object& other = runner->Place(parent);
    EXPECT_EQ(other.Name, "Wave");
    const auto* skin = other.Get<SkinnedRenderer>();
    ASSERT_TRUE(skin);
    EXPECT_EQ(skin->Mesh, one.Get<SkinnedRenderer>()->Mesh);
    EXPECT_EQ(skin->Bones.size(), 7u);
    EXPECT_EQ(other.Find("hand"), nullptr);
    const float height = skin->WorldBounds().Max.Y;
    EXPECT_GT(height, 1.2f);
    other.Find("head")->Turn(Quaternion::Euler(0, 0, 180));
    EXPECT_LT(skin->WorldBounds().Max.Y, height);

    const int before = Log::ErrorCount();
    EXPECT_EQ(Template::Find("show/Nobody"), nullptr);
    EXPECT_EQ(Log::ErrorCount(), before + 1);
}
