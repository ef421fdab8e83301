#include "Base/Files.h"
#include "EmptyBackend.h"
#include "Engine/Net/NetError.h"
#include "Engine/Scene/Scene.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/NakamaCloudSaveStore.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/Save/CloudSave.h"
#include "Services/SceneFlow.h"
#include "ServicesTest.h"

namespace Tornik::Services::Save
{
namespace
{
using namespace Backend;
using Core::Meta::MetaState;

// The backend's storage of one player, as other devices see it too. Every answer takes a frame.
class Backend final : public Tests::EmptyBackend
{
public:
    [[nodiscard]] std::string UserId() const override { return Player; }
    Task<std::optional<StorageObject>> ReadStorage(std::string collection, std::string key) override
    {
        EXPECT_EQ(collection + "/" + key, "save/main");
        const auto found = Stored;
        co_await NextFrame();
        if (!IsReachable)
            throw NetError(NetError::Kind::Connection, "nobody is there");
        if (AfterRead)
            std::exchange(AfterRead, {})();
        co_return found;
    }
    Task<> WriteStorage(std::string, std::string, std::string value, std::int32_t read, std::int32_t write,
                        std::string version) override
    {
        EXPECT_EQ(read + write, 2) << "others may see the save";
        co_await NextFrame();
        if (!IsReachable)
            throw NetError(NetError::Kind::Connection, "nobody is there");
        if (version != (Stored ? Stored->Version : "*"))
            throw BackendError(400, 3, "Storage write rejected - version check failed.");
        Put(value);
        ++Writes;
        if (AfterWrite)
            std::exchange(AfterWrite, {})();
        if (std::exchange(LosesAnswer, false))
            throw NetError(NetError::Kind::CutOff, "the answer is lost");
    }
    void Put(const std::string& value)
    {
        Stored = StorageObject{value, "v" + std::to_string(++_version), "2026-03-01T12:00:00Z"};
    }
    // What another device did meanwhile.
    void Put(std::int64_t rev, std::int32_t races, std::int32_t schema = MetaState::CurrentVersion)
    {
        MetaState state;
        state.RacesPlayed = races;
        state.SeasonIndex = 3;
        state.Sfx = 0.25f;
        Put("{\"data\":" + Json::Quote(ToJson(state)) + ",\"rev\":" + std::to_string(rev) +
            ",\"schema\":" + std::to_string(schema) + ",\"dev\":\"Phone\"}");
    }

    std::string Player = "player";
    bool IsReachable = true;
    bool LosesAnswer = false; // to the next write, which is done
    std::optional<StorageObject> Stored;
    std::function<void()> AfterRead;
    std::function<void()> AfterWrite;
    int Writes = 0;

private:
    int _version = 0;
};

class CloudSaveTest : public Tests::ServicesTest
{
protected:
    CloudSaveTest() { ServiceLocator::Register<ICloudSaveStore>(Store); }
    // The game starts and has looked at the cloud.
    void Launch()
    {
        Cloud = &CloudSave::Install();
        EXPECT_TRUE(RunUntil([&] { return Cloud->LaunchSettled(); }));
    }
    void Race(std::int32_t races)
    {
        SaveService::State().RacesPlayed = races;
        SaveService::Save();
    }
    static std::int32_t Races() { return SaveService::State().RacesPlayed; }
    std::string StoredStart() const { return Server->Stored->Value.substr(Server->Stored->Value.find(",\"rev\"")); }

    std::shared_ptr<Backend> Server = std::make_shared<Backend>();
    std::shared_ptr<NakamaCloudSaveStore> Store = std::make_shared<NakamaCloudSaveStore>(Server);
    CloudSave* Cloud = nullptr;
};

TEST_F(CloudSaveTest, ANewDeviceTakesTheProgressAndKeepsItsSettings)
{
    int replaced = 0;
    const auto listening = CloudSave::StateReplaced().Subscribe([&] { ++replaced; });
    SaveService::State().Sfx = 0.75f;
    Server->Put(7, 12);
    Launch();
    EXPECT_EQ(Races(), 12);
    EXPECT_EQ(SaveService::State().Sfx, 0.75f);
    EXPECT_EQ(replaced, 1);
    EXPECT_TRUE(Cloud->ConsumeRestoredNotice());
    EXPECT_FALSE(Cloud->ConsumeRestoredNotice());
    EXPECT_EQ(Server->Writes, 0);
}

TEST_F(CloudSaveTest, AGameThatIsClosedLeavesNothingForAnotherDeviceToContradict)
{
    Launch();
    Race(3);
    SaveService::State().RacesPlayed = 4;
    SaveService::MarkDirty();
    bool playsOn = false;
    Scenes::Define("Next", [&](Scene&) { playsOn = true; });
    Server->AfterRead = []
    {
        Scenes::Load("Next");
        SaveService::State().Coins = 70;
        SaveService::MarkDirty();
    };
    Server->AfterWrite = []
    {
        SaveService::State().Gems = 8;
        SaveService::MarkDirty();
    };
    TheApplication.Quit();
    TheApplication.Run();
    EXPECT_EQ(Server->Writes, 3) << "as the game opened, as it closed, and what other answers brought then";
    for (const std::string& save : {Server->Stored->Value, Files::ReadText(SaveService::FilePath())})
        for (const char* const field : {"RacesPlayed\\\":4,", "Coins\\\":70,", "Gems\\\":8,"})
            EXPECT_THAT(save, testing::HasSubstr(field));
    EXPECT_THAT(Files::ReadText(Device::DataFile("cloud-sync.json")), testing::HasSubstr("\"Changed\":false"));
    EXPECT_FALSE(playsOn);
}

TEST_F(CloudSaveTest, ManySavesAreOnePushAfterTheRace)
{
    Perf::PerformanceDirector::Install();
    Launch();
    EXPECT_EQ(Server->Writes, 1) << "the first save of an account";
    EXPECT_EQ(StoredStart(), ",\"rev\":0,\"schema\":22,\"dev\":" + Json::Quote(Device::Model()) + "}");

    for (int race = 1; race <= 10; ++race)
    {
        Race(race);
        Frames(20);
    }
    Frames(19 * 60);
    EXPECT_EQ(Server->Writes, 1);

    // Just before the push is due a race begins.
    Scenes::Define("Race", [](Scene&) {});
    Scenes::Define("Results", [](Scene&) {});
    const auto flow = std::make_shared<SceneFlow>();
    ServiceLocator::Register(flow);
    flow->LoadAsync(GameScene::Race).Forget();
    Frames(10 * 60);
    EXPECT_EQ(Server->Writes, 1);
    flow->LoadAsync(GameScene::Results).Forget();
    Frames(10);
    EXPECT_EQ(Server->Writes, 2);
    EXPECT_THAT(StoredStart(), testing::StartsWith(",\"rev\":1,"));
    Frames(30 * 60);
    EXPECT_EQ(Server->Writes, 2);
}

TEST_F(CloudSaveTest, ThePlayerChoosesBetweenTwoSavesThatBothWentOn)
{
    for (const bool keepCloud : {true, false})
    {
        Server->Put(7, 12);
        Launch();
        SaveService::State().TierAsked = false;
        Race(13);
        Server->Put(9, 40);
        AppLifecycle::PauseChanged()(false);
        ASSERT_TRUE(RunUntil([&] { return Cloud->Pending().has_value(); }));
        EXPECT_EQ(Cloud->Pending()->Local.Races, 13);
        EXPECT_EQ(Cloud->Pending()->Cloud.Races, 40);
        EXPECT_TRUE(Cloud->Pending()->CloudFromOtherDevice);
        Cloud->Resolve(keepCloud);
        Frames(10);
        EXPECT_EQ(Races(), keepCloud ? 40 : 13);
        EXPECT_TRUE(SaveService::State().TierAsked) << "the other device may have paid for a pass tier";
        EXPECT_THAT(StoredStart(), testing::StartsWith(keepCloud ? ",\"rev\":9," : ",\"rev\":10,"));
        Cloud->WipeMeta();
        SaveService::WipeLocal();
        Cloud->Owner().Destroy();
        Frames(1);
    }
}

TEST_F(CloudSaveTest, AnUploadWithoutAnAnswerIsNoSecondSave)
{
    Launch();
    for (const bool playsOn : {false, true})
    {
        Race(13);
        Server->LosesAnswer = true;
        AppLifecycle::PauseChanged()(true);
        Frames(10);
        if (playsOn)
            Race(14);
        const int writes = Server->Writes;
        AppLifecycle::PauseChanged()(false);
        Frames(10);
        EXPECT_FALSE(Cloud->Pending()) << "asked which of one's own saves to delete";
        EXPECT_EQ(Server->Writes, writes + playsOn);
        EXPECT_EQ(Races(), 13 + playsOn);
    }
    Server->Put(20, 40);
    Race(15);
    AppLifecycle::PauseChanged()(true);
    Frames(10);
    EXPECT_TRUE(Cloud->Pending()) << "this one is from another device";
}

TEST_F(CloudSaveTest, AnotherDeviceMayComeInBetween)
{
    Server->AfterRead = [this] { Server->Put(3, 12); };
    Launch();
    EXPECT_EQ(Server->Writes, 0);
    EXPECT_EQ(Races(), 12);
}

TEST_F(CloudSaveTest, WhatTheGameSavesAsItOpensIsNoReasonToAsk)
{
    Server->Put(3, 12);
    Launch();
    Server->Put(4, 40);
    Server->AfterRead = [] { SaveService::Save(); };
    AppLifecycle::PauseChanged()(false);
    Frames(10);
    EXPECT_FALSE(Cloud->Pending());
    EXPECT_EQ(Races(), 40);
}

TEST_F(CloudSaveTest, AnotherAccountEndsWhatWasBegunForTheFirst)
{
    Server->Put(7, 12);
    Server->AfterRead = [this]
    {
        Server->Player = "sister";
        Server->Put(3, 40);
        Server->AccountChanged()();
    };
    int replaced = 0;
    const auto listening = CloudSave::StateReplaced().Subscribe([&] { ++replaced; });
    Launch();
    EXPECT_EQ(Races(), 40) << "her save";
    EXPECT_EQ(replaced, 1);
}

TEST_F(CloudSaveTest, AdoptsOnlyWhatTheDiskTakes)
{
    SaveService::State().UsageOff = true;
    const std::string obstacle = SaveService::FilePath() + ".tmp";
    SaveService::Save();
    Files::CreateFolder(obstacle);
    Server->Put(7, 12);
    Launch();
    EXPECT_EQ(Races(), 0);
    EXPECT_FALSE(Cloud->ConsumeRestoredNotice());
    std::filesystem::remove(obstacle);
    AppLifecycle::PauseChanged()(false);
    Frames(10);
    EXPECT_EQ(Races(), 12);
    EXPECT_TRUE(SaveService::State().UsageOff) << "who refused has refused";
}

TEST_F(CloudSaveTest, LeavesAloneWhatANewerGameWroteAndWhatItCantReach)
{
    Server->Put(7, 12, MetaState::CurrentVersion + 1);
    Launch();
    Race(1);
    Server->IsReachable = false;
    Server->Stored.reset();
    Frames(21 * 60);
    EXPECT_EQ(Server->Writes, 0);
    Server->IsReachable = true;
    Cloud->Connected();
    Frames(10);
    EXPECT_EQ(Server->Writes, 1);
    EXPECT_FALSE(Cloud->Syncing());
}
}
}
