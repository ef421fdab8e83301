#pragma once

#include <string>
#include <string_view>

namespace Tornik::Services
{
class CosmeticCatalog;
struct CosmeticDefinition;
}

// What things to wear are called, also in the colours that only cups award. The catalogue may be missing.
namespace Tornik::UI::ItemNames
{
[[nodiscard]] std::string Name(std::string_view id, const Services::CosmeticCatalog* catalog);
[[nodiscard]] const Services::CosmeticDefinition* Definition(std::string_view id,
                                                             const Services::CosmeticCatalog* catalog);
}
