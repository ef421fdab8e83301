/*
 * Ranks the list of the best players. Sort puts higher ratings first, and RankOf needs that order,
 * since it turns a position into a rank.
 */
#include "Core/Meta/Cups/EliteCodec.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta::EliteCodec
{
void Sort(std::vector<EliteEntry>& entries)
{
    std::ranges::stable_sort(entries, [](const EliteEntry& a, const EliteEntry& b)
                             { return a.Rating != b.Rating ? a.Rating > b.Rating : Text::Compare16(a.Id, b.Id) > 0; });
}

std::int32_t RankOf(const std::vector<EliteEntry>& sorted, std::string_view id)
{
    return id.empty() ? 0 : Lists::IndexOf(sorted, id, &EliteEntry::Id) + 1;
}
}
