#pragma once

#include <string>
#include <string_view>

namespace Tornik::Services
{
struct CosmeticDefinition;
}

// What things to wear are called, also in the colours that only cups award.
namespace Tornik::UI::ItemNames
{
[[nodiscard]] std::string Name(std::string_view id); // the id itself for one that isn't known
[[nodiscard]] const Services::CosmeticDefinition* Definition(std::string_view id); // whatever its colour
}
