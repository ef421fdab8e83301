#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"

// How the clan messages are read: what is too long is cut and what is out of range is clamped, never refused.
namespace Tornik::Core::Clan::ClanCodec
{
using Meta::MiniJson::Value;

constexpr std::int32_t MaxText = 64;
constexpr std::int32_t MaxRoom = 128;
constexpr std::int32_t MaxTag = 8;
constexpr std::size_t MaxRows = 120; // places of a list that are looked at, whatever stands in them
constexpr std::int32_t MaxCount = 1'000'000;
constexpr std::int32_t MaxInt = 0x7FFFFFFF;
constexpr std::int32_t MaxBadge = 3;
constexpr std::size_t MaxMuted = 29;

[[nodiscard]] inline bool Bool(const Value& object, std::string_view key)
{
    return object[key].IsTrue();
}
[[nodiscard]] inline std::string Text(const Value& object, std::string_view key, std::int32_t max = MaxText)
{
    return Tornik::Text::Cut16(Meta::MiniJson::Str(object, key), max);
}
[[nodiscard]] inline std::int32_t Int(const Value& object, std::string_view key, std::int32_t low, std::int32_t high,
                                      std::int32_t fallback = 0)
{
    const double* number = object[key].AsNumber();
    if (!number || std::isnan(*number))
        return fallback;
    return static_cast<std::int32_t>(std::clamp<double>(*number, low, high));
}
// A moment or a while.
[[nodiscard]] inline std::int64_t Ms(const Value& object, std::string_view key)
{
    return std::clamp<std::int64_t>(Meta::MiniJson::Num(object, key, 0), 0, MaxCount * Dates::DayMs);
}

// Calls `read` for the objects of the list, from the place `from` on.
template <typename Read>
void EachRow(const Value& list, Read read, std::size_t from = 0)
{
    const auto& items = list.Items();
    for (std::size_t i = from; i < std::min(items.size(), from + MaxRows); ++i)
        if (items[i].IsObject())
            read(items[i]);
}

// Each entry in its place, 0 for what isn't a count.
[[nodiscard]] std::vector<std::int32_t> Counts(const Value& list, std::int32_t max = MaxCount);
// The texts that can be ids, each once.
[[nodiscard]] std::vector<std::string> Ids(const Value& list, std::size_t most);
}
