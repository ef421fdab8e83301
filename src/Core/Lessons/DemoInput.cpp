#include "Core/Lessons/DemoInput.h"

#include <algorithm>

#include "Core/Lessons/PressWindow.h"
#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr std::int32_t HeldPressEvery = 45; // ticks
constexpr std::int32_t DodgeLeadTicks = 4;
constexpr std::int32_t DodgeTailTicks = 2;
constexpr float Safe = 0.06f; // seconds after the first moment at which a press clears something
constexpr float GapLeadSeconds = 0.3f;

// On the tick that reaches x, or on that and the next, as the runner's steps fall.
bool Crossed(const RunnerState& s, float x)
{
    return x >= 0 && s.X >= x && s.X < x + std::max(s.Speed, 0.5f) * TickSeconds * 1.5f;
}

// Whether it's time for that press.
bool IsDue(const RunnerState& s, const ObstacleSpan& obstacle, PressWindow::Press press)
{
    return obstacle.Start - s.X <= std::max(s.Speed, 1.0f) * (PressWindow::Of(obstacle, press).First - Safe);
}

bool IsCrest(const RunnerState& s, const TrackQuery& track)
{
    const float height = track.HeightAt(s.X);
    return height - track.HeightAt(s.X - 1.5f) > 0.02f && height - track.HeightAt(s.X + 1.5f) > 0.08f;
}
}

bool DemoInput::InVault(float x) const
{
    return std::ranges::any_of(VaultBars, [x](const auto& bar) { return x >= bar.first && x < bar.second; });
}

RunnerInputFrame DemoInput::Next(const RunnerState& s, const TrackQuery& track, std::int32_t tick)
{
    RunnerInputFrame frame;
    const float speed = std::max(s.Speed, 1.0f);
    const bool gapAhead = !track.HasGround(s.X + speed * GapLeadSeconds);

    if (tick == UseItemTick || Crossed(s, UseItemAtX))
        (UseAttackSlot ? frame.AbilityPressed : frame.ItemPressed) = true;
    frame.AbilityPressed |= tick == AbilityTick || Crossed(s, AbilityAtX);
    frame.JumpPressed = tick == JumpTick || Crossed(s, JumpAtX);
    frame.JumpHeld = HoldJump && (frame.JumpPressed || !s.Grounded);

    frame.DuckHeld = DuckFromTick >= 0 && tick >= DuckFromTick && tick <= DuckToTick;
    if (DodgeThreats && s.ThreatContactTick >= 0)
        frame.DuckHeld |= tick >= s.ThreatContactTick - DodgeLeadTicks && tick <= s.ThreatContactTick + DodgeTailTicks;

    bool vaults = false;
    if (!VaultBars.empty() && s.Grounded)
    {
        const ObstacleSpan* const bar = track.TryGetNextObstacle(s.X - 0.5f, 4);
        vaults = bar && bar->Kind != ObstacleKind::Wall && InVault(bar->Start);
        if (vaults)
            frame.JumpPressed |= bar->Start - s.X > 0.15f && bar->Start - s.X <= PressWindow::VaultMeters;
    }
    if (DuckBars && s.Grounded && !vaults)
    {
        const ObstacleSpan* const bar = track.TryGetNextObstacle(s.X - 2, speed + 3);
        if (bar && bar->Kind != ObstacleKind::Wall)
            frame.DuckHeld |= s.X < bar->End && IsDue(s, *bar, PressWindow::Press::Duck);
    }
    if (SlamHills && s.RespawnRemaining <= 0)
    {
        if (s.Grounded)
            frame.JumpPressed |= IsCrest(s, track);
        else
            frame.SlamPressed =
                !s.Slamming && s.VelY <= 0 && !track.TryGetNextObstacle(s.X, 4) && track.HasGround(s.X) && !gapAhead;
    }
    if (UseWhenHeld)
    {
        if (s.HeldItem == ItemKind::Balloon)
            frame.ItemPressed |= s.Grounded && gapAhead;
        else if (s.HeldItem != ItemKind::None)
            frame.ItemPressed |= tick % HeldPressEvery == 0;
        if (s.HeldAttack != ItemKind::None)
            frame.AbilityPressed |= tick % HeldPressEvery == HeldPressEvery / 2;
    }
    if (JumpObstacles && s.Grounded && !s.Sliding && !frame.DuckHeld)
    {
        const ObstacleSpan* const next = track.TryGetNextObstacle(s.X, speed);
        const auto press = HoldJump ? PressWindow::Press::Hold : PressWindow::Press::Tap;
        frame.JumpPressed |= next && (next->Kind == ObstacleKind::Wall || !DuckBars) && next->Start - s.X > -0.5f &&
                             IsDue(s, *next, press);
        frame.JumpPressed |= track.HasGround(s.X) && gapAhead;
    }
    if (DoubleJumpGaps && !s.Grounded && s.JumpsUsed == 1 && s.VelY <= 0)
        frame.JumpPressed |= !track.HasGround(s.X);
    return frame;
}

RunnerInputFrame DemoSeatInput::Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick)
{
    const RunnerInputFrame own = _player ? _player->Next(state, track, tick) : RunnerInputFrame::None;
    const RunnerInputFrame scripted = _scripted->Next(state, track, tick);
    return UsePlayer && _player ? own : scripted;
}
}
