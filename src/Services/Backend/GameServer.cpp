#include "Services/Backend/GameServer.h"

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/Url.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;
using MiniJson::Value;

Task<Value> GameServer::Ask(std::string method, std::string target, std::string body, std::string authorization) const
{
    Http::Request request;
    request.Url = Address() + target;
    request.Method = std::move(method);
    request.Headers = {{"Content-Type", "application/json"}, {"Authorization", std::move(authorization)}};
    request.Body = std::move(body);
    request.Seconds = TimeoutSeconds;
    const Http::Response response = co_await Http::Send(std::move(request));
    Value answer = MiniJson::ParseObject(response.Body);
    if (response.Status != 200)
    {
        const std::string message = MiniJson::Str(answer, "message");
        throw BackendError(response.Status, MiniJson::Int(answer, "code", 0),
                           message.empty() ? Format("HTTP {0}", response.Status) : message);
    }
    if (!answer.IsObject())
        throw FormatError("the answer is unreadable");
    co_return answer;
}

Task<Value> GameServer::AskAs(SessionToken token, std::string method, std::string target, std::string body) const
{
    return Ask(std::move(method), std::move(target), std::move(body), "Bearer " + token.Text);
}

Task<SessionToken> GameServer::Authenticate(std::string target, std::string body) const
{
    const std::string basic = "Basic " + Crypto::Base64(Crypto::Bytes(_settings.ServerKey + ":"));
    const Value answer = co_await Ask("POST", std::move(target), std::move(body), basic);
    SessionToken token = SessionToken::Read(MiniJson::Str(answer, "token"), MiniJson::Str(answer, "refresh_token"));
    token.IsNewAccount = answer["created"].IsTrue();
    co_return token;
}

Task<SessionToken> GameServer::SignIn(std::string deviceId) const
{
    return Authenticate("/v2/account/authenticate/device?create=true", MiniJson::Body().Add("id", deviceId));
}
Task<SessionToken> GameServer::Renew(std::string renewal) const
{
    return Authenticate("/v2/account/session/refresh", MiniJson::Body().Add("token", renewal));
}

std::string GameServer::Address() const
{
    return Format("{0}://{1}:{2}", _settings.Scheme, _settings.Host, _settings.Port);
}
std::string GameServer::SocketAddress(const SessionToken& token) const
{
    return Format("{0}://{1}:{2}/ws?lang=en&status=true&token={3}", _settings.Scheme == "http" ? "ws" : "wss",
                  _settings.Host, _settings.Port, Url::Escape(token.Text));
}
}
