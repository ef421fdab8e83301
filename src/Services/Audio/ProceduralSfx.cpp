#include "Services/Audio/ProceduralSfx.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr float TwoPi = 2 * std::numbers::pi_v<float>;
constexpr auto Rate = static_cast<float>(ProceduralSfx::SampleRate);

struct Tone
{
    SfxKind Kind;
    const char* Name;
    float StartHz, EndHz;
    float Seconds;
    float Gain;
};
constexpr Tone Tones[] = {
    {SfxKind::Jump, "sfx_jump", 420, 760, 0.12f, 0.6f},
    {SfxKind::DoubleJump, "sfx_jump2", 520, 980, 0.12f, 0.6f},
    {SfxKind::Land, "sfx_land", 180, 120, 0.09f, 0.5f},
    {SfxKind::PerfectLand, "sfx_perfect", 660, 990, 0.16f, 0.6f},
    {SfxKind::BadLand, "sfx_bad", 160, 70, 0.22f, 0.8f},
    {SfxKind::Pickup, "sfx_pickup", 880, 1320, 0.12f, 0.5f},
    {SfxKind::Hit, "sfx_hit", 240, 60, 0.28f, 0.9f},
    {SfxKind::ShieldPop, "sfx_shield", 900, 1400, 0.1f, 0.5f},
    {SfxKind::Countdown, "sfx_count", 440, 440, 0.1f, 0.5f},
    {SfxKind::Go, "sfx_go", 660, 880, 0.22f, 0.7f},
    {SfxKind::Finish, "sfx_finish", 523, 1046, 0.45f, 0.7f},
    {SfxKind::Click, "sfx_click", 700, 500, 0.05f, 0.4f},
    {SfxKind::BridgeCollapse, "sfx_bridge", 120, 40, 0.5f, 0.9f},
    {SfxKind::TransformEnd, "sfx_tend", 500, 250, 0.2f, 0.5f},
    {SfxKind::Slide, "sfx_slide", 320, 180, 0.18f, 0.25f},
    {SfxKind::UseGum, "sfx_gum", 380, 140, 0.14f, 0.7f},
    {SfxKind::UseHourglass, "sfx_hourglass", 880, 110, 0.9f, 0.55f},
    {SfxKind::ItemReflect, "sfx_reflect", 1500, 2100, 0.2f, 0.5f},
    {SfxKind::GumStick, "sfx_gumstick", 240, 80, 0.18f, 0.6f},
    {SfxKind::Use, "sfx_use", 520, 380, 0.14f, 0.6f}, // and all others
};

std::vector<float> Samples(float seconds)
{
    return std::vector<float>(static_cast<std::size_t>(std::ceil(seconds * Rate)));
}

// A tone that glides from one pitch to the other and fades.
ClipPtr Build(const Tone& tone)
{
    constexpr float AttackSamples = 0.004f * Rate;
    std::vector<float> samples = Samples(tone.Seconds);
    float phase = 0;
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const float part = static_cast<float>(i) / static_cast<float>(samples.size());
        phase += (tone.StartHz + (tone.EndHz - tone.StartHz) * part) / Rate;
        const float edge = std::sin(2 * TwoPi * phase) >= 0 ? 0.15f : -0.15f;
        const float envelope = std::exp(-4.5f * part) * std::min(static_cast<float>(i) / AttackSamples, 1.0f);
        samples[i] = envelope * (std::sin(TwoPi * phase) + edge) * tone.Gain;
    }
    return AudioClip::FromSamples(tone.Name, samples, 1, ProceduralSfx::SampleRate);
}

// Wings: noise that comes and goes.
ClipPtr BuildBirds()
{
    constexpr float Seconds = 0.7f;
    constexpr float FlapsPerSecond = 16;
    std::vector<float> samples = Samples(Seconds);
    Core::DeterministicRandom random(0);
    random.State = 0x92D68CA2;
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const float part = static_cast<float>(i) / static_cast<float>(samples.size());
        const float noise = static_cast<float>(random.NextUInt() & 0xFFFF) / 32768 - 1;
        const float flap = std::sin(TwoPi * FlapsPerSecond * part * Seconds) * 0.5f + 0.5f;
        samples[i] = (1 - part) * std::min(8 * part, 1.0f) * flap * noise * 0.5f;
    }
    return AudioClip::FromSamples("sfx_birds", samples, 1, ProceduralSfx::SampleRate);
}

ClipPtr Build(SfxKind kind)
{
    if (kind == SfxKind::UseBirds)
        return BuildBirds();
    const Tone* const own = std::ranges::find(Tones, kind, &Tone::Kind);
    return Build(own == std::end(Tones) ? *std::prev(own) : *own);
}
}

ClipPtr ProceduralSfx::Get(SfxKind kind)
{
    static std::array<ClipPtr, SfxKindCount> clips;
    ClipPtr& clip = clips[static_cast<std::size_t>(kind)];
    if (!clip)
        clip = Build(kind);
    return clip;
}
}
