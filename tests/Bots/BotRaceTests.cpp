#include <array>
#include <set>

#include <gmock/gmock.h>

#include "BotField.h"
#include "Bots/BalanceReport.h"
#include "Core/Race/RaceScene.h"
#include "Core/Race/SimHash.h"
#include "HeapUse.h"
#include "PinnedRace.h"

namespace Tornik::Bots
{
namespace
{
using namespace Core;

// All there is in the game, one after the other.
TEST(BotRace, GetsTheWholeFieldThroughEverySetPiece)
{
    const auto race = BotRace(CatalogueCourse());
    std::array<float, 8> lastX{};
    std::set<int> decks;
    std::set<int> platforms;
    while (!race->Finished())
    {
        race->Step();
        for (std::size_t i = 0; i < lastX.size(); ++i)
        {
            const RunnerState& s = race->Entrants()[i].Sim->State();
            decks.insert(s.LedgeIndex < 0 ? -1 : static_cast<int>(race->Track().Ledges()[s.LedgeIndex].Kind));
            platforms.insert(std::max(s.FerryIndex, s.HangFerry));
            if (race->Tick() % 1200 == 0 && !s.Finished && race->Started())
            {
                ASSERT_GT(s.X, lastX[i]) << "runner " << i << " is stuck at tick " << race->RaceTick();
                lastX[i] = s.X;
            }
        }
    }
    // They also took the second routes and rode what there is to ride.
    EXPECT_GT(decks.size(), 20u);
    EXPECT_GT(platforms.size(), 12u);
    // Devices that race each other each play the missing players' bots, so every build must decide alike.
    EXPECT_EQ(SimHash::Hex(race->Checksum()), Tests::PinnedRace::Bots) << Tests::PinnedRace::IfMeant;
}

// Whoever takes over a race from a snapshot has fresh bots, and yet they go on as if they had run it all.
TEST(BotRace, GoesOnTheSameFromASnapshot)
{
    const auto race = BotRace(CatalogueCourse());
    RaceSnapshot snapshot;
    RaceSnapshot end;
    RaceSnapshot endOfOther;
    while (!race->Finished())
    {
        race->SaveTo(snapshot);
        for (int i = 0; i < 600; ++i)
            race->Step();
        race->SaveTo(end);

        const auto other = BotRace(race->Query().SharedProfile());
        other->LoadFrom(snapshot);
        for (int i = 0; i < 600; ++i)
            other->Step();
        other->SaveTo(endOfOther);
        ASSERT_EQ(other->Checksum(), race->Checksum()) << "from tick " << snapshot.Tick;
        ASSERT_EQ(endOfOther, end) << "from tick " << snapshot.Tick;
    }
}

TEST(BotRace, TakesNoMemoryOnceItRuns)
{
    const auto race = BotRace(CatalogueCourse());
    for (int i = 0; i < RaceSim::StartTick + 60; ++i)
        race->Step();
    const int before = Tests::HeapUse();
    while (!race->Finished())
        race->Step();
    EXPECT_EQ(Tests::HeapUse(), before);
}

TEST(BotRace, IsWonByTheBetterBots)
{
    const std::array profiles = {BotProfile::Easy(), BotProfile::Hard(), BotProfile::Medium()};
    const auto bot = [&](std::int32_t entrant, std::uint32_t seed)
    { return std::make_shared<BotInput>(profiles[entrant], seed + entrant); };
    const BalanceReport report =
        BalanceReport::Run({.Track = CatalogueCourse(0, 50), .Races = 12, .Entrants = 3, .Inputs = bot});
    const auto& finish = report.AverageFinishByEntrant;
    EXPECT_LT(finish[1], finish[2]);
    EXPECT_LT(finish[2], finish[0]);
    EXPECT_GT(report.WinsByEntrant[1], report.WinsByEntrant[0]);
    EXPECT_EQ(report.Stuck, 0);
}
}
}
