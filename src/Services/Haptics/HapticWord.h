#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Math/Vectors.h"

// The small vocabulary from which all cues are put together. Times are milliseconds; intensity and sharpness go from
// 0 to 1.
namespace Tornik::Services
{
enum class HapticWord : std::int32_t
{
    Tik,      // tick
    Dokunus,  // touch
    Darbe,    // blow
    Catirti,  // crackle
    Simsek,   // lightning
    Sallanti, // wobble
    Gumburtu, // rumble
    Kabarma,  // swell
    KalpAtisi // heartbeat
};
[[nodiscard]] std::string_view NameOf(HapticWord word);

enum class HapticWordPart : std::int32_t
{
    All,
    Transients,
    Continuous
};

// What a phone's vibrator can play by itself, by the numbers of its system.
enum class HapticPrimitive : std::int32_t
{
    None,
    Click,
    Thud,
    Spin,
    QuickRise,
    SlowRise,
    QuickFall,
    Tick,
    LowTick
};
inline constexpr std::size_t HapticPrimitiveCount = 9;
[[nodiscard]] constexpr std::uint32_t MaskOf(HapticPrimitive primitive)
{
    return 1u << static_cast<std::uint32_t>(primitive);
}
// A ramp rather than a tap.
[[nodiscard]] constexpr bool IsEnvelope(HapticPrimitive primitive)
{
    return primitive == HapticPrimitive::QuickRise || primitive == HapticPrimitive::SlowRise ||
           primitive == HapticPrimitive::QuickFall;
}

struct HapticTransient // one tap
{
    float TimeMs = 0;
    float Intensity = 0;
    float Sharpness = 0;
};

struct HapticPoint // of an envelope
{
    float TimeMs = 0;
    float Intensity = 0;
    float Sharpness = 0;
};

struct HapticContinuous
{
    float StartMs = 0;
    std::vector<HapticPoint> Points{}; // times from StartMs on

    [[nodiscard]] float DurationMs() const { return Points.empty() ? 0 : Points.back().TimeMs; }
};

struct HapticPrimitiveHit
{
    HapticPrimitive Primitive = HapticPrimitive::None;
    float TimeMs = 0;
    float Intensity = 0;
    float SpanMs = 0; // of the envelope that a ramp stands for; only in a built cue
};

struct HapticWordDef
{
    HapticWord Word{};
    std::string Name{}; // this and the next three are notes for whoever draws words
    std::string Meaning{};
    Vec2 IntensityRange{0, 1};
    Vec2 SharpnessRange{0, 1};
    std::vector<HapticTransient> Transients{};
    std::vector<HapticContinuous> Continuous{};
    std::vector<HapticPrimitiveHit> Android{}; // the same, in a phone's primitives
};

// A word on the time line of a cue.
struct HapticPlacement
{
    HapticWord Word{};
    float OffsetMs = 0;
    float Scale = 1;
    float SharpnessShift = 0;
    float Stretch = 1;
    bool Reverse = false;
    HapticWordPart Part = HapticWordPart::All;

    [[nodiscard]] float TimeScale() const { return Stretch > 0 ? Stretch : 1; }
};
}
