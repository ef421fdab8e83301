#pragma once

#include <cstdint>
#include <string>

#include "Base/Event.h"
#include "Core/Social/FriendCode.h"

namespace Tornik::Services::Backend
{
// The player's account as the rest of the game sees it.
class IAccountService
{
public:
    virtual ~IAccountService() = default;

    [[nodiscard]] virtual std::string Id() const = 0; // empty when none is known
    [[nodiscard]] std::string FriendCode() const { return Core::Social::FriendCode::FromId(Id()); }
    [[nodiscard]] virtual std::int32_t Provider() const = 0;
    [[nodiscard]] virtual bool SignedIn() const = 0;
    virtual Event<>& Changed() = 0;
    virtual void SignIn() = 0;
};
}
