#include <algorithm>
#include <array>

#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Season/SeasonPass.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Friends/InviteGuide.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopBooth.h"
#include "UI/Shop/ShopCollection.h"
#include "UI/Shop/ShopText.h"

// The tabs, and the wall of cards below them.
namespace Tornik::UI
{
using Services::CosmeticCatalog;
using Services::MetaProgress;
using Services::SaveService;
namespace CharacterUnlocks = Core::Meta::CharacterUnlocks;
namespace CollectionOrder = Core::Meta::CollectionOrder;
namespace ShopShelf = Core::Meta::ShopShelf;

namespace
{
struct TabLook
{
    ShopCollection::Tab Tab;
    const char* Name; // ends the class of its picture
    const char* Word;
};
constexpr std::array<TabLook, 7> Tabs = {{{std::nullopt, "characters", "Karakterler"},
                                          {Core::Meta::CosmeticSlot::Hat, "hat", "Şapka"},
                                          {Core::Meta::CosmeticSlot::Glasses, "glasses", "Gözlük"},
                                          {Core::Meta::CosmeticSlot::Neck, "neck", "Boyun"},
                                          {Core::Meta::CosmeticSlot::Back, "back", "Sırt"},
                                          {Core::Meta::CosmeticSlot::Vehicle, "vehicle", "Araç"},
                                          {Core::Meta::CosmeticSlot::Flyer, "flyer", "Uçuş"}}};

std::string_view CalendarItem()
{
    return Core::Meta::DailyLogin::ItemFor(
        Core::Meta::SeasonPass::IndexFor(MetaProgress::Today(), MetaProgress::Config()));
}

std::string NoteOf(ShopCollection::Tab tab)
{
    using Core::Meta::CosmeticSlot;
    return L::T(!tab                           ? "Karakterler güçte eşit; ad, animasyon ve sinematik farklı."
                : tab == CosmeticSlot::Vehicle ? "Araç hız anında altına gelir; hız herkes için aynı."
                : tab == CosmeticSlot::Flyer
                    ? "Kutudan Balon çıkınca seçtiğin uçan belirir; herkes aynı yükseklikte uçar."
                    : "Dokun, kabinde dene. Yalnızca görünüş; hız hep aynı.");
}
}

std::vector<const ShopCollection::Item*> ShopCollection::Listed(Slot slot)
{
    const auto& state = SaveService::State();
    const std::string_view calendar = CalendarItem();
    std::vector<const Item*> listed;
    for (const auto& item : CosmeticCatalog::OfTheShop().Items())
        if (item.Slot == slot && ShopShelf::IsListed(state, item.Item(), calendar))
            listed.push_back(&item);
    return listed;
}

void ShopCollection::BuildTabs()
{
    auto* const tabs = _shop.Sheet.Find("shop-tabs");
    if (!tabs)
        return;
    tabs->Clear();
    const auto& state = SaveService::State();
    for (const auto& [tab, name, word] : Tabs)
    {
        auto* const box = Kit::Box(*tabs, "shop__tab focus-target", true);
        box->SetName("shop-tab-" + std::string(name));
        box->SetClass("shop__tab--on", tab == _tab);
        Kit::Box(*box, "shop__tab-icon shop__tab-icon--" + std::string(name));
        Kit::Text(*box, L::T(word), "shop__tab-text", true);
        const auto fresh = tab ? std::ranges::count_if(Listed(*tab), [&state](const Item* item)
                                                       { return ShopShelf::IsNew(state, item->Item()); })
                               : 0;
        if (fresh > 0 && tab != _tab)
            Kit::Text(*box, std::to_string(fresh), "shop__tab-badge fit-ok");
        Kit::OnClick(*box, [this, tab = tab] { Turn(tab); });
    }
}

std::vector<ShopCollection::Ware> ShopCollection::Wares() const
{
    const auto& state = SaveService::State();
    std::vector<Ware> wares;
    if (_tab)
        for (const Item* const item : Listed(*_tab))
            wares.push_back({.Thing = item, .IsNew = ShopShelf::IsNew(state, item->Item())});
    else
        for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
            wares.push_back({.Character = static_cast<Core::Element>(i)});
    for (Ware& ware : wares)
        ware.Standing = StandingOf(ware);
    return wares;
}

ShopCollection::Group ShopCollection::StandingOf(const Ware& ware) const
{
    const auto& state = SaveService::State();
    if (ware.Thing)
        return ShopShelf::GroupOf(state, ware.Thing->Item(), Who(), _shop.Today);
    return CollectionOrder::Of(
        {.IsWorn = ware.Character == Services::PlayerProgress::SelectedElement(),
         .IsOwned = CharacterUnlocks::IsOwned(state, static_cast<std::int32_t>(ware.Character))});
}

std::int32_t ShopCollection::KeyOf(const Ware& ware) const
{
    if (!ware.Thing)
        return 0;
    switch (ware.Standing)
    {
    case Group::Coin:
    case Group::Gem:
        return ShopShelf::PriceOf(ware.Thing->Item()).Amount;
    case Group::Later:
        return static_cast<std::int32_t>(ware.Thing->Rarity);
    default:
        return static_cast<std::int32_t>(ShopShelf::SourceOf(ware.Thing->Id));
    }
}

void ShopCollection::BuildWall()
{
    auto* const wall = _shop.Sheet.Find("shop-grid");
    if (!wall)
        return;
    _pictures.Clear();
    wall->Clear();
    const auto wares = Wares();
    std::vector<CollectionOrder::Entry> entries;
    for (const Ware& ware : wares)
        entries.push_back({ware.Standing, KeyOf(ware)});
    const auto sectionOf = [](const auto& one) { return CollectionOrder::SectionOf(one.Group); };
    std::optional<CollectionOrder::Section> section;
    _wares.clear();
    for (const std::int32_t place : CollectionOrder::Sort(entries))
    {
        _wares.push_back(wares[static_cast<std::size_t>(place)]);
        const auto its = CollectionOrder::SectionOf(_wares.back().Standing);
        if (section != its)
            AddHeading(its, std::ranges::count(entries, its, sectionOf));
        section = its;
        AddCard(_wares.back());
    }
    if (!_wares.empty())
        _wares.front().Card->AddClass("focus-default");
    if (_tab == Slot::Vehicle)
        AddPattern();
    Kit::SetText(_shop.Sheet, "shop-note", NoteOf(_tab));

    // They were new until now.
    bool isNoted = false;
    for (const Ware& ware : _wares)
        isNoted |= ware.Thing && ShopShelf::MarkSeen(SaveService::State(), ware.Thing->Id);
    if (isNoted)
        SaveService::MarkDirty();
}

void ShopCollection::AddHeading(CollectionOrder::Section section, std::int64_t count)
{
    constexpr std::array<std::string_view, 5> Names = {"SENDE", "COİNLE AL", "GEMLE AL", "VİTRİNE GELİR", "KAZAN"};
    auto* const wall = _shop.Sheet.Find("shop-grid");
    auto* const heading = Kit::Box(*wall, wall->Count() > 0 ? "shop__sec" : "shop__sec shop__sec--first");
    Kit::Text(*heading, L::T(Names[static_cast<std::size_t>(section)]), "shop__sec-name", true);
    Kit::Text(*heading, std::to_string(count), "shop__sec-count", true);
    Kit::Box(*heading, "shop__sec-rule");
}

void ShopCollection::AddCard(Ware& ware)
{
    ware.Card = Kit::Box(*_shop.Sheet.Find("shop-grid"), "shop__item focus-target", true);
    if (ware.Thing)
    {
        ware.Card->SetName("shop-item-" + ware.Thing->Id);
        ware.Card->AddClass(ShopParts::RarityClass(ware.Thing->Rarity));
        _pictures.Show(*Kit::Box(*ware.Card, "shop__item-art"), ware.Thing->Id);
        Kit::OnClick(*ware.Card, [this, thing = ware.Thing] { Choose(*thing); });
    }
    else
    {
        const auto character = static_cast<std::int32_t>(ware.Character);
        const std::int32_t world = CharacterUnlocks::RequiredWorld(character);
        ware.Card->SetName("shop-item-" + std::to_string(character));
        ware.Card->AddClass(world == CharacterUnlocks::CoinOnly ? "shop__item--epic"
                            : world >= 0                        ? "shop__item--rare"
                                                                : "shop__item--common");
        Portrait::SetFace(Kit::Box(*ware.Card, "shop__item-face"), character);
        Kit::OnClick(*ware.Card, [this, who = ware.Character] { Dress(who); });
    }
    Kit::Box(*ware.Card, "shop__item-bar");
    ShowStanding(ware);
}

// What its bar says, and whether it is new: all that comes behind the bar.
void ShopCollection::ShowStanding(const Ware& ware)
{
    Ui::Element& card = *ware.Card;
    while (card.Count() > 2)
        card.Child(2)->Remove();
    card.SetClass("shop__item--later", ware.Standing == Group::Later);
    const bool isWorn = ware.Thing && ware.Thing->Slot <= Slot::Back;
    switch (ware.Standing)
    {
    case Group::Worn:
        ShopParts::AddFlag(card, L::T(isWorn ? "GİYİLİ" : "SEÇİLİ"), "on");
        break;
    case Group::Owned:
        ShopParts::AddFlag(card, L::T("SENİN"), "own");
        break;
    case Group::Later: // a clock: the heading says the rest
        Kit::Box(card, "shop__flag shop__flag--later");
        break;
    case Group::Earned:
        ShopParts::AddFlag(card, ShopText::Source(ware.Thing->Id), "earn");
        break;
    default:
        if (ware.IsNew)
            ShopParts::AddFlag(card, L::T("YENİ"), "new");
        ShopParts::AddPrice(card, ware.Thing ? ShopShelf::PriceOf(ware.Thing->Item())
                                             : ShopShelf::Price{false, CharacterUnlocks::Price});
    }
}

// The road pattern lies on any vehicle; friends bring it.
void ShopCollection::AddPattern()
{
    namespace InviteRewards = Core::Meta::InviteRewards;
    auto* const wall = _shop.Sheet.Find("shop-grid");
    auto* const heading = Kit::Box(*wall, "shop__sec");
    Kit::Text(*heading, L::T("Davetle açılır"), "shop__sec-name", true);
    Kit::Text(*heading, "1", "shop__sec-count", true);
    Kit::Box(*heading, "shop__sec-rule");
    const bool isOwned = Core::Meta::Vehicles::OwnsPattern(SaveService::State());
    auto* const card = Kit::Box(*wall, "shop__item shop__item--invite focus-target", true);
    Kit::Box(*Kit::Box(*card, "shop__item-art shop__pattern"), "shop__pattern-half");
    Kit::Box(*card, "shop__item-bar");
    ShopParts::AddFlag(*card, L::T(isOwned ? "SENİN" : "DAVET"), isOwned ? "own" : "earn");
    Kit::OnClick(*card,
                 [this, isOwned]
                 {
                     _shop.Context.Toast(isOwned ? L::T(InviteRewards::Ladder[1].Text) : InviteGuide::Story(1));
                     if (!isOwned && _shop.Context.OpenInvites)
                         _shop.Context.OpenInvites();
                 });
}

void ShopCollection::RefreshWall()
{
    for (Ware& ware : _wares)
    {
        ware.Card->SetClass("shop__item--sel",
                            ware.Thing ? ware.Thing == _chosen : !_tab && ware.Character == _shop.Booth.Who());
        if (std::exchange(ware.Standing, StandingOf(ware)) != ware.Standing)
            ShowStanding(ware);
    }
}
}
