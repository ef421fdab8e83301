#pragma once

#include <cstdint>
#include <string>

#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI
{
// A world as the story map shows it: to race through it, or to choose the track of an online room, which knows no stars
// and no locked levels. Every question reads the save anew.
struct StoryPlace
{
    enum class Mode : std::uint8_t
    {
        Story,
        LobbyTrack
    };

    Mode For = Mode::Story;
    std::int32_t World = 0;

    [[nodiscard]] bool IsStory() const { return For == Mode::Story; }
    [[nodiscard]] bool IsOpen() const; // the world
    [[nodiscard]] bool NodeOpen(std::int32_t level) const;
    [[nodiscard]] std::int32_t Selectable(std::int32_t level) const;
    [[nodiscard]] std::int32_t DefaultLevel() const;
    [[nodiscard]] std::int32_t CurrentLevelShown() const; // the next to be won; 0: none
    [[nodiscard]] std::int32_t Stars(std::int32_t level) const;

    [[nodiscard]] const Track::WorldDefinition* Definition() const { return DefinitionOf(World); }
    [[nodiscard]] const Track::WorldDefinition* Next() const { return DefinitionOf(World + 1); }
    [[nodiscard]] const Track::LevelDefinition* Level(std::int32_t level) const;

    [[nodiscard]] static std::int32_t Worlds(); // at least 1
    // None for a world that isn't there.
    [[nodiscard]] static const Track::WorldDefinition* DefinitionOf(std::int32_t world);
};
}
