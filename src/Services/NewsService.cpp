/*
 * Keeps the list of news current: starts from the one saved on disk, asks the backend when a newer
 * one is due, and saves what it gets. Sign-in, the return from a pause, a new build, the end of a
 * race and a timer all lead to Request, which alone decides whether to ask. Nothing is asked until
 * SetBuild has been called. A good reply replaces the list, sets the timer for the next item's
 * start or end and then tells the listeners.
 */
#include "Services/NewsService.h"

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "Services/AppLifecycle.h"
#include "Services/Backend/Busy.h"
#include "Services/Backend/IOpsService.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/SceneFlow.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
std::optional<NewsCache> ReadFile(const std::string& path)
{
    try
    {
        const auto text = Files::TryReadText(path);
        return text ? NewsFeed::ReadCache(*text) : std::nullopt;
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("News: liste okunamadi: ") + error.what());
        return {};
    }
}
}

NewsService::NewsService(std::shared_ptr<Backend::PlatformSession> session)
    : _session(std::move(session)), _path(Device::DataFile(FileName)), _cache(ReadFile(_path))
{
    if (_cache)
    {
        // Carried over from the saved list, so that a restart doesn't count as never having asked.
        _lastFetch = _cache->Fetched;
        _lastIdentity = _cache->Identity();
        Arm();
    }
    _signedIn = _session->SignedIn().Subscribe([this] { RefreshIfDue(); });
    _pause = AppLifecycle::PauseChanged().Subscribe(
        [this](bool paused)
        {
            if (!paused)
                RefreshIfDue();
        });
}

std::int64_t NewsService::Now() const
{
    return _cache ? NewsFeed::ServerNow(*_cache, Dates::NowMs()) : Dates::NowMs();
}
std::vector<NewsItem> NewsService::Active() const
{
    return _cache ? NewsFeed::Active(_cache->Items, Now()) : std::vector<NewsItem>();
}

void NewsService::SetBuild(std::string build)
{
    _build = std::move(build);
    RefreshIfDue();
}

void NewsService::Request(bool closed)
{
    if (!_build || _fetching)
        return;
    if (SceneFlow::IsRacing())
    {
        // Only the first request during a race starts a wait; the others join it.
        if (!std::exchange(_deferred, true))
            AskAfterRace().Forget();
        return;
    }
    const std::int64_t now = Dates::NowMs();
    const std::string lang = L::English() ? "en" : "tr";
    std::string identity = NewsFeed::Identity(lang, *_build);
    // Any of three grounds is enough: the list is due by age or identity, an item's edge has come,
    // or the player wants news and the gap since the last try has passed.
    if (!NewsFeed::ShouldFetch(_lastFetch, _lastIdentity, now, identity) &&
        !NewsFeed::EdgeDue(_edge, _lastFetch, now) && !(closed && NewsFeed::Gap(_lastFetch, now)))
        return;
    // One that fails counts too, or a dead backend would be asked without end.
    _lastFetch = now;
    _lastIdentity = std::move(identity);
    // A used edge must not call for another fetch; Arm sets the next one from a fresh list.
    _edge = 0;
    Fetch(lang, now).Forget();
}

Task<> NewsService::AskAfterRace()
{
    // Nobody holds the forgotten task, so it keeps the service alive itself while it waits.
    const auto self = shared_from_this();
    co_await SceneFlow::RaceIsOver();
    // Cleared first, so that a race begun meanwhile can be waited for anew.
    _deferred = false;
    RefreshIfDue();
}

Task<> NewsService::Fetch(std::string lang, std::int64_t now)
{
    const auto self = shared_from_this();
    const Backend::Busy fetching(_fetching);
    // A copy, as SetBuild may change the build during the call, and the list must be filed under
    // the one it was asked for.
    const std::string build = *_build;
    const Backend::CallReply answer =
        co_await _session->Call("news_list", NewsFeed::RequestBody(Backend::OpsPlatform::Current, build, lang), true);
    if (!answer.Ok())
        co_return;
    auto reply = NewsFeed::ParseReply(answer.Payload);
    if (!reply)
    {
        GameLog::Warn("News: news_list yaniti okunamadi");
        co_return;
    }
    // Set before Store and Arm, which both read it. The time is that of the request, not of the
    // reply.
    _cache = NewsCache{lang, build, now, reply->At, std::move(reply->Items)};
    Store(answer.Payload);
    Arm();
    _changed();
}

void NewsService::Store(const std::string& reply) const
{
    TryOrWarn("News: liste yazilamadi",
              [&] { Files::Replace(_path, NewsFeed::CacheFile(reply, _cache->Lang, _cache->Bld, _cache->Fetched)); });
}

// Asks again when the next item starts or ends.
void NewsService::Arm()
{
    // At most one timer runs, the one for the current list.
    _wake.Cancel();
    _edge = NewsFeed::EdgeOnDevice(*_cache);
    if (_edge < 1)
        return;
    const std::int64_t left = NewsFeed::WakeAt(_edge, _lastFetch) - Dates::NowMs();
    // A moment already past gives a wait of 0 instead of a negative one.
    RealSeconds(static_cast<double>(std::max<std::int64_t>(left, 0)) / 1000, _wake).Then([this] { RefreshIfDue(); });
}
}
