#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "Base/Event.h"
#include "Engine/Scene/Object.h"
#include "Items/StepLerp.h"
#include "Trials/Race/JudderStats.h"

namespace Tornik::Items
{
class ItemEffectsView;
}

namespace Tornik::Race
{
class RaceController;
}

namespace Tornik::UI
{
// Measures for 40 seconds at 50 frames a second, which never fit the race's 60 steps, how smoothly the race moves:
// things as they are drawn beside the same things as they are simulated.
class JudderProbe final : public Component
{
public:
    // Both belong to the same scene.
    JudderProbe(Race::RaceController& race, const Items::ItemEffectsView& items) : _race(race), _items(items) {}

    [[nodiscard]] static std::string Line(std::string_view name, const JudderStats& stats);

    void Frame() override;
    void LateFrame() override; // when everything is where it's drawn
    void Destroyed() override;

private:
    enum Series : std::uint8_t
    {
        Test, // an object at constant speed
        TestRaw,
        Runner,
        RunnerRaw,
        Item,
        ItemRaw,
        Count
    };
    void Begin();
    void OnStepped();
    void AddRow(float testDrawn, float runnerDrawn, float runnerX);
    void Finish();

    Race::RaceController& _race;
    const Items::ItemEffectsView& _items;
    Subscription _synced; // once it has begun
    std::array<JudderStats, Count> _stats;
    int _itemId = -1;

    Items::StepLerp _test{1};
    float _testX = 0;
    int _steps = 0; // since the last frame

    double _until = 0; // real time
    std::int32_t _frames = 0;
    std::string _rows;
    int _frameRateBefore = 0;
    bool _hasBegun = false;
    bool _isDone = false;
};
}
