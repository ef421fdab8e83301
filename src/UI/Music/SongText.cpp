#include "UI/Music/SongText.h"

#include <algorithm>

#include "Base/Format.h"
#include "Base/Text.h"
#include "Services/L.h"

namespace Tornik::UI::SongText
{
namespace
{
constexpr std::int32_t MonogramLetters = 2;

std::string Worded(const std::string& text, TraxList list)
{
    return list == TraxList::Race ? L::T(text) : text;
}
}

std::string Title(const Song* song, TraxList list)
{
    return song ? Worded(song->Title, list) : std::string();
}

std::string Artist(const Song* song, TraxList list)
{
    return song ? Worded(song->Artist, list) : std::string();
}

std::string Genre(const Song* song, TraxList list)
{
    if (!song || song->Genre.empty())
        return {};
    return list == TraxList::Race ? L::F(song->Genre, Title(song, list)) : L::T(song->Genre);
}

std::string Monogram(const Song* song, TraxList list)
{
    std::string source = list == TraxList::Race ? Title(song, list) : Artist(song, list);
    if (source.starts_with("The "))
        source.erase(0, 4);
    std::string letters;
    std::int32_t count = 0;
    for (const std::string& word : Text::Split(source, ' '))
        if (!word.empty() && ++count <= MonogramLetters)
            Text::AppendCodePoint(letters, Text::CodePoints(word).front());
    return Text::ToUpperInvariant(letters);
}

std::string Clock(double seconds)
{
    const auto whole = static_cast<std::int64_t>(std::max(seconds, 0.0));
    return Format("{0}:{1:00}", whole / 60, whole % 60);
}
}
