#pragma once

#include <string>

#include "Services/Haptics/HapticCue.h"

// A cue as the text that other phones and their authoring tools read: a pattern of events and curves in JSON,
// version 1.0.
namespace Tornik::Services::HapticAhap
{
[[nodiscard]] std::string Build(const HapticCue& cue); // one line
}
