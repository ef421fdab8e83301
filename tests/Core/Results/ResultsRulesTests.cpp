/*
 * Pins down the rules behind the results screen: the mode and buttons a race ends with, who earns
 * an accolade, how times are written, how many chips fit and where a skip lands. The tests pass
 * plain values and compare the answers, so none depends on another. Modes and accolades run
 * through tables, where a new rule is one more row.
 */
#include <limits>

#include <gtest/gtest.h>

#include "Core/Results/CeremonyTimeline.h"
#include "Core/Results/ChipFit.h"
#include "Core/Results/RaceAccolades.h"
#include "Core/Results/RaceTime.h"
#include "Core/Results/ResultsPlan.h"

namespace Tornik::Core::Results
{
TEST(ResultsPlan, KnowsTheRaceByItsRoomOrElseByWhatItWas)
{
    struct Case
    {
        ResultsPlan::Race Race;
        ResultsMode Mode;
        ResultsButtons Buttons;
    };
    using enum ResultsAction;
    // Several flags are set at once to fix which one wins. Offline, Tutorial beats Cup and Cup
    // beats Story; online, PublicLobby gives League even with Tutorial set, and Story is ignored.
    for (const Case& c :
         {Case{{.Story = true}, ResultsMode::Story, {Map, Again}}, Case{{}, ResultsMode::Quick, {Again, Menu}},
          Case{{.Story = true, .Cup = true}, ResultsMode::Cup, {Retry, Menu}},
          Case{{.Story = true, .Cup = true, .Tutorial = true}, ResultsMode::Tutorial, {Continue, None}},
          Case{{.Online = true, .PublicLobby = true, .Tutorial = true}, ResultsMode::League, {Rematch, Menu}},
          Case{{.Online = true, .CupLobby = true}, ResultsMode::LiveCup, {CupAgain, Menu}},
          Case{{.Online = true, .Story = true}, ResultsMode::Friendly, {BackToRoom, Menu}},
          Case{{.Online = true, .HasSeries = true}, ResultsMode::TournamentRace, {NextRace, LeaveSeries}},
          Case{
              {.Online = true, .HasSeries = true, .SeriesDone = true}, ResultsMode::TournamentFinal, {Ceremony, None}}})
    {
        EXPECT_EQ(ResultsPlan::ModeFor(c.Race), c.Mode);
        EXPECT_EQ(ResultsPlan::Buttons(c.Mode), c.Buttons);
    }
    // The second argument changes the buttons of Story; Quick keeps the pair it had above.
    EXPECT_EQ(ResultsPlan::Buttons(ResultsMode::Story, true), (ResultsButtons{NextLevel, Map}));
    EXPECT_EQ(ResultsPlan::Buttons(ResultsMode::Quick, true), (ResultsButtons{Again, Menu}));
}

TEST(RaceAccolades, GoToWhoeverIsBestAlone)
{
    using enum AccoladeKind;
    struct Case
    {
        const char* Why;
        std::vector<AccoladeStats> Runners;
        std::vector<Accolade> Accolades;
    };
    // Accolades answer by the runner's position, and {} means none. AbilitiesUsed is handed on
    // where other bests aren't: the runner with 9 is already ComboKing, so the one with 5 gets it.
    for (const Case& c :
         {Case{"a tie is nobody's", {{.HitsDealt = 3}, {.HitsDealt = 3}, {.HitsDealt = 2}}, {{}, {}, {}}},
          Case{"nobody has two, and the second best inherits nothing",
               {{.HitsDealt = 3, .ItemsUsed = 6, .HitsTaken = 1}, {.ItemsUsed = 5, .HitsTaken = 1}},
               {{TopHitter, 3}, {}}},
          Case{"least values",
               {{.BestCombo = 3}, {.PerfectLandings = 3}, {.HitsDealt = 1}},
               {{}, {PerfectLander, 3}, {}}},
          Case{"abilities come after the best",
               {{.BestCombo = 4, .AbilitiesUsed = 9}, {.AbilitiesUsed = 5}, {.AbilitiesUsed = 4}},
               {{ComboKing, 4}, {Abilities, 5}, {}}},
          Case{"untouched, where there were hits",
               {{.HitsDealt = 1, .HitsTaken = 1}, {.Finished = true}, {}},
               {{}, {Untouched, 0}, {}}},
          Case{"a peaceful race", {{.Finished = true}}, {{}}}, Case{"nobody", {}, {}}})
        EXPECT_EQ(RaceAccolades::Assign(c.Runners), c.Accolades) << c.Why;
}

TEST(RaceTime, IsReadInBothLanguages)
{
    EXPECT_EQ(RaceTime::Seconds(12.5f, false), "12,50 sn");
    EXPECT_EQ(RaceTime::Seconds(12.5f, true), "12.50 s");
    EXPECT_EQ(RaceTime::Gap(1.5f, true), "+1.50");
    // Halves are exact in a float and go to the even second: 73.5 becomes 74, but 72.5 becomes 72.
    for (const auto& [seconds, clock] :
         {std::pair(73.5f, "1:14"), {72.5f, "1:12"}, {59.5f, "1:00"}, {58.5f, "0:58"}, {-1.0f, "0:00"}})
        EXPECT_EQ(RaceTime::Clock(seconds), clock);
    EXPECT_EQ(RaceTime::Number(-1, false), "0,00");
    EXPECT_EQ(RaceTime::Number(std::numeric_limits<float>::quiet_NaN(), true), "0.00");
}

TEST(ChipFit, KeepsRoomForTheCountOfTheRest)
{
    const std::vector<float> widths = {50, 50, 50};
    // Three chips and two gaps take 3 * 50 + 2 * 10 = 170. Two chips and the count take 50 + 10 +
    // 50 + 10 + 30 = 150, which fits 169 but not 149.
    EXPECT_EQ(ChipFit::Visible(widths, 10, 170, 30), 3);
    EXPECT_EQ(ChipFit::Visible(widths, 10, 169, 30), 2);
    EXPECT_EQ(ChipFit::Visible(widths, 10, 149, 30), 1);
    // The first chip stays even where it doesn't fit.
    EXPECT_EQ(ChipFit::Visible(widths, 10, 5, 30), 1);
    EXPECT_EQ(ChipFit::Visible({}, 10, 5, 30), 0);
}

TEST(CeremonyTimeline, NobodySkipsTheChampionOrTheTablesArrows)
{
    using namespace CeremonyTimeline;
    // At 2 a skip stops at ChampionName first; at 5 it goes on to the end.
    EXPECT_EQ(SkipTarget(true, 2, CeremonyRest), ChampionName);
    EXPECT_EQ(SkipTarget(true, 5, CeremonyRest), CeremonyRest);
    EXPECT_EQ(SkipTarget(false, 1, Rest), Rest);
    EXPECT_EQ(TableRestFor(2), TableRest);
    EXPECT_FLOAT_EQ(TableRestFor(8), 2.93f);
}
}
