#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "Base/Json.h"

// Reads what the backend and its peers send, and quotes what they are sent. Unlike the records of Base/Records.h, which
// are strict and exact, it forgives: numbers may be written loosely and are always doubles, and whoever reads a member
// gets a default where it is missing or of another type. Malformed text is one thing with the value null.
namespace Tornik::Core::Meta::MiniJson
{
constexpr int MaxDepth = 128; // deeper nesting is malformed

class Value;
struct Member;
using List = std::vector<Value>;
using Object = std::vector<Member>; // each key once, in the order of the text

class Value
{
public:
    Value() = default;
    template <typename T>
    explicit Value(T value) : _value(std::move(value))
    {
    }

    explicit operator bool() const { return !std::holds_alternative<std::monostate>(_value); } // not null
    [[nodiscard]] bool IsObject() const { return std::holds_alternative<Object>(_value); }
    [[nodiscard]] bool IsList() const { return std::holds_alternative<List>(_value); }
    [[nodiscard]] bool IsTrue() const // false for everything but true itself
    {
        const bool* value = AsBool();
        return value && *value;
    }

    // Null when the value is of another type.
    [[nodiscard]] const bool* AsBool() const { return std::get_if<bool>(&_value); }
    [[nodiscard]] const double* AsNumber() const { return std::get_if<double>(&_value); }
    [[nodiscard]] const std::string* AsText() const { return std::get_if<std::string>(&_value); }

    // Empty when the value is of another type.
    [[nodiscard]] const List& Items() const;
    [[nodiscard]] const Object& Members() const;

    [[nodiscard]] const Value* Find(std::string_view key) const;       // null without the member
    [[nodiscard]] const Value& operator[](std::string_view key) const; // the value null without it

private:
    std::variant<std::monostate, bool, double, std::string, List, Object> _value;
};

struct Member
{
    std::string Key;
    Value Content;
};

[[nodiscard]] Value Parse(std::string_view json);
[[nodiscard]] Value ParseObject(std::string_view json); // null unless the text is one object

// A member of an object; the default also where `object` is none.
[[nodiscard]] std::string Str(const Value& object, std::string_view key);
[[nodiscard]] std::int64_t Num(const Value& object, std::string_view key, std::int64_t fallback); // truncated
[[nodiscard]] std::int32_t Int(const Value& object, std::string_view key, std::int32_t fallback); // and saturated

[[nodiscard]] inline std::string Quote(std::string_view text)
{
    return Json::Quote(text);
}
}
