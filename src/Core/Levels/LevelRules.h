#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Track/TrackProfile.h"

// The pacing of a level: how soon and how often a runner meets item boxes, decisions and obstacles. For authors and
// tools; no race asks.
namespace Tornik::Core::LevelRules
{
inline constexpr float FirstBoxMaxMeters = 25;
inline constexpr float BoxGapMaxMeters = 95;
inline constexpr float FirstDecisionMaxMeters = 100;
inline constexpr float DecisionGapMaxMeters = 160;
inline constexpr float LastBoxMinFromEnd = 50;
inline constexpr float LastDecisionMinFromEnd = 150;
inline constexpr float LastDecisionMaxFromEnd = 250;
inline constexpr float ObstacleGapMinMeters = 13;
inline constexpr float ChainGapMeters = 30; // obstacles closer than this form a chain
inline constexpr int SameActionMaxInChain = 3;
inline constexpr float DeckSeparationMax = 4; // between the two floors of a fork
inline constexpr float TargetSlack = 0.12f;   // of the seconds that a level aims at

enum class Rule : std::int32_t
{
    FirstBox,
    BoxGap,
    FirstDecision,
    DecisionGap,
    FinalBox,
    FinalDecision,
    ObstacleGap,
    SameActionChain,
    DeckSeparation,
    SlidePassLength
};
[[nodiscard]] std::string_view ToText(Rule rule);

struct Violation
{
    Rule Broken;
    float X; // metres along the track
    std::string Detail;

    [[nodiscard]] std::string ToText() const;
};

// Where a runner has to choose or to time something, in ascending order.
[[nodiscard]] std::vector<float> DecisionPoints(const TrackProfile& track);
[[nodiscard]] std::vector<Violation> Check(const TrackProfile& track);
// The same without the rules on decisions, which a tutorial track doesn't have yet.
[[nodiscard]] std::vector<Violation> CheckTutorial(const TrackProfile& track);
}
