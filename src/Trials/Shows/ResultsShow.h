#pragma once

#include <string>

// Results of races that nobody ran, to be looked at: "results KIND PLACE RUNNERS WORLD" with the kind's number, such as
// "results 3 1 4" for a won league race of four in the first world; " table" after a series' race (5) opens its
// standings, " card" the card of whoever came last, " clan" makes it a clan's race, " double" offers an ad. What the
// backend or a room says is made up, too.
namespace Tornik::UI
{
class ResultsScreen;
}
namespace Tornik::UI::ResultsShow
{
bool Prepare(const std::string& command); // the session, as after such a race. Whether the command asked for it
void Open(ResultsScreen& screen, const std::string& command); // what else it asked for
}
