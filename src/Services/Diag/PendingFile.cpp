#include "Services/Diag/PendingFile.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Engine/Device/Device.h"

namespace Tornik::Services::Diag
{
namespace
{
std::string LineOf(std::int64_t unixSeconds, const std::string& json)
{
    return std::to_string(unixSeconds) + "\t" + json;
}

bool IsObject(std::string_view text)
{
    try
    {
        return Json::Document(text).Root().IsObject();
    }
    catch (const FormatError&)
    {
        return false;
    }
}
}

std::string PendingFile::Path() const
{
    return Device::DataFile(_name);
}

std::vector<std::string> PendingFile::Read() const
{
    std::vector<std::string> lines = Text::Split(Files::TryReadText(Path()).value_or(""), '\n');
    std::erase(lines, "");
    return lines;
}

void PendingFile::Write(const std::vector<std::string>& lines) const
{
    if (lines.empty())
        Files::Delete(Path());
    else
        Files::Replace(Path(), Text::Join(lines, "\n") + "\n");
}

bool PendingFile::Add(std::int64_t unixSeconds, const std::string& json, std::int64_t mostBytes)
{
    const std::lock_guard lock(_mutex);
    const std::string path = Path();
    const std::int64_t length = Files::Length(path);
    const std::string line = LineOf(unixSeconds, json) + "\n";
    if (length > 0 && length + static_cast<std::int64_t>(line.size()) > mostBytes)
        return false;
    const bool endsLine = std::exchange(_mayBeTorn, true) && length > 0;
    Files::Append(path, (endsLine ? "\n" : "") + line);
    _mayBeTorn = false;
    return true;
}

void PendingFile::AddLatest(std::int64_t unixSeconds, const std::string& json, std::size_t mostLines)
{
    const std::lock_guard lock(_mutex);
    std::vector<std::string> lines = Read();
    lines.push_back(LineOf(unixSeconds, json));
    lines.erase(lines.begin(), lines.end() - static_cast<std::ptrdiff_t>(std::min(lines.size(), mostLines)));
    Write(lines);
}

std::vector<std::string> PendingFile::Lines() const
{
    const std::lock_guard lock(_mutex);
    return Read();
}

void PendingFile::Remove(std::span<const std::string> lines)
{
    const std::lock_guard lock(_mutex);
    std::vector<std::string> left = Read();
    for (const std::string& line : lines)
        if (const auto found = std::ranges::find(left, line); found != left.end())
            left.erase(found);
    Write(left);
}

void PendingFile::Clear()
{
    const std::lock_guard lock(_mutex);
    Write({});
}

PendingBatch PendingBatch::Of(std::span<const std::string> lines, char prefix, std::int32_t before)
{
    Core::Meta::MiniJson::Body rows;
    std::int32_t count = 0;
    for (const std::string& line : lines)
    {
        const std::size_t tab = line.find('\t');
        if (tab == 0 || tab == std::string::npos ||
            !std::ranges::all_of(line.substr(0, tab), [](char c) { return c >= '0' && c <= '9'; }) ||
            !IsObject(std::string_view(line).substr(tab + 1)))
            continue;
        ++count;
        rows.AddRaw(prefix + line.substr(0, tab) + "_" + std::to_string(before + count), line.substr(tab + 1));
    }
    return {rows, count};
}
}
