#pragma once

#include <optional>

#include "Engine/Render/Lines.h"
#include "Runner/RunnerView.h"

namespace Tornik::Runner
{
// The band of speed behind a runner while a boost, a slam or a wind carries it.
class RunnerTrail final : public Component
{
public:
    RunnerTrail(RunnerView& view, TrailRenderer& trail) : _view(&view), _trail(&trail) {}

    // A rival's is left out on the weakest devices.
    void SetTheme(Color primary, Color secondary, bool isRival);

    void LateFrame() override;

private:
    Ref<RunnerView> _view;
    Ref<TrailRenderer> _trail;
    std::optional<Vec3> _last;
    bool _isRival = false;
};
}
