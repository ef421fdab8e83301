#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Core/Meta/News/NewsFeed.h"
#include "Engine/Waits.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services
{
// The news of the home screen. The last list lies in a file, so there is one at once and without a network. Never asks
// during a race.
class NewsService final : public std::enable_shared_from_this<NewsService>
{
public:
    static constexpr const char* FileName = "news.json";

    explicit NewsService(std::shared_ptr<Backend::PlatformSession> session);

    Event<>& Changed() { return _changed; }
    [[nodiscard]] std::vector<Core::Meta::NewsItem> Active() const; // live now
    [[nodiscard]] std::int64_t Now() const;                         // by the backend's clock, Unix ms

    void SetBuild(std::string build); // nothing is asked before
    void RefreshIfDue() { Request(false); }
    void RetryClosed() { Request(true); } // the player wants to see news: a minute since the last try is enough

private:
    void Request(bool closed);
    Task<> AskAfterRace();
    Task<> Fetch(std::string lang, std::int64_t now);
    void Store(const std::string& reply) const;
    void Arm();

    const std::shared_ptr<Backend::PlatformSession> _session;
    const std::string _path;
    std::optional<Core::Meta::NewsCache> _cache;
    std::int64_t _lastFetch = Core::Meta::NewsFeed::Never; // device ms, as the next
    std::int64_t _edge = 0;                                // when an item starts or ends; 0 without one
    std::string _lastIdentity;                             // language and build of the last fetch
    std::optional<std::string> _build;
    bool _fetching = false;
    bool _deferred = false; // until the race is over
    WaitOwner _wake;
    Event<> _changed;
    Subscription _signedIn;
    Subscription _pause;
};
}
