#include "UI/News/NewsSheet.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Base/Dates.h"
#include "Core/Meta/News/NewsArt.h"
#include "Core/Meta/News/NewsFeed.h"
#include "Core/Meta/News/NewsLinks.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Kit/ClampedText.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/DateText.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "Services/NewsImageCache.h"
#include "Services/NewsService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/CupSheet.h"
#include "UI/Season/EventsSheet.h"
#include "UI/Shop/ShopSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Meta::NewsButton;
using Core::Meta::NewsWhen;
namespace NewsFeed = Core::Meta::NewsFeed;
namespace NewsLinks = Core::Meta::NewsLinks;

namespace
{
constexpr std::int32_t MaxPoints = 5;
constexpr int TitleLines = 2;
constexpr std::int64_t LeaveMs = 200; // until the sheet is gone, with its pictures

// Panel units, and shares of the list's.
constexpr float GridBottom = 44;
constexpr float BottomGap = 12;
constexpr float CardGap = 26;
constexpr float CardsInView = 3;
constexpr float TallCardsInView = 2.5f; // when their texts need it
constexpr float ArtMax = 200;
constexpr float ArtShare = 0.26f;

std::int64_t Now()
{
    const auto* const news = ServiceLocator::TryGet<NewsService>();
    return news ? news->Now() : Dates::NowMs();
}

std::string WhenText(const Core::Meta::NewsItem& item)
{
    const auto [when, days] = NewsFeed::When(item, Now());
    switch (when)
    {
    case NewsWhen::Today:
        return L::T("Bugün");
    case NewsWhen::LastDay:
        return L::T("Son gün");
    case NewsWhen::DaysLeft:
        return L::N("{0} gün kaldı", days);
    default:
        return DateText::Day(item.Start);
    }
}
}

NewsSheet::NewsSheet(MenuContext& context)
    : MenuSheet(context, "news-sheet"), _pictures([this] { return ArtInView(); }, [](std::string url)
                                                  { return NewsImageCache::Default().Image(std::move(url)); })
{
    if (!SheetElement())
        return;
    BindBack("news-close");
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
    if (auto* const first = Find("news-feat"))
    {
        first->AddClass(Kit::FocusTarget);
        first->On(Ui::EventKind::Click,
                  [this](Ui::UiEvent& event)
                  {
                      if (Kit::ClickedButton(event) || _shown.empty())
                          return;
                      UiSound::Click();
                      Read(_shown.front());
                  });
    }
    OnClick("news-feat-go", [this] { Act(_shown.front()); });
    OnClick("news-detail-go", [this] { Act(_read); });
    if (auto* const side = Find<Ui::ScrollView>("news-side"))
    {
        side->On(Ui::EventKind::Changed, [this](Ui::UiEvent&) { _pictures.Scrolled(); });
        side->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { FitCards(); });
    }
}

void NewsSheet::Open()
{
    auto* const news = ServiceLocator::TryGet<NewsService>();
    auto items = news ? news->Active() : std::vector<NewsItem>();
    if (!SheetElement())
        return;
    if (!NewsFeed::CanOpen(items))
    {
        Context.Toast(L::T("Haberler yakında burada"));
        if (news)
            news->RetryClosed();
        return;
    }
    const double asked = Clock::RealNow();
    _seen = SaveService::State().NewsSeenPub;
    _kind.clear();
    ListenTo<NewsService>([this] { Follow(); });
    Take(std::move(items));
    Show();
    Analytics::Log("news_open", {{"count", _all.size()}});
    EndOfFrame(_drawn).Then(
        [this, asked]
        {
            const double ms = (Clock::RealNow() - asked) * 1000;
            GameLog::Info(Format("News: ekran {0:0} ms'de cizildi, {1} haber", ms, _all.size()));
        });
}

void NewsSheet::Take(std::vector<NewsItem> items)
{
    _all = std::move(items);
    if (NewsFeed::MarkSeen(SaveService::State(), _all))
        SaveService::MarkDirty();
    if (Context.Home)
        Context.Home->RefreshNewsDot();
    ShowChips();
    CloseItem();
    ShowList();
}

// Not under the eyes of who reads one, and the list stays where it is when it brings nothing new.
void NewsSheet::Follow()
{
    auto items = ServiceLocator::Get<NewsService>().Active();
    if (IsOpen() && !IsReading() && !items.empty() && items != _all)
        Take(std::move(items));
}

void NewsSheet::Hide()
{
    _drawn.Cancel();
    MenuSheet::Hide();
    SheetElement()->After(LeaveMs,
                          [this]
                          {
                              if (!IsOpen())
                                  _pictures.Clear();
                          });
}

void NewsSheet::Back()
{
    if (!IsReading())
    {
        MenuSheet::Back();
        return;
    }
    UiSound::Click();
    CloseItem();
    ShowList();
}

// ---- The list

void NewsSheet::ShowChips()
{
    auto* const chips = Find<Ui::ScrollView>("news-chips");
    if (!chips)
        return;
    chips->Clear();
    std::vector<std::string_view> kinds = {""};
    for (const std::string_view kind : Core::Meta::NewsArt::Kinds)
        if (std::ranges::find(_all, kind, &NewsItem::Kind) != _all.end())
            kinds.push_back(kind);
    _kind = Core::Meta::Lists::Contains(kinds, _kind) ? _kind : std::string();
    chips->SetClass("hidden", kinds.size() < 3); // there is nothing to choose
    for (const std::string_view kind : kinds)
    {
        auto* const chip = chips->Add<Ui::Button>("", "news__chip");
        chip->SetClass("news__chip--on", kind == _kind);
        Kit::Text(*chip, kind.empty() ? L::T("Tümü") : L::NewsKind(kind), "news__chip-pill", true);
        Kit::OnClick(*chip,
                     [this, chip, kind]
                     {
                         _kind = kind;
                         for (const auto& other : chip->Parent()->Children())
                             other->SetClass("news__chip--on", other.get() == chip);
                         ShowList();
                     });
    }
}

void NewsSheet::ShowList()
{
    _shown.clear();
    std::ranges::copy_if(_all, std::back_inserter(_shown),
                         [this](const NewsItem& item) { return _kind.empty() || item.Kind == _kind; });
    if (_shown.empty())
        return;
    const NewsItem& first = _shown.front();
    ShowTag(Find<Ui::Label>("news-feat-tag"), first);
    ShowWords("news-feat-title", first.Title, TitleLines);
    ShowWords("news-feat-line", first.Line, 1);
    const std::string button = ButtonText(first);
    SetText("news-feat-go", button.empty() ? L::T("OKU") : button);
    if (auto* const art = Find("news-feat-art"))
        _pictures.Show(*art, first);

    auto* const side = Find<Ui::ScrollView>("news-side");
    if (!side)
        return;
    while (_cards.size() + 1 < _shown.size())
        AddCard(*side);
    for (std::size_t i = 0; i < _cards.size(); ++i)
    {
        const bool isUsed = i + 1 < _shown.size();
        _cards[i].Root->SetClass("hidden", !isUsed);
        _cards[i].Root->SetClass("news__mini--last", i + 2 == _shown.size());
        if (isUsed)
            ShowCard(_cards[i], i + 1);
    }
    if (auto* const grid = Find("news-grid"))
        grid->SetClass("news__grid--solo", _shown.size() < 2);
    side->SetOffset({0, 0});
    side->After(0, [this] { FitCards(); });
}

NewsSheet::Card& NewsSheet::AddCard(Ui::Element& in)
{
    Card card{};
    card.Root = Kit::Box(in, "news__card news__mini");
    card.Art = Kit::Box(*card.Root, "news__art news__mini-art");
    card.Words = Kit::Box(*card.Root, "news__mini-text");
    card.Tag = Kit::Text(*card.Words, {}, "news__tag", true);
    card.Title = Kit::Text(*card.Words, {}, "news__mini-t", true);
    card.When = Kit::Text(*card.Words, {}, "news__mini-m news__body-text");
    card.Dot = Kit::Box(*card.Root, "news__dot");
    SheetFx::Pulse(card.Dot);
    Kit::MakeTappable(*card.Root,
                      [this, index = _cards.size()]
                      {
                          UiSound::Click();
                          Read(_shown[_cards[index].Item]);
                      });
    return _cards.emplace_back(card);
}

void NewsSheet::ShowCard(Card& card, std::size_t item)
{
    const NewsItem& news = _shown[item];
    card.Item = item;
    ShowTag(card.Tag, news);
    ShowClamped(*card.Title, news.Title, TitleLines);
    card.When->SetText(WhenText(news));
    card.Dot->SetClass("hidden", news.Pub <= _seen);
    _pictures.Show(*card.Art, news);
}

void NewsSheet::ShowWords(std::string_view label, std::string_view text, int lines) const
{
    if (auto* const found = Find<Ui::Label>(label))
        ShowClamped(*found, text, lines);
}

void NewsSheet::ShowTag(Ui::Label* tag, const NewsItem& item) const
{
    if (!tag)
        return;
    tag->SetText(L::Upper(L::NewsKind(item.Kind)));
    for (const std::string_view kind : Core::Meta::NewsArt::Kinds)
        tag->SetClass("news__tag--" + std::string(kind), kind == Core::Meta::NewsArt::KnownKind(item.Kind));
}

// ---- One of them

bool NewsSheet::IsReading() const
{
    const auto* const page = Find("news-detail");
    return page && !page->HasClass("hidden");
}

void NewsSheet::Read(const NewsItem& item)
{
    _read = item;
    ShowTag(Find<Ui::Label>("news-detail-tag"), _read);
    SetText("news-detail-date", DateText::Day(_read.Pub));
    ShowWords("news-detail-title", _read.Title, TitleLines);
    if (auto* const points = Find<Ui::ScrollView>("news-detail-points"))
    {
        points->Clear();
        points->SetOffset({});
        for (const std::string& point : _read.Points)
            if (points->Count() < MaxPoints)
            {
                auto* const row = Kit::Box(*points, "news__point");
                Kit::Box(*row, "news__point-dot");
                Kit::Text(*row, point, "news__point-text news__body-text");
            }
    }
    ShowText("news-detail-go", ButtonText(_read));
    if (auto* const art = Find("news-detail-art"))
        _pictures.Show(*art, _read);
    SetHidden("news-grid", true);
    SetHidden("news-chips", true);
    SetHidden("news-detail", false);
    Analytics::Log("news_detail", {{"id", _read.Id}});
    _pictures.Load();
}

void NewsSheet::CloseItem()
{
    const auto* const chips = Find<Ui::ScrollView>("news-chips");
    SetHidden("news-detail", true);
    SetHidden("news-grid", false);
    SetHidden("news-chips", chips && chips->Count() < 3);
}

// ---- Where it leads

std::string NewsSheet::ButtonText(const NewsItem& item) const
{
    const NewsButton button = NewsFeed::Button(item);
    if (button == NewsButton::Link)
        return L::T("BAĞLANTIYI AÇ");
    if (button == NewsButton::None)
        return {};
    return L::T(item.Target == "season"        ? "SEZONA BAK"
                : item.Target == "map"         ? "HARİTAYI AÇ"
                : item.Target == "shop-vitrin" ? "VİTRİNE BAK"
                                               : "KUPAYA GİT");
}

void NewsSheet::Act(const NewsItem& item)
{
    const NewsItem chosen = item; // the list may go while it acts
    if (ButtonText(chosen).empty())
        Read(chosen);
    else if (NewsFeed::Button(chosen) == NewsButton::Link)
        OpenLink(chosen.Link);
    else
        GoTo(chosen.Target);
}

void NewsSheet::GoTo(std::string_view target)
{
    if (Context.Home && Context.Home->CampMode())
    {
        Context.Toast(L::T("Antrenmandan sonra açılır"));
        return;
    }
    Analytics::Log("news_go", {{"target", target}});
    Hide();
    if (target == "season")
    {
        if (auto* const season = Context.Nav.Get<EventsSheet>())
            season->Open();
    }
    else if (target == "cup")
    {
        if (auto* const cup = Context.Nav.Get<CupSheet>())
            cup->Open();
    }
    else if (target == "shop-vitrin")
    {
        if (auto* const shop = Context.Nav.Get<ShopSheet>())
            shop->Open();
    }
    else if (Context.Home && Context.Home->GuidedFirst())
        Context.StartGuided("adventure");
    else
        Context.OpenStory();
}

void NewsSheet::OpenLink(const std::string& link) const
{
    if (!NewsLinks::LinkOk(link))
    {
        GameLog::Warn("News: dis baglanti denetimden gecmedi, acilmadi");
        return;
    }
    Analytics::Log("news_link");
    if (!Device::OpenWebAddress(NewsLinks::ForBrowser(link)))
        Context.Toast(L::T("Bağlantı açılamadı"));
}

// ---- Places

void NewsSheet::Fit()
{
    const Rect place = SheetElement()->LayoutRect();
    if (!SheetElement()->Panel() || !(place.Width > 0))
        return;
    const Ui::Edges insets = SafeAreaPadding::Insets(SheetElement()->Panel());
    const float side = SafeAreaPadding::SideMargin(insets);
    for (const char* const name : {"news-top", "news-grid", "news-detail"})
        if (auto* const part = Find(name))
        {
            part->Set(&Ui::Style::Left, side);
            part->Set(&Ui::Style::Right, side);
            if (part->Name() != "news-top")
                part->Set(&Ui::Style::Bottom, std::max(insets.Bottom + BottomGap, GridBottom));
        }
    SheetElement()->SetClass("news--narrow", Kit::IsNarrow(*SheetElement()));
}

// Three of them fill the list; longer texts get taller ones, all alike.
void NewsSheet::FitCards()
{
    const auto* const side = Find<Ui::ScrollView>("news-side");
    const Rect view = side ? side->Viewport()->LayoutRect() : Rect();
    if (!(view.Height > 0 && view.Width > 0))
        return _pictures.Load(); // one alone has no list beside it
    const float room = view.Height - 2 * CardGap;
    const float normal = std::floor(room / CardsInView);
    float frame = 0, need = 0;
    for (const Card& card : _cards)
        if (!card.Root->HasClass("hidden"))
        {
            const Ui::Edges padding = card.Root->Padding(), border = card.Root->Border();
            frame = padding.Top + padding.Bottom + border.Top + border.Bottom;
            need = std::max(need, frame + card.Words->LayoutRect().Height);
        }
    const float height = need <= normal ? normal : std::max(std::ceil(need), std::floor(room / TallCardsInView));
    const float art = std::clamp(normal - frame, 0.0f, std::min(ArtMax, std::floor(view.Width * ArtShare)));
    for (const Card& card : _cards)
    {
        card.Root->Set(&Ui::Style::Height, height);
        card.Art->Set(&Ui::Style::Width, art);
        card.Art->Set(&Ui::Style::Height, art);
    }
    _pictures.Load();
}

std::vector<Ui::Element*> NewsSheet::ArtInView() const
{
    if (!IsOpen())
        return {};
    if (IsReading())
        return {Find("news-detail-art")};
    std::vector<Ui::Element*> arts = {Find("news-feat-art")};
    const auto* const side = Find<Ui::ScrollView>("news-side");
    for (const Card& card : _cards)
        if (side && !card.Root->HasClass("hidden") && card.Root->WorldRect().Overlaps(side->Viewport()->WorldRect()))
            arts.push_back(card.Art);
    return arts;
}
}
