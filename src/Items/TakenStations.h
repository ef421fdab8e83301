#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Tornik::Core
{
class TrackProfile;
struct RunnerState;
}

namespace Tornik::Items
{
// Of several boxes offered at one place a runner takes one. The others fade with it.
class TakenStations
{
public:
    void Reset(int boxes, std::int32_t picked);
    bool Update(const Core::TrackProfile& profile, const Core::RunnerState& state); // whether any has changed
    [[nodiscard]] bool IsFaded(int box) const
    {
        const auto index = static_cast<std::size_t>(box);
        return index < _faded.size() && _faded[index];
    }

private:
    bool Unfade(int from);

    std::vector<bool> _faded;
    std::int32_t _picked = 0;
};
}
