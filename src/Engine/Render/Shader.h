#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Render/Material.h"

namespace Tornik
{
// One compiled program. Numbers of the blocks and textures are the same in all of them.
struct ShaderProgram
{
    unsigned Id = 0;
    std::uint32_t Generation = 0; // of the context it was made in
    std::uint32_t Number = 0;     // its own, for sorting
};

// What is drawn of a surface.
enum class ShaderPass : std::uint8_t
{
    Color,
    Depth,   // for the sun's shadows
    Outline, // the ink around it
};

// A file of assets/shaders. Its text is the body of two functions; lines that begin with //@ say what values it has and
// how it is drawn:
//
//     //@ color _BaseColor FFFFFF       a value with its default: float, vector, color or texture
//     //@ keyword _RECEIVE_SHADOWS_OFF  has a variant of its own for it
//     //@ blend alpha                   off, alpha, add; see-through ones don't write depth
//     //@ queue 3000
//     //@ feature DETAIL _DetailStrength _Soot   a keyword that is on when one of the values isn't 0 (of colours: the
//     alpha)
//     //@ cull off                      back, front or off
//     //@ screen                        fills the picture, behind all that has a depth
//
// vec3 Place(vec3 position) may move a vertex, vec4 Shade() gives the colour in linear light. Keywords and features are
// for Shade alone.
class Shader
{
public:
    // None without such a file. One that doesn't compile is reported once and drawn plainly.
    static ShaderPtr Find(const std::string& name);
    static ShaderPtr FromText(std::string name, std::string text);

    struct Property
    {
        enum class Kind : std::uint8_t
        {
            Float,
            Vector,
            Color,
            Texture
        };
        PropertyId Name;
        Kind Is;
        int Place;           // Float: of its number among all; Vector and Color: of its first; Texture: its unit
        Vec4 Default;        // colours as written
        std::string Picture; // of a Texture, as BuiltTextures know it
    };
    enum class Blend : std::uint8_t
    {
        Off,
        Alpha,
        Add
    };
    enum class Cull : std::uint8_t // a material's _Cull may say another
    {
        Off,
        Front,
        Back
    };

    const std::string Name;
    [[nodiscard]] const std::vector<Property>& Properties() const { return _properties; }
    [[nodiscard]] const Property* Declared(PropertyId name) const;
    [[nodiscard]] int Queue() const { return _queue; }
    [[nodiscard]] Blend Blending() const { return _blend; }
    [[nodiscard]] Cull Culling() const { return _cull; }
    [[nodiscard]] bool TestsDepth() const { return _testsDepth; }

    // Reads a value written as in the //@ lines.
    void Read(const std::string& name, const std::string& value, PropertyBlock& into) const;
    // All values but textures as the shader takes them: four floats to a place, colours linear.
    [[nodiscard]] int ValueCount() const { return _valueCount; }
    void Pack(const PropertyBlock& values, const PropertyBlock* overrides, Vec4* into) const;

    [[nodiscard]] std::uint32_t Keywords() const { return _keywords; } // that it has variants for
    // Of the keywords that are on, by KeywordBit; those it doesn't know make no difference.
    [[nodiscard]] const ShaderProgram& Program(ShaderPass pass, std::uint32_t keywords) const;
    [[nodiscard]] static std::uint32_t KeywordBit(const std::string& keyword);
    [[nodiscard]] static std::uint32_t SkinnedBit();
    // The features that a surface with these values has.
    [[nodiscard]] std::uint32_t Features(const Material& material, const PropertyBlock* overrides) const;

private:
    struct Feature
    {
        PropertyId Name;
        std::uint32_t Bit;
        Property::Kind Is;
    };

    Shader(std::string name, std::string text);
    void ReadLine(const std::string& line);
    void AddProperty(Property::Kind kind, const std::string& name, const std::string& value);
    void AddFeature(const std::string& keyword, const std::vector<std::string>& properties);
    void PlaceValues();
    [[nodiscard]] std::string Preamble(ShaderPass pass, std::uint32_t keywords) const;
    [[nodiscard]] ShaderProgram Compile(ShaderPass pass, std::uint32_t keywords) const;

    std::string _text;
    std::vector<Property> _properties;
    std::vector<Feature> _features;
    int _valueCount = 1;
    int _queue = 2000;
    Blend _blend = Blend::Off;
    Cull _cull = Cull::Back;
    bool _testsDepth = true;
    std::uint32_t _keywords = 0;
    mutable std::map<std::uint64_t, ShaderProgram> _programs;
};

// A colour as shaders take it: in linear light.
[[nodiscard]] inline Vec4 LinearOf(Vec4 color)
{
    return {SrgbToLinear(color.X), SrgbToLinear(color.Y), SrgbToLinear(color.Z), color.W};
}
[[nodiscard]] inline Vec4 LinearOf(Color color)
{
    return LinearOf(Vec4{color.R, color.G, color.B, color.A});
}

// Where the blocks of every program are bound.
enum class UniformBlock : unsigned
{
    Frame,
    Material,
    Instances,
    Bones
};
// Units beyond those of materials.
constexpr int ShadowTextureUnit = 6;
constexpr int DepthTextureUnit = 7;
constexpr int PictureTextureUnit = 5;
constexpr int MostMaterialTextures = 5;
constexpr int MostBones = 64;
constexpr int InstancesInBlock = 200;
}
