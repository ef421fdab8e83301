/*
 * Lets the released program link and run with no trial at all.
 */
#include "App/Trials.h"

void InstallTrials() {}
std::string TrialHelp()
{
    return {};
}
bool IsTrialOn()
{
    return false;
}
int TrialExitCode()
{
    return 0;
}
