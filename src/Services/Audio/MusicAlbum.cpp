#include "Services/Audio/MusicAlbum.h"

#include "Engine/Assets.h"
#include "Services/GameLog.h"

namespace Tornik::Services::Audio
{
namespace
{
void FindClips(std::vector<Song>& songs)
{
    for (Song& song : songs)
        if (const std::string file = "audio/songs/" + song.Id + ".ogg"; Assets::Exists(file))
            song.Clip = AudioClip::FromFile(Assets::Path(file), true);
}
}

MusicAlbum MusicAlbum::OfTheGame()
{
    constexpr const char* File = "audio/album.json";
    MusicAlbum album;
    if (!Assets::Exists(File))
        return album;
    try
    {
        FromJson(Assets::ReadText(File), album);
        FindClips(album.Songs);
        FindClips(album.Worlds);
    }
    catch (const FormatError& error)
    {
        GameLog::Error(std::string(File) + ": " + error.what());
    }
    return album;
}

const Song* MusicAlbum::At(TraxList list, std::int32_t index) const
{
    const auto& songs = List(list);
    return static_cast<std::size_t>(index) < songs.size() ? &songs[static_cast<std::size_t>(index)] : nullptr;
}

std::vector<std::string> MusicAlbum::Ids() const
{
    std::vector<std::string> ids;
    for (const Song& song : Songs)
        ids.push_back(song.Id);
    return ids;
}
}
