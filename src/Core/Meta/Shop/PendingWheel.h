#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
// A reward wheel that was earned and not yet opened.
struct PendingWheel
{
    std::string Id;
    std::string Src; // what earned it …
    std::string Ref; // … and which one of these
    std::int32_t Tier = 0;
    std::int64_t At = 0; // Unix ms

    bool operator==(const PendingWheel&) const = default;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Id", &PendingWheel::Id), Field("Src", &PendingWheel::Src),
                          Field("Ref", &PendingWheel::Ref), Field("Tier", &PendingWheel::Tier),
                          Field("At", &PendingWheel::At)};
    }
};

// One slice of the wheels of a tier.
struct WheelSlice
{
    std::int32_t Tier = 0;
    std::int32_t Amount = 0;
    std::int32_t Weight = 0;
    std::string Kind;
    std::vector<std::int32_t> Rarity; // of the items it may bring

    bool operator==(const WheelSlice&) const = default;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Tier", &WheelSlice::Tier), Field("Amount", &WheelSlice::Amount),
                          Field("Weight", &WheelSlice::Weight), Field("Kind", &WheelSlice::Kind),
                          Field("Rarity", &WheelSlice::Rarity)};
    }
};
}
