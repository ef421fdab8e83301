#pragma once

#include <string>
#include <string_view>

namespace Tornik::Text
{
// Keys that compare as the names stand in a list of that language ("tr", "en"), whatever their case.
[[nodiscard]] std::string AlphabetKey(std::string_view text, const char* language);
}
