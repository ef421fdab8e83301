/*
 * Maps a race's flags to a results mode, and a mode to the buttons of its screen. Both are plain
 * lookups without shared state; ModeFor never yields Ceremony, which still has its own row in the
 * button table.
 */
#include "Core/Results/ResultsPlan.h"

#include <array>

namespace Tornik::Core::Results::ResultsPlan
{
ResultsMode ModeFor(const Race& race)
{
    // The first flag that is set wins, so a tutorial that is also a story race stays a Tutorial.
    if (!race.Online)
        return race.Tutorial ? ResultsMode::Tutorial
               : race.Cup    ? ResultsMode::Cup
               : race.Story  ? ResultsMode::Story
                             : ResultsMode::Quick;
    if (race.PublicLobby)
        return ResultsMode::League;
    if (race.CupLobby)
        return ResultsMode::LiveCup;
    if (!race.HasSeries)
        return ResultsMode::Friendly;
    return race.SeriesDone ? ResultsMode::TournamentFinal : ResultsMode::TournamentRace;
}

ResultsButtons Buttons(ResultsMode mode, bool firstRaces)
{
    using enum ResultsAction;
    // Rows stand in the numeric order of ResultsMode, so a new mode needs its row at its own
    // index: LiveCup is 9 and takes the tenth.
    constexpr std::array<ResultsButtons, 10> byMode = {{{Map, Again},
                                                        {Again, Menu},
                                                        {Retry, Menu},
                                                        {Rematch, Menu},
                                                        {BackToRoom, Menu},
                                                        {NextRace, LeaveSeries},
                                                        {Ceremony, None},
                                                        {BackToRoom, Menu},
                                                        {Continue, None},
                                                        {CupAgain, Menu}}};
    if (mode == ResultsMode::Story && firstRaces)
        return {NextLevel, Map};
    const auto index = static_cast<std::size_t>(mode);
    // A value past the table gets the room and menu buttons instead of a read out of bounds.
    return index < byMode.size() ? byMode[index] : ResultsButtons{BackToRoom, Menu};
}
}
