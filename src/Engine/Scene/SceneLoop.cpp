#include "Engine/Scene/SceneLoop.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <utility>

#include "Base/Errors.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Loading.h"
#include "Engine/Scene/ObjectFile.h"
#include "Engine/Scene/SceneBuild.h"

namespace Tornik
{
namespace
{
struct Lists
{
    // In the order of their calls; one that left is none until the list is next put in order.
    std::vector<Component*> Fixed;
    std::vector<Component*> Frame;
    std::vector<Component*> Late;
    std::vector<Component*> New;   // running, not yet started
    std::vector<Component*> Added; // those that StartNew is about to start

    std::vector<Object*> DoomedObjects;
    std::vector<Component*> DoomedComponents;
};
Lists s_lists;

struct Stage
{
    std::map<std::string, std::function<void(Scene&)>> Defined;
    std::unique_ptr<Scene> Current = std::make_unique<Scene>("");
    std::unique_ptr<Scene> Kept = std::make_unique<Scene>("Kept");
    std::string NextName;
    std::shared_ptr<SceneLoad> Next;
    std::shared_ptr<SceneLoad> Coming; // as long as it is built
    std::unique_ptr<SceneBuild> Build;
    double FrameShare = std::numeric_limits<double>::infinity();
};
Stage& TheStage()
{
    static auto& stage = *new Stage; // outlives every other static, so that an application may be one
    return stage;
}

void Remove(std::vector<Component*>& list, const Component& component)
{
    if (const auto place = std::find(list.begin(), list.end(), &component); place != list.end())
        *place = nullptr;
}
}

void Scenes::Define(const std::string& name, std::function<void(Scene&)> build)
{
    TheStage().Defined[name] = std::move(build);
}
Scene& Scenes::Current()
{
    return *TheStage().Current;
}
Scene& Scenes::Kept()
{
    return *TheStage().Kept;
}
void Scenes::SetFrameShare(double seconds)
{
    TheStage().FrameShare = seconds;
}

bool SceneLoop::IsBeingBuilt(const Object& object)
{
    return object._scene->IsBeingBuilt();
}
bool SceneLoop::IsBeingBuilt(const Component& component)
{
    return IsBeingBuilt(*component._owner);
}

void SceneLoop::Enter(Component& component)
{
    if (component._hooks != 0)
        s_lists.New.push_back(&component);
}

void SceneLoop::Leave(Component& component)
{
    if (component._hooks & Component::FixedHook)
        Remove(s_lists.Fixed, component);
    if (component._hooks & Component::FrameHook)
        Remove(s_lists.Frame, component);
    if (component._hooks & Component::LateHook)
        Remove(s_lists.Late, component);
    std::erase(s_lists.New, &component);
}

// Everything that was enabled since the last call is started, in the order of its creation and before any of it is
// called, and takes its place in the lists. What comes and goes in a race takes no memory for it.
void SceneLoop::StartNew()
{
    std::vector<Component*>& added = s_lists.Added;
    const auto add = [&added](std::vector<Component*>& list, std::uint8_t hook)
    {
        std::erase(list, nullptr);
        for (Component* component : added)
            if (component->_hooks & hook)
                list.push_back(component);
        std::sort(list.begin(), list.end(),
                  [](const Component* a, const Component* b)
                  { return std::pair(a->Order(), a->_number) < std::pair(b->Order(), b->_number); });
    };
    for (;;)
    {
        const auto due = std::partition(s_lists.New.begin(), s_lists.New.end(),
                                        [](const Component* one) { return IsBeingBuilt(*one); });
        added.assign(due, s_lists.New.end());
        s_lists.New.erase(due, s_lists.New.end());
        if (added.empty())
            break;
        std::sort(added.begin(), added.end(), [](auto* a, auto* b) { return a->_number < b->_number; });
        add(s_lists.Fixed, Component::FixedHook);
        add(s_lists.Frame, Component::FrameHook);
        add(s_lists.Late, Component::LateHook);
        for (Component* component : added)
            if (component->_isRunning && !std::exchange(component->_hasStarted, true))
                Guard([&] { component->Started(); });
    }
}

// What the components of a new scene do when they start may take as long as building them: screens open.
void SceneLoop::StartBuilt()
{
    for (;;)
    {
        std::vector<Component*> added;
        std::copy_if(s_lists.New.begin(), s_lists.New.end(), std::back_inserter(added),
                     [](const Component* one) { return !one->_hasStarted && IsBeingBuilt(*one); });
        if (added.empty())
            break;
        std::sort(added.begin(), added.end(), [](auto* a, auto* b) { return a->_number < b->_number; });
        for (Component* component : added)
        {
            if (component->_isRunning && !std::exchange(component->_hasStarted, true))
                Guard([&] { component->Started(); });
            Loading::Pause();
        }
    }
}

void SceneLoop::Call(std::vector<Component*>& list, void (Component::*hook)())
{
    StartNew();
    for (std::size_t i = 0; i < list.size(); ++i)
        if (Component* component = list[i])
            Guard([&] { (component->*hook)(); });
}

void SceneLoop::FixedStep()
{
    Call(s_lists.Fixed, &Component::FixedStep);
}
void SceneLoop::Frame()
{
    Call(s_lists.Frame, &Component::Frame);
}
void SceneLoop::LateFrame()
{
    StartNew();
    Animator::PoseAll();
    Call(s_lists.Late, &Component::LateFrame);
}

void SceneLoop::Doom(Object& object)
{
    s_lists.DoomedObjects.push_back(&object);
}
void SceneLoop::Doom(Component& component)
{
    s_lists.DoomedComponents.push_back(&component);
}

// Memory is freed after the last Destroyed has run, so that whatever goes together may still look at each other.
void SceneLoop::RemoveDestroyed()
{
    std::vector<std::unique_ptr<Object>> objects;
    std::vector<std::unique_ptr<Component>> components;
    const auto finish = [](Component& component)
    {
        if (!std::exchange(component._isGone, true) && !component._owner->_scene->_isShelf)
            Guard([&] { component.Destroyed(); });
    };
    const auto finishAll = [&](const auto& self, Object& object) -> void
    {
        for (std::size_t i = 0; i < object._components.size(); ++i)
            finish(*object._components[i]);
        for (std::size_t i = 0; i < object._children.size(); ++i)
            self(self, *object._children[i]);
    };
    // Whoever builds a scene may still hold what he destroyed, so that waits for the end of the building.
    const auto take = [](auto& doomed)
    {
        const auto due =
            std::stable_partition(doomed.begin(), doomed.end(), [](const auto* one) { return IsBeingBuilt(*one); });
        const std::remove_reference_t<decltype(doomed)> taken(due, doomed.end());
        doomed.erase(due, doomed.end());
        return taken;
    };
    for (;;)
    {
        const auto doomedComponents = take(s_lists.DoomedComponents);
        const auto doomedObjects = take(s_lists.DoomedObjects);
        if (doomedComponents.empty() && doomedObjects.empty())
            break;
        for (Component* component : doomedComponents)
            finish(*component);
        for (Object* object : doomedObjects)
            finishAll(finishAll, *object);
        for (Component* component : doomedComponents)
        {
            auto& all = component->_owner->_components;
            const auto place =
                std::find_if(all.begin(), all.end(), [&](const auto& one) { return one.get() == component; });
            components.push_back(std::move(*place));
            all.erase(place);
        }
        for (Object* object : doomedObjects)
        {
            if (object->_isRemoved)
                continue;
            // All that go from one parent go at once: a scene may drop thousands.
            auto& siblings = object->Siblings();
            const auto kept = std::stable_partition(siblings.begin(), siblings.end(),
                                                    [](const auto& one) { return !one->_isDestroyed; });
            for (auto gone = kept; gone != siblings.end(); ++gone)
            {
                (*gone)->_isRemoved = true;
                objects.push_back(std::move(*gone));
            }
            siblings.erase(kept, siblings.end());
        }
    }
}

void SceneLoop::DestroyAll(Scene& scene)
{
    scene._isBeingBuilt = false;
    for (std::size_t i = 0; i < scene._roots.size(); ++i)
        scene._roots[i]->Destroy();
    RemoveDestroyed();
}

std::shared_ptr<SceneLoad> SceneLoop::Load(const std::string& name)
{
    Stage& stage = TheStage();
    stage.NextName = name;
    stage.Next = std::make_shared<SceneLoad>();
    return stage.Next;
}

void SceneLoop::BeginScene()
{
    Stage& stage = TheStage();
    stage.Coming = std::exchange(stage.Next, nullptr);
    DestroyAll(*stage.Current);
    stage.Current = std::make_unique<Scene>(stage.NextName);
    stage.Current->_isBeingBuilt = true;
    stage.Build = std::make_unique<SceneBuild>(
        [&stage]
        {
            Scene& scene = *stage.Current;
            if (const auto build = stage.Defined.find(scene.Name); build != stage.Defined.end())
                build->second(scene);
            else
                ObjectFile::Read("scenes/" + scene.Name + ".xml")(scene.Add(scene.Name));
            stage.Coming->_progress = 0.33f;
            StartBuilt();
            stage.Coming->_progress = 0.67f;
            // Whatever the first picture needs for the first time is made now, in as many frames as it takes.
            if (Camera* const main = std::isfinite(stage.FrameShare) ? Camera::Main() : nullptr)
                main->Render();
        });
}

bool SceneLoop::BuildScene()
{
    Stage& stage = TheStage();
    if (!stage.Build && !stage.Next)
        return false;
    if (!stage.Build)
    {
        BeginScene();
        if (std::isfinite(stage.FrameShare)) // to take the last scene down was enough for a frame
            return true;
    }
    std::exception_ptr failure;
    try
    {
        if (!stage.Build->GoOn(stage.FrameShare))
            return true;
        stage.Current->_isBeingBuilt = false;
    }
    catch (const std::exception& error)
    {
        failure =
            std::make_exception_ptr(Error("the scene " + stage.Current->Name + " can't be built: " + error.what()));
        // Half a scene would only get in the way of what is shown instead.
        DestroyAll(*stage.Current);
        stage.Current = std::make_unique<Scene>("");
    }
    stage.Build = nullptr;
    const auto load = std::exchange(stage.Coming, nullptr);
    if (failure)
        load->_done.Fail(failure);
    else
        load->_done.Complete();
    return true;
}

void SceneLoop::FinishScene()
{
    Stage& stage = TheStage();
    if (!stage.Build)
        return;
    const double share = std::exchange(stage.FrameShare, std::numeric_limits<double>::infinity());
    BuildScene();
    stage.FrameShare = share;
}

void SceneLoop::EndOfFrame()
{
    RemoveDestroyed();
}

void SceneLoop::Close()
{
    Stage& stage = TheStage();
    stage.Next = nullptr;
    stage.Build = nullptr;
    stage.Coming = nullptr;
    DestroyAll(*stage.Current);
    DestroyAll(*stage.Kept);
    stage.Current = std::make_unique<Scene>("");
}
}
