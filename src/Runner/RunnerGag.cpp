#include "Runner/RunnerGag.h"

#include <algorithm>
#include <utility>

#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
namespace
{
constexpr float SkeletonSeconds = 0.42f;
constexpr float MinAshSeconds = 0.25f; // that must be left for it to be worth crumbling
constexpr float MinSeconds = 0.35f;
constexpr float BurnSoot = 0.88f;
constexpr float SootIn = 0.35f; // seconds
constexpr float SootOut = 0.18f;
}

bool RunnerGag::Begin(Kind kind, float seconds)
{
    if (!(seconds > 0))
        return false;
    if (_kind != Kind::None)
    {
        Skeleton(false);
        Unslice();
        Hide(false);
    }
    _kind = kind;
    _time = 0;
    _sawStun = false;
    _end = std::max(MinSeconds, seconds);
    return true;
}

bool RunnerGag::Blast(float seconds)
{
    if (!Begin(Kind::Blast, seconds))
        return false;
    Hide(true);
    return true;
}

bool RunnerGag::Zap(float seconds)
{
    if (!Begin(Kind::Zap, seconds))
        return false;
    SetSoot(1, 1);
    Skeleton(true);
    return true;
}

bool RunnerGag::Slice(float seconds)
{
    if (!Begin(Kind::Slice, seconds))
        return false;
    _body.SetSlice(true, _end);
    _isSliced = true;
    Hide(true);
    return true;
}

void RunnerGag::Step(float dt, bool isStunned)
{
    if (_kind == Kind::None)
    {
        StepSoot(dt);
        return;
    }
    _sawStun = _sawStun || isStunned;
    _time += dt;
    if (_kind == Kind::Zap && _hasSkeleton && _time >= SkeletonSeconds && _end - _time >= MinAshSeconds)
    {
        Skeleton(false);
        Hide(true);
        _body.PlayCue(GagCue::Ash);
    }
    if ((_sawStun && !isStunned) || _time >= _end)
        Finish();
}

void RunnerGag::Finish()
{
    Skeleton(false);
    Unslice();
    Hide(false);
    _kind = Kind::None;
    _soot = _isBurning ? BurnSoot : 0;
    SetSoot(_soot, 0);
    _body.RespawnFlash();
    _body.PlayCue(GagCue::Respawn);
}

void RunnerGag::StepSoot(float dt)
{
    const float target = _isBurning ? BurnSoot : 0;
    if (_soot == target && (target <= 0 || _isSootShown))
        return;
    _soot = MoveTowards(_soot, target, dt * BurnSoot / (_soot < target ? SootIn : SootOut));
    SetSoot(_soot, 0);
}

void RunnerGag::Reset()
{
    _kind = Kind::None;
    _isBurning = false;
    _soot = 0;
    Skeleton(false);
    Unslice();
    Hide(false);
    if (_isSootShown)
        SetSoot(0, 0);
}

void RunnerGag::Hide(bool on)
{
    if (std::exchange(_isHidden, on) != on)
        _body.SetGagHidden(on);
}
void RunnerGag::Skeleton(bool on)
{
    if (std::exchange(_hasSkeleton, on) != on)
        _body.SetSkeleton(on);
}
void RunnerGag::Unslice()
{
    if (std::exchange(_isSliced, false))
        _body.SetSlice(false, 0);
}
void RunnerGag::SetSoot(float body, float face)
{
    _body.SetSoot(body, face);
    _isSootShown = body > 0;
}
}
