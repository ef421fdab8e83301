#include "Core/Track/FerrySpan.h"

#include <algorithm>

#include "Core/Race/DMath.h"

namespace Tornik::Core
{
namespace
{
constexpr float ShuttleDwellA = 2.5f; // seconds; A at the near end, B at the far end
constexpr float ShuttleDwellB = 2;
constexpr float LiftDwellB = 1;
constexpr float ShuttleSpeed = 8; // metres per second
constexpr float LiftSpeed = 15;
constexpr float RackSpeed = 13;
constexpr float BackSpeed = 16;

constexpr float TramArriveS = 1;
constexpr float TramGlide = 10; // metres travelled while it arrives
constexpr float TramDwellA = 2.5f;
constexpr float TramDwellB = 0.8f;
constexpr float TramGoneS = 1.2f;
constexpr float TramRideSpeed = 12.5f;

// There, both waits and back.
std::int32_t RoundTrip(float there, float waits, float travel)
{
    return WholeTicks(travel / BackSpeed + (there + waits));
}
}

std::int32_t FerrySpan::RaftPeriod(float travel)
{
    return std::max(1, WholeTicks(travel / RaftSpeed));
}
std::int32_t FerrySpan::ShuttlePeriod(float travel)
{
    return RoundTrip(travel / ShuttleSpeed, ShuttleDwellA + ShuttleDwellB, travel);
}
std::int32_t FerrySpan::LiftPeriod(float travel)
{
    return RoundTrip(travel / LiftSpeed, LiftDwellA + LiftDwellB, travel);
}
std::int32_t FerrySpan::RackPeriod(float travel)
{
    return RoundTrip(travel / RackSpeed, LiftDwellA + LiftDwellB, travel);
}
std::int32_t FerrySpan::TramPeriod(float travel)
{
    return WholeTicks((travel - TramGlide) / TramRideSpeed + TramDwellA + TramDwellB + TramGoneS);
}

std::int32_t FerrySpan::RunTicks() const
{
    return WholeTicks(Travel() / RaftSpeed);
}
float FerrySpan::TramRun() const
{
    return Travel() - TramGlide;
}

bool FerrySpan::Present(std::int32_t tick) const
{
    if (Draw)
        return Local(tick) < DrawDownTicks;
    if (Raft)
        return true;
    if (Surf)
        return Local(tick) < RunTicks();
    if (Chase)
        return Local(tick) < RunTicks() + ChaseDwellTicks;
    if (Tram)
        return SecondsIntoCycle(tick) < TramRun() / TramRideSpeed + TramDwellA + TramDwellB;
    return true;
}

float FerrySpan::DeckStart(std::int32_t tick, const LiftBoarding& lift) const
{
    return MotionAt(tick, lift).DeckStart;
}
float FerrySpan::Velocity(std::int32_t tick, const LiftBoarding& lift) const
{
    return MotionAt(tick, lift).Velocity;
}

FerrySpan::Motion FerrySpan::MotionAt(std::int32_t tick, const LiftBoarding& lift) const
{
    if (Bob > 0 || Draw)
        return {Start, 0};
    if (Raft || Surf || Chase)
        return DriftAt(tick);
    if (Shuttle)
        return ShuttleAt(tick, lift);
    return Tram ? TramAt(tick) : ToAndFroAt(tick);
}

FerrySpan::Motion FerrySpan::DriftAt(std::int32_t tick) const
{
    if (!Present(tick))
        return {Start + Away, 0};
    const std::int32_t local = Local(tick);
    const bool arrived = Chase && local >= RunTicks();
    return {Start + std::min(Travel(), static_cast<float>(local) * TickSeconds * RaftSpeed), arrived ? 0 : RaftSpeed};
}

// Waits, travels out, waits, comes back and waits for the rest of the cycle. A lift that a runner made leave early
// stays as much longer at the far end.
FerrySpan::Motion FerrySpan::ShuttleAt(std::int32_t tick, const LiftBoarding& lift) const
{
    const bool rises = Rise != 0;
    const bool early = rises && lift.SkipCycle != NoSkip && lift.SkipCycle == CycleIndex(tick);
    const float speed = Rack ? RackSpeed : rises ? LiftSpeed : ShuttleSpeed;
    const float leaves = early ? lift.BoardT : rises ? LiftDwellA : ShuttleDwellA;
    const float hold = (rises ? LiftDwellB : ShuttleDwellB) + (early ? LiftDwellA - lift.BoardT : 0);

    const float under = SecondsIntoCycle(tick) - leaves;
    if (under < 0)
        return {Start, 0};
    const float run = Travel() / speed;
    if (under < run)
        return {Start + under * speed, speed};
    if (under - run < hold)
        return {Start + Travel(), 0};
    return {Start + std::max(0.0f, Travel() + (under - run - hold) * -BackSpeed), -BackSpeed};
}

FerrySpan::Motion FerrySpan::TramAt(std::int32_t tick) const
{
    const float seconds = SecondsIntoCycle(tick);
    if (seconds < TramArriveS)
    {
        const float left = TramArriveS - seconds;
        return {(1 - left * left) * TramGlide + Start, left * 2 * TramGlide};
    }
    const float under = seconds - TramDwellA;
    if (under <= 0)
        return {Start + TramGlide, 0};
    const float ridden = under * TramRideSpeed;
    return {Start + TramGlide + std::min(TramRun(), ridden), ridden < TramRun() ? TramRideSpeed : 0};
}

FerrySpan::Motion FerrySpan::ToAndFroAt(std::int32_t tick) const
{
    const float phase = Phase(tick);
    const float twice = phase + phase;
    const float speed = (Travel() + Travel()) / (static_cast<float>(PeriodTicks) * TickSeconds);
    return phase < 0.5f ? Motion{Start + Travel() * twice, speed} : Motion{Start + Travel() * (2 - twice), -speed};
}

float FerrySpan::TopYAt(std::int32_t tick) const
{
    return Bob > 0 ? TopY + Bob * DMath::Sin(Phase(tick) * DMath::TwoPi) : TopYAt(tick, {});
}

float FerrySpan::TopYAt(std::int32_t tick, const LiftBoarding& lift) const
{
    if (Rise == 0)
        return TopY;
    return TopY + Rise * std::clamp((DeckStart(tick, lift) - Start) / std::max(Travel(), 0.01f), 0.0f, 1.0f);
}

bool FerrySpan::OnDeck(float x, std::int32_t tick, const LiftBoarding& lift) const
{
    if (!Present(tick))
        return false;
    const Motion deck = MotionAt(tick, lift);
    const bool descending = Rise != 0 && deck.Velocity < 0;
    return !descending && deck.DeckStart <= x && x <= deck.DeckStart + DeckLength;
}
}
