#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Text.h"
#include "Core/Meta/Story/PlaceInfo.h"
#include "Core/Meta/Story/StoryMapLayout.h"

using namespace Tornik;
using namespace Tornik::Core::Meta;

TEST(StoryMapLayout, PlacesNodesOnTheRoad)
{
    using namespace StoryMapLayout;
    struct Case
    {
        std::int32_t World;
        std::int32_t Level;
        float Y;
    };
    for (const auto& [world, level, y] : {Case{0, 1, 700},
                                          {0, 10, 500},
                                          {2, 1, 668},
                                          {3, 8, 562.4f},
                                          {-1, 1, 700},
                                          {7, 10, 510},
                                          {0, 0, 700},
                                          {0, -2147483647, 700},
                                          {0, 11, 500}})
        EXPECT_FLOAT_EQ(NodeY(world, level), y) << world << " " << level;

    const Road road = Points(0);
    EXPECT_EQ(road[2], (Point{350, 612}));
    EXPECT_EQ(road[18], (Point{2750, 616}));
    EXPECT_EQ(RidgeAt(road, -5), 730);
    EXPECT_EQ(RidgeAt(road, 5000), 620);
    for (std::int32_t level = 1; level <= 10; ++level)
        EXPECT_NEAR(RidgeAt(road, NodeX(level)), NodeY(0, level), 0.05f);
}

TEST(PlaceInfo, EveryLevelHasACardThatFitsItsSheet)
{
    std::set<std::string_view> countries;
    for (std::int32_t world = 0; world < PlaceInfo::WorldCount; ++world)
        for (std::int32_t level = 1; level <= PlaceInfo::LevelCount; ++level)
        {
            const PlaceCard* card = PlaceInfo::TryGet(world, level);
            ASSERT_TRUE(card) << world << " " << level;
            SCOPED_TRACE(card->Title);
            EXPECT_LE(Text::Length16(card->Fact), PlaceInfo::MaxFactLength);
            EXPECT_THAT(card->Landmarks.size(), testing::AllOf(testing::Ge(2u), testing::Le(5u)));
            for (const Landmark& landmark : card->Landmarks)
                EXPECT_LE(Text::Length16(landmark.Note), PlaceInfo::MaxNoteLength) << landmark.Name;
            for (const std::string_view text : {card->Place, card->Region, card->Fact, card->History, card->Geography})
                EXPECT_FALSE(text.empty());
            countries.insert(card->Countries.begin(), card->Countries.end());
        }
    EXPECT_THAT(countries,
                testing::ElementsAre("AT", "CH", "ES", "FI", "FR", "GR", "HR", "IS", "IT", "NO", "SE", "TR"));
    EXPECT_EQ(PlaceInfo::TryGet(4, 10)->Title, "Kız Kulesi");
    EXPECT_EQ(PlaceInfo::TryGet(2, 1)->Title, "Málaga");
    for (const auto& [world, level] : {std::pair{0, 0}, {0, 11}, {5, 1}, {-1, 1}})
        EXPECT_FALSE(PlaceInfo::TryGet(world, level)) << world << " " << level;
}
