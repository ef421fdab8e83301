#pragma once

#include <vector>

#include "Engine/Scene/Object.h"

namespace Tornik::Core
{
enum class Element : std::uint8_t;
}
namespace Tornik::Runner
{
class RunnerView;
}
namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::UI
{
// The player's own character on the home stage. It breathes, blinks and looks around, and hops when something good
// happens. Its object stands where the feet are.
class HomeMascot final : public Component
{
public:
    void SetElement(Core::Element element, const Services::ElementTheme& theme);
    void Entrance() { Hop(1); }
    void ShowOff() { Hop(2); }
    void Poke() { Hop(1); }
    void Cheer() { Hop(3); }
    void Frame() override;

private:
    void Hop(int times);
    void Place(float height, float stretch);
    void Look(float dt);

    Ref<Runner::RunnerView> _view;
    std::vector<Ref<Object>> _pupils;
    std::vector<Vec3> _pupilRests;
    int _hops = 0;      // still to be made
    float _hopTime = 0; // seconds into the current one
    float _seconds = 0;
    float _blinkIn = 2;  // seconds
    float _glanceIn = 4; // seconds
    float _glance = 0;   // -1..1 where it looks now
    float _glanceTo = 0;
};
}
