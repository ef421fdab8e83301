#pragma once

#include <cstdint>

namespace Tornik::Services::Audio
{
// Counts beats on and on, in step with the song that plays: what pulses in the menus pulses with the music. Every
// fourth beat falls on a bar line.
class BeatClock
{
public:
    [[nodiscard]] double Beat() const { return _beat; }
    [[nodiscard]] double BeatSeconds() const { return 60 / _bpm; }

    // Into 90 to 180 by halves and doubles; 120 for what is no tempo.
    [[nodiscard]] static double Fold(double bpm);

    // `song` tells songs apart; below 0 there is none, and it goes on at the last tempo.
    void Tick(double seconds, std::int32_t song, double heardSeconds, double bpm, double beatOffset);

private:
    double _beat = 0;
    double _bpm = 120;
    bool _isLocked = false;
    std::int32_t _song = -1;
};
}
