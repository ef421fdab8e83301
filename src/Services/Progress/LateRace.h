#pragma once

#include <string>

namespace Tornik::Core::Meta
{
struct LeagueReply;
}

// A league race whose end this device didn't see, because the line broke. The backend knows how the player came in, and
// what that brings is booked with its word: a payout of nothing stands for the race until then.
namespace Tornik::Services::Progress::LateRace
{
void Await(const std::string& race);
// Before the backend's view of the league takes the place of the device's, which doesn't know the race yet.
void Book(const Core::Meta::LeagueReply& league);
}
