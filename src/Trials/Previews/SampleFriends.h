/*
 * Answers the friends' service from lists that a preview fills by hand. The getters hand out those
 * very lists, searches and profiles are answered at once from Found and Published, and requests,
 * blocks and removals change nothing.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Services/Backend/IFriendsService.h"

namespace Tornik::UI
{
// Friends who don't exist, and whom nothing changes.
class SampleFriends final : public Services::Backend::IFriendsService
{
public:
    using FriendEntry = Core::Social::FriendEntry;
    using PlayerCard = Core::Social::PlayerCard;

    // Open to the preview, which fills them directly. The getters return references, so a later
    // change shows through them without a copy.
    std::vector<FriendEntry> List;
    std::vector<FriendEntry> Asking;
    std::vector<PlayerCard> Met;
    std::vector<PlayerCard> Found;                    // whatever is looked for
    std::optional<Core::Meta::ProfileCard> Published; // of everybody

    void Add(std::string id, std::string nick, std::int32_t element, Core::Social::Presence presence)
    {
        // Each friend gets the same 1400, so a list can't show differences in it.
        List.push_back({{std::move(id), std::move(nick), element, 1400}, Core::Social::FriendState::Friend, presence});
    }

    [[nodiscard]] const std::vector<FriendEntry>& Friends() const override { return List; }
    [[nodiscard]] const std::vector<FriendEntry>& Requests() const override { return Asking; }
    [[nodiscard]] const std::vector<PlayerCard>& Recent() const override { return Met; }
    [[nodiscard]] bool IsBlocked(std::string_view) const override { return false; }
    [[nodiscard]] bool IsDemo() const override { return true; }
    // Nothing in this class raises it: whoever changes the lists while they are shown has to do
    // that.
    Event<>& Changed() override { return _changed; }

    // Says yes, though neither Friends nor Requests grows.
    bool SendRequest(PlayerCard) override { return true; }
    void Accept(std::string) override {}
    void Decline(std::string) override {}
    void Remove(std::string) override {}
    void Block(std::string) override {}
    void Report(std::string, std::string) override {}

    void RecordRecent(std::span<const PlayerCard>) override {}
    void VerifyRecent() override {}
    // The text is ignored, and the callback runs before Search returns.
    void Search(std::string, std::function<void(FoundPlayers)> done) override { done(Found); }
    void FetchProfile(std::string, std::function<void(std::optional<Core::Meta::ProfileCard>)> done) override
    {
        done(Published);
    }
    void SetPresence(Core::Social::Presence) override {}
    void SetWatching(bool) override {}
    void Refresh() override {}
    void ForgetLocal() override {}

private:
    Event<> _changed;
};
}
