#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core
{
struct ItemTuning;
}
namespace Tornik::Core::Meta
{
enum class ItemTarget : std::uint8_t
{
    Self = 0,
    Ahead = 1,
    Leader = 2,
    All = 3,
    Behind = 4
};
enum class ItemSource : std::uint8_t
{
    Starter = 0, // from the first race on
    Pool = 1,
    World = 2, // only in one world
    Skill = 3
};

struct ItemNumber
{
    std::string_view Label;
    float Value = 0;
    std::string_view Unit; // seconds, metres or a factor
};

// What the game tells about its items and abilities. Texts are to be translated, and empty for what is no item.
struct ItemInfo
{
    static constexpr std::int32_t MaxNumbers = 3;
    static constexpr std::array<std::string_view, 5> WorldNames = {"Alpler", "Kuzey", "Akdeniz", "İzlanda", "İstanbul"};

    std::string_view What;
    std::string_view Key; // the words of What to highlight
    std::string_view How;
    std::string_view When;
    std::string_view Purpose;
    std::string_view Counter;
    std::string_view Lead{};
    std::string_view Effect; // a format of its EffectArgs
    ItemTarget Target = ItemTarget::Self;

    [[nodiscard]] static const ItemInfo& Of(ItemKind item);
    [[nodiscard]] static bool IsSkill(ItemKind item);
    [[nodiscard]] static std::int32_t World(ItemKind item); // -1 when it isn't a world's own
    [[nodiscard]] static ItemSource Source(ItemKind item);
    [[nodiscard]] static std::vector<ItemNumber> Numbers(ItemKind item, const ItemTuning& tuning);
    [[nodiscard]] static std::string Format(float value, bool comma); // two decimals at most
    [[nodiscard]] static std::array<std::string, MaxNumbers> EffectArgs(ItemKind item, const ItemTuning& tuning,
                                                                        bool comma);
};
}
