#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Items/ItemPool.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Wallet/Wallet.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Meta;

namespace
{
constexpr std::int64_t Day = 86'400;
constexpr std::int64_t Installed = 1'800'000'000;
}

TEST(Camp, EachLessonPaysOnceInWhateverOrder)
{
    MetaState state;
    Wallet wallet;
    EXPECT_EQ(Camp::Pass(state, CampStep::Intro, wallet), 0);
    EXPECT_EQ(state.CampStep, 1);
    struct Case
    {
        CampStep Step;
        std::int32_t Coins;
        std::int32_t Next;
    };
    for (const Case& c : {Case{CampStep::Duck, 10, 1},
                          {CampStep::Slam, 10, 1},
                          {CampStep::Jump, 10, 4},
                          {CampStep::Jump, 0, 4},
                          {CampStep::Vault, 0, 4},
                          {CampStep::Mixed, 10, 4},
                          {CampStep::Box, 10, 5},
                          {CampStep::Dodge, 10, 6},
                          {CampStep::Skill, 10, 8}})
    {
        EXPECT_EQ(Camp::Pass(state, c.Step, wallet), c.Coins) << static_cast<int>(c.Step);
        EXPECT_EQ(state.CampStep, c.Next) << static_cast<int>(c.Step);
    }
    EXPECT_EQ(wallet.Coins(), 70);
    EXPECT_TRUE(Camp::AllLessons(state));
    EXPECT_TRUE(Camp::Finish(state));
    EXPECT_FALSE(Camp::Finish(state));
    EXPECT_TRUE(ProfileBadges::Has(state, "K1"));
    EXPECT_EQ(ItemAlbum::RaceUses(state, ItemKind::Boost), 1);
}

TEST(Camp, WarmsUpOnTheTwoDaysAfterTheInstall)
{
    MetaState state;
    state.CampDone = true;
    state.InstallUnix = Installed;
    for (const auto& [day, due] : {std::pair{0, false}, {1, true}, {2, true}, {3, false}})
    {
        EXPECT_EQ(Camp::WarmupDue(state, Installed + day * Day + 5), due) << day;
        Camp::MarkWarmup(state, Installed + day * Day + 5);
        EXPECT_FALSE(Camp::WarmupDue(state, Installed + day * Day + 6)) << day;
    }

    // Whoever has the moves already needs none.
    for (const auto& [move, times] : {std::pair{MoveKind::Jump, 20}, {MoveKind::Slide, 8}, {MoveKind::Slam, 5}})
        for (int time = 0; time < times; ++time)
        {
            EXPECT_FALSE(Camp::MasteryHigh(state)) << PlayerMastery::NameOf(move) << " " << time;
            PlayerMastery::Record(state, move);
        }
    EXPECT_TRUE(Camp::MasteryHigh(state));
}

TEST(Camp, RunsOnlyStepsThatExist)
{
    EXPECT_EQ(Camp::RequestStep(10), CampStep::Vault);
    EXPECT_EQ(Camp::RequestStep(9), CampStep::Mixed);
    EXPECT_EQ(Camp::RequestStep(-3), CampStep::Intro);
    EXPECT_EQ(Camp::LessonStep(0), CampStep::Jump);
    EXPECT_EQ(Camp::SkipChoiceId(true, false, 3), "skip-camp3");
    EXPECT_EQ(Camp::SkipChoiceId(false, true, 5), "skip-guided");
}

TEST(FirstLaunch, OffersTheCampToWhoNeverRaced)
{
    MetaState state;
    EXPECT_TRUE(FirstLaunch::NeedsName(state));
    EXPECT_TRUE(FirstLaunch::WaitForCloud(state, false, 4.9f));
    EXPECT_FALSE(FirstLaunch::WaitForCloud(state, false, 5));
    EXPECT_TRUE(FirstLaunch::HomeCampMode(state, true, true));
    EXPECT_FALSE(FirstLaunch::HomeCampMode(state, true, false));
    EXPECT_FALSE(FirstLaunch::RevealDue(state, true, true));
    state.RacesPlayed = 1;
    EXPECT_FALSE(FirstLaunch::HomeCampMode(state, true, true));
    EXPECT_TRUE(FirstLaunch::RevealDue(state, true, true));
}

TEST(FirstSteps, PayOnceAndAskForAFriendOnTheSecondDay)
{
    MetaState state;
    state.InstallUnix = Installed;
    EXPECT_EQ(FirstSteps::Next(state, Installed), FirstStep::FirstRace);
    state.RacesPlayed = 3;
    EXPECT_FALSE(FirstSteps::RoadActive(state, Installed + Day - 1));
    EXPECT_EQ(FirstSteps::Next(state, Installed + Day), FirstStep::AddFriend);
    EXPECT_FALSE(FirstSteps::RoadActive(state, Installed + 7 * Day));
    EXPECT_EQ(FirstSteps::Next(state, {}), FirstStep::AddFriend);

    state.FriendStep = true;
    Wallet wallet;
    std::vector<RewardGrant> grants;
    EXPECT_EQ(FirstSteps::GrantCompleted(state, wallet, grants), 200);
    EXPECT_EQ(FirstSteps::GrantCompleted(state, wallet, grants), 0);
    EXPECT_EQ(wallet.Coins(), 200);
    std::vector<std::string> keys;
    for (const RewardGrant& grant : grants)
        keys.push_back(grant.Kind + " " + grant.Key);
    EXPECT_THAT(keys, testing::ElementsAre("first_steps 0", "first_steps 1", "first_steps 2", "first_steps 3"));
}

TEST(ItemAlbum, PaysForEveryPoolItemAndForEachWorldsOwn)
{
    MetaState state;
    Wallet wallet;
    EXPECT_FALSE(ItemAlbum::TryWorldReward(state, ItemKind::Sled, wallet)) << "not used yet";
    EXPECT_TRUE(ItemAlbum::RecordRaceUse(state, ItemKind::Sled));
    EXPECT_FALSE(ItemAlbum::RecordRaceUse(state, ItemKind::Sled));
    EXPECT_TRUE(ItemAlbum::TryWorldReward(state, ItemKind::Sled, wallet));
    EXPECT_FALSE(ItemAlbum::TryWorldReward(state, ItemKind::Sled, wallet));
    for (const ItemKind item : ItemPool::Order)
    {
        EXPECT_FALSE(ItemAlbum::TryReward(state, wallet));
        ItemAlbum::RecordRaceUse(state, item);
        EXPECT_FALSE(ItemAlbum::TryWorldReward(state, item, wallet));
    }
    EXPECT_TRUE(ItemAlbum::TryReward(state, wallet));
    EXPECT_FALSE(ItemAlbum::TryReward(state, wallet));
    EXPECT_EQ(wallet.Coins(), 350);
    ItemAlbum::RecordDodge(state, static_cast<ItemKind>(31));
    EXPECT_EQ(state.DodgedItemMask, 0);
}

TEST(ItemInfo, TellsEveryItemWithItsNumbers)
{
    const ItemTuning tuning;
    for (int i = 1; i <= static_cast<int>(ItemKind::Door); ++i)
    {
        const auto item = static_cast<ItemKind>(i);
        const ItemInfo& info = ItemInfo::Of(item);
        EXPECT_NE(info.What.find(info.Key), std::string_view::npos) << i;
        const auto args = ItemInfo::EffectArgs(item, tuning, true);
        for (std::size_t n = 0; n < args.size(); ++n)
            EXPECT_FALSE(args[n].empty() && info.Effect.find("{" + std::to_string(n) + "}") != std::string_view::npos)
                << info.Effect;
    }
    EXPECT_THAT(ItemInfo::EffectArgs(ItemKind::Swap, tuning, true), testing::ElementsAre("4", "30", "0,5"));
    EXPECT_EQ(ItemInfo::Format(2.004f, false), "2");
    EXPECT_EQ(ItemInfo::Format(2.006f, false), "2.01");
    EXPECT_EQ(ItemInfo::Source(ItemKind::Boost), ItemSource::Starter);
    EXPECT_EQ(ItemInfo::Source(ItemKind::Rock), ItemSource::Pool);
    EXPECT_EQ(ItemInfo::Source(ItemKind::Sled), ItemSource::World);
    EXPECT_TRUE(ItemInfo::Of(static_cast<ItemKind>(99)).What.empty());
}
