/*
 * Turns seconds into text, either with two decimals and the decimal mark of the language or as
 * minutes and seconds.
 */
#include "Core/Results/RaceTime.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"

namespace Tornik::Core::Results::RaceTime
{
std::string Number(float seconds, bool english)
{
    // NaN, infinity and negative times all read as zero.
    std::string text = Format("{0:0.00}", std::isfinite(seconds) ? std::max(0.0f, seconds) : 0.0f);
    if (!english)
        std::ranges::replace(text, '.', ',');
    return text;
}
std::string Seconds(float seconds, bool english)
{
    return Number(seconds, english) + (english ? " s" : " sn");
}
std::string Clock(float seconds)
{
    // Rounding before the split keeps 59.6 from reading 0:60; it gives 1:00.
    const int whole = std::max(0, RoundHalfEvenToInt(seconds));
    return Tornik::Format("{0}:{1:00}", whole / 60, whole % 60);
}
std::string Gap(float seconds, bool english)
{
    return "+" + Number(seconds, english);
}
}
