#pragma once

#include <cstdint>
#include <string>
#include <tuple>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
// What a league or live-cup race will pay: shown at once, paid by the backend from the race's result.
struct PendingLeague
{
    std::string Rid; // race
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::int64_t At = 0; // Unix ms

    bool operator==(const PendingLeague&) const = default;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Rid", &PendingLeague::Rid), Field("Coins", &PendingLeague::Coins),
                          Field("Gems", &PendingLeague::Gems), Field("At", &PendingLeague::At)};
    }
};
}
