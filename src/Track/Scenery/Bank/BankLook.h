#pragma once

#include <vector>

#include "Engine/Scene/Template.h"

namespace Tornik::Track
{
// The land before the course, towards the viewer.
struct BankLook
{
    bool AlpsFront = false;
    bool AlpsFrontHigh = false;            // in high mountains: stones and old snow
    std::vector<TemplatePtr> AlpsFrontKit; // what grows and lies there
    bool AlpsFrontSteady = false;          //   without gaps
};
}
