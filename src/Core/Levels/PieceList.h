#pragma once

#include <string_view>
#include <vector>

namespace Tornik::Core
{
// Names of catalogue pieces in course order. They view text that outlives them, mostly the level sets themselves.
using PieceList = std::vector<std::string_view>;
}
