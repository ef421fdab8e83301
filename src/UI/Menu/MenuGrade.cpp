#include "UI/Menu/MenuGrade.h"

#include "Engine/Render/Camera.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Object.h"

namespace Tornik::UI::MenuGrade
{
namespace
{
constexpr const char* Name = "MenuGrade";
constexpr float Ahead = 0.5f; // metres beyond the camera's near plane
constexpr float Size = 8;     // covers every shape of window from there

Ref<Renderer>& Quad()
{
    static Ref<Renderer> quad;
    return quad;
}

MeshPtr QuadMesh()
{
    static const auto& mesh = *new MeshPtr(std::make_shared<Mesh>("MenuGradeQuad", Shapes::Card(Size, Size)));
    return mesh;
}
}

void Attach(Object* camera)
{
    if (!camera)
        return;
    if (Object* const there = camera->FindChild(Name))
    {
        Quad() = there->Get<Renderer>();
        return;
    }
    static const auto& material = *new MaterialPtr(std::make_shared<Material>(Name, "Tornik/MenuGrade"));
    const Camera* const lens = camera->Get<Camera>();
    Object& quad = camera->AddChild(Name);
    quad.SetLocalPosition({0, 0, (lens ? lens->Near : 0) + Ahead});
    auto& renderer = quad.Add<MeshRenderer>(QuadMesh(), material);
    renderer.CastsShadows = renderer.ReceivesShadows = false;
    Quad() = &renderer;
}

void SetActive(bool active)
{
    if (Quad())
        Quad()->SetEnabled(active);
}
}
