#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Items/ItemKind.h"
#include "Core/Meta/Shop/Look.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Animator.h"
#include "Runner/Rig/FlyerPose.h"
#include "Runner/Rig/VehicleStance.h"
#include "Runner/RigClip.h"

namespace Tornik::Core
{
struct RunnerState;
}

namespace Tornik::Runner
{
// Where things are worn and held.
enum class CastSocket : std::uint8_t
{
    Hat,
    Glasses,
    Neck,
    Back,
    HandL,
    HandR,
    Seat,
    Count
};

// A character with bones: which clip it plays, which face it shows, what it wears and what its bones do on top of the
// clip. Its owner says in every frame what it is doing; after the animator the rig bends what the clips can't know:
// tails swing late, feet follow the slope, arms hold a flyer.
//
// Whatever a figure lacks is skipped.
class CastRig final : public Component
{
public:
    using Clip = RigClip;
    enum class Face : std::uint8_t
    {
        Run, // the ordinary one
        Hit,
        Win,
        Blink,
        Dizzy,
        Count
    };

    static constexpr float MaxSpeed = 18.5f; // metres a second, of the fastest stride
    static constexpr float MenuFade = 0.4f;  // seconds
    static constexpr float RaceFade = 0.12f;
    static constexpr std::size_t FaceCount = static_cast<std::size_t>(Face::Count);
    static constexpr std::size_t SocketCount = static_cast<std::size_t>(CastSocket::Count);
    static constexpr std::size_t FootCount = 2;

    // Whoever a balloon carries holds it in the hand. Otherwise the figure itself is blown up.
    static inline bool BalloonAsProp = true;

    // What sets one character apart from the others, as <figure .../> in its file says.
    struct Traits
    {
        float RunSpeed = 12;       // metres a second at which the run is played as it was made
        float BlinkEvery = 3.6f;   // seconds, on average
        float BlinkSeconds = 0.1f; // that the eyes are closed
        float HeadTop = 1.13f;     // metres
        float TailRoom = 30;       // degrees by which the tail gives way to what is worn on the back
        float RideScale = 1;       // of its vehicles
    };

    // What the figure is made of.
    struct Build
    {
        Traits Is;
        Ref<Animator> Player;
        std::array<Ref<Object>, FaceCount> Faces;
        std::vector<Ref<Object>> Pupils; // each in the middle of its eye
        std::array<Ref<Object>, SocketCount> Sockets;
        std::vector<Ref<Object>> Cosmetics; // pieces of its own, named "Cos_" and an id
        Ref<Object> Head;
        std::vector<Ref<Object>> SpringBones;
        std::array<Ref<Object>, FootCount> Feet; // left, right
    };
    explicit CastRig(Build build) : _build(std::move(build)) {}

    // ---- What its owner wants of it
    std::int32_t Rank = 1; // 1 = first; decides how it takes the finish
    Core::Meta::CheerKind Cheer = Core::Meta::CheerKind::Classic;
    VehicleStance RideStance = VehicleStance::None;
    std::optional<Clip> FlyerClip; // while a balloon carries it
    std::optional<Clip> StunClip;  // instead of the one that fits the hit
    std::optional<FlyerPose> FlyerArms;
    bool Frozen = false;
    float MenuPlayback = 1;
    float SlopeDegrees = 0;         // of the ground under its feet
    float VaultTuck = 0;            // 0..1
    float HeadTurn = 0;             // degrees, towards the viewer
    float LookYaw = 0;              // degrees on top, in menus
    std::function<void()> Footfall; // a foot of a running runner comes down

    // ---- One of these in every frame
    void Apply(const Core::RunnerState& state, float dt);
    void ApplyIdle(float dt, Clip clip = Clip::Idle, float idleClock = 0);
    void ApplyStaged(Clip clip, float speed01, float dt);
    void PreviewPose(Clip clip, float normalizedTime, Face face); // a still
    void LateFrame() override { ApplyLate(); }

    // ---- Clips and faces
    void Play(Clip clip, float fade = RaceFade, float offset = 0); // nothing new while it plays
    // Rounds of the clip; -1 while the layer plays another one. Layer 1 is the one with the current groove.
    [[nodiscard]] float StateTime(int layer, Clip clip) const;
    void SetGroove(float energy, float blend);
    void PlayGroove(Clip clip, float offset); // seconds
    [[nodiscard]] Clip FinishClip();          // of a winner; its cheer begins with the first call
    [[nodiscard]] static Clip AirClip(const Core::RunnerState& state);
    void Hold(float seconds); // real time; never shortens a longer one
    void CastSkill();         // for a moment, on the ground
    [[nodiscard]] bool Held() const;
    void SetVisible(bool on);
    void SetFace(Face face);
    void TickBlink(float dt, Face wanted);

    // ---- Looks
    // By slot; either may be shorter. What isn't worn shows the figure's own crest and scarf.
    void SetCosmetics(const std::vector<std::string>& idsBySlot, const std::vector<Color>& tintsBySlot);
    void SetTint(Color tint, Color emission);
    void Flash(float hold = FlashHold);   // seconds at full strength
    void SetSoot(float body, float face); // 0..1
    void SetForm(Core::ItemKind form, const MaterialPtr& ghostMaterial);
    void CastNoShadows();
    [[nodiscard]] Color FlashEmission() const { return {_flashShown, _flashShown, _flashShown, 0}; }

    // ---- Poses shown at once
    void PreviewFlyerArms(FlyerPose pose);
    void DropFlyerArms();
    void PreviewHang(); // on a ferry's handle
    void PreviewVaultTuck(float weight);
    void PreviewForm(); // at its full size

    // ---- Places
    [[nodiscard]] const Traits& Is() const { return _build.Is; }
    [[nodiscard]] Object* Socket(CastSocket socket) const;
    [[nodiscard]] Object* Foot(int index) const;
    [[nodiscard]] Object* HeadBone() const { return _build.Head.Get(); }
    struct Arm
    {
        Ref<Object> Upper;
        Ref<Object> Hand;

        void Aim(Vec3 direction, float weight) const; // the hand away from the shoulder
    };
    static constexpr Vec3 StringAim = {-0.76626104f, 0.57469577f, -0.28734788f}; // of an arm with a string in its hand
    [[nodiscard]] const std::array<Arm, 2>& Arms() const { return _arms; }       // left, right
    [[nodiscard]] const Arm* NearArm() const; // next to the viewer; none without any hand
    [[nodiscard]] Vec3 HeadWorld() const;
    [[nodiscard]] Vec3 MarkWorld(); // for marks above the head; what is on the back doesn't count
    [[nodiscard]] float MarkTop();  // metres above the feet
    [[nodiscard]] float BodyHeight() const;

    void Created() override;
    void Enabled() override;

private:
    static constexpr float FlashHold = 0.05f;

    // Clips.
    struct Choice
    {
        Clip Is;
        Face Shows;
    };
    [[nodiscard]] Choice ChooseFor(const Core::RunnerState& state);
    void NoticeChanges(const Core::RunnerState& state);
    [[nodiscard]] float RunPlayback(float speed) const;
    void SetPlayback(float speed);
    void SetStride(float speed01);

    // Looks.
    struct Piece
    {
        Ref<Object> Is;
        std::string Id;
        bool IsOwn = true; // comes with the figure
    };
    void MakePieces();
    void ShowPieces();
    [[nodiscard]] bool WearsHat() const; // and has it on
    void FindRenderers();
    void PaintAll();
    void StepForm();
    void StepFlash();
    [[nodiscard]] float FormSpringGain() const;
    [[nodiscard]] float MeasureMark() const;

    // Bones.
    void ApplyLate();
    void FindBones();
    void TurnHead();
    void Sway();
    void Reach();
    void HoldFlyer();
    void TakeHatOff();
    void TuckLegs(float weight);
    void Swing(float dt);
    void MakeTailRoom();
    void PlantFeet();
    void Gaze(float dt);

    Build _build;

    // Of the clips.
    Clip _clip = Clip::Idle;
    bool _hasStarted = false; // a clip, since it was last shown
    bool _wasGrounded = true;
    double _landUntil = 0; // game time
    double _castUntil = 0;
    std::int32_t _seenObstacleHits = 0;
    bool _isStunned = false;
    bool _isHanging = false;
    bool _isRunning = false;
    Clip _hitClip = Clip::Hit;
    double _finishedAt = -1; // game time; -1 before the finish
    double _holdUntil = 0;   // real time
    float _viewDt = 0;       // of the last frame of a race: what eases in races stands still in menus
    bool _isGrooveOnTop = false;
    Face _face = Face::Run;
    bool _isBlinking = false;
    float _blinkTimer = 2; // seconds to the next change

    // Of the looks.
    std::vector<std::string> _worn; // by slot, without cup colours
    std::vector<Color> _tints;      // by slot
    std::vector<Color> _darks;      // by slot
    std::vector<Piece> _pieces;
    struct Painted
    {
        Ref<Renderer> Is;
        Color Tint = Color::White().WithAlpha(0); // of the piece
        Color Dark = Color::Clear();
        Color Own = Color::Clear();         // that a tint paints; clear: all of it
        std::vector<MaterialPtr> Materials; // its own
        bool CastsShadows = true;
        bool IsFace = false;
    };
    std::vector<Painted> _renderers;
    bool _isBackWorn = false;
    bool _isHatOff = false; // no room for it
    Ref<Object> _backPiece;
    float _markTop = -1; // metres; below 0 it isn't measured
    float _markX = 0;
    Color _tint = Color::White();
    Color _emission = Color::Black();
    double _flashStart = -10; // game time
    float _flashHold = FlashHold;
    float _flashShown = 0;
    float _sootBody = 0;
    float _sootFace = 0;
    Core::ItemKind _form = Core::ItemKind::None;
    float _popX = 0; // the spring that makes it pop into another form
    float _popV = 0;
    bool _isFormScaled = false;
    bool _castsNoShadows = false;

    // Of the bones.
    struct Leg
    {
        Ref<Object> Thigh;
        Ref<Object> Shin;
        Ref<Object> Foot;
    };
    std::array<Arm, 2> _arms;
    std::array<Leg, 2> _legs;
    std::array<Ref<Object>, 2> _ears;
    Ref<Object> _spine;
    float _flyerArm = 0; // weights, 0..1
    FlyerPose _flyerPose = FlyerPose::Hand;
    float _reach = 0;
    const Arm* _reachArm = nullptr;
    float _sway = 0;
    float _swayClock = 0;
    struct Spring
    {
        float Angle = 0; // degrees
        float Speed = 0;
    };
    std::vector<Spring> _springs; // empty before the first frame
    Vec3 _lastPlace;
    Vec3 _lastSpeed;
    float _springTime = 0;
    float _springTarget = 0; // degrees
    bool _isCalm = false;    // in a menu
    struct Step
    {
        float Height = 0;
        float Change = 0;
    };
    std::array<Step, FootCount> _steps;
    Vec3 _gaze; // degrees by which the eyes are turned
};
}
