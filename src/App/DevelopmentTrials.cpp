#include "App/Trials.h"
#include "Trials/Commands.h"
#include "Trials/Tours/TourEnd.h"
#include "Trials/Trials.h"

void InstallTrials()
{
    Tornik::UI::InstallTrials();
}
std::string TrialHelp()
{
    return Tornik::UI::Commands::Help();
}
bool IsTrialOn()
{
    return Tornik::UI::TourEnd::IsExpected();
}
int TrialExitCode()
{
    return Tornik::UI::TourEnd::ExitCode();
}
