#include "Core/Track/RouteBuild.h"

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Track/TrackProfile.h"

namespace Tornik::Core
{
void RouteBuild::AddKeys(std::initializer_list<Key> keys)
{
    Keys.insert(Keys.end(), keys);
}

ItemBoxFacts& RouteBuild::AddBox(float x, float height, std::uint8_t tag)
{
    Boxes.push_back(x);
    BoxHeights.push_back(height);
    return BoxFacts.emplace_back(ItemBoxFacts{.Tag = tag, .Segment = Segment});
}

void RouteBuild::AddPair(float center, float height, std::uint8_t tag)
{
    AddBox(center - 0.75f, height, tag);
    AddBox(center + 0.75f, height, tag);
}

void RouteBuild::AddTaggedBoxes(const SegmentSpec& segment, float center)
{
    constexpr float ForkHighY = 1.8f;
    constexpr float RiskyGapY = 2.8f;
    if (!BoxTags::IsFork(segment.Tag))
    {
        AddBox(center, segment.Kind == TrackSegmentKind::Gap ? RiskyGapY : 0, segment.Tag);
        return;
    }
    const bool reversed = segment.Tag == BoxTags::ForkReversed;
    const float apart = segment.Kind == TrackSegmentKind::ItemBox ? 1.25f : 0;
    AddBox(center - apart, 0, reversed ? BoxTags::Attack : BoxTags::Defense).ForkGround = true;
    AddBox(center + apart, ForkHighY, reversed ? BoxTags::Defense : BoxTags::Attack);
}

void RouteBuild::AddBar(float center, float top)
{
    Spans.Obstacles.push_back({.Start = center - 0.3f, .End = center + 0.3f, .Bottom = 0.6f, .Top = top});
}

void RouteBuild::AddTramLine(float x, float length, float groundY)
{
    constexpr std::int32_t SpacingTicks = 80;
    FerrySpan tram{.Start = x + 1,
                   .End = x + length - 4,
                   .DeckLength = 7,
                   .TopY = groundY + TrackProfile::TramFloor,
                   .Tram = true,
                   .Chase = true};
    const std::int32_t period = tram.RunTicks() + FerrySpan::ChaseDwellTicks;
    Require(period > 0, "Tramvay hatti cok kisa: ", length);
    tram.PeriodTicks = period;
    const std::int32_t count = std::max(1, (period + SpacingTicks / 2) / SpacingTicks);
    for (std::int32_t i = 0; i < count; ++i)
    {
        tram.PhaseTicks = PhaseOf(x * 7, period, i * period / count);
        Spans.Ferries.push_back(tram);
    }
}

void Require(bool fits, std::string_view text, float number)
{
    if (!fits)
        throw ArgumentError(std::string(text) + ToText(number));
}
}
