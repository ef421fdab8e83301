#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "Engine/Ref.h"
#include "Engine/Scene/Component.h"
#include "Engine/Scene/Transform.h"

namespace Tornik
{
class Scene;

// A thing in a scene: a name, a place, children and components. Scenes own objects, objects own both; whoever keeps one
// for longer than a call keeps a Ref.
//
//     Object& barn = scene.Add("Barn");
//     barn.SetLocalPosition({12, 0, 8});
//     barn.Add<MeshRenderer>(mesh, material);
//     Object& door = barn.AddChild("Door");
class Object final : public Transform
{
public:
    Object(std::string name, Scene& scene);
    ~Object();

    std::string Name;
    int Layer = 0; // 0..31: a camera draws the layers of its mask

    // ---- Tree. Order is the order of creation.
    Object& AddChild(std::string name); // at the parent's origin
    [[nodiscard]] Object* Parent() const { return _parent; }
    void SetParent(Object* parent); // keeps the local placement; none makes it a root of its scene
    [[nodiscard]] int ChildCount() const { return static_cast<int>(_children.size()); }
    // A destroyed child keeps its place until the end of the frame, so that loops may destroy as they go.
    [[nodiscard]] Object& Child(int index) const { return *_children[static_cast<std::size_t>(index)]; }
    [[nodiscard]] Object* FindChild(std::string_view name) const; // direct ones
    [[nodiscard]] Object* Find(std::string_view name);            // itself first, then depth first, inactive ones too

    // ---- State
    [[nodiscard]] Tornik::Scene& Scene() const { return *_scene; }
    [[nodiscard]] bool IsActive() const { return _isActive; } // its own switch
    void SetActive(bool active);
    [[nodiscard]] bool IsActiveInScene() const { return _isActiveInScene; } // with all parents
    // Goes with its subtree at the end of the frame. From now on it isn't found, drawn or called any more.
    void Destroy();
    [[nodiscard]] bool IsDestroyed() const { return _isDestroyed; }
    void KeepAcrossScenes(); // becomes a root that stays when another scene is loaded

    [[nodiscard]] bool ActsInFrames() const; // a component of its own is called in frames, or animates it

    // ---- Components
    template <std::derived_from<Component> T, typename... Arguments>
    T& Add(Arguments&&... arguments)
    {
        auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *component;
        Adopt(std::move(component), HooksOf<T>());
        return added;
    }
    template <typename T>
    [[nodiscard]] T* Get() const
    {
        for (const auto& component : _components)
            if (T* found = dynamic_cast<T*>(component.get()); found && !component->IsDestroyed())
                return found;
        return nullptr;
    }
    template <std::derived_from<Component> T>
    [[nodiscard]] T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }

    enum class Which : std::uint8_t
    {
        Active,
        All
    }; // All: inactive objects too
    // The first one on the object or below it, depth first.
    template <typename T>
    [[nodiscard]] T* GetBelow(Which which = Which::Active)
    {
        T* first = nullptr;
        Walk(which,
             [&](Object& object)
             {
                 first = object.Get<T>();
                 return first == nullptr;
             });
        return first;
    }
    template <typename T>
    [[nodiscard]] std::vector<T*> GetAllBelow(Which which = Which::Active)
    {
        std::vector<T*> all;
        GetAllBelow(all, which);
        return all;
    }
    // Into a list that is used again and again.
    template <typename T>
    void GetAllBelow(std::vector<T*>& into, Which which = Which::Active)
    {
        into.clear();
        Walk(which,
             [&](Object& object)
             {
                 for (const auto& component : object._components)
                     if (T* found = dynamic_cast<T*>(component.get()); found && !component->IsDestroyed())
                         into.push_back(found);
                 return true;
             });
    }
    // Itself and everything below, parents first, until `visit` answers false.
    template <typename Visit>
    bool Walk(Which which, Visit&& visit)
    {
        if (_isDestroyed || (which == Which::Active && !_isActiveInScene))
            return true;
        if (!visit(*this))
            return false;
        for (std::size_t i = 0; i < _children.size(); ++i)
            if (!_children[i]->Walk(which, visit))
                return false;
        return true;
    }

    [[nodiscard]] std::weak_ptr<const void> weak_from_this() const { return _alive; }

private:
    friend class Component;
    friend class Tornik::Scene;
    friend class SceneLoop;

    template <typename T>
    static constexpr std::uint8_t HooksOf()
    {
        // A hook that is Component's own still has its type.
        using Own = void (Component::*)();
        return static_cast<std::uint8_t>((std::is_same_v<decltype(&T::Started), Own> ? 0 : Component::StartHook) |
                                         (std::is_same_v<decltype(&T::FixedStep), Own> ? 0 : Component::FixedHook) |
                                         (std::is_same_v<decltype(&T::Frame), Own> ? 0 : Component::FrameHook) |
                                         (std::is_same_v<decltype(&T::LateFrame), Own> ? 0 : Component::LateHook));
    }
    void Adopt(std::unique_ptr<Component> component, std::uint8_t hooks);
    void UpdateActive();
    void MoveToScene(Tornik::Scene& scene);
    std::vector<std::unique_ptr<Object>>& Siblings() const;

    Tornik::Scene* _scene;
    Object* _parent = nullptr;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    std::shared_ptr<const void> _alive = std::make_shared<char>();
    bool _isActive = true;
    bool _isActiveInScene = true;
    bool _isDestroyed = false;
    bool _isRemoved = false; // no longer in the tree, about to be freed
};
}
