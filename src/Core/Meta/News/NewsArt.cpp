/*
 * Maps the picture keys of news to style classes the game has. The table is built once from the
 * worlds, levels and elements; Resolve looks an item's key up in it and falls back to a
 * placeholder for the item's kind. A picture URL goes along only if NewsLinks accepts it.
 */
#include "Core/Meta/News/NewsArt.h"

#include <vector>

#include "Core/Meta/News/NewsLinks.h"
#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta::NewsArt
{
namespace
{
// Both lists grow together in Add, because TryClass uses a key's index to find its class.
struct Pictures
{
    std::vector<std::string> Keys;
    std::vector<std::string> Classes; // as many

    void Add(std::string_view keyPrefix, std::string_view classPrefix, std::string_view name)
    {
        Keys.push_back(std::string(keyPrefix) + std::string(name));
        Classes.push_back(std::string(classPrefix) + std::string(name));
    }
};

Pictures MakePictures()
{
    Pictures pictures;
    for (const std::string_view world : Worlds)
        pictures.Add("pano:", "smap__pano--", world);
    // World kis at level 2 gives the key poster:kis-2 and the class vote-poster--kis-2.
    for (const std::string_view world : Worlds)
        for (std::int32_t level = PosterMinLevel; level <= PosterMaxLevel; ++level)
            pictures.Add("poster:", "vote-poster--", std::string(world) + '-' + std::to_string(level));
    for (const std::string_view element : Elements)
        pictures.Add("char:", "portrait__face--", element);
    return pictures;
}

const Pictures& All()
{
    // Built on first use and never changed, so the span from Keys stays valid.
    static const Pictures pictures = MakePictures();
    return pictures;
}
}

std::span<const std::string> Keys()
{
    return All().Keys;
}

std::string TryClass(std::string_view key)
{
    return Lists::At(All().Classes, Lists::IndexOf(All().Keys, key));
}

std::string_view KnownKind(std::string_view kind)
{
    // Unknown kinds share the fallback's placeholder, so no class name is made from unlisted text.
    return Lists::Contains(Kinds, kind) ? kind : FallbackKind;
}

std::string PlaceholderClass(std::string_view kind)
{
    return std::string(PlaceholderPrefix) + std::string(KnownKind(kind));
}

Art Resolve(const NewsItem& item)
{
    const std::string own = TryClass(item.ImageKey);
    return {own.empty() ? PlaceholderClass(item.Kind) : own,
            NewsLinks::ImageUrlOk(item.ImageUrl) ? item.ImageUrl : std::string()};
}
}
