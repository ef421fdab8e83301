#pragma once

#include <array>
#include <cstdint>

#include "Engine/Scene/Component.h"
#include "Engine/Scene/Object.h"
#include "UI/Film/IntroScript.h"

namespace Tornik::Runner
{
class RunnerView;
}

namespace Tornik::UI
{
class HomeSets;

// Two racers who cross the land behind the menus now and then. None come with reduced motion.
class MenuLife final : public Component
{
public:
    static constexpr float FirstAfter = 26; // seconds of an open menu
    static constexpr float MinGap = 45, MaxGap = 70;

    explicit MenuLife(Ref<HomeSets> sets) : _sets(std::move(sets)) {}
    [[nodiscard]] bool IsRunning() const { return _isRunning; }

    void Created() override;
    void Frame() override;

private:
    static constexpr int Runners = 2;

    [[nodiscard]] bool HasRoom() const;
    void Begin();
    void Stop();
    void Run(float dt);

    Ref<HomeSets> _sets;
    std::array<Ref<Runner::RunnerView>, Runners> _pool; // made at the first run
    std::array<IntroActor, Runners> _run;
    IntroStage _stage;
    std::uint32_t _seed = 0;
    float _seconds = 0; // of life
    float _next = FirstAfter;
    float _since = 0; // of this run
    bool _isRunning = false;
};
}
