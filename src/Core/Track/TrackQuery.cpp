#include "Core/Track/TrackQuery.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Base/Errors.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/DeckRules.h"

namespace Tornik::Core
{
namespace
{
constexpr std::int32_t NeverTouched = -1;
constexpr std::int32_t Closed = std::numeric_limits<std::int32_t>::min();

template <typename T>
void Restore(std::vector<T>& to, const std::vector<T>& from)
{
    if (to.size() == from.size())
        std::copy(from.begin(), from.end(), to.begin());
}

template <typename Spans, typename Matches>
int FirstIndex(const Spans& spans, const Matches& matches)
{
    const auto found = std::find_if(spans.begin(), spans.end(), matches);
    return found == spans.end() ? -1 : static_cast<int>(found - spans.begin());
}

template <typename Spans, typename Matches>
auto FirstOf(const Spans& spans, const Matches& matches) -> const typename Spans::value_type*
{
    const auto found = std::find_if(spans.begin(), spans.end(), matches);
    return found == spans.end() ? nullptr : &*found;
}
}

TrackQuery::TrackQuery(std::shared_ptr<const TrackProfile> profile) : _profile(std::move(profile))
{
    if (!_profile)
        throw ArgumentNullError("Parkur gerekli.", "profile");
    _state.Bridges.resize(_profile->Bridges().size());
    _state.GateOpenUntil.assign(_profile->GateCount(), Closed);
    _state.PlateTouch.assign(_profile->Plates().size(), NeverTouched);
    _state.Platforms.resize(_profile->Ferries().size());
}

void TrackQuery::SetRaceContext(std::vector<const RunnerState*> runners, const ItemSystem* items)
{
    _runners = std::move(runners);
    _items = items;
}

void TrackQuery::SaveTo(TrackSnapshot& snapshot) const
{
    snapshot = _state;
}

void TrackQuery::LoadFrom(const TrackSnapshot& snapshot)
{
    Restore(_state.Bridges, snapshot.Bridges);
    Restore(_state.GateOpenUntil, snapshot.GateOpenUntil);
    Restore(_state.PlateTouch, snapshot.PlateTouch);
    Restore(_state.Platforms, snapshot.Platforms);
    _state.PlateTick = snapshot.PlateTick;
}

void TrackQuery::UpdateCollapses(float leaderX, std::int32_t tick)
{
    constexpr float Margin = 0.5f;
    for (std::size_t i = 0; i < _state.Bridges.size(); ++i)
    {
        if (!_state.Bridges[i].Collapsed && leaderX > Bridges()[i].End + Margin)
            _state.Bridges[i] = {true, tick};
    }
}

int TrackQuery::CollapsedBridgeAt(float x) const
{
    for (std::size_t i = 0; i < _state.Bridges.size(); ++i)
    {
        if (_state.Bridges[i].Collapsed && Bridges()[i].Start < x && x < Bridges()[i].End)
            return static_cast<int>(i);
    }
    return -1;
}

float TrackQuery::HeightAt(float x) const
{
    const int index = CollapsedBridgeAt(x);
    if (index < 0)
        return _profile->HeightAt(x);
    const BridgeSpan& bridge = Bridges()[index];
    if (x <= bridge.RampStart)
        return bridge.LowerY;
    return bridge.LowerY + (bridge.UpperY - bridge.LowerY) * ((x - bridge.RampStart) / (bridge.End - bridge.RampStart));
}

float TrackQuery::SlopeAt(float x) const
{
    const int index = CollapsedBridgeAt(x);
    if (index < 0)
        return _profile->SlopeAt(x);
    const BridgeSpan& bridge = Bridges()[index];
    return x <= bridge.RampStart ? 0 : (bridge.UpperY - bridge.LowerY) / (bridge.End - bridge.RampStart);
}

bool TrackQuery::OnLavaLowerPath(float x, float y) const
{
    const int index = CollapsedBridgeAt(x);
    return index >= 0 && Bridges()[index].Lava && y < Bridges()[index].UpperY - 0.5f;
}

bool TrackQuery::SafeNow(float x, int layer) const
{
    if (layer >= 0)
        return true;
    for (std::size_t i = 0; i < _state.Bridges.size(); ++i)
    {
        const BridgeSpan& bridge = Bridges()[i];
        if (_state.Bridges[i].Collapsed && bridge.Lava && bridge.Start <= x + 3 && x - 2 <= bridge.End)
            return false;
    }
    return true;
}

const BridgeSpan* TrackQuery::TryGetNextDrop(float x, float lookahead) const
{
    for (std::size_t i = 0; i < _state.Bridges.size(); ++i)
    {
        const BridgeSpan& bridge = Bridges()[i];
        if (_state.Bridges[i].Collapsed && x <= bridge.Start && bridge.Start <= x + lookahead)
            return &bridge;
    }
    return nullptr;
}

void TrackQuery::UpdatePlates(std::int32_t tick)
{
    _state.PlateTick = tick;
    for (std::size_t i = 0; i < _state.PlateTouch.size(); ++i)
    {
        if (_state.PlateTouch[i] != NeverTouched)
            continue;
        const auto stepsOn = [&plate = _profile->Plates()[i]](const RunnerState* runner)
        {
            return runner->Grounded && runner->LedgeIndex < 0 && runner->FerryIndex < 0 &&
                   !(runner->RespawnRemaining > 0) && plate.Contains(runner->X);
        };
        if (std::any_of(_runners.begin(), _runners.end(), stepsOn))
            _state.PlateTouch[i] = tick;
    }
}

bool TrackQuery::IsPlateBroken(int index, std::int32_t tick) const
{
    const std::int32_t touch = PlateTouchTick(index);
    return touch >= 0 && tick >= touch + TrackProfile::PlateBreakTicks;
}

int TrackQuery::PlateAt(float x) const
{
    return FirstIndex(_profile->Plates(), [x](const PlateSpan& plate) { return plate.Contains(x); });
}

std::int32_t TrackQuery::GateOpenUntil(int gate) const
{
    return gate >= 0 && gate < GateCount() ? _state.GateOpenUntil[gate] : Closed;
}

void TrackQuery::BreakGate(int gate, std::int32_t tick)
{
    if (gate >= 0 && gate < GateCount())
        _state.GateOpenUntil[gate] = tick + TrackProfile::GateOpenTicks;
}

const LedgeSpan* TrackQuery::TryGetNextGate(float x, float lookahead) const
{
    return FirstOf(Ledges(), [=](const LedgeSpan& deck)
                   { return deck.EnteredByGate() && x < deck.Start && deck.Start - x <= lookahead; });
}

const LedgeSpan* TrackQuery::TryGetNextLanding(float x, float lookahead) const
{
    constexpr float JumpLength = 18;
    return FirstOf(
        Ledges(), [=](const LedgeSpan& deck)
        { return deck.Kind == DeckKind::Landing && x < deck.Start && deck.Start - x <= lookahead + JumpLength; });
}

const LedgeSpan* TrackQuery::TryGetNextLedge(float x, float lookahead) const
{
    return FirstOf(Ledges(), [=](const LedgeSpan& deck)
                   { return DeckRules::Of(deck.Kind).IsJumpedOnto && x < deck.Start && deck.Start - x <= lookahead; });
}

int TrackQuery::LedgeAt(float x) const
{
    return FirstIndex(Ledges(), [x](const LedgeSpan& deck) { return deck.Contains(x); });
}

int TrackQuery::ForkAt(float x) const
{
    return FirstIndex(Ledges(),
                      [x](const LedgeSpan& deck) { return deck.Kind != DeckKind::Ledge && deck.InForkZone(x); });
}

std::optional<float> TrackQuery::DownhillAhead(float x, float lookahead) const
{
    constexpr float Downhill = -0.2f;
    for (float at = x; at <= x + lookahead && at < Length(); ++at)
    {
        if (_profile->HasGround(at) && _profile->SlopeAt(at) < Downhill)
            return at;
    }
    return std::nullopt;
}
}
