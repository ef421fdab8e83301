#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Errors.h"
#include "Base/Event.h"
#include "Base/Task.h"
#include "Services/Backend/Notification.h"

namespace Tornik::Services::Backend
{
// The backend refused a call.
class BackendError : public Error
{
public:
    BackendError(std::int64_t httpStatus, std::int32_t grpcStatus, const std::string& message)
        : Error(message), HttpStatus(httpStatus), GrpcStatus(grpcStatus)
    {
    }
    const std::int64_t HttpStatus;
    const std::int32_t GrpcStatus;
};

struct StorageObject
{
    std::string Value; // JSON
    std::string Version;
    std::string UpdateTime; // date and time with its offset
};

struct NotificationList
{
    std::vector<Notification> Notifications;
    std::string Cursor; // where the next page begins
};

// What came of a remote call.
struct CallReply
{
    std::int32_t Status = 0; // 200: done. 0: no session or no answer. Anything else: the backend refused with it.
    std::string Payload;     // JSON; only when done
    std::string Error;       // the backend's words; only when it refused

    [[nodiscard]] bool Ok() const { return Status == 200; }
    [[nodiscard]] bool IsUnknown() const { return Status == 404; } // asking again is no use before the next connection
};

class GameServerSocket;

// The player's session with the backend. Whoever asks for something just asks: the session signs in when need be, asks
// once more when the backend doesn't take its token any longer, and neither sends nor answers for another player what
// one wanted. Such a question ends as one that got no answer.
class PlatformSession
{
public:
    virtual ~PlatformSession() = default;

    [[nodiscard]] virtual std::string UserId() const = 0; // empty before the first session
    virtual Task<bool> EnsureSignedIn() = 0;              // for who wants no more than that
    virtual void StartOver() = 0;                         // as a new player: this one is gone

    // Calls one of the game's own functions there. Never raises; a quiet call logs no failure.
    virtual Task<CallReply> Call(std::string id, std::string payload, bool isQuiet = false) = 0;

    // All that follows raises BackendError when it is refused, and another error without an answer.

    // Objects of the signed-in player.
    virtual Task<std::optional<StorageObject>> ReadStorage(std::string collection, std::string key) = 0;
    virtual Task<> WriteStorage(std::string collection, std::string key, std::string value, std::int32_t readPermission,
                                std::int32_t writePermission, std::string version) = 0;
    // What another player lets everybody read.
    virtual Task<std::optional<StorageObject>> ReadStorageOf(std::string userId, std::string collection,
                                                             std::string key) = 0;

    // Between the signed-in player and another.
    virtual Task<> AddFriend(std::string userId) = 0; // asks, or accepts who has asked
    virtual Task<> DeleteFriend(std::string userId) = 0;
    virtual Task<> BlockFriend(std::string userId) = 0;

    // What waits for the player; the first page without a cursor.
    virtual Task<NotificationList> ListNotifications(std::int32_t limit, std::string cursor) = 0;
    virtual Task<> DeleteNotifications(std::vector<std::string> ids) = 0;

    // For requests of a thread that can't wait for this one. Tokens end, so who sends for longer asks now and then, and
    // says which one the backend didn't take any more.
    struct Access
    {
        std::string Address; // "https://host:443"
        std::string Token;   // empty when nobody is signed in, or another player than at the time of asking
    };
    virtual Task<Access> GetAccess(std::string refusedToken = {}) = 0;

    virtual Task<bool> HasUser(std::string userId) = 0;
    virtual Task<> Connect(std::shared_ptr<GameServerSocket> socket) = 0;

    Event<>& AccountChanged() { return _accountChanged; } // another player is signed in now, or nobody yet
    Event<>& SignedIn() { return _signedIn; }             // anew; a session from the last run says nothing
    // A function of the game refused: its id, and the backend's words.
    Event<const std::string&, const std::string&>& Refused() { return _refused; }

private:
    Event<> _accountChanged;
    Event<> _signedIn;
    Event<const std::string&, const std::string&> _refused;
};
}
