/*
 * Puts together each trio from the three preset profiles. Every call returns new values, so
 * changing one lineup leaves the others as they were, and equal entries within a trio are separate
 * copies.
 */
#include "Bots/BotLineup.h"

namespace Tornik::Bots::BotLineup
{
Lineup QuickRace()
{
    return {BotProfile::Hard(), BotProfile::Medium(), BotProfile::Easy()};
}

Lineup Intro()
{
    return {BotProfile::Easy(), BotProfile::Easy(), BotProfile::Easy()};
}

Lineup Easy()
{
    return {BotProfile::Medium(), BotProfile::Easy(), BotProfile::Easy()};
}

Lineup Medium()
{
    return {BotProfile::Medium(), BotProfile::Medium(), BotProfile::Easy()};
}

Lineup Hard()
{
    return {BotProfile::Hard(), BotProfile::Medium(), BotProfile::Medium()};
}

Lineup Final()
{
    return {BotProfile::Hard(), BotProfile::Hard(), BotProfile::Medium()};
}
}
