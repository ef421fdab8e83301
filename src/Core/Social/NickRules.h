#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What a nickname may be. Lengths count UTF-16 units.
namespace Tornik::Core::Social::NickRules
{
constexpr std::int32_t MinLength = 3;
constexpr std::int32_t MaxLength = 12;

// Letters, digits and single spaces between them; the rest is left out.
[[nodiscard]] std::string Sanitize(std::string_view raw);
[[nodiscard]] bool IsValid(std::string_view nick); // long enough, and nothing to clean
}
