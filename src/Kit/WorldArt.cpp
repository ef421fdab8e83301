/*
 * Builds picture names from a world's index and puts them on interface elements, as a style class
 * or as a background image. The names share one table, so an index outside it gives an empty
 * string, which both image lookups test before they ask for a file.
 */
#include "Kit/WorldArt.h"

#include <array>
#include <utility>

#include "Base/Format.h"
#include "Engine/Ui/Element.h"
#include "Engine/Ui/Image.h"

namespace Tornik::UI::WorldArt
{
std::string Named(std::string_view prefix, std::int32_t world)
{
    constexpr std::array<std::string_view, 5> Names = {"alpler", "kuzey", "akdeniz", "izlanda", "istanbul"};
    // Empty rather than the bare prefix: with "hc--pm-", world 4 gives "hc--pm-istanbul" and world
    // 5 gives "".
    return world < 0 || world >= std::ssize(Names)
               ? std::string()
               : std::string(prefix) + std::string(Names[static_cast<std::size_t>(world)]);
}

std::string Thumb(std::int32_t world)
{
    return Named("lobby__thumb--", world);
}

std::string Postmark(std::int32_t world)
{
    return Named("hc--pm-", world);
}

std::string Panorama(std::int32_t world)
{
    return Named("smap__pano--", world);
}

void ReadPanoramaAhead(std::int32_t world)
{
    if (const std::string land = Named("ui/places/land-", world); !land.empty())
        Ui::Image::Find(land + ".jpg")->ReadAhead();
}

void Swap(Ui::Element* on, std::string& shown, std::string next)
{
    if (!on || shown == next)
        return;
    // `shown` is still the old class here, so it is overwritten last.
    on->RemoveClass(shown);
    on->AddClass(next);
    shown = std::move(next);
}

std::string LevelPicture(Core::LevelRef level)
{
    return Format("{0}-{1:00}.jpg", Named("ui/levels/", level.WorldIndex), level.LevelIndex);
}

void ShowLevel(Ui::Element* on, Core::LevelRef level)
{
    if (!on)
        return;
    // Worlds count from 0, levels from 1. Untested, level 3 of an unknown world would ask for
    // "-03.jpg".
    const bool isThere = !Named("", level.WorldIndex).empty() && level.LevelIndex >= 1 &&
                         level.LevelIndex <= Core::LevelRef::LevelsPerWorld;
    auto picture = isThere ? Ui::Image::Find(LevelPicture(level)) : nullptr;
    if (on->Resolved().BackgroundImage != picture) // lobbies ask every second
        on->Set(&Ui::Style::BackgroundImage, std::move(picture));
}
}
