#include "Engine/Render/Material.h"

#include <algorithm>
#include <pugixml.hpp>
#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Render/Shader.h"

namespace Tornik
{
namespace
{
struct Names
{
    std::unordered_map<std::string, int> Numbers;
    std::vector<const std::string*> Texts;
};
Names& AllNames()
{
    static auto& names = *new Names;
    return names;
}

Color ToColor(Vec4 value)
{
    return {value.X, value.Y, value.Z, value.W};
}
}

PropertyId::PropertyId(std::string_view name)
{
    Names& names = AllNames();
    const auto [entry, isNew] = names.Numbers.try_emplace(std::string(name), static_cast<int>(names.Texts.size()));
    if (isNew)
        names.Texts.push_back(&entry->first);
    _number = entry->second;
}

const std::string& PropertyId::Name() const
{
    return *AllNames().Texts[static_cast<std::size_t>(_number)];
}

const PropertyBlock::Entry* PropertyBlock::Find(PropertyId name) const
{
    const auto found =
        std::find_if(_entries.begin(), _entries.end(), [&](const Entry& entry) { return entry.Name == name; });
    return found == _entries.end() ? nullptr : &*found;
}

PropertyBlock::Entry& PropertyBlock::Make(PropertyId name)
{
    ++_version;
    if (const Entry* entry = Find(name))
        return const_cast<Entry&>(*entry);
    return _entries.emplace_back(Entry{name, {}, nullptr});
}

void PropertyBlock::SetValue(PropertyId name, Vec4 value)
{
    Make(name).Value = value;
}
void PropertyBlock::Set(PropertyId name, TexturePtr texture)
{
    Make(name).Texture = std::move(texture);
}

void PropertyBlock::Clear()
{
    _entries.clear();
    ++_version;
}

Vec4 PropertyBlock::GetVector(PropertyId name) const
{
    const Entry* entry = Find(name);
    return entry ? entry->Value : Vec4{};
}
Color PropertyBlock::GetColor(PropertyId name) const
{
    return ToColor(GetVector(name));
}
TexturePtr PropertyBlock::GetTexture(PropertyId name) const
{
    const Entry* entry = Find(name);
    return entry ? entry->Texture : nullptr;
}

Material::Material(std::string name, const std::string& shader) : Material(std::move(name), Shader::Find(shader))
{
    if (!_shader)
    {
        Log::Error("the material " + Name + " wants shaders/" + shader + ".glsl, which is missing");
        _shader = Shader::Find("Plain");
        if (!_shader)
            throw FileError("the game is incomplete: its shaders are missing");
    }
}

Material::Material(std::string name, ShaderPtr shader) : Name(std::move(name)), _shader(std::move(shader)) {}

namespace
{
// <material shader="Toon" queue="3000" keywords="_RECEIVE_SHADOWS_OFF" _RimColor="FFFFFF 0.4"
// _BaseMap="textures/Bark.png"/>
MaterialPtr ReadMaterial(const std::string& name, const std::string& file)
{
    pugi::xml_document document;
    const std::string text = Assets::ReadText(file);
    if (const auto result = document.load_buffer(text.data(), text.size()); !result)
        throw FileError(file + ": " + result.description());
    const auto node = document.document_element();
    auto material = std::make_shared<Material>(name, node.attribute("shader").as_string("Toon"));
    material->SetQueue(node.attribute("queue").as_int());
    for (const std::string& keyword : Text::Split(node.attribute("keywords").value(), ' '))
        if (!keyword.empty())
            material->SetKeyword(keyword, true);
    for (const auto& attribute : node.attributes())
        if (attribute.name()[0] == '_')
            material->GetShader()->Read(attribute.name(), attribute.value(), material->Values);
    return material;
}
}

std::shared_ptr<Material> Material::Find(const std::string& name)
{
    static auto& known = *new std::unordered_map<std::string, MaterialPtr>;
    if (const auto found = known.find(name); found != known.end())
        return found->second;
    MaterialPtr& material = known[name];
    try
    {
        material = ReadMaterial(name, "materials/" + name + ".xml");
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
    }
    return material;
}

std::shared_ptr<Material> Material::Copy(std::string name) const
{
    auto copy = std::make_shared<Material>(*this);
    copy->Name = std::move(name);
    return copy;
}

bool Material::Has(PropertyId name) const
{
    return Values.Has(name) || _shader->Declared(name);
}

Vec4 Material::GetVector(PropertyId name) const
{
    if (Values.Has(name))
        return Values.GetVector(name);
    const Shader::Property* declared = _shader->Declared(name);
    return declared ? declared->Default : Vec4{};
}
Color Material::GetColor(PropertyId name) const
{
    return ToColor(GetVector(name));
}

void Material::SetKeyword(const std::string& keyword, bool on)
{
    const std::uint32_t bit = Shader::KeywordBit(keyword);
    _keywords = on ? _keywords | bit : _keywords & ~bit;
}

int Material::Queue() const
{
    return _queue != 0 ? _queue : _shader->Queue();
}
}
