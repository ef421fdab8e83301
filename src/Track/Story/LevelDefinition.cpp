/*
 * Sets a level's texts, track, difficulty and speaker together; a look given by SetBiome stays as
 * it is.
 */
#include "Track/Story/LevelDefinition.h"

namespace Tornik::Track
{
void LevelDefinition::Configure(std::string title, std::shared_ptr<const TrackDefinition> track,
                                LevelDifficulty difficulty, Core::Element speaker, std::string introLine)
{
    _title = std::move(title);
    _track = std::move(track);
    _difficulty = difficulty;
    _speaker = speaker;
    _introLine = std::move(introLine);
}
}
