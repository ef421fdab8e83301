#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "Core/Levels/LevelRef.h"

namespace Tornik::Core::Meta
{
struct Landmark
{
    std::string_view Name;
    std::string_view Note;
};

// What the story map tells about the real place of a level. Turkish texts, translated where they are shown.
struct PlaceCard
{
    std::string_view Title;
    std::string_view Place; // in its own language; never translated
    std::string_view Region;
    std::vector<std::string_view> Countries; // ISO 3166-1, two letters
    std::string_view Fact;
    std::string_view History;
    std::string_view Geography;
    std::vector<Landmark> Landmarks; // seen along the level
};

namespace PlaceInfo
{
constexpr std::int32_t WorldCount = 5;
constexpr std::int32_t LevelCount = LevelRef::LevelsPerWorld;
constexpr std::int32_t MaxFactLength = 90;
constexpr std::int32_t MaxNoteLength = 80;

[[nodiscard]] constexpr bool Enabled(std::int32_t world)
{
    return world >= 0 && world < WorldCount;
}
[[nodiscard]] std::span<const PlaceCard>
Cards(std::int32_t world); // in the order of the levels; none without the world
[[nodiscard]] const PlaceCard* TryGet(std::int32_t world, std::int32_t level); // null without a card

// The cards by world.
[[nodiscard]] std::span<const PlaceCard> Alpler();
[[nodiscard]] std::span<const PlaceCard> Kuzey();
[[nodiscard]] std::span<const PlaceCard> Akdeniz();
[[nodiscard]] std::span<const PlaceCard> Izlanda();
[[nodiscard]] std::span<const PlaceCard> Istanbul();
}
}
