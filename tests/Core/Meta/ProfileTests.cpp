#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Core/Meta/Profile/ProfileBadgeCatalog.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Meta/Save/MetaState.h"

using namespace Tornik::Core::Meta;
using testing::ElementsAre;

TEST(ProfileBadges, ReadsItsIdsAndNothingElse)
{
    EXPECT_EQ(ProfileBadges::Parse("L3.5"), (BadgeInfo{BadgeKind::SeasonLeague, 3, 5}));
    EXPECT_EQ(ProfileBadges::Parse("W2"), (BadgeInfo{BadgeKind::WorldStars, 2, 0}));
    EXPECT_EQ(ProfileBadges::Parse("E123456.7890"), (BadgeInfo{BadgeKind::Elite, 123456, 7890}));
    EXPECT_EQ(ProfileBadges::Parse("Y10"), (BadgeInfo{BadgeKind::Invite, 10, 0}));
    for (const char* id : {"", "L3", "L3.", "L3.5.1", "W2.1", "W", "W1234567", "C12.12345", "Y5", "Y01", "R2", "X1",
                           "W-1", "W 1", "w1", "!"})
        EXPECT_EQ(ProfileBadges::Parse(id), BadgeInfo()) << id;
}

TEST(ProfileBadges, OrdersByWorth)
{
    const std::vector<std::string> ids = {"C5.2", "C9.1", "E3.40", "L2.4", "L7.3", "V100", "W0", "V100", "nonsense"};
    EXPECT_THAT(ProfileBadges::ByWorth(ids), ElementsAre("E3.40", "C9.1", "C5.2", "L2.4", "L7.3", "W0", "V100"));
}

TEST(ProfileBadges, GrantsWhatTheCountersHaveEarnedOnce)
{
    MetaState state;
    state.TotalWins = 100;
    state.FriendlyCups = 1;
    state.WorldTrophies = 2;
    state.Owned = {"Founder", "Invite_Title"};
    for (std::int32_t level = 1; level <= 10; ++level)
        state.SetStars(0, level, 3);
    EXPECT_EQ(ProfileBadges::Evaluate(state, 5), 7);
    EXPECT_THAT(state.Badges, ElementsAre("W0", "T1", "F1", "V10", "V100", "R1", "Y10"));
    EXPECT_EQ(ProfileBadges::Evaluate(state, 5), 0);
    EXPECT_FALSE(ProfileBadges::GrantSeasonLeague(state, 3, -1));
}

TEST(ProfileBadges, ShowsThePinnedOnesFirst)
{
    MetaState state;
    state.Badges = {"V10", "W0", "E1.5", "L4.2", "L9.1"};
    const std::vector<std::string> wanted = {"V10", "not mine", "V10"};
    ProfileBadges::Pin(state, wanted, false);
    EXPECT_THAT(ProfileBadges::Showcase(state), ElementsAre("V10", "E1.5", "L4.2"));
    ProfileBadges::Pin(state, wanted, true);
    EXPECT_THAT(ProfileBadges::Showcase(state), ElementsAre("V10"));
    ProfileBadges::Pin(state, {}, true);
    EXPECT_THAT(ProfileBadges::Showcase(state), ElementsAre());
    ProfileBadges::Pin(state, state.Badges, true);
    EXPECT_THAT(state.PinnedBadges, ElementsAre("V10", "W0", "E1.5"));

    EXPECT_EQ(ProfileBadges::FrameLeague(state), 1) << "the later season counts, not the better league";
    state.Owned = {"Invite_Frame"};
    EXPECT_EQ(ProfileBadges::FrameLeague(state), 6);
    EXPECT_EQ(ProfileBadges::FrameLeague(MetaState()), -1);
}

TEST(ProfileTitles, ComeFromBadges)
{
    const auto kindOf = [](std::string_view id) { return ProfileTitles::FromBadge(id).value_or(ProfileTitle()).Kind; };
    const std::pair<const char*, TitleKind> cases[] = {
        {"L3.4", TitleKind::Racer},
        {"L3.5", TitleKind::Elite},
        {"E0.99", TitleKind::Elite},
        {"F1", TitleKind::Racer},
        {"F50", TitleKind::TournamentMaster},
        {"V10", TitleKind::Racer},
        {"V100", TitleKind::Veteran},
        {"V500", TitleKind::Legend},
        {"C4.2", TitleKind::Racer},
        {"C4.1", TitleKind::CupChampion},
        {"Y1", TitleKind::Racer},
        {"Y10", TitleKind::Pathfinder},
        {"T1", TitleKind::Racer},
        {"R1", TitleKind::Founder},
        {"", TitleKind::Racer},
    };
    for (const auto& [id, kind] : cases)
        EXPECT_EQ(kindOf(id), kind) << id;
    EXPECT_EQ(ProfileTitles::FromBadge("W3"), (ProfileTitle{TitleKind::WorldMaster, 3}));
    EXPECT_EQ(ProfileTitles::FromBadge("Q1"), (ProfileTitle{TitleKind::SeasonPremium, 2})) << "season 1 wears world 2";
}

TEST(ProfileTitles, ALaterBadgeTakesThePlaceOfAnEarlierOne)
{
    MetaState state;
    state.Badges = {"E5.7", "W1", "L8.6"};
    EXPECT_THAT(ProfileTitles::Earned(state), ElementsAre("", "L8.6", "W1"));
    EXPECT_TRUE(ProfileTitles::TrySet(state, "W1"));
    EXPECT_FALSE(ProfileTitles::TrySet(state, "V100"));
    EXPECT_EQ(ProfileTitles::Current(state), "W1");
    std::erase(state.Badges, "W1");
    EXPECT_EQ(ProfileTitles::Current(state), "");
}

TEST(ProfileBadgeCatalog, ListsWhatIsOwnedAndWhatCanBeWon)
{
    const auto rows = [](const std::vector<BadgeEntry>& list)
    {
        std::vector<std::string> texts;
        for (const BadgeEntry& entry : list)
            texts.push_back(
                (entry.Owned ? "+" : "") + entry.Id +
                (entry.Need > 0 ? " " + std::to_string(entry.Have) + "/" + std::to_string(entry.Need) : ""));
        return texts;
    };
    MetaState state;
    EXPECT_THAT(rows(ProfileBadgeCatalog::Titles(state, 2)),
                ElementsAre("+", "W0 0/30", "W1 0/30", "V100 0/100", "V500 0/500", "F10 0/10", "C0.1", "E0.1"));

    state.Badges = {"V10"};
    state.TotalWins = 12;
    state.Rating = 1400;
    EXPECT_THAT(rows(ProfileBadgeCatalog::Badges(state, 1, 6)),
                ElementsAre("+V10", "T0", "W0 0/30", "V100 12/100", "F1 0/1", "L6.2", "P6", "C0.1", "E0.1"));
    state.Badges = {"V10", "V100", "V500", "F1", "F10", "F50", "C3.2", "E4.9", "T0", "W0"};
    EXPECT_THAT(rows(ProfileBadgeCatalog::Badges(state, 1, -1)), testing::SizeIs(state.Badges.size()));
}

TEST(ProfileCard, IsFilledFromTheSave)
{
    MetaState state;
    state.Stars = {3, -5, 2};
    state.Badges = {"L2.3"};
    state.Rating = 1750;
    const ProfileCard card = ProfileCard::Own(state, 12);
    EXPECT_EQ(card.StoryStars, 5);
    EXPECT_EQ(card.Friends, 12);
    EXPECT_EQ(card.League(), 3);
    EXPECT_EQ(card.FrameLeague, 3);
    EXPECT_THAT(card.Showcase, ElementsAre("L2.3"));
}
