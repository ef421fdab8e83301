// Writes the tracks of all story levels as JSON, for a server that checks races: ServerLevels > levels.json
#include <cstdio>

#include "Base/Log.h"
#include "Track/Story/ServerLevelsJson.h"
#include "Track/Story/StoryCatalog.h"

int main()
{
    const std::string levels = Tornik::Track::ServerLevelsJson::Build(Tornik::Track::StoryCatalog::OfTheGame());
    std::fputs(levels.c_str(), stdout);
    return Tornik::Log::ErrorCount() > 0 ? 1 : 0; // a level without a track would pass any race
}
