#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "Backend/OnlineWorld.h"
#include "Backend/Program.h"
#include "Engine/Device/Device.h"
#include "Race/StoryCourse.h"

// Online play by hand: two copies of the game meet on this machine, with backend and relay of the tests. One is for the
// person at the keyboard, the other one plays by itself. A trial, such as "6 friends series", plays both to its end.
int main(int argc, char** argv)
{
    using namespace Tornik;
    using namespace Tornik::Tests;
    if (argc > 4)
    {
        std::fputs("usage: PlayOnline [PERCENT of datagrams and answers lost, late and doubled] [PICTURE.png of the "
                   "end] [TRIAL]\n",
                   stderr);
        return 2;
    }
    const TemporaryFolder own;
    Device::KeepFilesIn(own.Path);
    OnlineWorld world(StoryCourse);
    const int percent = argc > 1 ? std::atoi(argv[1]) : 0;
    const float faulty = static_cast<float>(percent) / 100;
    world.Relay.Line = {.Lost = faulty, .Doubled = faulty, .Delayed = faulty, .MostDelay = 0.3};
    world.Backend.Befalls = TestBackend::BadLine(percent, 1);

    const bool isTrial = argc > 3;
    world.Office.WeekMs = 180'000; // for a clan's chest
    world.Office.ChestLevels = {10, 20, 40, 80, 160};
    const std::string words = std::string("online ") + (isTrial ? argv[3] : "1000") + " pace 1";
    std::vector<std::string> mine = {"--autotest", words + (isTrial ? " pilot founds" : "")};
    std::vector<std::string> other = {
        "--autotest", words + " pilot", "--unattended", "1000000", "--width", "64", "--height", "36"};
    if (argc > 2)
        mine.insert(mine.end(), {"--unattended", isTrial ? "1000000" : "60", "--capture", argv[2]});
    Program me(world.Backend.Settings(), std::move(mine));
    const Program opponent(world.Backend.Settings(), std::move(other));
    for (const auto begun = std::chrono::steady_clock::now(); me.IsRunning();)
    {
        world.Tick(std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count());
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    std::puts(me.LineWith("OnlineTrial: ").c_str());
    for (const auto& [user, player] : world.Pay.Players)
        std::printf("%s: paid for %zu races, %lld coins\n", world.Office.NickOf(user).c_str(),
                    player.Money.Races.size(), static_cast<long long>(player.Money.Wallet.Coins));
    return me.Status() == 0 ? 0 : 1;
}
