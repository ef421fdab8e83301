#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Render/Texture.h"

namespace Tornik
{
class Shader;
using ShaderPtr = std::shared_ptr<Shader>;

// The name of a shader's value, looked up once. Where it is set in every frame, keep it: static const PropertyId ...
class PropertyId
{
public:
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}

    [[nodiscard]] const std::string& Name() const;
    [[nodiscard]] int Number() const { return _number; }
    bool operator==(const PropertyId&) const = default;

private:
    int _number;
};

// Named values: of a material, or of one renderer, where they go over the material's. Colours are as in a style sheet;
// the shader gets linear light. A name that the shader doesn't know does nothing.
class PropertyBlock
{
public:
    void Set(PropertyId name, float value) { SetValue(name, {value, 0, 0, 0}); }
    void Set(PropertyId name, Color value) { SetValue(name, {value.R, value.G, value.B, value.A}); }
    void Set(PropertyId name, Vec4 value) { SetValue(name, value); }
    void Set(PropertyId name, TexturePtr texture);
    void Clear();

    [[nodiscard]] bool Has(PropertyId name) const { return Find(name) != nullptr; }
    [[nodiscard]] float GetFloat(PropertyId name) const { return GetVector(name).X; } // 0 when it isn't set
    [[nodiscard]] Color GetColor(PropertyId name) const;
    [[nodiscard]] Vec4 GetVector(PropertyId name) const;
    [[nodiscard]] TexturePtr GetTexture(PropertyId name) const;
    [[nodiscard]] bool IsEmpty() const { return _entries.empty(); }

    struct Entry
    {
        PropertyId Name;
        Vec4 Value;
        TexturePtr Texture;
    };
    [[nodiscard]] const std::vector<Entry>& Entries() const { return _entries; }
    [[nodiscard]] std::uint32_t Version() const { return _version; } // another one after every change

private:
    void SetValue(PropertyId name, Vec4 value);
    [[nodiscard]] const Entry* Find(PropertyId name) const;
    Entry& Make(PropertyId name);

    std::vector<Entry> _entries;
    std::uint32_t _version = 0;
};

// How a surface looks: a shader with its values. Renderers share it; who wants a variant makes a copy.
class Material
{
public:
    // Of a shader in assets/shaders, by its name: "Toon". One that is missing or broken is reported and drawn plainly.
    Material(std::string name, const std::string& shader);
    Material(std::string name, ShaderPtr shader);

    // assets/materials/NAME.xml, the same one at every call. None, and a line in the log, when it can't be read.
    static std::shared_ptr<Material> Find(const std::string& name);
    [[nodiscard]] std::shared_ptr<Material> Copy(std::string name) const;

    std::string Name;
    [[nodiscard]] const ShaderPtr& GetShader() const { return _shader; }

    // Unset values are those that the shader declares.
    template <typename T>
    void Set(PropertyId name, const T& value)
    {
        Values.Set(name, value);
    }
    [[nodiscard]] bool Has(PropertyId name) const; // set, or declared by the shader
    [[nodiscard]] float GetFloat(PropertyId name) const { return GetVector(name).X; }
    [[nodiscard]] Color GetColor(PropertyId name) const;
    [[nodiscard]] Vec4 GetVector(PropertyId name) const;
    [[nodiscard]] TexturePtr GetTexture(PropertyId name) const { return Values.GetTexture(name); }

    void SetKeyword(const std::string& keyword, bool on);
    [[nodiscard]] std::uint32_t Keywords() const { return _keywords; }

    // 2000 for what is solid, from 3000 on for what is seen through: drawn last, back to front.
    [[nodiscard]] int Queue() const;
    void SetQueue(int queue) { _queue = queue; }

    PropertyBlock Values;

private:
    ShaderPtr _shader;
    std::uint32_t _keywords = 0;
    int _queue = 0; // 0: the shader's
};
using MaterialPtr = std::shared_ptr<Material>;

// Values that every shader reads, by their names in assets/shaders/Globals.glsl, and keywords that hold for all
// materials.
namespace ShaderGlobals
{
void Set(PropertyId name, float value);
void Set(PropertyId name, Color value);
void Set(PropertyId name, Vec4 value);
[[nodiscard]] Vec4 Get(PropertyId name);
void SetKeyword(const std::string& keyword, bool on);
}
}
