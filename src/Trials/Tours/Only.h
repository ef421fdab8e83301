#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Text.h"
#include "Trials/Tours/TourEnd.h"

namespace Tornik::UI
{
// Whether a tour shall go there: `only` are beginnings of names, by commas. Without any it goes everywhere.
[[nodiscard]] inline bool IsAskedFor(std::string_view name, std::string_view only)
{
    const auto isMeant = [name](const std::string& beginning)
    {
        const std::string word = Text::Trim(beginning);
        return !word.empty() && name.starts_with(word);
    };
    return Text::IsBlank(only) || std::ranges::any_of(Text::Split(only, ','), isMeant);
}

// Those of the tables that are asked for. None is a fault, and the tour's end: a tour that has seen nothing would
// praise whatever is there.
template <typename Place>
[[nodiscard]] std::vector<const Place*> AskedFor(std::initializer_list<std::span<const Place>> tables,
                                                 std::string_view only)
{
    std::vector<const Place*> places;
    for (const auto& table : tables)
        for (const Place& place : table)
            if (IsAskedFor(place.Name, only))
                places.push_back(&place);
    if (places.empty())
        TourEnd::Tell(std::array{"nothing here has a name that begins so: " + std::string(only)});
    return places;
}
}
