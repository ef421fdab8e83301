#include "UI/Rewards/WheelTurn.h"

#include "Core/Meta/Shop/RewardWheel.h"

namespace Tornik::UI
{
namespace RewardWheel = Core::Meta::RewardWheel;

namespace
{
constexpr float SpeedUpSeconds = 0.35f;
constexpr float LandSeconds = 3.2f; // at least
constexpr float HaltSeconds = 1.1f;
constexpr float HaltTravel = 264; // where the speed ends so soon without a jerk
}

WheelTurn WheelTurn::Spin(float from, double now)
{
    return {from, now, 0, 0};
}

WheelTurn WheelTurn::Land(float from, double now, float rest)
{
    const RewardWheel::Stop stop = RewardWheel::Plan(from, Speed, rest, LandSeconds);
    return {from, now, stop.Travel, stop.Seconds};
}

WheelTurn WheelTurn::Halt(float from, double now)
{
    return {from, now, HaltTravel, HaltSeconds};
}

float WheelTurn::At(double now) const
{
    const auto t = static_cast<float>(Since(now));
    if (_seconds > 0)
        return _from + _travel * RewardWheel::Ease(t, _seconds);
    return _from + (t < SpeedUpSeconds ? Speed / 2 * t * t / SpeedUpSeconds : Speed * (t - SpeedUpSeconds / 2));
}
}
