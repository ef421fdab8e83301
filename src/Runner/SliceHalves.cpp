/*
 * Cuts the meshes of a posed rig along one tilted plane and plays the upper part sliding off,
 * falling, lying and joining up again. Show makes sure that there is a pair of halves for each
 * renderer it can cut, splits the current pose into them and works out where the upper part lands;
 * Step then moves only the object that holds the upper halves. The vertices are baked into the
 * space of this component's object. Step never hides anything: the halves stay until Hide is
 * called.
 */
#include "Runner/SliceHalves.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <limits>
#include <utility>

#include "Base/Build.h"
#include "Base/Format.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/DrawAhead.h"
#include "Runner/AboutDepth.h"
#include "Runner/Rig/CastRig.h"
#include "Services/GameLog.h"
#include "Services/PerfProbe.h"

namespace Tornik::Runner
{
namespace
{
constexpr float CutTilt = 14;     // degrees
constexpr float CutHeight = 0.5f; // of the way from the body's middle up to that of the head
constexpr float SlideSeconds = 0.12f;
constexpr float FallSeconds = 0.3f;
constexpr float JoinSeconds = 0.18f;
constexpr float LieAngle = 80;
constexpr Vec3 Slide = {0.28f, 0.16f, 0}; // metres
constexpr float SlideTurn = 12;
constexpr float Ahead = 0.75f;
constexpr float MinSeconds = 0.35f;

bool CanCut(const Renderer& renderer)
{
    return renderer.GetKind() == Renderer::Kind::Skinned || renderer.GetKind() == Renderer::Kind::Mesh;
}
}

SliceHalves& SliceHalves::Create(Object& parent)
{
    Object& object = parent.AddChild("SliceHalves");
    auto& halves = object.Add<SliceHalves>();
    halves._top = &object.AddChild("Top");
    halves._bottom = &object.AddChild("Bottom");
    object.SetActive(false);
    return halves;
}

// Whoever has changed clothes is built anew.
bool SliceHalves::Fits(CastRig& rig)
{
    // Fills _found, which Build then reads, so Build has to come straight after this. A different
    // number of renderers or another order also counts as not fitting, as this form of equal
    // compares the lengths too.
    rig.Owner().GetAllBelow(_found, Object::Which::All);
    std::erase_if(_found, [](const Renderer* one) { return !CanCut(*one); });
    return _rig == &rig && std::equal(_found.begin(), _found.end(), _parts.begin(), _parts.end(),
                                      [](const Renderer* one, const Part& part) { return part.Source == one; });
}

void SliceHalves::Build(CastRig& rig)
{
    for (Part& part : _parts)
        for (const Half& half : {part.Top, part.Bottom})
            half.Is->Owner().Destroy();
    _parts.clear();
    _rig = &rig;
    for (Renderer* source : _found)
        _parts.push_back({source, NewHalf(*_top, *source), NewHalf(*_bottom, *source)});
}

SliceHalves::Half SliceHalves::NewHalf(Object& parent, const Renderer& source)
{
    Object& object = parent.AddChild(source.Owner().Name);
    object.Layer = source.Owner().Layer;
    const auto shape = std::make_shared<Mesh>("Slice_" + source.Owner().Name);
    auto& renderer = object.Add<MeshRenderer>(shape, nullptr);
    renderer.CastsShadows = renderer.ReceivesShadows = false;
    renderer.SetEnabled(false);
    return {&renderer, shape};
}

void SliceHalves::Show(CastRig& rig, float direction, float seconds)
{
    if (!Fits(rig))
        Build(rig);
    _time = 0;
    _seconds = std::max(seconds, MinSeconds);
    _side = direction >= 0 ? 1.0f : -1.0f;
    // Must come before the cut, which bakes the vertices relative to where this object is now.
    Owner().SetLocal({});
    const Vec3 normal = AboutDepth(CutTilt * _side) * Vec3::Up();
    // The point half way from this object's origin to the head. With the head straight up at 0.8
    // it is at 0.4, and the plane's Height is 0.4 times the cosine of 14 degrees, about 0.39.
    const Vec3 through = Owner().ToLocal(rig.HeadWorld()) * CutHeight; // through the head: nobody loses theirs
    // The last value is the turn in which Step lets the upper half lie. The two have to agree, or
    // it would come to rest above or below the ground.
    const Plane plane{normal, Dot(normal, through), AboutDepth(-LieAngle * _side)};
    _foot = _low = std::numeric_limits<float>::max();
    const auto start = std::chrono::steady_clock::now();
    _vertices = 0;
    for (Part& part : _parts)
        _vertices += Cut(part, plane);
    Report(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    if (_vertices == 0)
        return;
    // Moves the lying half up or down until its lowest point is level with the feet: with _foot at
    // -1 and _low at -0.4 it goes by -0.6.
    _land = {Ahead * _side, _foot - _low, 0};
    _isShown = true;
    Owner().SetActive(true);
    // Needs _isShown to be set. It puts the upper half in its starting place at once, instead of
    // where the last showing left it.
    Step(0);
}

// The first cut of a race tells a developer what all of them cost.
void SliceHalves::Report(double milliseconds)
{
    // The exchange stands last, so that a prewarming cut doesn't use up the one report.
    if (!IsDevelopmentBuild() || _isPrewarming || std::exchange(_isReported, true))
        return;
    Services::GameLog::Warn(Format("SliceHalves: {0} kose, {1:0.0} ms{2}", _vertices, milliseconds,
                                   _vertices > 0 ? "" : " (BakeMesh bos: Read/Write?)"));
}

void SliceHalves::Hide()
{
    _isShown = false;
    Owner().SetActive(false);
}

// Answers how many vertices it had: none for what isn't seen.
std::size_t SliceHalves::Cut(Part& part, const Plane& plane)
{
    // Off first: a source that is gone or not running would otherwise keep showing its halves from
    // an earlier cut.
    part.Top.Is->SetEnabled(false);
    part.Bottom.Is->SetEnabled(false);
    const Renderer* source = part.Source.Get();
    if (!source || !source->IsRunning())
        return 0;
    const Object& of = source->Owner();
    Matrix place = Owner().WorldToLocal();
    if (const auto* skinned = dynamic_cast<const SkinnedRenderer*>(source))
    {
        skinned->BakePose(_pose);
        place = place * Matrix::FromParts(of.Position(), of.Rotation(), Vec3::One());
    }
    else if (const auto* plain = dynamic_cast<const MeshRenderer*>(source); plain && plain->Mesh)
    {
        _pose = plain->Mesh->Data();
        place = place * of.LocalToWorld();
    }
    else
        return 0;

    const std::size_t vertices = _pose.Positions.size();
    _distances.clear();
    for (std::size_t i = 0; i < _pose.Positions.size(); ++i)
    {
        Vec3& position = _pose.Positions[i];
        position = place.Point(position);
        _distances.push_back(Dot(plane.Normal, position) - plane.Height);
        _foot = std::min(_foot, position.Y);
        if (!_pose.Normals.empty())
            _pose.Normals[i] = Normalized(place.Direction(_pose.Normals[i]));
    }
    const std::size_t submeshes = _pose.Submeshes.size();
    _above.resize(submeshes);
    _below.resize(submeshes);
    for (std::size_t i = 0; i < submeshes; ++i)
    {
        // The resize keeps the triangles of earlier cuts, so they are emptied here.
        _above[i].clear();
        _below[i].clear();
        MeshSlicer::Split(_pose, _distances, _pose.Submeshes[i], _above[i], _below[i]);
        for (const std::uint32_t vertex : _above[i])
            _low = std::min(_low, (plane.Lie * _pose.Positions[vertex]).Y);
    }
    Fill(part.Top, *source, _pose, _above);
    Fill(part.Bottom, *source, _pose, _below);
    return vertices;
}

void SliceHalves::Fill(Half& half, const Renderer& source, const MeshData& vertices,
                       std::vector<MeshSlicer::Triangles>& triangles)
{
    MeshData& data = half.Shape->Edit();
    // Both halves get every vertex and differ only in their triangles, so the indices need no
    // renumbering.
    data = vertices;
    data.Submeshes = triangles;
    half.Is->Materials = source.Materials;
    half.Is->Properties = source.Properties;
    half.Is->SetEnabled(true);
}

void SliceHalves::LateFrame()
{
    Step(Clock::Frame().GameDelta);
}

void SliceHalves::Step(float dt)
{
    if (!_isShown)
        return;
    _time += dt;
    constexpr float lies = SlideSeconds + FallSeconds;
    // Joining never starts before the half has landed at 0.42 s. With _seconds at 1 it begins at
    // 0.82 and ends at 1; with 0.5 it begins at 0.42 and ends at 0.6.
    const float joins = std::max(_seconds - JoinSeconds, lies);
    const Vec3 slide{Slide.X * _side, Slide.Y, 0};
    Vec3 place;
    float angle = 0;
    if (_time < SlideSeconds)
    {
        const float part = SmoothStep(_time / SlideSeconds);
        place = slide * part;
        angle = -SlideTurn * part;
    }
    else if (_time < lies)
    {
        const float part = (_time - SlideSeconds) / FallSeconds;
        place = Lerp(slide, _land, part * part);
        angle = Lerp(-SlideTurn, -LieAngle, SmoothStep(part));
    }
    else if (_time < joins)
    {
        const float since = _time - lies;
        // A dying bounce that starts from 0, so there is no jump after the fall. It is about 2.6
        // cm at its highest, some 0.06 s in.
        place = _land + Vec3::Up() * (0.05f * std::abs(std::sin(18 * since)) * std::exp(-9 * since));
        angle = -LieAngle;
    }
    else
    {
        const float part = 1 - SmoothStep((_time - joins) / JoinSeconds);
        place = _land * part;
        angle = -LieAngle * part;
    }
    _top->SetLocal(place, AboutDepth(angle * _side));
}

void SliceHalves::Prewarm(CastRig& rig, Camera* camera)
{
    _isPrewarming = true;
    Show(rig, 1, 1);
    if (_isShown && camera)
    {
        // In front of the camera for this one draw only; the local place is set back right after
        // it.
        Owner().SetPosition(camera->Owner().Position() + camera->Owner().Forward() * 8);
        DrawAhead(*camera);
        Owner().SetLocal({});
    }
    Services::PerfProbe::MarkWarmupFrame();
    Hide();
    _isPrewarming = false;
}
}
