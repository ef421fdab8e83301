#include "Services/Backend/NakamaFriendsService.h"

#include <algorithm>

#include "Base/Files.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Device/Device.h"
#include "Services/GameLog.h"
#include "Services/TryOrWarn.h"

// What the player does to the lists: it shows at once, and is said to the backend until that has heard it.
namespace Tornik::Services::Backend
{
using Core::Social::FriendState;

namespace
{
auto FindEntry(std::vector<FriendEntry>& entries, std::string_view id)
{
    return std::ranges::find_if(entries, [id](const FriendEntry& entry) { return entry.Card.Id == id; });
}

// Of the player or of the wish. All else is an ended session or a backend in trouble: it may do it later.
bool IsRefusal(const BackendError& error)
{
    constexpr std::int64_t signInAgain = 401;
    constexpr std::int64_t tooMany = 429;
    return error.HttpStatus >= 400 && error.HttpStatus < 500 && error.HttpStatus != signInAgain &&
           error.HttpStatus != tooMany;
}
}

bool NakamaFriendsService::SendRequest(PlayerCard card)
{
    if (card.Id.empty() || card.Id == _session->UserId() || _blocked.contains(card.Id))
        return false;
    if (FindEntry(_friends, card.Id) != _friends.end())
        return true;
    if (_friends.size() >= Core::Social::SocialRules::MaxFriends)
        return false;
    if (FindEntry(_requests, card.Id) != _requests.end())
        Accept(card.Id);
    else
        Do(std::move(card), Act::Request);
    return true;
}
void NakamaFriendsService::Accept(std::string id)
{
    if (const auto request = FindEntry(_requests, id); request != _requests.end())
        Do(PlayerCard(request->Card), Act::Accept);
}
void NakamaFriendsService::Remove(std::string id)
{
    Do({std::move(id), {}}, Act::Remove);
}
void NakamaFriendsService::Block(std::string id)
{
    if (std::erase_if(_recent, [&](const PlayerCard& card) { return card.Id == id; }) > 0)
        WriteRecent();
    Do({std::move(id), {}}, Act::Block);
}

void NakamaFriendsService::Do(PlayerCard player, Act what)
{
    const std::string id = player.Id;
    auto wish = WishFor(id);
    if (wish == _wishes.end())
        wish = _wishes.emplace(_wishes.end());
    wish->Player = std::move(player);
    wish->What = what;
    WriteWishes();
    Foresee(*wish);
    _changed();
    Say(id).Forget();
}

void NakamaFriendsService::Foresee(const Wish& wish)
{
    const std::string& id = wish.Player.Id;
    const auto isTheirs = [&id](const FriendEntry& entry) { return entry.Card.Id == id; };
    if (wish.What == Act::Remove || wish.What == Act::Block)
    {
        std::erase_if(_friends, isTheirs);
        std::erase_if(_requests, isTheirs);
        if (wish.What == Act::Block)
            _blocked.insert(id);
        return;
    }
    if (FindEntry(_friends, id) != _friends.end())
        return;
    FriendEntry entry{.Card = wish.Player, .State = FriendState::OutgoingRequest};
    if (const auto request = FindEntry(_requests, id); request != _requests.end())
    {
        entry = std::move(*request);
        entry.State = FriendState::Friend;
        _requests.erase(request);
    }
    _friends.push_back(std::move(entry));
}

// ---- To the backend

std::vector<NakamaFriendsService::Wish>::iterator NakamaFriendsService::WishFor(const std::string& id)
{
    return std::ranges::find_if(_wishes, [&id](const Wish& wish) { return wish.Player.Id == id; });
}

void NakamaFriendsService::SayWishes()
{
    std::vector<std::string> ids;
    for (const Wish& wish : _wishes)
        ids.push_back(wish.Player.Id);
    for (std::string& id : ids)
        Say(std::move(id)).Forget();
}

// One wish about a player at a time: two might overtake each other. Whoever changes their mind meanwhile is asked for
// again afterwards.
Task<> NakamaFriendsService::Say(std::string id)
{
    const auto self = shared_from_this();
    const std::int32_t account = _accounts;
    for (auto wish = WishFor(id); wish != _wishes.end() && !wish->IsOnItsWay;)
    {
        wish->IsOnItsWay = true;
        const Act what = wish->What;
        const Outcome outcome = co_await Ask(id, what);
        if (account != _accounts)
            co_return;
        wish = WishFor(id);
        wish->IsOnItsWay = false;
        if (wish->What != what)
            continue;
        if (outcome == Outcome::Unheard)
            co_return;
        _wishes.erase(wish);
        WriteWishes();
        ++_wishesEnded;
        co_await RefreshAsync(); // the backend's lists tell in the end
        if (outcome == Outcome::Refused)
            Refused();
        co_return;
    }
}

Task<NakamaFriendsService::Outcome> NakamaFriendsService::Ask(std::string id, Act what)
{
    constexpr const char* names[] = {"istek", "kabul", "kaldirma", "engel"};
    constexpr Task<> (PlatformSession::*acts[])(std::string) = {
        &PlatformSession::AddFriend, &PlatformSession::AddFriend, &PlatformSession::DeleteFriend,
        &PlatformSession::BlockFriend};
    const auto index = static_cast<std::size_t>(what);
    std::string trouble;
    Outcome outcome = Outcome::Done;
    try
    {
        co_await ((*_session).*acts[index])(std::move(id));
        co_return outcome;
    }
    catch (const BackendError& error)
    {
        outcome = IsRefusal(error) ? Outcome::Refused : Outcome::Unheard;
        trouble = error.what();
    }
    catch (const std::exception& error)
    {
        outcome = Outcome::Unheard;
        trouble = error.what();
    }
    GameLog::Warn(std::string("Arkadaslar (platform): ") + names[index] + " olmadi: " + trouble);
    co_return outcome;
}

// ---- On the device

void NakamaFriendsService::ReadWishes()
{
    try
    {
        WishesData data;
        if (const std::string path = Device::DataFile(WishesFile); Files::Exists(path))
            FromJson(Files::ReadText(path), data);
        std::erase_if(data.Wishes, [](const Wish& wish)
                      { return wish.Player.Id.empty() || wish.What < Act::Request || wish.What > Act::Block; });
        _wishes = std::move(data.Wishes);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Arkadaslar (platform): istekler okunamadi: ") + error.what());
    }
    for (const Wish& wish : _wishes)
        Foresee(wish);
}
void NakamaFriendsService::WriteWishes() const
{
    const std::string path = Device::DataFile(WishesFile);
    TryOrWarn("Arkadaslar (platform): istekler yazilamadi",
              [&] { _wishes.empty() ? Files::Delete(path) : Files::Replace(path, ToJson(WishesData{_wishes})); });
}
}
