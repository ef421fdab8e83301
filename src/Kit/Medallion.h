#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
enum class MedalTier : std::uint8_t
{
    Bronze,
    Silver,
    Gold,
    Violet
};

// The medal of a profile badge: a disc with an icon and a rim that tells its worth.
namespace Medallion
{
struct Look
{
    MedalTier Tier = MedalTier::Silver;
    std::string Disc; // ends the class medal__disc--
    std::string Icon; // its class
    std::string Number{};

    bool operator==(const Look&) const = default;
};

[[nodiscard]] Look LookOf(std::string_view badgeId);
[[nodiscard]] MedalTier LeagueTier(std::int32_t league);
[[nodiscard]] MedalTier StepTier(std::span<const std::int32_t> steps, std::int32_t value);

// Sizes are words: "sm", "md", "lg".
Ui::Element* Build(Ui::Element& in, const Look& look, std::string_view size, bool locked = false);
Ui::Element* Build(Ui::Element& in, std::string_view badgeId, std::string_view size);
Ui::Element* Locked(Ui::Element& in, std::string_view size);
Ui::Element* Locked(Ui::Element& in, std::string_view badgeId, std::string_view size); // one that is still to be won
}
}
