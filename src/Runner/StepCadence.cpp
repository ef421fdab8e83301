/*
 * Hides uneven numbers of steps: Rebase draws from one usual step before `next` and keeps the
 * difference, which Offset lets die away.
 */
#include "Runner/StepCadence.h"

#include <utility>

#include "Runner/CorrectionSmoothing.h"

namespace Tornik::Runner
{
Vec3 StepCadence::Rebase(int steps, Vec3 current, Vec3 next, float snap)
{
    const int lastSteps = std::exchange(_lastSteps, steps);
    _isHolding = steps < 1 && lastSteps < 1;
    if (steps == 1)
        _travel = next - current;
    if (steps == 1 || _isHolding)
        return current;

    // Two steps of 0.1 from 0 to 0.2: draws from 0.1 with an offset of -0.1, so nothing jumps.
    const Vec3 from = next - _travel;
    const Vec3 jump = current - from;
    if (std::abs(jump.X) > snap || std::abs(jump.Y) > snap)
        return current;
    _offset += jump;
    return from;
}

Vec3 StepCadence::Offset(float dt)
{
    if (!_isHolding)
        _offset = CorrectionSmoothing::Step(_offset, dt);
    return _offset;
}

void StepCadence::Clear()
{
    *this = {};
}
}
