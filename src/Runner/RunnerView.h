#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Meta/Shop/Look.h"
#include "Core/Race/RunnerState.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/RunnerBody.h"
#include "Runner/RunnerFlyer.h"
#include "Runner/RunnerRide.h"
#include "Runner/StepCadence.h"

namespace Tornik::Core
{
class IConfirmedView;
class RunnerSim;
class TrackQuery;
}
namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::Runner
{
// Draws one runner, in races and in menus. It reads the simulation and never changes it.
//
// The race moves in steps of 1/60 s, and online it is sometimes corrected. The view draws between the last two steps
// and adds offsets that hide what jumps: corrections, missing and extra steps, throws back, doors.
//
// x runs along the course, y up, z across: every runner has its lane.
class RunnerView final : public Component
{
public:
    static constexpr float CorrectionSnap = 4; // metres; a runner that is further off is shown there at once

    RunnerBody Body;
    float RunOut = 0.6f; // metres behind the finish where it stops

    // ---- The race's driver, in this order. The lane is the object's local z.
    void Bind(std::shared_ptr<const Core::RunnerSim> sim);
    void SetElement(Core::Element element, const Services::ElementTheme& theme);
    // Stuns that can still be dodged show only once they are confirmed. `index` is the runner's own.
    void SetPoseSource(const Core::IConfirmedView* confirmed, std::int32_t index);

    // After every fixed update of the race: first what a rollback changed (new place minus old one), then the steps it
    // took, none or several, then the rank. Two calls with one step each leave nothing to blend: the runner jumps.
    void AddCorrection(float dx, float dy);
    void OnSimStepped(int steps);
    void SetRank(std::int32_t rank); // 1 = first
    // Of the platform that it is on. Who is carried stands on it, however fast it would run; where it tilts, its floor
    // is so far above the level at which the race has it. Comes before the steps are told.
    void SetPlatform(float metresPerSecond, float floorAbove);

    // Stands at a fixed place of the course, whatever the race says. The yaw, in degrees, turns it to the viewer.
    void SetStaging(float x, float z, float yaw, RigClip clip, float speed01);
    void ClearStaging();
    [[nodiscard]] bool Talks() const { return _staging && _staging->Clip == RigClip::Talk; }
    [[nodiscard]] float ShownSpeed() const; // metres a second, at which it's seen to run

    // ---- What others read
    [[nodiscard]] const Core::RunnerSim* Sim() const { return _sim.get(); } // none in menus
    [[nodiscard]] float LaneZ() const { return _laneZ; }
    [[nodiscard]] std::int32_t Rank() const { return _rank; }
    [[nodiscard]] Core::Element Element() const { return _element; }
    [[nodiscard]] Vec3 CameraShift() const { return _cameraShift; }   // to be added to the camera's focus
    [[nodiscard]] bool DoorPanning() const { return _doorTime >= 0; } // the camera follows it without smoothing
    [[nodiscard]] bool DoorHidesShadow() const { return DoorPanning() && _doorScale < 0.6f; }
    [[nodiscard]] Vec3 MarkWorld() const; // for marks above the runner: follows the head softly
    [[nodiscard]] Vec3 HeadWorld() const;
    [[nodiscard]] float HeadTopY() const;
    [[nodiscard]] float HalfHeightWorld() const { return Body.HalfHeight * Body.VisualScale; }
    [[nodiscard]] float FootOffset() const { return HalfHeightWorld(); }

    // ---- Looks
    void SetBaseColor(Color color);
    void SetStatus(Color tint, Color emission); // the tint's alpha is its strength
    void SetXRay(bool on);
    void SetFrozen(bool on);               // stands like ice
    void Hold(float seconds);              // stands still for a moment of real time; never shortens a longer one
    void SetGagHidden(bool hidden);        // the whole runner, its shadow too
    void PreviewForm(Core::ItemKind form); // in no race
    bool CoachGhost = false;               // drawn as a ghost as long as no item changes its form
    [[nodiscard]] Color PrimaryColor() const { return _baseColor; }
    [[nodiscard]] MaterialPtr CurrentBodyMaterial() const { return LookOf(_shownForm).Material; }
    [[nodiscard]] Object* PartTransform(std::size_t part) const; // what turns and moves it
    [[nodiscard]] bool IsContactShadow(const Object& object) const;
    void PlaceShowcaseShadow(float groundY, float slopeDegrees, float height); // in menus

    // ---- The character with bones. None: a slime.
    [[nodiscard]] CastRig* Rig() const { return _rig.Get(); }
    [[nodiscard]] bool HasRig() const { return Rig() != nullptr; }
    // What it wears, by slot.
    void SetCosmetics(std::vector<std::string> idsBySlot, std::vector<Color> tintsBySlot);
    [[nodiscard]] bool Wears(std::string_view id) const;
    void SetCheer(Core::Meta::CheerKind kind);
    void SetVehicle(std::string_view id) { _ride.Set(id); }
    void SetFlyer(std::string_view id) { _flyer.Set(id); }
    [[nodiscard]] RunnerRide& Ride() { return _ride; }
    [[nodiscard]] const RunnerRide& Ride() const { return _ride; }
    [[nodiscard]] RunnerFlyer& Flyer() { return _flyer; }
    [[nodiscard]] const RunnerFlyer& Flyer() const { return _flyer; }
    void SetRigYaw(float degrees); // about the vertical, on top of how it runs; 55 faces the viewer
    void HitFlash();
    void RespawnFlash();
    void SetSoot(float body, float face); // 0..1

    // Of a runner that isn't bound to a race. Its owner calls TickRigIdle or ShowcaseClip in every frame.
    void PlayIdleVariation(RigClip clip, float seconds); // once, instead of the idle clip
    [[nodiscard]] bool IsIdleVaried() const { return _idleVariationLeft > 0; }
    void TickRigIdle(float dt, float idleClock); // idle clips begin at the clock
    void SetGroove(float energy, float blend, float playback);
    void PlayGroove(RigClip clip, float offset);
    void SetLookYaw(float yaw);
    void BeginShowcase();
    void ShowcaseClip(RigClip clip, float speed01, float dt);
    [[nodiscard]] bool IsLookExtra(const Object& object) const; // part of its vehicle, flyer or balloons

    // For what is hung on the rig: a template's rotation, turned as the rig is.
    [[nodiscard]] Quaternion Yawed(Quaternion rest) const { return Quaternion::AngleAxis(_rigYaw, Vec3::Up()) * rest; }
    [[nodiscard]] Quaternion RiderBase() const { return Yawed(_rigRest); }

    // ---- Steps of the motion
    [[nodiscard]] Vec3 Position(const Core::RunnerState& state) const;
    [[nodiscard]] float Tilt(const Core::RunnerSim& sim) const; // degrees
    Vec3 CorrectionOffset(float dt);                            // goes on by dt
    void BeginDoor(Vec3 shift, const Core::RunnerState& state); // from where it was drawn to where it is now

    // The form to show: whoever comes down after the finish lets go of a balloon.
    [[nodiscard]] static Core::ItemKind FormOf(const Core::RunnerState& state);

    void Frame() override;

private:
    // Motion.
    [[nodiscard]] const Core::RunnerState& State() const;
    [[nodiscard]] static float SlopeDegreesAt(const Core::TrackQuery& track, const Core::RunnerState& state, float x);
    void Snap();
    void NoticeThrow();
    void NoticeDoor();
    void EndDoor();
    void FollowRace(float dt);
    void StandOnStage();
    [[nodiscard]] Vec3 ThrowOffset(float dt);
    [[nodiscard]] Vec3 DoorOffset(float dt);
    [[nodiscard]] float ShownDepth(float dt);
    [[nodiscard]] float WindRoll(float dt); // degrees
    [[nodiscard]] Vec3 RunOutOffset(float dt);
    [[nodiscard]] const Core::RunnerState& PoseState();
    void AdvanceMark(float dt);

    // Looks.
    [[nodiscard]] const SlimePartsSet* SetFor(Core::Element element) const;
    [[nodiscard]] const RunnerBody::Look& LookOf(Core::ItemKind form) const;
    void ShowPartsOf(const SlimePartsSet& set);
    void PlaceEyes(const SlimePartsSet& set);
    void ColorStaticParts(Color crest);
    void ApplyColor(Color color);
    void UpdateLook(const Core::RunnerState& state);
    void ShowForm(Core::ItemKind form, bool isStunned);
    void UpdateVisibility();
    void UpdateSled(bool isShown);
    void UpdateBlink(const Core::RunnerState& state);
    void UpdateShadow(const Core::RunnerState& state, Vec3 drawn);
    void PlaceShadow(Vec3 foot, float slopeDegrees, float nearness);

    // The character with bones.
    void EnsureRig();
    void DriveRig(const Core::RunnerState& state, float dt);
    void PaintRig();
    void TurnRigHead();

    std::shared_ptr<const Core::RunnerSim> _sim;
    float _laneZ = 0;
    std::int32_t _rank = 1;

    // Where the last two steps had it.
    Vec3 _previous;
    Vec3 _current;
    float _previousTilt = 0; // degrees
    float _currentTilt = 0;
    float _stepSpeed = 0; // metres a second along the course, in the last step
    float _platformSpeed = 0;
    float _floorAbove = 0; // metres
    StepCadence _cadence;
    Vec3 _correction;

    // An item or an obstacle has thrown it back.
    std::int32_t _seenThrows = 0;
    Vec3 _throwOffset;
    float _throwLeft = 0; // seconds

    // It goes through a door: pulled in where it was drawn, popping out where it is.
    std::int32_t _seenDoors = 0;
    float _doorTime = -1; // seconds; below 0 without a door
    Vec3 _doorShift;      // from the new place to the old one
    float _doorPullX = 0; // from the new place to the door
    float _doorScale = 1;
    Vec3 _cameraShift;

    float _depth = std::numeric_limits<float>::quiet_NaN(); // shown z; unknown before the first frame
    std::int32_t _windPhase = 0;
    float _windTime = 0;
    float _windLean = 0; // degrees

    const Core::IConfirmedView* _confirmed = nullptr;
    std::int32_t _confirmedIndex = -1;
    Core::RunnerState _pose; // where what is shown differs from the race

    float _finishTime = 0; // seconds since it has finished
    float _runOutSpeed = 0;
    bool _isDownAfterFinish = false;

    struct Staging
    {
        float X;
        float Z;
        RigClip Clip;
        float Speed; // 0..1
    };
    std::optional<Staging> _staging; // none: it is where the race has it

    // What is shown of the looks.
    Core::Element _element = Core::Element::Water;
    Color _baseColor = {1, 0.44f, 0.71f, 1};
    Color _currentColor = Color::Clear(); // of the body, before the status
    Color _statusTint = Color::Clear();
    Color _statusEmission = Color::Black();
    Core::ItemKind _shownForm = Core::ItemKind::None;
    bool _isStunShown = false;
    bool _isShieldShown = false;
    bool _isXRay = false;
    bool _isGagHidden = false;
    Ref<Object> _sled;
    std::vector<Ref<Renderer>> _blinking;
    bool _isBlinkedOut = false;

    Ref<CastRig> _rig;
    Quaternion _rigRest; // as its template stands
    float _rigYaw = 0;   // degrees
    std::vector<std::string> _cosmetics;
    std::vector<Color> _cosmeticTints;
    Core::Meta::CheerKind _cheer = Core::Meta::CheerKind::Classic;
    RunnerRide _ride{*this};
    RunnerFlyer _flyer{*this};
    RigClip _idleVariation = RigClip::Idle;
    float _idleVariationLeft = 0; // seconds
    Vec3 _mark;                   // within this object
    Ref<CastRig> _markRig;        // on which it was measured
};
}
