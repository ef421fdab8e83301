#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// JSON text under the records of Base/Records.h. 64-bit integers stay exact.
namespace Tornik::Json
{
// A value inside a parsed document; valid as long as the document.
class Node
{
public:
    Node() = default;
    explicit Node(const void* value) : _value(value) {}

    [[nodiscard]] explicit operator bool() const { return _value != nullptr; }
    [[nodiscard]] bool IsObject() const;
    [[nodiscard]] bool IsArray() const;
    [[nodiscard]] int Count() const;
    [[nodiscard]] Node At(int index) const;
    [[nodiscard]] Node Find(std::string_view name) const; // none when this is no object or lacks the member
    [[nodiscard]] std::vector<std::string> Names() const; // of an object's members

    // None when the value is of another type. A number that is no integer is none for AsInteger.
    [[nodiscard]] std::optional<bool> AsBool() const;
    [[nodiscard]] std::optional<std::int64_t> AsInteger() const; // saturates
    [[nodiscard]] std::optional<double> AsNumber() const;
    [[nodiscard]] std::optional<std::string> AsText() const;

private:
    const void* _value = nullptr;
};

class Document
{
public:
    // Malformed text raises FormatError. Any depth is fine: neither reading nor the end of a document recurses.
    explicit Document(std::string_view text);
    ~Document();
    Document(Document&&) noexcept;

    [[nodiscard]] Node Root() const;

private:
    std::unique_ptr<struct DocumentData> _data;
};

// Pieces of compact JSON text.
// With quotes. Control characters are escaped, broken UTF-8 is mended: what is written can be read again.
void AppendText(std::string& json, std::string_view text);
void AppendNumber(std::string& json, double value); // not finite is null
void AppendNumber(std::string& json, float value);
void AppendNumber(std::string& json, std::int64_t value);
[[nodiscard]] inline std::string Quote(std::string_view text)
{
    std::string json;
    AppendText(json, text);
    return json;
}
}
