/*
 * Names the cup items and declares the checks that keep reward items out of sale.
 */
#pragma once

#include <array>
#include <string_view>

// What can only be won.
namespace Tornik::Core::Meta::Vault
{
constexpr std::array<std::string_view, 5> CupItems = {"Crown_Coral", "Wings_Ember", "Ferry", "Bell_Gold", "Crown_Ice"};

[[nodiscard]] bool IsCupItem(std::string_view id);
[[nodiscard]] bool NeverSold(std::string_view id);
}
