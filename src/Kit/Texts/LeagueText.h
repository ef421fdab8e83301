#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Core::Meta
{
struct MetaState;
}

// How every screen words leagues. A league that isn't there counts as the nearest one.
namespace Tornik::UI::LeagueText
{
[[nodiscard]] std::int32_t Clamp(std::int32_t league);
[[nodiscard]] std::string Short(std::int32_t league); // "Altın"
[[nodiscard]] std::string Name(std::int32_t league);  // "Altın Ligi"
[[nodiscard]] std::string Line(std::int32_t rating);  // "Altın Ligi · 1712"
[[nodiscard]] std::string ToNext(std::int32_t rating);
[[nodiscard]] std::string Emblem(std::int32_t league);              // the class of its picture
[[nodiscard]] std::string Rule(const Core::Meta::MetaState* state); // what keeps the player from losing points
}
