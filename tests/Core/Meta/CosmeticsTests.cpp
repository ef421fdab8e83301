/*
 * Covers what characters wear, ride and fly, the colours of those items, and how characters,
 * cheers and whole looks are unlocked and chosen. Ownership is a list of ids in MetaState: a plain
 * id is the item, "#5" behind it a bought tint and "~mercan" a cup colour. Choices are stored per
 * character and checked again when read, so a look falls back to defaults once something is no
 * longer owned. Writes report by their result whether they took effect, and the tests check
 * refusals as much as successes.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CharacterStats.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Core/Race/DeterministicRandom.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Meta;
using testing::ElementsAre;

namespace
{
// Tests pick the cap and the top hat by position, so these two must stay in front.
const std::vector<CosmeticItem> Catalog = {
    {"Cap_Red", CosmeticSlot::Hat, 300},    {"TopHat_Ink", CosmeticSlot::Hat, 1200, 0, CosmeticRarity::Epic},
    {"Scarf_Red", CosmeticSlot::Neck, 300}, {"Kart_Red", CosmeticSlot::Vehicle, 3000},
    {"Kite", CosmeticSlot::Flyer, 800},
};

MetaState Owning(std::vector<std::string> ids)
{
    MetaState state;
    state.Owned = std::move(ids);
    return state;
}

// One star on each of the ten levels is enough to finish a world.
void FinishWorld(MetaState& state, std::int32_t world)
{
    for (std::int32_t level = 1; level <= 10; ++level)
        state.SetStars(world, level, 1);
}
}

TEST(Cosmetics, ACharacterWearsOnlyWhatIsOwnedAndFits)
{
    MetaState state = Owning({"Cap_Red", "TopHat_Ink", "Cap_Red#5", "TopHat_Ink~mercan"});
    // Refused in turn: the wrong slot, an item not owned, and a character outside 0 to 9.
    EXPECT_FALSE(Cosmetics::Equip(state, 2, CosmeticSlot::Neck, "Cap_Red", Catalog));
    EXPECT_FALSE(Cosmetics::Equip(state, 2, CosmeticSlot::Neck, "Scarf_Red", Catalog));
    EXPECT_FALSE(Cosmetics::Equip(state, 10, CosmeticSlot::Hat, "Cap_Red", Catalog));
    EXPECT_FALSE(Cosmetics::Equip(state, 2, CosmeticSlot::Hat, "Cap_Red~mercan", Catalog))
        << "the plain cap is not enough";

    ASSERT_TRUE(Cosmetics::Equip(state, 2, CosmeticSlot::Hat, "Cap_Red", Catalog));
    // Tint 4 was never bought; only "Cap_Red#5" is in the list.
    EXPECT_FALSE(Cosmetics::SetTint(state, 2, CosmeticSlot::Hat, 4));
    ASSERT_TRUE(Cosmetics::SetTint(state, 2, CosmeticSlot::Hat, 5));
    ASSERT_TRUE(Cosmetics::Equip(state, 2, CosmeticSlot::Hat, "Cap_Red", Catalog));
    EXPECT_EQ(Cosmetics::Tint(state, 2, CosmeticSlot::Hat), 5) << "the same item keeps its paint";

    ASSERT_TRUE(Cosmetics::Equip(state, 2, CosmeticSlot::Hat, "TopHat_Ink~mercan", Catalog));
    // Another item starts without paint.
    EXPECT_EQ(Cosmetics::Tint(state, 2, CosmeticSlot::Hat), 0);
    EXPECT_FALSE(Cosmetics::SetTint(state, 2, CosmeticSlot::Hat, 0)) << "a cup colour takes no paint";

    state.Owned.clear();
    // Taking something off needs no ownership, so it works with an empty list.
    ASSERT_TRUE(Cosmetics::Equip(state, 2, CosmeticSlot::Hat, "", Catalog));
    EXPECT_EQ(Cosmetics::Equipped(state, 2, CosmeticSlot::Hat), "");
}

TEST(Cosmetics, WritesMakeRoomInTheListsOfOldSaves)
{
    MetaState state = Owning({"Cap_Red", "Kart_Red", "Kite"});
    // Saves from before these lists existed load them empty. Reads must then give defaults, and
    // writes must grow the lists first.
    state.Equipped.clear();
    state.EquippedTint.clear();
    state.VehicleBy.clear();
    state.FlyerBy.clear();
    EXPECT_EQ(Vehicles::Selected(state, 9), "Board_Red");
    EXPECT_EQ(Flyers::Selected(state, 9), "Balloons");
    EXPECT_TRUE(Cosmetics::Equip(state, 9, CosmeticSlot::Hat, "Cap_Red", Catalog));
    EXPECT_TRUE(Vehicles::Select(state, 9, "Kart_Red"));
    EXPECT_TRUE(Flyers::Select(state, 9, "Kite"));
    EXPECT_EQ(Cosmetics::Equipped(state, 9, CosmeticSlot::Hat), "Cap_Red");
    // Ten characters with four slots each.
    EXPECT_EQ(state.Equipped.size(), 40u);
    EXPECT_EQ(state.VehicleBy.size(), 10u);
    EXPECT_EQ(state.FlyerBy.size(), 10u);
}

TEST(CosmeticColors, ReadsTheIdsOfOwnedTints)
{
    const auto tintOf = [](std::string_view id)
    {
        const auto owned = CosmeticColors::TrySplit(id);
        // No tint is negative, so -1 can stand for an id that was refused.
        return owned ? owned->Tint : -1;
    };
    EXPECT_EQ(tintOf("Cap_Red#5"), 5);
    // A leading zero is accepted, a plus sign below is not.
    EXPECT_EQ(tintOf("Cap_Red#05"), 5);
    for (const char* id : {"", "Cap_Red", "Cap_Red#", "#5", "Cap_Red#+5", "Cap_Red#3", "Cap_Red#5#5", "Kart_Red#5",
                           "Cap_Red#99999999999", "Cap_Red#10"})
        EXPECT_EQ(tintOf(id), -1) << id;
}

TEST(CosmeticColors, SellsTheTintsOfAnItemOnce)
{
    MetaState state = Owning({"TopHat_Ink", "Kart_Red"});
    Wallet wallet(1500, 0);
    EXPECT_FALSE(CosmeticColors::TryBuy(state, wallet, Catalog[0], 5)) << "the cap isn't owned";
    EXPECT_FALSE(CosmeticColors::TryBuy(state, wallet, Catalog[1], 10));
    // The epic paint costs 1000 of the 1500 coins. Trying the same tint again must not charge a
    // second time.
    EXPECT_TRUE(CosmeticColors::TryBuy(state, wallet, Catalog[1], 6));
    EXPECT_FALSE(CosmeticColors::TryBuy(state, wallet, Catalog[1], 6));
    EXPECT_FALSE(CosmeticColors::TryBuy(state, wallet, Catalog[1], 5))
        << "500 coins are left, an epic item's paint costs 1000";
    EXPECT_EQ(wallet.Coins(), 500);
    EXPECT_THAT(state.Owned, ElementsAre("TopHat_Ink", "Kart_Red", "TopHat_Ink#6"));

    EXPECT_FALSE(CosmeticColors::Owns(state, "TopHat_Ink", 10));
    // This one id opens tint 10 for items that take paint, without an entry for each item.
    state.Owned.emplace_back("Tint_Turkuaz");
    // The palette also lists tints still to be bought; of these four only 6 and 10 are owned.
    EXPECT_THAT(CosmeticColors::Palette(state, "TopHat_Ink"), ElementsAre(1, 5, 6, 10));
    EXPECT_FALSE(CosmeticColors::Owns(state, "Kart_Red", 10)) << "a vehicle can't be painted";
    for (const std::string_view item : CosmeticColors::Items())
        EXPECT_FALSE(CosmeticColors::For(item).empty()) << item << " is sold in no colour";
}

TEST(CupColors, SplitsOnlyWholeVariants)
{
    EXPECT_EQ(CupColors::BaseOf("Cap_Red~mercan"), "Cap_Red");
    // A variant needs a base, one mark and a known colour in small letters. The road pattern
    // "~yol" uses the same mark but is no cup colour.
    for (const char* id : {"", "Cap_Red", "~mercan", "Cap_Red~", "Cap_Red~Mercan", "Cap~mercan~kor", "Board_Red~yol"})
        EXPECT_FALSE(CupColors::IsCupColor(id)) << id;
}

TEST(Vehicles, TheRoadPatternStaysWithTheCharacter)
{
    MetaState state = Owning({"Kart_Red"});
    EXPECT_FALSE(Vehicles::IsPatterned("~yol"));
    EXPECT_FALSE(Vehicles::SetPattern(state, 3, true));
    state.Owned.emplace_back("Invite_Pattern");
    ASSERT_TRUE(Vehicles::SetPattern(state, 3, true));
    // Board_Red is there without being in the list of owned ids.
    EXPECT_EQ(Vehicles::LookId(state, 3), "Board_Red~yol");
    ASSERT_TRUE(Vehicles::Select(state, 3, "Kart_Red"));
    // The pattern is stored as part of the vehicle id, so Select has to carry it over to the new
    // vehicle.
    EXPECT_EQ(state.VehicleBy[3], "Kart_Red~yol");
    EXPECT_FALSE(Vehicles::Select(state, 3, "JetSki"));
    EXPECT_FALSE(Vehicles::Select(state, 3, ""));

    // Nothing is written back here: the stored id stays "Kart_Red~yol", and LookId leaves off what
    // is no longer owned.
    std::erase(state.Owned, "Invite_Pattern");
    EXPECT_EQ(Vehicles::LookId(state, 3), "Kart_Red");
    std::erase(state.Owned, "Kart_Red");
    EXPECT_EQ(Vehicles::LookId(state, 3), "Board_Red");
}

TEST(Flyers, TravelByPositionAndKeepToTheList)
{
    // The position stands for the flyer, so new ids belong at the end of the list; inserting one
    // earlier would shift those behind it.
    EXPECT_EQ(Flyers::IndexOf("Dragon"), 17);
    EXPECT_EQ(Flyers::FromIndex(17), "Dragon");
    EXPECT_EQ(Flyers::FromIndex(-1), "Balloons");
    EXPECT_EQ(Flyers::FromIndex(static_cast<std::int32_t>(std::size(Flyers::Ids))), "Balloons");
    EXPECT_FALSE(Flyers::Owns(Owning({"Cap_Red"}), "Cap_Red")) << "owned, but no flyer";
}

TEST(Characters, UnlockThroughWorldsOrCoins)
{
    MetaState state;
    Wallet wallet(CharacterUnlocks::Price + 500, 0);
    FinishWorld(state, 0);
    // With the last level open again the world isn't finished, so nothing unlocks.
    state.SetStars(0, 10, 0);
    EXPECT_FALSE(CharacterUnlocks::SyncFromProgress(state));
    state.SetStars(0, 10, 1);
    EXPECT_TRUE(CharacterUnlocks::SyncFromProgress(state));
    EXPECT_FALSE(CharacterUnlocks::SyncFromProgress(state));
    for (std::int32_t world = 0; world < 5; ++world)
    {
        MetaState fresh;
        FinishWorld(fresh, world);
        // Worlds 0 to 3 unlock characters 4 to 7. World 4 unlocks nobody, and 8 and 9 don't come
        // through worlds.
        for (std::int32_t character = 4; character < 10; ++character)
            EXPECT_EQ(CharacterUnlocks::ProgressMask(fresh) >> character & 1, world < 4 && character == 4 + world);
    }

    // Character 3 needs no buying, 4 has just been unlocked, and 10 doesn't exist.
    EXPECT_FALSE(CharacterUnlocks::TryBuy(state, wallet, 3));
    EXPECT_FALSE(CharacterUnlocks::TryBuy(state, wallet, 4));
    EXPECT_FALSE(CharacterUnlocks::TryBuy(state, wallet, 10));
    // Opens characters for play but doesn't make them owned, so 9 can still be bought below.
    CharacterUnlocks::TestOpen = [] { return true; };
    EXPECT_TRUE(CharacterUnlocks::IsUnlocked(state, 9));
    EXPECT_FALSE(CharacterUnlocks::IsOwned(state, 9));
    EXPECT_FALSE(CharacterUnlocks::IsUnlocked(state, 10));
    EXPECT_TRUE(CharacterUnlocks::TryBuy(state, wallet, 9));
    // The hook is shared by the whole program and has to be cleared, or it would reach into later
    // tests. What follows then rests on the purchase alone.
    CharacterUnlocks::TestOpen = {};
    EXPECT_TRUE(CharacterUnlocks::IsUnlocked(state, 9));
    EXPECT_EQ(wallet.Coins(), 500);
}

TEST(Cheers, FallBackToTheClassicOne)
{
    MetaState state;
    // 5 is the invite cheer, which needs its item; 7 and -1 are no cheers; 4 is Stretch.
    state.CheerBy = {5, 7, -1, 4};
    EXPECT_EQ(Cheers::Selected(state, 0), CheerKind::Classic);
    EXPECT_EQ(Cheers::Selected(state, 1), CheerKind::Classic);
    EXPECT_EQ(Cheers::Selected(state, 2), CheerKind::Classic);
    EXPECT_EQ(Cheers::Selected(state, 3), CheerKind::Stretch);
    EXPECT_FALSE(Cheers::Select(state, 0, CheerKind::Invite));
    state.Owned = {"Invite_Cheer"};
    // The stored choice was kept all along and counts as soon as the item is owned.
    EXPECT_EQ(Cheers::Selected(state, 0), CheerKind::Invite);
}

TEST(Looks, ApplyDressesInWhatIsStillOwned)
{
    MetaState state = Owning({"Cap_Red", "Cap_Red#5", "Kart_Red", "Kite", "Invite_Pattern"});
    const Look wanted{{"Cap_Red", "", "", ""}, {5, 0, 0, 0}, "Kart_Red~yol", "Kite", CheerKind::Spin};
    Looks::Apply(state, 1, wanted, Catalog);
    EXPECT_EQ(Looks::Of(state, 1), wanted);

    state.Owned = {"Kart_Red"};
    Looks::Apply(state, 1, wanted, Catalog);
    // Parts no longer owned are left out one by one, pattern included, while the vehicle and the
    // cheer stay.
    EXPECT_EQ(Looks::Of(state, 1), (Look{.Vehicle = "Kart_Red", .Cheer = CheerKind::Spin}));

    state.UnlockedCharacters = 1 << 6;
    // Two copies, to 2 and 6: character 1 is the source itself and 5 is locked.
    EXPECT_EQ(Looks::CopyTo(state, 1, 1 << 1 | 1 << 2 | 1 << 5 | 1 << 6, Catalog), 2);
    EXPECT_EQ(Looks::Of(state, 6), Looks::Of(state, 1));
    EXPECT_EQ(Looks::Of(state, 5), Look());
}

TEST(Looks, RandomLooksFollowTheSeed)
{
    MetaState state =
        Owning({"Cap_Red", "TopHat_Ink", "Scarf_Red", "Kart_Red", "Kite", "Cap_Red#4", "Scarf_Red#5", "TopHat_Ink#1"});
    // The expected look hangs on this seed and on the number and order of draws, so a change to
    // either in Randomize calls for a new expected value.
    DeterministicRandom random(29);
    // Returns the look from before, here the default one, so a caller can put it back.
    EXPECT_EQ(Looks::Randomize(state, 0, Catalog, random), Look());
    const Look drawn{{"TopHat_Ink", "", "Scarf_Red", ""}, {1, 0, 5, 0}, "Board_Red", "Kite", CheerKind::Stretch};
    EXPECT_EQ(Looks::Of(state, 0), drawn);

    EXPECT_EQ(Looks::Randomize(state, 8, Catalog, random), Look());
    EXPECT_EQ(Looks::Of(state, 8), Look()) << "a locked character keeps its look";
}

TEST(Looks, WhatWasOwnedBeforeLooksExistedIsNotNew)
{
    MetaState state = Owning({"Cap_Red"});
    state.Vehicle = "Kart_Red";
    // An empty entry is filled from the old shared vehicle, but one already chosen stays as it is.
    state.VehicleBy = {"", "Ostrich"};
    Looks::MigrateV8(state);
    EXPECT_THAT(state.VehicleBy, testing::SizeIs(10));
    EXPECT_EQ(state.VehicleBy[0], "Board_Red") << "the old vehicle isn't owned any more";
    EXPECT_EQ(state.VehicleBy[1], "Ostrich");
    // The migration marks what is owned at that time as seen; the kite added later still counts as
    // new.
    EXPECT_FALSE(Looks::IsNew(state, "Cap_Red"));
    state.Owned.emplace_back("Kite");
    // True only the first time.
    EXPECT_TRUE(Looks::MarkSeen(state, "Kite"));
    EXPECT_FALSE(Looks::MarkSeen(state, "Kite"));
}

TEST(CharacterStats, CountRacesAndWins)
{
    MetaState state;
    state.RacesBy.clear();
    // The largest 32-bit value: one more win must leave it there instead of overflowing.
    state.WinsBy = {2147483647};
    CharacterStats::Record(state, 0, true);
    CharacterStats::Record(state, 0, false);
    // There is no character 10, so this race is dropped without growing the lists.
    CharacterStats::Record(state, 10, true);
    EXPECT_EQ(CharacterStats::Races(state, 0), 2);
    EXPECT_EQ(CharacterStats::Wins(state, 0), 2147483647);
    EXPECT_EQ(CharacterStats::Races(state, 10), 0);
}
