#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <set>
#include <string_view>

namespace Tornik::Services::Diag
{
// Lets each kind of error through once in a run, and not too many kinds. From any thread.
class ErrorGate
{
public:
    static constexpr std::size_t MostKinds = 15;

    [[nodiscard]] bool Allow(std::string_view message);

    // The same for errors that differ in their numbers alone.
    [[nodiscard]] static std::uint32_t KindOf(std::string_view message);

private:
    std::mutex _mutex;
    std::set<std::uint32_t> _known;
};
}
