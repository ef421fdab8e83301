#pragma once

// How a reward wheel turns, by the clock alone: however few frames there are, and after a pause, it is where the time
// says. Angles are degrees and grow as it turns, times are seconds.
namespace Tornik::UI
{
class WheelTurn
{
public:
    static constexpr float Speed = 720; // once it has sped up
    static constexpr double LeastSpin = 0.7;

    WheelTurn() = default;
    static WheelTurn Spin(float from, double now); // without an end
    static WheelTurn Land(float from, double now, float rest);
    static WheelTurn Halt(float from, double now); // before anything is won

    [[nodiscard]] float At(double now) const;
    [[nodiscard]] double Since(double now) const { return now - _begin; }
    [[nodiscard]] bool IsOver(double now) const { return _seconds > 0 && Since(now) >= static_cast<double>(_seconds); }

private:
    WheelTurn(float from, double now, float travel, float seconds)
        : _from(from), _travel(travel), _seconds(seconds), _begin(now)
    {
    }

    float _from = 0;
    float _travel = 0;
    float _seconds = 0; // 0: it goes on
    double _begin = 0;
};
}
