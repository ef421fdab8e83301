#include "Base/Json.h"

#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"

namespace Tornik::Json
{
namespace
{
using Value = nlohmann::json;

const Value& In(const void* value)
{
    return *static_cast<const Value*>(value);
}
}

struct DocumentData
{
    Value Root;
};

Document::Document(std::string_view text) : _data(std::make_unique<DocumentData>())
{
    try
    {
        _data->Root = Value::parse(text.begin(), text.end());
    }
    catch (const Value::exception& e)
    {
        // The place, but not what stands there: it may be a secret, and this is logged.
        const std::string message = e.what();
        throw FormatError("malformed JSON: " + message.substr(0, message.find("; last read")));
    }
}
Document::~Document() = default;
Document::Document(Document&&) noexcept = default;
Node Document::Root() const
{
    return Node(&_data->Root);
}

bool Node::IsObject() const
{
    return _value && In(_value).is_object();
}
bool Node::IsArray() const
{
    return _value && In(_value).is_array();
}
int Node::Count() const
{
    return _value && In(_value).is_structured() ? static_cast<int>(In(_value).size()) : 0;
}
Node Node::At(int index) const
{
    return IsArray() && index >= 0 && index < Count() ? Node(&In(_value)[static_cast<std::size_t>(index)]) : Node();
}
Node Node::Find(std::string_view name) const
{
    if (!IsObject())
        return Node();
    const auto found = In(_value).find(std::string(name));
    return found == In(_value).end() ? Node() : Node(&*found);
}
std::vector<std::string> Node::Names() const
{
    std::vector<std::string> names;
    if (IsObject())
        for (const auto& member : In(_value).items())
            names.push_back(member.key());
    return names;
}

std::optional<bool> Node::AsBool() const
{
    if (!_value || !In(_value).is_boolean())
        return {};
    return In(_value).get<bool>();
}
std::optional<std::int64_t> Node::AsInteger() const
{
    if (!_value)
        return {};
    const Value& value = In(_value);
    if (value.is_number_unsigned())
        return Saturate<std::int64_t>(value.get<std::uint64_t>());
    if (value.is_number_integer())
        return value.get<std::int64_t>();
    if (value.is_number_float() && std::trunc(value.get<double>()) == value.get<double>())
        return TruncateToInt64(value.get<double>());
    return {};
}
std::optional<double> Node::AsNumber() const
{
    if (!_value || !In(_value).is_number())
        return {};
    return In(_value).get<double>();
}
std::optional<std::string> Node::AsText() const
{
    if (!_value || !In(_value).is_string())
        return {};
    return In(_value).get<std::string>();
}

void AppendText(std::string& json, std::string_view text)
{
    json += '"';
    for (const char32_t c : Text::CodePoints(text))
    {
        switch (c)
        {
        case '"':
            json += "\\\"";
            break;
        case '\\':
            json += "\\\\";
            break;
        case '\n':
            json += "\\n";
            break;
        case '\r':
            json += "\\r";
            break;
        case '\t':
            json += "\\t";
            break;
        default:
            if (c < 0x20)
                json += Format("\\u{0:x4}", static_cast<int>(c));
            else
                Text::AppendCodePoint(json, c);
        }
    }
    json += '"';
}
void AppendNumber(std::string& json, double value)
{
    json += std::isfinite(value) ? ToText(value) : "null";
}
void AppendNumber(std::string& json, float value)
{
    json += std::isfinite(value) ? ToText(value) : "null";
}
void AppendNumber(std::string& json, std::int64_t value)
{
    json += ToText(value);
}
}
