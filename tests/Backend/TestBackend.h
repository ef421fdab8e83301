#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"
#include "Services/Platform/PlatformSettings.h"
#include "WireServer.h"

namespace Tornik::Tests
{
// The backend as the game meets it on the wire: accounts, sessions, stored objects and the game's own functions, which
// the test answers.
class TestBackend
{
public:
    using Request = WireServer::Request;
    using Answer = WireServer::Answer;
    // What a function of the game answers, or a refusal: status 400 with the text as its message.
    struct Reply
    {
        std::string Text;
        bool IsRefused = false;
    };
    using Function = std::function<std::optional<Reply>(const std::string& user, const std::string& id,
                                                        const std::string& body)>; // none: no such function

    explicit TestBackend(Function function);

    [[nodiscard]] Services::Platform::PlatformSettings Settings() const;
    void Poll() { _server.Poll(); }
    void Hold(bool holds) { _server.Holds = holds; }

    void EndSessions() { _tokens.clear(); } // they are refused from now on
    void EndRenewals() { _renewals.clear(); }
    void ForgetDevices() { _users.clear(); } // who signs in again is somebody else
    [[nodiscard]] int Count(std::string_view path) const;

    std::function<std::optional<Answer>(const Request&)> Fault; // in place of an answer
    std::vector<std::string> Asked;                             // methods and paths
    std::int64_t TokenSeconds = 7200;
    std::int64_t RenewalSeconds = 7 * 86400;
    std::int64_t ClockOffMs = 0; // against the machine's

private:
    using Value = Core::Meta::MiniJson::Value;
    struct Session
    {
        std::string User;
        std::int64_t Ends = 0; // Unix seconds
    };

    [[nodiscard]] static Answer Refuse(int status, int code, const std::string& message);
    [[nodiscard]] std::int64_t UnixNow() const;
    [[nodiscard]] std::string Issue(std::map<std::string, Session>& into, const std::string& user,
                                    std::int64_t seconds);
    [[nodiscard]] Answer Serve(const Request& request);
    [[nodiscard]] Answer Authenticate(const Request& request);
    [[nodiscard]] Answer Call(const std::string& user, const Request& request);
    [[nodiscard]] Answer ReadObjects(const Value& body) const;
    [[nodiscard]] Answer WriteObjects(const std::string& user, const Value& body);

    struct Object
    {
        std::string Value;
        std::int32_t Version = 0;
    };

    Function _function;
    std::map<std::string, std::string> _users; // by device id
    std::map<std::string, Session> _tokens;
    std::map<std::string, Session> _renewals;
    std::map<std::string, Object> _objects; // by user, collection and key
    std::int32_t _ids = 0;
    WireServer _server;
};
}
