#include "UI/System/CloudChoiceSheet.h"

#include <tuple>
#include <utility>

#include "Base/Dates.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Kit/Portrait.h"
#include "Kit/UiSound.h"
#include "Services/L.h"

namespace Tornik::UI
{
using Core::Meta::SaveSummary;

namespace
{
constexpr const char* Phone = "phone";
constexpr const char* Cloud = "cloud";
}

CloudChoiceSheet::CloudChoiceSheet(MenuContext& context) : MenuSheet(context, "cloud-sheet")
{
    for (const auto& [side, keepsCloud] : {std::pair{Phone, false}, {Cloud, true}})
        OnClick(std::string("cloud-pick-") + side, [this, keepsCloud = keepsCloud] { Ask(keepsCloud); });
    BindBack("cloud-back");
    OnClick("cloud-yes", [this] { Confirm(); });
}

bool CloudChoiceSheet::Further(const SaveSummary& a, const SaveSummary& b)
{
    return std::tie(a.Races, a.Stars, a.Characters) >= std::tie(b.Races, b.Stars, b.Characters);
}

std::string CloudChoiceSheet::Ago(std::int64_t savedAtMs, std::int64_t nowMs)
{
    const std::int64_t minutes = (nowMs - savedAtMs) / Dates::MinuteMs;
    return savedAtMs < 1       ? L::T("daha önce")
           : minutes < 1       ? L::T("az önce")
           : minutes < 60      ? L::F("{0} dk önce", minutes)
           : minutes < 24 * 60 ? L::F("{0} saat önce", minutes / 60)
                               : L::F("{0} gün önce", minutes / (24 * 60));
}

void CloudChoiceSheet::Open(Services::Save::CloudConflict conflict, std::function<void(bool)> choose)
{
    if (!SheetElement())
        return;
    _choose = std::move(choose);
    const bool isCloudFurther = Further(conflict.Cloud, conflict.Local);
    const std::string saved = Ago(conflict.CloudSavedAtMs, Dates::NowMs());
    Fill(Phone, conflict.Local, L::T("şimdi, bu cihaz"), !isCloudFurther);
    Fill(Cloud, conflict.Cloud, conflict.CloudFromOtherDevice ? L::F("{0} · başka cihaz", saved) : saved,
         isCloudFurther);
    _conflict = std::move(conflict);
    SetConfirming(false);
    Show();
}

void CloudChoiceSheet::Fill(const std::string& side, const SaveSummary& save, std::string_view when, bool isBest) const
{
    if (auto* const card = Find("cloud-card-" + side))
        card->SetClass("cloud__card--best", isBest);
    SetHidden("cloud-badge-" + side, !isBest);
    if (auto* const pick = Find("cloud-pick-" + side))
    {
        pick->SetClass("focus-default", isBest);
        pick->SetClass("btn--cream", !isBest);
    }
    Portrait::SetFace(Find("cloud-face-" + side), save.Element);
    SetText("cloud-when-" + side, when);
    SetText("cloud-nick-" + side, save.Nick.empty() ? L::T("İsimsiz") : save.Nick);
    SetText("cloud-meta-" + side,
            L::F("{0} yarış · {1}/{2} karakter", save.Races, save.Characters, Core::Meta::Cosmetics::CharacterCount));
    SetText("cloud-stars-" + side, std::to_string(save.Stars));
    SetText("cloud-wins-" + side, std::to_string(save.Wins));
    SetText("cloud-coins-" + side, L::Number(save.Coins));
    SetText("cloud-gems-" + side, L::Number(save.Gems));
}

void CloudChoiceSheet::Ask(bool keepCloud)
{
    if (!_conflict)
        return;
    _keepsCloud = keepCloud;
    const SaveSummary& lost = keepCloud ? _conflict->Local : _conflict->Cloud;
    SetText("cloud-confirm-text", L::T(keepCloud ? "Bu cihazdaki ilerleme silinecek. Buluttakiyle devam edeceksin."
                                                 : "Buluttaki ilerleme silinecek. Bu cihazdakiyle devam edeceksin."));
    Portrait::SetFace(Find("cloud-lost-face"), lost.Element);
    SetText("cloud-lost-title", L::F("{0} · SİLİNECEK", L::T(keepCloud ? "BU CİHAZ" : "BULUT")));
    // Coins and gems belong to the account and stay.
    SetText("cloud-lost-meta", L::F("{0} yarış · {1} yıldız", lost.Races, lost.Stars));
    SetConfirming(true);
    _taps.Begin();
}

void CloudChoiceSheet::SetConfirming(bool on)
{
    _isConfirming = on;
    if (auto* const panel = Find("cloud-panel"))
        panel->SetClass("cloud__panel--confirm", on);
    SetHidden("cloud-confirm", !on);
    SetText("cloud-title", L::T(on ? "Emin misin?" : "Hangi ilerleme?"));
}

void CloudChoiceSheet::Confirm()
{
    if (_taps.IsSecond())
        return;
    Hide();
    _conflict.reset();
    if (const auto choose = std::exchange(_choose, {}))
        choose(_keepsCloud);
}

void CloudChoiceSheet::Back()
{
    if (!_isConfirming)
        return;
    UiSound::Click();
    SetConfirming(false);
}
}
