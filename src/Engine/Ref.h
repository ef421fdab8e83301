#pragma once

#include <concepts>
#include <memory>

namespace Tornik
{
// Points at something that others own and reads as none once that is gone. Whoever keeps an object for longer than a
// call keeps a Ref. Works for all that is made by make_shared and derives from enable_shared_from_this.
template <typename T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <std::convertible_to<T*> From>
    Ref(From target) : _target(target)
    {
        if (target)
            _alive = target->weak_from_this();
    }

    [[nodiscard]] T* Get() const { return _alive.expired() ? nullptr : _target; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    bool operator==(const T* other) const { return Get() == other; }

private:
    std::weak_ptr<const void> _alive;
    T* _target = nullptr;
};
}
