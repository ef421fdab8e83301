/*
 * Decides from the saved state, without changing it, whether a new player sees the name card, a
 * wait for the cloud, the camp or the home reveal.
 */
#include "Core/Meta/Story/FirstLaunch.h"

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Social/NickRules.h"

namespace Tornik::Core::Meta::FirstLaunch
{
bool NeedsName(const MetaState& state)
{
    return !Social::NickRules::IsValid(state.Nick);
}
bool WaitForCloud(const MetaState& state, bool cloudSettled, float waitedSeconds)
{
    return NeedsName(state) && !cloudSettled && waitedSeconds < CloudWaitSeconds;
}
bool NameConflict(const MetaState& state)
{
    return state.NickConflict;
}

bool HomeCampMode(const MetaState& state, bool campOn, bool homeFirst)
{
    return homeFirst && Camp::Owed(state, campOn);
}
bool CampAfterName(const MetaState& state, bool campOn, bool homeFirst)
{
    return HomeCampMode(state, campOn, homeFirst);
}
bool RevealDue(const MetaState& state, bool campOn, bool homeFirst)
{
    // While home offers the camp alone the reveal is held back; finishing or skipping the camp
    // frees it.
    return !state.HomeRevealed && !HomeCampMode(state, campOn, homeFirst);
}
}
