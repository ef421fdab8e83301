/*
 * Keeps the preferences as text in a sorted map, filled once from a JSON file by the constructor
 * and written back as a whole by Save. Numbers pass through text both ways: the setters for them
 * format and call the one for text, and the getters parse what Text finds.
 */
#include "Engine/Device/Preferences.h"

#include <vector>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Records.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"

namespace Tornik
{
namespace
{
struct Entry
{
    std::string Key;
    std::string Value;
    static constexpr auto Fields() { return std::tuple{Field("Key", &Entry::Key), Field("Value", &Entry::Value)}; }
};

struct Content
{
    std::vector<Entry> Entries;
    static constexpr auto Fields() { return std::tuple{Field("Entries", &Content::Entries)}; }
};
}

Preferences::Preferences(std::string path) : _path(std::move(path))
{
    try
    {
        Content content;
        if (const auto text = Files::TryReadText(_path))
            FromJson(*text, content);
        // Reached only once all of the text is parsed, so a broken file leaves the map empty
        // rather than half filled. Of two entries with one key the later wins.
        for (Entry& entry : content.Entries)
            _values[std::move(entry.Key)] = std::move(entry.Value);
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The preferences are lost: {0}", error.what()));
    }
}

Preferences& Preferences::Default()
{
    // Made at the first call, with the folder as it is then: KeepFilesIn has to come before.
    static Preferences preferences(Files::Join(Device::SettingsFolder(), "preferences.json"));
    return preferences;
}

int Preferences::Int(std::string_view key, int fallback) const
{
    // A missing key gives empty text, which is no number, hence the fallback. Before "::" the name
    // Text means the namespace, otherwise the method.
    return Text::ParseInt(Text(key)).value_or(fallback);
}
float Preferences::Float(std::string_view key, float fallback) const
{
    const auto value = Text::ParseDouble(Text(key));
    return value ? static_cast<float>(*value) : fallback;
}
std::string Preferences::Text(std::string_view key, std::string_view fallback) const
{
    const auto found = _values.find(key);
    return found == _values.end() ? std::string(fallback) : found->second;
}

void Preferences::Set(std::string_view key, int value)
{
    Set(key, ToText(std::int64_t{value}));
}
void Preferences::Set(std::string_view key, float value)
{
    Set(key, ToText(value));
}
void Preferences::Set(std::string_view key, std::string_view value)
{
    _values.insert_or_assign(std::string(key), std::string(value));
}
void Preferences::Delete(std::string_view key)
{
    // Found first, since erase by key would need a std::string.
    if (const auto found = _values.find(key); found != _values.end())
        _values.erase(found);
}

void Preferences::Save() const
{
    Content content;
    for (const auto& [key, value] : _values)
        content.Entries.push_back({key, value});
    Files::Replace(_path, ToJson(content));
}
}
