#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>

#include "Backend/OnlineWorld.h"
#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/Net/StoryCourse.h"
#include "TestSupport.h"

extern char** environ;

namespace Tornik::Tests
{
namespace
{
// A copy of the game with files of its own. Ends with the test.
class Program
{
public:
    Program(const Services::Platform::PlatformSettings& backend, const std::string& trial)
    {
        Files::Replace(_folder.File("platform.json"), ToJson(backend));
        std::vector<std::string> words = {TORNIK_PROGRAM, "--unattended", "3600",       "--width",    "64", "--height",
                                          "36",           "--data",       _folder.Path, "--autotest", trial};
        std::vector<char*> arguments;
        for (std::string& word : words)
            arguments.push_back(word.data());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, 1, _folder.File("output").c_str(), O_WRONLY | O_CREAT | O_APPEND,
                                         0600);
        posix_spawn_file_actions_adddup2(&files, 1, 2);
        EXPECT_EQ(posix_spawn(&_process, TORNIK_PROGRAM, &files, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&files);
    }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;
    ~Program()
    {
        if (IsRunning())
            kill(_process, SIGKILL);
    }

    [[nodiscard]] bool IsRunning()
    {
        if (!_hasEnded)
            _hasEnded = waitpid(_process, &_status, WNOHANG) == _process;
        return !_hasEnded;
    }
    [[nodiscard]] int Status() const { return _status; }
    // What the trial says in the end; empty when it didn't come to that.
    [[nodiscard]] std::string Summary() const
    {
        const std::string output = Files::ReadText(_folder.File("output"));
        const std::size_t start = std::min(output.find("OnlineTrial: "), output.size());
        return output.substr(start, output.find('\n', start) - start);
    }

private:
    TemporaryFolder _folder;
    pid_t _process = 0;
    int _status = -1;
    bool _hasEnded = false;
};

TEST(TwoPlayers, MeetVoteRaceAndRaceAgain)
{
    constexpr double pace = 4;
    const TemporaryFolder own;
    Device::KeepFilesIn(own.Path);
    OnlineWorld world(StoryCourse);
    world.Rooms.FillSeconds = 40;
    const std::string trial = "online 2 pace 4";
    Program ada(world.Backend.Settings(), trial);
    Program can(world.Backend.Settings(), trial);
    const auto begun = std::chrono::steady_clock::now();
    const auto seconds = [&]
    { return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count(); };
    while ((ada.IsRunning() || can.IsRunning()) && seconds() < 240)
    {
        world.Tick(seconds() * pace);
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    for (Program* program : {&ada, &can})
    {
        EXPECT_EQ(program->Status(), 0);
        EXPECT_THAT(program->Summary(),
                    testing::ContainsRegex("OnlineTrial: 2 races, [0-9]+ runners in the last, 1 friends seen"));
    }
    for (const char* const race : {"race-1", "race-2"})
    {
        const auto* const relayed = world.Relay.RoomOf(race);
        ASSERT_NE(relayed, nullptr) << race;
        EXPECT_EQ(relayed->Room().Players(), 2);
        EXPECT_TRUE(relayed->Referee->Finished());
        EXPECT_EQ(relayed->Room().DesyncMask(), 0) << "they didn't see the same race";
    }
}
}
}
