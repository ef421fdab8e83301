#include "Core/Meta/Save/MiniJson.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "Base/Errors.h"
#include "Base/Numbers.h"
#include "Base/Text.h"

namespace Tornik::Core::Meta::MiniJson
{
namespace
{
// Works on UTF-16 units, because that is what the escapes of JSON count.
class Reader
{
public:
    explicit Reader(std::string_view json) : _text(Text::ToUtf16(json)) {}

    Value ReadDocument()
    {
        Value value = ReadValue();
        SkipSpace();
        Require(_at == _text.size());
        return value;
    }

private:
    static void Require(bool condition)
    {
        if (!condition)
            throw FormatError("malformed JSON");
    }

    [[nodiscard]] char16_t Peek() const
    {
        Require(_at < _text.size());
        return _text[_at];
    }
    char16_t Take()
    {
        const char16_t unit = Peek();
        ++_at;
        return unit;
    }
    void SkipSpace()
    {
        while (_at < _text.size() && Text::IsWhiteSpace(_text[_at]))
            ++_at;
    }
    bool Match(std::u16string_view word)
    {
        if (!std::u16string_view(_text).substr(_at).starts_with(word))
            return false;
        _at += word.size();
        return true;
    }

    Value ReadValue()
    {
        SkipSpace();
        switch (Peek())
        {
        case u'"':
            return Value(ReadString());
        case u'[':
            return Value(ReadList());
        case u'{':
            return Value(ReadObject());
        default:
            break;
        }
        if (Match(u"true"))
            return Value(true);
        if (Match(u"false"))
            return Value(false);
        if (Match(u"null"))
            return Value();
        return Value(ReadNumber());
    }

    // Calls `readItem` for each item between the brackets.
    template <typename ReadItem>
    void ReadItems(char16_t close, ReadItem readItem)
    {
        Require(++_depth <= MaxDepth);
        Take();
        SkipSpace();
        if (Peek() == close)
            Take();
        else
            for (char16_t next = u','; next != close;)
            {
                Require(next == u',');
                readItem();
                SkipSpace();
                next = Take();
            }
        --_depth;
    }
    List ReadList()
    {
        List items;
        ReadItems(u']', [&] { items.push_back(ReadValue()); });
        return items;
    }
    Object ReadObject()
    {
        Object members;
        std::map<std::string, std::size_t> places;
        ReadItems(u'}',
                  [&]
                  {
                      SkipSpace();
                      Require(Peek() == u'"');
                      std::string key = ReadString();
                      SkipSpace();
                      Require(Take() == u':');
                      Value content = ReadValue();
                      const auto [place, isNew] = places.try_emplace(key, members.size());
                      if (isNew)
                          members.push_back({std::move(key), std::move(content)});
                      else
                          members[place->second].Content = std::move(content);
                  });
        return members;
    }

    std::string ReadString()
    {
        Take();
        std::u16string units;
        for (char16_t unit = Take(); unit != u'"'; unit = Take())
            units += unit == u'\\' ? ReadEscape() : unit;
        return Text::FromUtf16(units);
    }
    char16_t ReadEscape()
    {
        const char16_t letter = Take();
        switch (letter)
        {
        case u'b':
            return u'\b';
        case u'f':
            return u'\f';
        case u'n':
            return u'\n';
        case u'r':
            return u'\r';
        case u't':
            return u'\t';
        case u'u':
            return ReadUnit();
        default:
            return letter;
        }
    }
    char16_t ReadUnit() // four digits, or fewer among blanks
    {
        std::string digits;
        for (int i = 0; i < 4; ++i)
            Text::AppendCodePoint(digits, Take());
        digits = Text::Trim(digits);
        std::uint16_t unit = 0;
        const auto end = digits.data() + digits.size();
        const auto [stop, error] = std::from_chars(digits.data(), end, unit, 16);
        Require(error == std::errc() && stop == end);
        return unit;
    }

    double ReadNumber()
    {
        std::string digits;
        while (_at < _text.size() &&
               std::u16string_view(u"0123456789-+.eE").find(_text[_at]) != std::u16string_view::npos)
            digits += static_cast<char>(_text[_at++]);
        const auto number = Text::ParseDouble(digits);
        Require(number.has_value());
        return *number;
    }

    const std::u16string _text;
    std::size_t _at = 0;
    int _depth = 0;
};

const Value Null;
}

const List& Value::Items() const
{
    static const List none;
    const List* items = std::get_if<List>(&_value);
    return items ? *items : none;
}
const Object& Value::Members() const
{
    static const Object none;
    const Object* members = std::get_if<Object>(&_value);
    return members ? *members : none;
}

const Value* Value::Find(std::string_view key) const
{
    const auto found = std::ranges::find(Members(), key, &Member::Key);
    return found == Members().end() ? nullptr : &found->Content;
}
const Value& Value::operator[](std::string_view key) const
{
    const Value* found = Find(key);
    return found ? *found : Null;
}

Value Parse(std::string_view json)
{
    try
    {
        return Reader(json).ReadDocument();
    }
    catch (const FormatError&)
    {
        return Value();
    }
}
Value ParseObject(std::string_view json)
{
    Value value = Parse(json);
    if (!value.IsObject())
        value = Value();
    return value;
}

std::string Str(const Value& object, std::string_view key)
{
    const std::string* text = object[key].AsText();
    return text ? *text : std::string();
}
std::int64_t Num(const Value& object, std::string_view key, std::int64_t fallback)
{
    const double* number = object[key].AsNumber();
    return number ? TruncateToInt64(*number) : fallback;
}
std::int32_t Int(const Value& object, std::string_view key, std::int32_t fallback)
{
    return Saturate<std::int32_t>(Num(object, key, fallback));
}
}
