#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "Backend/OnlineWorld.h"
#include "Backend/Program.h"
#include "Engine/Device/Device.h"
#include "Services/Net/StoryCourse.h"

// Online play by hand: two copies of the game meet on this machine, with backend and relay of the tests. One is for the
// person at the keyboard, the other one plays by itself.
int main(int argc, char** argv)
{
    using namespace Tornik;
    using namespace Tornik::Tests;
    if (argc > 3)
    {
        std::fputs("usage: PlayOnline [PERCENT of datagrams lost and delayed] [PICTURE.png after a minute]\n", stderr);
        return 2;
    }
    const TemporaryFolder own;
    Device::KeepFilesIn(own.Path);
    OnlineWorld world(StoryCourse);
    const float faulty = argc > 1 ? std::strtof(argv[1], nullptr) / 100 : 0;
    world.Relay.Line = {.Lost = faulty, .Delayed = faulty, .MostDelay = 0.3};

    std::vector<std::string> mine = {"--autotest", "online 1000 pace 1"};
    std::vector<std::string> other = {
        "--autotest", "online 1000 pilot pace 1", "--unattended", "1000000", "--width", "64", "--height", "36"};
    if (argc > 2)
        mine.insert(mine.end(), {"--unattended", "60", "--capture", argv[2]});
    Program me(world.Backend.Settings(), std::move(mine));
    const Program opponent(world.Backend.Settings(), std::move(other));
    for (const auto begun = std::chrono::steady_clock::now(); me.IsRunning();)
    {
        world.Tick(std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count());
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    return me.Status() == 0 ? 0 : 1;
}
