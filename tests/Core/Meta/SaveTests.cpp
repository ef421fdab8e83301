#include <gtest/gtest.h>

#include "Base/Text.h"
#include "Core/Items/ItemPool.h"
#include "Core/Meta/Save/CloudSaveRules.h"
#include "Core/Meta/Save/EconomyReset.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Core/Meta/Save/SaveMigration.h"
#include "Core/Social/NickRules.h"

namespace Tornik::Core::Meta
{
namespace
{
TEST(SaveCodec, SignsAsEverybodyDoes)
{
    EXPECT_EQ(SaveCodec::Sign("", ""), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
    EXPECT_EQ(SaveCodec::Sign("what do ya want for nothing?", "Jefe"),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    const std::string signature = SaveCodec::Sign("a", "k");
    EXPECT_TRUE(SaveCodec::Verify("a", "k", signature));
    EXPECT_FALSE(SaveCodec::Verify("a", "k", signature.substr(1)));
    EXPECT_FALSE(SaveCodec::Verify("a", "k", Text::ToUpperInvariant(signature)));
    EXPECT_FALSE(SaveCodec::Verify("", "", ""));
}

TEST(SaveEnvelope, TellsDamageAndOtherDevices)
{
    MetaState state;
    state.Nick = "Kor \"7\"";
    const std::string file = ToJson(SaveEnvelope::Seal(state, "phone"));
    SaveEnvelope envelope;
    FromJson(file, envelope);
    ASSERT_TRUE(envelope.IsFrom("phone"));
    EXPECT_FALSE(envelope.IsFrom("tablet"));
    MetaState read;
    FromJson(envelope.Data, read);
    EXPECT_EQ(read, state);
    for (std::size_t i = 0; i < envelope.Data.size(); i += 97)
    {
        SaveEnvelope damaged = envelope;
        damaged.Data[i] ^= 1;
        EXPECT_FALSE(damaged.IsFrom("phone")) << i;
    }
}

TEST(CloudSaveRules, DecideWhichSaveWins)
{
    using enum CloudSyncAction;
    struct
    {
        bool Exists;
        std::int64_t Rev;
        std::int32_t Schema;
        std::int64_t Base;
        bool Changed, Fresh;
        CloudSyncAction Action;
    } const cases[] = {{false, 5, 23, 5, false, true, Push},  {true, 5, 23, 5, true, false, Skip},
                       {true, 7, 22, 7, false, false, None},  {true, 7, 22, 7, true, false, Push},
                       {true, 8, 22, 7, false, false, Adopt}, {true, 8, 22, 7, true, false, Ask},
                       {true, 8, 22, -1, false, false, Ask},  {true, 8, 22, -1, true, true, Adopt},
                       {true, 3, 22, 7, false, false, Adopt}};
    for (const auto& c : cases)
        EXPECT_EQ(CloudSaveRules::Decide(c.Exists, c.Rev, c.Schema, c.Base, c.Changed, c.Fresh), c.Action)
            << &c - cases;
    EXPECT_EQ(CloudSaveRules::NextRev(-1, -1), 0);
    EXPECT_EQ(CloudSaveRules::NextRev(4, 9), 10);
    EXPECT_EQ(CloudSaveRules::EffectiveBaseRev(4, true), -1);

    MetaState state;
    EXPECT_TRUE(CloudSaveRules::IsFresh(state));
    EXPECT_EQ(SaveSummary::Of(state).Characters, 4);
    state.SetStars(1, 2, 1);
    EXPECT_FALSE(CloudSaveRules::IsFresh(state));
}

TEST(CloudSaveRules, LeaveTheDeviceItsOwn)
{
    MetaState device;
    device.Language = 2;
    device.PadOff = true;
    device.WalletStream = "device1";
    device.WalletSeq = 12;
    device.CampV2Seen = true;
    device.BookedRid = "race";
    for (const auto& [stream, seq] : {std::pair{"device1", 30}, {"other11", 12}})
    {
        MetaState cloud;
        cloud.Coins = 9;
        cloud.WalletStream = stream;
        cloud.WalletSeq = 30;
        cloud.BookedRid = "another device's";
        CloudSaveRules::CopyDeviceLocal(device, cloud);
        MetaState expected;
        expected.Coins = 9;
        expected.Language = 2;
        expected.WalletStream = "device1";
        expected.WalletSeq = seq;
        expected.CampV2Seen = true;
        expected.BookedRid = "race";
        EXPECT_EQ(cloud, expected);
    }
}

// A player of many versions, with something for each step of the migration to change.
constexpr std::string_view OldSave =
    R"("Coins":800,"RacesPlayed":9,"Nick":"Kor Balon","ControlScheme":0,"OpeningSong":"fire",
"Vehicle":"Kart_Red","VehicleBy":[],"Owned":["Kart_Red","Cap_Red","Eagle"],"Equipped":["Cap_Red"],"EquippedTint":[3],
"WorldTrophies":1,"UnlockedCharacters":256,"PassRecapItems":["Lei_Flower","P3"],"SeasonIndex":4,"SeasonClaimed":524801,
"CampStep":6,"ServerCoins":500,"ServerChars":256,"GoalProgress":[1,2]})";

MetaState Migrated(std::int32_t version)
{
    MetaState state;
    FromJson("{\"Version\":" + std::to_string(version) + "," + std::string(OldSave), state);
    SaveMigration::Migrate(state);
    return state;
}

TEST(SaveMigration, BringsEveryOldSchemaUp)
{
    for (std::int32_t version = 1; version <= MetaState::CurrentVersion; ++version)
    {
        SCOPED_TRACE(version);
        const MetaState state = Migrated(version);
        EXPECT_EQ(state.Version, MetaState::CurrentVersion);
        EXPECT_EQ(state.ControlScheme, version < 4 ? 1 : 0);
        EXPECT_EQ(state.RoomSeen.size(), version < 8 ? 3u : 0u);
        EXPECT_EQ(state.Badges, version < 11 ? std::vector<std::string>{"P4"} : std::vector<std::string>{});
        EXPECT_EQ(state.SeasonClaimed, version < 11 ? 1 : 524801);
        EXPECT_EQ(state.Veteran, version < 12);
        EXPECT_EQ(state.ItemUseCounts[31], version < 12 ? 2 : 0);
        EXPECT_EQ(state.FriendStep, version < 13);
        EXPECT_EQ(state.ItemRaceUseCounts[static_cast<std::size_t>(ItemKind::Door)], version < 14 ? 1 : 0);
        EXPECT_EQ(state.ItemRaceUseCounts[static_cast<std::size_t>(ItemKind::Sled)], 0);
        EXPECT_EQ(state.NickUnverified, version < 16);
        EXPECT_EQ(state.CampStep, version < 17 ? 7 : 6);
        EXPECT_EQ(state.CampLessons, version < 17 ? 126 : version < 18 ? 62 : 0);
        EXPECT_EQ(state.ServerCoins, version < 21 ? -1 : 500);
        EXPECT_EQ(state.OpeningSong, version < 22 ? "slow-lap-home" : "fire");
        EXPECT_EQ(state.GoalProgress.size(), 16u);
        EXPECT_EQ(state.Coins, 800);

        MetaState again = state;
        SaveMigration::Migrate(again);
        EXPECT_EQ(again, state);
        MetaState read;
        FromJson(ToJson(state), read);
        EXPECT_EQ(read, state);
    }
}

TEST(EconomyReset, LeavesWhatWasWon)
{
    // Tiers 10 and 20 of the season: kept from version 11 on, claimable anew before.
    const MetaState state = Migrated(19);
    EXPECT_EQ(state.Owned, (std::vector<std::string>{"Eagle", "Lei_Flower", "Cowboy_Brown", "Glasses_Star"}));
    EXPECT_EQ(Migrated(10).Owned, (std::vector<std::string>{"Eagle", "Lei_Flower"}));
    EXPECT_EQ(state.UnlockedCharacters, 0);
    EXPECT_EQ(state.Equipped[0], "");
    EXPECT_EQ(state.EquippedTint[0], 0);
    EXPECT_EQ(Migrated(7).VehicleBy[3], "");

    MetaState dressed;
    dressed.Owned = {"Cap_Red", "Kart_Red"};
    dressed.Equipped[1] = "Cap_Red";
    dressed.EquippedTint[1] = 3;
    dressed.VehicleBy = {"Kart_Red~yol", "Ostrich", "Kart_Red"};
    dressed.FlyerBy = {"Dragon", "Balloons"};
    EconomyReset::ClearUnowned(dressed);
    EXPECT_EQ(dressed.Equipped[1], "Cap_Red");
    EXPECT_EQ(dressed.EquippedTint[1], 0);
    EXPECT_EQ(dressed.VehicleBy, (std::vector<std::string>{"Kart_Red", "", "Kart_Red"}));
    EXPECT_EQ(dressed.FlyerBy, (std::vector<std::string>{"", "Balloons"}));
}

TEST(NickRules, CleanWhatIsNoName)
{
    constexpr std::pair<std::string_view, std::string_view> cases[] = {
        {"  Ali   Veli ", "Ali Veli"},      {"Çılgın_Kor!", "ÇılgınKor"},       {"ab - cd", "ab cd"},
        {"abcdefghijk lm", "abcdefghijkl"}, {"abcdefghij klm", "abcdefghij k"}, {"🏁 𝒜", ""}};
    for (const auto& [raw, clean] : cases)
        EXPECT_EQ(Social::NickRules::Sanitize(raw), clean);
    EXPECT_TRUE(Social::NickRules::IsValid("Çılgın Kor"));
    for (const char* nick : {"", "Al", "Ali ", "Ali!", "abcdefghijklm"})
        EXPECT_FALSE(Social::NickRules::IsValid(nick)) << nick;
}
}
}
