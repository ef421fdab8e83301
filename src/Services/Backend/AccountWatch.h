#pragma once

#include <cstdint>

#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Whether an answer is still for the player who is signed in: whoever asks notes Current before, and compares after.
class AccountWatch
{
public:
    explicit AccountWatch(PlatformSession& session)
        : _changed(session.AccountChanged().Subscribe([this] { ++_current; }))
    {
    }
    AccountWatch(const AccountWatch&) = delete;
    AccountWatch& operator=(const AccountWatch&) = delete;

    [[nodiscard]] std::int32_t Current() const { return _current; }

private:
    std::int32_t _current = 0; // counts up with every change
    Subscription _changed;
};
}
