#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/Vehicles.h"

namespace Tornik::Core::Meta
{
enum class CheerKind : std::uint8_t
{
    Classic = 0,
    Dance = 1,
    Spin = 2,
    Pose = 3,
    Stretch = 4,
    Invite = 5
};

// One character's whole look, as other players see it.
struct Look
{
    std::array<std::string, Cosmetics::SlotCount> Ids{}; // by slot; empty where nothing is worn
    std::array<std::int32_t, Cosmetics::SlotCount> Tints{};
    std::string Vehicle{Vehicles::Default}; // with the road pattern, if chosen
    std::string Flyer{Flyers::Default};
    CheerKind Cheer = CheerKind::Classic;

    bool operator==(const Look&) const = default;
};
}
