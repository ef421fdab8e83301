#pragma once

#include <list>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Runner
{
// Which of the kept icons goes first when there are too many: the one that wasn't used for longest. Those that somebody
// shows stay, and so does the newest.
class IconCacheOrder
{
public:
    explicit IconCacheOrder(int most) : _most(most < 1 ? 1 : static_cast<std::size_t>(most)) {}

    void Touch(const std::string& id);                                // it is the newest now
    void Pin(const void* owner, const std::vector<std::string>& ids); // in place of its former ones
    void Unpin(const void* owner) { _pins.erase(owner); }
    [[nodiscard]] std::vector<std::string> Trim(); // those that had to go, oldest first
    void Clear();                                  // pins stay

    [[nodiscard]] std::size_t Count() const { return _places.size(); }
    [[nodiscard]] bool Contains(const std::string& id) const { return _places.contains(id); }
    [[nodiscard]] bool Pinned(const std::string& id) const;

private:
    void Remove(const std::string& id);

    std::size_t _most;
    std::list<std::string> _order; // oldest first
    std::map<std::string, std::list<std::string>::iterator> _places;
    std::map<const void*, std::set<std::string>> _pins;
};
}
