#pragma once

#include <cstdint>

#include "Base/Event.h"
#include "Engine/Math/Follower.h"
#include "Engine/Scene/Object.h"
#include "Track/CameraTuning.h"

namespace Tornik
{
class Camera;
}
namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::Race
{
class RaceController;
struct CameraFrame;

// Follows the local player from the side: looks ahead with its speed, lets it bounce a little before it moves, and
// shakes when something hits.
class RaceCamera final : public Component
{
public:
    // On an object with a Camera.
    explicit RaceCamera(RaceController& race) : _race(race) {}

    Track::CameraTuning Tuning;
    Event<> Moved; // the camera is where this frame shows it: place what follows it on the screen

    void Impact(Track::CameraImpact impact);
    void Punch(float fovDelta, float seconds);    // degrees that fade away
    void Spotlight(Object& focus, float seconds); // half a second at least
    void SnapToTarget();
    [[nodiscard]] float PunchNow() const;
    [[nodiscard]] Track::CameraShake& ShakeModel() { return _shake; }

    void Created() override;
    void LateFrame() override;

private:
    struct Focus // of the follow camera
    {
        float BodyY; // of the player, with the shift of a door
        float X;
        float Height; // of the camera over the ground it follows
        float Offset;
        float Floor; // it never goes lower
    };

    // A bridge that has fallen is a pit until one is over it: the view stays at the road's height.
    [[nodiscard]] float WayAt(float x) const;
    // How much lower it aims where the way ahead lies below the runner's feet, or it would be under the buttons.
    [[nodiscard]] float AimLower(float x, float feet) const;
    // Lower than that it never aims, or one would look below the land where the way drops at once.
    [[nodiscard]] float LowestAhead(float x) const;
    // By how much the ground will have risen when the camera gets there: it follows late, and uphill and downhill the
    // way ahead would leave the picture.
    [[nodiscard]] float RiseAhead(const Core::RunnerState& state) const;
    // Degrees, vertical. A screen narrower than 16:9 sees as much of the way ahead, and more above and below.
    [[nodiscard]] float FieldOfView() const;
    // The lowest place from which the runner is seen below what the HUD covers; in a demonstration with all it carries.
    [[nodiscard]] float Floor(const Runner::RunnerView& view, float distance) const;
    void Follow(const Focus& focus, float dt);
    void FollowHeight(const Focus& focus, float dt);
    void FeelHits(const Core::RunnerState& state);
    void FeelLandings(const Core::RunnerState& state);
    [[nodiscard]] Vec3 SpotlightShift(Vec3 from) const;
    void Place(float distance);

    RaceController& _race;
    Camera* _camera = nullptr;
    Follower _x;
    Follower _y;
    Follower _yTarget; // middle of the dead zone
    Follower _fov;
    Follower _back; // metres further away than usual
    bool _yPrimed = false;
    double _clock = 0; // seconds of game time

    std::int32_t _seenLandings = 0;
    float _fallSpeed = 0;
    bool _wasSlamming = false;
    Track::CameraShake _shake{388821};
    std::uint32_t _heard = 0; // events of the race

    Ref<Object> _spotlight;
    double _spotlightStart = -10;
    float _spotlightSeconds = 0;
    Vec3 _spotlightShift;  // of the picture's middle, and further away; as shown in this frame
    Vec3 _spotlightBefore; // when the present one began: of the one that it cut short
    double _punchUntil = 0;
    float _punchAmount = 0;
    float _punchSeconds = 0.3f;
};
}
