/*
 * Works out what a runner wears, rides and flies: from the save for players, from a seed for bots.
 * Each random function starts its own generator, so the same arguments give the same look in
 * whatever order the functions are called. Inside one function the draws are a chain: one added,
 * dropped or moved changes what the later ones yield. Rows are picked by their place in the
 * catalog, so its order counts as well.
 */
#include "Services/Cosmetics/CosmeticEquip.h"

#include <algorithm>
#include <vector>

#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Core/Meta/Wallet/Vault.h"
#include "Core/Race/DeterministicRandom.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"

namespace Tornik::Services::CosmeticEquip
{
using Core::DeterministicRandom;
using Core::Meta::CosmeticSlot;
using Core::Meta::MetaState;
namespace Flyers = Core::Meta::Flyers;
namespace Vehicles = Core::Meta::Vehicles;

namespace
{
// By the slot's number: with 55, draws of 0 to 54 out of 100 dress the slot. A slot without a
// number here would get 0 and stay bare.
constexpr BySlot<std::int32_t> WornPercent = {55, 30, 20, 10};

using Weights = std::array<std::int32_t, 4>;                                                          // by rarity
// The weights count for each row on sale, not for each rarity: two rows of weight 70 and one of 27
// make a sum of 167, and the last is drawn 27 times in 167.
constexpr std::array<Weights, 3> RarityWeights = {{{70, 27, 3, 0}, {55, 35, 8, 2}, {40, 40, 14, 6}}}; // by two leagues

// The pointers lead into the catalog and keep its order, so they are good only as long as its rows
// stay where they are.
template <typename Filter>
std::vector<const CosmeticDefinition*> Rows(const CosmeticCatalog& catalog, CosmeticSlot slot, Filter filter)
{
    std::vector<const CosmeticDefinition*> rows;
    for (const CosmeticDefinition& row : catalog.Items())
        if (row.Slot == slot && filter(row))
            rows.push_back(&row);
    return rows;
}

std::string PickOf(const std::vector<const CosmeticDefinition*>& rows, DeterministicRandom& random)
{
    return rows.empty() ? std::string()
                        : rows[static_cast<std::size_t>(random.NextInt(static_cast<std::int32_t>(rows.size())))]->Id;
}

// Draws nothing where there is nothing to choose from.
std::string PickForSale(const CosmeticCatalog& catalog, CosmeticSlot slot, const Weights& weights,
                        DeterministicRandom& random)
{
    // A rarity beyond the table takes the last weight.
    const auto weightOf = [&](const CosmeticDefinition* row)
    { return weights[std::min(static_cast<std::size_t>(row->Rarity), weights.size() - 1)]; };
    const auto rows =
        Rows(catalog, slot, [](const CosmeticDefinition& row) { return Core::Meta::Shop::ForSale(row.Item()); });
    std::int32_t sum = 0;
    for (const auto* row : rows)
        sum += weightOf(row);
    // Rows can be on sale and still weigh nothing, as when all are of the top rarity and the first
    // weights apply.
    if (sum <= 0)
        return {};
    // Walks the rows until the draw is used up. With weights 70, 27 and 3, a draw of 80 leaves 10
    // after the first row and -17 after the second, which is taken. A row of weight 0 can't turn
    // the rest negative, so it is never picked.
    std::int32_t left = random.NextInt(sum);
    for (const auto* row : rows)
        if ((left -= weightOf(row)) < 0)
            return row->Id;
    return {};
}

std::string Or(std::string id, std::string_view fallback)
{
    return id.empty() ? std::string(fallback) : id;
}

template <typename Make>
auto EachSlot(Make make)
{
    // The call inside decltype is not run, so it draws nothing. The loop below goes from slot 0
    // upwards, and callers that draw in make depend on that order.
    BySlot<decltype(make(CosmeticSlot::Hat))> all{};
    for (std::size_t slot = 0; slot < all.size(); ++slot)
        all[slot] = make(static_cast<CosmeticSlot>(slot));
    return all;
}
}

BySlot<std::string> IdsFor(const MetaState& state, std::int32_t character)
{
    return EachSlot([&](CosmeticSlot slot) { return Core::Meta::Cosmetics::Equipped(state, character, slot); });
}
BySlot<Color> TintsFor(const MetaState& state, std::int32_t character)
{
    return EachSlot([&](CosmeticSlot slot)
                    { return CosmeticTints::Get(Core::Meta::Cosmetics::Tint(state, character, slot)); });
}
BySlot<Color> Tints(std::span<const std::int32_t> tints)
{
    return EachSlot(
        [&](CosmeticSlot slot)
        {
            const auto index = static_cast<std::size_t>(slot);
            return CosmeticTints::Get(index < tints.size() ? tints[index] : 0);
        });
}

bool BotWears(std::string_view id)
{
    // RandomFor asks this for clothes. RandomVehicle checks for cup items alone, and HiddenBot
    // goes by what is for sale.
    return !Core::Meta::Vault::IsCupItem(id) && !Core::Meta::InviteRewards::IsItem(id);
}

BySlot<Color> RandomTints(std::uint32_t seed)
{
    // The changed seed starts another chain than RandomFor has, so one seed can serve both.
    DeterministicRandom random(seed ^ 0x51ED270Bu);
    // Half of the slots, on average, keep their own colour; the others get a tint from 1 to 9. The
    // second draw is made only for those.
    return EachSlot([&](CosmeticSlot)
                    { return CosmeticTints::Get(random.NextInt(2) == 0 ? 0 : random.NextInt(9) + 1); });
}

BySlot<std::string> RandomFor(const CosmeticCatalog& catalog, std::uint32_t seed)
{
    if (catalog.Items().empty())
        return {};
    DeterministicRandom random(seed);
    return EachSlot(
        [&](CosmeticSlot slot)
        {
            // The chance is drawn first, and a bare slot makes no second draw. A slot to wear with
            // no fitting row stays empty.
            if (random.NextInt(100) >= WornPercent[static_cast<std::size_t>(slot)])
                return std::string();
            return PickOf(Rows(catalog, slot, [](const CosmeticDefinition& row) { return BotWears(row.Id); }), random);
        });
}

std::string RandomVehicle(const CosmeticCatalog& catalog, std::uint32_t seed)
{
    DeterministicRandom random(seed);
    const auto rows = Rows(catalog, CosmeticSlot::Vehicle,
                           [](const CosmeticDefinition& row) { return !Core::Meta::Vault::IsCupItem(row.Id); });
    return Or(PickOf(rows, random), Vehicles::Default);
}

std::string RandomFlyer(const CosmeticCatalog& catalog, std::uint32_t seed)
{
    DeterministicRandom random(seed);
    // Draws of 0 and 1 out of 5 keep the default. It is left out of the rows below, so its share
    // stays at two in five as long as there is another flyer.
    if (random.NextInt(5) < 2)
        return std::string(Flyers::Default);
    const auto rows =
        Rows(catalog, CosmeticSlot::Flyer, [](const CosmeticDefinition& row) { return row.Id != Flyers::Default; });
    return Or(PickOf(rows, random), Flyers::Default);
}

BotLook HiddenBot(const CosmeticCatalog& catalog, std::uint32_t seed, std::int32_t league)
{
    DeterministicRandom random(seed ^ 0x6A09E667u);
    // Two leagues share a row: 0 and 1 take the first, 2 and 3 the second, 4 and above the third.
    // A negative league takes the first.
    const Weights& weights =
        RarityWeights[static_cast<std::size_t>(std::clamp<std::int32_t>(league / 2, 0, RarityWeights.size() - 1))];
    BotLook look;
    // Has a generator of its own, so this call takes nothing from the draws around it.
    look.Tints = RandomTints(seed);
    look.Cheer = static_cast<Core::Meta::CheerKind>(random.NextInt(Core::Meta::Cheers::Free));
    look.Vehicle = Vehicles::Default;
    look.Flyer = Flyers::Default;
    // Without rows the bot still has tints, a cheer and the default vehicle and flyer.
    if (catalog.Items().empty())
        return look;
    look.Ids = EachSlot(
        [&](CosmeticSlot slot)
        {
            return random.NextInt(100) < WornPercent[static_cast<std::size_t>(slot)]
                       ? PickForSale(catalog, slot, weights, random)
                       : std::string();
        });
    if (random.NextInt(2) == 1)
        look.Vehicle = Or(PickForSale(catalog, CosmeticSlot::Vehicle, weights, random), Vehicles::Default);
    // Draws of 3 and 4 out of 5, two in five, look for another flyer; with none for sale it stays
    // the default.
    if (random.NextInt(5) >= 3)
        look.Flyer = Or(PickForSale(catalog, CosmeticSlot::Flyer, weights, random), Flyers::Default);
    return look;
}
}
