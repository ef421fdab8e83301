#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/Backend/PlatformSettings.h"
#include "Services/Net/IRoomChannel.h"
#include "WireServer.h"

namespace Tornik::Tests
{
// The backend as the game meets it on the wire: accounts, sessions, stored objects, sockets with presence and
// notifications. The game's own functions, friends and rooms are answered by whoever makes it.
class TestBackend
{
public:
    using Request = WireServer::Request;
    using Answer = WireServer::Answer;
    // What a function of the game answers, or a refusal with the text as its message.
    struct Reply
    {
        std::string Text;
        bool IsRefused = false;
        std::int32_t Status = 400; // of a refusal
    };
    using Function = std::function<std::optional<Reply>(const std::string& user, const std::string& id,
                                                        const std::string& body)>; // none: no such function

    // What befalls a request that is done all the same.
    struct Mishap
    {
        bool ComesTwice = false; // and is done twice
        bool IsAnswerLost = false;
        double LateSeconds = 0; // the answer
    };
    using Mishaps = std::function<Mishap(const Request&)>;
    // So many percent of all requests come twice, or their answer is lost, or up to half a minute late.
    [[nodiscard]] static Mishaps BadLine(std::int32_t percent, std::uint32_t seed);

    using RoomsOf = std::function<std::shared_ptr<Services::Net::IRoomChannel>(const std::string& user)>;
    enum class FriendAct : std::uint8_t
    {
        Add,
        Delete,
        Block
    };

    explicit TestBackend(Function function, RoomsOf rooms = {});

    [[nodiscard]] Services::Backend::PlatformSettings Settings() const;
    void Poll() { _server.Poll(); }
    void Hold(bool holds) { _server.Holds = holds; }

    // One that isn't stored reaches only who is there.
    void Notify(const std::string& user, std::int32_t code, const std::string& sender, const std::string& content,
                bool isStored = true);
    void Put(const std::string& user, const std::string& collection, const std::string& key, const std::string& value);
    void CutSockets();                       // without a word
    void SendToAll(const std::string& text); // whatever it is
    [[nodiscard]] std::size_t Waiting(const std::string& user) { return _notifications[user].size(); }

    void EndSessions() { _tokens.clear(); } // they are refused from now on
    void EndRenewals() { _renewals.clear(); }
    void Delete(const std::string& user);     // with all that is stored for them
    void DeleteAccounts() { _users.clear(); } // who signs in again is somebody else
    [[nodiscard]] int Count(std::string_view path) const;

    std::function<std::optional<Answer>(const Request&)> Fault; // in place of an answer
    Mishaps Befalls;
    std::function<void(FriendAct act, const std::string& user, const std::string& other)> Befriend;
    std::vector<std::string> Asked; // methods and paths
    std::vector<std::string> Heard; // on sockets
    std::string Ignored;            // a word; what is said on sockets with it gets no answer
    std::int64_t TokenSeconds = 60; // as a backend has it that nobody has set up otherwise, and so the next
    std::int64_t RenewalSeconds = 3600;
    std::int64_t ClockOffMs = 0; // against the machine's

    static constexpr std::size_t MaxMessage = 4096; // bytes; whoever sends a longer one is put out

private:
    using Value = Core::Meta::MiniJson::Value;
    struct Session
    {
        std::string User;
        std::int64_t Ends = 0; // Unix seconds
    };

    [[nodiscard]] static Answer Refuse(int status, int code, const std::string& message);
    [[nodiscard]] std::int64_t UnixNow() const;
    [[nodiscard]] bool IsThere(const std::string& user) const;
    [[nodiscard]] std::string Issue(std::map<std::string, Session>& into, const std::string& user,
                                    std::int64_t seconds);
    [[nodiscard]] Answer Serve(const Request& request);
    [[nodiscard]] Answer Authenticate(const Request& request);
    [[nodiscard]] Answer Call(const std::string& user, const Request& request);
    [[nodiscard]] Answer ReadObjects(const Value& body) const;
    [[nodiscard]] Answer WriteObjects(const std::string& user, const Value& body);

    struct Visitor
    {
        std::shared_ptr<WireServer::Line> Line;
        std::string User;
        std::string Session;
        std::string Status;
        std::set<std::string> Follows;
        std::shared_ptr<Services::Net::IRoomChannel> Rooms; // none before the first
        std::vector<Subscription> Subscriptions;

        [[nodiscard]] std::string Presence() const;
    };
    struct Notice
    {
        std::string Id;
        std::string Json;
    };
    [[nodiscard]] Answer ListNotices(const std::string& user, const std::string& query);
    void Welcome(const Request& request, const std::shared_ptr<WireServer::Line>& line);
    void Farewell(const Visitor& visitor);
    void Hear(Visitor& visitor, const std::string& text);
    void Join(Visitor& visitor, const std::string& cid, const Value& wish);
    void ShowPresence(const std::string& user, const std::string& joins, const std::string& leaves);

    struct Object
    {
        std::string Value;
        std::int32_t Version = 0;
        std::int64_t WrittenAtMs = 0;
    };

    Function _function;
    std::map<std::string, std::string> _users; // by device id
    std::map<std::string, Session> _tokens;
    std::map<std::string, Session> _renewals;
    std::map<std::string, Object> _objects;                    // by user, collection and key
    std::map<std::string, std::vector<Notice>> _notifications; // stored, by user
    RoomsOf _rooms;
    WireServer _server;
    std::list<Visitor> _visitors; // whose lines end before their server
    std::int32_t _ids = 0;
};
}
