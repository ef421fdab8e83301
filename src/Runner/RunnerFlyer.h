#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Runner/Rig/FlyerRig.h"

namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Runner
{
class BalloonBunch;
class CastRig;
class RunnerView;

// What carries a runner while it flies. The default balloons are no flyer of their own: whoever draws the runner's
// effects hands them out.
class RunnerFlyer
{
public:
    explicit RunnerFlyer(RunnerView& view) : _view(view) {}

    void Set(std::string_view id); // empty: the balloons
    bool Show();                   // false without one
    void Release();
    struct Broken
    {
        bool Is = false;
        Vec3 At;
        FlyerBreak Style = FlyerBreak::Pop;
    };
    Broken TryBreak();
    void Hide();
    void Step(const Core::RunnerState& state); // a frame of a race

    // In a menu the runner hovers with it.
    void BeginPreview(std::string_view id);
    void TickPreview(float time);
    void ClearPreview();
    struct Still
    {
        float Time = 0.4f; // of the clip, 0..1
        float Lift = 0;    // 0..1 each
        float Low = 0;
        std::optional<float> BrokenFor = {}; // seconds since it was hit
    };
    void PreviewStill(std::string_view id, const Still& still);

    [[nodiscard]] bool IsVisible() const { return _flyer && _flyer->Visible(); }
    [[nodiscard]] float TopY() const;
    [[nodiscard]] const Object* Root() const { return _flyer ? &_flyer->Owner() : nullptr; }
    [[nodiscard]] const Object* Balloons() const;

private:
    void Attach(CastRig& rig);
    void LetGo();
    [[nodiscard]] FlyerPose Pose() const { return _flyer ? _flyer->Pose() : FlyerPose::Hand; }

    RunnerView& _view;
    Ref<FlyerRig> _flyer;
    Quaternion _rest; // as its template stands
    std::string _id{"Balloons"};
    Ref<BalloonBunch> _bunch; // of a menu
    Ref<CastRig> _previewRig;
};
}
