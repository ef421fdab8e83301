#pragma once

#include <gtest/gtest.h>
#include <set>

#include "Core/Social/SocialRules.h"
#include "Services/Backend/IFriendsService.h"

namespace Tornik::Tests
{
// Friends as the test sets them. Searches are answered when it says so: by Answer, with the number of the question.
class FakeFriendsService final : public Services::Backend::IFriendsService
{
    using Card = Core::Social::PlayerCard;
    using Entry = Core::Social::FriendEntry;
    using State = Core::Social::FriendState;

public:
    std::vector<Entry> Known;
    std::vector<Entry> Asking;
    std::vector<Card> Met;
    std::vector<std::string> Asked; // what was done, and whom for

    // Whoever calls this has changed the lists.
    void Tell() { _changed(); }
    void Put(std::string id, State state, Core::Social::Presence presence)
    {
        auto& list = state == State::IncomingRequest ? Asking : Known;
        std::erase_if(list, [&](const Entry& entry) { return entry.Card.Id == id; });
        list.push_back({{id, id}, state, presence});
        _changed();
    }
    void Answer(std::size_t question, std::vector<Card> players) { Tell(question, std::move(players)); }
    void Tell(std::size_t question, FoundPlayers players) // none: there is no connection
    {
        ASSERT_LT(question, _searches.size());
        _searches[question](std::move(players));
    }
    [[nodiscard]] std::size_t Questions() const { return _searches.size(); }

    [[nodiscard]] const std::vector<Entry>& Friends() const override { return Known; }
    [[nodiscard]] const std::vector<Entry>& Requests() const override { return Asking; }
    [[nodiscard]] const std::vector<Card>& Recent() const override { return Met; }
    [[nodiscard]] bool IsBlocked(std::string_view id) const override { return _blocked.contains(id); }
    [[nodiscard]] bool IsDemo() const override { return false; }
    Event<>& Changed() override { return _changed; }

    bool SendRequest(Card card) override
    {
        if (Known.size() >= Core::Social::SocialRules::MaxFriends)
            return false;
        Asked.push_back("add " + card.Id);
        Known.push_back({std::move(card), State::OutgoingRequest});
        _changed();
        return true;
    }
    void Accept(std::string id) override { Do("accept ", id); }
    void Decline(std::string id) override { Do("decline ", id); }
    void Remove(std::string id) override { Do("remove ", id); }
    void Block(std::string id) override
    {
        Do("block ", id);
        for (auto* const list : {&Known, &Asking})
            std::erase_if(*list, [&](const Entry& entry) { return entry.Card.Id == id; });
        _blocked.insert(std::move(id));
        _changed();
    }
    void Report(std::string id, std::string) override { Do("report ", id); }

    void Search(std::string text, std::function<void(FoundPlayers)> done) override
    {
        Asked.push_back("search " + text);
        _searches.push_back(std::move(done));
    }
    void FetchProfile(std::string, std::function<void(std::optional<Core::Meta::ProfileCard>)>) override {}
    void RecordRecent(std::span<const Card>) override {}
    void VerifyRecent() override {}
    void SetPresence(Core::Social::Presence) override {}
    void SetWatching(bool) override {}
    void Refresh() override {}
    void ForgetLocal() override {}

private:
    void Do(const char* what, const std::string& id) { Asked.push_back(what + id); }

    std::vector<std::function<void(FoundPlayers)>> _searches;
    std::set<std::string, std::less<>> _blocked;
    Event<> _changed;
};
}
