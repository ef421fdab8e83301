#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "Engine/Scene/Object.h"

namespace pugi
{
class xml_node;
}

// Objects as text. Shapes (Render/Shapes.h says how each lies) that stand directly in an object become one mesh of its
// material; children inherit the material:
//
//     <object material="Wood">
//       <box size="4 2 3" at="0 1 0" color="B5402E" bevel="0.05"/>
//       <object name="Roof" material="Tiles" at="0 2 0"> <cylinder radius="2 0" height="1.2" sides="4" .../> </object>
//       <place object="props/Lamp" at="2 0 -1" turn="0 90 0" scale="0.8"/>
//       <light kind="point" color="FFC46B" range="5" intensity="2" at="0 1.5 0"/>
//       <particles material="Steam" rate="8" life="2 3" size="0.4 0.8" speed="1" alpha-over="0 0, 0.2 1, 1 0"
//       tiles="2"/>
//     </object>
//
// Inside <skin> an object called <bone> carries its shapes along as the animator turns it, all of them one skin.
// <animator clips="animations/Runner.xml" layers="3" plays="Idle"/> moves it. <is kind="rock"/> says what the thing is,
// for whoever places it, and <moves speed="2"/> how it moves, for whoever moves it. The game adds elements of its own
// with Define.
namespace Tornik::ObjectFile
{
// What an element says. A value that is missing or can't be read is the one given here.
class Attributes
{
public:
    explicit Attributes(const pugi::xml_node& node) : _node(&node) {}

    [[nodiscard]] bool Has(const char* name) const;
    [[nodiscard]] std::string Text(const char* name, std::string_view otherwise = {}) const;
    [[nodiscard]] float Number(const char* name, float otherwise = 0) const;
    [[nodiscard]] bool Flag(const char* name, bool otherwise = false) const; // yes or no
    [[nodiscard]] Vec3 Vector(const char* name, Vec3 otherwise = {}) const;  // one number stands for all three
    [[nodiscard]] Tornik::Color Color(const char* name, Tornik::Color otherwise = Tornik::Color::White()) const;
    [[nodiscard]] std::map<std::string, float> AllNumbers() const;

private:
    const pugi::xml_node* _node;
};

// <name .../> in an object adds a component, or whatever `add` does to each copy of it.
void Define(const std::string& element, std::function<std::function<void(Object&)>(const Attributes&)> read);

// What fills an object as the file says. Reads it once and makes its meshes; raises FileError that names the file.
[[nodiscard]] std::function<void(Object&)> Read(const std::string& file);
}
