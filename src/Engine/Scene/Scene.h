#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Engine/Render/Environment.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
// One of the places the game is at: the boot card, the menu, a race. It owns its objects and the air around them.
class Scene
{
public:
    explicit Scene(std::string name);
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    const std::string Name;
    Tornik::Environment Environment;

    Object& Add(std::string name); // a root at the origin
    [[nodiscard]] int RootCount() const { return static_cast<int>(_roots.size()); }
    [[nodiscard]] Object& Root(int index) const { return *_roots[static_cast<std::size_t>(index)]; }
    [[nodiscard]] Object* Find(std::string_view name) const; // depth first, inactive ones too
    // Until everything is there nothing of it is drawn, and its components aren't called in frames.
    [[nodiscard]] bool IsBeingBuilt() const { return _isBeingBuilt; }
    template <typename T>
    [[nodiscard]] std::vector<T*> GetAll(Object::Which which = Object::Which::Active) const
    {
        std::vector<T*> all;
        for (const auto& root : _roots)
            for (T* one : root->GetAllBelow<T>(which))
                all.push_back(one);
        return all;
    }

private:
    friend class Component;
    friend class Object;
    friend class SceneLoop;
    friend class Template;

    std::vector<std::unique_ptr<Object>> _roots;
    bool _isBeingBuilt = false;
    bool _isShelf = false; // holds samples of templates: no component of theirs is ever called
};

// A scene on its way in.
class SceneLoad
{
public:
    // In thirds: it is built, its components have started, and its first picture can be drawn.
    [[nodiscard]] float Progress() const { return _done.IsDone() ? 1.0f : _progress; }
    [[nodiscard]] bool IsDone() const { return _done.IsDone(); }
    [[nodiscard]] Task<> Done() const { return _done.GetTask(); } // fails when the scene can't be built: there is none

private:
    friend class SceneLoop;
    float _progress = 0;
    TaskSource<> _done;
};

// The scene the game is in, and the way into others. A scene is known by its name: a function that fills it, or the
// file scenes/NAME.xml, which is an object template.
namespace Scenes
{
void Define(const std::string& name, std::function<void(Scene&)> build);

// At the end of this frame the current scene goes, with all but the kept objects, and the new one is built: over as
// many frames as it takes, see Loading.h. A later call in the same frame wins over an earlier one, which is never done.
std::shared_ptr<SceneLoad> Load(const std::string& name);
// How long each frame builds before it goes on, in seconds; without an end a scene is there with the next frame.
void SetFrameShare(double seconds);

[[nodiscard]] Scene& Current();
[[nodiscard]] Scene& Kept(); // where objects live that survive
}
}
