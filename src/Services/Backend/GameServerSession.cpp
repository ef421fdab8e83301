#include "Services/Backend/GameServerSession.h"

#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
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
constexpr std::int64_t RenewalMargin = 60; // seconds: what renews a token isn't used any more when it ends sooner

std::int64_t UnixNow()
{
    return Dates::NowMs() / 1000;
}

Task<Value> ConnectTo(std::shared_ptr<GameServerSocket> socket, std::string address)
{
    co_await socket->Connect(std::move(address));
    co_return Value();
}
}

GameServerSession::GameServerSession(const PlatformSettings& settings)
    : _server(settings), _path(Device::DataFile(FileName)), _copyPath(_path + ".last")
{
    ReadAccount();
    if (_account.Token.empty())
        return;
    try
    {
        _token = std::make_shared<const SessionToken>(SessionToken::Read(_account.Token, _account.Refresh));
        _userId = _token->UserId;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("Platform: kayitli oturum okunamadi: ") + error.what());
    }
}

// Without a device id this run stays offline: a new one would make the player somebody else for good.
void GameServerSession::ReadAccount()
{
    using Files::Kept;
    AccountFile copy;
    const Kept file = ReadAccount(_path, _account);
    const Kept copied = ReadAccount(_copyPath, copy);
    _copied = copy.DeviceId;
    if (file == Kept::Used)
        _isUnwritten = _copied != _account.DeviceId; // or whoever was here before comes back when this one is damaged
    else if (file != Kept::Unread && copied == Kept::Used)
        _account = std::move(copy);
    else if (file != Kept::Unread && copied != Kept::Unread)
        NewAccount();
}

Files::Kept GameServerSession::ReadAccount(const std::string& path, AccountFile& account)
{
    const auto file = Files::UseKept(path,
                                     [&account](const std::string& text)
                                     {
                                         AccountFile read;
                                         FromJson(text, read);
                                         if (read.DeviceId.empty())
                                             throw FormatError("no device id");
                                         account = std::move(read);
                                     });
    const bool isDamaged = file.Is == Files::Kept::Damaged; // of its text nothing is said: all of it is secret
    if (!file.Error.empty())
        GameLog::Warn("Platform: hesap dosyasi okunamadi: " + (isDamaged ? "damaged" : file.Error));
    return file.Is;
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
    _isUnwritten = !TryOrWarn("Platform: hesap dosyasi yazilamadi",
                              [&]
                              {
                                  Files::Replace(_path, ToJson(_account));
                                  if (_copied != _account.DeviceId)
                                      Files::Replace(_copyPath, ToJson(AccountFile{_account.DeviceId, {}, {}}));
                                  _copied = _account.DeviceId;
                              });
}

// A token holds when it comes, whatever the device's clock says, and is renewed before the last part of its life. With
// a clock that is off only the backend knows when it ends.
void GameServerSession::Take(SessionToken token)
{
    _token = std::make_shared<const SessionToken>(std::move(token));
    _userId = _token->UserId;
    const std::int64_t life = SaturatingSubtract(_token->Ends, UnixNow()); // nobody has checked what it says
    _isClockOff = life <= 0;
    _isRenewalRefused = false;
    _tooLate = std::clamp<std::int64_t>(life / 4, 0, 60);
    _renewFrom = std::clamp<std::int64_t>(life / 2, 0, 300);
    WriteAccount();
}

void GameServerSession::Drop(const TokenRef& refused)
{
    if (_token != refused)
        return; // another has taken its place
    GameLog::Warn("Platform: oturum sunucuda gecersiz, yeniden girilecek");
    _token.reset();
    WriteAccount();
}

bool GameServerSession::EndsWithin(std::int64_t seconds) const
{
    return !_isClockOff && _token->Ends <= UnixNow() + seconds;
}
bool GameServerSession::CanRenew() const
{
    return !_isRenewalRefused && !_token->Renewal.empty() && _token->RenewalEnds > UnixNow() + RenewalMargin;
}

Task<bool> GameServerSession::EnsureSignedIn()
{
    if (_account.DeviceId.empty())
        co_return false;
    if (_isUnwritten)
        WriteAccount(); // or the next start is another player's
    if (_token && !EndsWithin(_tooLate) && (!EndsWithin(_renewFrom) || CanRenew()))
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
    const std::int32_t player = _player;
    try
    {
        SessionToken renewed = co_await _server.Renew(_token->Renewal);
        if (player == _player)
            Take(std::move(renewed));
        co_return true;
    }
    catch (const BackendError& error)
    {
        // Refused, or the account isn't there any more. A backend that fails says nothing about either.
        if (error.HttpStatus >= 500)
            throw;
        FieldReports::Crumb("platform: yenileme reddedildi, yeniden giris");
    }
    if (player == _player)
        _isRenewalRefused = true;
    co_return false;
}

Task<bool> GameServerSession::SignIn()
{
    const auto self = shared_from_this();
    std::int32_t player = _player;
    bool isOtherPlayer = false;
    try
    {
        bool isRenewed = false;
        if (_token && CanRenew())
            isRenewed = co_await Renew();
        if (!isRenewed && player == _player)
        {
            SessionToken token = co_await _server.SignIn(_account.DeviceId);
            if (player == _player)
            {
                isOtherPlayer = !_userId.empty() && _userId != token.UserId;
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
    if (player != _player)
        co_return false;
    if (isOtherPlayer)
    {
        player = ++_player;
        AccountChanged()();
    }
    if (player == _player)
        SignedIn()();
    co_return player == _player;
}

// None for another player than at the time of asking. Without a new token the old one still does for as long as it
// holds.
Task<GameServerSession::TokenRef> GameServerSession::FreshToken()
{
    const auto self = shared_from_this();
    const std::int32_t player = _player;
    bool isSignedIn = co_await EnsureSignedIn();
    if (isSignedIn && _token && EndsWithin(_renewFrom) && CanRenew())
    {
        try
        {
            const bool isRenewed = co_await Renew();
            if (!isRenewed)
                isSignedIn = co_await EnsureSignedIn();
        }
        catch (const std::exception& error)
        {
            GameLog::Info(std::string("Platform: oturum yenilenemedi: ") + error.what());
        }
    }
    const bool isTheirs = isSignedIn && player == _player;
    co_return isTheirs ? _token : TokenRef();
}

Task<std::optional<Value>> GameServerSession::AsPlayer(std::function<Task<Value>(const SessionToken& token)> ask)
{
    const auto self = shared_from_this();
    const std::int32_t player = _player;
    for (bool isLast = false;; isLast = true)
    {
        const TokenRef token = co_await FreshToken();
        if (!token)
            co_return std::nullopt;
        try
        {
            Value answer = co_await ask(*token);
            if (player != _player)
                co_return std::nullopt;
            co_return answer;
        }
        catch (const BackendError& error)
        {
            if (player != _player)
                co_return std::nullopt;
            if (error.HttpStatus != 401)
                throw;
            Drop(token);
            if (isLast)
                throw;
        }
    }
}

Task<std::optional<Value>> GameServerSession::TryAsk(std::string method, std::string target, std::string body)
{
    return AsPlayer([this, method = std::move(method), target = std::move(target), body = std::move(body)](
                        const SessionToken& token) { return _server.AskAs(token, method, target, body); });
}

Task<Value> GameServerSession::Ask(std::string method, std::string target, std::string body)
{
    auto answer = co_await TryAsk(std::move(method), std::move(target), std::move(body));
    if (!answer)
        throw InvalidOperationError("the player isn't signed in");
    co_return std::move(*answer);
}

Task<CallReply> GameServerSession::Call(std::string id, std::string payload, bool isQuiet)
{
    const auto self = shared_from_this();
    CallReply reply;
    try
    {
        const auto answer = co_await TryAsk("POST", "/v2/rpc/" + id, MiniJson::Quote(payload));
        if (answer)
            reply = {200, MiniJson::Str(*answer, "payload"), {}};
        co_return reply;
    }
    catch (const BackendError& error)
    {
        reply = {static_cast<std::int32_t>(error.HttpStatus), {}, error.what()};
    }
    catch (const std::exception& error)
    {
        if (!isQuiet)
            GameLog::Warn(Format("Platform: {0} olmadi: {1}", id, error.what()));
        co_return reply;
    }
    if (!isQuiet)
        GameLog::Warn(Format("Platform: {0} reddedildi ({1}): {2}", id, reply.Status, reply.Error));
    Refused()(id, reply.Error);
    co_return reply;
}

Task<PlatformSession::Access> GameServerSession::GetAccess(std::string refusedToken)
{
    const auto self = shared_from_this();
    if (_token && _token->Text == refusedToken)
        Drop(_token);
    const TokenRef token = co_await FreshToken();
    co_return Access{_server.Address(), token ? token->Text : std::string()};
}

void GameServerSession::StartOver()
{
    ++_player;
    _token.reset();
    _userId.clear();
    _signIn.reset();
    _renewal.reset();
    std::vector<std::string> files = {_path, _copyPath};
    for (const std::string& path : {_path, _copyPath})
        for (std::string& aside : Files::FindSetAside(path))
            files.push_back(std::move(aside));
    for (const std::string& path : files)
        TryOrWarn("Platform: hesap dosyasi silinemedi", [&] { Files::Delete(path); });
    NewAccount();
    AccountChanged()();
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
    const auto self = shared_from_this();
    const bool isSignedIn = co_await EnsureSignedIn(); // only then it is known whose they are
    if (!isSignedIn)
        throw InvalidOperationError("the player isn't signed in");
    auto found = co_await ReadStorageOf(UserId(), std::move(collection), std::move(key));
    co_return std::move(found);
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
Task<> GameServerSession::DeleteNotifications(std::vector<std::string> ids)
{
    std::string query;
    for (const std::string& id : ids)
        query += (query.empty() ? "?ids=" : "&ids=") + Url::Escape(id);
    co_await Ask("DELETE", "/v2/notification" + query);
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

Task<> GameServerSession::Connect(std::shared_ptr<GameServerSocket> socket)
{
    const auto connect = [this, socket](const SessionToken& token) -> Task<Value>
    { return ConnectTo(socket, _server.SocketAddress(token)); };
    const auto connected = co_await AsPlayer(connect);
    if (connected)
        co_return;
    co_await socket->Close(); // it may stand for who was signed in before
    throw InvalidOperationError("the player isn't signed in");
}
}
