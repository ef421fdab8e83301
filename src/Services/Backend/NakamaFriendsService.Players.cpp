#include <algorithm>

#include "Base/Files.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Social/PlatformCodec.h"
#include "Core/Social/ProfileCodec.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Device/Device.h"
#include "Services/Answer.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/Answering.h"
#include "Services/Backend/Busy.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/TryOrWarn.h"

// The players one meets: those of the last races, those one searches for, and what is published of oneself.
namespace Tornik::Services::Backend
{
namespace PlatformCodec = Core::Social::PlatformCodec;
namespace ProfileCodec = Core::Social::ProfileCodec;
using Core::Meta::ProfileCard;
using Core::Meta::MiniJson::Body;

namespace
{
struct RecentData
{
    std::vector<PlayerCard> Recent;
    static constexpr auto Fields() { return std::tuple{Field("Recent", &RecentData::Recent)}; }
};

std::string RecentPath()
{
    return Device::DataFile(NakamaFriendsService::RecentFile);
}
}

void NakamaFriendsService::ReadRecent()
{
    try
    {
        RecentData data;
        if (Files::Exists(RecentPath()))
            FromJson(Files::ReadText(RecentPath()), data);
        _recent = std::move(data.Recent);
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Arkadaslar (platform): son yaristiklar okunamadi: ") + error.what());
    }
}
void NakamaFriendsService::WriteRecent() const
{
    TryOrWarn("Arkadaslar (platform): son yaristiklar yazilamadi",
              [&] { Files::Replace(RecentPath(), ToJson(RecentData{_recent})); });
}

void NakamaFriendsService::RecordRecent(std::span<const PlayerCard> cards)
{
    bool isChanged = false;
    for (const PlayerCard& card : cards)
        if (!card.Id.empty() && card.Id != _session->UserId() && !_blocked.contains(card.Id))
        {
            Core::Social::SocialRules::PushRecent(_recent, card);
            isChanged = true;
        }
    if (!isChanged)
        return;
    WriteRecent();
    _changed();
}

Task<> NakamaFriendsService::VerifyRecentAsync()
{
    const auto self = shared_from_this();
    std::vector<std::string> ids;
    for (const PlayerCard& card : _recent)
        if (!_recentChecked.contains(card.Id))
            ids.push_back(card.Id);
    if (_verifyingRecent || ids.empty())
        co_return;
    std::string list;
    for (const std::string& id : ids)
        list += (list.empty() ? "" : ",") + Json::Quote(id);

    const Busy verifying(_verifyingRecent);
    const CallReply reply = co_await _session->Call("players", Body().AddRaw("ids", "[" + list + "]"));
    // Who isn't in the list has gone, so there must be one.
    if (!reply.Ok() || !Core::Meta::MiniJson::ParseObject(reply.Payload)["players"].IsList())
        co_return;

    const auto players = PlatformCodec::ParseCards(reply.Payload, "players", _session->UserId());
    bool isChanged = false;
    for (const std::string& id : ids)
    {
        _recentChecked.insert(id);
        const auto card = std::ranges::find(_recent, id, &PlayerCard::Id); // races went on meanwhile
        const auto player = std::ranges::find(players, id, &PlayerCard::Id);
        if (card == _recent.end() || (player != players.end() && *card == *player))
            continue;
        isChanged = true;
        if (player == players.end())
            _recent.erase(card);
        else
            *card = *player;
    }
    if (!isChanged)
        co_return;
    WriteRecent();
    _changed();
}

void NakamaFriendsService::Search(std::string query, std::function<void(FoundPlayers)> done)
{
    const auto read = [self = shared_from_this()](const CallReply& reply) -> FoundPlayers
    {
        if (!reply.Ok() || !Core::Meta::MiniJson::ParseObject(reply.Payload)["results"].IsList())
            return {};
        auto players = PlatformCodec::ParseCards(reply.Payload, "results", self->_session->UserId());
        std::erase_if(players, [&self](const PlayerCard& card) { return self->_blocked.contains(card.Id); });
        return players;
    };
    AnswerFrom(_session, "friend_find", Body().Add("q", query), read, std::move(done));
}

void NakamaFriendsService::FetchProfile(std::string id, std::function<void(std::optional<ProfileCard>)> done)
{
    FetchProfileAsync(std::move(id), std::move(done)).Forget();
}
Task<> NakamaFriendsService::FetchProfileAsync(std::string id, std::function<void(std::optional<ProfileCard>)> done)
{
    const auto self = shared_from_this();
    std::optional<ProfileCard> found;
    try
    {
        if (ProfileCodec::SafeId(id))
        {
            const auto object = co_await _session->ReadStorageOf(id, ProfileCollection, CardKey);
            ProfileCard card;
            card.AccountId = id;
            if (object && ProfileCodec::TryParse(object->Value, card))
                found = std::move(card);
        }
    }
    catch (const std::exception& error)
    {
        GameLog::Warn(std::string("Profil karti okunamadi: ") + error.what());
    }
    Answer(done, std::move(found));
}

Task<> NakamaFriendsService::PublishIfChanged()
{
    const auto self = shared_from_this();
    if (_publishing || !PlayerProfile::HasNick() || AccountDeletion::Running)
        co_return;
    const Core::Meta::MetaState& state = SaveService::State();
    const ProfileCard card = ProfileCard::Own(state, -1);
    const std::string published = std::to_string(state.Element) + "|" + std::to_string(state.Rating);
    const std::string body = ProfileCodec::Body(card);
    if (published == _published && body == _cardBody)
        co_return;

    const Busy publishing(_publishing);
    const CallReply reply =
        co_await _session->Call("profile_set", PlatformCodec::ProfileSetJson(state.Element, state.Rating, &card));
    if (!reply.Ok() && !reply.IsUnknown())
        co_return;
    _published = published;
    _cardBody = body;
}

void NakamaFriendsService::ForgetLocal()
{
    ForgetLists();
    _recent.clear();
    _recentChecked.clear();
    TryOrWarn("Arkadaslar (platform): son yaristiklar silinemedi", [] { Files::Delete(RecentPath()); });
    _changed();
}
}
