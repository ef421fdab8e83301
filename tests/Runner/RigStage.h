#pragma once

#include "Engine/Application.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Scene.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Rig/RigTemplates.h"

namespace Tornik::Runner
{
// One character in an empty scene. Frames are of exactly 1/60 s and aren't drawn.
class RigStage
{
public:
    explicit RigStage(Core::Element element = Core::Element::Lightning)
        : Figure(RigTemplate(element)->Place(Scenes::Current())), Rig(*Figure.Get<CastRig>())
    {
        Figure.Get<Animator>()->SleepsUnseen = false;
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

public:
    Object& Figure;
    CastRig& Rig;
};
}
