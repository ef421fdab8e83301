#pragma once

#include <string>

#include "Core/Levels/LevelRef.h"

namespace Tornik::UI::LevelText
{
[[nodiscard]] std::string Title(Core::LevelRef level); // empty for one that isn't there
}
