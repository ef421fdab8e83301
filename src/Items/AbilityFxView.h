#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Render/Lines.h"
#include "Engine/Render/Particles.h"
#include "Items/ItemScene.h"
#include "Runner/Vfx/ExpandingRing.h"
#include "Runner/Vfx/VfxCell.h"

namespace Tornik::Core
{
class RaceSim;
}

namespace Tornik::Items
{
// What the elements do to each other: rings, bursts and shots of a Nova, the sweep and the drops from the sky of a
// Supernova, the glow it leaves on the ground, and magnets.
//
// Everything is in its runner's colours. What happens once shows once, also when the race is run anew.
class AbilityFxView final : public Component
{
public:
    // What it is made of; whatever is missing isn't shown.
    struct Art
    {
        MeshPtr Wave;                       // of a water sweep
        MeshPtr Fog;                        // of a poison sweep
        std::array<MeshPtr, 10> Shots = {}; // by element
        MaterialPtr Glow;
        MaterialPtr Band; // of the ground, and of the lines of magnets
        MaterialPtr Magnet;

        [[nodiscard]] static const Art& OfTheGame();
    };
    explicit AbilityFxView(Art art = Art::OfTheGame());

    struct Look
    {
        Core::Element Element = Core::Element::Water;
        Color Primary = Color::White();
        Color Secondary = Color::White();
    };
    // All by runner. The race and the objects outlive the view's use; without `confirmed` what happens once isn't
    // shown.
    void Bind(const Core::RaceSim& race, const Core::IConfirmedView* confirmed, const std::vector<Object*>& runners,
              const std::vector<Look>& looks);

    // The same without a race: a character of a menu shows what it can do to others. Everyone is named by their place
    // in the list. A hit lands `hitDelay` seconds after the call, that of a Supernova a little later.
    void BindPreview(const std::vector<Object*>& actors, const std::vector<Look>& looks);
    void PreviewNova(std::int32_t user, std::int32_t target, float hitDelay, float stunSeconds);
    void PreviewSupernova(std::int32_t user, const std::vector<std::int32_t>& targets, float hitDelay,
                          float stunSeconds);
    void StopPreview(bool clearsParticles);
    std::function<void(std::int32_t target)> PreviewHit;

    void Created() override;
    void Frame() override;

private:
    static constexpr std::size_t Pool = 8;
    static constexpr std::size_t FieldPoints = 14;
    static constexpr float SkyDropSeconds = 0.32f;

    struct Shot
    {
        Object* Thing = nullptr;
        MeshRenderer* Shape = nullptr;
        bool IsFlying = false;
        Vec3 From;
        Vec3 To;
        float Age = 0; // seconds
        float Duration = 1;
        std::int32_t By = 0;
        std::int32_t Follows = -1;   // runner
        std::optional<float> Ground; // where it began; it goes up and down with the course
        Vec3 Spin;                   // degrees a second
    };
    struct Racer
    {
        Object* Body = nullptr;
        Look Colors;
        std::int32_t SkyDropFor = -1; // contact tick of the Supernova whose drops are on their way
        float StatusLeft = 0;         // seconds
        float StatusSince = 0;        // the last particle of it
        std::int32_t StatusFrom = 0;  // runner
        Object* Magnet = nullptr;
        LineRenderer* Field = nullptr;
        double MagnetSince = 0;
    };

    [[nodiscard]] Vec3 PlaceOf(std::int32_t runner) const;
    [[nodiscard]] const Look& LookOf(std::int32_t runner) const { return _runners[Index(runner)].Colors; }
    [[nodiscard]] bool IsRunner(std::int32_t runner) const { return runner >= 0 && Index(runner) < _runners.size(); }
    static std::size_t Index(std::int32_t runner) { return static_cast<std::size_t>(runner); }
    void MakePools();
    void MakeMagnet(Racer& runner, std::size_t index);

    // What happens once.
    void NoticeNews();
    void NoticeAbility(std::int32_t runner, bool isSuper);
    void NoticeHit(std::int32_t runner, const Core::RunnerState& hit, float lag);
    void Forget(); // the race was set back
    void DropFromSky(std::int32_t user);
    void ShowUse(std::int32_t user, Vec3 from, bool isSuper);
    void LaunchAt(std::int32_t target, std::int32_t user, float seconds);
    void LaunchDrop(std::int32_t target, std::int32_t user, float seconds, std::int32_t follows = -1);
    void Sweep(std::int32_t user, Vec3 from);
    [[nodiscard]] float SecondsToContact(std::int32_t user) const;
    template <typename Call>
    void ForEachTarget(std::int32_t user, Call&& call) const;

    Shot& Launch(Vec3 from, Vec3 to, std::int32_t by, float seconds, std::int32_t follows = -1);
    void LaunchSweep(std::int32_t by, Vec3 from, Vec3 way, float seconds, const MeshPtr& shape, Vec3 scale);
    struct Spark
    {
        Vec3 Position;
        Vec3 Velocity;
        float Size = 0; // metres
        float Life = 0; // seconds
    };
    void Emit(const Spark& spark, std::int32_t by, Tornik::Runner::VfxCell cell); // between its runner's two colours
    void Burst(Vec3 at, std::int32_t by, int count, float speed = 1);
    void Spread(Vec3 at, std::int32_t by, float size);

    // Without a race.
    struct PreviewEvent
    {
        float At = 0; // seconds of the preview
        float Stun = 0;
        bool IsDrop = false; // it falls from the sky first
        std::int32_t User = 0;
        std::int32_t Target = 0;
    };
    void Schedule(PreviewEvent event);
    void PlayPreview(const PreviewEvent& event);
    void StepPreview();
    void ClearRunners();

    // What goes on.
    void StepShots(float dt);
    void StepStatus(float dt);
    void StepGround(float dt);
    void BuildBand();
    void SprinkleBand();
    void StepMagnets(double now);
    void DrawField(LineRenderer& line, Vec3 from, Vec3 to, std::int32_t puller, double now) const;

    Art _art;
    const Core::RaceSim* _race = nullptr;
    const Core::IConfirmedView* _confirmed = nullptr;
    std::vector<Racer> _runners;
    std::uint32_t _heard = 0;

    ParticleSystem* _sparks = nullptr; // below this object
    std::array<Shot, Pool> _shots;
    std::array<Tornik::Runner::ExpandingRing, Pool> _rings;
    std::size_t _nextShot = 0;
    std::size_t _nextRing = 0;

    bool _isPreview = false;
    float _previewClock = 0;
    std::array<PreviewEvent, Pool> _events;
    std::size_t _eventCount = 0;

    std::int32_t _lastSuperUser = -1;
    MeshPtr _band;
    MeshRenderer* _bandGlow = nullptr;
    bool _isBandShown = false;
    Core::Element _bandElement = Core::Element::Water;
    float _bandStart = 0; // metres along the course
    float _bandTime = 0;
    float _bandSince = 0; // the last particles
};
}
