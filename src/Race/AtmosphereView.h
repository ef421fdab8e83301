#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Race/Element.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Component.h"
#include "Track/CameraTuning.h"

namespace Tornik::Race
{
class RaceCamera;
class RaceStage;

// Colours the world while an element's power is at work: the air of the whole scene, the ground that it touched, and
// whoever was hit.
class AtmosphereView final : public Component
{
public:
    static constexpr std::int32_t HourglassAir = 10; // comes after those of the elements

    // Both belong to the same scene.
    AtmosphereView(const RaceStage& stage, RaceCamera& camera) : _stage(stage), _camera(camera) {}

    // Replaces what runs, unless that is another one with a higher peak, 0..1.
    void Trigger(std::int32_t air, float seconds, float peak, Track::CameraImpact impact);
    void Show(std::int32_t air, float seconds); // on the player, too

    void Frame() override;
    void Disabled() override;

private:
    struct Seen // of a runner
    {
        float StatusLeft = 0; // seconds of the element on it
        Core::Element Status = Core::Element::Water;
    };

    void WatchHourglass();
    void NoticeNews();
    void NoticeAbility(std::int32_t runner, bool isSuper);
    void NoticeHit(std::int32_t runner, const Core::RunnerState& hit, float lag);
    void Forget(); // the race was set back
    void SetStatus(std::int32_t runner, Core::Element element, float seconds);
    void EndStatus(std::int32_t runner);
    void StepAir(float dt);
    void StepGround(float dt);
    void Colour(float strength);

    const RaceStage& _stage;
    RaceCamera& _camera;
    std::vector<Seen> _runners;
    std::uint32_t _heard = 0;
    std::int32_t _seenHourglass = -1; // tick

    std::int32_t _air = -1;
    float _left = 0; // seconds of real time
    float _length = 1;
    float _peak = 0;
    std::optional<Color> _clearFog; // the scene's own, once there was a frame

    float _ground = 0; // 0..1
    Core::Element _groundElement = Core::Element::Water;
};
}
