#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "Base/Records.h"
#include "Engine/Audio/AudioClip.h"

namespace Tornik::Services::Audio
{
enum class TraxList : std::int32_t
{
    Album,
    Race
};

struct Song
{
    std::string Id; // saves store it
    std::string Title;
    std::string Artist;
    std::string Genre;
    float Bpm = 0;
    float BeatOffset = 0; // seconds to the first beat
    std::shared_ptr<AudioClip> Clip;

    static constexpr auto Fields()
    {
        return std::tuple{Field("Id", &Song::Id),         Field("Title", &Song::Title),
                          Field("Artist", &Song::Artist), Field("Genre", &Song::Genre),
                          Field("Bpm", &Song::Bpm),       Field("BeatOffset", &Song::BeatOffset)};
    }
};

// The music of the menus: audio/album.json of the assets. The song ID is the file audio/songs/ID.ogg.
struct MusicAlbum
{
    std::vector<Song> Songs;
    std::vector<Song> Worlds; // songs of the races

    // Empty without a file.
    [[nodiscard]] static MusicAlbum OfTheGame();

    [[nodiscard]] const std::vector<Song>& List(TraxList list) const
    {
        return list == TraxList::Album ? Songs : Worlds;
    }
    [[nodiscard]] std::int32_t CountOf(TraxList list) const { return static_cast<std::int32_t>(List(list).size()); }
    [[nodiscard]] const Song* At(TraxList list, std::int32_t index) const; // null out of range
    [[nodiscard]] std::vector<std::string> Ids() const;                    // of Songs

    static constexpr auto Fields()
    {
        return std::tuple{Field("Songs", &MusicAlbum::Songs), Field("Worlds", &MusicAlbum::Worlds)};
    }
};
}
