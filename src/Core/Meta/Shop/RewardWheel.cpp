#include "Core/Meta/Shop/RewardWheel.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <span>
#include <utility>

#include "Base/Numbers.h"
#include "Base/Text.h"

namespace Tornik::Core::Meta::RewardWheel
{
namespace
{
bool Holds(const Slices& slices, std::int32_t index)
{
    return index >= 0 && static_cast<std::size_t>(index) < slices.size();
}

std::int64_t Weight(const Slices& slices, std::int32_t from, std::size_t count)
{
    std::int64_t sum = 0;
    for (const WheelSlice& slice : std::span(slices).subspan(static_cast<std::size_t>(from), count))
        sum += slice.Weight;
    return sum;
}

// What some of the weight makes of a whole of 360 degrees or 100 percent.
float Share(const Slices& slices, std::int64_t weight, float whole)
{
    const std::int64_t sum = Weight(slices, 0, slices.size());
    return sum > 0 ? static_cast<float>(weight) * whole / static_cast<float>(sum) : 0;
}
}

std::int32_t Count(const MetaState& state)
{
    const bool apart = Opening(state) && !Find(state.Wheels, state.WheelOpening.Id);
    return static_cast<std::int32_t>(state.Wheels.size()) + (apart ? 1 : 0);
}

bool Opening(const MetaState& state)
{
    return !state.WheelOpening.Id.empty();
}

const PendingWheel* Find(const std::vector<PendingWheel>& list, std::string_view id)
{
    const auto found = std::ranges::find(list, id, &PendingWheel::Id);
    return id.empty() || found == list.end() ? nullptr : &*found;
}

const PendingWheel* FindBySource(const MetaState& state, std::string_view source, std::string_view reference)
{
    const auto found = std::ranges::find_if(state.Wheels, [&](const PendingWheel& wheel)
                                            { return wheel.Src == source && wheel.Ref == reference; });
    return found == state.Wheels.end() ? nullptr : &*found;
}

const PendingWheel* Next(const MetaState& state)
{
    if (Opening(state))
    {
        const PendingWheel* listed = Find(state.Wheels, state.WheelOpening.Id);
        return listed ? listed : &state.WheelOpening;
    }
    const auto oldest = std::ranges::min_element(state.Wheels, {}, &PendingWheel::At);
    return oldest == state.Wheels.end() ? nullptr : &*oldest;
}

void BeginOpen(MetaState& state, const PendingWheel& wheel)
{
    state.WheelOpening = wheel;
}

void EndOpen(MetaState& state, std::string_view id)
{
    if (Opening(state) && state.WheelOpening.Id == id)
        state.WheelOpening = {};
}

void Mirror(MetaState& state, std::vector<PendingWheel> pending, Slices slices)
{
    std::erase_if(pending,
                  [](const PendingWheel& wheel) { return wheel.Id.empty() || wheel.Tier < 0 || wheel.Tier >= Tiers; });
    std::ranges::stable_sort(pending, {}, &PendingWheel::At);
    state.Wheels = std::move(pending);
    if (!slices.empty())
        state.WheelSlices = std::move(slices);
}

Slices SlicesOf(const Slices& all, std::int32_t tier)
{
    Slices slices;
    std::ranges::copy_if(all, std::back_inserter(slices),
                         [tier](const WheelSlice& slice) { return slice.Tier == tier && slice.Weight > 0; });
    return slices;
}

std::vector<std::int32_t> Percents(const Slices& slices)
{
    std::vector<double> exact;
    std::vector<std::int32_t> shown;
    for (std::int32_t i = 0; i < std::ssize(slices); ++i)
    {
        exact.push_back(static_cast<double>(Share(slices, Weight(slices, i, 1), 100)));
        shown.push_back(RoundHalfEvenToInt(exact.back()));
    }
    // Where rounding made too much or too little of the whole, the one that is off the most gives way.
    for (std::int32_t rest = 100 - std::accumulate(shown.begin(), shown.end(), 0); rest != 0 && !shown.empty();)
    {
        const std::int32_t step = rest > 0 ? 1 : -1;
        std::size_t most = 0;
        for (std::size_t i = 1; i < shown.size(); ++i)
            if (step * (exact[i] - shown[i]) > step * (exact[most] - shown[most]))
                most = i;
        shown[most] += step;
        rest -= step;
    }
    return shown;
}

SliceArc Arc(const Slices& slices, std::int32_t index)
{
    if (!Holds(slices, index))
        return {};
    const std::int64_t before = Weight(slices, 0, static_cast<std::size_t>(index));
    return {Share(slices, before, 360), Share(slices, Weight(slices, index, 1), 360)};
}

std::int32_t SliceAt(const Slices& slices, float rotation)
{
    const float pointer = Mod360(-rotation);
    const auto count = static_cast<std::int32_t>(slices.size());
    for (std::int32_t i = 0; i < count; ++i)
        if (const SliceArc arc = Arc(slices, i); arc.Start <= pointer && pointer < arc.Start + arc.Sweep)
            return i;
    return count - 1; // the arcs may end a little short of 360
}

float Mod360(float angle)
{
    const float rest = std::fmod(angle, 360.0f);
    const float positive = rest < 0 ? rest + 360 : rest;
    return positive < 360 ? positive : 0; // a tiny negative rest rounds up to the whole turn
}

float Clamp01(float value)
{
    return std::clamp(value, 0.0f, 1.0f);
}

float RestAngle(const Slices& slices, std::int32_t index, float u)
{
    const SliceArc arc = Arc(slices, index);
    return Mod360(-(arc.Start + arc.Sweep * ((Clamp01(u) - 0.5f) * LandingSpan + 0.5f)));
}

float LandingPoint(std::string_view id)
{
    return static_cast<float>(Text::Hash16(id) % 1000) / 1000;
}

Stop Plan(float angle, float speed, float rest, float minSeconds)
{
    const float start = std::max(1.0f, speed);
    const float least = start * minSeconds / 3; // the easing begins at three times its mean speed
    float travel = Mod360(rest - angle);
    if (least > travel)
        travel += std::ceil((least - travel) / 360) * 360;
    return {travel, travel * 3 / start};
}

float Ease(float t, float seconds)
{
    if (seconds <= 0)
        return 1;
    const float left = 1 - Clamp01(t / seconds);
    return 1 - left * left * left;
}

float LabelWidth(float sweep, float innerRadius, float max)
{
    const float half = std::min(sweep, 180.0f) / 2 * std::numbers::pi_v<float> / 180;
    return std::max(0.0f, std::min(max, 2 * innerRadius * std::sin(half) * 0.9f));
}
}
