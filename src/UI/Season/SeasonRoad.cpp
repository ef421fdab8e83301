#include "UI/Season/SeasonRoad.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Portrait.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/UiEdgeFade.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::UI
{
using namespace Services;
namespace SeasonPass = Core::Meta::SeasonPass;
namespace SeasonPremium = Core::Meta::SeasonPremium;

namespace
{
constexpr std::int32_t WideEvery = 5; // tiers
constexpr float FocusAt = 0.3f;       // share of the view before what is scrolled to
constexpr float CellsPad = 12;        // panel units, before the first cell in view
constexpr float NumbersRow = 66;
constexpr float LanePad = 8;
constexpr float LaneGap = 12;
constexpr float PremiumHeadGap = 20;
constexpr float TightBox = 150;
constexpr std::int64_t LayoutMs = 16;
constexpr std::int32_t Attempts = 10; // to find the cells laid out

void AddTake(Ui::Element& cell, std::string_view text)
{
    SheetFx::Pulse(Kit::Text(cell, text, "season__cell-take", true));
}

void AddStamp(Ui::Element& cell)
{
    Kit::Box(*Kit::Box(cell, "season__cell-stamp"), "season__cell-stamp-icon");
}

void AddIcon(Ui::Element& box, std::string_view cosmetic)
{
    const auto* const item = CosmeticCatalog::OfTheGame().Get(cosmetic);
    auto* const icon = Kit::Box(box, "season__cell-icon season__cell-icon--cos");
    if (item && !item->Icon.empty())
        icon->Set(&Ui::Style::BackgroundImage, Ui::Image::Find(item->Icon));
}

std::int32_t Season()
{
    return std::max(0, SaveService::State().SeasonIndex);
}

float MiddleX(const Ui::Element& cell)
{
    return cell.LayoutRect().Center().X;
}
}

SeasonRoad::SeasonRoad(Ui::Element& sheet, std::function<void(Place)> onTier, std::function<void()> onBonus)
    : _sheet(sheet), _cells(sheet.Find("season-cells")), _premiumCells(sheet.Find("season-pcells")),
      _view(sheet.Find<Ui::ScrollView>("season-road")), _onTier(std::move(onTier)), _onBonus(std::move(onBonus))
{
    if (_view)
        _view->Viewport()->Add<UiEdgeFade>()->AddClass("season__fade");
}

SeasonRoad::Reward SeasonRoad::RewardAt(std::int32_t season, Place place)
{
    return place.IsPremium ? SeasonPremium::RewardFor(season, place.Tier) : SeasonPass::RewardFor(season, place.Tier);
}

SeasonRoad::Place SeasonRoad::PlaceOf(std::int32_t season, std::string_view cosmetic)
{
    for (const bool isPremium : {false, true})
        for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
            if (const Place place{tier, isPremium}; RewardAt(season, place).CosmeticId == cosmetic)
                return place;
    return {};
}

std::string SeasonRoad::NameOf(const Reward& reward)
{
    if (!reward.CosmeticId.empty())
        return ItemNames::Name(reward.CosmeticId);
    if (!reward.BadgeId.empty())
        return L::T("Sezon rozeti");
    return reward.Gems > 0 ? L::N("{0} gem", reward.Gems) : L::N("{0} coin", reward.Coins);
}

void SeasonRoad::Build(bool scrolls)
{
    if (!_cells)
        return;
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const std::int32_t reached = SeasonPass::Tier(state, config);
    _isBegun = reached > 0;
    _target = nullptr;
    _cells->Clear();
    if (_premiumCells)
        _premiumCells->Clear();
    _track = Kit::Box(*_cells, "season__track");
    Kit::Box(*_track, "season__track-fill");
    for (std::int32_t tier = 1; tier <= SeasonPass::Tiers; ++tier)
    {
        Ui::Element* const cell = AddCell(*_cells, {tier, false}, reached);
        if (tier == std::max(1, reached))
            _here = cell;
        if (!_target && (SeasonPass::CanClaim(state, tier, config) || SeasonPremium::CanClaim(state, tier, config)))
            _target = cell;
        if (_premiumCells && SeasonPremium::Ready(Season()))
            AddCell(*_premiumCells, {tier, true}, reached);
    }
    _last = AddBonus(reached);
    _target = !scrolls ? nullptr : _target ? _target : _here;
    _cells->After(0, [this] { Align(1); });
}

Ui::Button* SeasonRoad::AddCell(Ui::Element& lane, Place place, std::int32_t reached)
{
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    const auto [tier, isPremium] = place;
    const Reward reward = RewardAt(Season(), place);
    const bool isTaken = isPremium ? SeasonPremium::IsClaimed(state, tier) : SeasonPass::IsClaimed(state, tier);
    const bool isReady =
        isPremium ? SeasonPremium::CanClaim(state, tier, config) : SeasonPass::CanClaim(state, tier, config);
    const bool isWide = tier % WideEvery == 0;
    auto* const cell = lane.Add<Ui::Button>("", "season__cell");
    Kit::OnClick(*cell, [this, place] { _onTier(place); });
    cell->SetClass("season__pcell", isPremium);
    cell->SetClass("season__cell--wide", isWide);
    cell->SetClass("season__cell--got", isTaken);
    cell->SetClass("season__cell--ready", isReady);
    if (isReady)
        Kit::Box(*cell, "season__cell-glow");
    auto* const box = Kit::Box(*cell, "season__cell-box");
    if (!isTaken)
        Fill(*box, reward, isWide);
    else if (isPremium && !isWide && !reward.CosmeticId.empty())
        AddIcon(*box, reward.CosmeticId);
    else
        Kit::Text(*box, !isWide && !reward.BadgeId.empty() ? L::T("Rozet") : NameOf(reward), "season__cell-done", true);
    if (!isPremium && tier == reached)
        Kit::Box(*cell, "season__cell-me")
            ->AddClass(Portrait::Face(static_cast<std::int32_t>(PlayerProgress::SelectedElement())));
    else if (!isPremium)
        Kit::Number(*cell, std::to_string(tier), "season__cell-n")
            ->SetClass("season__cell-n--reached", tier <= reached);
    if (isTaken)
        AddStamp(*cell);
    else if (isReady)
        AddTake(*cell, L::T("AL"));
    return cell;
}

Ui::Button* SeasonRoad::AddBonus(std::int32_t reached)
{
    const auto& config = MetaProgress::Config();
    const std::int32_t waiting = SeasonPass::BonusPending(SaveService::State(), config);
    auto* const cell = _cells->Add<Ui::Button>("", "season__cell season__cell--wide season__cell--bonus");
    Kit::OnClick(*cell, [this] { _onBonus(); });
    cell->SetClass("season__cell--ready", waiting > 0);
    if (waiting > 0)
        Kit::Box(*cell, "season__cell-glow");
    auto* const box = Kit::Box(*cell, "season__cell-box");
    Kit::Box(*box, "season__cell-coin");
    Kit::Number(*box, "+" + std::to_string(config.SeasonBonusCoins), "season__cell-amt");
    if (waiting < 1)
        Kit::Text(*box, L::F("{0} puanda bir", config.SeasonBonusPoints), "season__cell-bonus");
    Kit::Number(*cell, std::to_string(SeasonPass::Tiers) + "+", "season__cell-n")
        ->SetClass("season__cell-n--reached", reached >= SeasonPass::Tiers);
    if (waiting > 0)
        AddTake(*cell, waiting == 1 ? L::T("AL") : L::F("AL · {0}", waiting));
    return cell;
}

void SeasonRoad::Fill(Ui::Element& box, const Reward& reward, bool isWide) const
{
    if (!reward.CosmeticId.empty())
    {
        AddIcon(box, reward.CosmeticId);
        if (isWide)
            Kit::Text(box, NameOf(reward), "season__cell-name", true);
        if (Core::Meta::Cosmetics::Owns(SaveService::State(), reward.CosmeticId))
            Kit::Text(box, L::T("sende"), "season__cell-own");
        return;
    }
    if (!reward.BadgeId.empty())
    {
        Medallion::Build(box, reward.BadgeId, "sm");
        return;
    }
    Kit::Box(box, reward.Gems > 0 ? "season__cell-gem" : "season__cell-coin");
    Kit::Number(box, std::to_string(reward.Gems > 0 ? reward.Gems : reward.Coins), "season__cell-amt");
}

// The track runs from the first cell to the last, and is filled to where the player is. Once the cells have places.
void SeasonRoad::Align(std::int32_t attempt)
{
    if (!(_last->LayoutRect().Width > 0))
    {
        if (attempt < Attempts)
            _cells->After(LayoutMs, [this, attempt] { Align(attempt + 1); });
        return;
    }
    const float begin = _track->LayoutRect().X;
    _track->Set(&Ui::Style::Width, std::max(MiddleX(*_last) - begin, 0.0f));
    _track->Child(0)->Set(&Ui::Style::Width, _isBegun ? std::max(MiddleX(*_here) - begin, 0.0f) : 0.0f);
    if (!_view || !_target)
        return;
    const float limit = std::max(_target->LayoutRect().X - _view->Viewport()->LayoutRect().Width * FocusAt, 0.0f);
    float offset = 0; // so that no cell is cut at the left
    for (const auto& child : _cells->Children())
        if (const float x = child->LayoutRect().X - CellsPad; dynamic_cast<Ui::Button*>(child.get()) && x <= limit)
            offset = std::max(x, 0.0f);
    _view->SetOffset({offset, 0});
}

void SeasonRoad::SetLanes(float box)
{
    const bool hasTwo = box > 0;
    Kit::SetHidden(_sheet, "season-lanehead", !hasTwo);
    if (auto* const road = _sheet.Find("season-roadbox"))
        road->SetClass("season--tight", hasTwo && box < TightBox);
    if (_cells && hasTwo)
        _cells->Set(&Ui::Style::Height, box + NumbersRow + LanePad);
    else if (_cells)
        _cells->Unset(&Ui::Style::Height);
    if (_premiumCells)
    {
        _premiumCells->SetClass("hidden", !hasTwo);
        _premiumCells->Set(&Ui::Style::Height, hasTwo ? box + LanePad : 0.0f);
        _premiumCells->Set(&Ui::Style::MarginTop, LaneGap);
    }
    for (const auto& [head, above] :
         {std::pair{"season-lanehead-free", NumbersRow}, {"season-lanehead-premium", PremiumHeadGap}})
        if (auto* const lane = _sheet.Find(head))
        {
            lane->Set(&Ui::Style::MarginTop, above);
            lane->Set(&Ui::Style::Height, std::max(box, 0.0f));
        }
}
}
