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
// What a runner has had gives it nothing more, also when it is thrown back behind it: the box fades, and the others
// that are offered at the same place with it.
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
