#include "Trials/Tours/TourEnd.h"

#include <iostream>

#include "Engine/Application.h"

namespace Tornik::UI::TourEnd
{
namespace
{
int s_exitCode = 0;
}

void Expect()
{
    s_exitCode = 1;
}

void Tell(std::span<const std::string> faults)
{
    for (const std::string& fault : faults)
        std::cout << fault << '\n';
    std::cout.flush();
    s_exitCode = faults.empty() ? 0 : 1;
    Application::Current().Quit();
}

int ExitCode()
{
    return s_exitCode;
}
}
