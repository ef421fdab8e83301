#pragma once

#include "Services/Backend/IFriendsService.h"

namespace Tornik::Services::Backend
{
// Friends while there is no backend: what this device knows of them, in one file. Nobody gets a request, and nobody
// answers. In development builds an empty list is filled with players that don't exist.
class LocalFriendsService : public IFriendsService
{
public:
    static constexpr const char* FileName = "social.json";

    explicit LocalFriendsService(bool seedDemo);

    [[nodiscard]] const std::vector<FriendEntry>& Friends() const override { return _friends; }
    [[nodiscard]] const std::vector<FriendEntry>& Requests() const override { return _requests; }
    [[nodiscard]] const std::vector<PlayerCard>& Recent() const override { return _data.Recent; }
    [[nodiscard]] bool IsBlocked(std::string_view id) const override;
    [[nodiscard]] bool IsDemo() const override { return _data.Demo; }
    Event<>& Changed() override { return _changed; }

    bool SendRequest(PlayerCard card) override;
    void Accept(std::string id) override;
    void Decline(std::string id) override;
    void Remove(std::string id) override;
    void Block(std::string id) override;
    void Report(std::string id, std::string reason) override;

    void RecordRecent(std::span<const PlayerCard> cards) override;
    void VerifyRecent() override {}
    void Search(std::string query, std::function<void(FoundPlayers)> done) override; // calls back at once
    void FetchProfile(std::string id, std::function<void(std::optional<Core::Meta::ProfileCard>)> done) override;

    void SetPresence(Core::Social::Presence) override {}
    void SetWatching(bool) override {}
    void Refresh() override {}
    void ForgetLocal() override;

    void SeedDemoNow(); // only into empty lists

private:
    struct SocialFile
    {
        std::vector<FriendEntry> Entries; // in every state
        std::vector<PlayerCard> Recent;
        bool Demo = false;

        static constexpr auto Fields()
        {
            return std::tuple{Field("Entries", &SocialFile::Entries), Field("Recent", &SocialFile::Recent),
                              Field("Demo", &SocialFile::Demo)};
        }
    };

    [[nodiscard]] FriendEntry* Find(std::string_view id);
    void Read();
    void Write() const;
    void Rebuild();
    void Commit();
    void SeedDemo();

    SocialFile _data;
    std::vector<FriendEntry> _friends;
    std::vector<FriendEntry> _requests;
    Event<> _changed;
};
}
