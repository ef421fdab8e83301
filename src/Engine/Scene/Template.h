#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Engine/Scene/Object.h"

namespace Tornik
{
// A ready-made object that can be placed any number of times: a file of assets/objects or a function that fills one.
// Copies share meshes and materials, so a function makes those once and keeps them:
//
//     auto barn = Template::Make("Barn", [mesh, wood](Object& object) { object.Add<MeshRenderer>(mesh, wood); });
//     barn->Place(parent).SetLocalPosition({12, 0, 8});
class Template
{
public:
    static std::shared_ptr<const Template> Make(std::string name, std::function<void(Object&)> build);
    // assets/objects/NAME.xml, always the same one, read when first placed. Without it none, and a line in the log.
    static std::shared_ptr<const Template> Find(const std::string& name);

    // Gives back the memory of those that nobody keeps.
    static void ForgetUnused();

    ~Template();

    const std::string Name;

    // A new copy, named like the template, at the parent's origin but with the rotation and scale that the template
    // has.
    Object& Place(Object& parent) const;
    Object& Place(Scene& scene) const;

    // One copy to look at: what it is called, what lies below it, how large its meshes are. Its components are never
    // called.
    [[nodiscard]] Object& Sample() const;

private:
    Template(std::string name, std::function<void(Object&)> build);

    std::function<void(Object&)> _build;
    mutable std::unique_ptr<Scene> _shelf;
};
using TemplatePtr = std::shared_ptr<const Template>;
}
