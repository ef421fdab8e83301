#pragma once

#include "Services/Backend/NickRegistryBase.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
class NakamaNickRegistry final : public NickRegistryBase
{
public:
    explicit NakamaNickRegistry(std::shared_ptr<PlatformSession> session) : _session(std::move(session)) {}

    Task<NickCheck> Check(std::string nick) override { return Ask("nick_check", std::move(nick)); }
    Task<NickCheck> Reserve(std::string nick, std::string) override { return Ask("nick_claim", std::move(nick)); }
    // Reserves a nickname that was confirmed before the backend kept a list of them.
    Task<> EnsureClaimed();

private:
    Task<NickCheck> Ask(std::string id, std::string nick);
    Task<std::string> Result(std::string id, std::string nick); // the backend's word; empty without an answer

    const std::shared_ptr<PlatformSession> _session;
};
}
