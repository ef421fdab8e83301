#pragma once

#include <memory>
#include <vector>

#include "../Core/Race/CertainRace.h"
#include "../Core/Race/RaceScene.h"
#include "Engine/Scene/Scene.h"
#include "Items/AbilityFxView.h"
#include "Items/ItemBoxView.h"
#include "Items/ItemEffectsView.h"
#include "Runner/RunnerTemplate.h"
#include "Runner/RunnerView.h"
#include "Runner/SlimeEffects.h"
#include "Runner/Vfx/VfxPlayer.h"
#include "Services/ElementThemes.h"

namespace Tornik::Runner
{
// A race of eight with all views of runners, boxes and items, as the race's scene has it but for course and camera.
// Every fixed step is one of the race; items are handed out all the time.
class RaceOnScreen final : public Component
{
public:
    void Created() override
    {
        while (!_race->Started())
            _race->Step();
        for (std::size_t i = 0; i < _race->Entrants().size(); ++i)
        {
            Object& runner = RunnerTemplate()->Place(Owner());
            runner.SetLocalPosition({0, 0, (static_cast<float>(i) - 3.5f) * 0.75f});
            auto& view = *runner.Get<RunnerView>();
            view.Bind(_race->Entrants()[i].Sim);
            const auto element = static_cast<Core::Element>(i);
            view.SetElement(element, Services::ElementThemes::DefaultFor(element));
            _views.push_back(&view);
        }
        auto& boxes = Owner().AddChild("Boxes").Add<Items::ItemBoxView>();
        boxes.Build(_race->Query().SharedProfile());
        boxes.Bind(&_race->Items(), &_race->Entrants()[0].Sim->State());
        _items = &Owner().AddChild("Items").Add<Items::ItemEffectsView>();
        _items->Bind(_race->Items(), _race->Query());
        auto& vfx = Owner().AddChild("Vfx").Add<VfxPlayer>();
        for (std::size_t i = 0; i < _views.size(); ++i)
        {
            auto& effects = *_views[i]->Owner().Get<SlimeEffects>();
            effects.SetEventSource(&_certain, static_cast<std::int32_t>(i));
            effects.SetVfx(&vfx);
        }
        _items->BindBlue(&vfx, &_certain, _views);
        std::vector<Object*> bodies;
        std::vector<Items::AbilityFxView::Look> looks;
        for (RunnerView* view : _views)
        {
            bodies.push_back(&view->Owner());
            looks.push_back({view->Element()});
        }
        Owner().AddChild("Abilities").Add<Items::AbilityFxView>().Bind(*_race, &_certain, bodies, looks);
    }
    void FixedStep() override
    {
        Core::StepWithItems(*_race);
        _certain.Look();
        for (RunnerView* view : _views)
            view->OnSimStepped(1);
        _items->OnSimStepped();
    }

    [[nodiscard]] Core::RaceSim& Race() { return *_race; }

private:
    std::unique_ptr<Core::RaceSim> _race = Core::RestlessRace(Core::CatalogueCourse());
    Core::CertainRace _certain{*_race};
    std::vector<RunnerView*> _views;
    Items::ItemEffectsView* _items = nullptr;
};
}
