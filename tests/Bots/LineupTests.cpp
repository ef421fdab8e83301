/*
 * Checks how bot skill and the line-up of an online race are worked out. Profiles are blended from
 * a level; elements and entrants follow from the number of humans and the lists or match settings
 * given. Odd input must still yield a usable line-up.
 */
#include <gmock/gmock.h>

#include "Bots/OnlineLineup.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;
using testing::ElementsAre;

TEST(BotProfile, BlendsTheThreePresetsByLevel)
{
    // Names differ between a blend and its preset, so they are cleared before comparing.
    const auto unnamed = [](BotProfile profile)
    {
        profile.Name.clear();
        return profile;
    };
    // Levels are held to 0 to 100, so -5 counts as Easy and 250 as Hard.
    EXPECT_EQ(unnamed(BotProfile::ForLevel(-5)), unnamed(BotProfile::Easy()));
    EXPECT_EQ(unnamed(BotProfile::ForLevel(50)), unnamed(BotProfile::Medium()));
    EXPECT_EQ(unnamed(BotProfile::ForLevel(250)), unnamed(BotProfile::Hard()));
    EXPECT_EQ(BotProfile::ForLevel(250).Name, "Lv100");

    const BotProfile hard = BotProfile::Hard();
    EXPECT_EQ(hard.Name, "Zor");
    EXPECT_EQ(hard.LookaheadSeconds, 0.8f);
    EXPECT_EQ(hard.SavusChance, 0.75f);
    EXPECT_EQ(hard.SpeedMultiplier, 1);
    EXPECT_EQ(BotProfile::ForLevel(25).MissChance, 0.1f);
    EXPECT_EQ(BotProfile::ForLevel(25).MaxReactionDelayTicks, 7);
}

// The lists come from a backend message, so they may be short or hold anything.
TEST(OnlineLineup, GivesEveryoneAnElement)
{
    const auto elements = [](std::int32_t humans, std::vector<std::int32_t> chosen, std::vector<std::int32_t> wanted)
    {
        std::vector<int> numbers;
        for (const Element element : OnlineLineup::Elements(humans, 6, chosen, wanted))
            numbers.push_back(static_cast<int>(element));
        return numbers;
    };
    EXPECT_THAT(elements(2, {1, 1}, {}), ElementsAre(1, 1, 0, 2, 3, 4));
    // 99 and -7 are brought into 0 to 9; the third player chose nothing and gets 2, and the bots
    // take the lowest ones left: 1, 3, 4.
    EXPECT_THAT(elements(3, {99, -7}, {}), ElementsAre(9, 0, 2, 1, 3, 4));
    // Of the wanted ones 7 and 8 are used; 5 and the second 7 are taken already and 12 is out of
    // range, so 0, 1 and 2 fill in.
    EXPECT_THAT(elements(1, {5}, {7, 5, 12, 7, 8}), ElementsAre(5, 7, 0, 1, 2, 8));
}

struct Online
{
    explicit Online(const Modes::MatchConfig& match, std::int32_t humans)
    {
        const auto track =
            std::make_shared<const TrackProfile>(TrackProfile::Build(std::vector<SegmentSpec>{SegmentSpec::Flat(50)}));
        // Every human seat falls back to the bot input it is offered, so no real player is needed.
        const OnlineLineup::HumanSeats seats = {.Count = humans,
                                                .Player = 1,
                                                .Elements = {},
                                                .Input = [](std::int32_t, std::shared_ptr<BotInput> fallback)
                                                { return fallback; }};
        Entrants = OnlineLineup::Build(track, {}, seats, match, 9,
                                       [](std::int32_t seat) { return "S" + std::to_string(seat); });
        for (const RaceEntrant& entrant : Entrants)
            Names.push_back(entrant.Name);
    }
    std::vector<RaceEntrant> Entrants;
    std::vector<std::string> Names;
};

TEST(OnlineLineup, FillsTheSeatsThatPlayersLeave)
{
    const Online online(Modes::MatchConfig::Friendly(6, Modes::SeatFill::Bot, Modes::BotSkill::Medium), 2);
    EXPECT_THAT(online.Names,
                ElementsAre("S0", "S1", "S2 · Zor bot", "S3 · Orta bot", "S4 · Kolay bot", "S5 · Zor bot"));
    for (std::size_t i = 0; i < online.Entrants.size(); ++i)
    {
        EXPECT_EQ(online.Entrants[i].IsPlayer, i == 1);
        EXPECT_EQ(online.Entrants[i].CountsForFinish, i < 2);
    }

    Modes::MatchConfig hidden = Modes::MatchConfig::Friendly(4, Modes::SeatFill::Bot, Modes::BotSkill::Hard);
    // With levels given, the names no longer tell who is a bot.
    hidden.BotLevels = {30};
    EXPECT_THAT(Online(hidden, 1).Names, ElementsAre("S0", "S1", "S2", "S3"));

    // A league race leaves empty seats out, and the count is held to 1 to 8.
    EXPECT_EQ(Online(Modes::MatchConfig::League(), 3).Entrants.size(), 3u);
    EXPECT_EQ(Online(Modes::MatchConfig::League(), 1'000'000).Entrants.size(), 8u);
    EXPECT_EQ(Online(Modes::MatchConfig::League(), -3).Entrants.size(), 1u);
}
}
}
