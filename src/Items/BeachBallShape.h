#pragma once

#include "Engine/Scene/Template.h"

namespace Tornik::Items
{
// Striped, of radius 0.45 m around its middle.
[[nodiscard]] TemplatePtr BeachBallTemplate();
}
