/*
 * Keeps the exit code and the start time of the tour that is running. Expect assumes failure and
 * Tell settles it, so a tour that never reports leaves the exit code at 1. Of watches a whole
 * tour, OnError only a part of one.
 */
#include "Trials/Tours/TourEnd.h"

#include <array>
#include <exception>
#include <iostream>
#include <utility>

#include "Engine/Application.h"
#include "Engine/Clock.h"

namespace Tornik::UI::TourEnd
{
namespace
{
constexpr double MostSeconds = 3600; // of the game's time: longer than any tour

int s_exitCode = 0;
double s_expectedSince = -1; // -1: no tour runs

Task<> TellEnd(Task<Faults> tour)
{
    // Tells from its destructor, so a tour whose task is destroyed while it waits is reported too,
    // with the fault set here beforehand.
    struct End
    {
        Faults Found = {"the tour's scene has gone before its end"};
        ~End() { Tell(Found); }
    } end;
    try
    {
        end.Found = co_await tour;
    }
    catch (const std::exception& error)
    {
        end.Found = {std::string("the tour broke off: ") + error.what()};
    }
}

Task<> TellError(Task<> part)
{
    const std::string error = co_await ErrorOf(std::move(part));
    // Silent on success, because the tour itself calls Tell at its end.
    if (!error.empty())
        Tell(std::array{"the tour broke off: " + error});
}
}

void Of(Task<Faults> tour)
{
    Expect();
    TellEnd(std::move(tour)).Forget();
}

void OnError(Task<> part)
{
    TellError(std::move(part)).Forget();
}

Task<std::string> ErrorOf(Task<> work)
{
    std::string what;
    try
    {
        co_await work;
    }
    catch (const std::exception& error)
    {
        what = error.what();
    }
    co_return what;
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
    // Only a game without a visible window quits by itself; on screen it stays open.
    if (Application::IsRunning() && Application::Current().Window().IsOffScreen())
        Application::Current().Quit();
}

bool IsExpected()
{
    // Turns false after an hour, so a tour that hangs isn't expected forever.
    return s_expectedSince >= 0 && Clock::Frame().Real < s_expectedSince + MostSeconds;
}

int ExitCode()
{
    if (s_expectedSince >= 0)
        std::cout << "fault: the tour never came to its end\n";
    return s_exitCode;
}
}
