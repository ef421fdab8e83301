#include "UI/Shop/CrownShopSheet.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Shop.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/WheelText.h"
#include "Runner/Menu/CardStudio.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/Cosmetics/CosmeticTints.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Shop/ShopParts.h"

namespace Tornik::UI
{
using Core::Meta::CosmeticSlot;
using Core::Meta::CrownShopItem;
using Core::Meta::CrownShopView;
using Services::Analytics;
using Services::CosmeticCatalog;
using Services::SaveService;
using Services::Backend::IWalletService;

namespace
{
constexpr Color FeatureColor = Color::FromHex(0xFFF6E0);

CosmeticSlot SlotOf(const std::string& id)
{
    const auto* const row = ItemNames::Definition(id);
    return row ? row->Slot : CosmeticSlot::Hat;
}

bool Owns(const std::string& id)
{
    return Core::Meta::Shop::Owns(SaveService::State(), {.Id = id, .Slot = SlotOf(id)});
}

bool IsOn(const std::string& id)
{
    const auto who = static_cast<std::int32_t>(Services::PlayerProgress::SelectedElement());
    return Core::Meta::Looks::Chosen(SaveService::State(), who, SlotOf(id)) == id;
}
}

CrownShopSheet::CrownShopSheet(MenuContext& context)
    : MenuSheet(context, "crown-sheet"), _pictures(context, SheetElement()),
      _counter(context, SheetElement(), [this] { Refresh(); }),
      _stock(*this, &IWalletService::CrownShop, [this](auto shelf) { Fill(std::move(shelf)); })
{
    if (!SheetElement())
        return;
    _counter.Outdated = [this] { _stock.Ask(); };
    BindBack("crown-close");
    OnClick("crown-buy", [this] { Press(); });
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&) { SafeAreaPadding::DrawIn(Find("crown-frame")); });
}

CrownShopSheet::~CrownShopSheet() = default;

void CrownShopSheet::Open()
{
    if (!SheetElement())
        return;
    Analytics::Log("crown_shop_open");
    ListenTo<IWalletService>([this] { Hear(); });
    Show();
    Hint(L::T("Raf yükleniyor…"), false);
    _stock.Ask();
}

void CrownShopSheet::Hear()
{
    Refresh();
    _stock.AskAgain(_shelf.Items.empty());
}

void CrownShopSheet::Hide()
{
    _pictures.Clear();
    _worn.clear();
    if (_studio)
        _studio->Hide();
    MenuSheet::Hide();
}

void CrownShopSheet::Hint(std::string_view text, bool canRetry)
{
    _shelf = {};
    _items.clear();
    _cards.clear();
    _pictures.Clear();
    _worn.clear();
    SetHidden("crown-feature", canRetry);
    if (auto* const grid = Find("crown-grid"))
    {
        grid->Clear();
        auto* const box = Kit::Box(*grid, "crown__hint-box");
        Kit::Text(*box, text, "crown__hint");
        if (canRetry)
            Kit::Button(*box, L::T("TEKRAR DENE"), KitColor::Paper, "crown__retry", [this] { Open(); });
    }
    Refresh();
}

void CrownShopSheet::Fill(std::optional<CrownShopView> shelf)
{
    auto* const grid = Find("crown-grid");
    if (!shelf || shelf->Items.empty() || !grid)
        return Hint(L::T("Taç Dükkânı için internet gerekiyor. Bağlanınca raf burada."), true);
    _shelf = std::move(*shelf);
    if (!_shelf.Find(_selected))
        _selected = _shelf.Find(_shelf.Featured) ? _shelf.Featured : _shelf.Items.front().Id;
    _items = Core::Meta::CrownShop::Ordered(_shelf);
    if (const CrownShopItem* const featured = _shelf.Find(_shelf.Featured))
        _items.insert(_items.begin(), *featured);
    _cards.clear();
    _pictures.Clear();
    grid->Clear();
    SetHidden("crown-feature", false);
    for (const CrownShopItem& item : _items)
        AddCard(item);
    Analytics::Log("crown_shop_view", {{"items", _shelf.Items.size()}, {"featured", _shelf.Featured}});
    Refresh();
}

void CrownShopSheet::AddCard(const CrownShopItem& item)
{
    auto* const card = Kit::Box(*Find("crown-grid"), "crown__card fit-ok focus-target", true);
    card->SetName("crown-item-" + item.Id);
    _pictures.Show(*Kit::Box(*card, "crown__card-art"), item.Id);
    Kit::Text(*card, ItemNames::Name(item.Id), "crown__card-name", true);
    if (item.Id == _shelf.Featured)
        Kit::Text(*card, L::T("ÖNE ÇIKAN"), "crown__flag", true);
    else if (Core::Meta::CrownShop::IsNew(_shelf, item))
        Kit::Text(*card, L::T("YENİ"), "crown__flag", true);
    else if (item.IsCup())
        Kit::Box(*card, "crown__flag crown__flag--cup");
    else
        Kit::Box(*card); // every card has the same parts
    Kit::OnClick(*card, [this, id = item.Id] { Select(id); });
    _cards.push_back(card);
}

// Behind picture, name and flag.
void CrownShopSheet::ShowStanding(Ui::Element& card, const CrownShopItem& item) const
{
    while (card.Count() > 3)
        card.Child(3)->Remove();
    if (Owns(item.Id))
    {
        Kit::Text(card, L::T("SENİN"), "crown__own", true);
        return;
    }
    auto* const price = Kit::Box(card, "crown__price");
    Kit::Box(*price, "crown__price-icon wheel-icon--crown");
    Kit::Number(*price, WheelText::Amount(item.Price), "crown__price-value");
}

void CrownShopSheet::Select(const std::string& id)
{
    _selected = id;
    Refresh();
}

void CrownShopSheet::Refresh()
{
    if (!IsOpen())
        return;
    SetText("crown-balance", WheelText::Amount(SaveService::State().Crowns));
    for (std::size_t i = 0; i < _cards.size(); ++i)
    {
        _cards[i]->SetClass("crown__card--sel", _items[i].Id == _selected);
        ShowStanding(*_cards[i], _items[i]);
    }
    ShowFeature();
}

void CrownShopSheet::ShowFeature()
{
    const CrownShopItem* const item = _shelf.Find(_selected);
    if (auto* const feature = Find("crown-feature"))
        feature->SetClass("crown__feature--empty", !item);
    auto* const button = Find<Ui::Button>("crown-buy");
    SetHidden("crown-buy", !item);
    SetHidden("crown-buy-icon", !item || Owns(item->Id));
    if (!item)
    {
        for (const char* const label : {"crown-feature-name", "crown-feature-meta", "crown-feature-need"})
            SetText(label, {});
        if (auto* const art = Find("crown-feature-art"))
            art->Unset(&Ui::Style::BackgroundImage);
        return;
    }
    const CosmeticSlot slot = SlotOf(item->Id);
    const bool isOwned = Owns(item->Id), isOn = isOwned && IsOn(item->Id);
    SetText("crown-feature-tag", L::T(item->Id == _shelf.Featured ? "BU HAFTA ÖNE ÇIKAN"
                                      : item->IsCup()             ? "ESKİ KUPA EŞYASI"
                                                                  : "KUPA RENGİ"));
    SetText("crown-feature-name", ItemNames::Name(item->Id));
    SetText("crown-feature-meta", L::T(CosmeticCatalog::SlotName(slot)) + " · " +
                                      L::T(item->IsCup() ? "kupa eşyası" : "kupa rengi") + " · " +
                                      L::T("yalnız Taç ile"));
    const std::int64_t crowns = SaveService::State().Crowns;
    SetText("crown-feature-need", isOwned                ? std::string()
                                  : crowns < item->Price ? L::F("Sende {0} Taç · {1} eksik", WheelText::Amount(crowns),
                                                                WheelText::Amount(item->Price - crowns))
                                                         : L::F("Sende {0} Taç", WheelText::Amount(crowns)));
    SetText("crown-buy-text", isOwned             ? ShopParts::WearWord(slot, isOn)
                              : _counter.IsBusy() ? "…"
                                                  : WheelText::Amount(item->Price));
    if (button)
        button->SetClass("btn--off", isOn || _counter.IsBusy());
    ShowFigure(*item, slot);
}

// The player's character in it; vehicles and flyers by themselves.
void CrownShopSheet::ShowFigure(const CrownShopItem& item, CosmeticSlot slot)
{
    auto* const art = Find("crown-feature-art");
    if (!art || std::exchange(_worn, item.Id) == item.Id)
        return;
    if (!_studio && slot <= CosmeticSlot::Back)
        _studio = Runner::CardStudio::Create(Context.Mascot.Get());
    if (!_studio || slot > CosmeticSlot::Back)
    {
        _pictures.Show(*art, item.Id);
        return;
    }
    _pictures.Forget(*art);
    const auto who = Services::PlayerProgress::SelectedElement();
    const auto& state = SaveService::State();
    auto ids = Services::CosmeticEquip::IdsFor(state, static_cast<std::int32_t>(who));
    auto tints = Services::CosmeticEquip::TintsFor(state, static_cast<std::int32_t>(who));
    ids[static_cast<std::size_t>(slot)] = item.Id;
    tints[static_cast<std::size_t>(slot)] = Services::CosmeticTints::Get(0);
    _studio->Show(who, Services::ElementThemes::Shared().Get(who), {ids.begin(), ids.end()},
                  {tints.begin(), tints.end()}, FeatureColor);
    art->Set(&Ui::Style::BackgroundImage, Ui::Image::FromCamera(_studio->Texture));
}

void CrownShopSheet::Press()
{
    const CrownShopItem* const item = _shelf.Find(_selected);
    if (!item || _counter.IsBusy())
        return;
    const auto who = Services::PlayerProgress::SelectedElement();
    if (!Owns(item->Id))
        _counter.BuyCrown(*item, who);
    else if (!IsOn(item->Id))
        _counter.WearCrown(item->Id, SlotOf(item->Id), who);
}
}
