#pragma once

#include <cstdint>

#include "Engine/Scene/Component.h"

namespace Tornik::Services::Perf
{
enum class FrameContext : std::uint8_t
{
    Menu = 0,
    Race = 1
};
enum class QualityTier : std::int32_t
{
    Saver = 0,
    Balanced = 1,
    High = 2
};

// What the player asks for.
enum class GraphicsChoice : std::int32_t
{
    Auto = 0,
    Saver = 1,
    Balanced = 2,
    High = 3
};

// Fits the game to the device. Lives for the whole run.
class PerformanceDirector final : public Component
{
public:
    static PerformanceDirector& Install();
    [[nodiscard]] static PerformanceDirector* Instance(); // none before the start and after the end

    void Created() override;
    void Frame() override;
    void Destroyed() override;

    [[nodiscard]] GraphicsChoice Choice() const;
    void SetChoice(GraphicsChoice choice); // at once, and in the save
    void Apply(QualityTier tier);
    [[nodiscard]] QualityTier Tier() const { return _tier; }
    [[nodiscard]] bool SavesPower() const { return _savesPower; } // the device; by itself the game does so too

    [[nodiscard]] FrameContext Context() const; // the race from when its scene is there until the next one is

private:
    void FollowChoice();

    QualityTier _tier = QualityTier::High;
    GraphicsChoice _followed = GraphicsChoice::Auto;
    bool _savesPower = false;
    double _nextLook = 0; // at the device, real time
};
}
