/*
 * Takes apart and builds ids of the form item~hue. TrySplit decides what counts as a variant, and
 * both BaseOf and IsCupColor rest on its answer.
 */
#include "Core/Meta/Cups/CupColors.h"

#include <utility>

#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta::CupColors
{
std::int32_t HueIndex(std::string_view hueId)
{
    return Lists::IndexOf(Hues, hueId, &Hue::Id);
}

std::optional<Variant> TrySplit(std::string_view id)
{
    const auto mark = id.find(Separator);
    // With the separator first the base would be empty, and without one there is no hue to look
    // up.
    if (mark == 0 || mark == std::string_view::npos)
        return {};
    // Only the first separator splits: "Cap_Red~kor" gives hue 1, but "Cap_Red~kor~buz" looks up
    // "kor~buz" and is no variant. Base is a view into id and must not outlive its text.
    const Variant variant{id.substr(0, mark), HueIndex(id.substr(mark + 1))};
    return variant.Hue < 0 ? std::nullopt : std::optional(variant);
}

std::string_view BaseOf(std::string_view id)
{
    const auto variant = TrySplit(id);
    return variant ? variant->Base : id;
}

std::string Compose(std::string_view baseId, std::string_view hueId)
{
    return std::string(baseId) + Separator + std::string(hueId);
}

std::string_view NounOf(std::string_view baseId, std::string_view displayName)
{
    constexpr std::pair<std::string_view, std::string_view> nouns[] = {
        {"Cap_Red", "Kep"}, {"Cap_Sky", "Kep"}, {"Crown_Gold", "Taç"}, {"Scarf_Red", "Atkı"}, {"Chain_Gold", "Zincir"}};
    for (const auto& [id, noun] : nouns)
        if (id == baseId)
            return noun;
    return displayName.empty() ? baseId : displayName;
}
}
