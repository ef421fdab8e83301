#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tornik::Services::Audio
{
// Keeps every sample within a ceiling by turning the sound down before a peak arrives: what comes out is what went in,
// LatencyFrames later. Takes all its memory when it is made.
class PeakLimiter
{
public:
    PeakLimiter(int sampleRate, int channels, float ceilingDb, float lookaheadMs, float releaseMs);

    // All channels in turn, in place. Samples of another number of channels pass as they are.
    void Process(std::span<float> data, int channels);

    [[nodiscard]] static float DbToLinear(float db);
    [[nodiscard]] int LatencyFrames() const { return _length; }
    [[nodiscard]] float Ceiling() const { return _ceiling; }

    float InputGain = 1;
    float LastMinGain = 1;        // of the last call
    std::int64_t SafetyClips = 0; // samples that had to be cut off all the same

private:
    [[nodiscard]] float Amplify(std::span<float> frame) const;
    [[nodiscard]] float LowestNeed(float need);
    [[nodiscard]] float Smooth(float target);
    void Delay(std::span<float> frame, float gain);

    int _length; // frames that it looks ahead
    int _channels;
    float _ceiling;
    float _releaseCoefficient; // of one frame
    std::int64_t _frame = 0;

    std::vector<float> _delay;

    // The gain that each of the last frames needs, and the numbers of those that may still be the lowest: their needs
    // rise from the front to the back.
    std::vector<float> _needs;
    std::vector<std::int64_t> _lowest;
    std::size_t _lowestHead = 0;
    std::size_t _lowestCount = 0;

    float _envelope = 1;
    std::vector<float> _envelopes; // the last ones, whose mean is the gain
    double _envelopeSum;
};
}
