#include <chrono>
#include <cstdlib>
#include <gtest/gtest.h>
#include <thread>

#include "Base/Dates.h"
#include "Base/MainThread.h"
#include "TestSupport.h"

namespace
{
// Saves are replaced all the time, and a busy disk would make every test wait for it.
void KeepFilesInMemory()
{
    constexpr const char* memory = "/dev/shm";
    std::error_code error;
    const auto room = std::filesystem::space(memory, error);
    if (!error && room.available > 50'000'000)
        setenv("TMPDIR", memory, 0);
}

// Most tests take today for one day from their start to their end. What a night changes is tested with a clock that is
// set to it; no test meets one by chance.
class NoNightByChance : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo& /*test*/) override
    {
        using Tornik::Dates::DayMs;
        constexpr std::int64_t enoughMs = Tornik::Dates::MinuteMs; // on a busy machine, too
        const std::int64_t leftMs = DayMs - Tornik::Dates::NowMs() % DayMs;
        if (leftMs < enoughMs)
            std::this_thread::sleep_for(std::chrono::milliseconds(leftMs));
    }
};
}

int main(int argc, char** argv)
{
    // Nothing is shown or heard, however the tests are started.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    KeepFilesInMemory();
    // The device speaks Turkish and has no player of its own: nothing of whoever runs the tests is read or changed.
    const Tornik::Tests::TemporaryFolder home;
    setenv("TMPDIR", home.Path.c_str(), 1); // what is still written when a test is over goes, too
    setenv("LC_ALL", "tr_TR.UTF-8", 1);
    setenv("XDG_DATA_HOME", home.Path.c_str(), 1);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new NoNightByChance);
    Tornik::MainThread::Claim();
    return RUN_ALL_TESTS();
}

std::string Tornik::Tests::SourceFile(const std::string& path)
{
    return TORNIK_SOURCE_DIR "/" + path;
}
