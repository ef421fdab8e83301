#include "Track/CourseShades.h"

namespace Tornik::Track
{
float Hash(float value)
{
    const float wave = std::sin(value * 12.9898f + 78.233f) * 43758.547f;
    return wave - std::floor(wave);
}
}
