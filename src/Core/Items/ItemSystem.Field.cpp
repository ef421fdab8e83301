/*
 * Runs the items that strike the field at large: a flock that sweeps forward, gum that falls ahead
 * of rivals and a cloud that blinds them. The Use methods fill entries of fixed pools or set a
 * timer, which StepV3 and StepAshBlind then advance by a tick. Flock and gum both end in Rewind,
 * which still refuses an immune victim. A flock or gum that finds no free entry is dropped.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Race/RunnerSim.h"
#include "Core/Race/Timers.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
// Flies through the whole field from behind the last runner, its owner spared.
void ItemSystem::UseBirdFlock(std::int32_t user)
{
    constexpr float Behind = 8;
    BirdState* const bird = MakeIn(_state.Birds);
    if (!bird)
        return;
    // Starting from the user's own place gives a valid value even when all have finished.
    float last = At(user).X;
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        if (!At(i).Finished)
            last = std::min(last, At(i).X);
    }
    *bird = {true, last - Behind, user, BirdLifetimeTicks, 1 << user};
}

void ItemSystem::UseGumRain(std::int32_t user)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        if (i == user || At(i).Finished)
            continue;
        // In a full race seven rivals take 21 of the 24 entries, so a second rain on top of the
        // first finds few left.
        for (const float ahead : {10.0f, 16.0f, 22.0f})
            SpawnGum(At(i).X + ahead, user);
    }
}

void ItemSystem::SpawnGum(float x, std::int32_t owner)
{
    if (x >= _track.Length())
        return;
    if (GumState* const gum = MakeIn(_state.Gums))
        *gum = {true, x, owner, TruncateToInt(_tuning.GumFallSeconds * 60), TruncateToInt(_tuning.GumLifeSeconds * 60)};
}

void ItemSystem::UseAshCloud(std::int32_t user)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
    {
        RunnerState& s = At(i);
        // The longer blindness stays: a second cloud neither adds to it nor cuts it short.
        if (i != user && !s.Finished && s.Transformation != ItemKind::Ghost && !Absorbs(s))
            s.AshBlindTicks = std::max(s.AshBlindTicks, WholeTicks(_tuning.AshCloudSeconds));
    }
}

void ItemSystem::StepAshBlind()
{
    // The comparison is 1 while ticks are left and 0 after that, so the count stops at 0.
    for (std::int32_t i = 0; i < RacerCount(); ++i)
        At(i).AshBlindTicks -= At(i).AshBlindTicks > 0;
}

void ItemSystem::StepV3(std::int32_t tick)
{
    for (std::int32_t i = 0; i < RacerCount(); ++i)
        CountDown(At(i).MagnetGuardRemaining);
    for (BirdState& bird : _state.Birds)
    {
        if (bird.Active)
            StepBird(bird, tick);
    }
    for (GumState& gum : _state.Gums)
    {
        if (gum.Active)
            StepGum(gum, tick);
    }
}

void ItemSystem::StepBird(BirdState& bird, std::int32_t tick)
{
    constexpr float PastLeader = 20;
    bird.X += _tuning.BirdSpeed * TickSeconds;
    --bird.RemainingTicks;
    bird.Active = bird.RemainingTicks >= 1 && bird.X < _track.Length() && bird.X <= LeaderX() + PastLeader;
    for (std::int32_t i = 0; i < RacerCount() && bird.Active; ++i)
    {
        RunnerState& s = At(i);
        if ((bird.HitMask >> i & 1) != 0 || s.Finished || std::abs(s.X - bird.X) > BirdHitRadius)
            continue;
        // Marked before the height test, so a runner that the flock misses at this moment isn't
        // tested again while it's still in range.
        bird.HitMask |= 1 << i;
        const float ground = _track.HeightAt(s.X);
        const bool inBand = s.Y + _runners[i]->BodyHeight() >= ground + BirdBandLow && s.Y <= ground + BirdBandHigh;
        if (!inBand || s.Transformation == ItemKind::Ghost || Absorbs(s))
            continue;
        Rewind(i, _tuning.BirdRewindSeconds, ItemKind::BirdFlock, tick, bird.Owner);
        ++s.BirdHits;
    }
}

void ItemSystem::StepGum(GumState& gum, std::int32_t tick)
{
    constexpr float GummedSeconds = 0.35f;
    if (gum.FallTicks >= 1)
    {
        --gum.FallTicks;
        return;
    }
    // Landed gum with 3 ticks of life can stick on two of them: the count goes to 2, then 1, and
    // at 0 it ends untested.
    --gum.LifeTicks;
    gum.Active = gum.LifeTicks >= 1;
    for (std::int32_t i = 0; i < RacerCount() && gum.Active; ++i)
    {
        RunnerState& s = At(i);
        if (i == gum.Owner || s.Finished || !s.Grounded || s.GumRemaining > 0 || std::abs(s.X - gum.X) > GumRadius ||
            !OnMainLevel(s, gum.X) || ItemKinds::IsTransformation(s.Transformation))
            continue;
        // Used up even when the runner absorbs it. Runners are tested by index, so of two on the
        // same gum the lower index gets it.
        gum.Active = false;
        if (Absorbs(s))
            continue;
        s.GumRemaining = GummedSeconds;
        Rewind(i, _tuning.GumRewindSeconds, ItemKind::GumRain, tick, gum.Owner);
    }
}
}
