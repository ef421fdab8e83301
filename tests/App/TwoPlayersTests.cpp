#include <chrono>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "Backend/OnlineWorld.h"
#include "Backend/Program.h"
#include "Engine/Device/Device.h"
#include "Services/Net/StoryCourse.h"

namespace Tornik::Tests
{
namespace
{
TEST(TwoPlayers, MeetVoteRaceAndRaceAgain)
{
    constexpr double pace = 4;
    const TemporaryFolder own;
    Device::KeepFilesIn(own.Path);
    OnlineWorld world(StoryCourse);
    world.Rooms.FillSeconds = 40;
    const std::vector<std::string> trial = {"--unattended", "3600", "--width",    "64",
                                            "--height",     "36",   "--autotest", "online 2 pilot pace 4"};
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
        EXPECT_THAT(program->LineWith("OnlineTrial: "),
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
