#include "Services/Backend/LocalFriendsService.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/Answer.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services::Backend
{
using Core::Social::FriendState;
namespace FriendCode = Core::Social::FriendCode;
namespace SocialRules = Core::Social::SocialRules;

namespace
{
std::string FilePath()
{
    return Device::DataFile(LocalFriendsService::FileName);
}
std::int64_t NowUnix()
{
    return Dates::NowMs() / 1000;
}
bool IsOwn(std::string_view id)
{
    return id == SaveService::State().AccountId;
}
}

LocalFriendsService::LocalFriendsService(bool seedDemo)
{
    Read();
    if (seedDemo && _data.Entries.empty() && _data.Recent.empty())
        SeedDemo();
    Rebuild();
}

void LocalFriendsService::Read()
{
    try
    {
        SocialFile data;
        if (Files::Exists(FilePath()))
            FromJson(Files::ReadText(FilePath()), data);
        _data = std::move(data);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Arkadaslar: okunamadi: ") + error.what());
    }
}
void LocalFriendsService::Write() const
{
    TryOrWarn("Arkadaslar: yazilamadi", [&] { Files::Replace(FilePath(), ToJson(_data)); });
}

void LocalFriendsService::Rebuild()
{
    _friends.clear();
    _requests.clear();
    for (const FriendEntry& entry : _data.Entries)
        if (entry.State == FriendState::Friend || entry.State == FriendState::OutgoingRequest)
            _friends.push_back(entry);
        else if (entry.State == FriendState::IncomingRequest)
            _requests.push_back(entry);
    SocialRules::SortFriends(_friends);
}
void LocalFriendsService::Commit()
{
    Rebuild();
    Write();
    _changed();
}

FriendEntry* LocalFriendsService::Find(std::string_view id)
{
    const auto entry =
        std::ranges::find_if(_data.Entries, [id](const FriendEntry& known) { return known.Card.Id == id; });
    return entry == _data.Entries.end() ? nullptr : &*entry;
}

bool LocalFriendsService::IsBlocked(std::string_view id) const
{
    return std::ranges::any_of(_data.Entries, [id](const FriendEntry& known)
                               { return known.State == FriendState::Blocked && known.Card.Id == id; });
}

bool LocalFriendsService::SendRequest(PlayerCard card)
{
    if (card.Id.empty() || IsOwn(card.Id))
        return false;
    FriendEntry* entry = Find(card.Id);
    if (entry && (entry->State == FriendState::Friend || entry->State == FriendState::Blocked))
        return entry->State == FriendState::Friend;
    if (!entry && _friends.size() >= SocialRules::MaxFriends)
        return false;
    if (!entry)
        entry = &_data.Entries.emplace_back();
    entry->Card = std::move(card);
    // Who has asked already is a friend now; those who don't exist say yes to everybody.
    entry->State =
        entry->State == FriendState::IncomingRequest || _data.Demo ? FriendState::Friend : FriendState::OutgoingRequest;
    Commit();
    return true;
}

void LocalFriendsService::Accept(std::string id)
{
    FriendEntry* entry = Find(id);
    if (!entry || entry->State != FriendState::IncomingRequest)
        return;
    entry->State = FriendState::Friend;
    Commit();
}
void LocalFriendsService::Decline(std::string id)
{
    if (const FriendEntry* entry = Find(id); entry && entry->State == FriendState::IncomingRequest)
        Remove(std::move(id));
}
void LocalFriendsService::Remove(std::string id)
{
    if (std::erase_if(_data.Entries, [&](const FriendEntry& entry) { return entry.Card.Id == id; }) > 0)
        Commit();
}

void LocalFriendsService::Block(std::string id)
{
    FriendEntry* entry = Find(id);
    if (!entry)
    {
        const auto recent = std::ranges::find(_data.Recent, id, &PlayerCard::Id);
        if (recent == _data.Recent.end())
            return;
        entry = &_data.Entries.emplace_back();
        entry->Card = *recent;
    }
    entry->State = FriendState::Blocked;
    std::erase_if(_data.Recent, [&](const PlayerCard& card) { return card.Id == id; });
    Commit();
}

void LocalFriendsService::Report(std::string id, std::string reason)
{
    GameLog::Info("Bildirim: " + id + " · " + reason);
    Analytics::Log("player_report", {{"reason", reason}});
}

void LocalFriendsService::RecordRecent(std::span<const PlayerCard> cards)
{
    bool isChanged = false;
    for (const PlayerCard& card : cards)
    {
        FriendEntry* entry = Find(card.Id);
        if (card.Id.empty() || IsOwn(card.Id) || (entry && entry->State == FriendState::Blocked))
            continue;
        if (entry)
        {
            entry->Card = card;
            entry->LastSeenUnix = NowUnix();
        }
        SocialRules::PushRecent(_data.Recent, card);
        isChanged = true;
    }
    if (isChanged)
        Commit();
}

void LocalFriendsService::Search(std::string query, std::function<void(FoundPlayers)> done)
{
    const std::string code = FriendCode::Normalize(query);
    const auto hits = [&](const PlayerCard& card) {
        return FriendCode::IsValid(code) ? FriendCode::FromId(card.Id) == code : SocialRules::Matches(card.Nick, query);
    };
    std::vector<PlayerCard> found;
    std::ranges::copy_if(_data.Recent, std::back_inserter(found), hits);
    for (const FriendEntry& entry : _data.Entries)
        if (entry.State != FriendState::Blocked && hits(entry.Card) &&
            std::ranges::find(found, entry.Card.Id, &PlayerCard::Id) == found.end())
            found.push_back(entry.Card);
    // Nobody can be asked who else there is.
    Answer(done, found.empty() ? FoundPlayers() : FoundPlayers(std::move(found)));
}

void LocalFriendsService::FetchProfile(std::string, std::function<void(std::optional<Core::Meta::ProfileCard>)> done)
{
    Answer(done, {});
}

void LocalFriendsService::ForgetLocal()
{
    _data = {};
    TryOrWarn("Arkadaslar (yerel): dosya silinemedi", [&] { Files::Delete(FilePath()); });
    Rebuild();
    _changed();
}

void LocalFriendsService::SeedDemo()
{
    _data.Demo = true;
    const std::int64_t now = NowUnix();
    _data.Entries = {
        {{"demo-1", "Neşeli Lokum", 1, 1420}, FriendState::Friend, Presence::Online, now},
        {{"demo-2", "Minik Kaya", 0, 980}, FriendState::Friend, Presence::Offline, now},
        {{"demo-3", "Turbo Balon", 3, 2150}, FriendState::Friend, Presence::InLobby, now},
        {{"demo-4", "Sakar Şeker", 2, 1000}, FriendState::IncomingRequest, Presence::Online, now},
    };
    _data.Recent = {{"demo-5", "Komik Kabak", 0, 1090}, {"demo-6", "Kıpır Damla", 2, 1210}};
    Write();
}
void LocalFriendsService::SeedDemoNow()
{
    if (!_data.Entries.empty() || !_data.Recent.empty())
        return;
    SeedDemo();
    Commit();
}
}
