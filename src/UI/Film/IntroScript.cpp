/*
 * Lays out the opening film as data and works out, from the time alone, where its camera and
 * runners are. PlanFor picks one of two plans, each a row of shots put together with the small
 * helpers; CameraAt and ActorAt then turn a shot and a moment into a pose. Nothing is kept here
 * between calls, so moments can be asked for in any order. Course shots are placed on the stage,
 * menu shots relative to the home screen's camera, and a bridge leads from one to the other.
 */
#include "UI/Film/IntroScript.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "Track/Story/IntroCourse.h"

namespace Tornik::UI::IntroScript
{
using Core::Element;
using Runner::RigClip;
using Services::Audio::SfxKind;
using Kind = IntroShot::Kind;

namespace
{
// Length of the last shot: the film ends at 9.7 + 0.6 = 10.3 s in Alps and at 9.9 + 0.6 = 10.5 s
// in Istanbul.
constexpr float SettleSeconds = 0.6f;

// Ties a camera to the course: H(4.6f) + 0.25f is 0.25 m above its height at x = 4.6.
float H(float x)
{
    return Track::IntroCourse::Height(x);
}

// AirAt keeps its default of -1, so the actor stays on the ground until it is passed through
// Jumps.
IntroActor Runs(Element element, float x, float z, float speed, float yaw)
{
    return {.Element = element, .X0 = x, .Z = z, .Speed = speed, .Yaw = yaw};
}
// Adds one flight, timed on the actors' clock and not on the film's. AfterClip isn't touched, so
// the actor lands back into Run unless the caller sets another.
IntroActor Jumps(IntroActor actor, float at, float seconds, float height, RigClip clip = RigClip::Jump)
{
    actor.AirAt = at;
    actor.AirSeconds = seconds;
    actor.AirHeight = height;
    actor.AirClip = clip;
    return actor;
}
IntroActor Rides(IntroActor actor, const char* vehicle)
{
    // Only the pointer is kept, so the name must outlive the plan, as a string literal does.
    actor.Vehicle = vehicle;
    return actor;
}

// All ten in a wedge, the first at its tip.
struct Lineup
{
    // Where the tip stands along the course; Lane is its z.
    float X;
    float Lane;
    // Step in x from one row to the next, to either side of the tip.
    float Aside;
    // Step in z for each row. It is subtracted, so later rows stand nearer the viewer than the
    // tip.
    float Back;
    float Yaw;
};
// `fill` comes last for each actor and may override whatever the wedge has set.
std::vector<IntroActor> InLine(const Lineup& lineup, const std::function<void(IntroActor& actor, int number)>& fill)
{
    std::vector<IntroActor> actors;
    for (int i = 0; i < static_cast<int>(Core::ElementNames.size()); ++i)
    {
        // Integer division pairs the runners: 0 is row 0, 1 and 2 are row 1, 9 is row 5. Odd
        // numbers go towards smaller x, even ones towards larger. In Alps number 3 stands at x =
        // -18 - 2 * 0.95 = -19.9 and z = -2 * 0.35 = -0.7.
        const auto row = static_cast<float>((i + 1) / 2);
        // The reference holds only until the next emplace_back, which may move the actors.
        IntroActor& actor = actors.emplace_back();
        // Relies on the values of Element running from 0 in step with ElementNames.
        actor.Element = static_cast<Element>(i);
        actor.X0 = lineup.X + (i % 2 == 0 ? row : -row) * lineup.Aside;
        actor.Z = lineup.Lane - row * lineup.Back;
        actor.Yaw = lineup.Yaw;
        fill(actor, i);
    }
    return actors;
}
std::vector<IntroActor> DropInLine(const Lineup& lineup)
{
    return InLine(lineup,
                  [](IntroActor& actor, int number)
                  {
                      // The drops are staggered: number 0 starts at 0.05 s and lands at 0.41,
                      // number 9 starts at 0.68 and lands at 1.04.
                      actor = Jumps(actor, 0.05f + 0.07f * static_cast<float>(number), 0.36f, 2.4f);
                      // Chosen only before the drop, while ActorAt still hides the actor; what is
                      // seen is AirClip, then AfterClip.
                      actor.Clip = RigClip::Idle;
                      actor.AfterClip = number % 2 == 0 ? RigClip::Win : RigClip::Pose;
                      actor.DropIn = true;
                  });
}
// The places equal DropInLine's for the same lineup, so the runners set off from where they stood.
std::vector<IntroActor> RunOff(Lineup lineup, float speed, float yaw)
{
    lineup.Yaw = yaw;
    return InLine(lineup, [speed](IntroActor& actor, int) { actor.Speed = speed; });
}

// The same runners, some seconds later.
std::vector<IntroActor> Continue(const std::vector<IntroActor>& actors, float seconds)
{
    std::vector<IntroActor> later;
    for (const IntroActor& actor : actors)
    {
        // Moves the starting point on, so that the next shot can count from 0 without a jump.
        // Flights and vehicles aren't carried over: it suits runners on the ground.
        IntroActor& on =
            later.emplace_back(Runs(actor.Element, actor.X0 + seconds * actor.Speed, actor.Z, actor.Speed, actor.Yaw));
        on.Clip = actor.Clip;
    }
    return later;
}

// `from` and `look` are offsets from the home camera's position, which CameraAt lets fade out over
// the shot.
IntroShot Landing(float start, Vec3 from, Vec3 look, std::vector<IntroActor> actors)
{
    // Settle gets its start by hand and must begin this much later: 8.7 + 1 = 9.7.
    constexpr float Seconds = 1;
    return {.Name = "İniş",
            .Start = start,
            .End = start + Seconds,
            .Is = Kind::Menu,
            .CamA = from,
            .LookA = look,
            .Lands = true,
            .Actors = std::move(actors),
            .Cues = {{0.75f * Seconds, SfxKind::Land}}};
}
// CamA and LookA stay zero, which CameraAt takes as the home camera itself, held still.
IntroShot Settle(float start, std::vector<IntroActor> actors)
{
    return {
        .Name = "Oturma", .Start = start, .End = start + SettleSeconds, .Is = Kind::Menu, .Actors = std::move(actors)};
}
}

// Every world but IstanbulWorld gets Alps, unknown numbers included.
IntroPlan PlanFor(std::int32_t homeWorld)
{
    return homeWorld == IstanbulWorld ? Istanbul() : Alps();
}

IntroPlan Alps()
{
    constexpr Lineup Line{-18, 0, 0.95f, 0.35f, 55};
    // The bridge ends and the landing begins with these; if the two differed, the camera would
    // jump at 8.7 s.
    constexpr Vec3 LandFrom{0, 6, -4}, LandLook{0, -1.2f, 8.8f}; // from the home screen's camera
    const auto away = RunOff(Line, -6.2f, 168);
    // The bridge lasts 8.7 - 7.6 = 1.1 s, so the tip begins the landing at -18 - 6.2 * 1.1 =
    // -24.82.
    const auto landing = Continue(away, 1.1f);
    // Times are written out, each shot starting where the one before ends, and others hang on
    // them: LogoSlamAt is 5.9 + 0.25, the RockThud of the line-up, and SkipTo is the start of the
    // landing. In the vehicle shot the camera covers 7.15 m in 1.3 s, as the vehicles do at 5.5
    // m/s.
    return {
        .Shots = {{.Name = "Şafak",
                   .Start = 0,
                   .End = 1.6f,
                   .CamA = {0.6f, 1.35f, -11.5f},
                   .LookA = {-1.6f, 3.9f, 0},
                   .CamB = {0.3f, 1.45f, -10.4f},
                   .LookB = {-0.9f, 3.95f, 0},
                   .FovA = 26,
                   .FovB = 24,
                   .Actors = {Runs(Element::Fire, -2.4f, 0.3f, 2.6f, 12), Runs(Element::Water, -3.4f, -0.3f, 2.6f, 12),
                              Runs(Element::Ice, -4.3f, 0.4f, 2.6f, 12),
                              Runs(Element::Poison, -5.1f, -0.2f, 2.6f, 12)}},
                  {.Name = "Tepe",
                   .Start = 1.6f,
                   .End = 3.2f,
                   .CamA = {4.6f, H(4.6f) + 0.25f, -2.6f},
                   .LookA = {0, 4, 0},
                   .CamB = {4.3f, H(4.3f) + 0.45f, -2.4f},
                   .LookB = {0.3f, 4.1f, 0},
                   .FovA = 50,
                   .FovB = 48,
                   .ActorTime = 0.6f,
                   .Actors = {Jumps(Runs(Element::Fire, -1, 0.2f, 3.5f, 30), 0.25f, 1.1f, 1.3f),
                              Jumps(Runs(Element::Water, -2, -0.4f, 3.5f, 30), 0.6f, 1, 1),
                              Runs(Element::Lightning, -3, 0.5f, 3.5f, 30), Runs(Element::Ice, -3.8f, -0.1f, 3.5f, 30)},
                   .Cues = {{0.15f, SfxKind::Jump}, {0.5f, SfxKind::DoubleJump}}},
                  {.Name = "Slam",
                   .Start = 3.2f,
                   .End = 4.6f,
                   .CamA = {7.4f, H(7.4f) + 0.5f, -3.2f},
                   .LookA = {2.4f, H(2.4f) + 0.7f, 0},
                   .CamB = {7, H(7) + 0.5f, -2.8f},
                   .LookB = {3.4f, H(3.4f) + 0.6f, 0},
                   .FovA = 52,
                   .FovB = 50,
                   .Actors = {Jumps(Runs(Element::Water, 0.9f, 0.2f, 4.2f, 20), 0.1f, 0.45f, 0.6f, RigClip::Slam),
                              Runs(Element::Fire, -0.9f, 0.9f, 4, 20), Runs(Element::Poison, -1.8f, 0.5f, 4, 20),
                              Jumps(Runs(Element::Lightning, -2.6f, -0.2f, 4, 20), 0.3f, 0.6f, 0.5f)},
                   .Cues = {{0.55f, SfxKind::RockThud}, {0.56f, SfxKind::PerfectLand}}},
                  {.Name = "Araç",
                   .Start = 4.6f,
                   .End = 5.9f,
                   .CamA = {12.6f, 0.45f, -2.6f},
                   .LookA = {8.1f, 0.8f, 0},
                   .CamB = {19.75f, 0.5f, -2.6f},
                   .LookB = {15.25f, 0.8f, 0},
                   .Actors = {Rides(Runs(Element::Ice, 9, 0.2f, 5.5f, 25), "Moto_Orange"),
                              Rides(Runs(Element::Metal, 6.6f, -0.8f, 5.5f, 25), "Kart_Red")},
                   .Cues = {{0.05f, SfxKind::VehicleMount}, {0.7f, SfxKind::VehicleTrick}}},
                  {.Name = "Dizilim",
                   .Start = 5.9f,
                   .End = 7.6f,
                   .CamA = {-18, 1, -9.3f},
                   .LookA = {-18, 1.45f, 0},
                   .CamB = {-18, 1.15f, -10.6f},
                   .LookB = {-18, 1.45f, 0},
                   .FovA = 38,
                   .FovB = 38,
                   .Actors = DropInLine(Line),
                   .Cues = {{0.42f, SfxKind::Land}, {0.25f, SfxKind::RockThud}, {0.27f, SfxKind::RankUp}}},
                  {.Name = "Vinç",
                   .Start = 7.6f,
                   .End = 8.7f,
                   .Is = Kind::Bridge,
                   .CamA = {-18, 1.15f, -10.6f},
                   .LookA = {-18, 1.45f, 0},
                   .CamB = LandFrom,
                   .LookB = LandLook,
                   .FovA = 38,
                   .Arc = 3.2f,
                   .Actors = away,
                   .Cues = {{0.02f, SfxKind::VehicleTrick}}},
                  Landing(8.7f, LandFrom, LandLook, landing),
                  Settle(9.7f, Continue(landing, 1))},
        .Stage = {Track::IntroCourse::Origin, Track::IntroCourse::Ground},
        .LogoSlamAt = 6.15f,
        .LogoToTitleFrom = 7.6f,
        .LogoToTitleTo = 9,
        .SkipTo = 8.7f,
        .Dawn = true,
        .DawnFrom = 7.6f,
        .DawnTo = 9.7f};
}

// Sets no Stage, so GroundAt gives 0 everywhere and camera heights are plain numbers.
IntroPlan Istanbul()
{
    constexpr Lineup Line{0.3f, -2.4f, 0.85f, 0.28f, 62};
    constexpr Vec3 LandFrom{0, 1.6f, -3.4f}, LandLook{0, 0.2f, 8.8f};
    const auto away = RunOff(Line, 6.4f, 18);
    // LogoSlamAt again falls on the line-up's RockThud, 5.8 + 0.55 = 6.35. The bridge starts with
    // the camera values the line-up ends on, so the two join without a cut.
    return {.Shots = {{.Name = "Boğaz",
                       .Start = 0,
                       .End = 2,
                       .CamA = {-6, 6.5f, 70},
                       .LookA = {-150, 14, 700},
                       .CamB = {-3.5f, 2.4f, 12},
                       .LookB = {-90, 10, 700},
                       .FovA = 38},
                      {.Name = "Sahil",
                       .Start = 2,
                       .End = 4.4f,
                       .CamA = {-9, 0.9f, -8.6f},
                       .LookA = {-6, 1.7f, 6},
                       .CamB = {-1.5f, 1, -8.2f},
                       .LookB = {1.5f, 1.8f, 6},
                       .FovA = 46,
                       .FovB = 46,
                       .Actors = {Runs(Element::Water, -14, -2.4f, 6.2f, 22),
                                  Jumps(Runs(Element::Fire, -15.6f, -1.7f, 6.4f, 22), 0.9f, 0.55f, 1.2f),
                                  Runs(Element::Poison, -17, -2.9f, 6.1f, 22),
                                  Jumps(Runs(Element::Lightning, -18.4f, -2.1f, 6.5f, 22), 1.3f, 0.5f, 1.4f),
                                  Runs(Element::Ice, -19.8f, -2.6f, 6, 22)},
                       .Cues = {{0.9f, SfxKind::Jump}, {1.3f, SfxKind::DoubleJump}}},
                      {.Name = "Atlayış",
                       .Start = 4.4f,
                       .End = 5.8f,
                       .CamA = {-2.2f, 0.45f, -6},
                       .LookA = {-8.5f, 2.1f, 0},
                       .CamB = {-1.8f, 0.5f, -5.8f},
                       .LookB = {-4, 2.5f, 0},
                       .FovA = 50,
                       .FovB = 48,
                       .ActorTime = 0.55f,
                       .Actors = {Jumps(Runs(Element::Wind, -4.5f, -2.4f, 6, 25), 0.15f, 1.1f, 1.7f),
                                  Jumps(Runs(Element::Stone, -6, -1.8f, 5.8f, 25), 0.35f, 0.5f, 0.9f, RigClip::Slam),
                                  Runs(Element::Shadow, -7.2f, -2.9f, 6.1f, 25),
                                  Jumps(Runs(Element::Metal, -8.4f, -2.2f, 5.9f, 25), 0.55f, 0.6f, 1.1f),
                                  Runs(Element::Nature, -9.6f, -2.7f, 6, 25)},
                       .Cues = {{0.2f, SfxKind::Jump}, {0.62f, SfxKind::RockThud}, {0.63f, SfxKind::PerfectLand}}},
                      {.Name = "Dizilim",
                       .Start = 5.8f,
                       .End = 7.8f,
                       .CamA = {0.3f, 1.05f, -11.4f},
                       .LookA = {0.3f, 1.55f, 0},
                       .CamB = {0.3f, 1.2f, -12.4f},
                       .LookB = {0.3f, 1.55f, 0},
                       .FovA = 40,
                       .FovB = 40,
                       .Actors = DropInLine(Line),
                       .Cues = {{0.42f, SfxKind::Land}, {0.55f, SfxKind::RockThud}, {0.57f, SfxKind::RankUp}}},
                      {.Name = "Vinç",
                       .Start = 7.8f,
                       .End = 8.9f,
                       .Is = Kind::Bridge,
                       .CamA = {0.3f, 1.2f, -12.4f},
                       .LookA = {0.3f, 1.55f, 0},
                       .CamB = LandFrom,
                       .LookB = LandLook,
                       .FovA = 40,
                       .Arc = 0.6f,
                       .Actors = away,
                       .Cues = {{0.02f, SfxKind::VehicleTrick}}},
                      Landing(8.9f, LandFrom, LandLook, Continue(away, 1.1f)),
                      Settle(9.9f, Continue(away, 2.1f))},
            .LogoSlamAt = 6.35f,
            .LogoToTitleFrom = 7.8f,
            .LogoToTitleTo = 9.2f,
            .SkipTo = 8.9f,
            .FitNarrow = true};
}

CameraPose CameraAt(const IntroShot& shot, float part, const CameraPose& home, const IntroStage& stage)
{
    const float s = SmoothStep(part);
    if (shot.Is == Kind::Menu)
    {
        // Without this, LookRotation would be given a zero vector, which has no direction.
        if (shot.CamA == Vec3{} && shot.LookA == Vec3{})
            return home;
        // The offsets are along the world's axes, not turned with the home camera. Halfway through
        // Alps' landing s is 0.5 and the camera is (0, 3, -2) from home.
        return {home.Position + shot.CamA * (1 - s),
                Slerp(Quaternion::LookRotation(shot.LookA - shot.CamA), home.Rotation, s), home.Fov};
    }
    // Only the end of a bridge is measured from the home camera; its start is still on the stage.
    const bool isBridge = shot.Is == Kind::Bridge;
    const Vec3 end = isBridge ? home.Position : stage.Origin;
    // The sine is 0 at both ends, so the arc leaves them in place; halfway it adds all of Arc, 3.2
    // m in Alps.
    const Vec3 position =
        Lerp(stage.Origin + shot.CamA, end + shot.CamB, s) + Vec3::Up() * (shot.Arc * std::sin(Pi * s));
    const Vec3 target = Lerp(stage.Origin + shot.LookA, end + shot.LookB, s);
    // Aims from the raised position, so the target stays centred along the arc. A bridge ignores
    // FovB and ends on the home camera's, as the menu shot after it begins.
    return {position, Quaternion::LookRotation(target - position), Lerp(shot.FovA, isBridge ? home.Fov : shot.FovB, s)};
}

float FitFov(float fov, float aspect, float designAspect)
{
    // Wider screens show enough already, and an aspect of 0 or less can't be divided by.
    if (aspect <= 0 || aspect >= designAspect)
        return fov;
    // Keeps tan(fov / 2) * aspect, the half width, as on the design's shape. At half the design's
    // aspect 40 degrees become about 72.
    return 2 / Radians * std::atan(std::tan(fov / 2 * Radians) * designAspect / aspect);
}

// Falls along a bridge with the same easing as CameraAt, so it reaches 0 just as the camera
// reaches the menu shot.
float FitWeight(const IntroShot& shot, float part)
{
    return shot.Is == Kind::Menu ? 0 : shot.Is == Kind::Course ? 1 : 1 - SmoothStep(part);
}

ActorPose ActorAt(const IntroActor& actor, float time, float foot, const IntroStage& stage)
{
    constexpr float Reach = 0.2f; // metres to both sides, to feel the slope
    const float flight = time - actor.AirAt;
    // Needed because AirAt = -1 would otherwise read as a flight long over and pick AfterClip.
    const bool flies = actor.AirAt >= 0;
    // With AirSeconds = 0 this is never true, which keeps the division below from dividing by
    // zero.
    const bool isInAir = flies && flight >= 0 && flight < actor.AirSeconds;
    ActorPose pose;
    if (isInAir)
    {
        const float part = flight / actor.AirSeconds;
        // A drop starts at full height and speeds up: 2.4 m, 1.8 halfway, 0 at the end. A jump is
        // a parabola with its top halfway.
        pose.Air = actor.AirHeight * (actor.DropIn ? 1 - part * part : 4 * part * (1 - part));
    }
    const float x = actor.X0 + actor.Speed * time;
    pose.Ground = stage.GroundAt(x, actor.Z);
    // Air is added to the ground under the current x, so a flight follows the slope below it.
    pose.Position = stage.Origin + Vec3{x, pose.Ground + foot + pose.Air, actor.Z};
    // Rise over the 0.4 m around the actor: 0.1 m gives atan(0.25), about 14 degrees.
    pose.Slope =
        std::atan((stage.GroundAt(x + Reach, actor.Z) - stage.GroundAt(x - Reach, actor.Z)) / (2 * Reach)) / Radians;
    pose.Clip = isInAir ? actor.AirClip : flies && flight >= actor.AirSeconds ? actor.AfterClip : actor.Clip;
    // Before its drop the pose is on the ground, where the actor would otherwise be seen standing.
    pose.IsVisible = !actor.DropIn || flight >= 0;
    return pose;
}
}
