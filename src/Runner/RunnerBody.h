#pragma once

#include <array>
#include <vector>

#include "Core/Race/Element.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Template.h"
#include "Runner/SlimeShapes.h"

namespace Tornik::Runner
{
// What a runner is made of: filled by its template, read by its view. Whatever is missing isn't shown.
struct RunnerBody
{
    static constexpr float HalfHeight = SlimeShapes::HalfHeight; // before scaling: the view's origin above its feet
    static constexpr float VisualScale = 1.25f;

    Ref<Object> Figure; // all that vanishes when the runner blinks
    Ref<MeshRenderer> Slime;
    Ref<Object> Eyes; // with the children "EyeL" and "EyeR"
    Ref<Object> Parts;
    struct Part
    {
        Ref<Object> Pivot; // above the shape, so that it turns about its own middle
        Ref<MeshRenderer> Shape;
    };
    std::array<Part, SlimePartsSet::PartCount> PartSlots;
    // Characters with bones, their vehicles and what carries them stand here, at the feet. Without any, a slime runs.
    Ref<Object> RigRoot;
    const TemplatePtr& (*RigOf)(Core::Element) = nullptr;
    float HeadTurn = 10; // degrees to the viewer, of characters that run along the course
    bool RigShadows = true;

    Ref<Object> Shield;
    Ref<Object> Skeleton;
    Ref<Object> Shadow;
    float ShadowSize = 1.7f; // of the shadow's own, on the ground

    struct Look
    {
        MeshPtr Mesh;
        MaterialPtr Material;
    };
    Look SlimeLook; // its mesh is that of the element's set
    Look RockLook;
    Look BalloonLook;
    Look GhostLook;
    MaterialPtr XRayMaterial;
    std::vector<SlimePartsSetPtr> PartSets; // the first one serves elements without their own

    Color Ink = {0.17f, 0.12f, 0.2f, 1}; // brows and mouth
    Color Blush = {1, 0.5f, 0.68f, 1};
    Color Balloon = {0.6f, 0.86f, 1, 1};
    Color Ghost = {0.91f, 0.94f, 1, 0.55f};
    Color Stun = {0.91f, 0.33f, 0.33f, 1};
};
}
