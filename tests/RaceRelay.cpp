#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Services/Net/TestRelay.h"

// The relay of the tests as a program of its own, for online play by hand: takes whoever brings a ticket signed with
// one of its keys. The keys come from the environment, where other users can't read them. With a number, that many of a
// hundred datagrams are lost and as many come late.
int main(int argc, char** argv)
{
    using namespace Tornik;
    const char* const keys = std::getenv("RELAY_KEYS");
    if (!keys || argc > 2)
    {
        std::fputs("usage: RELAY_KEYS=id:HEX RaceRelay [PERCENT]\n", stderr);
        return 2;
    }
    try
    {
        const float faulty = argc > 1 ? std::strtof(argv[1], nullptr) / 100 : 0;
        const auto start = std::chrono::steady_clock::now();
        Tests::TestRelay relay({.Keys = keys,
                                .UnixAtStart = Dates::NowMs() / 1000,
                                .Line = {.Lost = faulty, .Delayed = faulty, .MostDelay = 0.3}});
        relay.Log = [](const std::string& line) { std::puts(line.c_str()); };
        std::setvbuf(stdout, nullptr, _IOLBF, 0);
        std::printf("%s on port %d, rules %s\n", relay.Tag().c_str(), relay.Port(), relay.Rules().c_str());
        for (;;)
        {
            relay.Poll(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
    }
    catch (const Error& error)
    {
        std::fputs((std::string(error.what()) + "\n").c_str(), stderr);
        return 1;
    }
}
