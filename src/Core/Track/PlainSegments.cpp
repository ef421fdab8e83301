#include "Core/Track/PlainSegments.h"

#include <algorithm>
#include <array>

namespace Tornik::Core
{
namespace
{
using enum TrackSegmentKind;

// Hazards stand in the middle of their segment, whose height parameter is their high point, or their reach for those
// that move along the course.
struct HazardRule
{
    TrackSegmentKind Segment;
    HazardKind Kind;
    float Radius;
    float LowY;
    std::int32_t PeriodTicks;
    float PhasePerMetre;
};

constexpr std::array HazardRules = {
    HazardRule{SwingSaw, HazardKind::Saw, 0.45f, 0.5f, 120, 7},
    HazardRule{Icicle, HazardKind::Icicle, 0.4f, 0.7f, 180, 5},
    HazardRule{Crab, HazardKind::Crab, 0.42f, 0.42f, 240, 3},
    HazardRule{Boulder, HazardKind::Boulder, 0.55f, 0.55f, 270, 13},
    HazardRule{Avalanche, HazardKind::Avalanche, 0.7f, 0.7f, 360, 17},
    HazardRule{Coconut, HazardKind::Coconut, 0.3f, 0.3f, 210, 19},
    HazardRule{Geyser, HazardKind::Geyser, 0.6f, 0, 240, 23},
    HazardRule{LavaBomb, HazardKind::LavaBomb, 0.5f, 0.5f, 300, 29},
};

HazardSpan HazardAt(const HazardRule& rule, float center, float height)
{
    HazardSpan hazard{.X = center,
                      .Radius = rule.Radius,
                      .LowY = rule.LowY,
                      .HighY = height,
                      .PeriodTicks = rule.PeriodTicks,
                      .PhaseTicks = PhaseOf(rule.PhasePerMetre * center, rule.PeriodTicks),
                      .Kind = rule.Kind};
    if (hazard.Horizontal())
    {
        hazard.HighY = rule.LowY;
        hazard.Range = height;
    }
    return hazard;
}

WaveSpan WaveOver(float x, float end, bool storm)
{
    const std::int32_t period = storm ? 180 : 240;
    const std::int32_t wet = storm ? 114 : 96;
    return {x + 1, end - 1, period, PhaseOf(11 * x, period), wet};
}

// A roof over the middle of the segment, no longer than a slide goes.
ObstacleSpan SlidePass(float center, float length, float height)
{
    constexpr float Margin = 2;
    constexpr float LongestSlide = 6;
    const float pass = std::min(length - 2 * Margin, LongestSlide);
    return {.Start = center - pass / 2,
            .End = center + pass / 2,
            .Bottom = 0.8f,
            .Top = std::max(height, 5.2f),
            .Kind = ObstacleKind::Tunnel};
}

void AddItemBoxes(const SegmentSpec& segment, float center, RouteBuild& b)
{
    if (segment.Tag != BoxTags::Auto)
        b.AddTaggedBoxes(segment, center);
    else if (segment.Kind == ItemBox)
        b.AddPair(center, segment.Height);
}

void AddPad(const SegmentSpec& segment, float x, float center, RouteBuild& b)
{
    b.Spans.BouncePads.push_back(center);
    if (segment.Height > 0)
        b.AddBox(x + 0.7f * segment.Length, segment.Height, BoxTags::Attack);
}

void AddLedge(float x, float end, float topY, RouteBuild& b)
{
    const float start = x + 3;
    b.Spans.Ledges.push_back({.Start = start, .End = end - 3, .TopY = topY, .ForkStart = start - 20, .OtherY = topY});
}

void AddFerry(float x, float end, float y, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 300;
    b.Gaps.push_back({x, end});
    b.Spans.Ferries.push_back({.Start = x,
                               .End = end,
                               .DeckLength = 8,
                               .TopY = y,
                               .PeriodTicks = PeriodTicks,
                               .PhaseTicks = PhaseOf(7 * x, PeriodTicks)});
}

// Returns the height at the end.
float AddGround(const SegmentSpec& segment, float x, float y, RouteBuild& b)
{
    switch (segment.Kind)
    {
    case HillSmall:
    case HillLarge:
        b.AddKeys({{x + segment.Length / 2, y + segment.Height}});
        break;
    case Descent:
    case StairsDown:
        y -= segment.Height;
        break;
    case Ramp:
    case StairsUp:
        y += segment.Height;
        break;
    case TramLine: // runs over whatever ground its neighbours make
        return y;
    default:
        break;
    }
    b.AddKeys({{x + segment.Length, y}});
    return y;
}

const HazardRule* RuleOf(TrackSegmentKind kind)
{
    const auto rule = std::ranges::find(HazardRules, kind, &HazardRule::Segment);
    return rule == HazardRules.end() ? nullptr : &*rule;
}

void AddHazard(const SegmentSpec& segment, float center, RouteBuild& b)
{
    if (const HazardRule* const rule = RuleOf(segment.Kind))
        b.Spans.Hazards.push_back(HazardAt(*rule, center, segment.Height));
}

// What stands on the ground of the segment, from startY to endY.
void AddSpans(const SegmentSpec& segment, float x, float startY, float endY, RouteBuild& b)
{
    const float length = segment.Length;
    const float height = segment.Height;
    const float center = x + length / 2;
    const float end = x + length;
    TrackSpans& spans = b.Spans;
    switch (segment.Kind)
    {
    case Gap:
        b.Gaps.push_back({x, end});
        AddItemBoxes(segment, center, b);
        break;
    case LowObstacle:
        b.AddBar(center, height);
        AddItemBoxes(segment, center, b);
        break;
    case ItemBox:
        AddItemBoxes(segment, center, b);
        break;
    case Bridge:
    case LavaBridge:
        spans.Bridges.push_back({.Start = x,
                                 .End = end,
                                 .UpperY = startY,
                                 .LowerY = startY - height,
                                 .RampStart = end - 6,
                                 .Lava = segment.Kind == LavaBridge});
        break;
    case Wall:
        spans.Obstacles.push_back(
            {.Start = center - 0.4f, .End = center + 0.4f, .Top = height, .Kind = ObstacleKind::Wall});
        break;
    case Tunnel:
        spans.Obstacles.push_back(SlidePass(center, length, height));
        break;
    case BouncePad:
        AddPad(segment, x, center, b);
        break;
    case Boost:
        spans.Boosts.push_back({x + 1, end - 1});
        break;
    case Ice:
        spans.Ice.push_back({x + 1, end - 1});
        break;
    case Wave:
        spans.Waves.push_back(WaveOver(x, end, height > 0));
        break;
    case Ash:
        spans.Ash.push_back({x + 1, end - 1});
        break;
    case Ledge:
        AddLedge(x, end, startY + height, b);
        b.AddBar(center);
        break;
    case Tram:
    case TramLine:
        b.AddTramLine(x, length, startY);
        break;
    case Ferry:
        AddFerry(x, end, startY, b);
        break;
    case StairsDown:
    case StairsUp:
        spans.Stairs.push_back({.Start = x, .End = end, .FromY = startY, .ToY = endY});
        break;
    default: // flat ground, hills and slopes
        break;
    }
}
}

bool IsHazardSegment(TrackSegmentKind kind)
{
    return RuleOf(kind);
}

float AddPlainSegment(const SegmentSpec& segment, float x, float y, RouteBuild& b)
{
    const float endY = AddGround(segment, x, y, b);
    AddHazard(segment, x + segment.Length / 2, b);
    AddSpans(segment, x, y, endY, b);
    return endY;
}
}
