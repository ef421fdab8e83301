#pragma once

#include <string>

#include "Services/Input/Pad.h"

namespace Tornik::Race
{
// What does it on the keyboard or the gamepad in hand; empty where a finger does.
[[nodiscard]] std::string KeyLabel(Services::PadAction action);
}
