#pragma once

#include <cstdint>

namespace Tornik::Core
{
// An input source that remembers anything from tick to tick has this too, so that a race can be rolled back.
class IRollbackState
{
public:
    virtual ~IRollbackState() = default;

    [[nodiscard]] virtual std::int32_t StateSize() const = 0; // in words; the same for a whole race
    virtual void SaveState(std::uint32_t* words) const = 0;
    virtual void LoadState(const std::uint32_t* words) = 0;
};
}
