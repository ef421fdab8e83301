#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Levels/PieceList.h"
#include "Core/Levels/WorldGrammar.h"

// Tracks that nobody authored: piece lists from a level, a seed and a world's grammar. The same three give the same
// track on every device.
namespace Tornik::Core::LevelGrammar
{
inline constexpr float GateCycleMeters = 110;     // least length of a cycle after its gate
inline constexpr float HazardSpacingMeters = 200; // from the last hazard to the next template with one
inline constexpr float HazardGroupMeters = 40;    // hazards closer than this count as one group
inline constexpr float FinalNoBoxMeters = 50;     // longest run-out without boxes
inline constexpr float WarmupFraction = 0.2f;     // of the target length
inline constexpr float WarmupMaxMeters = 110;
inline constexpr float FinalFraction = 0.22f; // of the target length, left when the cycles end
inline constexpr float MaxBoxGapMeters = 140;
inline constexpr float RidgeBoxFromEnd = 36; // where a ridge carries its box
inline constexpr int MaxLevel = 9;

[[nodiscard]] const WorldGrammar& Mountain();
[[nodiscard]] const WorldGrammar& Glacier();
[[nodiscard]] const WorldGrammar& Coast();
[[nodiscard]] const WorldGrammar& Volcano();

// The track of a cup race. A target length above 0 replaces the level's own. A grammar that lacks something to draw
// from raises an ArgumentError.
[[nodiscard]] PieceList GenerateV2(int level, std::uint32_t seed, const WorldGrammar& grammar,
                                   float targetOverride = 0);
// The simpler generator behind the fixed test track of the determinism probe.
[[nodiscard]] PieceList Generate(int level, std::uint32_t seed, const WorldGrammar& grammar = Mountain());

[[nodiscard]] float TargetLength(int level);
[[nodiscard]] float WarmupFor(float targetLength);
[[nodiscard]] float FinalNoBoxFor(float targetLength);

[[nodiscard]] bool IsHazard(std::string_view piece);
[[nodiscard]] bool IsWorldHazard(std::string_view piece);
[[nodiscard]] bool NeedsPad(std::string_view piece); // can't follow slick ground directly
[[nodiscard]] bool IsSlick(std::string_view piece);
[[nodiscard]] bool IsRouteCard(std::string_view piece);
[[nodiscard]] bool IsLedge(std::string_view piece);
[[nodiscard]] bool HasWorldHazardTemplate(const WorldGrammar& grammar, int level);
[[nodiscard]] bool HasShortcutTemplate(const WorldGrammar& grammar, int level);

// What authors should know of a piece list: repeated pairs, and for cup tracks also spacing, pads and early boxes.
[[nodiscard]] std::vector<std::string> Violations(const PieceList& pieces);
[[nodiscard]] std::vector<std::string> ViolationsV2(const PieceList& pieces);
}
