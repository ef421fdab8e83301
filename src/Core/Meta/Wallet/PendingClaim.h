#pragma once

#include <cstdint>
#include <string>
#include <tuple>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
// An earning that the backend hasn't confirmed yet. Its id is used once and never again, so that the backend can count
// it once however often it is sent.
struct PendingClaim
{
    std::string Id; // stream:number
    std::string Kind;
    std::string Item; // granted with it; empty without one
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::int64_t HoldUntil = 0; // Unix ms; not sent before
    std::string Ref;            // names the very event that earned it

    bool operator==(const PendingClaim&) const = default;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Id", &PendingClaim::Id),     Field("Kind", &PendingClaim::Kind),
                          Field("Item", &PendingClaim::Item), Field("Coins", &PendingClaim::Coins),
                          Field("Gems", &PendingClaim::Gems), Field("HoldUntil", &PendingClaim::HoldUntil),
                          Field("Ref", &PendingClaim::Ref)};
    }
};
}
