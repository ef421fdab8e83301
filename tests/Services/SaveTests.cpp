#include <csignal>
#include <unistd.h>

#include <atomic>
#include <sys/mman.h>
#include <sys/wait.h>

#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Stopwatch.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Core/Race/DeterministicRandom.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Services/SaveService.h"
#include "TestSupport.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
// What two processes see alike.
struct Progress
{
    std::atomic<std::int64_t> Saved{0};
    std::atomic<bool> IsSaving{false};
    std::atomic<bool> HasLost{false};
    std::atomic<std::int64_t> SaveMicros{0}; // that the last save took
};

// A player who starts the game, finds the save and goes on saving.
[[noreturn]] void Play(Progress& progress)
{
    const std::int64_t expected = progress.Saved;
    const std::int64_t found = SaveService::State().Coins;
    if (found != expected && found != expected + 1)
        progress.HasLost = true;
    for (std::int64_t coins = found + 1;; ++coins)
    {
        SaveService::State().Coins = coins;
        progress.Saved = coins - 1;
        progress.IsSaving = true;
        const Stopwatch watch;
        SaveService::Save();
        progress.Saved = coins;
        progress.SaveMicros = static_cast<std::int64_t>(watch.Ms() * 1000);
    }
}

TEST(Save, SurvivesTheEndOfTheProgramAtAnyMoment)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    SaveService::WipeLocal(); // whatever an earlier test of this program left in memory
    void* const shared = mmap(nullptr, sizeof(Progress), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    Progress& progress = *new (shared) Progress;
    Core::DeterministicRandom dice(4);
    for (int kill = 0; kill < 1000; ++kill)
    {
        progress.IsSaving = false;
        const pid_t player = fork();
        if (player == 0)
            Play(progress);
        while (!progress.IsSaving)
            usleep(20);
        while (kill == 0 && progress.SaveMicros == 0)
            usleep(20);
        usleep(static_cast<useconds_t>(dice.NextInt(static_cast<std::int32_t>(3 * progress.SaveMicros) + 1000)));
        ::kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
        ASSERT_FALSE(progress.HasLost) << "after " << kill << " kills, with " << progress.Saved << " coins saved";
    }
    EXPECT_GT(progress.Saved, 20) << "hardly a save was ever finished"; // on a busy machine one in ten
    munmap(shared, sizeof(Progress));
}

// A device and its files, without a frame ever running.
class SaveTest : public testing::Test
{
protected:
    SaveTest()
    {
        Device::KeepFilesIn(Folder.Path);
        SaveService::WipeLocal();
    }
    // The game ends and begins again: what its files say is all that is left.
    void Restart()
    {
        const Tests::TemporaryFolder empty;
        Device::KeepFilesIn(empty.Path);
        SaveService::WipeLocal();
        Device::KeepFilesIn(Folder.Path);
    }
    static std::string Sealed(const std::string& data)
    {
        return ToJson(SaveEnvelope{data, SaveCodec::Sign(data, SaveCodec::KeyFor(Device::UniqueId()))});
    }
    std::string OnDisk(const std::string& ending = "") const
    {
        return Files::TryReadText(SaveService::FilePath() + ending).value_or("");
    }
    static MetaState Rich()
    {
        MetaState state;
        state.Coins = 900;
        return state;
    }

    const Tests::TemporaryFolder Folder;
};

TEST_F(SaveTest, SetsAsideWhatItCantUse)
{
    Files::Replace(SaveService::FilePath() + ".bad/in the way", "a folder can't be replaced by a file");
    int before = 1;
    for (const std::string& file :
         {std::string("no save at all"), Sealed("no state"), ToJson(SaveEnvelope::Seal(Rich(), "another device"))})
    {
        Restart();
        Files::Replace(SaveService::FilePath(), file);
        EXPECT_EQ(SaveService::State().Coins, MetaState().Coins) << file;
        EXPECT_TRUE(SaveService::StartedFresh());
        EXPECT_EQ(OnDisk(".bad-" + std::to_string(++before)), file) << "beside those before it";
        EXPECT_NE(OnDisk(), file) << "the first state is written at once";
    }
}

TEST_F(SaveTest, ADamagedSaveCostsNoMoreThanTheLastSitting)
{
    for (const std::int64_t coins : {900, 901, 902})
    {
        SaveService::State().Coins = coins;
        SaveService::State().SeasonIndex = 3;
        EXPECT_TRUE(SaveService::Save());
        EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Kept);
        EXPECT_FALSE(SaveService::State().TierAsked);
        Restart();
    }
    Files::Replace(SaveService::FilePath(), OnDisk().substr(0, 500));
    EXPECT_EQ(SaveService::State().Coins, 901);
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Damaged) << "the player isn't told";
    EXPECT_TRUE(SaveService::StartedFresh()) << "it would go over a newer one in the cloud";
    EXPECT_TRUE(SaveService::State().TierAsked) << "a pass tier that was paid for in it would be gone";
    EXPECT_TRUE(SaveService::Save());
    Restart();
    EXPECT_EQ(SaveService::State().Coins, 901);
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Kept);
    SaveService::Save(); // the copy is of this sitting
    for (int start = 0; start < 2; ++start)
    {
        std::filesystem::remove(SaveService::FilePath());
        Restart();
        EXPECT_EQ(SaveService::State().Coins, 901) << "one that vanished took its copy along";
        EXPECT_TRUE(SaveService::Save());
    }
    SaveService::WipeLocal();
    EXPECT_EQ(SaveService::State().Coins, 0) << "deleted by the player";
}

// A disk that isn't there yet, a network that sleeps: the save is back at the next start.
TEST_F(SaveTest, NeverWritesOverWhatItCouldNotRead)
{
    const std::string elsewhere = Folder.File("elsewhere");
    std::filesystem::create_symlink(elsewhere, SaveService::FilePath());
    SaveService::State().Coins = 7;
    EXPECT_FALSE(SaveService::Save());
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Unread);
    Files::Replace(elsewhere, Sealed(ToJson(Rich())));
    SaveService::Flush();
    Restart();
    EXPECT_EQ(SaveService::State().Coins, 900);
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Kept);
}

TEST_F(SaveTest, ASaveThatAppearsInMidGameIsSetAside)
{
    SaveService::Load();
    Restart();
    std::filesystem::remove(SaveService::FilePath());
    Files::CreateFolder(SaveService::FilePath() + ".tmp"); // the first state can't be written
    SaveService::State().Coins = 7;
    std::filesystem::remove(SaveService::FilePath() + ".tmp");
    Files::Replace(SaveService::FilePath(), "precious");
    EXPECT_TRUE(SaveService::Save());
    EXPECT_EQ(OnDisk(".bad"), "precious");
}

TEST_F(SaveTest, LosesNothingWhileTheDeviceHasNoId)
{
    SaveService::State().Coins = 900;
    EXPECT_TRUE(SaveService::Save());
    const std::string id = Files::Join(Device::SettingsFolder(), "device-id");
    const std::string away = id + "-away";
    Files::Move(id, away);
    Files::CreateFolder(id); // can't be read
    for (int run = 0; run < 2; ++run)
    {
        Restart();
        EXPECT_EQ(Device::UniqueId().empty(), run == 0);
        EXPECT_EQ(SaveService::State().Coins, 900 + run);
        ++SaveService::State().Coins;
        EXPECT_TRUE(SaveService::Save());
        if (run > 0)
            break;
        std::filesystem::remove(id);
        Files::Move(away, id);
    }
}

TEST_F(SaveTest, AnEmptiedIdLocksNobodyOutAndLetsNoEditedSaveIn)
{
    if (Device::MachineId().empty())
        GTEST_SKIP() << "this machine has no number";
    SaveService::State().Coins = 900;
    EXPECT_TRUE(SaveService::Save());
    Files::Replace(Files::Join(Device::SettingsFolder(), "device-id"), "");
    for (int start = 0; start < 2; ++start)
    {
        Restart();
        EXPECT_EQ(SaveService::State().Coins, 900);
        EXPECT_TRUE(SaveService::Save());
    }
    SaveEnvelope edited;
    FromJson(OnDisk(), edited);
    edited.Data.replace(edited.Data.find(":900,"), 5, ":999,");
    Files::Replace(SaveService::FilePath(), ToJson(edited));
    Restart();
    EXPECT_EQ(SaveService::State().Coins, 900) << "the copy's";
}

TEST_F(SaveTest, EitherIdOfTheDeviceOpensIt)
{
    const std::string settings = Device::SettingsFolder();
    Files::Replace(SaveService::FilePath(), Sealed(ToJson(Rich()))); // as games did that knew one id only
    EXPECT_EQ(SaveService::State().Coins, 900);
    EXPECT_TRUE(SaveService::Save());
    const std::string file = OnDisk();
    SaveEnvelope sealed;
    FromJson(file, sealed);
    EXPECT_TRUE(sealed.IsFrom(Device::UniqueId())) << "a system that is installed anew has another number";
    if (Device::MachineId().empty())
        GTEST_SKIP() << "this machine has no number";
    std::filesystem::remove_all(settings);
    Files::Replace(SaveService::FilePath(), file.substr(0, 500));
    Files::Replace(SaveService::FilePath() + ".last", file);
    for (int start = 0; start < 2; ++start)
    {
        Restart();
        EXPECT_EQ(SaveService::State().Coins, 900) << (start == 0 ? "the copy" : "the save");
        std::filesystem::remove_all(settings);
    }
}

TEST_F(SaveTest, UpgradesInMemoryAndWritesWithTheNextSave)
{
    MetaState old = Rich();
    old.Version = 16;
    old.CampStep = 6;
    old.UnseenRid = "race";
    const std::string file = Sealed(ToJson(old));
    Files::Replace(SaveService::FilePath(), file);
    EXPECT_EQ(SaveService::State().Version, MetaState::CurrentVersion);
    EXPECT_EQ(SaveService::State().CampStep, 7);
    EXPECT_EQ(OnDisk(), file);
    EXPECT_TRUE(SaveService::Save());
    Restart();
    EXPECT_EQ(SaveService::State().CampStep, 7) << "upgraded twice";
    EXPECT_EQ(SaveService::State().UnseenRids, std::vector<std::string>{"race"});
}

TEST_F(SaveTest, KeepsWhatANewerGameWrote)
{
    MetaState newer = Rich();
    newer.Version = MetaState::CurrentVersion + 1;
    std::string data = ToJson(newer);
    data.insert(1, "\"Moons\":3,");
    const std::string file = Sealed(data);
    Files::Replace(SaveService::FilePath(), file);
    for (int run = 0; run < 2; ++run)
    {
        EXPECT_EQ(SaveService::State().Coins, 900 + run);
        ++SaveService::State().Coins;
        EXPECT_TRUE(SaveService::Save());
        EXPECT_EQ(OnDisk(".newer"), file) << "in run " << run;
        Restart();
    }
}

TEST_F(SaveTest, FindsTheProgressOfGamesBeforeTheFirstSaveFile)
{
    Preferences& old = Preferences::Default();
    old.Set("tornik.racesPlayed", 5);
    old.Set("tornik.stars.2.3", 2);
    old.Set("tornik.quickLevel.1", 4);
    const MetaState& state = SaveService::State();
    old.DeleteAll();
    EXPECT_EQ(state.RacesPlayed, 5);
    EXPECT_TRUE(state.FtueDone && state.Veteran);
    EXPECT_EQ(state.StarsAt(2, 3), 2);
    EXPECT_EQ(state.QuickLevelAt(1), 4);
    Restart();
    EXPECT_EQ(SaveService::State().RacesPlayed, 5) << "it was not written at once";
}

TEST_F(SaveTest, ASaveThatWasCarriedHereIssuesNoClaimTwice)
{
    SaveService::State().WalletStream = "stream";
    SaveService::State().WalletSeq = 9;
    EXPECT_TRUE(SaveService::Save());
    Restart();
    EXPECT_EQ(SaveService::State().WalletSeq, 9);
    const std::string older = OnDisk();
    SaveService::State().WalletSeq = 12;
    EXPECT_TRUE(SaveService::Save());
    Restart();
    Files::Replace(SaveService::FilePath(), older); // the player puts a copy back
    EXPECT_EQ(SaveService::State().WalletSeq, 12);
    EXPECT_EQ(SaveService::State().WalletStream, "stream");
    EXPECT_TRUE(SaveService::Save());
    Restart();
    Files::Replace(SaveService::FilePath(), "damaged"); // and the one before it takes its place
    EXPECT_EQ(SaveService::State().WalletSeq, 12);
    Files::Delete(Files::Join(Device::TemporaryCacheFolder(), "wallet-stream.txt")); // caches aren't carried along
    Restart();
    EXPECT_EQ(SaveService::State().WalletStream, "");
    EXPECT_EQ(SaveService::State().WalletSeq, 0);
}

TEST_F(SaveTest, TriesAgainWhatItCouldNotWrite)
{
    int saved = 0;
    const auto listening = SaveService::Saved().Subscribe([&] { ++saved; });
    SaveService::State().Coins = 7;
    SaveService::MarkDirty();
    const std::string obstacle = SaveService::FilePath() + ".tmp";
    Files::CreateFolder(obstacle);
    SaveService::Flush();
    EXPECT_EQ(saved, 0);
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Unwritten);
    EXPECT_FALSE(SaveService::Replace(Rich())) << "a save from the cloud counts once it is on the disk";
    EXPECT_EQ(SaveService::State().Coins, 7);
    std::filesystem::remove(obstacle);
    SaveService::Flush();
    SaveService::Flush();
    EXPECT_EQ(saved, 1);
    EXPECT_EQ(SaveService::HealthNow(), SaveService::Health::Kept);
    EXPECT_TRUE(SaveService::Replace(Rich()));
    Restart();
    EXPECT_EQ(SaveService::State().Coins, 900);
}
}
}
