#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta::PlaceInfo
{
std::span<const PlaceCard> Cards(std::int32_t world)
{
    constexpr std::span<const PlaceCard> (*worlds[WorldCount])() = {Alpler, Kuzey, Akdeniz, Izlanda, Istanbul};
    return Enabled(world) ? worlds[world]() : std::span<const PlaceCard>();
}

const PlaceCard* TryGet(std::int32_t world, std::int32_t level)
{
    const auto cards = Cards(world);
    return level >= 1 && static_cast<std::size_t>(level) <= cards.size() ? &cards[static_cast<std::size_t>(level - 1)]
                                                                         : nullptr;
}
}
