#include "Engine/Scene/Object.h"

#include <algorithm>

#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Loading.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/SceneLoop.h"
#include "Engine/Scene/Standing.h"

namespace Tornik
{
Object::Object(std::string name, Tornik::Scene& scene) : Name(std::move(name)), _scene(&scene) {}
Object::~Object()
{
    Standing::Moved(*this);
}

Object& Object::AddChild(std::string name)
{
    auto& child = *_children.emplace_back(std::make_unique<Object>(std::move(name), *_scene));
    child._parent = this;
    child.SetTransformParent(this);
    child.UpdateActive();
    return child;
}

std::vector<std::unique_ptr<Object>>& Object::Siblings() const
{
    return _parent ? _parent->_children : _scene->_roots;
}

void Object::SetParent(Object* parent)
{
    if (parent == _parent)
        return;
    auto& from = Siblings();
    const auto place =
        std::find_if(from.begin(), from.end(), [&](const auto& sibling) { return sibling.get() == this; });
    auto self = std::move(*place);
    from.erase(place);

    _parent = parent;
    SetTransformParent(parent);
    if (parent)
        MoveToScene(*parent->_scene);
    Siblings().push_back(std::move(self));
    UpdateActive();
}

void Object::MoveToScene(Tornik::Scene& scene)
{
    _scene = &scene;
    for (const auto& child : _children)
        child->MoveToScene(scene);
}

void Object::KeepAcrossScenes()
{
    SetParent(nullptr);
    auto& from = _scene->_roots;
    const auto place = std::find_if(from.begin(), from.end(), [&](const auto& root) { return root.get() == this; });
    auto self = std::move(*place);
    from.erase(place);
    MoveToScene(Scenes::Kept());
    _scene->_roots.push_back(std::move(self));
}

Object* Object::FindChild(std::string_view name) const
{
    const auto found = std::find_if(_children.begin(), _children.end(),
                                    [&](const auto& child) { return !child->_isDestroyed && child->Name == name; });
    return found == _children.end() ? nullptr : found->get();
}

Object* Object::Find(std::string_view name)
{
    Object* found = nullptr;
    Walk(Which::All,
         [&](Object& object)
         {
             if (object.Name == name)
                 found = &object;
             return found == nullptr;
         });
    return found;
}

void Object::SetActive(bool active)
{
    _isActive = active;
    UpdateActive();
}

void Object::UpdateActive()
{
    const bool active = _isActive && !_isDestroyed && (!_parent || _parent->_isActiveInScene);
    if (active == _isActiveInScene)
        return;
    _isActiveInScene = active;
    // By index: what is called may add to both.
    for (std::size_t i = 0; i < _components.size(); ++i)
        _components[i]->UpdateRunning();
    for (std::size_t i = 0; i < _children.size(); ++i)
        _children[i]->UpdateActive();
}

void Object::Destroy()
{
    if (_isDestroyed)
        return;
    Walk(Which::All,
         [](Object& object)
         {
             object._alive.reset();
             for (const auto& component : object._components)
                 component->_alive.reset();
             return true;
         });
    _isDestroyed = true;
    SceneLoop::Doom(*this);
    UpdateActive();
}

bool Object::ActsInFrames() const
{
    for (const auto& component : _components)
        if (component->_hooks & (Component::FixedHook | Component::FrameHook | Component::LateHook) ||
            dynamic_cast<const Animator*>(component.get()))
            return true;
    return false;
}

void Object::Adopt(std::unique_ptr<Component> component, std::uint8_t hooks)
{
    static std::uint64_t s_number = 0;
    Component& added = *component;
    added._owner = this;
    added._number = ++s_number;
    added._hooks = hooks;
    _components.push_back(std::move(component));
    if (_scene->_isShelf)
        return;
    added.Created();
    added.UpdateRunning();
    if (_scene->IsBeingBuilt())
        Loading::Pause();
}

void Component::UpdateRunning()
{
    const bool running = _isEnabled && !_isDestroyed && _owner->_isActiveInScene && !_owner->_scene->_isShelf;
    if (running == _isRunning)
        return;
    _isRunning = running;
    if (running)
    {
        SceneLoop::Enter(*this);
        SceneLoop::Guard([&] { Enabled(); });
    }
    else
    {
        SceneLoop::Leave(*this);
        SceneLoop::Guard([&] { Disabled(); });
    }
}

void Component::SetEnabled(bool enabled)
{
    _isEnabled = enabled;
    UpdateRunning();
}

void Component::Destroy()
{
    if (_isDestroyed || _owner->_isDestroyed)
        return;
    _isDestroyed = true;
    _alive.reset();
    SceneLoop::Doom(*this);
    UpdateRunning();
}
}
