#pragma once

#include <memory>

#include "Core/Race/RunnerSim.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Application.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Scene.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
// A runner on a level course, where it stays until a test moves it. Frames are of exactly 1/60 s, each with one step of
// the race, and are not drawn.
class RunnerStage
{
public:
    static constexpr float Lane = 0.6f;

    explicit RunnerStage(bool isSlime = false)
    {
        const std::vector<Core::SegmentSpec> course = {Core::SegmentSpec::Flat(200)};
        const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(course));
        Sim = std::make_shared<Core::RunnerSim>(Core::MovementParams{}, track);
        State().X = 20;
        View = RunnerTemplate()->Place(Scenes::Current()).Get<RunnerView>();
        View->Owner().SetLocalPosition({0, 0, Lane});
        if (isSlime)
            View->Body.RigOf = nullptr;
        View->Bind(Sim);
        Become(Core::Element::Fire);
    }
    void Become(Core::Element element)
    {
        View->SetElement(element, Services::ElementThemes::DefaultFor(element));
        if (View->Rig())
            View->Rig()->Owner().Get<Animator>()->SleepsUnseen = false;
    }
    Core::RunnerState& State() { return Sim->State(); }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
        {
            View->OnSimStepped(1);
            _application.RunFrame();
        }
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

public:
    std::shared_ptr<Core::RunnerSim> Sim;
    RunnerView* View = nullptr;
};
}
