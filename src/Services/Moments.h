#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Base/Format.h"
#include "Engine/Ui/Element.h"

// Screens tell here of moments that are worth a picture, for the tours of development builds that keep them. The
// released game has no tours, so nobody listens and nothing is even worded.
namespace Tornik::Services::Moments
{
inline std::function<void(Ui::Element& where, std::int64_t ms, const std::string& name)> Seen;
inline std::function<void(Ui::Element& where, std::int64_t ms)> Ended;
inline std::function<bool()> Kept; // whether a tour goes on now

// Then nothing but the player stops what is shown.
[[nodiscard]] inline bool AreKept()
{
    return Kept && Kept();
}

// It looks its best so many milliseconds from now.
template <typename... Values>
void Tell(Ui::Element* where, std::int64_t ms, std::string_view name, const Values&... values)
{
    if (Seen && where)
        Seen(*where, ms, Format(name, values...));
}
// Nothing more is to be seen then of what was going on.
inline void End(Ui::Element* where, std::int64_t ms)
{
    if (Ended && where)
        Ended(*where, ms);
}
}
