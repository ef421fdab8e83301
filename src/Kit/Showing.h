#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace Tornik::UI
{
// One visit to a screen. Answers come later, when the screen may be gone or show something else: they are only for the
// visit that asked.
class Showing
{
public:
    void Begin() { _visit = std::make_shared<int>(); }
    void End() { _visit.reset(); }
    [[nodiscard]] bool IsOn() const { return _visit != nullptr; }

    // `act`, for an answer to what is asked now.
    template <typename T>
    [[nodiscard]] std::function<void(T)> Only(std::function<void(T)> act) const
    {
        return [visit = std::weak_ptr(_visit), act = std::move(act)](T answer)
        {
            if (!visit.expired())
                act(std::move(answer));
        };
    }

private:
    std::shared_ptr<int> _visit;
};
}
