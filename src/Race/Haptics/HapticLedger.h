#pragma once

#include <array>
#include <cstdint>
#include <cstdlib>

namespace Tornik::Race
{
// What has been felt already. A race that is run anew brings the same event again, a few ticks earlier or later.
class HapticLedger
{
public:
    // False when this was claimed before, within so many ticks.
    bool TryClaim(std::int32_t kind, std::int32_t tick, std::int32_t tolerance)
    {
        for (std::size_t i = 0; i < _count; ++i)
            if (const Entry& entry = _entries[i];
                entry.Kind == kind && std::abs(std::int64_t{entry.Tick} - tick) <= tolerance)
                return false;
        _entries[_head] = {kind, tick};
        _head = (_head + 1) % _entries.size();
        _count = _count < _entries.size() ? _count + 1 : _count;
        return true;
    }

private:
    struct Entry
    {
        std::int32_t Kind = 0;
        std::int32_t Tick = 0;
    };
    std::array<Entry, 64> _entries{}; // a ring
    std::size_t _head = 0;
    std::size_t _count = 0;
};
}
