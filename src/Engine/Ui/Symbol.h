#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Ui
{
// A name that is compared often: class names, element names, kinds. Equal names are the same number; 0 is no name.
using Symbol = std::uint32_t;

[[nodiscard]] Symbol SymbolOf(std::string_view name);
// 0 when nobody has used the name yet.
[[nodiscard]] Symbol FindSymbol(std::string_view name);
[[nodiscard]] const std::string& NameOf(Symbol symbol);
}
