#pragma once

#include "Core/Levels/LevelRef.h"

namespace Tornik::Track
{
// A level that a benchmark runs on, and what there is to see.
struct ShownLevel
{
    const char* Shows;
    Core::LevelRef Ref;
};
}
