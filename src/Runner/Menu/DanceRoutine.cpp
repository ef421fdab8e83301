#include "Runner/Menu/DanceRoutine.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Runner
{
void DanceRoutine::Start(int figures, double beat, float chance)
{
    const auto other = [](RigClip figure) { return figure == RigClip::Dance ? RigClip::DanceTwerk : RigClip::Dance; };
    RigClip first = chance < 0.5f ? RigClip::Dance : RigClip::DanceTwerk;
    if (first == _figure)
        first = other(first);
    _length = std::clamp(figures, 1, 3);
    _plan = {first, _length == 3 ? RigClip::DanceSpin : other(first), other(first)};
    _at = 0;
    _isRunning = true;
    _endBeat = std::ceil(beat / BarBeats) * BarBeats;
    Next();
}

void DanceRoutine::Next()
{
    _figure = _plan[static_cast<std::size_t>(_at++)];
    _endBeat += FigureBeats;
}

bool DanceRoutine::Tick(double beat)
{
    if (!_isRunning || beat < _endBeat)
        return false;
    _isRunning = _at < _length;
    if (_isRunning)
        Next();
    return _isRunning;
}
}
