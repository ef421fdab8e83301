#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Services::Diag
{
// Knows the names that no report may show, and covers them wherever they stand, also inside of longer words. From any
// thread.
class NameRedactor
{
public:
    static constexpr std::string_view Mask = "<ad>";
    static constexpr int Shortest = 2; // UTF-16 units

    void Add(std::string_view name);
    [[nodiscard]] std::string Redact(std::string_view text) const;

private:
    mutable std::mutex _mutex;
    std::vector<std::u32string> _names; // in upper case, the longest first
};
}
