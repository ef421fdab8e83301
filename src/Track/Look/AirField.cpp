#include "Track/Look/AirField.h"

#include <map>
#include <string>

#include "Core/Race/DeterministicRandom.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/ObjectFile.h"

namespace Tornik::Track
{
namespace
{
// Each flake is a quad whose four corners have the same place in the room, 0 to 1, and the same four chances.
MeshPtr Flakes(int count)
{
    static std::map<int, MeshPtr> made;
    MeshPtr& mesh = made[count];
    if (mesh)
        return mesh;
    MeshData data;
    Core::DeterministicRandom chance(static_cast<std::uint32_t>(count));
    for (int i = 0; i < count; ++i)
    {
        const Vec3 place = {chance.NextFloat(), chance.NextFloat(), chance.NextFloat()};
        const Vec4 chances = {chance.NextFloat(), chance.NextFloat(), chance.NextFloat(), chance.NextFloat()};
        const auto first = static_cast<std::uint32_t>(data.Positions.size());
        for (const Vec4 corner : {Vec4{0, 0, 0, 0}, Vec4{0, 1, 0, 0}, Vec4{1, 1, 0, 0}, Vec4{1, 0, 0, 0}})
        {
            data.Positions.push_back(place);
            data.Uv.push_back(corner);
            data.Uv1.push_back(chances);
        }
        data.AddTriangle(first, first + 1, first + 2);
        data.AddTriangle(first, first + 2, first + 3);
    }
    mesh = std::make_shared<Mesh>("Flakes", std::move(data));
    constexpr float Everywhere = 60; // metres: always in sight
    mesh->SetBounds({Vec3::One() * -Everywhere, Vec3::One() * Everywhere});
    return mesh;
}
}

void AirField::Define()
{
    ObjectFile::Define("air",
                       [](const ObjectFile::Attributes& a)
                       {
                           return [material = Material::Find(a.Text("material")),
                                   mesh = Flakes(static_cast<int>(a.Number("flakes", 100)))](Object& object)
                           {
                               auto& flakes = object.AddChild("Air").Add<MeshRenderer>(mesh, material);
                               flakes.CastsShadows = flakes.ReceivesShadows = false;
                           };
                       });
}
}
