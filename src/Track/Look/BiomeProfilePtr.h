#pragma once

#include <memory>

// For headers that only hold or pass on a look: BiomeProfile.h is large and changes with every new wish.
namespace Tornik::Track
{
struct BiomeProfile;
using BiomeProfilePtr = std::shared_ptr<const BiomeProfile>;

// Asks for nothing. What has no look yet is shown in this one.
[[nodiscard]] const BiomeProfilePtr& PlainLook();
}
