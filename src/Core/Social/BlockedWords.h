#pragma once

#include <string_view>

// Words that no name may hold, whatever look-alike letters they are written with.
namespace Tornik::Core::Social::BlockedWords
{
// In a name in lower case, with '_' between its words.
[[nodiscard]] bool IsIn(std::string_view name);
}
