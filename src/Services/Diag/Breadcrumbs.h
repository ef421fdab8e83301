#pragma once

#include <cstddef>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Services::Diag
{
// The last notable lines, from any thread.
class Breadcrumbs
{
public:
    static constexpr int MaxLine = 200; // UTF-16 units

    explicit Breadcrumbs(std::size_t most) : _most(most) {}

    void Add(double seconds, std::string_view line); // one that repeats the last counts once
    void Clear();
    [[nodiscard]] std::vector<std::string> All() const; // "12.5 LINE", oldest first

private:
    const std::size_t _most;
    mutable std::mutex _mutex;
    std::string _last;
    std::deque<std::string> _lines;
};
}
