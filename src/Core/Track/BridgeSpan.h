#pragma once

namespace Tornik::Core
{
// A bridge that falls once the leader is across. The others find a lower path that ramps back up to the far end.
struct BridgeSpan
{
    float Start = 0;
    float End = 0;
    float UpperY = 0; // while it stands
    float LowerY = 0;
    float RampStart = 0;
    bool Lava = false; // below
};
}
