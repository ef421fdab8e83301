#include "UI/Shop/ShopCollection.h"

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Kit.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopBooth.h"
#include "UI/Shop/ShopCounter.h"
#include "UI/Shop/ShopText.h"

namespace Tornik::UI
{
using Services::CosmeticCatalog;
using Services::SaveService;
namespace CosmeticColors = Core::Meta::CosmeticColors;
namespace Cosmetics = Core::Meta::Cosmetics;
namespace Shop = Core::Meta::Shop;

ShopCollection::ShopCollection(ShopFloor shop) : _shop(shop), _pictures(shop.Context, &shop.Sheet)
{
    const auto bind = [&shop](const char* name, std::function<void()> act)
    {
        if (auto* const button = shop.Sheet.Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("shop-prev", [this] { TurnCharacter(-1); });
    bind("shop-next", [this] { TurnCharacter(1); });
    bind("shop-buy", [this] { Press(); });
    bind("shop-remove", [this] { TakeOff(); });
    bind("shop-paint", [this] { SetPaintOpen(!_isPainting); });
    bind("shop-tray-done", [this] { SetPaintOpen(false); });
}

std::int32_t ShopCollection::Who() const
{
    return static_cast<std::int32_t>(_shop.Booth.Who());
}

void ShopCollection::Open(Tab tab)
{
    Begin(tab);
    Return();
}

void ShopCollection::Begin(Tab tab)
{
    _tab = tab;
    _chosen = nullptr;
    _isPainting = false;
    if (auto* const scroll = _shop.Sheet.Find<Ui::ScrollView>("shop-scroll"))
        scroll->SetOffset({});
}

void ShopCollection::Return()
{
    EndSet();
    _shop.Counter.Disarm();
    TryChosen();
    _shop.Booth.Show(false);
    Rearrange();
}

// With what the tab is about.
void ShopCollection::TryChosen()
{
    if (_chosen)
        _shop.Booth.TryOn(*_chosen);
    _shop.Booth.Ride(_tab == Slot::Vehicle || _tab == Slot::Flyer ? _tab : std::nullopt);
}

void ShopCollection::Turn(Tab tab)
{
    if (tab != _tab)
        Open(tab);
}

void ShopCollection::Close()
{
    EndSet();
    _wares.clear();
    _pictures.Clear();
}

void ShopCollection::TurnCharacter(int steps)
{
    constexpr int Count = static_cast<int>(Core::ElementNames.size());
    Dress(static_cast<Core::Element>((Who() + Count + steps) % Count));
}

// What is chosen stays on.
void ShopCollection::Dress(Core::Element who)
{
    EndSet();
    _shop.Booth.Dress(who);
    TryChosen();
    _shop.Booth.Show(true);
    if (_tab)
        Rearrange();
    else
        Refresh(); // one of them was tapped
}

void ShopCollection::Choose(const Item& item)
{
    EndSet();
    _shop.Counter.Disarm();
    _chosen = &item;
    _shop.Booth.TryOn(item);
    _shop.Booth.Ride(item.Slot > Slot::Back ? Tab(item.Slot) : std::nullopt);
    _shop.Booth.Show(true);
    Refresh();
}

void ShopCollection::StopTrying()
{
    EndSet();
    _chosen = nullptr;
    _isPainting = false;
    _shop.Booth.Dress(_shop.Booth.Who());
}

void ShopCollection::Reveal() const
{
    auto* const scroll = _shop.Sheet.Find<Ui::ScrollView>("shop-scroll");
    if (scroll && _chosen)
        scroll->After(0, [scroll, name = "shop-item-" + _chosen->Id] { scroll->ScrollTo(scroll->Find(name)); });
}

void ShopCollection::TrySet()
{
    const Item* first = nullptr;
    bool hasVehicle = false, hasFlyer = false;
    for (const std::string& id : _shop.Today.SetItems)
        if (const Item* const item = CosmeticCatalog::OfTheShop().Get(id))
        {
            first = first ? first : item;
            hasVehicle |= item->Slot == Slot::Vehicle;
            hasFlyer |= item->Slot == Slot::Flyer;
        }
    if (!first)
        return;
    Open(first->Slot);
    _chosen = first;
    for (const std::string& id : _shop.Today.SetItems)
        if (const Item* const item = CosmeticCatalog::OfTheShop().Get(id))
            _shop.Booth.TryOn(*item);
    if (hasVehicle && hasFlyer)
        _shop.Booth.TakeTurns();
    else
        _shop.Booth.Ride(hasVehicle ? Tab(Slot::Vehicle) : hasFlyer ? Tab(Slot::Flyer) : std::nullopt);
    _shop.Booth.Show(true);
    Kit::SetText(_shop.Sheet, "shop-ribbon", L::Upper(ShopText::SetName(_shop.Today.SetId)));
    Kit::SetHidden(_shop.Sheet, "shop-ribbon", false);
    Refresh();
}

void ShopCollection::EndSet()
{
    _shop.Booth.StopTurns();
    Kit::SetHidden(_shop.Sheet, "shop-ribbon", true);
}

void ShopCollection::TakeOff()
{
    if (!_chosen || _chosen->Slot > Slot::Back)
        return;
    auto& state = SaveService::State();
    if (Cosmetics::Equipped(state, Who(), _chosen->Slot) == _chosen->Id &&
        Cosmetics::Equip(state, Who(), _chosen->Slot, {}, CosmeticCatalog::OfTheShop().Rules()))
        SaveService::MarkDirty();
    _shop.Booth.TakeOff(_chosen->Slot);
    _shop.Booth.Follow();
    _shop.Booth.Show(false);
    Refresh();
}

// ---- The one button

void ShopCollection::Press()
{
    if (_shop.Counter.IsBusy())
        return;
    if (!_tab)
        PressCharacter();
    else if (_chosen)
        PressThing();
}

void ShopCollection::PressCharacter()
{
    const auto choose = [this, who = _shop.Booth.Who()]
    {
        Services::PlayerProgress::SetSelectedElement(who);
        if (_shop.Context.Home)
            _shop.Context.Home->RefreshProfile();
        Refresh();
    };
    if (Core::Meta::CharacterUnlocks::IsOwned(SaveService::State(), Who()))
        choose();
    else
        _shop.Counter.BuyCharacter(_shop.Booth.Who(), "shop", choose);
}

void ShopCollection::PressThing()
{
    const Item& item = *_chosen;
    const ShopCounter::Outfit outfit{_shop.Booth.Who(), _shop.Booth.TintOn(item.Slot)};
    if (Shop::Owns(SaveService::State(), item.Item()))
    {
        if (UnpaidTint())
            _shop.Counter.BuyTint(item, outfit);
        else if (Core::Meta::Looks::Chosen(SaveService::State(), Who(), item.Slot) != item.Id)
            _shop.Counter.PutOn(item.Id, item.Slot, outfit);
    }
    else if (Core::Meta::InviteRewards::IsItem(item.Id))
    {
        if (_shop.Context.OpenInvites)
            _shop.Context.OpenInvites();
    }
    else if (Core::Meta::ShopShelf::OnSale(item.Item(), _shop.Today))
        _shop.Counter.Buy(item, Core::Meta::ShopShelf::PriceOf(item.Item()).InGems, outfit, "collection");
}

// ---- Colours

bool ShopCollection::CanPaint() const
{
    return _tab && _chosen && CosmeticColors::Paintable(_chosen->Id) && _shop.Booth.On(_chosen->Slot) == _chosen->Id;
}

std::optional<std::int32_t> ShopCollection::UnpaidTint() const
{
    if (!_isPainting || !CanPaint())
        return {};
    const std::int32_t tint = _shop.Booth.TintOn(_chosen->Slot);
    if (tint == 0 || CosmeticColors::Owns(SaveService::State(), _chosen->Id, tint))
        return {};
    return tint;
}

void ShopCollection::SetPaintOpen(bool isOpen)
{
    _isPainting = isOpen && CanPaint();
    Refresh();
}

// One that the player has is put on at once, where the thing is worn.
void ShopCollection::TryTint(std::int32_t tint)
{
    _shop.Booth.Paint(_chosen->Slot, tint);
    auto& state = SaveService::State();
    if (Cosmetics::Equipped(state, Who(), _chosen->Slot) == _chosen->Id &&
        Cosmetics::SetTint(state, Who(), _chosen->Slot, tint))
        SaveService::MarkDirty();
    _shop.Booth.Show(false);
    Refresh();
}

void ShopCollection::Refresh()
{
    RefreshWho();
    RefreshWall();
    RefreshBar();
    RefreshTints();
}

void ShopCollection::Rearrange()
{
    BuildTabs();
    BuildWall();
    Refresh();
}
}
