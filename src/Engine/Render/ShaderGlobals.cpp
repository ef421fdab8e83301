#include "Engine/Render/ShaderGlobals.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Engine/Assets.h"
#include "Engine/Render/FrameValues.h"
#include "Engine/Render/Shader.h"

namespace Tornik::ShaderGlobals
{
namespace
{
struct State
{
    // Declared like the values of any shader, and kept in a block like them.
    ShaderPtr Declared = Shader::Find("Globals");
    PropertyBlock Values;
    std::uint32_t Keywords = 0;
    std::string Text;
};

State& TheState()
{
    static auto& state = *new State;
    return state;
}

int PlaceOf(const Shader::Property& property)
{
    const auto& all = TheState().Declared->Properties();
    return static_cast<int>(&property - all.data());
}
}

void Set(PropertyId name, float value)
{
    TheState().Values.Set(name, value);
}
void Set(PropertyId name, Color value)
{
    TheState().Values.Set(name, value);
}
void Set(PropertyId name, Vec4 value)
{
    TheState().Values.Set(name, value);
}

Vec4 Get(PropertyId name)
{
    const State& state = TheState();
    if (state.Values.Has(name))
        return state.Values.GetVector(name);
    const auto* declared = state.Declared ? state.Declared->Declared(name) : nullptr;
    return declared ? declared->Default : Vec4{};
}

void SetKeyword(const std::string& keyword, bool on)
{
    const std::uint32_t bit = Shader::KeywordBit(keyword);
    std::uint32_t& keywords = TheState().Keywords;
    keywords = on ? keywords | bit : keywords & ~bit;
}
std::uint32_t Keywords()
{
    const State& state = TheState();
    static const Material unset("Globals", state.Declared);
    return state.Keywords | state.Declared->Features(unset, &state.Values);
}
std::uint32_t KnownKeywords()
{
    return TheState().Declared->Keywords();
}

const std::string& Text()
{
    State& state = TheState();
    if (!state.Declared)
        throw FileError("shaders/Globals.glsl is missing");
    if (std::ssize(state.Declared->Properties()) > MostGlobals)
        throw FileError(Format("shaders/Globals.glsl has more than {0} values", MostGlobals));
    if (state.Text.empty())
    {
        state.Text = Assets::ReadText("shaders/Globals.glsl");
        for (const auto& property : state.Declared->Properties())
            state.Text += Format("#define {0} (Globals[{1}]{2})\n", property.Name.Name(), PlaceOf(property),
                                 property.Is == Shader::Property::Kind::Float ? ".x" : "");
    }
    return state.Text;
}

void Fill(std::span<Vec4> values)
{
    const State& state = TheState();
    for (const auto& property : state.Declared->Properties())
    {
        Vec4 value = Get(property.Name);
        if (property.Is == Shader::Property::Kind::Color)
            value = LinearOf(value);
        values[static_cast<std::size_t>(PlaceOf(property))] = value;
    }
}
}
