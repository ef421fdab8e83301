#include "UI/Shop/ShopCounter.h"

#include <utility>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/CrownShop.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Meta::CosmeticSlot;
using Services::Analytics;
using Services::CosmeticCatalog;
using Services::CosmeticDefinition;
using Services::SaveService;
namespace Cosmetics = Core::Meta::Cosmetics;

namespace
{
constexpr std::string_view NoCoins = "Coin yetmiyor";
constexpr std::string_view NoGems = "Gem yetmiyor";
constexpr std::string_view NoCrowns = "Taç yetmiyor: Kupa'da ve Çark'ta kazan";
}

bool ShopCounter::PutOn(const std::string& id, CosmeticSlot slot, Outfit outfit)
{
    auto& state = SaveService::State();
    const auto character = static_cast<std::int32_t>(outfit.Who);
    if (!Core::Meta::Looks::Choose(state, character, slot, id, CosmeticCatalog::OfTheShop().Rules()))
        return false;
    Cosmetics::SetTint(state, character, slot, outfit.Tint); // refused for what has none, or isn't owned
    SaveService::Save();
    _context.Nav.Redress();
    _changed();
    return true;
}

bool ShopCounter::CanPay(std::int64_t price, bool inGems) const
{
    const auto wallet = Services::MetaProgress::Wallet();
    const std::int64_t missing = price - (inGems ? wallet.Gems() : wallet.Coins());
    if (missing > 0)
        _context.Toast(L::F(inGems ? "Gem yetmiyor · {0} eksik" : "Coin yetmiyor · {0} eksik", L::Number(missing)));
    return missing <= 0;
}

void ShopCounter::Begin(const Purchase::Ask& ask, std::string_view funds, std::function<void(bool)> owned,
                        std::function<void(Purchase::Result)> heard)
{
    const bool isAsked =
        _purchase.Begin(ask,
                        [this, funds, owned = std::move(owned), heard = std::move(heard)](Purchase::Result result)
                        {
                            if (heard)
                                heard(result);
                            if (result == Purchase::Result::Ok || result == Purchase::Result::Owned)
                                owned(result == Purchase::Result::Ok);
                            else
                                _context.Toast(Purchase::Why(result, funds));
                            if (result == Purchase::Result::Stale && Outdated)
                                Outdated();
                            if (_context.Home)
                                _context.Home->RefreshWallet();
                            _changed();
                        });
    if (isAsked && _purchase.IsRunning())
        _changed();
}

void ShopCounter::Celebrate(const std::string& text) const
{
    _context.Toast(text);
    UiSound::Play(Services::Audio::SfxKind::RankUp);
    if (_context.Mascot)
        _context.Mascot->Cheer();
}

void ShopCounter::Buy(const CosmeticDefinition& item, bool inGems, Outfit outfit, std::string_view where)
{
    const std::int32_t price = inGems ? Core::Meta::Shop::GemPrice(item.Item()) : item.Coins;
    if (IsBusy() || price < 1 || !Core::Meta::Shop::ForSale(item.Item()) || !CanPay(price, inGems) ||
        (inGems && !_again.Press(item.Id)))
        return;
    Begin([thing = item.Item(), inGems](auto& wallet, auto done) { wallet.BuyItem(thing, inGems, std::move(done)); },
          inGems ? NoGems : NoCoins,
          [this, id = item.Id, slot = item.Slot, price, inGems, outfit, where = std::string(where)](bool isBought)
          {
              if (isBought)
                  Analytics::Log(
                      "cosmetic_buy",
                      {{"id", id}, {"coins", inGems ? 0 : price}, {"gems", inGems ? price : 0}, {"where", where}});
              Celebrate(L::F("{0} senin!", ItemNames::Name(id)));
              PutOn(id, slot, outfit);
          });
}

void ShopCounter::BuyTint(const CosmeticDefinition& item, Outfit outfit)
{
    const std::int32_t price = Core::Meta::CosmeticColors::PriceFor(item.Rarity);
    if (IsBusy() || !CanPay(price, false))
        return;
    Begin([thing = item.Item(), tint = outfit.Tint](auto& wallet, auto done)
          { wallet.BuyColor(thing, tint, std::move(done)); },
          NoCoins,
          [this, id = item.Id, slot = item.Slot, price, outfit](bool isBought)
          {
              if (isBought)
                  Analytics::Log("color_buy", {{"id", id}, {"tint", outfit.Tint}, {"coins", price}});
              Celebrate(L::F("{0} rengi senin!",
                             L::T(Services::CosmeticTints::Names[static_cast<std::size_t>(outfit.Tint)])));
              const auto character = static_cast<std::int32_t>(outfit.Who);
              if (Cosmetics::Equipped(SaveService::State(), character, slot) == id)
                  PutOn(id, slot, outfit);
          });
}

void ShopCounter::BuySet(const Core::Meta::ShopView& today)
{
    const std::int32_t price = today.SetGems;
    if (IsBusy() || today.SetWas < 1 || !CanPay(price, true) || !_again.Press(Set))
        return;
    Begin([week = today.Week](auto& wallet, auto done) { wallet.BuySet(week, std::move(done)); }, NoGems,
          [this, set = today.SetId, week = today.Week, price](bool isBought)
          {
              if (isBought)
                  Analytics::Log("set_buy", {{"set", set}, {"gems", price}, {"week", week}});
              Celebrate(L::T("Set senin!"));
              if (Outdated)
                  Outdated();
          });
}

void ShopCounter::BuyCharacter(Core::Element who, std::string_view where, std::function<void()> opened)
{
    if (IsBusy() || !CanPay(Core::Meta::CharacterUnlocks::Price, false))
        return;
    const auto character = static_cast<std::int32_t>(who);
    Begin([character](auto& wallet, auto done) { wallet.BuyCharacter(character, std::move(done)); }, NoCoins,
          [this, character, who, where = std::string(where), opened = std::move(opened)](bool isBought)
          {
              if (isBought)
                  Analytics::Log("character_buy", {{"character", character}, {"where", where}});
              opened(); // it may drop in first
              Celebrate(L::F("{0} açıldı!", Services::ElementThemes::Shared().Get(who).CharacterName));
          });
}

void ShopCounter::BuyCrown(const Core::Meta::CrownShopItem& item, Core::Element who)
{
    const auto* const base = ItemNames::Definition(item.Id);
    if (IsBusy() || !base)
        return;
    if (SaveService::State().Crowns < item.Price)
    {
        _context.Toast(L::T(NoCrowns));
        return;
    }
    Begin([id = item.Id](auto& wallet, auto done) { wallet.BuyCrown(id, std::move(done)); }, NoCrowns,
          [this, id = item.Id, slot = base->Slot, who](bool isBought)
          {
              if (isBought)
                  Celebrate(L::F("{0} senin!", ItemNames::Name(id)));
              WearCrown(id, slot, who);
          },
          [id = item.Id](Purchase::Result result) {
              Analytics::Log("crown_buy", {{"item", id}, {"result", Services::Backend::NameOf(result)}});
          });
}

void ShopCounter::WearCrown(const std::string& id, CosmeticSlot slot, Core::Element who)
{
    if (PutOn(id, slot, {.Who = who}))
        Analytics::Log("crown_wear", {{"item", id}});
}
}
