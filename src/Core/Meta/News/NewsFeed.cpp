/*
 * Parses and caches the news, picks the live items and decides when to fetch again. Replies and
 * cache files go through the same ReplyOf, so a cached item meets the same checks as a fresh one.
 * Items are dated by the server's clock and fetches by the device's; Skew links the two through
 * the pair of times kept in the cache. The functions hold no state of their own: what was seen
 * lies in MetaState, and the caller keeps the fetch times.
 */
#include "Core/Meta/News/NewsFeed.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/News/NewsLinks.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Save/WireFields.h"
#include "Core/Meta/Story/ModeLocks.h"

namespace Tornik::Core::Meta
{
std::string NewsCache::Identity() const
{
    return NewsFeed::Identity(Lang, Bld);
}

namespace NewsFeed
{
namespace
{
bool HasPassed(std::int64_t lastFetchMs, std::int64_t nowMs, std::int64_t pause)
{
    // A negative last fetch means none yet. A clock set back would otherwise block fetching until
    // it caught up.
    return lastFetchMs < 0 || nowMs < lastFetchMs || SaturatingSubtract(nowMs, lastFetchMs) >= pause;
}

constexpr std::tuple ItemFields = {
    Field("id", &NewsItem::Id),     Field("kind", &NewsItem::Kind),     Field("title", &NewsItem::Title),
    Field("line", &NewsItem::Line), Field("points", &NewsItem::Points), Field("prio", &NewsItem::Prio),
    Field("pub", &NewsItem::Pub),   Field("start", &NewsItem::Start),   Field("end", &NewsItem::End),
};
constexpr std::tuple PictureFields = {
    Field("key", &NewsItem::ImageKey),
    Field("url", &NewsItem::ImageUrl),
};

std::optional<NewsItem> Item(const MiniJson::Value& raw)
{
    NewsItem item;
    MiniJson::Fill(item, raw, ItemFields);
    MiniJson::Fill(item, raw["img"], PictureFields);
    const MiniJson::Value& button = raw["cta"];
    // The type decides which field is filled, so a parsed item never gets both a target and a link
    // from its button.
    if (const std::string type = MiniJson::Str(button, "type"); type == "game")
        item.Target = MiniJson::Str(button, "target");
    else if (type == "link")
        item.Link = MiniJson::Str(button, "url");
    // An item needs an id and a window that isn't empty, since Active could never show one that
    // ends by its start.
    return !item.Id.empty() && item.Start < item.End ? std::optional(item) : std::nullopt;
}

std::optional<NewsReply> ReplyOf(const MiniJson::Value& raw)
{
    // A missing list is a bad reply, but an empty one is a valid reply without news.
    if (!raw["items"].IsList())
        return {};
    NewsReply reply{MiniJson::Num(raw, "at", 0), {}};
    // Dropped items don't count towards MaxItems; later valid ones can take their place.
    for (const MiniJson::Value& value : raw["items"].Items())
        if (auto item = Item(value); item && reply.Items.size() < MaxItems)
            reply.Items.push_back(std::move(*item));
    return reply;
}

// Both clocks of the fetch are known.
bool HasClocks(const NewsCache& cache)
{
    return cache.At >= 1 && cache.Fetched >= 1;
}
}

std::string Identity(std::string_view lang, std::string_view bld)
{
    return std::string(lang) + '|' + std::string(bld);
}

std::string RequestBody(std::string_view pf, std::string_view bld, std::string_view lang)
{
    return R"({"pf":)" + MiniJson::Quote(pf) + R"(,"bld":)" + MiniJson::Quote(bld) + R"(,"lang":)" +
           MiniJson::Quote(lang) + "}";
}

std::optional<NewsReply> ParseReply(std::string_view json)
{
    return ReplyOf(MiniJson::Parse(json));
}

std::string CacheFile(std::string_view replyJson, std::string_view lang, std::string_view bld, std::int64_t fetchedMs)
{
    // The reply goes in unquoted as a nested object, so it must be valid JSON, or ReadCache can't
    // parse the file.
    return R"({"lang":)" + MiniJson::Quote(lang) + R"(,"bld":)" + MiniJson::Quote(bld) + R"(,"fetched":)" +
           std::to_string(fetchedMs) + R"(,"reply":)" + std::string(replyJson) + "}";
}

std::optional<NewsCache> ReadCache(std::string_view text)
{
    const MiniJson::Value root = MiniJson::Parse(text);
    auto reply = ReplyOf(root["reply"]);
    if (!reply)
        return {};
    // A missing fetch time becomes 0, which HasClocks treats as unknown.
    return NewsCache{MiniJson::Str(root, "lang"), MiniJson::Str(root, "bld"), MiniJson::Num(root, "fetched", 0),
                     reply->At, std::move(reply->Items)};
}

std::vector<NewsItem> Active(std::span<const NewsItem> items, std::int64_t nowMs)
{
    std::vector<NewsItem> active;
    // The start belongs to the window and the end doesn't, so items that follow on from each other
    // never overlap.
    std::ranges::copy_if(items, std::back_inserter(active),
                         [nowMs](const NewsItem& item) { return item.Start <= nowMs && nowMs < item.End; });
    return active;
}

bool CanOpen(std::span<const NewsItem> active)
{
    return active.size() >= OpenAt;
}

bool Badge(std::span<const NewsItem> active, std::int64_t seenPub)
{
    return std::ranges::any_of(active, [seenPub](const NewsItem& item) { return item.Pub > seenPub; });
}

bool Dot(const MetaState& state, std::span<const NewsItem> active)
{
    // Unread news alone isn't enough: the feed must have enough live items to open.
    return !ModeLocks::QuietBadges(state) && CanOpen(active) && Badge(active, state.NewsSeenPub);
}

bool MarkSeen(MetaState& state, std::span<const NewsItem> active)
{
    const std::int64_t before = state.NewsSeenPub;
    // The mark only moves up, so older items can't make seen news unread again. The result tells
    // whether it moved.
    for (const NewsItem& item : active)
        state.NewsSeenPub = std::max(state.NewsSeenPub, item.Pub);
    return state.NewsSeenPub != before;
}

bool Due(std::int64_t lastFetchMs, std::int64_t nowMs)
{
    return HasPassed(lastFetchMs, nowMs, RefreshMs);
}

bool ShouldFetch(std::int64_t lastFetchMs, std::string_view lastIdentity, std::int64_t nowMs, std::string_view identity)
{
    // A changed language or build makes the kept news unsuitable, so it doesn't wait for the
    // refresh time.
    return Due(lastFetchMs, nowMs) || identity != lastIdentity;
}

bool Gap(std::int64_t lastFetchMs, std::int64_t nowMs)
{
    return HasPassed(lastFetchMs, nowMs, EdgeGapMs);
}

bool EdgeDue(std::int64_t edgeDeviceMs, std::int64_t lastFetchMs, std::int64_t nowMs)
{
    // An edge of 0 means there is none. The gap keeps an edge that stays in the past from causing
    // a fetch on each check.
    return edgeDeviceMs >= 1 && nowMs >= edgeDeviceMs && Gap(lastFetchMs, nowMs);
}

std::int64_t NextEdge(std::span<const NewsItem> items, std::int64_t serverNowMs)
{
    std::int64_t next = 0;
    for (const NewsItem& item : items)
        for (const std::int64_t edge : {item.Start, item.End})
            if (edge > serverNowMs && (next == 0 || edge < next))
                next = edge;
    return next;
}

std::int64_t EdgeOnDevice(const NewsCache& cache)
{
    // Looks from the time of the reply, not from now, so an edge that has passed since is still
    // found and makes EdgeDue true.
    const std::int64_t edge = NextEdge(cache.Items, cache.At > 0 ? cache.At : cache.Fetched);
    // The edge is in server time. With At 1000 and Fetched 400 the skew is 600, so a server edge
    // of 5000 is 4400 on the device.
    return edge < 1 ? 0 : SaturatingSubtract(edge, Skew(cache));
}

std::int64_t WakeAt(std::int64_t edgeDeviceMs, std::int64_t lastFetchMs)
{
    // Waits for the later of the edge and the end of the gap. An edge at 100000 after a fetch at
    // 70000 gives 130000 + 1000 = 131000, when EdgeDue holds.
    return SaturatingAdd(std::max(edgeDeviceMs, SaturatingAdd(lastFetchMs, EdgeGapMs)), EdgeMarginMs);
}

std::int64_t Skew(const NewsCache& cache)
{
    // Without both clocks the difference would be meaningless, so device time then stands in for
    // server time.
    return HasClocks(cache) ? cache.At - cache.Fetched : 0;
}

std::int64_t ServerNow(const NewsCache& cache, std::int64_t deviceNowMs)
{
    return SaturatingAdd(deviceNowMs, Skew(cache));
}

NewsDate When(const NewsItem& item, std::int64_t nowMs)
{
    constexpr std::string_view limited[] = {"sezon", "magaza", "etkinlik"}; // worth a countdown
    // Checked first, so a new item says today even if it is also on its last day.
    if (SaturatingSubtract(nowMs, item.Start) < DayMs)
        return {NewsWhen::Today};
    if (!Lists::Contains(limited, item.Kind))
        return {NewsWhen::Date};
    const std::int64_t left = SaturatingSubtract(item.End, nowMs);
    if (left <= DayMs)
        return {NewsWhen::LastDay};
    if (left > CountdownDays * DayMs)
        return {NewsWhen::Date};
    // Rounds up: two and a half days left give 3, exactly two give 2. The checks above keep the
    // count between 2 and 7.
    return {NewsWhen::DaysLeft, static_cast<std::int32_t>((left + DayMs - 1) / DayMs)};
}

NewsButton Button(const NewsItem& item)
{
    // A target takes precedence, and a refused one gives no button instead of falling back to the
    // link.
    if (!item.Target.empty())
        return NewsLinks::TargetOk(item.Target) ? NewsButton::Game : NewsButton::None;
    return NewsLinks::LinkOk(item.Link) ? NewsButton::Link : NewsButton::None;
}
}
}
