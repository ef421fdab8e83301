/*
 * Sorts each threat that Poll sees end into perfect, graze or a kind of miss, and counts the press
 * offsets by input and connection. Begin has to come before the first Poll of a race, so that the
 * state's present threat isn't counted. A miss without a press stays under watch until the next
 * duck press or threat, because a late press shows up after the verdict. The static functions work
 * from their arguments alone.
 */
#include "Core/Meta/Story/DodgeTiming.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "Base/Format.h"
#include "Core/Race/RunnerState.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int32_t EarlyHintFloor = -40; // nobody calls an earlier one early
}

void DodgeTiming::Begin(const RunnerState& state)
{
    _seenThreat = state.LastThreatTick;
}

void DodgeTiming::Clear()
{
    const std::int32_t seen = _seenThreat;
    const std::int32_t grace = GraceTicks;
    *this = {};
    // Kept so that the next Poll doesn't count the last threat again. A watched miss is dropped,
    // as MissNoPress is back at 0 and must not be lowered.
    _seenThreat = seen;
    GraceTicks = grace;
}

void DodgeTiming::CountOffset(std::size_t channel, std::int32_t offset)
{
    // Offsets beyond the range land in the outermost buckets: -45 counts with -30 in bucket 0.
    ++_offsets[channel][static_cast<std::size_t>(std::clamp(offset, MinOffset, MaxOffset) - MinOffset)];
}

bool DodgeTiming::Poll(const RunnerState& s, Input input, bool isOnline, std::int32_t ringLead)
{
    // Comes first: a new threat ends the watch below, and a late press seen in the same frame
    // would be lost.
    WatchLate(s);
    if (s.LastThreatTick < 0 || s.LastThreatTick == _seenThreat)
        return false;
    _seenThreat = s.LastThreatTick;
    _lateCheck = NotWatching;
    const auto kind = static_cast<std::size_t>(input);
    const std::size_t channel = kind * 2 + (isOnline ? 1 : 0);
    const bool hasPressed = s.LastThreatOffset >= Unrelated; // without a press it's the least value
    if (s.LastDodgeTick == s.LastThreatTick)
        ++(s.LastDodgePerfect ? Perfect : Graze);
    else if (hasPressed)
        ++MissPressed;
    else
    {
        ++MissNoPress;
        _lateChannel = channel;
        _lateCheck = s.LastThreatTick;
        _lateDuck = s.DuckPressTick;
    }
    if (hasPressed)
        CountOffset(channel, s.LastThreatOffset);
    _lead[kind] = ringLead;
    return true;
}

void DodgeTiming::WatchLate(const RunnerState& s)
{
    if (_lateCheck == NotWatching || s.DuckPressTick == _lateDuck)
        return;
    const std::int32_t check = std::exchange(_lateCheck, NotWatching);
    if (!IsLatePress(s.DuckPressTick, check, GraceTicks))
        return;
    // Moves the miss from one count to the other, so Count() stays the same.
    --MissNoPress;
    ++MissLate;
    CountOffset(_lateChannel, s.DuckPressTick + GraceTicks - check);
}

bool DodgeTiming::IsLatePress(std::int32_t duckPress, std::int32_t check, std::int32_t grace)
{
    // The contact lies `grace` ticks before the check. With check 103 and grace 3, a press at 110
    // has offset 10 and is late; at 103 it's 3, still within the grace.
    const std::int32_t offset = duckPress + grace - check;
    return offset > grace && offset <= LateTicks;
}

float DodgeTiming::RingProgress(std::int32_t contact, std::int32_t trigger, float lead, float now)
{
    // At least one tick, so nothing is divided by zero. Contact 100, trigger 60 and lead 10 make a
    // way of 30; at 75 the progress is 0.5.
    const float way = std::max(1.0f, static_cast<float>(contact - trigger) - lead);
    return std::clamp(1 - (static_cast<float>(contact) - lead - now) / way, 0.0f, 1.0f);
}

bool DodgeTiming::RingGreen(std::int32_t contact, float lead, float now, float blendTicks)
{
    return static_cast<float>(contact) - lead - now <= blendTicks;
}

DodgeTiming::Hint DodgeTiming::HintFor(bool isDodged, bool isPerfect, std::int32_t offset, std::int32_t perfectTicks)
{
    if (!isDodged)
        return offset >= EarlyHintFloor ? Hint::Early : Hint::None;
    if (isPerfect)
        return Hint::None;
    // With 4 perfect ticks, -4 is early and -3 is late.
    return offset < 1 - perfectTicks ? Hint::Early : Hint::Late;
}

std::string DodgeTiming::ToJson() const
{
    // In the order of Poll's channels, input * 2 + online: an online swipe is 3, `s1`.
    constexpr std::string_view Names[Channels] = {"b0", "b1", "s0", "s1", "p0", "p1"};
    std::string text = Format("{{\"k\":{0},\"g\":{1},\"m\":{2},\"x\":{3},\"l\":{4},\"lb\":{5},\"ls\":{6},\"lp\":{7}",
                              Perfect, Graze, MissPressed, MissNoPress, MissLate, _lead[0], _lead[1], _lead[2]) +
                       Format(",\"o\":{0},\"h\":{{", MinOffset);
    bool isFirst = true;
    for (std::size_t channel = 0; channel < Channels; ++channel)
    {
        if (std::ranges::all_of(_offsets[channel], [](std::int32_t count) { return count == 0; }))
            continue;
        text += Format("{0}\"{1}\":[", isFirst ? "" : ",", Names[channel]);
        isFirst = false;
        for (std::size_t i = 0; i < _offsets[channel].size(); ++i)
            text += Format("{0}{1}", i == 0 ? "" : ",", _offsets[channel][i]);
        text += "]";
    }
    return text + "}}";
}
}
