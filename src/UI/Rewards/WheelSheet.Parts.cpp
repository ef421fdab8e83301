#include <algorithm>
#include <array>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/WheelGuide.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Rewards/WheelSheet.h"

// What the wheel's screen shows: the disc and the prize, the odds, and where wheels come from.
namespace Tornik::UI
{
using namespace Services;
namespace RewardWheel = Core::Meta::RewardWheel;
namespace WheelGuide = Core::Meta::WheelGuide;

namespace
{
// Panel units and shares of the sheet's.
constexpr float InfoShare = 0.36f;
constexpr float StageMargin = 0.04f;
constexpr float DiscFactor = 0.92f;
constexpr float DiscShare = 0.6f;
constexpr float DiscMin = 420;
constexpr float DiscMax = 700;
constexpr float GlowScale = 2.1f;
constexpr float LeastTop = 26;

constexpr std::array<std::int32_t, 4> DupCrowns = {15, 30, 60, 120}; // by rarity, for an item that is owned
constexpr std::int32_t CupGroup = 30;

std::shared_ptr<Ui::Element> SliceLabel(const Core::Meta::WheelSlice& slice)
{
    auto label = std::make_shared<Ui::Element>();
    Kit::Text(*label, WheelText::SliceShort(slice), "wheel-disc__amount fit-ok", true);
    Kit::Box(*label, "wheel-disc__kind fit-ok")->AddClass(WheelText::IconClass(slice.Kind));
    return label;
}

Ui::Element* AddSign(Ui::Element& in, std::string_view icon, std::string_view text)
{
    auto* const sign = Kit::Box(in, "wheel__sign");
    Kit::Box(*sign, "wheel__sign-icon")->AddClass(icon);
    Kit::Text(*sign, text, "wheel__sign-text", true);
    return sign;
}

void AddWays(Ui::Element& in, std::int32_t tier)
{
    if (const std::int32_t stars = WheelGuide::LeagueStars(tier, MetaProgress::Config()); stars > 0)
        AddSign(in, "icon--star", L::F("Lig'de haftada {0}★", stars));
    if (const auto ranks = WheelGuide::CupRanks(tier, CupGroup); ranks.First > 0)
        AddSign(in, "icon--trophy", L::F("Kupa'da {0}–{1}.", ranks.First, ranks.Last));
    if (const auto leagues = WheelGuide::SeasonLeagues(tier); !leagues.empty())
    {
        auto* const sign = AddSign(in, "icon--season", L::T("Sezon sonu"));
        for (const std::int32_t league : leagues)
            Kit::Box(*sign, "wheel__sign-icon")->AddClass(LeagueText::Emblem(league));
    }
    if (const std::int32_t top = WheelGuide::EliteTop(tier); top > 0)
        AddSign(in, "icon--league-5", L::F("Elit'te ilk {0}", top));
}
}

void WheelSheet::ShowSlices()
{
    if (_disc)
        _disc->SetSlices(_slices, SliceLabel);
}

void WheelSheet::ShowTier(std::int32_t tier) const
{
    SetText("wheel-tier", L::Upper(WheelText::Name(tier)));
    SetText("wheel-hub-text", WheelText::HubName(tier));
    if (auto* const label = Find("wheel-tier"))
        for (std::int32_t i = 0; i < RewardWheel::Tiers; ++i)
            label->SetClass("wheel__tier--" + std::to_string(i), i == tier);
}

void WheelSheet::ShowPrize(const Core::Meta::WheelReward& reward) const
{
    auto* const icon = Find("wheel-prize-icon");
    if (!icon)
        return;
    for (const auto kind :
         {RewardWheel::Coins, RewardWheel::Gems, RewardWheel::Crowns, RewardWheel::Cosmetic, RewardWheel::Vault})
        icon->RemoveClass(WheelText::IconClass(kind));
    icon->Unset(&Ui::Style::BackgroundImage);
    const bool isItem = reward.Kind == RewardWheel::Cosmetic || reward.Kind == RewardWheel::Vault;
    const auto* const item = isItem ? ItemNames::Definition(reward.Item) : nullptr;
    if (item && !item->Icon.empty())
        icon->Set(&Ui::Style::BackgroundImage, Ui::Image::Find(item->Icon));
    else
        icon->AddClass(WheelText::IconClass(reward.Kind));
    SetText("wheel-prize-amount", !isItem ? "+" + WheelText::Amount(reward.Amount)
                                          : L::Upper(L::T(item ? CosmeticCatalog::RarityName(item->Rarity) : "Eşya")));
}

void WheelSheet::ShowBalance() const
{
    const auto wallet = MetaProgress::Wallet();
    SetText("wheel-coins", L::Number(wallet.Coins()));
    SetText("wheel-gems", L::Number(wallet.Gems()));
    SetText("wheel-crowns", L::Number(SaveService::State().Crowns));
}

void WheelSheet::ShowButton(std::string_view text, bool collects) const
{
    SetText("wheel-spin-text", L::T(text));
    if (auto* const button = Find("wheel-spin"))
    {
        button->RemoveClass("wheel__spin--away");
        button->SetClass("wheel__spin--collect", collects);
    }
    if (auto* const holder = Find("wheel-holder"))
        holder->RemoveClass("focus-scope");
}

// The wheel has the focus meanwhile, or who presses a key too often would open what lies beside the button.
void WheelSheet::HideButton() const
{
    if (auto* const button = Find("wheel-spin"))
        button->AddClass("wheel__spin--away");
    if (auto* const holder = Find("wheel-holder"))
        holder->AddClass("focus-scope");
}

// The disc takes what the words leave, and everything keeps clear of a notch on either side.
void WheelSheet::Fit() const
{
    auto* const body = Find("wheel-body");
    if (!body || !body->Panel())
        return;
    const Rect sheet = SheetElement()->LayoutRect();
    if (!(sheet.Width > 0))
        return;
    const Ui::Edges insets = SafeAreaPadding::Insets(body->Panel());
    const float side = SafeAreaPadding::SideMargin(insets);
    body->Set(&Ui::Style::PaddingLeft, side);
    body->Set(&Ui::Style::PaddingRight, side);
    const float top = std::max(insets.Top + 12, LeastTop);
    if (auto* const back = Find("wheel-back"))
    {
        back->Set(&Ui::Style::Left, side);
        back->Set(&Ui::Style::Top, top);
    }
    if (auto* const wallet = Find("wheel-wallet"))
    {
        wallet->Set(&Ui::Style::Right, side);
        wallet->Set(&Ui::Style::Top, top);
    }
    if (auto* const odds = Find("wheel-odds-box"))
        odds->Set(&Ui::Style::Right, side);
    if (auto* const holder = Find("wheel-holder"))
    {
        const float room = (sheet.Width - 2 * side) * (1 - InfoShare) - sheet.Width * StageMargin;
        const float size = std::clamp(std::min(room * DiscFactor, sheet.Height * DiscShare), DiscMin, DiscMax);
        holder->Set(&Ui::Style::Width, size);
        holder->Set(&Ui::Style::Height, size);
    }
}

void WheelSheet::PlaceGlow() const
{
    auto* const glow = Find("wheel-glow");
    const Rect holder = Find("wheel-holder")->WorldRect();
    if (!glow || !(holder.Width > 0))
        return;
    const float size = holder.Width * GlowScale;
    const Vec2 center = glow->Parent()->ToLocal(holder.Center());
    glow->Set(&Ui::Style::Width, size);
    glow->Set(&Ui::Style::Height, size);
    glow->Set(&Ui::Style::Left, center.X - size / 2);
    glow->Set(&Ui::Style::Top, center.Y - size / 2);
}

void WheelSheet::OpenOdds()
{
    auto* const rows = Find("wheel-odds-rows");
    if (!rows)
        return;
    rows->Clear();
    const auto percents = RewardWheel::Percents(_slices);
    std::int32_t rarity = 0;
    bool hasVault = false;
    for (std::size_t i = 0; i < _slices.size(); ++i)
    {
        const auto& slice = _slices[i];
        const bool isRepeated = i > 0 && _slices[i - 1].Kind == slice.Kind;
        auto* const row = Kit::Box(*rows, "wheel__odds-row");
        auto* const swatch = Kit::Box(*row, "wheel__swatch");
        swatch->AddClass("wheel__swatch--" + slice.Kind + (isRepeated ? "-alt" : ""));
        Kit::Box(*swatch, "wheel__swatch-icon")->AddClass(WheelText::IconClass(slice.Kind));
        Kit::Text(*row, WheelText::SliceName(slice), "wheel__odds-name", true);
        Kit::Number(*row, L::F("%{0}", percents[i]), "wheel__odds-pct");
        hasVault = hasVault || slice.Kind == RewardWheel::Vault;
        if (slice.Kind == RewardWheel::Cosmetic)
            for (const std::int32_t each : slice.Rarity)
                rarity = std::max(rarity, each);
    }
    SetText("wheel-odds-sub", L::F("{0}: her çevirişte bir dilim kazanırsın.", WheelText::Name(_wheel.Tier)));
    std::string foot = L::F("Eşya, mağazadaki ve sende olmayan eşyalardan seçilir; hepsi sendeyse {0} Taç olur.",
                            DupCrowns[static_cast<std::size_t>(std::clamp<std::int32_t>(rarity, 0, 3))]);
    if (hasVault)
        foot += " " + L::F("Özel eşya, mağazada satılmayan kupa eşyalarından ve Şampiyon Zeplini'nden seçilir; hepsi "
                           "sendeyse {0} Taç olur.",
                           DupCrowns.back());
    SetText("wheel-odds-foot", foot + " " + L::T("Çark satılmaz, reklamla çevrilmez."));
    SheetFx::Open(Find("wheel-oddsheet"));
    Analytics::Log("wheel_odds", {{"tier", _wheel.Tier}});
}

void WheelSheet::OpenGuide()
{
    auto* const rows = Find("wheel-guide-rows");
    if (!rows)
        return;
    rows->Clear();
    for (std::int32_t tier = 0; tier < RewardWheel::Tiers; ++tier)
        AddGuideRow(*rows, tier);
    SetText("wheel-guide-sub", L::T("Dört seviye var: üst seviye daha çok verir, her dilim kazandırır."));
    SetText(
        "wheel-guide-foot",
        L::F("Kupa sıraları {0} kişilik grup için; grup küçükse aralıklar daralır. Çarkın seviyesi bulunduğun lige "
             "bağlı değil; yalnız sezon sonu çarkı sezondaki en iyi ligine göre. Çark satılmaz, reklamla çevrilmez.",
             CupGroup));
    SheetFx::Open(Find("wheel-guidesheet"));
    Analytics::Log("wheel_guide", {{"tier", _wheel.Tier}});
}

void WheelSheet::AddGuideRow(Ui::Element& rows, std::int32_t tier) const
{
    auto* const row = Kit::Box(rows, "wheel__guide-row");
    row->SetClass("wheel__guide-row--this", tier == _wheel.Tier);
    Kit::Text(*row, L::Upper(WheelText::Name(tier)), "wheel__guide-chip wheel__tier--" + std::to_string(tier), true);
    AddWays(*Kit::Box(*row, "wheel__guide-signs"), tier);
    auto* const inside = Kit::Box(*row, "wheel__guide-signs");
    for (const auto& slice : WheelText::SlicesOf(tier))
        AddSign(*inside, WheelText::IconClass(slice.Kind), WheelText::SliceShort(slice));
}
}
