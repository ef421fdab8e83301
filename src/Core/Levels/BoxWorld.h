#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Core/Levels/CardBoxes.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Levels/PieceList.h"

namespace Tornik::Core
{
// How the fork boxes of a level divide attack and defense between ground and air.
enum class ForkMapping : std::uint8_t
{
    Fixed,   // defense on the ground, attack in the air
    Context, // reversed inside the middle feast zone only
    Reversed
};

// One story world as its authors wrote it: ten levels made of named scenes, and what steers the item boxes on them.
struct BoxWorld
{
    using Scene = std::span<const std::string_view>;

    static constexpr int LevelCount = LevelRef::LevelsPerWorld;

    int World;                                             // number of the world in the story
    std::string_view Key;                                  // lower case
    std::string_view Name;                                 // as shown
    std::array<std::string_view, LevelCount + 1> Chapters; // by level number; entry 0 is empty
    std::array<float, LevelCount> TargetSeconds;           // race time that a level aims at
    std::array<std::span<const Scene>, LevelCount> Levels; // the scenes of levels 1 to 10
    std::span<const std::string_view> HardBeats;           // name prefixes; a box before such a piece defends
    std::span<const std::string_view> OpenBeats;           // a box before such a piece attacks
    std::span<const CardBoxes> Cards;
    std::array<ForkMapping, LevelCount> Mapping{};

    // Levels beyond either end of the world are its first or last one.
    [[nodiscard]] PieceList Scenes(int level) const;
    [[nodiscard]] ForkMapping MappingOf(int level) const;
    [[nodiscard]] std::string ChapterName(int level) const;

    [[nodiscard]] bool IsHardBeat(std::string_view piece) const { return StartsWithAny(piece, HardBeats); }
    [[nodiscard]] bool IsOpenBeat(std::string_view piece) const { return StartsWithAny(piece, OpenBeats); }

    // The finished track of a level: its scenes between opening and finale, with item boxes placed and typed. That
    // weighs hundreds of trial tracks, so the game loads what BuildTracks has written.
    [[nodiscard]] PieceList Pieces(int level) const;
    [[nodiscard]] PieceList PiecesWith(int level, ForkMapping mapping) const;
};
}
