#include "Track/Props/FlagWave.h"

#include <cmath>

#include "Engine/Math/FlagCloth.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/MoveValues.h"
#include "Engine/Scene/Template.h"
#include "Track/Props/TrackPropsView.h"

namespace Tornik::Track
{
namespace
{
constexpr std::string_view Cloth = "Cloth";
}

bool FlagWave::IsIn(const Template& thing)
{
    return thing.Sample().Find(Cloth);
}

void FlagWave::AddToAll(Object& scenery)
{
    std::vector<Object*> cloths;
    scenery.Walk(Object::Which::All,
                 [&](Object& object)
                 {
                     if (object.Name == Cloth)
                         cloths.push_back(&object);
                     return true;
                 });
    for (Object* cloth : cloths)
        cloth->Add<FlagWave>();
}

void FlagWave::Created()
{
    auto* const renderer = Owner().Get<MeshRenderer>();
    if (!renderer || !renderer->Mesh)
        return;
    _cloth = std::make_shared<Mesh>(renderer->Mesh->Name, renderer->Mesh->Data());
    renderer->Mesh = _cloth;
    _atRest = _cloth->Data().Positions;
    for (const Vec3 corner : _atRest)
        _length = std::max(_length, corner.X);
    _phase = 0.37f * Owner().Position().X;
    _reach = MoveValues::Of(Owner(), "reach", _reach);
    _waveLength = MoveValues::Of(Owner(), "wave", _waveLength);
    _speed = MoveValues::Of(Owner(), "speed", _speed);
}

void FlagWave::Frame()
{
    constexpr float Seen = 60; // metres to each side
    const Camera* const camera = Camera::Main();
    if (_cloth && camera && std::abs(camera->Owner().Position().X - Owner().Position().X) < Seen)
        Pose(TrackPropsView::SwayTime());
}

void FlagWave::Pose(float time)
{
    MeshData& cloth = _cloth->Edit();
    for (std::size_t i = 0; i < _atRest.size(); ++i)
    {
        const auto [x, y, z] = _atRest[i];
        // As at its middle at all heights, or it would tear a cross to pieces, whose corners lie between its own.
        cloth.Positions[i] = FlagCloth::Pose({x, 0, z}, Clamp01(x / std::max(_length, 0.01f)), time, _phase,
                                             _waveLength, _speed, _reach) +
                             Vec3{0, y, 0};
    }
    cloth.RecalculateNormals();
}
}
