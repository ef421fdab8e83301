#pragma once

#include <string>
#include <string_view>

#include "Base/Task.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/Backend/PlatformSettings.h"
#include "Services/Backend/SessionToken.h"

namespace Tornik::Services::Backend
{
// The backend's address and the form of its messages. What it refuses raises BackendError, an answer that makes no
// sense FormatError, and none at all NetError.
class GameServer
{
public:
    static constexpr double TimeoutSeconds = 12;

    explicit GameServer(PlatformSettings settings) : _settings(std::move(settings)) {}

    [[nodiscard]] Task<SessionToken> SignIn(std::string deviceId) const; // makes the account when there is none
    [[nodiscard]] Task<SessionToken> Renew(std::string renewal) const;

    // `target` is the path with its query. The answer is one object.
    [[nodiscard]] Task<Core::Meta::MiniJson::Value> Ask(std::string method, std::string target, std::string body,
                                                        std::string authorization) const;
    [[nodiscard]] Task<Core::Meta::MiniJson::Value> AskAs(SessionToken token, std::string method, std::string target,
                                                          std::string body = {}) const;

    [[nodiscard]] std::string Address() const; // "https://host:443"
    [[nodiscard]] std::string SocketAddress(const SessionToken& token) const;

private:
    [[nodiscard]] Task<SessionToken> Authenticate(std::string target, std::string body) const;

    PlatformSettings _settings;
};
}
