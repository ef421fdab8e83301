#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Core/Levels/BoxWorld.h"
#include "Core/Levels/PieceList.h"

// Turns a level's scenes into its finished piece list: opening and finale around them, item boxes at well-seen places
// in between, and a type for every box. This is authoring: it builds whole profiles for every candidate it weighs.
namespace Tornik::Core::LevelScript
{
inline constexpr float StripLookahead = 60;   // how far ahead a box looks for the beat that decides its type
inline constexpr float CalmMaxMeters = 79.5f; // longest step between two stations
inline constexpr float CalmTarget = 68;       // longest comfortable step where something slows the runners
inline constexpr float FeastSpan = 150;       // length of a stretch with many boxes
inline constexpr float FeastTarget = 50;      // station spacing inside it
inline constexpr float FinalForkFromEnd = 109;
inline constexpr float SpotOffset = 1.25f;   // from the centre of a fork to its ground box
inline constexpr float RedPerBlue = 0.667f;  // most attack stations per defense station
inline constexpr float BoxEvery = 88;        // longest box spacing of the plain builder
inline constexpr float ContextBoxAfter = 45; // the same before a piece that wants a box

// A piece that the catalogue lacks raises an ArgumentError.
[[nodiscard]] PieceList BuildV5(const BoxWorld& world, const PieceList& beats, ForkMapping mapping);
// The plain builder: an untyped box wherever the spacing runs out.
[[nodiscard]] PieceList Build(const PieceList& beats, float boxEvery = BoxEvery, float contextAfter = ContextBoxAfter);

// Which world's set pieces a piece belongs to, by its name.
[[nodiscard]] bool IsAlpsCard(std::string_view piece);
[[nodiscard]] bool IsKisCard(std::string_view piece);
[[nodiscard]] bool IsSahilCard(std::string_view piece);
[[nodiscard]] bool IsVolkanCard(std::string_view piece);
[[nodiscard]] bool IsIzlandaCard(std::string_view piece);
[[nodiscard]] bool IsKuzeyCard(std::string_view piece);

// What authors ask of a level: whether its planning settles, every place where a box could stand with its penalty, and
// why boxes stand at places that break a rule.
[[nodiscard]] bool ZonesConverge(const BoxWorld& world, const PieceList& beats, ForkMapping mapping);
struct CandidatePlace
{
    float X;
    float Penalty;
};
[[nodiscard]] std::vector<CandidatePlace> CandidatePlaces(const BoxWorld& world, const PieceList& beats);
[[nodiscard]] std::vector<std::string> ExplainPlacement(const BoxWorld& world, const PieceList& beats);
}
