#include "Services/Backend/GameServerSession.h"

#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/Url.h"
#include "Services/Backend/GameServerSocket.h"
#include "Services/Diag/FieldReports.h"
#include "Services/GameLog.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;
using Diag::FieldReports;
using MiniJson::Value;

namespace
{
constexpr std::int64_t TooLate = 60;    // seconds: a session that ends sooner isn't used any more
constexpr std::int64_t RenewFrom = 300; // and one that ends sooner is renewed on the way

std::int64_t UnixNow()
{
    return Dates::NowMs() / 1000;
}

bool IsUnauthorized(const std::exception& error)
{
    const auto* refusal = dynamic_cast<const BackendError*>(&error);
    return refusal && refusal->HttpStatus == 401;
}
}

GameServerSession::GameServerSession(const PlatformSettings& settings)
    : _server(settings), _path(Files::Join(Device::PersistentDataFolder(), FileName))
{
    ReadAccount();
    if (_account.Token.empty())
        return;
    try
    {
        _token = std::make_shared<const SessionToken>(SessionToken::Read(_account.Token, _account.Refresh));
        _lastUserId = _token->UserId;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("Platform: kayitli oturum okunamadi: ") + error.what());
    }
}

// A file that can't be read may still be mended by hand, and with it the account.
void GameServerSession::ReadAccount()
{
    try
    {
        const auto text = Files::TryReadText(_path);
        if (text)
            FromJson(*text, _account);
        if (!_account.DeviceId.empty())
            return;
        if (text)
            throw FormatError("no device id");
    }
    catch (const Error& error)
    {
        // Of its text nothing is said: all of it is secret.
        const bool isText = dynamic_cast<const FormatError*>(&error) != nullptr;
        GameLog::Warn(std::string("Platform: hesap dosyasi okunamadi: ") + (isText ? "damaged" : error.what()));
        TryOrWarn("Platform: hesap dosyasi kenara alinamadi", [&] { Files::SetAside(_path); });
    }
    NewAccount();
}

void GameServerSession::NewAccount()
{
    _account = {};
    _account.DeviceId = Crypto::RandomId();
    WriteAccount();
}

void GameServerSession::WriteAccount()
{
    _account.Token = _token ? _token->Text : std::string();
    _account.Refresh = _token ? _token->Renewal : std::string();
    TryOrWarn("Platform: hesap dosyasi yazilamadi", [&] { Files::Replace(_path, ToJson(_account)); });
}

// A token holds when it comes, whatever the device's clock says; from then on only the backend knows when it ends.
void GameServerSession::Take(SessionToken token)
{
    _token = std::make_shared<const SessionToken>(std::move(token));
    _isClockOff = _token->Ends <= UnixNow() + RenewFrom;
    _lastUserId = _token->UserId;
    WriteAccount();
}

bool GameServerSession::EndsWithin(std::int64_t seconds) const
{
    return !_isClockOff && _token->Ends <= UnixNow() + seconds;
}
bool GameServerSession::CanRenew() const
{
    return !_token->Renewal.empty() && _token->RenewalEnds > UnixNow() + TooLate;
}

Task<bool> GameServerSession::EnsureSignedIn()
{
    if (_token && !EndsWithin(TooLate) && (!EndsWithin(RenewFrom) || CanRenew()))
        co_return true;
    if (!_signIn || _signIn->IsDone())
        _signIn = SignIn();
    const Task<bool> signIn = *_signIn; // the next one may take its place meanwhile
    co_return co_await signIn;
}

Task<bool> GameServerSession::Renew()
{
    if (!_renewal || _renewal->IsDone())
        _renewal = TryRenew();
    return *_renewal;
}

Task<bool> GameServerSession::TryRenew()
{
    const auto self = shared_from_this();
    const std::int32_t generation = _generation;
    try
    {
        SessionToken renewed = co_await _server.Renew(_token->Renewal);
        if (generation == _generation)
            Take(std::move(renewed));
        co_return true;
    }
    catch (const BackendError& error)
    {
        if (!IsUnauthorized(error))
            throw;
        FieldReports::Crumb("platform: yenileme reddedildi, yeniden giris");
    }
    co_return false;
}

Task<bool> GameServerSession::SignIn()
{
    const auto self = shared_from_this();
    const std::int32_t generation = _generation;
    bool isOtherPlayer = false;
    try
    {
        bool isRenewed = false;
        if (_token && CanRenew())
            isRenewed = co_await Renew();
        if (!isRenewed && generation == _generation)
        {
            SessionToken token = co_await _server.SignIn(_account.DeviceId);
            if (generation == _generation)
            {
                isOtherPlayer = !_lastUserId.empty() && _lastUserId != token.UserId;
                if (token.IsNewAccount)
                    FieldReports::Crumb("platform: yeni hesap acildi");
                Take(std::move(token));
            }
        }
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Platform: giris olmadi: ") + error.what());
        co_return false;
    }
    if (generation != _generation)
        co_return false;
    if (isOtherPlayer)
        AccountChanged()();
    SignedIn()();
    co_return true;
}

// Without a new token the old one still does for as long as it holds.
Task<GameServerSession::TokenRef> GameServerSession::TokenForCall()
{
    const TokenRef token = _token;
    if (!token)
        throw InvalidOperationError("not signed in");
    if (!EndsWithin(RenewFrom) || !CanRenew())
        co_return token;
    try
    {
        (void)co_await Renew();
    }
    catch (const std::exception& error)
    {
        GameLog::Info(std::string("Platform: oturum yenilenemedi: ") + error.what());
    }
    co_return _token ? _token : token;
}

Task<CallReply> GameServerSession::Call(std::string id, std::string payload, bool isQuiet)
{
    const auto self = shared_from_this();
    std::string user = _lastUserId;
    CallReply reply;
    for (int attempt = 0; attempt < 2; ++attempt)
    {
        const bool isSignedIn = co_await EnsureSignedIn();
        const bool isOther = !user.empty() && user != UserId(); // what one player wanted to say isn't sent for another
        if (!isSignedIn || (isOther && attempt == 0))
            co_return CallReply{};
        if (isOther)
            break;
        TokenRef used = _token;
        user = UserId();
        try
        {
            used = co_await TokenForCall();
            const Value answer = co_await _server.AskAs(*used, "POST", "/v2/rpc/" + id, MiniJson::Quote(payload));
            co_return CallReply{200, MiniJson::Str(answer, "payload"), {}};
        }
        catch (const BackendError& error)
        {
            reply = {static_cast<std::int32_t>(error.HttpStatus), {}, error.what()};
            Note(error, used);
            if (reply.Status != 401)
                break;
        }
        catch (const std::exception& error)
        {
            if (!isQuiet)
                GameLog::Warn(Format("Platform: {0} olmadi: {1}", id, error.what()));
            co_return CallReply{};
        }
    }
    if (!isQuiet)
        GameLog::Warn(Format("Platform: {0} reddedildi ({1}): {2}", id, reply.Status, reply.Error));
    Refused()(id, reply.Error);
    co_return reply;
}

void GameServerSession::Note(const std::exception& error, const TokenRef& used)
{
    if (!IsUnauthorized(error) || !_token || used != _token)
        return;
    GameLog::Warn("Platform: oturum sunucuda gecersiz, yeniden girilecek");
    _token.reset();
    WriteAccount();
}

void GameServerSession::StartOver()
{
    ++_generation;
    _token.reset();
    _lastUserId.clear();
    _signIn.reset();
    _renewal.reset();
    std::vector<std::string> files = Files::FindSetAside(_path);
    files.push_back(_path);
    for (const std::string& path : files)
        TryOrWarn("Platform: hesap dosyasi silinemedi", [&] { Files::Delete(path); });
    NewAccount();
    AccountChanged()();
}

Task<Value> GameServerSession::Ask(std::string method, std::string target, std::string body)
{
    const auto self = shared_from_this();
    const TokenRef token = co_await TokenForCall();
    co_return co_await _server.AskAs(*token, std::move(method), std::move(target), std::move(body));
}

Task<std::optional<StorageObject>> GameServerSession::ReadStorageOf(std::string userId, std::string collection,
                                                                    std::string key)
{
    const MiniJson::Body object = MiniJson::Body().Add("collection", collection).Add("key", key).Add("user_id", userId);
    const Value answer =
        co_await Ask("POST", "/v2/storage", MiniJson::Body().AddRaw("object_ids", "[" + std::string(object) + "]"));
    const auto& found = answer["objects"].Items();
    if (found.empty())
        co_return std::nullopt;
    co_return StorageObject{MiniJson::Str(found[0], "value"), MiniJson::Str(found[0], "version"),
                            MiniJson::Str(found[0], "update_time")};
}
Task<std::optional<StorageObject>> GameServerSession::ReadStorage(std::string collection, std::string key)
{
    return ReadStorageOf(UserId(), std::move(collection), std::move(key));
}

Task<> GameServerSession::WriteStorage(std::string collection, std::string key, std::string value,
                                       std::int32_t readPermission, std::int32_t writePermission, std::string version)
{
    const MiniJson::Body object = MiniJson::Body()
                                      .Add("collection", collection)
                                      .Add("key", key)
                                      .Add("value", value)
                                      .Add("permission_read", readPermission)
                                      .Add("permission_write", writePermission)
                                      .Add("version", version);
    co_await Ask("PUT", "/v2/storage", MiniJson::Body().AddRaw("objects", "[" + std::string(object) + "]"));
}

Task<> GameServerSession::AddFriend(std::string userId)
{
    co_await Ask("POST", "/v2/friend?ids=" + Url::Escape(userId));
}
Task<> GameServerSession::DeleteFriend(std::string userId)
{
    co_await Ask("DELETE", "/v2/friend?ids=" + Url::Escape(userId));
}
Task<> GameServerSession::BlockFriend(std::string userId)
{
    co_await Ask("POST", "/v2/friend/block?ids=" + Url::Escape(userId));
}
Task<> GameServerSession::DeleteNotification(std::string id)
{
    co_await Ask("DELETE", "/v2/notification?ids=" + Url::Escape(id));
}

Task<NotificationList> GameServerSession::ListNotifications(std::int32_t limit, std::string cursor)
{
    const std::string after = cursor.empty() ? "" : "&cacheable_cursor=" + Url::Escape(cursor);
    const Value answer = co_await Ask("GET", Format("/v2/notification?limit={0}{1}", limit, after));
    NotificationList list;
    for (const Value& raw : answer["notifications"].Items())
        list.Notifications.push_back(GameServerSocket::ReadNotification(raw));
    list.Cursor = MiniJson::Str(answer, "cacheable_cursor");
    co_return list;
}

Task<bool> GameServerSession::HasUser(std::string userId)
{
    const Value answer = co_await Ask("GET", "/v2/user?ids=" + Url::Escape(userId));
    co_return std::ranges::any_of(answer["users"].Items(),
                                  [&](const Value& user) { return MiniJson::Str(user, "id") == userId; });
}

Task<std::string> GameServerSession::SocketAddress()
{
    const auto self = shared_from_this();
    const TokenRef token = co_await TokenForCall();
    co_return _server.SocketAddress(*token);
}
}
