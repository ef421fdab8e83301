#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core
{
// What boxes give in a tutorial, where nothing is left to chance.
struct TutorialRules
{
    std::int32_t Player = 0;
    ItemKind FixedItem = ItemKind::Boost;          // the player's, without a list
    std::optional<std::vector<ItemKind>> BoxItems; // the player's, box by box; None = the box stays closed
    ItemKind BotItem = ItemKind::Boost;

    [[nodiscard]] bool IsOpen(std::int32_t box) const { return !BoxItems || Listed(box) != ItemKind::None; }
    [[nodiscard]] ItemKind ItemFor(std::int32_t runner, std::int32_t box) const
    {
        if (!IsOpen(box))
            return ItemKind::None;
        if (runner != Player)
            return BotItem;
        return BoxItems ? Listed(box) : FixedItem;
    }

private:
    [[nodiscard]] ItemKind Listed(std::int32_t box) const
    {
        return box >= 0 && box < static_cast<std::int32_t>(BoxItems->size()) ? (*BoxItems)[box] : ItemKind::None;
    }
};
}
