#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Base/Errors.h"
#include "Base/Event.h"
#include "Base/Task.h"

namespace Tornik::Services::Platform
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

// The signed-in player's session with the backend, as far as storage needs it.
class PlatformSession
{
public:
    virtual ~PlatformSession() = default;

    [[nodiscard]] virtual std::string UserId() const = 0; // empty without a session
    virtual Event<>& AccountChanged() = 0;
    virtual Task<bool> EnsureSignedIn() = 0;
    virtual void Note(const std::exception& error) = 0; // drops a session that the backend refuses

    // Objects of the signed-in player; both raise BackendError.
    virtual Task<std::optional<StorageObject>> ReadStorage(std::string collection, std::string key) = 0;
    virtual Task<> WriteStorage(std::string collection, std::string key, std::string value, std::int32_t readPermission,
                                std::int32_t writePermission, std::string version) = 0;
};
}
