/*
 * Stands in for a signed-in session whose calls all succeed at once without a network and bring
 * back nothing. Each asynchronous method is a coroutine that ends with its first statement, so
 * callers can await it as they would a real one. A test derives from it and overrides the calls it
 * is about.
 */
#pragma once

#include <optional>
#include <string>

#include "Services/Backend/PlatformSession.h"

namespace Tornik::Tests
{
// A backend that knows a player and nothing else. Tests override what they are about.
class EmptyBackend : public Services::Backend::PlatformSession
{
public:
    using CallReply = Services::Backend::CallReply;
    using StorageObject = Services::Backend::StorageObject;
    using Stored = std::optional<StorageObject>;

    [[nodiscard]] std::string UserId() const override { return "player"; }
    Task<bool> EnsureSignedIn() override { co_return true; }
    // Changes nothing: UserId stays "player" afterwards, so a test about a change of user has to
    // override both.
    void StartOver() override {}
    Task<CallReply> Call(std::string, std::string, bool) override { co_return CallReply{}; }
    Task<Stored> ReadStorage(std::string, std::string) override { co_return std::nullopt; }
    Task<> WriteStorage(std::string, std::string, std::string, std::int32_t, std::int32_t, std::string) override
    {
        // What is written is dropped. A later ReadStorage still finds nothing, unless a test
        // overrides the two together.
        co_return;
    }
    Task<Stored> ReadStorageOf(std::string, std::string, std::string) override { co_return std::nullopt; }
    Task<> AddFriend(std::string) override { co_return; }
    Task<> DeleteFriend(std::string) override { co_return; }
    Task<> BlockFriend(std::string) override { co_return; }
    Task<Access> GetAccess(std::string) override { co_return Access{}; }
    Task<Services::Backend::NotificationList> ListNotifications(std::int32_t, std::string) override
    {
        co_return Services::Backend::NotificationList{};
    }
    Task<> DeleteNotifications(std::vector<std::string>) override { co_return; }
    Task<bool> HasUser(std::string) override { co_return false; }
    Task<> Connect(std::shared_ptr<Services::Backend::GameServerSocket>) override { co_return; }
};
}
