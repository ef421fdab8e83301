#pragma once

#include <algorithm>
#include <concepts>
#include <limits>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Numbers.h"

// Plain records to JSON and back, driven by one table per record:
//
//     struct SyncMeta
//     {
//         std::string Version;
//         int64_t SavedMs = 0;
//         static constexpr auto Fields() { return std::tuple{Field("Version", &SyncMeta::Version), Field("SavedMs",
//         &SyncMeta::SavedMs)}; }
//     };
//
// A record of a hundred fields names them in statements instead, because a tuple of that length takes the compiler half
// a minute:
//
//     template <typename Visitor>
//     static void Fields(Visitor&& field) { field("Version", &SyncMeta::Version); field("SavedMs", &SyncMeta::SavedMs);
//     }
//
// Members are written in the order of the table. Reading goes over what the record holds already: a missing member or
// one of the wrong type keeps its value, an unknown one is ignored, a list is replaced whole.
namespace Tornik
{
template <typename Record, typename Value>
struct FieldOf
{
    std::string_view Name;
    Value Record::*Member;
};
template <typename Record, typename Value>
constexpr FieldOf<Record, Value> Field(std::string_view name, Value Record::*member)
{
    return {name, member};
}

namespace Records
{
struct AnyVisitor
{
    void operator()(std::string_view name, auto member) const;
};
template <typename T>
concept HasLongTable = requires(AnyVisitor visitor)
{
    T::Fields(visitor);
};
}

template <typename T>
concept IsRecord = Records::HasLongTable<T> || requires
{
    T::Fields();
};

namespace Records
{
template <typename T, typename Visitor>
void ForEachField(Visitor&& visit)
{
    if constexpr (HasLongTable<T>)
        T::Fields(visit);
    else
        std::apply([&](const auto&... field) { (visit(field.Name, field.Member), ...); }, T::Fields());
}

template <typename T>
struct IsList : std::false_type
{
};
template <typename T>
struct IsList<std::vector<T>> : std::true_type
{
};

template <typename T>
void Write(std::string& json, const T& value)
{
    if constexpr (std::is_same_v<T, std::string>)
        Json::AppendText(json, value);
    else if constexpr (std::is_same_v<T, bool>)
        json += value ? "true" : "false";
    else if constexpr (std::is_enum_v<T>)
        Json::AppendNumber(json, static_cast<std::int64_t>(value));
    else if constexpr (std::is_integral_v<T>)
        Json::AppendNumber(json, static_cast<std::int64_t>(value));
    else if constexpr (std::is_floating_point_v<T>)
        Json::AppendNumber(json, value);
    else if constexpr (IsList<T>::value)
    {
        json += '[';
        bool first = true;
        for (const auto& item : value)
        {
            if (!first)
                json += ',';
            first = false;
            Write<typename T::value_type>(json, item);
        }
        json += ']';
    }
    else
    {
        static_assert(IsRecord<T>, "the type has no field table");
        json += '{';
        bool first = true;
        ForEachField<T>(
            [&](std::string_view name, auto member)
            {
                json += first ? "" : ",";
                first = false;
                Json::AppendText(json, name);
                json += ':';
                Write(json, value.*member);
            });
        json += '}';
    }
}

template <typename T>
void Read(Json::Node node, T& value)
{
    if constexpr (std::is_same_v<T, std::string>)
    {
        if (auto text = node.AsText())
            value = std::move(*text);
    }
    else if constexpr (std::is_same_v<T, bool>)
        value = node.AsBool().value_or(value);
    else if constexpr (std::is_enum_v<T>)
    {
        if (auto number = node.AsInteger())
            value = static_cast<T>(Saturate<std::underlying_type_t<T>>(*number));
    }
    else if constexpr (std::is_integral_v<T>)
    {
        if (auto number = node.AsInteger())
            value = Saturate<T>(*number);
    }
    else if constexpr (std::is_floating_point_v<T>)
    {
        constexpr double largest = std::numeric_limits<T>::max();
        if (auto number = node.AsNumber())
            value = static_cast<T>(std::clamp(*number, -largest, largest));
    }
    else if constexpr (IsList<T>::value)
    {
        if (!node.IsArray())
            return;
        value.clear();
        for (int i = 0; i < node.Count(); ++i)
        {
            typename T::value_type item{};
            Read(node.At(i), item);
            value.push_back(std::move(item));
        }
    }
    else
    {
        static_assert(IsRecord<T>, "the type has no field table");
        if (!node.IsObject())
            return;
        ForEachField<T>(
            [&](std::string_view name, auto member)
            {
                if (const Json::Node found = node.Find(name))
                    Read(found, value.*member);
            });
    }
}
}

template <IsRecord T>
[[nodiscard]] std::string ToJson(const T& record)
{
    std::string json;
    Records::Write(json, record);
    return json;
}

// Malformed text, or text that is no object, raises FormatError and leaves the record as it was.
template <IsRecord T>
void FromJson(std::string_view text, T& record)
{
    const Json::Document document(text);
    if (!document.Root().IsObject())
        throw FormatError("a record must be a JSON object");
    Records::Read(document.Root(), record);
}
}
