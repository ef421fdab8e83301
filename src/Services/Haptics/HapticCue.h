#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Services/Haptics/HapticCueId.h"
#include "Services/Haptics/HapticWord.h"

namespace Tornik::Services
{
struct HapticLibrary;

enum class HapticClass : std::int32_t // whom it concerns
{
    Received,
    Dealt,
    Self
};

enum class HapticUiFallback : std::int32_t
{
    None = -1,
    Light,
    Medium,
    Heavy,
    Success
};

struct HapticCueDef
{
    HapticCueId Id{};
    std::string Name{}; // that of the id when empty
    std::int32_t Priority = 2;
    HapticClass Class = HapticClass::Self;
    float CooldownMs = 0;
    HapticUiFallback UiFallback = HapticUiFallback::None;
    std::vector<HapticPlacement> Words{};
};

// An envelope in the time of its cue, of at least two points.
struct HapticSegment
{
    std::vector<HapticPoint> Points{};

    [[nodiscard]] float StartMs() const { return Points.front().TimeMs; }
    [[nodiscard]] float EndMs() const { return Points.back().TimeMs; }
    [[nodiscard]] HapticPoint Sample(float timeMs) const; // silent outside of it
};

// A cue as it is played: the drawing of all its words, in the order of time.
struct HapticCue
{
    static constexpr float SegmentGapMs = 2; // that two envelopes need between them
    static constexpr float QuickRiseMaxMs = 260;

    HapticCueId Id{};
    std::string Name{};
    std::int32_t Priority = 2; // 0 comes first, 3 last
    HapticClass Class = HapticClass::Self;
    float CooldownMs = 0;
    HapticUiFallback UiFallback = HapticUiFallback::None;
    std::vector<HapticTransient> Transients{};
    std::vector<HapticSegment> Segments{};
    std::vector<HapticPrimitiveHit> Primitives{}; // empty unless Composable
    bool Composable = false;                      // primitives say all of it
    float LengthMs = 0;
    float Energy = 0;      // intensity times seconds
    float TransientMs = 0; // that a tap is felt

    [[nodiscard]] float PeakIntensity() const;
    [[nodiscard]] std::uint32_t PrimitiveMask() const; // one bit for each that is used

    // Never fails: what is wrong is told and left out. `warnings` may be null.
    [[nodiscard]] static HapticCue Build(const HapticCueDef& definition, const HapticLibrary& words, float transientMs,
                                         std::vector<std::string>* warnings);
};
}
