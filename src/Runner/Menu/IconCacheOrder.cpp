#include "Runner/Menu/IconCacheOrder.h"

#include <algorithm>

namespace Tornik::Runner
{
void IconCacheOrder::Touch(const std::string& id)
{
    if (id.empty())
        return;
    if (const auto known = _places.find(id); known != _places.end())
        _order.splice(_order.end(), _order, known->second);
    else
        _places[id] = _order.insert(_order.end(), id);
}

void IconCacheOrder::Remove(const std::string& id)
{
    if (const auto known = _places.find(id); known != _places.end())
    {
        _order.erase(known->second);
        _places.erase(known);
    }
}

void IconCacheOrder::Pin(const void* owner, const std::vector<std::string>& ids)
{
    if (!owner)
        return;
    _pins[owner] = {ids.begin(), ids.end()};
    _pins[owner].erase("");
}

bool IconCacheOrder::Pinned(const std::string& id) const
{
    return std::any_of(_pins.begin(), _pins.end(), [&](const auto& pins) { return pins.second.contains(id); });
}

std::vector<std::string> IconCacheOrder::Trim()
{
    std::vector<std::string> gone;
    for (auto entry = _order.begin(); _places.size() > _most && std::next(entry) != _order.end();)
    {
        const std::string id = *entry++;
        if (Pinned(id))
            continue;
        Remove(id);
        gone.push_back(id);
    }
    return gone;
}

void IconCacheOrder::Clear()
{
    _order.clear();
    _places.clear();
}
}
