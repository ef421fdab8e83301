/*
 * Reads curves and gradients at a time. Both go through Between, which finds the two neighbouring
 * keys and lets the caller blend them; a gradient does so separately for colour and alpha.
 */
#include "Engine/Render/Curves.h"

#include <algorithm>

namespace Tornik
{
namespace
{
// Between the keys around a time: the one before, the one after and how far between them.
template <typename Key, typename Mix>
auto Between(const std::vector<Key>& keys, float time, Mix mix)
{
    // Takes keys sorted by time, and at least one; callers handle empty lists themselves.
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.Time >= time; });
    if (next == keys.end())
        return mix(keys.back(), keys.back(), 0.0f);
    if (next == keys.begin())
        return mix(*next, *next, 0.0f);
    // The earlier key lies strictly before time and the next one not, so their distance is never
    // 0. Keys of 2 at time 0 and 4 at time 1 give 2.5 at 0.25.
    return mix(*std::prev(next), *next, InverseLerp(std::prev(next)->Time, next->Time, time));
}
}

float Curve::At(float time) const
{
    return Keys.empty() ? 1
                        : Between(Keys, time,
                                  [](const CurveKey& a, const CurveKey& b, float share)
                                  { return Lerp(a.Value, b.Value, share); });
}

Color Gradient::At(float time) const
{
    const Color color = Colors.empty() ? Color::White()
                                       : Between(Colors, time,
                                                 [](const ColorKey& a, const ColorKey& b, float share)
                                                 { return Lerp(a.Color, b.Color, share); });
    const float alpha = Alphas.empty() ? 1
                                       : Between(Alphas, time,
                                                 [](const CurveKey& a, const CurveKey& b, float share)
                                                 { return Lerp(a.Value, b.Value, share); });
    // Replaces whatever alpha the colour keys brought along.
    return color.WithAlpha(alpha);
}
}
