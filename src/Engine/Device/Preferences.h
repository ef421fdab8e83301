#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Tornik
{
// Small things worth remembering that are no part of the player's save: a notice that was closed, a panel's values.
// Changes are there at once and last from Save on.
class Preferences
{
public:
    // What can't be read counts as empty.
    explicit Preferences(std::string path);
    [[nodiscard]] static Preferences& Default(); // the game's own

    [[nodiscard]] bool Has(std::string_view key) const { return _values.contains(key); }
    [[nodiscard]] int Int(std::string_view key, int fallback = 0) const;
    [[nodiscard]] float Float(std::string_view key, float fallback = 0) const;
    [[nodiscard]] std::string Text(std::string_view key, std::string_view fallback = {}) const;

    void Set(std::string_view key, int value);
    void Set(std::string_view key, float value);
    void Set(std::string_view key, std::string_view value);
    void Set(std::string_view key, const char* value) { Set(key, std::string_view(value)); }
    void Delete(std::string_view key);
    void DeleteAll() { _values.clear(); }

    void Save() const; // raises FileError

private:
    std::string _path;
    std::map<std::string, std::string, std::less<>> _values; // numbers as text
};
}
