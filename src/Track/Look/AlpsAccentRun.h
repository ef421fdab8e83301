#pragma once

#include <vector>

#include "Engine/Scene/Template.h"

namespace Tornik::Track
{
// A row of small things beside a stretch of the course.
struct AlpsAccentRun
{
    float From = 0; // parts of the course, 0..1
    float To = 0;
    float Z = 0;       // metres across
    float Spacing = 0; // metres
    std::vector<TemplatePtr> Kit;
};
}
