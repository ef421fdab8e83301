#include "Services/Backend/NakamaAccountService.h"

#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
NakamaAccountService::NakamaAccountService(std::shared_ptr<PlatformSession> session) : _session(std::move(session))
{
    _accountChanged = _session->AccountChanged().Subscribe([this] { SignIn(); });
    _signedIn = _session->SignedIn().Subscribe([this] { Announce(); });
}

std::string NakamaAccountService::Id() const
{
    const std::string user = _session->UserId();
    return user.empty() ? SaveService::State().AccountId : user;
}
std::int32_t NakamaAccountService::Provider() const
{
    return SaveService::State().AccountProvider;
}

Task<> NakamaAccountService::SignInAsync()
{
    const auto self = shared_from_this();
    const bool isSignedIn = co_await _session->EnsureSignedIn();
    if (isSignedIn)
        Announce();
}

void NakamaAccountService::Announce()
{
    const std::string user = _session->UserId();
    if (user.empty() || user == _announced)
        return;
    _announced = user;
    Core::Meta::MetaState& state = SaveService::State();
    if (state.AccountId != user || state.AccountProvider != 0)
    {
        state.AccountId = user;
        state.AccountProvider = 0;
        SaveService::Save();
    }
    _changed();
}
}
