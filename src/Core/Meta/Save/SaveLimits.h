#pragma once

#include <algorithm>
#include <cstdint>
#include <initializer_list>

namespace Tornik::Core::Meta
{
struct CupLiveState;
struct LiveConfig;
struct MetaState;

// Brings numbers that no game ever saved, and no backend should send, to where rules and screens can count with them.
namespace SaveLimits
{
constexpr std::int32_t Most = 1'000'000; // days, weeks, seasons, races, coins for something: nobody gets there

// Only what begins with -1, for none, can be below 0.
template <typename Record>
void Limit(Record& record, std::initializer_list<std::int32_t Record::*> numbers)
{
    static const Record fresh;
    for (const auto number : numbers)
        record.*number = std::clamp(record.*number, std::min(fresh.*number, 0), Most);
}

void Apply(MetaState& state);
void Apply(CupLiveState& cup);
void Apply(LiveConfig& config); // a number that makes no sense is the game's own again
}
}
