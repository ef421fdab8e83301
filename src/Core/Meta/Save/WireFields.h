#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include "Base/Numbers.h"
#include "Base/Records.h"
#include "Core/Meta/Save/MiniJson.h"

// Reads what the backend sends into records, by a table of its own short names:
//
//     constexpr std::tuple RowFields = {Field("n", &CupRow::Name), Field("p", &CupRow::Points)};
//     MiniJson::Fill(row, raw, RowFields);
//
// A member that is missing or of another type leaves its field as it is. Numbers are truncated and saturate, a switch
// is on for true alone, and lists pass over what doesn't belong in them.
namespace Tornik::Core::Meta::MiniJson
{
inline void ReadInto(bool& field, const Value& value)
{
    field = value.IsTrue();
}
inline void ReadInto(std::int32_t& field, const Value& value)
{
    if (const double* number = value.AsNumber())
        field = TruncateToInt(*number);
}
inline void ReadInto(std::int64_t& field, const Value& value)
{
    if (const double* number = value.AsNumber())
        field = TruncateToInt64(*number);
}
inline void ReadInto(double& field, const Value& value)
{
    if (const double* number = value.AsNumber())
        field = *number;
}
inline void ReadInto(std::string& field, const Value& value)
{
    if (const std::string* text = value.AsText())
        field = *text;
}
inline void ReadInto(std::vector<std::int32_t>& field, const Value& value)
{
    for (const Value& item : value.Items())
        if (const double* number = item.AsNumber())
            field.push_back(TruncateToInt(*number));
}
inline void ReadInto(std::vector<std::string>& field, const Value& value)
{
    for (const Value& item : value.Items())
        if (const std::string* text = item.AsText())
            field.push_back(*text);
}

template <typename Record, typename... Fields>
void Fill(Record& record, const Value& object, const std::tuple<Fields...>& fields)
{
    std::apply([&](const Fields&... field) { (ReadInto(record.*field.Member, object[field.Name]), ...); }, fields);
}

// A record for each item of a list that has an id.
template <typename Record, typename... Fields>
[[nodiscard]] std::vector<Record> ReadRows(const Value& list, const std::tuple<Fields...>& fields,
                                           std::string Record::*id)
{
    std::vector<Record> rows;
    for (const Value& item : list.Items())
    {
        Record row;
        Fill(row, item, fields);
        if (!(row.*id).empty())
            rows.push_back(std::move(row));
    }
    return rows;
}
}
