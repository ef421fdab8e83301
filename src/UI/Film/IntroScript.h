#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Math/Transforms.h"
#include "Runner/RigClip.h"
#include "Services/Audio/SfxKind.h"

namespace Tornik::UI
{
// The ground on which a film is played: metres from its origin; x along the course, z away from the viewer.
struct IntroStage
{
    Vec3 Origin;
    float (*Ground)(float x, float z) = nullptr; // heights above the origin; none is flat

    [[nodiscard]] float GroundAt(float x, float z) const { return Ground ? Ground(x, z) : 0; }
};

// A runner of the film. It runs on while it is in the air; times are of its shot's actors' clock.
struct IntroActor
{
    Core::Element Element = Core::Element::Water;
    float X0 = 0;
    float Z = 0;
    float Speed = 0; // metres a second; below 0 it runs back
    float Yaw = 0;   // degrees
    Runner::RigClip Clip = Runner::RigClip::Run;
    Runner::RigClip AirClip = Runner::RigClip::Jump;
    Runner::RigClip AfterClip = Runner::RigClip::Run;
    float AirAt = -1; // below 0: it stays on the ground
    float AirSeconds = 0;
    float AirHeight = 0;
    bool DropIn = false; // it comes falling, and isn't there before
    const char* Vehicle = nullptr;
};

struct IntroCue
{
    float At; // seconds from the shot's start
    Services::Audio::SfxKind Sound;
};

struct IntroShot
{
    enum class Kind : std::uint8_t
    {
        Course, // places are on the stage
        Bridge, // flies from the stage to the home screen's camera
        Menu    // ends on the home screen's camera
    };

    const char* Name = "";
    float Start = 0; // seconds of the film
    float End = 0;
    Kind Is = Kind::Course;
    Vec3 CamA{}, LookA{}; // at its start
    Vec3 CamB{}, LookB{}; // and at its end
    float FovA = 44;      // degrees, vertical
    float FovB = 44;      // a bridge ends on the home screen's
    float ActorTime = 1;  // below 1: slow motion
    float Arc = 0;        // how high a bridge rises, metres
    bool Lands = false;   // the player's own character drops in
    std::vector<IntroActor> Actors{};
    std::vector<IntroCue> Cues{};

    [[nodiscard]] float Duration() const { return End - Start; }
};

struct IntroPlan
{
    std::vector<IntroShot> Shots; // one after the other
    IntroStage Stage{};
    float LogoSlamAt = 0;
    float LogoToTitleFrom = 0; // it glides to its place on the home screen
    float LogoToTitleTo = 0;
    float SkipTo = 0;
    bool Dawn = false; // the sun rises
    float DawnFrom = 0;
    float DawnTo = 0;
    bool FitNarrow = false; // shows as much across on narrow screens

    [[nodiscard]] float End() const { return Shots.empty() ? 0 : Shots.back().End; }
};

// The film that opens the game: who runs where, and from where it is seen. Everything follows from the time alone.
namespace IntroScript
{
inline constexpr std::int32_t IstanbulWorld = 4;

[[nodiscard]] IntroPlan PlanFor(std::int32_t homeWorld);
[[nodiscard]] IntroPlan Alps();
[[nodiscard]] IntroPlan Istanbul();

struct CameraPose
{
    Vec3 Position;
    Quaternion Rotation;
    float Fov = 44; // degrees, vertical
};
// `part` of the shot is over, 0..1.
[[nodiscard]] CameraPose CameraAt(const IntroShot& shot, float part, const CameraPose& home, const IntroStage& stage);
// The field of view that shows as much across as on a screen of the design's shape.
[[nodiscard]] float FitFov(float fov, float aspect, float designAspect);
[[nodiscard]] float FitWeight(const IntroShot& shot, float part);

struct ActorPose
{
    bool IsVisible = true;
    Vec3 Position;
    float Air = 0;    // metres above the ground
    float Ground = 0; // its height
    float Slope = 0;  // degrees
    Runner::RigClip Clip = Runner::RigClip::Run;
};
// `foot`: metres from its feet up to its origin.
[[nodiscard]] ActorPose ActorAt(const IntroActor& actor, float time, float foot, const IntroStage& stage);
}
}
