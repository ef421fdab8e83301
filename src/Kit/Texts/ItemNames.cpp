#include "Kit/Texts/ItemNames.h"

#include "Core/Meta/Cups/CupColors.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"

namespace Tornik::UI::ItemNames
{
namespace CupColors = Core::Meta::CupColors;

std::string Name(std::string_view id)
{
    const auto variant = CupColors::TrySplit(id);
    const auto* const base = Definition(id);
    if (!variant)
        return base ? L::T(base->DisplayName) : std::string(id);
    const std::string noun(
        CupColors::NounOf(variant->Base, base ? std::string_view(base->DisplayName) : variant->Base));
    // The colour comes first: "Mercan Kep".
    return L::F("{0} {1}", L::T(CupColors::Hues[static_cast<std::size_t>(variant->Hue)].Name), L::T(noun));
}

const Services::CosmeticDefinition* Definition(std::string_view id)
{
    return Services::CosmeticCatalog::OfTheShop().Get(CupColors::BaseOf(id));
}
}
