#pragma once

#include <string>

namespace Tornik::Tests
{
// As JSON; `write` makes the text of one.
template <typename Items, typename Write>
std::string List(const Items& items, Write&& write)
{
    std::string text = "[";
    for (const auto& item : items)
        text += (text.size() > 1 ? "," : "") + std::string(write(item));
    return text + "]";
}
}
