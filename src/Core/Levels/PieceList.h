#pragma once

#include <algorithm>
#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

namespace Tornik::Core
{
// Names of catalogue pieces in course order. They view text that outlives them, mostly the level sets themselves.
using PieceList = std::vector<std::string_view>;

// A family of pieces is known by how their names begin.
[[nodiscard]] inline bool StartsWithAny(std::string_view piece, std::span<const std::string_view> prefixes)
{
    return std::any_of(prefixes.begin(), prefixes.end(), [&](auto prefix) { return piece.starts_with(prefix); });
}
[[nodiscard]] inline bool StartsWithAny(std::string_view piece, std::initializer_list<std::string_view> prefixes)
{
    return StartsWithAny(piece, std::span(prefixes.begin(), prefixes.size()));
}
}
