#include "Trials/Tours/TourEnd.h"

#include <iostream>

#include "Engine/Application.h"
#include "Engine/Clock.h"

namespace Tornik::UI::TourEnd
{
namespace
{
constexpr double MostSeconds = 3600; // of the game's time: longer than any tour

int s_exitCode = 0;
double s_expectedSince = -1; // -1: no tour runs
}

void Expect()
{
    s_exitCode = 1;
    s_expectedSince = Clock::Frame().Real;
}

void Tell(std::span<const std::string> faults)
{
    for (const std::string& fault : faults)
        std::cout << "fault: " << fault << '\n';
    std::cout.flush();
    s_exitCode = faults.empty() ? 0 : 1;
    s_expectedSince = -1;
    if (Application::Current().Window().IsOffScreen())
        Application::Current().Quit();
}

bool IsExpected()
{
    return s_expectedSince >= 0 && Clock::Frame().Real < s_expectedSince + MostSeconds;
}

int ExitCode()
{
    if (s_expectedSince >= 0)
        std::cout << "fault: the tour never came to its end\n";
    return s_exitCode;
}
}
