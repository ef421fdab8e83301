#include "UI/Characters/LookSlots.h"

#include "Core/Meta/Shop/Cheers.h"

namespace Tornik::UI::LookSlots
{
std::string CheerClass(Core::Meta::CheerKind kind)
{
    constexpr std::array<const char*, 6> Names = {"classic", "dance", "spin", "pose", "stretch", "invite"};
    static_assert(Names.size() == Core::Meta::Cheers::Count);
    return std::string("room__cheer--") + Names[static_cast<std::size_t>(kind)];
}
}
