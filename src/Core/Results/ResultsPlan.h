#pragma once

#include <cstdint>

// Which results a race leads to, and where one can go from them.
namespace Tornik::Core::Results
{
enum class ResultsMode : std::uint8_t
{
    Story = 0,
    Quick = 1,
    Cup = 2, // the time trial of the week
    League = 3,
    Friendly = 4,
    TournamentRace = 5,
    TournamentFinal = 6,
    Ceremony = 7, // after TournamentFinal, on the same screen
    Tutorial = 8,
    LiveCup = 9
};

enum class ResultsAction : std::uint8_t
{
    None = 0,
    Map = 1,
    Again = 2,
    Retry = 3,
    Menu = 4,
    Rematch = 5,
    BackToRoom = 6,
    NextRace = 7, // of the series, by way of its table
    LeaveSeries = 8,
    Ceremony = 9,
    Continue = 10,
    NextLevel = 11,
    CupAgain = 12
};

struct ResultsButtons
{
    ResultsAction Primary = ResultsAction::None;
    ResultsAction Secondary = ResultsAction::None; // None: there is only one

    bool operator==(const ResultsButtons&) const = default;
};

namespace ResultsPlan
{
struct Race
{
    bool Online = false; // what stands below the online line counts offline only
    bool PublicLobby = false;
    bool CupLobby = false;
    bool HasSeries = false;
    bool SeriesDone = false;

    bool Story = false;
    bool Cup = false;
    bool Tutorial = false;
};
[[nodiscard]] ResultsMode ModeFor(const Race& race);

// Who has hardly raced yet is led on to the next level at once.
[[nodiscard]] ResultsButtons Buttons(ResultsMode mode, bool firstRaces = false);
[[nodiscard]] constexpr bool OffersReplay(ResultsMode mode)
{
    return mode <= ResultsMode::Cup;
}
[[nodiscard]] constexpr bool IsTournament(ResultsMode mode)
{
    return mode == ResultsMode::TournamentRace || mode == ResultsMode::TournamentFinal;
}
// Rows end with points instead of the way behind the winner.
[[nodiscard]] constexpr bool ShowsPoints(ResultsMode mode)
{
    return mode == ResultsMode::League || mode == ResultsMode::LiveCup || mode == ResultsMode::Ceremony ||
           IsTournament(mode);
}
}
}
