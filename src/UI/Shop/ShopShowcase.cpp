#include "UI/Shop/ShopShowcase.h"

#include <algorithm>
#include <array>

#include "Base/Dates.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopNews.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/WorldArt.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Ads/AdGate.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopBooth.h"
#include "UI/Shop/ShopCounter.h"
#include "UI/Shop/ShopText.h"

namespace Tornik::UI
{
using Core::Meta::CosmeticSlot;
using Services::CosmeticCatalog;
using Services::MetaProgress;
using Services::SaveService;
namespace CosmeticColors = Core::Meta::CosmeticColors;
namespace Shop = Core::Meta::Shop;
namespace ShopShelf = Core::Meta::ShopShelf;

namespace
{
constexpr std::size_t RowLength = 3;
constexpr std::size_t Rows = Shop::ShowcaseCount / RowLength;

bool Owns(const Services::CosmeticDefinition& item)
{
    return Shop::Owns(SaveService::State(), item.Item());
}
}

ShopShowcase::ShopShowcase(ShopFloor shop) : _shop(shop), _pictures(shop.Context, &shop.Sheet)
{
    const auto bind = [&shop](const char* name, std::function<void()> act)
    {
        if (auto* const button = shop.Sheet.Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("vitrin-buy", [this] { Press(); });
    bind("vitrin-buy-gems", [this] { PressGems(); });
    bind("vitrin-set-buy", [this] { _shop.Counter.BuySet(_shop.Today); });
    bind("vitrin-refresh", [this] { WatchAd(); });
    bind("vitrin-set-try", [this] { TrySet(); });
    bind("vitrin-try",
         [this]
         {
             if (_seen)
                 TryOn(*_seen);
         });
}

bool ShopShowcase::IsOn(const Item& item) const
{
    const auto who = static_cast<std::int32_t>(_shop.Booth.Who());
    return Core::Meta::Looks::Chosen(SaveService::State(), who, item.Slot) == item.Id;
}

void ShopShowcase::Open()
{
    _seen = nullptr;
    _newsDay = -1;
    Stock();
}

void ShopShowcase::Stock()
{
    TakeNews();
    _wares.clear();
    _pictures.Clear();
    StockSet();
    StockDay();
    const bool isStillThere = !std::exchange(_isRenewed, false) && _seen &&
                              (_shop.Today.InShowcase(_seen->Id) || _shop.Today.InSet(_seen->Id));
    if (!isStillThere)
        _seen = FirstPick();
    Refresh();
}

// The shop's badge at home is for who hasn't been here today.
void ShopShowcase::TakeNews()
{
    const std::int32_t today = MetaProgress::Today();
    if (std::exchange(_newsDay, today) == today)
        return;
    auto& state = SaveService::State();
    _isSetNew = Core::Meta::ShopNews::SetFresh(state.ShopSeenDay, today);
    if (!Core::Meta::ShopNews::ShowcaseFresh(state.ShopSeenDay, today))
        return;
    state.ShopSeenDay = today;
    SaveService::MarkDirty();
    if (_shop.Context.Home)
        _shop.Context.Home->RefreshShopBadge();
}

const ShopShowcase::Item* ShopShowcase::FirstPick() const
{
    const auto& catalog = CosmeticCatalog::OfTheShop();
    for (const std::string& id : _shop.Today.Showcase)
        if (const Item* const item = catalog.Get(id); item && !Owns(*item))
            return item;
    for (const auto* const ids : {&_shop.Today.SetItems, &_shop.Today.Showcase})
        for (const std::string& id : *ids)
            if (const Item* const item = catalog.Get(id))
                return item;
    return nullptr;
}

// ---- The poster of the week

void ShopShowcase::StockSet()
{
    const std::string world = L::Upper(TrackText::World(_shop.Today.SetWorld));
    WorldArt::Swap(_shop.Sheet.Find("vitrin-set-art"), _land, WorldArt::Thumb(_shop.Today.SetWorld));
    const bool isNew = _isSetNew && _shop.Today.SetWas > 0;
    if (auto* const tag = _shop.Sheet.Find<Ui::Label>("vitrin-set-tag"))
    {
        tag->SetText(world.empty() ? L::T(isNew ? "YENİ SET" : "BU HAFTA")
                                   : L::F(isNew ? "YENİ SET · {0}" : "BU HAFTA · {0}", world));
        tag->SetClass("vitrin__tag--new", isNew);
    }
    Kit::SetText(_shop.Sheet, "vitrin-set-name", ShopText::SetName(_shop.Today.SetId));
    auto* const parts = _shop.Sheet.Find("vitrin-set-items");
    if (!parts)
        return;
    parts->Clear();
    for (const std::string& id : _shop.Today.SetItems)
        if (const Item* const item = CosmeticCatalog::OfTheShop().Get(id))
            AddSetPart(*parts, *item);
}

void ShopShowcase::AddSetPart(Ui::Element& in, const Item& item)
{
    auto* const part = Kit::Box(in, "vitrin__set-item focus-target", true);
    part->SetName("vitrin-item-" + item.Id);
    _pictures.Show(*Kit::Box(*part, "vitrin__set-item-art"), item.Id);
    Kit::Text(*part, L::T(item.DisplayName), "vitrin__set-item-name", true);
    Kit::OnClick(*part,
                 [this, &item]
                 {
                     _seen = &item;
                     _shop.Counter.Disarm();
                     Refresh();
                 });
    _wares.push_back({&item, part});
}

void ShopShowcase::RefreshSet() const
{
    const bool isOwned = _shop.Today.SetWas < 1;
    Kit::SetText(_shop.Sheet, "vitrin-set-was", "<s>" + L::Number(_shop.Today.SetWas) + "</s>");
    Kit::SetText(_shop.Sheet, "vitrin-set-off", L::F("%{0} UCUZ", Shop::SetOffPercent));
    Kit::SetHidden(_shop.Sheet, "vitrin-set-price", isOwned);
    const bool asks = !isOwned && _shop.Counter.IsArmed(ShopCounter::Set);
    Kit::SetHidden(_shop.Sheet, "vitrin-set-buy-icon", isOwned || asks); // the question needs the room
    const std::string price = L::Number(_shop.Today.SetGems);
    Kit::SetText(_shop.Sheet, "vitrin-set-buy-text",
                 isOwned                  ? L::T("SET SENDE")
                 : _shop.Counter.IsBusy() ? "…"
                 : asks                   ? L::F("ONAYLA · {0}", price)
                                          : price);
    if (auto* const button = _shop.Sheet.Find("vitrin-set-buy"))
    {
        button->SetClass("btn--mint", isOwned);
        button->SetClass("vitrin__set-buy--asks", asks);
    }
}

// ---- Today's six

void ShopShowcase::StockDay()
{
    auto* const grid = _shop.Sheet.Find("vitrin-grid");
    if (!grid)
        return;
    grid->Clear();
    for (std::size_t r = 0; r < Rows; ++r)
    {
        auto* const row =
            Kit::Box(*grid, r + 1 < Rows ? "vitrin__row fit-grid" : "vitrin__row vitrin__row--last fit-grid");
        for (std::size_t i = r * RowLength; i < (r + 1) * RowLength; ++i)
            AddCard(*row, i < _shop.Today.Showcase.size() ? CosmeticCatalog::OfTheShop().Get(_shop.Today.Showcase[i])
                                                          : nullptr);
    }
}

void ShopShowcase::AddCard(Ui::Element& row, const Item* item)
{
    if (!item)
    {
        Kit::Box(row, "vitrin__card vitrin__card--empty");
        return;
    }
    auto* const card = Kit::Box(row, "vitrin__card fit-ok focus-target", true);
    card->SetName("vitrin-item-" + item->Id);
    card->AddClass(ShopParts::RarityClass(item->Rarity));
    _pictures.Show(*Kit::Box(*card, "vitrin__card-art"), item->Id);
    Kit::Text(*card, L::T(item->DisplayName), "vitrin__card-name", true);
    Kit::OnClick(*card,
                 [this, item]
                 {
                     _seen = item;
                     _shop.Counter.Disarm();
                     Refresh();
                 });
    _wares.push_back({item, card, Owns(*item)});
    ShowStanding(_wares.back());
}

// Behind picture and name: that it is owned, or its price.
void ShopShowcase::ShowStanding(const Ware& ware)
{
    while (ware.Card->Count() > 2)
        ware.Card->Child(2)->Remove();
    const bool isSetPart = ware.Card->HasClass("vitrin__set-item");
    if (ware.IsOwned)
        Kit::Text(*ware.Card, L::T("SENDE"), isSetPart ? "vitrin__own vitrin__own--small fit-ok" : "vitrin__own", true);
    else if (!isSetPart)
        ShopParts::AddPrice(*ware.Card, ShopShelf::PriceOf(ware.Thing->Item()));
}

void ShopShowcase::Refresh()
{
    for (Ware& ware : _wares)
    {
        const bool isSetPart = ware.Card->HasClass("vitrin__set-item");
        ware.Card->SetClass(isSetPart ? "vitrin__set-item--sel" : "vitrin__card--sel", ware.Thing == _seen);
        ware.Card->SetClass("focus-default", ware.Thing == _seen);
        if (std::exchange(ware.IsOwned, Owns(*ware.Thing)) != ware.IsOwned)
            ShowStanding(ware);
    }
    RefreshSet();
    CountDown();
    Kit::SetHidden(_shop.Sheet, "vitrin-refresh",
                   _shop.Today.Showcase.empty() || !AdGate::Offers(Services::AdKind::Refresh));
    RefreshDetail();
}

void ShopShowcase::CountDown() const
{
    if (_shop.Today.Showcase.empty())
        return Kit::SetText(_shop.Sheet, "vitrin-next", L::T("Vitrinin hepsi sende!")); // nothing new will come
    const std::int64_t left = Dates::DayMs - Services::LiveConfigService::NowMs() % Dates::DayMs;
    const std::int64_t hours = left / Dates::HourMs;
    Kit::SetText(_shop.Sheet, "vitrin-next",
                 hours > 0 ? L::N("{0} sa sonra 6 yeni eşya", hours)
                           : L::N("{0} dk sonra 6 yeni eşya", std::max<std::int64_t>(left / Dates::MinuteMs, 1)));
}

void ShopShowcase::WatchAd()
{
    if (AdGate::Busy())
        return;
    AdGate::Watch(_shop.Context, Services::AdKind::Refresh, {},
                  [this, alive = Ref<Ui::Element>(&_shop.Sheet)](const Services::AdReward& reward)
                  {
                      using Services::AdOutcome;
                      if (!alive || alive->HasClass("hidden"))
                          return;
                      if (reward.Outcome == AdOutcome::Paid || reward.Outcome == AdOutcome::Pending)
                      {
                          _isRenewed = true;
                          Renew();
                      }
                      Refresh();
                  });
}

// ---- What is looked at

void ShopShowcase::RefreshDetail()
{
    auto* const detail = _shop.Sheet.Find("vitrin-detail");
    if (!detail)
        return;
    detail->SetClass("hidden", !_seen);
    if (!_seen)
        return;
    constexpr std::array<const char*, 4> Classes = {"vitrin__detail--common", "vitrin__detail--rare",
                                                    "vitrin__detail--epic", "vitrin__detail--legendary"};
    for (std::size_t i = 0; i < Classes.size(); ++i)
        detail->SetClass(Classes[i], i == static_cast<std::size_t>(_seen->Rarity));
    Kit::SetText(_shop.Sheet, "vitrin-detail-name", L::Upper(L::T(_seen->DisplayName)));
    Kit::SetText(_shop.Sheet, "vitrin-detail-tag", ShopParts::Kind(_seen->Rarity, _seen->Slot));
    if (auto* const art = _shop.Sheet.Find("vitrin-detail-art"))
        _pictures.Show(*art, _seen->Id);
    RefreshProgress();
    RefreshButtons();
    RefreshColors();
}

// How far the coins go.
void ShopShowcase::RefreshProgress() const
{
    const auto price = ShopShelf::PriceOf(_seen->Item());
    const bool isSaved = !Owns(*_seen) && !price.InGems && price.Amount > 0;
    Kit::SetHidden(_shop.Sheet, "vitrin-progress", !isSaved);
    if (!isSaved)
        return;
    const std::int64_t coins = MetaProgress::Wallet().Coins();
    Kit::SetText(_shop.Sheet, "vitrin-have", L::F("Sende {0}", L::Number(coins)));
    Kit::SetText(_shop.Sheet, "vitrin-short",
                 coins < price.Amount ? L::F("{0} eksik", L::Number(price.Amount - coins)) : L::T("yetiyor"));
    if (auto* const fill = _shop.Sheet.Find("vitrin-bar-fill"))
        Kit::SetRatio(*fill, static_cast<float>(coins) / static_cast<float>(price.Amount));
}

void ShopShowcase::RefreshButtons() const
{
    const auto price = ShopShelf::PriceOf(_seen->Item());
    const bool isOwned = Owns(*_seen);
    const bool isArmed = _shop.Counter.IsArmed(_seen->Id);
    const bool isForNow = !isOwned && !price.InGems && price.Amount > 0 && _shop.Today.FromServer;
    Kit::SetHidden(_shop.Sheet, "vitrin-buy-gems", !isForNow);
    Kit::SetText(_shop.Sheet, "vitrin-buy-gems-label", L::T(isArmed ? "Onayla" : "Gemle hemen"));
    Kit::SetText(_shop.Sheet, "vitrin-buy-gems-value", L::Number(Shop::GemPrice(_seen->Item())));
    const std::string amount = L::Number(price.Amount);
    if (isOwned)
    {
        const bool isOn = IsOn(*_seen);
        ShowMain(ShopParts::WearWord(_seen->Slot, isOn), {}, isOn);
    }
    else if (_shop.Counter.IsBusy())
        ShowMain("…", {}, false);
    else if (price.Amount < 1)
        ShowMain(ShopText::HowToEarn(_seen->Id), {}, false);
    else
        ShowMain(price.InGems && isArmed ? L::F("ONAYLA · {0}", amount) : amount,
                 price.InGems ? "vitrin__cta-icon--gem" : "vitrin__cta-icon--coin", false);
}

void ShopShowcase::ShowMain(std::string_view text, std::string_view icon, bool isDone) const
{
    Kit::SetText(_shop.Sheet, "vitrin-buy-text", text);
    Kit::SetHidden(_shop.Sheet, "vitrin-buy-icon", icon.empty());
    if (auto* const picture = _shop.Sheet.Find("vitrin-buy-icon"))
        for (const char* const one : {"vitrin__cta-icon--coin", "vitrin__cta-icon--gem"})
            picture->SetClass(one, icon == one);
    if (auto* const button = _shop.Sheet.Find("vitrin-buy"))
        button->SetClass("vitrin__cta--done", isDone);
}

void ShopShowcase::RefreshColors()
{
    const auto& state = SaveService::State();
    auto tints = CosmeticColors::Palette(state, _seen->Id);
    Kit::SetHidden(_shop.Sheet, "vitrin-colors", tints.empty());
    auto* const row = _shop.Sheet.Find("vitrin-colors-row");
    if (!row || tints.empty())
        return;
    row->Clear();
    tints.insert(tints.begin(), 0);
    for (const std::int32_t tint : tints)
    {
        auto* const color = Kit::Box(*row, "vitrin__color");
        auto* const swatch = Kit::Box(*color, "vitrin__color-swatch");
        if (tint == 0)
            _pictures.Show(*swatch, _seen->Id);
        else
            swatch->Set(&Ui::Style::BackgroundColor, Services::CosmeticTints::Get(tint));
        const bool isOwned = tint == 0 || CosmeticColors::Owns(state, _seen->Id, tint);
        Kit::Number(*color, isOwned ? "✓" : L::Number(CosmeticColors::PriceFor(_seen->Rarity)), "vitrin__color-price");
    }
}

void ShopShowcase::Press()
{
    if (!_seen || _shop.Counter.IsBusy())
        return;
    const ShopCounter::Outfit outfit{.Who = _shop.Booth.Who()};
    if (Owns(*_seen))
    {
        if (!IsOn(*_seen))
            _shop.Counter.PutOn(_seen->Id, _seen->Slot, outfit);
    }
    else
        _shop.Counter.Buy(*_seen, ShopShelf::PriceOf(_seen->Item()).InGems, outfit, "vitrin");
}

void ShopShowcase::PressGems()
{
    if (_seen && !_shop.Counter.IsBusy())
        _shop.Counter.Buy(*_seen, true, {.Who = _shop.Booth.Who()}, "vitrin_now");
}
}
