#include "UI/Characters/LookSlots.h"

namespace Tornik::UI::LookSlots
{
std::string CheerClass(Core::Meta::CheerKind kind)
{
    constexpr std::array<const char*, 6> Names = {"classic", "dance", "spin", "pose", "stretch", "invite"};
    return std::string("room__cheer--") + Names[static_cast<std::size_t>(kind)];
}
}
