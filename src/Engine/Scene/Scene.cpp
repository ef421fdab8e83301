#include "Engine/Scene/Scene.h"

#include "Engine/Scene/SceneLoop.h"

namespace Tornik
{
Scene::Scene(std::string name) : Name(std::move(name)) {}
Scene::~Scene()
{
    SceneLoop::DestroyAll(*this);
}

Object& Scene::Add(std::string name)
{
    return *_roots.emplace_back(std::make_unique<Object>(std::move(name), *this));
}

Object* Scene::Find(std::string_view name) const
{
    for (const auto& root : _roots)
        if (Object* found = root->Find(name))
            return found;
    return nullptr;
}

std::shared_ptr<SceneLoad> Scenes::Load(const std::string& name)
{
    return SceneLoop::Load(name);
}
}
