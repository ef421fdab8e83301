#include "UI/Shop/ShopSheet.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Shop/Shop.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Menu/RoomCamera.h"
#include "UI/Shop/ShopCollection.h"
#include "UI/Shop/ShopShowcase.h"

namespace Tornik::UI
{
using Services::Analytics;
using Services::CosmeticCatalog;
using Services::MetaProgress;
using Services::SaveService;
using Services::Backend::IWalletService;

namespace
{
constexpr std::int64_t CountMs = 1000;

std::ptrdiff_t OwnedOf(const std::vector<std::string>& ids)
{
    return std::ranges::count_if(ids,
                                 [](const std::string& id)
                                 {
                                     const auto* const item = CosmeticCatalog::OfTheShop().Get(id);
                                     return item && Core::Meta::Shop::Owns(SaveService::State(), item->Item());
                                 });
}
}

ShopSheet::ShopSheet(MenuContext& context)
    : MenuSheet(context, "shop-sheet"), _booth(context, SheetElement()),
      _counter(context, SheetElement(), [this] { Refresh(); }), _turn(context, Find("shop-stage")),
      _stock(*this, &IWalletService::ShopToday,
             [this](auto offer)
             {
                 if (offer)
                     Take(std::move(*offer));
             })
{
    if (!SheetElement())
        return;
    const ShopFloor floor{context, *SheetElement(), _booth, _counter, _today};
    _collection = std::make_unique<ShopCollection>(floor);
    _showcase = std::make_unique<ShopShowcase>(floor);
    _showcase->TryOn = [this](const Services::CosmeticDefinition& item)
    {
        Analytics::Log("shop_try", {{"via", "vitrin"}, {"id", item.Id}});
        TurnTo(Page::Collection);
        _collection->Open(item.Slot);
        _collection->Choose(item);
        _collection->Reveal();
    };
    _showcase->TrySet = [this]
    {
        Analytics::Log("shop_try", {{"via", "set"}, {"set", _today.SetId}});
        TurnTo(Page::Collection);
        _collection->TrySet();
    };
    _showcase->Renew = _counter.Outdated = [this] { _stock.Ask(); };
    BindBack("shop-close");
    OnClick("shop-crowns", [this] { OpenCrowns(); });
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&) { SafeAreaPadding::DrawIn(Find("shop-frame")); });
    SheetElement()->Every(CountMs,
                          [this]
                          {
                              if (IsOpen())
                                  _showcase->CountDown();
                          });
    OnNewDay(
        [this]
        {
            Take(OfferOfTheDay());
            _stock.Ask();
        });
}

ShopSheet::~ShopSheet() = default;

// ---- The ways in

void ShopSheet::Open()
{
    if (!_showcase)
        return;
    _page = Page::Showcase;
    Enter(Services::PlayerProgress::SelectedElement());
    _collection->Begin();
    _showcase->Open();
}

void ShopSheet::OpenCharacters(Core::Element who)
{
    if (!_collection)
        return;
    _page = Page::Collection;
    Enter(who);
    _collection->Open({});
}

void ShopSheet::OpenSlot(Slot slot, Core::Element who)
{
    if (!_collection)
        return;
    _page = Page::Collection;
    Enter(who);
    _collection->Open(slot);
}

void ShopSheet::OpenItem(const std::string& id, Core::Element who, bool isPainted)
{
    const auto* const item = CosmeticCatalog::OfTheShop().Get(id);
    if (!_collection || !item)
        return;
    OpenSlot(item->Slot, who);
    _collection->Choose(*item);
    _collection->Reveal();
    _collection->SetPaintOpen(isPainted);
}

void ShopSheet::Enter(Core::Element who)
{
    Analytics::Log("shop_view");
    _counter.Disarm();
    _today = OfferOfTheDay();
    _setOwned = OwnedOf(_today.SetItems);
    _guest = who == Services::PlayerProgress::SelectedElement() ? std::nullopt : std::optional(who);
    _booth.Dress(who);
    _booth.Ride({});
    ListenTo<IWalletService>([this] { Hear(); });
    Show();
    Resume();
    BuildPages();
    RefreshPurses();
    _stock.Ask();
}

void ShopSheet::Resume()
{
    if (Context.Stage)
        Context.Stage->EnterBooth();
    if (Context.Room)
        Context.Room->Frame(RoomCamera::Shot::Full, Find("shop-figure"));
    if (_booth.IsOutdated()) // by the crown shop: whoever comes from there wants to see it
        _collection->StopTrying();
    _booth.Show(false);
    _turn.Begin();
    Refresh();
}

// The player goes on trying.
void ShopSheet::Redress()
{
    _booth.Follow();
    _booth.Show(false);
    Refresh();
}

void ShopSheet::Hide()
{
    _turn.End();
    if (_collection)
        _collection->Close();
    if (_showcase)
        _showcase->Close();
    SaveService::Save();
    MenuSheet::Hide();
}

// ---- The day's offer

// The device knows it by the same rules; the backend may have other prices.
Core::Meta::ShopView ShopSheet::OfferOfTheDay()
{
    return Core::Meta::ShopView::Local(SaveService::State(), MetaProgress::Today(), MetaProgress::Week(),
                                       CosmeticCatalog::OfTheShop().Rules());
}

void ShopSheet::Hear()
{
    Refresh();
    _stock.AskAgain(!_today.FromServer);
}

// Mostly it is what hangs there already: then nothing moves under the player's finger.
void ShopSheet::Take(Core::Meta::ShopView offer)
{
    const auto before = std::exchange(_today, std::move(offer));
    _setOwned = OwnedOf(_today.SetItems);
    const bool isSame = CosmeticCatalog::OfTheShop().ApplyPrices(_today.Prices) == 0 &&
                        before.Showcase == _today.Showcase && before.SetItems == _today.SetItems &&
                        before.SetGems == _today.SetGems;
    if (isSame)
        return Refresh();
    _counter.Disarm(); // the player has agreed to another price
    if (_page == Page::Showcase)
        _showcase->Stock();
    else
        _collection->Rearrange();
}

// What the player got since the offer came is no longer paid for.
void ShopSheet::PriceSet()
{
    const auto owned = OwnedOf(_today.SetItems);
    const auto set = std::ranges::find(Core::Meta::Shop::Sets, _today.SetId, &Core::Meta::ShopSet::Id);
    if (std::exchange(_setOwned, owned) == owned || set == Core::Meta::Shop::Sets.end())
        return;
    const auto price = Core::Meta::Shop::SetPrice(*set, CosmeticCatalog::OfTheShop().Rules(), SaveService::State());
    _today.SetGems = price.Gems;
    _today.SetWas = price.Was;
}

// ---- Its pages

void ShopSheet::TurnTo(Page page)
{
    if (_page == page)
        return;
    _page = page;
    _counter.Disarm();
    BuildPages();
    if (page == Page::Showcase)
    {
        _collection->Close();
        _booth.Dress(_guest.value_or(Services::PlayerProgress::SelectedElement())); // whoever was leafed to last
        _showcase->Stock();
    }
    else
        _showcase->Close();
}

void ShopSheet::BuildPages()
{
    const bool isCollection = _page == Page::Collection;
    SetHidden("shop-vitrin", isCollection);
    SetHidden("shop-panel", !isCollection);
    SetHidden("shop-stage", !isCollection);
    auto* const pages = Find("shop-top-tabs");
    if (!pages)
        return;
    pages->Clear();
    AddPage(*pages, "Vitrin", !isCollection, [this] { TurnTo(Page::Showcase); });
    AddPage(*pages, "Koleksiyon", isCollection,
            [this]
            {
                if (_page == Page::Collection)
                    return;
                TurnTo(Page::Collection);
                _collection->Return();
            });
    AddPage(*pages, "Taç Dükkânı", false, [this] { OpenCrowns(); });
}

void ShopSheet::AddPage(Ui::Element& in, std::string_view text, bool isOn, std::function<void()> open)
{
    auto* const tab = Kit::Box(in, "shop__toptab focus-target", true);
    tab->SetName("shop-page-" + std::to_string(in.Count()));
    tab->SetClass("shop__toptab--on", isOn);
    Kit::Text(*tab, L::T(text), "shop__toptab-text", true);
    Kit::OnClick(*tab, std::move(open));
}

void ShopSheet::OpenCrowns() const
{
    if (Context.OpenCrownShop)
        Context.OpenCrownShop();
}

void ShopSheet::Refresh()
{
    if (!IsOpen())
        return;
    RefreshPurses();
    PriceSet();
    if (_page == Page::Showcase)
        _showcase->Refresh();
    else
        _collection->Refresh();
}

void ShopSheet::RefreshPurses() const
{
    const auto wallet = MetaProgress::Wallet();
    SetText("shop-coins", L::Number(wallet.Coins()));
    SetText("shop-gems", L::Number(wallet.Gems()));
    SetText("shop-crowns-value", L::Number(SaveService::State().Crowns));
}
}
