#include "UI/Modes/CupEndSheet.h"

#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/WheelText.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Services;
namespace LiveCupMirror = Core::Meta::LiveCupMirror;
namespace RewardWheel = Core::Meta::RewardWheel;
using Core::Meta::CupWeekResult;

CupEndSheet::CupEndSheet(MenuContext& context) : MenuSheet(context, "cup-end-sheet")
{
    BindBack("cend-close");
    OnClick("cend-go", [this] { Close(true); });
    if (auto* const host = Find("cend-wheel"))
    {
        _disc = host->Add<WheelDisc>(true);
        _disc->AddClass("wheel-disc--mini");
        host->Add<WheelPointer>();
    }
}

bool CupEndSheet::OpenIfPending()
{
    const auto& state = SaveService::State();
    const auto result = LiveCupMirror::DueResult(state);
    if (!SheetElement() || !result)
        return false;
    const auto* const wheel = RewardWheel::FindBySource(state, "cup", std::to_string(result->Week));
    _wheel = wheel && Context.OpenWheel ? std::optional(*wheel) : std::nullopt;
    Fill(*result);
    Analytics::Log("cup_week_seen",
                   {{"week", result->Week}, {"rank", result->Rank}, {"size", result->Size}, {"band", result->Band}});
    Show();
    _taps.Begin();
    return true;
}

void CupEndSheet::Fill(const CupWeekResult& result)
{
    SetText("cend-rank", L::F("Grubunda {0}. oldun", result.Rank));
    std::string group = L::F("{0} · {1} kişilik grup", LeagueText::Name(result.League), result.Size);
    if (const std::int32_t weeks = MetaProgress::Week() - result.Week; weeks >= 2)
        group += " · " + L::F("{0} hafta önce", weeks);
    SetText("cend-group", group);
    ShowBadge(result);
    SetText("cend-band", L::F("{0} kazandın", WheelText::Name(result.Band)));
    if (_disc)
        _disc->SetSlices(WheelText::SlicesOf(result.Band));
    AddChips(result);
    SetHidden("cend-close", !_wheel);
    SetText("cend-go-text", L::T(_wheel ? "ÇARKI AÇ" : "TAMAM"));
}

void CupEndSheet::ShowBadge(const CupWeekResult& result) const
{
    const bool isPodium = result.Rank >= 1 && result.Rank <= 3;
    if (auto* const icon = Find("cend-icon"))
    {
        icon->Clear();
        icon->SetClass("cend__trophy", !isPodium);
        if (isPodium)
            Medallion::Build(*icon, Core::Meta::ProfileBadges::CupPodium(result.Week, result.Rank), "lg");
    }
    ShowText("cend-badge", !isPodium          ? std::string()
                           : result.Rank == 1 ? L::T("Kupa Şampiyonu unvanın ve rozetin profilinde.")
                                              : L::F("Kupa {0}. rozetin profilinde.", result.Rank));
}

void CupEndSheet::AddChips(const CupWeekResult& result) const
{
    auto* const chips = Find("cend-chips");
    if (!chips)
        return;
    chips->Clear();
    if (result.Crowns > 0)
        ModesParts::AddChip(*chips, L::F("{0} Taç", "+" + WheelText::Amount(result.Crowns)), "wheel-icon--crown");
    if (!ItemNames::Definition(result.Item))
        return;
    const std::string name = ItemNames::Name(result.Item);
    ModesParts::AddItemChip(Context, *chips,
                            result.ItemFull       ? L::F("{0} için yer yok", name)
                            : result.ItemDup >= 1 ? L::F("{0} zaten sendeydi", name)
                                                  : L::F("Kupa eşyası: {0}", name),
                            result.Item);
}

void CupEndSheet::Back()
{
    UiSound::Click();
    Close(false);
}

void CupEndSheet::Close(bool opensWheel)
{
    if (_taps.IsSecond())
        return;
    LiveCupMirror::TakeResults(SaveService::State());
    SaveService::Save();
    Hide();
    if (opensWheel && _wheel)
        Context.OpenWheel(*_wheel);
}
}
