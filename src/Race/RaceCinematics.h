#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "Core/Items/ItemSlots.h"
#include "Core/Race/RaceEvents.h"
#include "Engine/Render/Light.h"

namespace Tornik::Items
{
class LightningFx;
}

namespace Tornik::Track
{
class TrackView;
}

namespace Tornik::Race
{
class RaceCamera;
class RaceController;

// Marks the great moments of a race: lightning out of a dark sky, a Supernova, the light behind a tunnel, and the
// finish, which the player crosses in slow motion.
class RaceCinematics final : public Component
{
public:
    // All belong to the same scene.
    RaceCinematics(RaceController& race, Track::TrackView& course, RaceCamera& camera, Items::LightningFx& lightning,
                   Light& sun)
        : _race(race), _course(course), _camera(camera), _lightning(lightning), _sun(&sun)
    {
    }

    float SlowMotion = 0.22f; // of the usual pace
    float DimSeconds = 1.4f;

    void Frame() override;
    void Disabled() override;

private:
    void WatchRunner(std::int32_t runner);
    void Notice(const Core::RaceEvent& event);
    void NoticeHit(std::int32_t runner, const Core::RunnerState& hit);
    void Forget(); // the race was set back
    void WatchPlayer(const Core::RunnerState& state);
    void WatchPlace(const Core::RunnerState& state);
    void ChargeLightning(float dt);
    void ShowSupernova(std::int32_t user);
    void Strike(std::int32_t runner, Vec3 beside);
    void Glow(float peak);
    void OpenView(float peak);

    void StepDim(float dt);
    void StepGlow(float dt);
    void StepPace(float dt);
    [[nodiscard]] float SunBase();
    void RestoreSun();

    RaceController& _race;
    Track::TrackView& _course;
    RaceCamera& _camera;
    Items::LightningFx& _lightning;
    Ref<Light> _sun; // it may go first

    std::vector<Core::ItemSlots::Snapshot> _slots; // by runner, as last seen
    std::uint32_t _heard = 0;
    bool _wasLightningUsed = false; // in this frame, as the next
    int _strikes = 0;

    struct // of the player, as last seen
    {
        std::int32_t Crashes = 0;
        std::int32_t Deck = -1;
        std::int32_t Ferry = -1;
        bool IsBoosting = false;
        bool IsNearFinish = false;
        bool HasFinished = false;
    } _player;

    float _dimLeft = 0; // seconds of real time, as what follows
    float _glowLeft = 0;
    float _slowLeft = 0;
    float _glowPeak = 0;
    std::optional<float> _sunBase; // while something changes it
};
}
