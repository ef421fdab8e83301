#include <csignal>
#include <unistd.h>

#include <atomic>
#include <sys/mman.h>
#include <sys/wait.h>

#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Core/Race/DeterministicRandom.h"
#include "Engine/Device/Device.h"
#include "Services/SaveService.h"
#include "TestSupport.h"

namespace Tornik::Services
{
namespace
{
// What two processes see alike.
struct Progress
{
    std::atomic<std::int64_t> Saved{0};
    std::atomic<bool> IsSaving{false};
    std::atomic<bool> HasLost{false};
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
        SaveService::Save();
        progress.Saved = coins;
    }
}

TEST(Save, SurvivesTheEndOfTheProgramAtAnyMoment)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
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
        usleep(static_cast<useconds_t>(dice.NextInt(6000)));
        ::kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
        ASSERT_FALSE(progress.HasLost) << "after " << kill << " kills, with " << progress.Saved << " coins saved";
    }
    EXPECT_GT(progress.Saved, 100) << "hardly a save was ever finished";
    munmap(shared, sizeof(Progress));
}

TEST(Save, SetsAsideWhatItCantRead)
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    SaveService::WipeLocal();
    const std::string path = SaveService::FilePath();
    Files::Replace(path, "no save at all");
    EXPECT_EQ(SaveService::State().Coins, Core::Meta::MetaState().Coins);
    EXPECT_TRUE(SaveService::StartedFresh());
    SaveService::State().Coins = 7;
    EXPECT_TRUE(SaveService::Save());
    EXPECT_EQ(Files::ReadText(path + ".bad"), "no save at all");
    EXPECT_NE(Files::ReadText(path), "no save at all");
}
}
}
