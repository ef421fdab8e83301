#pragma once

#include <memory>

#include "Services/Backend/IAccountService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// The account of the backend's session. The save remembers it for when there is no network.
class NakamaAccountService final : public IAccountService, public std::enable_shared_from_this<NakamaAccountService>
{
public:
    explicit NakamaAccountService(std::shared_ptr<PlatformSession> session);

    [[nodiscard]] std::string Id() const override;
    [[nodiscard]] std::int32_t Provider() const override;
    [[nodiscard]] bool SignedIn() const override { return !_session->UserId().empty(); }
    Event<>& Changed() override { return _changed; }
    void SignIn() override { SignInAsync().Forget(); }

private:
    Task<> SignInAsync();
    void Announce();

    const std::shared_ptr<PlatformSession> _session;
    std::string _announced; // the user that the others know of
    Event<> _changed;
    Subscription _accountChanged;
    Subscription _signedIn;
};
}
