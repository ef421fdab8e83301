#include "Engine/Scene/Template.h"

#include <unordered_map>

#include "Base/Log.h"
#include "Engine/Assets.h"
#include "Engine/Scene/ObjectFile.h"
#include "Engine/Scene/Scene.h"

namespace Tornik
{
namespace
{
// Looks name hundreds of things, and a scene shows a few of them.
std::function<void(Object&)> ReadWhenAsked(std::string file)
{
    return [file = std::move(file), fill = std::make_shared<std::function<void(Object&)>>()](Object& object)
    {
        if (!*fill)
            try
            {
                *fill = ObjectFile::Read(file);
            }
            catch (const std::exception& error)
            {
                Log::Error(error.what());
                *fill = [](Object&) {};
            }
        (*fill)(object);
    };
}
}

Template::Template(std::string name, std::function<void(Object&)> build)
    : Name(std::move(name)), _build(std::move(build))
{
}
Template::~Template() = default;

std::shared_ptr<const Template> Template::Make(std::string name, std::function<void(Object&)> build)
{
    return std::shared_ptr<const Template>(new Template(std::move(name), std::move(build)));
}

namespace
{
std::unordered_map<std::string, TemplatePtr>& Known()
{
    static auto& known = *new std::unordered_map<std::string, TemplatePtr>;
    return known;
}
}

void Template::ForgetUnused()
{
    std::erase_if(Known(), [](const auto& one) { return one.second && one.second.use_count() == 1; });
}

std::shared_ptr<const Template> Template::Find(const std::string& name)
{
    if (const auto found = Known().find(name); found != Known().end())
        return found->second;
    TemplatePtr& made = Known()[name];
    const std::string file = "objects/" + name + ".xml";
    if (Assets::Exists(file))
        made = Make(name.substr(name.rfind('/') + 1), ReadWhenAsked(file));
    else
        Log::Error(file + ": there is no such file");
    return made;
}

Object& Template::Place(Object& parent) const
{
    Object& copy = parent.AddChild(Name);
    _build(copy);
    return copy;
}

Object& Template::Place(Scene& scene) const
{
    Object& copy = scene.Add(Name);
    _build(copy);
    return copy;
}

Object& Template::Sample() const
{
    if (!_shelf)
    {
        _shelf = std::make_unique<Scene>("Shelf");
        _shelf->_isShelf = true;
        Place(*_shelf);
    }
    return _shelf->Root(0);
}
}
