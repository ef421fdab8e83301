#pragma once

#include <cstdint>
#include <vector>

#include "Core/Race/RaceSim.h"

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::Race
{
// What a camera is to show: metres from the course, above it and along it.
struct CameraFrame
{
    float Distance;
    float Height;
    float FocusX;
    float HalfWidth = 0; // that has to be in the picture on both sides, in every window
};

// Before the start the runners stand in a row, one of them may say something, then they jog to their lanes and get
// ready.
class RaceOpening
{
public:
    static constexpr float TalkEnd = 2.7f; // seconds since the scene began
    static constexpr float LineupSeconds = 1.3f;
    static constexpr float Stagger = 0.12f;
    static constexpr float ReadyBefore = 1.4f; // before the start
    static constexpr float CameraSeconds = 1.6f;
    static constexpr float StartSeconds = static_cast<float>(Core::RaceSim::StartTick) / 60;
    static constexpr float ReadyAt = StartSeconds - ReadyBefore;

    // The race and the views outlive it. `speaker` is an entrant, or -1.
    RaceOpening(const Core::RaceSim& race, std::vector<Runner::RunnerView*> views, std::int32_t player,
                std::int32_t speaker, bool hasLine);

    void Tick(float stepFraction); // every frame
    // The race's own framing once the opening is over; whether it's still the opening's.
    bool Frame(CameraFrame& frame) const;

    [[nodiscard]] bool Active() const { return _active; }
    [[nodiscard]] std::int32_t Speaker() const { return _speaker; }
    [[nodiscard]] bool TagsVisible() const { return _active && _time < ReadyAt; }
    [[nodiscard]] bool Talking() const { return _active && _hasLine && _time < TalkEnd; }

private:
    void Stage(std::size_t runner) const;

    struct Place
    {
        float HomeX;
        float HomeZ;
        float RowX;
    };

    const Core::RaceSim& _race;
    std::vector<Runner::RunnerView*> _views;
    std::vector<Place> _places;
    std::int32_t _speaker;
    bool _hasLine;
    bool _active = true;
    float _rowCenter;
    float _time = 0;
    std::int32_t _seenTick = -1;
};
}
