/*
 * Switches a runner's trail on while it is carried fast and sets its colours. LateFrame reads the
 * sim's state in every frame; without a trail, a view or a sim it does nothing.
 */
#include "Runner/RunnerTrail.h"

#include "Core/Race/RunnerSim.h"
#include "Runner/RunnerView.h"
#include "Runner/VehicleRide.h"
#include "Runner/Vfx/VfxPlayer.h"

namespace Tornik::Runner
{
namespace
{
constexpr float LongestStep = 2.5f; // metres between two frames; more is a jump
}

void RunnerTrail::SetTheme(Color primary, Color secondary, bool isRival)
{
    _isRival = isRival;
    TrailRenderer* trail = _trail.Get();
    if (!trail)
        return;
    trail->ColorOver = {{{0, Lerp(primary, Color::White(), 0.35f)}, {1, secondary}},
                        {{0, 0.92f}, {0.5f, 0.55f}, {1, 0}}};
    trail->IsEmitting = false;
}

void RunnerTrail::LateFrame()
{
    TrailRenderer* trail = _trail.Get();
    if (!trail || !_view || !_view->Sim())
        return;
    const Core::RunnerSim& sim = *_view->Sim();
    const Core::RunnerState& state = sim.State();
    const bool isFast = VehicleRide::SpeedMomentRemaining(state, &sim.Track()) > 0 ||
                        (!state.Grounded && state.Slamming) || state.WindTarget >= 0;
    const Vec3 at = trail->Owner().Position();
    // A respawn or another leap would draw a band right across the gap, so the old points are
    // dropped first.
    if (_last && Length(at - *_last) > LongestStep)
        trail->Clear();
    _last = at;
    // A rival's trail also needs an effects budget of at least one half.
    trail->IsEmitting = isFast && (!_isRival || VfxPlayer::Budget() >= 0.5f);
}
}
