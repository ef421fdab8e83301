#include "UI/CharacterShow.h"

#include <algorithm>
#include <array>

#include "Core/Race/Element.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Runner/Rig/RigTemplates.h"
#include "UI/AutoTest.h"

namespace Tornik::UI
{
using Runner::CastRig;
using Runner::RigClip;

namespace
{
constexpr int Columns = 12;
constexpr float ColumnWidth = 1.5f; // metres
constexpr float RowHeight = 1.95f;
constexpr float FacingTheViewer = 30; // degrees, on top of how figures stand in a race

CastRig::Face FaceOf(RigClip clip)
{
    switch (clip)
    {
    case RigClip::Hit:
    case RigClip::Tumble:
    case RigClip::Slip:
    case RigClip::Lose:
        return CastRig::Face::Hit;
    case RigClip::Dizzy:
        return CastRig::Face::Dizzy;
    case RigClip::Win:
    case RigClip::Dance:
    case RigClip::Pose:
    case RigClip::Flip:
    case RigClip::Ride:
        return CastRig::Face::Win;
    default:
        return CastRig::Face::Run;
    }
}

// A strip of ground for the feet of one row.
void AddGround(Object& stage, float y, float width)
{
    static const auto& strip = []() -> const MeshPtr&
    {
        MeshData box = Shapes::Box({1, 0.1f, 1.4f});
        Shapes::Paint(box, Color::FromHex(0xFFE094));
        return *new MeshPtr(std::make_shared<Mesh>("Strip", std::move(box)));
    }();
    Object& ground = stage.AddChild("Ground");
    ground.SetLocal({0, y - 0.05f, 0.1f}, {}, {width, 1, 1});
    ground.Add<MeshRenderer>(strip, Material::Find("Toon"));
}

void AddCamera(Object& stage, float width, float height)
{
    auto& camera = stage.AddChild("Camera").Add<Camera>();
    camera.IsMain = true;
    camera.FieldOfView = 8;
    const float half = std::max(height, width / 16 * 9) / 2 * 1.04f;
    camera.Owner().SetLocalPosition({0, 0, -half / std::tan(camera.FieldOfView / 2 * Radians)});
}
}

std::vector<CharacterShow::Pose> CharacterShow::ChoosePoses() const
{
    const std::string name = AutoTest::WordAfter(_command, "clip");
    const auto clip = std::find(Runner::RigClipNames.begin(), Runner::RigClipNames.end(), name);
    std::vector<Pose> poses;
    if (clip == Runner::RigClipNames.end())
        for (const auto& [is, time] : {std::pair(RigClip::Idle, 0.1f),
                                       {RigClip::Run, 0.1f},
                                       {RigClip::Jump, 0.15f},
                                       {RigClip::Flip, 0.25f},
                                       {RigClip::Slide, 0.5f},
                                       {RigClip::Slam, 0.5f},
                                       {RigClip::Hit, 0.3f},
                                       {RigClip::Dizzy, 0.2f},
                                       {RigClip::Ride, 0.1f},
                                       {RigClip::Win, 0.3f},
                                       {RigClip::Lose, 0.3f},
                                       {RigClip::Dance, 0.4f}})
            poses.push_back({is, time, FaceOf(is)});
    else
        for (int i = 0; i < Columns; ++i)
        {
            const auto is = static_cast<RigClip>(clip - Runner::RigClipNames.begin());
            poses.push_back({is, static_cast<float>(i) / Columns, FaceOf(is)});
        }
    return poses;
}

void CharacterShow::Started()
{
    Object& stage = Owner();
    stage.Scene().Environment.HasFog = false;
    auto& sun = stage.AddChild("Sun").Add<Light>(Light::Kind::Sun, Color::FromHex(0xFFF4DC), 1.15f);
    sun.Owner().SetLocalRotation(Quaternion::Euler(44, -38, 0));

    const std::string only = AutoTest::WordAfter(_command, "as");
    const bool turns = !AutoTest::HasWord(_command, "course");
    const std::vector<Pose> poses = ChoosePoses();
    std::vector<Core::Element> elements;
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
        if (only.empty() || only == Core::ElementNames[i])
            elements.push_back(static_cast<Core::Element>(i));

    // Ten characters stand in ten rows; one alone in two.
    const auto perRow = elements.size() == 1 ? poses.size() / 2 : poses.size();
    const auto rows = elements.size() * poses.size() / std::max<std::size_t>(perRow, 1);
    const float width = static_cast<float>(perRow) * ColumnWidth;
    const float height = static_cast<float>(rows) * RowHeight;
    AddCamera(stage, width, height);
    for (std::size_t i = 0; i < elements.size() * poses.size(); ++i)
    {
        const float x = (static_cast<float>(i % perRow) + 0.5f) * ColumnWidth - width / 2;
        const float y = height / 2 - static_cast<float>(i / perRow + 1) * RowHeight + 0.2f;
        if (i % perRow == 0)
            AddGround(stage, y, width);
        const auto& figure = Runner::RigTemplate(elements[i / poses.size()]);
        if (!figure)
            continue;
        Object& object = figure->Place(stage);
        object.SetLocalPosition({x, y, 0});
        if (turns)
            object.Turn(Quaternion::AngleAxis(FacingTheViewer, Vec3::Up()));
        _figures.push_back({object.Get<CastRig>(), poses[i % poses.size()]});
    }
}

void CharacterShow::Frame()
{
    for (const Figure& figure : _figures)
        figure.Rig->PreviewPose(figure.Is.Clip, figure.Is.Time, figure.Is.Face);
}
}
