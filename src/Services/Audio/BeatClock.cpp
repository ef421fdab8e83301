#include "Services/Audio/BeatClock.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Numbers.h"

namespace Tornik::Services::Audio
{
namespace
{
constexpr double MinBpm = 90;
constexpr double MaxBpm = 180;
constexpr double LockSeconds = 0.75;
constexpr double MaxStepBeats = 0.05;
constexpr double HitchSeconds = 0.25;
constexpr double JumpBeats = 0.5;
constexpr double BarBeats = 4;
}

double BeatClock::Fold(double bpm)
{
    if (!(bpm > 0) || std::isinf(bpm))
        return 120;
    while (bpm < MinBpm)
        bpm *= 2;
    while (bpm > MaxBpm)
        bpm /= 2;
    return bpm;
}

void BeatClock::Tick(double seconds, std::int32_t song, double heardSeconds, double bpm, double beatOffset)
{
    if (song < 0)
    {
        _isLocked = false;
        _beat += seconds / BeatSeconds();
        return;
    }
    _bpm = Fold(bpm);
    _beat += seconds / BeatSeconds();
    const bool isSameSong = std::exchange(_song, song) == song;
    double error = (heardSeconds - beatOffset) / BeatSeconds() - _beat;
    error -= BarBeats * RoundHalfEven(error / BarBeats);

    // A hitch of the game is made good at once, everything else too slowly to be seen.
    const bool isHitch = isSameSong && seconds > HitchSeconds && std::abs(error) > JumpBeats;
    if (!std::exchange(_isLocked, true) || isHitch)
        _beat += error;
    else
        _beat += std::clamp((1 - std::exp(-seconds / LockSeconds)) * error, -MaxStepBeats, MaxStepBeats);
}
}
