/*
 * Asks the backend whether a user or a stored object is there, and keeps "no" apart from "no
 * answer". Both questions go through Ask, which turns a missing session, an empty user id or an
 * exception into nullopt.
 */
#include "Services/Backend/PlatformProbe.h"

#include "Services/GameLog.h"

namespace Tornik::Services::Backend
{
namespace
{
// Session and question are held by value, so both outlive the wait although the question gets a
// mere reference to the session.
template <typename Question>
Task<std::optional<bool>> Ask(std::shared_ptr<PlatformSession> session, std::string userId, const char* what,
                              Question question)
{
    if (!session || userId.empty())
        co_return std::nullopt;
    try
    {
        const bool isThere = co_await question(*session, userId);
        co_return isThere;
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("PlatformProbe: ") + what + " sorulamadi: " + error.what());
    }
    co_return std::nullopt;
}

// A coroutine of its own with its strings by value, so they last until the read is done.
Task<bool> HasObject(PlatformSession& session, std::string userId, std::string collection, std::string key)
{
    const auto object = co_await session.ReadStorageOf(std::move(userId), std::move(collection), std::move(key));
    co_return object.has_value();
}
}

Task<std::optional<bool>> PlatformProbe::UserExists(std::shared_ptr<PlatformSession> session, std::string userId)
{
    return Ask(std::move(session), std::move(userId), "hesap",
               [](PlatformSession& backend, std::string user) { return backend.HasUser(std::move(user)); });
}

Task<std::optional<bool>> PlatformProbe::ObjectExists(std::shared_ptr<PlatformSession> session, std::string collection,
                                                      std::string key, std::string userId)
{
    // The lambda passes copies of collection and key on to HasObject, and user is moved as it is
    // needed just once.
    return Ask(std::move(session), std::move(userId), "nesne",
               [collection = std::move(collection), key = std::move(key)](PlatformSession& backend, std::string user)
               { return HasObject(backend, std::move(user), collection, key); });
}
}
