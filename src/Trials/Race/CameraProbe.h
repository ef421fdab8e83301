#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Scene/Component.h"
#include "Trials/Race/BlueItemProbe.h"

namespace Tornik::Items
{
class ItemEffectsView;
}

namespace Tornik::Race
{
class RaceCamera;
class RaceController;
}

namespace Tornik::UI
{
// Writes down for 40 seconds how the camera shakes, frame by frame, and takes pictures of what shakes it.
class CameraProbe final : public Component
{
public:
    struct Wish
    {
        bool HasShots = false;
        bool IsStill = false; // nothing shakes it
    };
    // All belong to the same scene.
    CameraProbe(Race::RaceController& race, Race::RaceCamera& camera, const Items::ItemEffectsView& items, Wish wish)
        : _race(race), _camera(camera), _items(items), _wish(wish)
    {
    }

    void Started() override;

private:
    struct Moment // that is photographed some frames later
    {
        std::string Name;
        std::int32_t Frame;
        std::span<const std::int32_t> After; // frames
    };
    struct Most
    {
        float Offset = 0; // metres
        float Roll = 0;   // degrees
        float Trauma = 0;
        float Dip = 0; // metres, below 0
        std::int32_t Visible = 0;
    };

    void Step();
    void Measure();
    void Notice(const Core::RunnerState& state);
    void NoticeTram(const Core::RunnerState& state);
    void Add(std::string_view what, std::string_view tag, std::int32_t& count, std::int32_t most,
             std::span<const std::int32_t> after);
    void TakeDue();
    void Finish();

    Race::RaceController& _race;
    Race::RaceCamera& _camera;
    const Items::ItemEffectsView& _items;
    const Wish _wish;
    Subscription _frames;
    std::optional<BlueItemProbe> _blue;

    Core::RunnerState _before;
    bool _wasBoosted = false;
    bool _wasOnTram = false;
    std::vector<Moment> _moments;
    struct
    {
        std::int32_t Lands = 0, Forms = 0, Hits = 0, Speeds = 0, Trams = 0;
    } _shown;

    double _clock = 0; // seconds of game time
    std::int32_t _frame = 0;
    std::int32_t _landings = 0;
    std::int32_t _hits = 0;
    Most _most;
    std::string _rows;
};
}
