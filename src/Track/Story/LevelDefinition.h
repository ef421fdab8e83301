/*
 * Keeps the data of one level, written through Configure and SetBiome, which may come in either
 * order as they touch different fields. The track is shared and can't be changed from here. Texts
 * and pointers are handed out as references into the level, so they last no longer than it does
 * and show later changes.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Race/Element.h"
#include "Track/Look/BiomeProfilePtr.h"
#include "Track/Story/TrackDefinition.h"

namespace Tornik::Track
{
enum class LevelDifficulty : std::int32_t
{
    Intro,
    Easy,
    Medium,
    Hard,
    Final // against the world's rival
};

// One level of the story.
class LevelDefinition
{
public:
    [[nodiscard]] const std::string& Title() const { return _title; }
    [[nodiscard]] const std::shared_ptr<const TrackDefinition>& Track() const { return _track; } // may be none
    [[nodiscard]] LevelDifficulty Difficulty() const { return _difficulty; }
    [[nodiscard]] Core::Element Speaker() const { return _speaker; } // of the intro line
    [[nodiscard]] const std::string& IntroLine() const { return _introLine; }
    [[nodiscard]] const BiomeProfilePtr& Biome() const { return _biome; } // its own look; none: the world's

    void Configure(std::string title, std::shared_ptr<const TrackDefinition> track, LevelDifficulty difficulty,
                   Core::Element speaker, std::string introLine);
    void SetBiome(BiomeProfilePtr look) { _biome = std::move(look); }

private:
    // Until Configure is called, a level has this title, is easy and has neither track nor intro
    // line.
    std::string _title = "Seviye";
    std::shared_ptr<const TrackDefinition> _track;
    LevelDifficulty _difficulty = LevelDifficulty::Easy;
    Core::Element _speaker = Core::Element::Fire;
    std::string _introLine;
    BiomeProfilePtr _biome;
};
}
