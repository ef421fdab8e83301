#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "Base/Json.h"

namespace Tornik::Core::Meta::MiniJson
{
// A request to the backend: one object, its members in the order in which they are added, without blanks.
class Body
{
public:
    Body& Add(std::string_view key, std::string_view text) { return AddRaw(key, Json::Quote(text)); }
    template <std::integral T>
    Body& Add(std::string_view key, T value)
    {
        if constexpr (std::same_as<T, bool>)
            return AddRaw(key, value ? "true" : "false");
        else
            return AddRaw(key, std::to_string(value));
    }
    Body& Add(std::string_view key, const Body& object) { return AddRaw(key, std::string(object)); }
    Body& AddIfAny(std::string_view key, std::string_view text) { return text.empty() ? *this : Add(key, text); }
    Body& AddRaw(std::string_view key, std::string_view json)
    {
        if (!_members.empty())
            _members += ',';
        _members += '"';
        _members += key;
        _members += "\":";
        _members += json;
        return *this;
    }

    [[nodiscard]] const std::string& Members() const { return _members; } // without the braces
    operator std::string() const { return "{" + _members + "}"; }

private:
    std::string _members;
};
}
