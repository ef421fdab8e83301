#include "Core/Meta/News/OpeningSong.h"

#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta::OpeningSong
{
std::string Resolve(std::string_view saved, std::span<const std::string> ids)
{
    if (saved == Shuffle || IndexOf(saved, ids) >= 0)
        return std::string(saved);
    return ids.empty() || IndexOf(Default, ids) >= 0 ? std::string(Default) : ids.front();
}

std::int32_t IndexOf(std::string_view id, std::span<const std::string> ids)
{
    return id.empty() ? -1 : Lists::IndexOf(ids, id);
}
}
