/*
 * Builds the class names of a world's pictures from a prefix and the name at the world's index,
 * and exchanges such classes on an element. The names stand in the order of the world numbers.
 */
#include "UI/Home/WorldArt.h"

#include <array>
#include <utility>

#include "Engine/Ui/Element.h"

namespace Tornik::UI::WorldArt
{
namespace
{
std::string Named(const char* prefix, std::int32_t world)
{
    constexpr std::array<const char*, 5> Names = {"alpler", "kuzey", "akdeniz", "izlanda", "istanbul"};
    return world < 0 || world >= std::ssize(Names) ? std::string()
                                                   : std::string(prefix) + Names[static_cast<std::size_t>(world)];
}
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

void Swap(Ui::Element* on, std::string& shown, std::string next)
{
    // Without an element `shown` stays as it is, so it doesn't claim a class that was never put
    // on.
    if (!on || shown == next)
        return;
    on->RemoveClass(shown);
    on->AddClass(next);
    shown = std::move(next);
}
}
