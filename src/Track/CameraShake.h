#pragma once

#include <cstdint>

namespace Tornik::Track
{
// Shakes the view by trauma, which dies away, and by kicks, which swing out like a spring. The same seed shakes alike.
class CameraShake
{
public:
    struct Tuning
    {
        float MaxOffset = 0.55f; // metres
        float MaxRoll = 2.2f;    // degrees
        float Power = 2;         // of the trauma
        float Decay = 1.5f;      // per second
        float Frequency = 16;    // per second
        float KickFrequency = 5.5f;
        float KickDamping = 0.5f;
    };

    explicit CameraShake(std::uint32_t seed) : _seed(seed) {}

    void AddTrauma(float amount);                              // of several until the next step the largest counts
    void Kick(float peakX, float peakY, const Tuning& tuning); // the first swing, in metres
    void Step(float dt, float intensity, const Tuning& tuning);
    void Reset();

    [[nodiscard]] float Trauma() const { return _trauma; } // 0..1
    [[nodiscard]] float OffsetX() const { return _offsetX; }
    [[nodiscard]] float OffsetY() const { return _offsetY; }
    [[nodiscard]] float Roll() const { return _roll; } // degrees

    // Smooth chance along a line: 0 at whole numbers.
    [[nodiscard]] static float Noise(std::uint32_t seed, float x);
    [[nodiscard]] static float Gradient(std::uint32_t seed, std::int32_t i);

private:
    struct Spring
    {
        float Place = 0;
        float Speed = 0;

        void Step(float dt, const Tuning& tuning);
    };

    std::uint32_t _seed;
    float _pending = 0;
    float _time = 0;
    Spring _kickX;
    Spring _kickY;
    float _trauma = 0;
    float _offsetX = 0;
    float _offsetY = 0;
    float _roll = 0;
};
}
