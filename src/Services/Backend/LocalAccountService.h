#pragma once

#include "Services/Backend/IAccountService.h"

namespace Tornik::Services::Backend
{
// Without a backend the device makes up an account, once.
class LocalAccountService final : public IAccountService
{
public:
    [[nodiscard]] std::string Id() const override;
    [[nodiscard]] std::int32_t Provider() const override;
    [[nodiscard]] bool SignedIn() const override { return !Id().empty(); }
    Event<>& Changed() override { return _changed; }
    void SignIn() override;

private:
    Event<> _changed;
};
}
