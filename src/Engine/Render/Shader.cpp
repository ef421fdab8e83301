#include "Engine/Render/Shader.h"

#include <algorithm>
#include <cstring>
#include <epoxy/gl.h>
#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Render/BuiltTextures.h"
#include "Engine/Render/FrameValues.h"
#include "Engine/Render/Gpu.h"
#include "Engine/Render/ShaderGlobals.h"

namespace Tornik
{
namespace
{
// Both travel with each renderer, not with its material, so that things of many colours are drawn in one go.
const PropertyId& BaseColorId()
{
    static const PropertyId id("_BaseColor");
    return id;
}
const PropertyId& EmissionId()
{
    static const PropertyId id("_EmissionColor");
    return id;
}

constexpr std::string_view Directive = "//@ ";

float* FloatAt(Vec4* values, int place)
{
    return reinterpret_cast<float*>(values) + place;
}

// "0:12(3): error: text" of one driver and "ERROR: 0:12: text" of another both become the first line that tells.
std::string FirstError(const std::string& log)
{
    for (const std::string& line : Text::Split(log, '\n'))
        if (Text::ContainsIgnoreCase(line, "error"))
            return Text::Trim(line);
    return Text::Trim(log);
}

unsigned CompileStage(unsigned stage, const std::string& text, std::string& error)
{
    const unsigned shader = glCreateShader(stage);
    const char* source = text.c_str();
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood && error.empty())
    {
        std::string log(4096, '\0');
        int length = 0;
        glGetShaderInfoLog(shader, static_cast<int>(log.size()), &length, log.data());
        log.resize(static_cast<std::size_t>(length));
        error = FirstError(log);
    }
    return shader;
}

unsigned Link(const std::string& vertex, const std::string& fragment, std::string& error)
{
    const unsigned program = glCreateProgram();
    const unsigned stages[] = {CompileStage(GL_VERTEX_SHADER, vertex, error),
                               CompileStage(GL_FRAGMENT_SHADER, fragment, error)};
    for (const unsigned stage : stages)
        glAttachShader(program, stage);
    if (error.empty())
    {
        glLinkProgram(program);
        int isGood = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &isGood);
        if (!isGood)
        {
            char log[1024] = {};
            glGetProgramInfoLog(program, sizeof log, nullptr, log);
            error = FirstError(log);
        }
    }
    for (const unsigned stage : stages)
        glDeleteShader(stage);
    return program;
}

void BindNames(unsigned program, const std::vector<Shader::Property>& properties)
{
    static constexpr std::pair<const char*, UniformBlock> blocks[] = {{"FrameBlock", UniformBlock::Frame},
                                                                      {"MaterialBlock", UniformBlock::Material},
                                                                      {"InstanceBlock", UniformBlock::Instances},
                                                                      {"BoneBlock", UniformBlock::Bones}};
    for (const auto& [name, block] : blocks)
        if (const unsigned index = glGetUniformBlockIndex(program, name); index != GL_INVALID_INDEX)
            glUniformBlockBinding(program, index, static_cast<unsigned>(block));

    glUseProgram(program);
    const auto bind = [&](const char* name, int unit) { glUniform1i(glGetUniformLocation(program, name), unit); };
    bind("ShadowMap", ShadowTextureUnit);
    bind("_CameraDepth", DepthTextureUnit);
    bind("_CameraPicture", PictureTextureUnit);
    for (const auto& property : properties)
        if (property.Is == Shader::Property::Kind::Texture)
            bind(property.Name.Name().c_str(), property.Place);
}
}

ShaderPtr Shader::Find(const std::string& name)
{
    static auto& shaders = *new std::unordered_map<std::string, ShaderPtr>;
    if (const auto known = shaders.find(name); known != shaders.end())
        return known->second;
    const std::string file = "shaders/" + name + ".glsl";
    ShaderPtr shader;
    if (Assets::Exists(file))
        shader = FromText(name, Assets::ReadText(file));
    return shaders[name] = shader;
}

ShaderPtr Shader::FromText(std::string name, std::string text)
{
    return ShaderPtr(new Shader(std::move(name), std::move(text)));
}

Shader::Shader(std::string name, std::string text) : Name(std::move(name)), _text(std::move(text))
{
    for (const std::string& line : Text::Split(_text, '\n'))
        if (line.starts_with(Directive))
            ReadLine(line.substr(Directive.size()));
    PlaceValues();
}

void Shader::ReadLine(const std::string& line)
{
    std::vector<std::string> words = Text::Split(line, ' ');
    std::erase(words, "");
    words.resize(std::max<std::size_t>(words.size(), 3));
    const std::string& what = words[0];
    const std::string& name = words[1];
    static const std::unordered_map<std::string, Property::Kind> kinds = {{"float", Property::Kind::Float},
                                                                          {"vector", Property::Kind::Vector},
                                                                          {"color", Property::Kind::Color},
                                                                          {"texture", Property::Kind::Texture}};
    if (const auto kind = kinds.find(what); kind != kinds.end())
        AddProperty(kind->second, name, Text::Join({words.begin() + 2, words.end()}, " "));
    else if (what == "keyword")
        _keywords |= KeywordBit(name);
    else if (what == "feature")
        AddFeature(name, {words.begin() + 2, words.end()});
    else if (what == "queue")
        _queue = Text::ParseInt(name).value_or(_queue);
    else if (what == "blend")
        _blend = name == "alpha" ? Blend::Alpha : name == "add" ? Blend::Add : Blend::Off;
    else if (what == "cull")
        _cull = name == "off" ? Cull::Off : name == "front" ? Cull::Front : Cull::Back;
    else if (what == "screen")
        _cull = Cull::Off;
    else if (what == "depth")
        _testsDepth = name != "off";
    else
        Log::Error("shaders/" + Name + ".glsl: unknown line //@ " + line);
}

namespace
{
// Numbers, or for a colour six hex digits and perhaps its alpha.
Vec4 ReadValue(Shader::Property::Kind kind, const std::string& text)
{
    std::vector<std::string> words = Text::Split(Text::Trim(text), ' ');
    std::erase(words, "");
    const auto number = [&](std::size_t i, float otherwise)
    { return i < words.size() ? static_cast<float>(Text::ParseDouble(words[i]).value_or(0)) : otherwise; };
    if (kind != Shader::Property::Kind::Color || words.empty())
        return {number(0, 0), number(1, 0), number(2, 0), number(3, 0)};
    const Color color = Color::FromHex(static_cast<std::uint32_t>(std::strtoul(words[0].c_str(), nullptr, 16)));
    return {color.R, color.G, color.B, number(1, 1)};
}
}

void Shader::AddProperty(Property::Kind kind, const std::string& name, const std::string& value)
{
    const bool isTexture = kind == Property::Kind::Texture;
    _properties.push_back({PropertyId(name), kind, -1, isTexture ? Vec4{} : ReadValue(kind, value),
                           isTexture ? Text::Split(Text::Trim(value), ' ').front() : std::string()});
}

void Shader::Read(const std::string& name, const std::string& value, PropertyBlock& into) const
{
    const Property* property = Declared(PropertyId(name));
    if (!property)
        into.Set(PropertyId(name), ReadValue(Property::Kind::Vector, value));
    else if (property->Is == Property::Kind::Texture)
        into.Set(PropertyId(name), BuiltTextures::Get(value));
    else
        into.Set(PropertyId(name), ReadValue(property->Is, value));
}

void Shader::AddFeature(const std::string& keyword, const std::vector<std::string>& properties)
{
    _keywords |= KeywordBit(keyword);
    for (const std::string& name : properties)
        if (const Property* property = Declared(PropertyId(name)))
            _features.push_back({property->Name, KeywordBit(keyword), property->Is});
        else if (!name.empty())
            Log::Error("shaders/" + Name + ".glsl: the feature " + keyword + " comes before its value " + name);
}

void Shader::PlaceValues()
{
    int vectors = 0;
    int textures = 0;
    for (Property& property : _properties)
        if (property.Is == Property::Kind::Texture)
            property.Place = textures++;
        else if (property.Is != Property::Kind::Float && property.Name != BaseColorId() &&
                 property.Name != EmissionId())
            property.Place = 4 * vectors++;
    int floats = 4 * vectors;
    for (Property& property : _properties)
        if (property.Is == Property::Kind::Float)
            property.Place = floats++;
    _valueCount = std::max(1, (floats + 3) / 4);
    if (textures > MostMaterialTextures)
        Log::Error(Format("shaders/{0}.glsl has more than {1} textures", Name, MostMaterialTextures));
}

const Shader::Property* Shader::Declared(PropertyId name) const
{
    const auto found =
        std::find_if(_properties.begin(), _properties.end(), [&](const auto& one) { return one.Name == name; });
    return found == _properties.end() ? nullptr : &*found;
}

void Shader::Pack(const PropertyBlock& values, const PropertyBlock* overrides, Vec4* into) const
{
    for (const Property& property : _properties)
    {
        if (property.Place < 0 || property.Is == Property::Kind::Texture)
            continue;
        Vec4 value = property.Default;
        if (overrides && overrides->Has(property.Name))
            value = overrides->GetVector(property.Name);
        else if (values.Has(property.Name))
            value = values.GetVector(property.Name);
        if (property.Is == Property::Kind::Color)
            value = LinearOf(value);
        std::memcpy(FloatAt(into, property.Place), &value, property.Is == Property::Kind::Float ? 4 : 16);
    }
}

std::uint32_t Shader::Features(const Material& material, const PropertyBlock* overrides) const
{
    std::uint32_t bits = 0;
    for (const Feature& feature : _features)
    {
        if (bits & feature.Bit)
            continue;
        const bool isOverridden = overrides && overrides->Has(feature.Name);
        if (feature.Is == Property::Kind::Texture)
        {
            if (isOverridden || material.GetTexture(feature.Name))
                bits |= feature.Bit;
            continue;
        }
        const Vec4 value = isOverridden ? overrides->GetVector(feature.Name) : material.GetVector(feature.Name);
        const bool isOn = feature.Is == Property::Kind::Color    ? value.W != 0
                          : feature.Is == Property::Kind::Vector ? value != Vec4{}
                                                                 : value.X != 0;
        if (isOn)
            bits |= feature.Bit;
    }
    return bits;
}

std::uint32_t Shader::KeywordBit(const std::string& keyword)
{
    static auto& names = *new std::vector<std::string>;
    const auto known = std::find(names.begin(), names.end(), keyword);
    const auto number = known - names.begin();
    if (known == names.end())
        names.push_back(keyword);
    if (number >= 32)
        throw InvalidOperationError("too many shader keywords");
    return 1u << number;
}

std::uint32_t Shader::SkinnedBit()
{
    static const std::uint32_t bit = KeywordBit("SKINNED");
    return bit;
}

std::string Shader::Preamble(ShaderPass pass, std::uint32_t keywords) const
{
    static constexpr const char* passes[] = {"COLOR", "DEPTH", "OUTLINE"};
    static constexpr const char* components[] = {"x", "y", "z", "w"};
    std::string text = Format("#define PASS_{0} 1\n", passes[static_cast<int>(pass)]);
    for (const std::string& line : Text::Split(ShaderGlobals::Text() + _text, '\n'))
        if (line.starts_with("//@ screen"))
            text += "#define SCREEN 1\n";
        else if (line.starts_with("//@ keyword ") || line.starts_with("//@ feature "))
            if (const std::string name = Text::Split(line, ' ')[2]; keywords & KeywordBit(name))
                text += "#define " + name + " 1\n";
    if (keywords & SkinnedBit())
        text += "#define SKINNED 1\n";
    for (const Property& property : _properties)
    {
        const std::string& name = property.Name.Name();
        if (property.Is == Property::Kind::Texture)
            text += "uniform sampler2D " + name + ";\n";
        else if (property.Is == Property::Kind::Float)
            text += Format("#define {0} (Values[{1}].{2})\n", name, property.Place / 4, components[property.Place % 4]);
        else if (property.Place >= 0)
            text += Format("#define {0} (Values[{1}])\n", name, property.Place / 4);
    }
    return text + Format("layout(std140) uniform MaterialBlock {{ vec4 Values[{0}]; }};\n", _valueCount);
}

ShaderProgram Shader::Compile(ShaderPass pass, std::uint32_t keywords) const
{
    static const std::string common =
        Format("#define MostPointLights {0}\n#define MostGlobals {1}\n", MostPointLights, MostGlobals) +
        Format("#define InstancesInBlock {0}\n#define MostBones {1}\n", InstancesInBlock, MostBones) +
        ShaderGlobals::Text() + Assets::ReadText("shaders/Common.glsl");
    const auto source = [&](const char* stage, const std::string& body)
    {
        return "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n"
               "precision highp sampler2DShadow;\n#define " +
               std::string(stage) + " 1\n" + Preamble(pass, keywords) + common + "#line 1\n" + body;
    };
    std::string error;
    ShaderProgram program;
    program.Id = Link(source("VERTEX", _text), source("FRAGMENT", _text), error);
    if (!error.empty())
    {
        Log::Error("shaders/" + Name + ".glsl: " + error);
        glDeleteProgram(program.Id);
        const std::string plain =
            "vec3 Place(vec3 position) { return position; }\n"
            "#ifdef FRAGMENT\nvec4 Shade() { return vec4(BaseColor.rgb * VertexColor.rgb, 1.0); }\n#endif\n";
        error.clear();
        program.Id = Link(source("VERTEX", plain), source("FRAGMENT", plain), error);
        if (!error.empty())
            throw Error("shaders/Common.glsl: " + error);
    }
    BindNames(program.Id, _properties);
    static std::uint32_t s_number = 0;
    program.Number = ++s_number;
    program.Generation = Gpu::Generation();
    return program;
}

const ShaderProgram& Shader::Program(ShaderPass pass, std::uint32_t keywords) const
{
    // To compile one takes long, and many surfaces that look different have the same shadow and the same ink.
    keywords &= SkinnedBit() | (pass == ShaderPass::Color ? _keywords : 0) |
                (pass == ShaderPass::Depth ? 0 : ShaderGlobals::KnownKeywords());
    ShaderProgram& program = _programs[static_cast<std::uint64_t>(keywords) << 8 | static_cast<std::uint64_t>(pass)];
    if (program.Generation != Gpu::Generation())
        program = Compile(pass, keywords);
    return program;
}
}
