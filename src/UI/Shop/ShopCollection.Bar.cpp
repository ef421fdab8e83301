#include <algorithm>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Kit.h"
#include "Kit/WorldArt.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopBooth.h"
#include "UI/Shop/ShopCollection.h"
#include "UI/Shop/ShopCounter.h"
#include "UI/Shop/ShopText.h"

// Who is dressed, what is looked at, and the button that gets it; the colours.
namespace Tornik::UI
{
using Services::SaveService;
namespace CharacterUnlocks = Core::Meta::CharacterUnlocks;
namespace CosmeticColors = Core::Meta::CosmeticColors;
namespace Shop = Core::Meta::Shop;
namespace ShopShelf = Core::Meta::ShopShelf;

void ShopCollection::RefreshWho()
{
    const auto theme = Services::ElementThemes::Shared().Get(_shop.Booth.Who());
    const bool isOpen = CharacterUnlocks::IsUnlocked(SaveService::State(), Who());
    WorldArt::Swap(_shop.Sheet.Find("shop-who-icon"), _whoIcon, theme.IconClass);
    Kit::SetText(_shop.Sheet, "shop-who-name", theme.CharacterName);
    Kit::SetHidden(_shop.Sheet, "shop-who-lock", isOpen);
}

void ShopCollection::SetMeta(std::string text, int rarity)
{
    auto* const meta = _shop.Sheet.Find<Ui::Label>("shop-buy-meta");
    if (!meta)
        return;
    meta->SetText(text);
    meta->SetClass("shop__rarity--rare", rarity == 1);
    meta->SetClass("shop__rarity--epic", rarity == 2);
    meta->SetClass("shop__rarity--legendary", rarity == 3);
}

// One that can't be pressed stays in reach: it tells what is missing.
void ShopCollection::SetButton(std::string_view text, bool canPress, bool isDone)
{
    auto* const button = _shop.Sheet.Find<Ui::Button>("shop-buy");
    if (!button)
        return;
    button->RemoveClass("hidden shop__buy--coin shop__buy--gem");
    button->SetClass("shop__buy-main--done", isDone);
    button->SetText(text);
    button->SetClass("btn--off", !canPress);
}

// With what is missing beside the kind of thing it is.
void ShopCollection::ShowPrice(std::string_view format, ShopShelf::Price price)
{
    const auto wallet = Services::MetaProgress::Wallet();
    const std::int64_t missing = price.Amount - (price.InGems ? wallet.Gems() : wallet.Coins());
    SetButton(L::F(format, L::Number(price.Amount)), missing <= 0);
    if (auto* const button = _shop.Sheet.Find("shop-buy"))
        button->AddClass(price.InGems ? "shop__buy--gem" : "shop__buy--coin");
    if (auto* const meta = _shop.Sheet.Find<Ui::Label>("shop-buy-meta"); meta && missing > 0)
        meta->SetText(meta->Text() + " · " +
                      L::F(price.InGems ? "{0} gem eksik" : "{0} coin eksik", L::Number(missing)));
}

void ShopCollection::RefreshBar()
{
    const bool canTakeOff =
        _tab && _chosen && _chosen->Slot <= Slot::Back && _shop.Booth.On(_chosen->Slot) == _chosen->Id;
    Kit::SetHidden(_shop.Sheet, "shop-remove", !canTakeOff);
    if (!_tab)
        ShowCharacterBar();
    else if (_chosen)
        ShowThingBar();
    else
    {
        Kit::SetText(_shop.Sheet, "shop-buy-name",
                     Services::ElementThemes::Shared().Get(_shop.Booth.Who()).CharacterName);
        SetMeta(L::T("Bir ürüne dokun, kabinde dene"));
        Kit::SetHidden(_shop.Sheet, "shop-buy", true);
    }
    if (_shop.Counter.IsBusy())
        SetButton("…", false);
}

void ShopCollection::ShowCharacterBar()
{
    const auto theme = Services::ElementThemes::Shared().Get(_shop.Booth.Who());
    Kit::SetText(_shop.Sheet, "shop-buy-name", theme.CharacterName);
    SetMeta(Format("{0} · {1} / {2}", L::T(theme.ElementName), L::T(theme.NovaName), L::T(theme.SupernovaName)));
    if (!CharacterUnlocks::IsOwned(SaveService::State(), Who()))
        return ShowPrice("AÇ · {0}", {false, CharacterUnlocks::Price});
    const bool isRacer = _shop.Booth.Who() == Services::PlayerProgress::SelectedElement();
    SetButton(L::T(isRacer ? "SEÇİLİ" : "SEÇ"), true, isRacer);
}

void ShopCollection::ShowThingBar()
{
    const Item& item = *_chosen;
    Kit::SetText(_shop.Sheet, "shop-buy-name", L::T(item.DisplayName));
    SetMeta(ShopParts::Kind(item.Rarity, item.Slot), static_cast<int>(item.Rarity));
    const ShopShelf::Price price = ShopShelf::PriceOf(item.Item());
    switch (const Group standing = ShopShelf::GroupOf(SaveService::State(), item.Item(), Who(), _shop.Today))
    {
    case Group::Worn:
    case Group::Owned:
        if (UnpaidTint())
            ShowPrice("{0} · RENGİ AL", {false, CosmeticColors::PriceFor(item.Rarity)});
        else
            SetButton(ShopParts::WearWord(item.Slot, standing == Group::Worn), true, standing == Group::Worn);
        break;
    case Group::Coin:
    case Group::Gem:
        ShowPrice(price.InGems && _shop.Counter.IsArmed(item.Id) ? "ONAYLA · {0}" : "{0} · SATIN AL", price);
        break;
    case Group::Later:
        SetButton(L::T("VİTRİNE GELİNCE ALINIR"), false);
        break;
    default:
        SetButton(ShopText::HowToEarn(item.Id),
                  Core::Meta::InviteRewards::IsItem(item.Id) && _shop.Context.OpenInvites);
    }
}

// ---- Colours

void ShopCollection::RefreshTints()
{
    const bool canPaint = CanPaint();
    _isPainting &= canPaint;
    Kit::SetHidden(_shop.Sheet, "shop-paint", !canPaint);
    Kit::SetHidden(_shop.Sheet, "shop-tray", !_isPainting);
    Kit::SetHidden(_shop.Sheet, "shop-scroll", _isPainting);
    if (!canPaint)
        return;
    const auto paint = [this](Ui::Element& swatch, std::int32_t tint)
    {
        swatch.SetClass("shop__swatch--orig", tint == 0);
        if (tint == 0)
        {
            swatch.Unset(&Ui::Style::BackgroundColor);
            _pictures.Show(swatch, _chosen->Id);
            return;
        }
        _pictures.Forget(swatch);
        swatch.Unset(&Ui::Style::BackgroundImage);
        swatch.Set(&Ui::Style::BackgroundColor, Services::CosmeticTints::Get(tint));
    };
    const std::int32_t shown = _shop.Booth.TintOn(_chosen->Slot);
    if (auto* const button = _shop.Sheet.Find("shop-paint"))
        button->SetClass("shop__paint--open", _isPainting);
    if (auto* const dot = _shop.Sheet.Find("shop-paint-dot"))
        paint(*dot, shown);
    auto* const tray = _shop.Sheet.Find("shop-tray-grid");
    if (!tray || !_isPainting)
        return;
    tray->Clear();
    const auto& state = SaveService::State();
    auto tints = CosmeticColors::Palette(state, _chosen->Id);
    tints.insert(tints.begin(), 0);
    for (const std::int32_t tint : tints)
    {
        auto* const cell = Kit::Box(*tray, "shop__swatch-cell focus-target", true);
        cell->SetName("shop-tint-" + std::to_string(tint));
        cell->SetClass("shop__swatch-cell--on", tint == shown);
        paint(*Kit::Box(*cell, "shop__swatch"), tint);
        if (tint == 0 || CosmeticColors::Owns(state, _chosen->Id, tint))
            Kit::Text(*cell, L::T(Services::CosmeticTints::Names[static_cast<std::size_t>(tint)]), "shop__swatch-name");
        else
        {
            auto* const price = Kit::Box(*cell, "shop__swatch-price");
            Kit::Box(*price, "wallet__coin");
            Kit::Number(*price, L::Number(CosmeticColors::PriceFor(_chosen->Rarity)), "shop__swatch-price-value");
        }
        Kit::OnClick(*cell, [this, tint] { TryTint(tint); });
    }
}
}
