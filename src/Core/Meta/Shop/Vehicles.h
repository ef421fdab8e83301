#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

// The vehicle of each character. One more reward, the road pattern, can lie on any of them: "Board_Red~yol".
namespace Vehicles
{
constexpr std::string_view Default = "Board_Red"; // everyone's
constexpr std::string_view PatternSuffix = "~yol";

[[nodiscard]] bool IsPatterned(std::string_view id);
[[nodiscard]] std::string_view BaseOf(std::string_view id);
[[nodiscard]] std::string Compose(std::string_view baseId, bool pattern);

[[nodiscard]] bool OwnsBase(const MetaState& state, std::string_view id);
[[nodiscard]] bool OwnsPattern(const MetaState& state);
[[nodiscard]] bool Owns(const MetaState& state, std::string_view id);

[[nodiscard]] std::string Raw(const MetaState& state, std::int32_t character);      // as saved, owned or not
[[nodiscard]] std::string Selected(const MetaState& state, std::int32_t character); // without the pattern
[[nodiscard]] bool Patterned(const MetaState& state, std::int32_t character);
[[nodiscard]] std::string LookId(const MetaState& state, std::int32_t character); // as shown and sent

// An id without the pattern keeps the character's own choice of it.
bool Select(MetaState& state, std::int32_t character, std::string_view id);
bool SetExact(MetaState& state, std::int32_t character, std::string_view id);
bool SetPattern(MetaState& state, std::int32_t character, bool on);
}
}
