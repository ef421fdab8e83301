#include "Kit/Texts/TrackText.h"

#include "Kit/Texts/LevelText.h"
#include "Kit/Texts/TrackInfo.h"
#include "Services/L.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::UI::TrackText
{
std::string Title(Core::LevelRef level)
{
    const std::string title = LevelText::Title(level);
    return title.empty() ? "—" : title;
}

std::string World(std::int32_t world)
{
    const auto& worlds = Track::StoryCatalog::OfTheGame().Worlds();
    return world < 0 || world >= std::ssize(worlds) ? std::string()
                                                    : L::T(worlds[static_cast<std::size_t>(world)]->DisplayName());
}

std::string Place(Core::LevelRef level)
{
    const std::string world = World(level.WorldIndex);
    return world.empty() ? world : world + " " + std::to_string(level.LevelIndex);
}

std::string Chapter(Core::LevelRef level)
{
    const std::string world = World(level.WorldIndex);
    return (world.empty() ? world : world + " · ") + L::F("{0}. bölüm", level.LevelIndex);
}

std::string Short(Core::LevelRef level)
{
    const float meters = TrackInfo::SegmentMeters(Track::StoryCatalog::OfTheGame().Get(level));
    return Place(level) + (meters > 0 ? " · " + TrackInfo::Km(meters) : std::string());
}

std::string Long(Core::LevelRef level)
{
    const std::string facts = TrackInfo::Meta(Track::StoryCatalog::OfTheGame().Get(level));
    return Place(level) + (facts.empty() ? facts : " · " + facts);
}
}
