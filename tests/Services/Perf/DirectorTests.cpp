#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Json.h"
#include "Engine/Render/Rendering.h"
#include "Engine/Scene/Scene.h"
#include "HeapUse.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/ITelemetryTransport.h"
#include "Services/Diag/FieldReports.h"
#include "Services/Diag/Outbox.h"
#include "Services/EdgeOutlineFeature.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/SceneFlow.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Perf
{
namespace
{
using enum QualityTier;

class DirectorTest : public Tests::ServicesTest
{
protected:
    DirectorTest()
    {
        ServiceLocator::Register(Flow);
        for (const char* const scene : {"Race", "Results"})
            Scenes::Define(scene, [](Scene&) {});
        AppLifecycle::Install();
        Director.WatchPower([this] { return Power; });
    }
    ~DirectorTest() override { ServiceLocator::Clear(); }

    void Load(GameScene scene)
    {
        Flow->LoadAsync(scene).Forget();
        Frames(3);
    }
    static Core::Meta::MetaState& Saved() { return SaveService::State(); }

    PowerReading Power;
    const std::shared_ptr<SceneFlow> Flow = std::make_shared<SceneFlow>();
    PerformanceDirector& Director = PerformanceDirector::Install();
};
}

TEST_F(DirectorTest, ChoosesForTheDeviceUnlessThePlayerDoes)
{
    EXPECT_EQ(Director.Tier(), Balanced) << "a desktop";
    EXPECT_EQ(Saved().AutoTierModel, Device::Model());
    Saved().AutoTierModel = "another phone";
    Saved().AutoTier = 2;
    Saved().AutoRace30 = true;
    Frames(1);
    EXPECT_EQ(Director.Tier(), Balanced) << "a save that came from elsewhere";
    EXPECT_FALSE(Director.IsRaceRateReduced());

    Director.SetOverride(DeviceOverride{"", 0, true});
    EXPECT_EQ(Director.Tier(), Saver);
    EXPECT_TRUE(Director.IsRaceRateReduced());
    EXPECT_EQ(Saved().AutoTier, 1) << "what the backend says isn't what was found";
    Load(GameScene::Race);
    EXPECT_EQ(TheApplication.TargetFrameRate(), Director.ReducedRate());
    Director.SetOverride(std::nullopt);
    Frames(1);
    EXPECT_EQ(Director.Tier(), Balanced);
    EXPECT_EQ(TheApplication.TargetFrameRate(), 60);

    Power.SavesPower = true;
    Frames(11 * 60);
    EXPECT_EQ(Director.Tier(), Saver);
    EXPECT_EQ(TheApplication.TargetFrameRate(), 60) << "saving isn't stuttering";
    Director.SetChoice(GraphicsChoice::High);
    EXPECT_EQ(Director.Tier(), High);
    EXPECT_EQ(QualityApplier::Tier(), High);
    EXPECT_TRUE(EdgeOutlineFeature::Active);

    EXPECT_FLOAT_EQ(QualityApplier::Scale(), 1);
    SDL_SetWindowSize(TheApplication.Window().Handle(), 3840, 2160);
    Frames(2);
    EXPECT_FLOAT_EQ(QualityApplier::Scale(), 0.5f) << "a larger window has no more to draw than the tier allows";
}

TEST_F(DirectorTest, EasesThePictureOfAWarmDevice)
{
    const float cool = QualityApplier::Scale();
    Load(GameScene::Race);
    Power.Thermal = ThermalLevel::Critical;
    Frames(11 * 60);
    EXPECT_EQ(Director.ThermalStep(), 1);
    EXPECT_FLOAT_EQ(QualityApplier::Scale(), cool * 0.85f);
    EXPECT_EQ(TheApplication.TargetFrameRate(), 60);
    Frames(21 * 60);
    EXPECT_EQ(Director.ThermalStep(), 3);
    EXPECT_EQ(TheApplication.TargetFrameRate(), Director.ReducedRate());
    Load(GameScene::Results);
    EXPECT_EQ(TheApplication.TargetFrameRate(), 60);
    EXPECT_EQ(Saved().AutoSlowStreak, 0);
}

TEST_F(DirectorTest, HearsOfItsDeviceFromABackendThatComesAfterTheGame)
{
    struct LateTransport final : Backend::ITelemetryTransport
    {
        Task<std::int32_t> Upload(Backend::TelemetryKind, std::string) override { co_return 0; }
        Task<std::string> DeviceTable() override { co_return IsThere ? Table : std::string(); }
        const std::string Table = R"({"items":[{"p":)" + Json::Quote(Device::Model()) + R"(,"max":0,"r30":false}]})";
        bool IsThere = false;
    };
    const auto transport = std::make_shared<LateTransport>();
    ServiceLocator::Register<Backend::ITelemetryTransport>(transport);
    Frames(60);
    EXPECT_EQ(Director.Tier(), Balanced);
    transport->IsThere = true;
    Frames(11 * 60);
    EXPECT_EQ(Director.Tier(), Saver);
}

TEST_F(DirectorTest, SumsUpASessionWhenThePlayerGoes)
{
    Frames(3 * 60);
    AppLifecycle::PauseChanged()(true);
    EXPECT_FALSE(Files::Exists(Folder.File("perf-last.json"))) << "too short to tell anything";
    AppLifecycle::PauseChanged()(false);
    for (int session = 0; session < 22; ++session)
    {
        Load(GameScene::Race);
        Frames(5 * 60);
        Load(GameScene::Results);
        AppLifecycle::PauseChanged()(true);
        AppLifecycle::PauseChanged()(false);
    }
    const auto lines = Diag::Outbox::Sessions().File.Lines();
    EXPECT_EQ(lines.size(), PerfTelemetry::MostPending);
    EXPECT_THAT(lines.back(), testing::HasSubstr(R"("races":1,)"));
    EXPECT_THAT(lines.back(), testing::EndsWith(Files::ReadText(Folder.File("perf-last.json"))));
}

TEST_F(DirectorTest, TakesNoMemoryInARace)
{
    Diag::FieldReports& reports = Diag::FieldReports::Install();
    Load(GameScene::Race);
    Frames(20);
    const int before = Tests::HeapUse();
    for (int i = 0; i < 100; ++i)
    {
        reports.Frame();
        Director.Frame();
    }
    EXPECT_EQ(Tests::HeapUse(), before);
}
}
