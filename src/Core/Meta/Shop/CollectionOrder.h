#pragma once

#include <cstdint>
#include <span>
#include <vector>

// How the collection lists its items: the player's own first, then what can be bought, then what must be earned.
namespace Tornik::Core::Meta::CollectionOrder
{
enum class Group : std::int32_t
{
    Worn = 0,
    Owned = 1,
    Coin = 2,
    Gem = 3,
    Later = 4,
    Earned = 5
};
enum class Section : std::int32_t
{
    Mine = 0,
    Coin = 1,
    Gem = 2,
    Later = 3,
    Earn = 4
};

struct Entry
{
    CollectionOrder::Group Group = Group::Worn;
    std::int32_t Key = 0; // smaller ones first, from Coin on
};

struct Facts
{
    bool IsWorn = false;
    bool IsOwned = false;
    bool IsForSale = true;
    bool IsOnSaleToday = true;
    bool CostsGems = false;
};
[[nodiscard]] Group Of(const Facts& item);
[[nodiscard]] Section SectionOf(Group group);
[[nodiscard]] std::vector<std::int32_t> Sort(std::span<const Entry> entries); // positions in the order of showing
}
