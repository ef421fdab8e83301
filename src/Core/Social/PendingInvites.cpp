#include "Core/Social/PendingInvites.h"

#include <algorithm>

#include "Core/Meta/Save/Lists.h"
#include "Core/Social/SocialRules.h"

namespace Tornik::Core::Social
{
bool PendingInvites::Contains(std::string_view id) const
{
    return std::ranges::find(_items, id, &Entry::Id) != _items.end();
}

void PendingInvites::Add(Entry entry)
{
    if (entry.Id.empty())
        return;
    const auto known = std::ranges::find(_items, entry.Id, &Entry::Id);
    if (known != _items.end())
        *known = std::move(entry);
    else
        _items.push_back(std::move(entry));
}

void PendingInvites::Remove(std::string_view id)
{
    std::erase_if(_items, [id](const Entry& entry) { return entry.Id == id; });
}

bool PendingInvites::Prune(std::int64_t now, std::span<const std::string> inRoom)
{
    return std::erase_if(_items,
                         [&](const Entry& entry) {
                             return Meta::Lists::Contains(inRoom, entry.Id) ||
                                    !SocialRules::InviteIsFresh(entry.SentUnix, now);
                         }) > 0;
}
}
