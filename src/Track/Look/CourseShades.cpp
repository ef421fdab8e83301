#include "Track/Look/CourseShades.h"

namespace Tornik::Track
{
float Hash(float value)
{
    return Hash(value, 1);
}
float Hash(float value, int about)
{
    return Fraction(std::sin(value * 12.9898f + static_cast<float>(about) * 78.233f) * 43758.547f);
}
}
