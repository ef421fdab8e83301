#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "Engine/Scene/Object.h"
#include "Engine/Ui/Element.h"

namespace Tornik
{
class Camera;
}
namespace Tornik::Runner
{
class MenuMascot;
}

namespace Tornik::UI
{
// Moves the menu's camera so that the player's character fills a box of a sheet, whatever it wears or rides. A sheet
// enters it, says what to frame, and leaves it again:
//
//     Context.Room->Enter(camera, mascot, mascot->Spot(), {});
//     Context.Room->Frame(RoomCamera::Shot::Full, box);
//     Context.Room->ExitEased({});
class RoomCamera
{
public:
    enum class Shot : std::uint8_t
    {
        Full,
        Head,
        Chest,
        Ride,
        Skill
    };

    explicit RoomCamera(Ui::Element& host) : _host(&host) {}

    // `base` is where the character's origin stands; `jump` takes the camera along when that is another place.
    // It stays within `farthest` metres from the character.
    void Enter(Camera* camera, Runner::MenuMascot* mascot, Vec3 base, Vec3 jump, float farthest = 23);
    void Frame(Shot shot, Ui::Element* box, float offsetX = 0); // metres aside
    void Remeasure();                                           // after the character looks different
    void Exit();                                                // at once
    void ExitEased(std::function<void()> done);
    [[nodiscard]] bool IsMoving() const { return _isMoving; } // also while it is on its way home
    [[nodiscard]] std::string Describe() const;               // how it frames, in a line for reports

private:
    // What has to be seen, in the world's heights, and how much of the box it fills.
    struct Span
    {
        float Low;
        float High;
        float Width; // 0: only the height counts
        float Fill;
    };
    [[nodiscard]] Span ToShow() const;
    void Sample();
    void Step();
    void Measure();
    void Aim();
    void Arrive();

    Ref<Ui::Element> _host;
    Ref<Camera> _camera;
    Ref<Runner::MenuMascot> _mascot;
    Vec3 _home;
    Vec3 _target;
    Vec3 _base;
    float _scale = 1;
    float _farthest = 0;
    bool _isActive = false; // it frames
    bool _isMoving = false; // or is on its way home

    Shot _shot = Shot::Full;
    Ref<Ui::Element> _box;
    float _offsetX = 0;

    // How far the character reaches from its origin, metres.
    struct Reach
    {
        float Up = 0;
        float Aside = 0; // to the side on which it is wider
    };
    std::optional<Reach> _reach;
    bool _isNew = false;                   // the look, and not measured at all
    double _sampleFrom = 0;                // real time
    double _sampleUntil = 0;               // real time
    std::map<std::string, Reach> _reaches; // by look
    std::string _lookKey;                  // the one that is measured; empty: none is

    Ui::Job _tick;
    std::function<void()> _onHome;
};
}
