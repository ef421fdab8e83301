#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <ranges>
#include <vector>

// The saved state's lists are as long as the version that wrote them made them: what is missing reads as empty, and
// whoever writes makes room first.
namespace Tornik::Core::Meta::Lists
{
template <typename T>
[[nodiscard]] const T& At(const std::vector<T>& list, std::int32_t index)
{
    static const T missing{};
    return index >= 0 && static_cast<std::size_t>(index) < list.size() ? list[static_cast<std::size_t>(index)]
                                                                       : missing;
}

template <typename T>
void Grow(std::vector<T>& list, std::int32_t length)
{
    if (list.size() < static_cast<std::size_t>(length))
        list.resize(static_cast<std::size_t>(length));
}

// The entry to write to, in a list of at least `length` entries.
template <typename T>
[[nodiscard]] T& Room(std::vector<T>& list, std::int32_t index, std::int32_t length)
{
    Grow(list, length);
    return list[static_cast<std::size_t>(index)];
}

template <std::ranges::input_range List, typename Value>
[[nodiscard]] bool Contains(const List& list, const Value& value)
{
    return std::ranges::find(list, value) != std::ranges::end(list);
}

// Of the first entry with the value, which may be one of its fields; -1 without one.
template <std::ranges::random_access_range List, typename Value, typename Projection = std::identity>
[[nodiscard]] std::int32_t IndexOf(const List& list, const Value& value, Projection projection = {})
{
    const auto found = std::ranges::find(list, value, projection);
    return found == std::ranges::end(list) ? -1 : static_cast<std::int32_t>(found - std::ranges::begin(list));
}
}
