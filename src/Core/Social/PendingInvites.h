#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Core::Social
{
// Friends whom the player called into the room and who haven't come yet. Times are Unix seconds.
class PendingInvites
{
public:
    struct Entry
    {
        std::string Id;
        std::string Nick;
        std::int32_t Element = 0;
        std::int64_t SentUnix = 0;
    };

    [[nodiscard]] std::span<const Entry> Items() const { return _items; }
    [[nodiscard]] std::size_t Count() const { return _items.size(); }
    [[nodiscard]] bool Contains(std::string_view id) const;
    void Add(Entry entry);
    void Remove(std::string_view id);
    bool Prune(std::int64_t now, std::span<const std::string> inRoom); // whether anybody left the list
    void Clear() { _items.clear(); }

private:
    std::vector<Entry> _items;
};
}
