#include "Core/Track/DeckClearance.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Numbers.h"
#include "Core/Track/ItemBoxSize.h"

namespace Tornik::Core
{
bool DeckClearance::Cuts(const LedgeSpan& deck, float x, float foot)
{
    constexpr float Bearing = 0.25f; // one that is hardly higher is what the box stands on
    constexpr float Thickness = 1;
    return foot + Bearing < deck.TopY && deck.TopY < foot + ItemBoxSize::HeadRoom + Thickness &&
           deck.FloorOver(x - ItemBoxSize::HalfWidth, x + ItemBoxSize::HalfWidth);
}

void DeckClearance::MoveBoxes(std::vector<float>& boxes, std::span<const float> heights) const
{
    for (std::size_t first = 0; first < boxes.size();)
    {
        const Unit unit = UnitFrom(first, boxes, heights);
        if (heights[first] <= ItemBoxSize::AirRest && UnitBlocked(unit, 0, boxes, heights))
        {
            const float shift = ShiftOf(unit, boxes, heights);
            for (std::size_t i = unit.First; i <= unit.Last; ++i)
                boxes[i] += shift;
        }
        first = unit.Last + 1;
    }
}

DeckClearance::Unit DeckClearance::UnitFrom(std::size_t first, std::span<const float> boxes,
                                            std::span<const float> heights)
{
    std::size_t last = first;
    while (last + 1 < boxes.size() && boxes[last + 1] - boxes[last] <= 1.51f &&
           std::abs(heights[last + 1] - heights[last]) < 0.01f)
        ++last;
    return {first, last};
}

// The smallest shift that frees the unit, forward rather than back; 0 when there is none.
float DeckClearance::ShiftOf(const Unit& unit, std::span<const float> boxes, std::span<const float> heights) const
{
    constexpr float Farthest = 24;
    constexpr float Step = 0.5f;
    constexpr float Apart = 2.4f; // from the neighbouring boxes

    const float from = boxes[unit.First];
    const float to = boxes[unit.Last];
    const Stretch chain = DeckChain(from, to);
    float low = chain.Start + ItemBoxSize::HalfWidth;
    float high = chain.End - ItemBoxSize::HalfWidth;
    if (unit.First > 0)
        low = std::max(low, boxes[unit.First - 1] + Apart);
    if (unit.Last + 1 < boxes.size())
        high = std::min(high, boxes[unit.Last + 1] - Apart);

    for (float shift = Step; shift <= Farthest; shift += Step)
    {
        if (to + shift <= high && !UnitBlocked(unit, shift, boxes, heights))
            return shift;
        if (from - shift >= low && !UnitBlocked(unit, -shift, boxes, heights))
            return -shift;
    }
    return 0;
}

bool DeckClearance::UnitBlocked(const Unit& unit, float shift, std::span<const float> boxes,
                                std::span<const float> heights) const
{
    for (std::size_t i = unit.First; i <= unit.Last; ++i)
    {
        if (Blocked({boxes[i] + shift, heights[i]}, shift != 0))
            return true;
    }
    return false;
}

bool DeckClearance::Blocked(const Box& box, bool moved) const
{
    const int sample = RoundHalfEvenToInt(static_cast<double>(box.X * 4));
    if (sample < 0 || sample >= static_cast<int>(_samples.size()) || !_samples[sample].HasGround())
        return true;
    if (moved && !LevelAround(sample))
        return true;
    const float foot = _samples[sample].Height + box.Height;
    return std::any_of(_decks.begin(), _decks.end(), [&](const LedgeSpan& deck) { return Cuts(deck, box.X, foot); });
}

// Boxes are moved to level ground only, from 4 m before them to 5 m behind.
bool DeckClearance::LevelAround(int sample) const
{
    const int first = std::max(0, sample - 16);
    const int last = std::min(static_cast<int>(_samples.size()) - 1, sample + 20);
    return std::all_of(_samples.begin() + first, _samples.begin() + last + 1,
                       [](const TrackSample& at) { return at.HasGround() && std::abs(at.Slope) <= 0.1f; });
}

// The row of decks of one kind, with holes of up to 10 m, that hangs over from..to; that stretch itself without one.
Stretch DeckClearance::DeckChain(float from, float to) const
{
    constexpr float LargestHole = 10;
    const auto above = std::find_if(_decks.begin(), _decks.end(),
                                    [&](const LedgeSpan& deck)
                                    {
                                        return deck.Start <= to + ItemBoxSize::HalfWidth &&
                                               deck.End >= from - ItemBoxSize::HalfWidth &&
                                               deck.Kind != DeckKind::Ledge;
                                    });
    if (above == _decks.end())
        return {from, to};

    Stretch chain{above->Start, above->End};
    for (bool grown = true; grown;)
    {
        grown = false;
        for (const LedgeSpan& deck : _decks)
        {
            if (deck.Kind != above->Kind)
                continue;
            if (deck.End < chain.Start && chain.Start - deck.End <= LargestHole)
            {
                chain.Start = deck.Start;
                grown = true;
            }
            if (deck.Start > chain.End && deck.Start - chain.End <= LargestHole)
            {
                chain.End = deck.End;
                grown = true;
            }
        }
    }
    return chain;
}
}
