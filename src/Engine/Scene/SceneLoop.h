#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Scene/Scene.h"

namespace Tornik
{
class Animator;

// What the main loop asks of all scenes together, and the lists behind it. Nobody else calls this.
class SceneLoop
{
public:
    static void StartNew(); // each of the next three does so first
    static void FixedStep();
    static void Frame();
    static void LateFrame();  // animators first
    static void EndOfFrame(); // what was destroyed goes
    // A scene that was asked for comes, when the frame has been shown. False when there was nothing to do.
    static bool BuildScene();
    static void FinishScene(); // one that is being built, at once
    // All scenes go: with the application, because their pictures live on its graphics card.
    static void Close();

    static void DestroyAll(Scene& scene);

    static void Enter(Component& component);
    static void Leave(Component& component);
    static void Doom(Object& object);
    static void Doom(Component& component);
    static std::shared_ptr<SceneLoad> Load(const std::string& name);

    // Whatever a component throws is logged; the others go on.
    template <typename Call>
    static void Guard(Call&& call)
    {
        try
        {
            call();
        }
        catch (...)
        {
            Tasks::LogUnobserved(std::current_exception());
        }
    }

private:
    [[nodiscard]] static bool IsBeingBuilt(const Object& object);
    [[nodiscard]] static bool IsBeingBuilt(const Component& component);
    static void StartBuilt();
    static void Call(std::vector<Component*>& list, void (Component::*hook)());
    static void RemoveDestroyed();
    static void BeginScene();
};
}
