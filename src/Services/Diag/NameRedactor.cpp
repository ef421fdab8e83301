#include "Services/Diag/NameRedactor.h"

#include <algorithm>

#include "Base/Text.h"

namespace Tornik::Services::Diag
{
namespace
{
// A letter for each of the text's, so that what is found here stands there.
std::u32string Folded(std::string_view text)
{
    return Text::CodePoints(Text::ToUpperInvariant(text));
}
}

void NameRedactor::Add(std::string_view name)
{
    const std::string plain = Text::Trim(name);
    if (Text::Length16(plain) < Shortest)
        return;
    std::u32string folded = Folded(plain);
    const std::lock_guard lock(_mutex);
    if (std::ranges::find(_names, folded) != _names.end())
        return;
    const auto place = std::ranges::find_if(_names, [&](const auto& known) { return known.size() < folded.size(); });
    _names.insert(place, std::move(folded));
}

std::string NameRedactor::Redact(std::string_view text) const
{
    static const std::u32string mask = Text::CodePoints(Mask);
    const std::lock_guard lock(_mutex);
    if (_names.empty())
        return std::string(text);
    std::u32string letters = Text::CodePoints(text);
    std::u32string folded = Folded(text);
    for (const std::u32string& name : _names)
        for (std::size_t at = 0; (at = folded.find(name, at)) != std::u32string::npos; at += mask.size())
        {
            letters.replace(at, name.size(), mask);
            folded.replace(at, name.size(), mask);
        }
    std::string redacted;
    for (const char32_t letter : letters)
        Text::AppendCodePoint(redacted, letter);
    return redacted;
}
}
