#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Core/Meta/News/NewsItem.h"

namespace Tornik::Core::Meta
{
struct MetaState;

enum class NewsWhen : std::uint8_t
{
    Today = 0,
    LastDay = 1,
    DaysLeft = 2,
    Date = 3
};
enum class NewsButton : std::uint8_t
{
    None = 0,
    Game = 1,
    Link = 2
};

struct NewsReply
{
    std::int64_t At = 0; // server clock
    std::vector<NewsItem> Items;
};

// The last good reply as the device keeps it, with what it was asked for.
struct NewsCache
{
    std::string Lang;
    std::string Bld;
    std::int64_t Fetched = 0; // device clock
    std::int64_t At = 0;      // server clock
    std::vector<NewsItem> Items;

    [[nodiscard]] std::string Identity() const;
};

struct NewsDate
{
    NewsWhen When = NewsWhen::Today;
    std::int32_t Days = 0; // with DaysLeft

    bool operator==(const NewsDate&) const = default;
};

// The news of the home screen: how they are asked for and kept, which are live, which are unread, when to ask again.
namespace NewsFeed
{
constexpr std::int32_t OpenAt = 4; // fewer live items are no feed
constexpr std::int64_t RefreshMs = 600'000;
constexpr std::int32_t MaxItems = 20;
constexpr std::int64_t EdgeGapMs = 60'000; // between fetches that an item's start or end causes
constexpr std::int64_t EdgeMarginMs = 1'000;
using Dates::DayMs;
constexpr std::int32_t CountdownDays = 7;
constexpr std::int64_t Never = -1; // as the time of the last fetch

[[nodiscard]] std::string Identity(std::string_view lang, std::string_view bld);
[[nodiscard]] std::string RequestBody(std::string_view pf, std::string_view bld, std::string_view lang);
[[nodiscard]] std::optional<NewsReply> ParseReply(std::string_view json);
[[nodiscard]] std::string CacheFile(std::string_view replyJson, std::string_view lang, std::string_view bld,
                                    std::int64_t fetchedMs);
[[nodiscard]] std::optional<NewsCache> ReadCache(std::string_view text);

[[nodiscard]] std::vector<NewsItem> Active(std::span<const NewsItem> items, std::int64_t nowMs);
[[nodiscard]] bool CanOpen(std::span<const NewsItem> active);
[[nodiscard]] bool Badge(std::span<const NewsItem> active, std::int64_t seenPub);
[[nodiscard]] bool Dot(const MetaState& state, std::span<const NewsItem> active);
bool MarkSeen(MetaState& state, std::span<const NewsItem> active);

// When to fetch, by the device's clock. A clock that was moved back never holds a fetch up.
[[nodiscard]] bool Due(std::int64_t lastFetchMs, std::int64_t nowMs);
[[nodiscard]] bool ShouldFetch(std::int64_t lastFetchMs, std::string_view lastIdentity, std::int64_t nowMs,
                               std::string_view identity);
[[nodiscard]] bool Gap(std::int64_t lastFetchMs, std::int64_t nowMs);
[[nodiscard]] bool EdgeDue(std::int64_t edgeDeviceMs, std::int64_t lastFetchMs, std::int64_t nowMs);
[[nodiscard]] std::int64_t NextEdge(std::span<const NewsItem> items, std::int64_t serverNowMs); // 0 without one
[[nodiscard]] std::int64_t EdgeOnDevice(const NewsCache& cache);                                // 0 without one
[[nodiscard]] std::int64_t WakeAt(std::int64_t edgeDeviceMs, std::int64_t lastFetchMs);
[[nodiscard]] std::int64_t Skew(const NewsCache& cache); // server minus device
[[nodiscard]] std::int64_t ServerNow(const NewsCache& cache, std::int64_t deviceNowMs);

[[nodiscard]] NewsDate When(const NewsItem& item, std::int64_t nowMs);
[[nodiscard]] NewsButton Button(const NewsItem& item);
}
}
