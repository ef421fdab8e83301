/*
 * Keeps a short history of lines under one lock, dropping the oldest when it is full.
 */
#include "Services/Diag/Breadcrumbs.h"

#include "Base/Format.h"
#include "Base/Text.h"

namespace Tornik::Services::Diag
{
void Breadcrumbs::Add(double seconds, std::string_view line)
{
    const std::lock_guard lock(_mutex);
    // Compares whole lines, before the cut: two that differ only beyond MaxLine both stay.
    if (line.empty() || line == _last)
        return;
    _last = line;
    _lines.push_back(FormatNumber(seconds, "0.0") + " " + Text::Cut16(line, MaxLine));
    if (_lines.size() > _most)
        _lines.pop_front();
}

void Breadcrumbs::Clear()
{
    const std::lock_guard lock(_mutex);
    _lines.clear();
    _last.clear();
}

std::vector<std::string> Breadcrumbs::All() const
{
    const std::lock_guard lock(_mutex);
    return {_lines.begin(), _lines.end()};
}
}
