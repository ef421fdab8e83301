#pragma once

#include <span>
#include <string_view>

#include "Score.h"

// Each world's race, in the order of the worlds; its name is the folder of its clips.
[[nodiscard]] std::span<const Tune> WorldTunes();

// A song of the menu is a tune whose parts come and go, from loop to loop.
struct MenuSong
{
    Tune Music;
    std::string_view Artist, Genre;
    std::vector<std::string_view> Passages; // the parts that play, as digits
};
[[nodiscard]] std::span<const MenuSong> MenuSongs();
