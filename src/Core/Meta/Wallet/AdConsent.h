#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class AdRegion : std::uint8_t
{
    Other = 0,
    Turkey = 1,
    Europe = 2,
    UnitedStates = 3
};

// Who may be shown ads: nobody in Europe, and in Turkey only who said yes.
namespace AdConsent
{
constexpr std::uint8_t Unknown = 0; // the answers as saved
constexpr std::uint8_t Yes = 1;
constexpr std::uint8_t No = 2;

[[nodiscard]] AdRegion RegionOf(std::string_view country); // ISO 3166-1, two letters
[[nodiscard]] std::string_view Code(AdRegion region);      // on the wire
[[nodiscard]] bool NeedsAnswer(const MetaState& state, AdRegion region);
[[nodiscard]] bool Allows(const MetaState& state, AdRegion region);
[[nodiscard]] bool Personalized(const MetaState& state, AdRegion region);
}
}
