#pragma once

#include "Core/Track/LedgeSpan.h"
#include "Track/Routes/LedgeShelf.h"

namespace Tornik::Core
{
class TrackProfile;
}

// Natural rock that rises from the ground, in the five looks that ledges have.
namespace Tornik::Track::RockBody
{
// Layers that undulate along the course; the whole part is a layer's number.
[[nodiscard]] float Strata(float x, float y, float seed);
[[nodiscard]] float Terrace(LedgeStyle style, float x, float depth, float seed); // below the top

// How deep the face lies there. Layers and terraces step out of it, and cracks into it.
[[nodiscard]] float DepthAt(LedgeStyle style, Vec2 at, float top, float crack, float seed);
// 0..1: how much of a deck around x lies in a gap between its floors.
[[nodiscard]] float CrackAt(const Core::LedgeSpan& deck, float x);

// Of a body that bears a deck. Beyond both ends of the deck it slopes down to the ground, and in gaps it has sunk.
class Outline
{
public:
    struct Edge // of a column
    {
        float X;
        float Foot;
        float Top;
        float Crack;
    };
    Outline(const Core::TrackProfile& profile, const Core::LedgeSpan& deck, float seed);

    [[nodiscard]] Extent Along() const { return {_deck.Start - _before, _deck.End + _after}; }
    [[nodiscard]] Edge At(float x) const;

private:
    const Core::TrackProfile& _profile;
    const Core::LedgeSpan& _deck;
    float _seed;
    float _before; // metres that it takes to the ground
    float _after;
};

// The rock's colour at a height, where its top is at `top`. `crack`: 0..1, how much of it lies in a gap.
[[nodiscard]] Color32 ColorAt(const LedgeTones& tones, LedgeStyle style, Vec2 at, float top, float crack, float seed);
}
