#pragma once

namespace Tornik
{
// The one difference between the released program and the one for development: each defines it for itself.
[[nodiscard]] bool IsDevelopmentBuild();
}
