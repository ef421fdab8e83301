#include "Services/Backend/LocalAccountService.h"

#include "Base/Crypto.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
std::string LocalAccountService::Id() const
{
    return SaveService::State().AccountId;
}
std::int32_t LocalAccountService::Provider() const
{
    return SaveService::State().AccountProvider;
}

void LocalAccountService::SignIn()
{
    Core::Meta::MetaState& state = SaveService::State();
    if (!state.AccountId.empty())
        return;
    state.AccountId = Crypto::RandomId();
    state.AccountProvider = 0;
    SaveService::Save();
    GameLog::Info("Hesap: yerel kimlik olusturuldu, arkadas kodu " + FriendCode());
    _changed();
}
}
