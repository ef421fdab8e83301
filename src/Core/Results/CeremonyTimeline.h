#pragma once

#include <algorithm>
#include <cstdint>

// When things happen in the shows of the results, in seconds after a show began.
namespace Tornik::Core::Results::CeremonyTimeline
{
constexpr float Stamp = 0.3f;
constexpr float RiseSecond = 0.45f; // the podium's steps
constexpr float RiseFirst = 0.56f;
constexpr float RiseThird = 0.67f;
constexpr float LandYou = 0.8f; // beside the podium
constexpr float LandThird = 0.9f;
constexpr float LandSecond = 1.35f;
constexpr float LandFirst = 1.9f;
constexpr float PlateDelay = 0.45f; // after a rise or landing: its number or name
constexpr float Panel = 2.35f;
constexpr float RowStep = 0.07f;
constexpr float ChipStep = 0.09f;
constexpr float ChipLead = 0.2f;   // after the panel
constexpr float PointsLead = 0.4f; // after the panel
constexpr float Buttons = 2.6f;
constexpr float ButtonStep = 0.09f;
constexpr float ButtonsEnable = 1.5f;
constexpr float Rewards = 3.4f;
constexpr float Rest = 4.5f; // all is there

// At the end of a series.
constexpr float CeremonyLandThird = 1.2f;
constexpr float CeremonyLandSecond = 2.2f;
constexpr float CeremonyLandFirst = 3.6f;
constexpr float ChampionName = 4.05f;
constexpr float CeremonyPanel = 5.2f;
constexpr float CeremonyButtons = 6.4f;
constexpr float CeremonyRewards = 7.2f;
constexpr float CeremonyRest = 8.8f;

// The table between two races of a series.
constexpr float TableRows = 0.2f;
constexpr float TableRowStep = 0.07f;
constexpr float TableGains = 0.7f;
constexpr float TableGainStep = 0.11f;
constexpr float TableCount = 0.5f; // how long the totals count up
constexpr float TableResortAfter = 0.65f;
constexpr float TableArrowsAfter = 1.15f;
constexpr float TableCard = 1.3f;
constexpr float TableRing = 2.5f;
constexpr float TableRest = 2.8f;

// When all gains are shown the totals begin to count.
[[nodiscard]] constexpr float TableCountAt(std::int32_t rows)
{
    return static_cast<float>(rows) * TableGainStep + TableGains + 0.2f;
}
[[nodiscard]] constexpr float TableResort(std::int32_t rows)
{
    return TableCountAt(rows) + TableResortAfter;
}
// A long table is at rest only after its arrows.
[[nodiscard]] constexpr float TableRestFor(std::int32_t rows)
{
    return std::max(TableRest, TableCountAt(rows) + TableArrowsAfter);
}
// Where a tap takes the show to: nobody skips the champion's moment without seeing it.
[[nodiscard]] constexpr float SkipTarget(bool ceremony, float now, float rest)
{
    return ceremony && now < ChampionName ? ChampionName : rest;
}
}
