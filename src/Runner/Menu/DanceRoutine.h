#pragma once

#include <array>

#include "Runner/RigClip.h"

namespace Tornik::Runner
{
// Two or three dances, one after the other, that begin and end with the bars of the music.
class DanceRoutine
{
public:
    static constexpr int BarBeats = 4;
    static constexpr int FigureBeats = 8;

    // `chance`, 0..1, chooses the first figure: another one than was danced last.
    void Start(int figures, double beat, float chance);
    void Stop() { _isRunning = false; }
    // Whether another figure begins with this beat; after the last one the routine is over.
    bool Tick(double beat);

    [[nodiscard]] bool IsRunning() const { return _isRunning; }
    [[nodiscard]] RigClip Figure() const { return _figure; }  // the current or last one
    [[nodiscard]] double EndBeat() const { return _endBeat; } // of the current figure

private:
    void Next();

    std::array<RigClip, 3> _plan{};
    int _length = 0;
    int _at = 0;
    bool _isRunning = false;
    double _endBeat = 0;
    RigClip _figure = RigClip::Dance;
};
}
