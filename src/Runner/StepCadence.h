#pragma once

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
// Online a frame may bring no step of the race or several. A runner is still drawn as if it took one at a time: what it
// is ahead or behind becomes an offset that dies away.
class StepCadence
{
public:
    // Where to draw from on the way to `next`, after `steps` steps that led there from `current`. Jumps of more than
    // `snap` metres are not smoothed.
    Vec3 Rebase(int steps, Vec3 current, Vec3 next, float snap);
    Vec3 Offset(float dt); // goes on by a frame
    void Clear();

private:
    Vec3 _travel; // of the last single step
    Vec3 _offset;
    int _lastSteps = 1;
    bool _isHolding = false; // no step twice in a row: the runner stands, and so does its offset
};
}
