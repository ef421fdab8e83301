#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Friends as the backend keeps them. The socket tells it who is there, and publishes what it says of the player.
class NakamaFriendsService final : public IFriendsService, public std::enable_shared_from_this<NakamaFriendsService>
{
public:
    static constexpr const char* ProfileCollection = "profile";
    static constexpr const char* CardKey = "card";
    static constexpr const char* RecentFile = "recent.json";
    static constexpr const char* WishesFile = "friend-wishes.json";

    explicit NakamaFriendsService(std::shared_ptr<PlatformSession> session);

    [[nodiscard]] const std::vector<FriendEntry>& Friends() const override { return _friends; }
    [[nodiscard]] const std::vector<FriendEntry>& Requests() const override { return _requests; }
    [[nodiscard]] const std::vector<PlayerCard>& Recent() const override { return _recent; }
    [[nodiscard]] bool IsBlocked(std::string_view id) const override { return _blocked.contains(id); }
    [[nodiscard]] bool IsDemo() const override { return false; }
    Event<>& Changed() override { return _changed; }

    bool SendRequest(PlayerCard card) override;
    void Accept(std::string id) override;
    void Decline(std::string id) override { Remove(std::move(id)); }
    void Remove(std::string id) override;
    void Block(std::string id) override;
    void Report(std::string id, std::string reason) override;

    void RecordRecent(std::span<const PlayerCard> cards) override;
    void VerifyRecent() override { VerifyRecentAsync().Forget(); }
    void Search(std::string query, std::function<void(FoundPlayers)> done) override;
    void FetchProfile(std::string id, std::function<void(std::optional<Core::Meta::ProfileCard>)> done) override;

    void SetPresence(Core::Social::Presence presence) override;
    void SetWatching(bool watching) override;
    void Refresh() override { RefreshAsync().Forget(); }
    void ForgetLocal() override;

    // For the socket.
    Task<bool> RefreshAsync(); // at once true when a refresh is under way, which then reads the lists again
    [[nodiscard]] std::vector<std::string> FollowIds() const;
    void OnStatus(const std::string& userId, std::optional<Core::Social::Presence> presence); // none: gone
    void ClearStatuses();
    void SayWishes(); // those that the backend hasn't heard yet
    Task<> PublishIfChanged();
    [[nodiscard]] Core::Social::Presence CurrentPresence() const { return _presence; }
    Event<>& ListChanged() { return _listChanged; } // the backend's lists are here
    Event<Core::Social::Presence>& PresenceChanged() { return _presenceChanged; }

private:
    enum class Act : std::int32_t
    {
        Request,
        Accept,
        Remove, // or decline, or take back
        Block
    };
    // What the player has done about somebody. It holds until the backend has done it, too, or refuses.
    struct Wish
    {
        PlayerCard Player;
        Act What = Act::Request;
        bool IsOnItsWay = false;

        static constexpr auto Fields()
        {
            return std::tuple{Field("Player", &Wish::Player), Field("What", &Wish::What)};
        }
    };
    struct WishesData
    {
        std::vector<Wish> Wishes;
        static constexpr auto Fields() { return std::tuple{Field("Wishes", &WishesData::Wishes)}; }
    };
    enum class Outcome : std::uint8_t
    {
        Done,
        Refused,
        Unheard
    };

    Task<bool> FetchAsync();

    // ---- NakamaFriendsService.Wishes.cpp
    void Do(PlayerCard player, Act what);
    void Foresee(const Wish& wish); // in the lists
    Task<> Say(std::string id);
    Task<Outcome> Ask(std::string id, Act what);
    [[nodiscard]] std::vector<Wish>::iterator WishFor(const std::string& id);
    void ReadWishes();
    void WriteWishes() const;

    Task<> VerifyRecentAsync();
    Task<> FetchProfileAsync(std::string id, std::function<void(std::optional<Core::Meta::ProfileCard>)> done);
    void OnAccountChanged();
    void ForgetLists();
    [[nodiscard]] Core::Social::Presence StatusOf(const std::string& id) const;

    void ReadRecent();
    void WriteRecent() const;

    const std::shared_ptr<PlatformSession> _session;

    std::vector<FriendEntry> _friends;
    std::vector<FriendEntry> _requests;
    std::set<std::string, std::less<>> _blocked;
    std::map<std::string, Core::Social::Presence, std::less<>> _online;
    std::vector<PlayerCard> _recent;
    std::set<std::string> _recentChecked; // in this run
    std::string _published;               // what others see of the player: character and rating,
    std::string _cardBody;                // and the card

    Core::Social::Presence _presence = Core::Social::Presence::Online;
    bool _watching = false;
    bool _refreshing = false;
    bool _refreshAgain = false;
    std::vector<Wish> _wishes; // one about each player: the latest counts
    std::int32_t _wishesEnded = 0;
    std::int32_t _accounts = 0; // counts up with every other one
    bool _verifyingRecent = false;
    bool _publishing = false;

    Event<> _changed;
    Event<> _listChanged;
    Event<Core::Social::Presence> _presenceChanged;
    Subscription _accountChanged;
};
}
