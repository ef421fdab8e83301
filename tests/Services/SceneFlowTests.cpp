#include "Base/Errors.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Panel.h"
#include "Services/Backend/LocalFriendsService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "ServicesTest.h"

namespace Tornik::Services
{
namespace
{
using Core::Social::Presence;

struct Friends final : Backend::LocalFriendsService
{
    Friends() : LocalFriendsService(false) {}
    void SetPresence(Presence presence) override { Told.push_back(presence); }
    std::vector<Presence> Told;
};

class SceneFlowTest : public Tests::ServicesTest
{
protected:
    SceneFlowTest()
    {
        TheApplication.AddPart(Screen);
        for (const char* scene : {"MainMenu", "Race", "Results"})
            Scenes::Define(scene, [](Scene&) {});
        ServiceLocator::Register(Flow);
        ServiceLocator::Register<Backend::IFriendsService>(Others);
        Overlay = &Scenes::Current().Add("Overlay").Add<SceneOverlay>();
    }
    ~SceneFlowTest() override { TheApplication.RemovePart(Screen); }

    std::shared_ptr<SceneFlow> Flow = std::make_shared<SceneFlow>();
    std::shared_ptr<Friends> Others = std::make_shared<Friends>();
    SceneOverlay* Overlay = nullptr;

    Ui::Panel Screen;
};

TEST_F(SceneFlowTest, GoesRoundBehindTheCurtainOneSceneAtATime)
{
    for (const char* next : {"MainMenu", "Race", "Results", "MainMenu"})
    {
        const Task<> load = Flow->LoadNextAsync();
        Flow->LoadAsync(GameScene::Boot).Forget(); // comes too early
        ASSERT_TRUE(RunUntil([&] { return load.IsDone(); }));
        EXPECT_EQ(NameOf(Flow->Current()), next);
        EXPECT_EQ(Scenes::Current().Name, next);
        EXPECT_FALSE(Overlay->Covering() || Flow->IsLoading());
    }
    EXPECT_EQ(Flow->Loads(), 4);
    EXPECT_EQ(Warnings, std::vector<std::string>(4, "SceneFlow: Boot istegi yoksayildi, yukleme surüyor."));
    EXPECT_EQ(Others->Told, std::vector{Presence::Racing});
}

TEST_F(SceneFlowTest, ASceneThatCantBeBuiltLeavesNobodyBehindTheCurtain)
{
    Scenes::Define("Race", [](Scene&) { throw Error("no track"); });
    const Task<> load = Flow->LoadAsync(GameScene::Race);
    ASSERT_TRUE(RunUntil([&] { return load.IsDone(); }));
    EXPECT_THROW(load.Result(), Error);
    EXPECT_FALSE(Overlay->Covering() || Flow->IsLoading());
    EXPECT_EQ(Flow->Current(), GameScene::Boot);
}

TEST_F(SceneFlowTest, TheLoadBarOnlyGrowsAndIsSettledOnceItsLastStopWasSeen)
{
    Overlay->ShowLoading();
    Overlay->SetLoadProgress(1);
    Overlay->SetLoadProgress(0.2f);
    EXPECT_TRUE(RunUntil([&] { return Overlay->BarFull(); }));
    EXPECT_FALSE(Overlay->BarSettled());
    Frames(13);
    EXPECT_TRUE(Overlay->BarSettled());
    EXPECT_EQ(Screen.Root().All("boot__stop--lit").size(), 5u);
}
}
}
