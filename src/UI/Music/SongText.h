#pragma once

#include <string>

#include "Services/Audio/MusicAlbum.h"

// How every screen words a song. Those of the races are named after their worlds, and translated. Without a song there
// is no text.
namespace Tornik::UI::SongText
{
using Services::Audio::Song;
using Services::Audio::TraxList;

[[nodiscard]] std::string Title(const Song* song, TraxList list);
[[nodiscard]] std::string Artist(const Song* song, TraxList list);
[[nodiscard]] std::string Genre(const Song* song, TraxList list);
[[nodiscard]] std::string Monogram(const Song* song, TraxList list); // in place of a cover
[[nodiscard]] std::string Clock(double seconds);                     // "2:05"
}
