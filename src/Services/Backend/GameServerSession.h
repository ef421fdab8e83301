#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "Base/Files.h"
#include "Base/Records.h"
#include "Services/Backend/GameServer.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Signs this device in, and renews the session when it ends. What proves who the player is lies in one file, and what
// signs them in anew in a copy beside it. Only the user can read either, and nothing of them is ever logged.
class GameServerSession final : public PlatformSession, public std::enable_shared_from_this<GameServerSession>
{
public:
    static constexpr const char* FileName = "platform-account.json";

    explicit GameServerSession(const PlatformSettings& settings);

    [[nodiscard]] std::string UserId() const override { return _userId; }
    Task<bool> EnsureSignedIn() override;
    void StartOver() override;

    Task<CallReply> Call(std::string id, std::string payload, bool isQuiet = false) override;

    Task<std::optional<StorageObject>> ReadStorage(std::string collection, std::string key) override;
    Task<> WriteStorage(std::string collection, std::string key, std::string value, std::int32_t readPermission,
                        std::int32_t writePermission, std::string version) override;
    Task<std::optional<StorageObject>> ReadStorageOf(std::string userId, std::string collection,
                                                     std::string key) override;
    Task<> AddFriend(std::string userId) override;
    Task<> DeleteFriend(std::string userId) override;
    Task<> BlockFriend(std::string userId) override;
    Task<NotificationList> ListNotifications(std::int32_t limit, std::string cursor) override;
    Task<> DeleteNotifications(std::vector<std::string> ids) override;
    Task<bool> HasUser(std::string userId) override;
    Task<> Connect(std::shared_ptr<GameServerSocket> socket) override;
    Task<Access> GetAccess(std::string refusedToken) override;

private:
    using TokenRef = std::shared_ptr<const SessionToken>; // null without a session
    using Value = Core::Meta::MiniJson::Value;

    struct AccountFile
    {
        std::string DeviceId; // whoever knows it is this player; empty when it can't be read just now
        std::string Token;
        std::string Refresh;

        static constexpr auto Fields()
        {
            return std::tuple{Field("DeviceId", &AccountFile::DeviceId), Field("Token", &AccountFile::Token),
                              Field("Refresh", &AccountFile::Refresh)};
        }
    };

    void ReadAccount();
    [[nodiscard]] static Files::Kept ReadAccount(const std::string& path, AccountFile& account);
    void NewAccount();
    void WriteAccount();
    void Take(SessionToken token);
    void Drop(const TokenRef& refused);

    [[nodiscard]] bool EndsWithin(std::int64_t seconds) const;
    [[nodiscard]] bool CanRenew() const;
    Task<bool> SignIn();
    Task<bool> Renew(); // shared by all who wait for it; false when only signing in helps
    Task<bool> TryRenew();
    Task<TokenRef> FreshToken(); // null when nobody can be signed in

    // None when nobody is signed in, or another player than at the time of asking.
    Task<std::optional<Value>> AsPlayer(std::function<Task<Value>(const SessionToken& token)> ask);
    Task<std::optional<Value>> TryAsk(std::string method, std::string target, std::string body);
    Task<Value> Ask(std::string method, std::string target, std::string body = {});

    const GameServer _server;
    const std::string _path;
    const std::string _copyPath;
    AccountFile _account;
    std::string _copied;       // the device id that the copy has
    bool _isUnwritten = false; // the disk didn't take it, or has another player's copy
    std::string _userId;       // stays the player's when a token ends
    TokenRef _token;
    bool _isClockOff = false;       // the token had ended when it came, by this device's clock
    bool _isRenewalRefused = false; // of this token
    std::int64_t _tooLate = 60;     // seconds before its end, from which on it isn't used any more
    std::int64_t _renewFrom = 300;  // and from which on it is renewed on the way
    std::optional<Task<bool>> _signIn;
    std::optional<Task<bool>> _renewal;
    std::int32_t _player = 0; // counts up with every other one
};
}
