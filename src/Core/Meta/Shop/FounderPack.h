#pragma once

#include <array>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

// What the first players got: a marker among the owned things, and a set that is never sold.
namespace FounderPack
{
constexpr std::string_view EntitlementId = "Founder";
constexpr std::array<std::string_view, 3> Items = {"Hat_Laurel", "Glasses_Founder", "Back_FounderFlag"};

[[nodiscard]] bool IsSetItem(std::string_view id);
[[nodiscard]] bool Owns(const MetaState& state);
}
}
