#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Social/PlayerCard.h"

namespace Tornik::Services::Backend
{
using Core::Social::FriendEntry;
using Core::Social::PlayerCard;
using Core::Social::Presence;

// The player's friends and the others they met, and what all of them see of the player. What the player does to the
// lists shows at once. Without a connection it is done at the next one.
class IFriendsService
{
public:
    virtual ~IFriendsService() = default;

    [[nodiscard]] virtual const std::vector<FriendEntry>& Friends() const = 0;  // and those who were asked
    [[nodiscard]] virtual const std::vector<FriendEntry>& Requests() const = 0; // of others
    [[nodiscard]] virtual const std::vector<PlayerCard>& Recent() const = 0;    // the latest first
    // Of both lists above; none for a player who is in neither.
    [[nodiscard]] const FriendEntry* Find(std::string_view id) const
    {
        for (const auto* const list : {&Friends(), &Requests()})
            if (const auto entry = std::ranges::find(*list, id, [](const FriendEntry& each) { return each.Card.Id; });
                entry != list->end())
                return &*entry;
        return nullptr;
    }
    [[nodiscard]] Core::Social::FriendState RelationTo(std::string_view id) const
    {
        const FriendEntry* const entry = Find(id);
        return entry ? entry->State : Core::Social::FriendState::None;
    }
    [[nodiscard]] virtual bool IsBlocked(std::string_view id) const = 0; // by the player
    [[nodiscard]] virtual bool IsDemo() const = 0;
    virtual Event<>& Changed() = 0; // anything of the above
    Event<> Refused;                // the backend doesn't do what the player did to the lists, and they are as before

    virtual bool SendRequest(PlayerCard card) = 0; // false: blocked, or the list is full
    virtual void Accept(std::string id) = 0;
    virtual void Decline(std::string id) = 0;
    virtual void Remove(std::string id) = 0;
    virtual void Block(std::string id) = 0;
    virtual void Report(std::string id, std::string reason) = 0;

    virtual void RecordRecent(std::span<const PlayerCard> cards) = 0;
    virtual void VerifyRecent() = 0; // asks the backend whether they are still what they were
    using FoundPlayers = std::optional<std::vector<PlayerCard>>; // none: nobody answered
    virtual void Search(std::string query, std::function<void(FoundPlayers)> done) = 0;
    virtual void FetchProfile(std::string id, std::function<void(std::optional<Core::Meta::ProfileCard>)> done) = 0;

    virtual void SetPresence(Core::Social::Presence presence) = 0;
    virtual void SetWatching(bool watching) = 0; // a screen shows the lists
    virtual void Refresh() = 0;
    virtual void ForgetLocal() = 0; // all that this device holds
};
}
