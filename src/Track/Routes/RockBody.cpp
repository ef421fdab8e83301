#include "Track/Routes/RockBody.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::RockBody
{
namespace
{
Color32 LavaColor(const LedgeTones& tones, Vec2 at, float top, float seed)
{
    const float strata = Strata(at.X, at.Y, seed);
    const int layer = FloorToInt(strata);
    const int tone = (layer % 3 + 3) % 3;
    Color32 color = tone == 0 ? tones.Light : tone == 1 ? tones.Mid : tones.Dark;
    if (Fraction(strata) < 0.12f)
        color = Mix(color, tones.Joint, 0.6f);
    if (top - at.Y < 0.28f)
        return Mix(color, tones.Accent, 0.85f);
    return Noise(0.35f * at.X + seed, 0.45f * at.Y) > 0.74f ? Mix(color, tones.Accent, 0.6f) : color;
}

// Columns, wet by a mist.
Color32 WetColor(const LedgeTones& tones, Vec2 at, float top, float seed)
{
    const float column = at.X / 0.45f;
    Color32 color = Fraction(column) < 0.1f ? tones.Joint : FloorToInt(column) % 2 == 0 ? tones.Mid : tones.Dark;
    if (Fraction(0.37f * at.X + 0.6f * Noise(0.2f * at.X + seed, 1.3f)) < 0.05f)
        color = Mix(color, tones.Stain, 0.7f);
    return top - at.Y < 0.22f ? Mix(color, tones.Accent, 0.85f) : color;
}

Color32 SinterColor(const LedgeTones& tones, Vec2 at, float top, float seed)
{
    const float down = Fraction(Terrace(LedgeStyle::Sinter, at.X, top - at.Y, seed));
    const Color32 color =
        down < 0.18f ? tones.Accent : Mix(tones.Light, tones.Mid, Noise(0.25f * at.X + seed, 0.6f * at.Y));
    const float stain = Noise(1.1f * at.X + seed, 7.5f);
    return down > 0.12f && stain > 0.62f
               ? Mix(color, tones.Stain, (1 - 0.7f * down) * 0.6f * Clamp01((stain - 0.62f) * 2))
               : color;
}

Color32 SinterR2Color(const LedgeTones& tones, Vec2 at, float top, float seed)
{
    const float down = Fraction(Terrace(LedgeStyle::SinterR2, at.X, top - at.Y, seed));
    Color32 color = Mix(tones.Light, tones.Mid, Noise(0.35f * at.X + seed, 0.9f * at.Y));
    if (down < 0.16f)
        color = tones.Accent;
    else if (down < 0.3f)
        color = Mix(color, tones.Dark, 0.55f);
    if (const float fleck = Noise(2.1f * at.X + seed, 0.7f); down > 0.3f && fleck > 0.78f)
        color = Mix(color, tones.Dark, 0.5f * Clamp01((fleck - 0.78f) * 4));
    if (down > 0.2f && Noise(0.7f * at.X + seed, 1.1f * at.Y + 9) > 0.72f)
        color = Mix(color, tones.Stain, 0.55f);
    return Mix(tones.Joint, color, 0.55f + 0.45f * Clamp01((at.Y - top + 2.2f) / 0.45f)); // darker further down
}
}

float Strata(float x, float y, float seed)
{
    return (0.3f * std::sin(0.21f * x + seed) + y + 0.6f * Noise(0.08f * x + seed, 0.15f * y)) / 0.62f;
}

float Terrace(LedgeStyle style, float x, float depth, float seed)
{
    if (style == LedgeStyle::Sinter)
        return depth / 0.6f + 0.25f * Noise(0.3f * x + seed, 6);
    return depth / 0.3f + 0.55f * std::sin(2.1f * depth + seed) + 0.9f * Noise(0.22f * x + seed, 0.8f * depth + 3.1f) +
           0.12f * std::sin(1.7f * x + 3 * depth);
}

float DepthAt(LedgeStyle style, Vec2 at, float top, float crack, float seed)
{
    const auto terraces = [&](float step)
    { return std::max(0.0f, 0.9f - step * std::floor(Terrace(style, at.X, top - at.Y, seed))); };
    const float out = style == LedgeStyle::SinterR2                   ? terraces(0.22f)
                      : style == LedgeStyle::Sinter                   ? terraces(0.3f)
                      : FloorToInt(Strata(at.X, at.Y, seed)) % 2 == 0 ? 0.2f
                                                                      : 0;
    return 2.1f + 0.42f * Noise(0.55f * at.X + seed, 0.7f * at.Y + 1.3f) + 0.7f * crack + out;
}

float CrackAt(const Core::LedgeSpan& deck, float x)
{
    if (!deck.HasGaps())
        return 0;
    float open = 0;
    for (const float near : {x - 0.25f, x, x + 0.25f})
        open += deck.Start < near && near < deck.End && !deck.HasFloor(near) ? 1.0f : 0.0f;
    return open / 3;
}

Outline::Outline(const Core::TrackProfile& profile, const Core::LedgeSpan& deck, float seed)
    : _profile(profile), _deck(deck), _seed(seed)
{
    const auto slope = [&](float x) { return std::clamp(deck.TopY - profile.HeightAt(x) - 0.4f, 0.0f, 3.2f); };
    _before = slope(deck.Start);
    _after = slope(deck.End);
}

Outline::Edge Outline::At(float x) const
{
    const float ground = _profile.HeightAt(x), crack = CrackAt(_deck, x), deckTop = _deck.TopY;
    const auto fallen = [&](float part) { return deckTop - 0.95f * (deckTop - ground) * part; };
    const float top = x < _deck.Start ? fallen((_deck.Start - x) / std::max(_before, 0.01f))
                      : x > _deck.End ? fallen((x - _deck.End) / std::max(_after, 0.01f))
                                      : deckTop;
    return {x, ground - 0.35f, Lerp(top, deckTop - 0.6f - 0.5f * Noise(0.9f * x + _seed, 4), crack), crack};
}

Color32 ColorAt(const LedgeTones& tones, LedgeStyle style, Vec2 at, float top, float crack, float seed)
{
    const bool isCracked = crack > 0.01f;
    if (style == LedgeStyle::SinterR2)
        return Mix(SinterR2Color(tones, at, top, seed), tones.Dark, isCracked ? 0.6f * crack : 0);
    const Color32 color = style == LedgeStyle::Sinter ? SinterColor(tones, at, top, seed)
                          : style == LedgeStyle::WetRock || style == LedgeStyle::WetRockR2
                              ? WetColor(tones, at, top, seed)
                              : LavaColor(tones, at, top, seed);
    return Mix(color, tones.Deep, isCracked ? 0.65f * crack : 0);
}
}
