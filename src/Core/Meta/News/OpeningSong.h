#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// The song with which the menu opens.
namespace Tornik::Core::Meta::OpeningSong
{
constexpr std::string_view Shuffle = "shuffle";
constexpr std::string_view Default = "slow-lap-home";

// The saved choice where the album still has it.
[[nodiscard]] std::string Resolve(std::string_view saved, std::span<const std::string> ids);
[[nodiscard]] std::int32_t IndexOf(std::string_view id, std::span<const std::string> ids); // -1 without it
}
