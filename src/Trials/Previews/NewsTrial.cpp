/*
 * Fills the news with made-up items and shows them as the words after "news" ask. ShowNews picks
 * one of three lists, sets how much of it the player has seen, and cuts or reorders it. Publish
 * then writes the list as a backend reply in the cache file and makes a new news service while
 * that file is in place, so the items go through the service's own reading instead of being handed
 * to the sheet. The sheet opens, or the dot at home is refreshed, after that, and taps on the
 * sheet come last.
 */
#include "Trials/Previews/NewsTrial.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Text.h"
#include "Core/Meta/News/NewsFeed.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Engine/Device/Device.h"
#include "Services/Backend/GameServerSession.h"
#include "Services/L.h"
#include "Services/NewsService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/News/NewsSheet.h"

namespace Tornik::UI
{
using Core::Meta::NewsItem;
using Core::Meta::MiniJson::Quote;
using Core::Meta::NewsFeed::CacheFile;
using Services::NewsService;

namespace
{
constexpr std::int64_t Hour = Dates::HourMs;
constexpr std::int64_t Day = Dates::DayMs;
// An index into what Samples returns. ShowNews takes the Pub of item 3, five hours ago, as the
// latest one seen, so those of one, two and three hours ago are new. This holds while Samples goes
// from newest to oldest and has more than three items.
constexpr std::size_t SeenBefore = 3; // of the samples; those before it are new

// ---- What there is to read

struct Texts
{
    std::string Title;
    std::string Line;
};
NewsItem Item(std::string_view kind, Texts texts, std::int64_t start, std::int64_t end, std::string_view picture,
              std::string_view target)
{
    NewsItem item;
    item.Kind = kind;
    item.Title = std::move(texts.Title);
    item.Line = std::move(texts.Line);
    // Reads item.Line, as texts.Line has been moved from by now. The line is thus the first of
    // three points.
    item.Points = {item.Line, Sample("Bütün liglerde geçerli.", "It counts in all leagues."),
                   Sample("Her gün yeni bir şey var.", "There is something new every day.")};
    item.Pub = item.Start = start;
    item.End = end;
    item.ImageKey = picture;
    item.Target = target;
    return item;
}

std::vector<NewsItem> Samples(std::int64_t now)
{
    // The hours count back from now: 26 means a start one day and two hours ago. All end three
    // days from now, so none has run out when it is shown.
    const auto item =
        [now](std::string_view kind, std::int32_t hours, Texts texts, std::string_view picture, std::string_view target)
    { return Item(kind, std::move(texts), now - hours * Hour, now + 3 * Day, picture, target); };
    std::vector<NewsItem> items = {
        item("sezon", 1,
             {Sample("Kuzey Işıkları Sezonu başladı", "The Northern Lights season is here"),
              Sample("30 kademe, sonunda Hale seni bekliyor.", "30 tiers, and the Halo waits at the end.")},
             "", "season"),
        item("magaza", 2,
             {Sample("Haftanın seti: Boğaz Kaptanı", "Set of the week: Bosphorus Captain"),
              Sample("Üç parça bir arada, tek tek almaktan ucuz.", "Three pieces together, for less than one by one.")},
             "char:water", "shop-vitrin"),
        item("etkinlik", 3,
             {Sample("Kupa pisti: Galata", "This week's Cup: Galata"),
              Sample("On yarış hakkın var.", "You have ten races.")},
             "poster:istanbul-3", "cup"),
        item("magaza", 5,
             {Sample("Günün vitrini: Kar Gözlüğü", "Today's pick: Snow Goggles"),
              Sample("Yarına kadar vitrinde.", "On show until tomorrow.")},
             "", "shop-vitrin"),
        item("guncelleme", 26,
             {Sample("1.4: daha akıcı iniş", "1.4: smoother landings"),
              Sample("Yere basınca hız kaybetmezsin.", "You keep your speed as you land.")},
             "", ""),
        item("dunya", 30,
             {Sample("İzlanda'nın 10 durağı açıldı", "Iceland's 10 stops are open"),
              Sample("Gayzerler seni yukarı taşır.", "Its geysers carry you up.")},
             "pano:volkan", "map"),
        item("topluluk", 40,
             {Sample("En iyi slam klibi yarışması", "Best slam clip contest"),
              Sample("Klibini paylaş, oyuncular seçsin.", "Share your clip, and let players choose.")},
             "", "")};
    // The last item has no target, which ButtonJson would prefer, so this link becomes its button.
    // An item added after it would get the link instead. The guncelleme item keeps neither and
    // shows news without a button.
    items.back().Link = "https://discord.gg/tornik";
    return items;
}

// What the calendar writes by itself, with short names or the longest ones.
std::vector<NewsItem> Calendar(std::int64_t now, bool isLong)
{
    // Rounds down to a whole day: 10 days and 5 hours become 10 days. The items start and end on
    // such borders, whatever the hour of the preview.
    const std::int64_t today = now - now % Day;
    const std::string track = isLong ? Sample("İstanbul 10", "Mediterranean 10") : Sample("İzlanda 3", "Iceland 3");
    const std::string set = isLong ? Sample("Zirve Seti", "Bosphorus Set") : Sample("Kor Seti", "Ember Set");
    // A season lasts 28 days from here, so counted from today's start the long one has 3 days left
    // and the other 18.
    const std::int64_t season = today - (isLong ? 25 : 10) * Day;
    std::vector<NewsItem> items = {
        Item("magaza",
             {Sample("Vitrin yenilendi", "New showcase today"),
              Sample("Bugünün vitrini hazır.", "Today's showcase is ready.")},
             today, today + Day, "", "shop-vitrin"),
        Item("etkinlik",
             {Sample("Bu haftanın Kupası: ", "This week's Cup: ") + track,
              Format(Sample("Haftalık Kupa bu hafta {0} parkurunda.", "The Weekly Cup runs on {0} this week."), track)},
             today - 2 * Day, today + 5 * Day, isLong ? "pano:istanbul" : "poster:volkan-3", "cup"),
        Item("magaza",
             {Format(Sample("Bu hafta mağazada {0}", "{0} is in the shop"), set),
              Sample("Üç parça bir arada, tek tek almaktan %25 ucuz.",
                     "Three pieces together, 25% less than buying them one by one.")},
             today - 2 * Day, today + 5 * Day, isLong ? "pano:alpler" : "pano:volkan", "shop-vitrin"),
        Item("sezon",
             {Format(Sample("Sezon {0} başladı", "Season {0} is here"), isLong ? 12 : 3),
              Sample("Yeni sezon 28 gün sürüyor.", "The new season runs for 28 days.")},
             season, season + 28 * Day, "", "season")};
    return items;
}

// As long as the backend lets them be.
std::vector<NewsItem> Longest(std::int64_t now)
{
    const Texts texts{
        Sample("Kuzey Işıkları Kupası'nın bütün parkurları bu hafta sonu herkese açılıyor, ödüller iki katına çıkıyor",
               "All tracks of the Northern Lights Cup open to everybody this weekend, and every reward is doubled"),
        Sample("Buzulların üstünden geçen en uzun parkurda, gece yarısına kadar, arkadaşlarınla yarışabilirsin.",
               "On the longest track of all, over the glaciers, you can race with your friends until midnight.")};
    // The ends lie between 12 hours and 20 days ahead, which puts short and long times left side
    // by side. The last two have neither target nor link, and so no button.
    std::vector<NewsItem> items = {Item("etkinlik", texts, now - 2 * Day, now + 5 * Day, "poster:istanbul-3", "cup"),
                                   Item("etkinlik", texts, now - 6 * Day, now + 12 * Hour, "poster:volkan-3", "cup"),
                                   Item("magaza", texts, now - 3 * Day, now + 56 * Hour, "char:water", "shop-vitrin"),
                                   Item("guncelleme", texts, now - 9 * Day, now + 20 * Day, "", ""),
                                   Item("topluluk", texts, now - 2 * Day, now + 9 * Day, "", "")};
    for (NewsItem& item : items)
    {
        // Five points, each the line and the title together, replace the three from Item. Pub
        // moves to a minute ago, while Start stays days back.
        item.Points.assign(5, texts.Line + " " + texts.Title);
        item.Pub = now - Dates::MinuteMs;
    }
    return items;
}

// ---- As the backend sends it

std::string ButtonJson(const NewsItem& item)
{
    // A target wins over a link, and with neither there is no cta at all. A piece ends in a comma
    // because ReplyJson puts it right before "prio"; an empty piece leaves the JSON valid.
    return !item.Target.empty() ? Format(R"("cta":{{"type":"game","target":{0}}},)", Quote(item.Target))
           : !item.Link.empty() ? Format(R"("cta":{{"type":"link","url":{0}}},)", Quote(item.Link))
                                : std::string();
}

std::string ReplyJson(const std::vector<NewsItem>& items, std::int64_t now)
{
    std::vector<std::string> texts;
    std::int32_t number = 0;
    for (const NewsItem& item : items)
    {
        std::vector<std::string> points;
        // Quoted one by one before they are joined, so a comma inside a point doesn't split it.
        std::ranges::transform(item.Points, std::back_inserter(points),
                               [](const std::string& point) { return Quote(point); });
        texts.push_back(Format(R"({{"id":{0},"kind":{1},"title":{2},"line":{3},"points":[{4}],)",
                               Quote("trial-" + std::to_string(++number)), Quote(item.Kind), Quote(item.Title),
                               Quote(item.Line), Text::Join(points, ",")) +
                        ButtonJson(item) +
                        Format(R"("prio":{0},"pub":{1},"start":{2},"end":{3},"img":{{"key":{4}}}}})", item.Prio,
                               item.Pub, item.Start, item.End, Quote(item.ImageKey)));
    }
    return Format(R"({{"at":{0},"items":[{1}]}})", now, Text::Join(texts, ","));
}

// The service has nothing but these, and the player's own list stays where it is.
void Publish(const std::vector<NewsItem>& items, std::int64_t now)
{
    const std::string path = Device::DataFile(NewsService::FileName);
    const std::optional<std::string> own = Files::TryReadText(path);
    // The made-up reply stays in the file just while the service is made, so the service has to
    // read it in that time. The language tag follows L::English(), as the texts from Sample do.
    Files::Replace(path, CacheFile(ReplyJson(items, now), L::English() ? "en" : "tr", "trial", now));
    Services::ServiceLocator::Register(std::make_shared<NewsService>(
        std::make_shared<Services::Backend::GameServerSession>(Services::Backend::PlatformSettings())));
    own ? Files::Replace(path, *own) : Files::Delete(path);
}

// ---- Looking at it

void PressKind(const Ui::Element& sheet, std::string_view kind)
{
    // Chips are told apart by their text, so the kind is first turned into its name in the
    // language that shows. Nothing is pressed when no chip bears that name.
    for (auto* const chip : sheet.Find("news-chips")->All<Ui::Button>())
        if (chip->Find<Ui::Label>()->Text() == L::NewsKind(kind))
            return Press(chip);
}

void ShowNews(MenuContext& menu, const Words& words)
{
    auto& state = SamplePlayer(menu);
    const std::int64_t now = Dates::NowMs();
    const bool isCalendar = words.Has("live");
    auto items = isCalendar ? Calendar(now, words.Has("long")) : words.Has("long") ? Longest(now) : Samples(now);
    // The highest value leaves nothing newer than what was seen, 0 leaves all items new, and the
    // samples are split at SeenBefore. It has to come before the list is cut or turned, since it
    // goes by an index.
    state.NewsSeenPub = isCalendar          ? std::numeric_limits<std::int64_t>::max()
                        : words.Has("long") ? 0
                                            : items[SeenBefore].Pub;
    if (words.Has("few"))
        items.resize(Core::Meta::NewsFeed::OpenAt);
    if (const std::string kind = words.After("bare"); !kind.empty())
    {
        // Takes the first item of that kind: "bare magaza" finds the sample at 1. It loses its
        // picture and moves to 0, the one before it moves to 1, and the others stay where they
        // were.
        const auto bare = std::ranges::find(items, kind, &NewsItem::Kind);
        bare->ImageKey.clear();
        std::rotate(items.begin(), bare, bare + 1); // to the front
    }
    Publish(items, now);
    if (words.Has("dot"))
        return menu.Home->RefreshNewsDot();
    auto& sheet = *menu.Nav.Get<NewsSheet>();
    sheet.Open();
    if (words.Has("shop"))
        PressKind(*sheet.SheetElement(), "magaza");
    // Runs after ShowNews has returned. The lambda refers to the sheet that menu.Nav holds, not to
    // a local copy.
    if (words.Has("plain")) // one that leads nowhere
        menu.Root->After(0, [&sheet] { Press(sheet.SheetElement()->Find("news-side")->Child(3)); });
}
}

CommandList NewsTrial::Commands()
{
    return {
        Shows("news [long|few|shop|plain|live|bare KIND|dot]",
              "the news: all, or those of the shop, one without a button, the calendar's own, one without a picture; "
              "or home with their dot",
              ShowNews)};
}
}
