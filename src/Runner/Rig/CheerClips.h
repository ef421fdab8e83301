#pragma once

#include "Core/Meta/Shop/Look.h"
#include "Runner/RigClip.h"

// How a cheer is played. Unknown ones are the classic one, once.
namespace Tornik::Runner::CheerClips
{
[[nodiscard]] RigClip Clip(Core::Meta::CheerKind kind);
[[nodiscard]] float Seconds(Core::Meta::CheerKind kind); // of one round
[[nodiscard]] bool Loops(Core::Meta::CheerKind kind);
}
