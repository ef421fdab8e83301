#include "Runner/Menu/PodiumStage.h"
#include "Base/Format.h"
#include "Engine/Render/Renderer.h"
#include "Runner/Menu/PodiumMesh.h"

namespace Tornik::Runner
{
namespace
{
constexpr float Bevel = 0.06f; // metres each
constexpr float CapHeight = 0.12f;
constexpr float CapOverhang = 0.07f;
constexpr float StageMargin = 0.45f;
constexpr float Buried = 0.25f; // of a step, so that no gap opens below it

Color Darker(Color color, float share)
{
    return Lerp(color, Color::Black().WithAlpha(color.A), share);
}
}

float PodiumStage::StepX(std::int32_t rank) const
{
    const float aside = Is.StepWidth + Is.StepGap;
    return rank == 0 ? 0 : rank == 1 ? -aside : aside;
}
float PodiumStage::StepHeight(std::int32_t rank) const
{
    return Is.StepHeights[static_cast<std::size_t>(rank == 0 || rank == 1 ? rank : 2)];
}
float PodiumStage::YouX() const
{
    return Is.YouGap + Is.StepWidth / 2 + StepX(2) + Is.CharacterWidth / 2;
}
float PodiumStage::StageLeft() const
{
    return StepX(1) - Is.StepWidth / 2 - StageMargin;
}
float PodiumStage::StageRight(bool withYou) const
{
    return StepX(2) + Is.StepWidth / 2 + StageMargin + (withYou ? Is.YouGap + Is.CharacterWidth : 0);
}

Rect PodiumStage::Footprint(float margin, float front) const
{
    const Vec3 place = Owner().LocalPosition();
    const float left = place.X + StageLeft() - margin;
    const float near = place.Z - StageDepth() / 2 - front;
    return {left, near, place.X + StageRight(true) + margin - left, place.Z + StageDepth() / 2 + margin - near};
}

Vec3 PodiumStage::StepFrontWorld(std::int32_t rank) const
{
    const auto index = static_cast<std::size_t>(rank);
    if (rank < 0 || index >= _steps.size() || !_steps[index].Is)
        return {};
    return _steps[index].Is->ToWorld({0, 0.52f * StepHeight(rank), -Is.StepDepth / 2});
}

Object& PodiumStage::AddPart(const std::string& name, const MeshPtr& mesh, Vec3 place)
{
    Object& part = Owner().AddChild(name);
    part.SetLocalPosition(place);
    part.Add<MeshRenderer>(mesh, Paint);
    return part;
}

void PodiumStage::Build()
{
    if (_stage)
        return;
    BuildStage(false);
    const float width = Is.StepWidth / 2;
    const float depth = Is.StepDepth / 2;
    for (std::int32_t rank = 0; rank < 3; ++rank)
    {
        const auto index = static_cast<std::size_t>(rank);
        const Color body = Is.Steps[index];
        const Color cap = Is.StepTops[index];
        const float height = StepHeight(rank);
        PodiumMesh mesh;
        mesh.AddBox({-width, -Buried, -depth}, {width, height - CapHeight, depth}, Darker(body, 0.18f), body, Bevel);
        mesh.AddBox({-width - CapOverhang, height - CapHeight, -depth - CapOverhang},
                    {width + CapOverhang, height, depth + CapOverhang}, cap, Lerp(cap, body, 0.45f), Bevel);
        _steps[index].Is = &AddPart(Format("Step{0}", rank + 1), mesh.Build(Format("PodiumStep{0}", rank + 1)),
                                    {StepX(rank), Is.StageHeight, 0});
        _slots[index].Spot = {StepX(rank), height + Is.StageHeight, 0};
    }
    _slots[YouSlot].Spot = {YouX(), Is.StageHeight, -0.1f};
}

void PodiumStage::BuildStage(bool withYou)
{
    if (_stage && withYou == _isWithYou)
        return;
    _isWithYou = withYou;
    const float left = StageLeft();
    const float right = StageRight(withYou);
    const float depth = StageDepth() / 2;
    const float height = Is.StageHeight;
    PodiumMesh mesh;
    mesh.AddBox({left, -0.6f, -depth}, {right, height - 0.09f, depth}, Is.StageFront, Is.StageFront, Bevel);
    mesh.AddBox({left + 0.1f, height - 0.12f, -depth + 0.1f}, {right - 0.1f, height, depth - 0.1f}, Is.Stage,
                Lerp(Is.Stage, Is.StageFront, 0.25f), 0.036f);
    if (_stage)
        _stage->Get<MeshRenderer>()->Mesh = mesh.Build("PodiumStage");
    else
        _stage = &AddPart("Stage", mesh.Build("PodiumStage"), {});
}
}
