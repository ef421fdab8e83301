#include "App/Trials.h"

void InstallTrials() {}
std::string TrialHelp()
{
    return {};
}
int TrialExitCode()
{
    return 0;
}
