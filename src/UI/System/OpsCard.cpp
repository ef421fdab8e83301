#include "UI/System/OpsCard.h"

#include <utility>

#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Engine/Clock.h"
#include "Engine/Device/Preferences.h"
#include "Kit/Kit.h"
#include "Services/Analytics.h"
#include "Services/GameLog.h"
#include "Services/L.h"
#include "UI/Film/IntroCinematic.h"

namespace Tornik::UI
{
namespace Rules = Core::Meta::OpsRules;

namespace
{
constexpr const char* DismissedKey = "ops.notice.dismissed";
constexpr double CheckSeconds = 1; // between two looks at the ends of what is shown
constexpr float Gap = 24;          // below the profile
constexpr const char* Maintenance = "m:";
}

OpsCard::OpsCard(Ui::Element& root) : _root(root), _card(root.Find("ops-card"))
{
    if (auto* const ok = _card ? _card->Find<Ui::Button>("ops-ok") : nullptr)
        Kit::OnClick(*ok, [this] { Dismiss(); });
}

void OpsCard::Show(Core::Meta::OpsState state, Clock serverNow)
{
    _state = std::move(state);
    _serverNow = std::move(serverNow);
    Evaluate();
}

void OpsCard::Hide()
{
    _state.reset();
    Evaluate();
}

void OpsCard::Tick()
{
    if (!_state)
        return;
    if (Tornik::Clock::Frame().Real < _nextCheck)
    {
        Apply();
        return;
    }
    _nextCheck = Tornik::Clock::Frame().Real + CheckSeconds;
    Evaluate();
}

void OpsCard::Evaluate()
{
    std::string key;
    if (_state)
    {
        const std::int64_t now = _serverNow();
        if (Rules::MaintenanceOn(*_state, now))
            key = Maintenance + std::to_string(_state->MaintenanceUntil) + ":" + _state->MaintenanceTr;
        else if (Rules::NoticeVisible(*_state, now, Preferences::Default().Text(DismissedKey)))
            key = "n:" + _state->NoticeId;
        if (key == s_closedMaintenance)
            key.clear();
    }
    if (key != _key && !key.empty())
        Fill(key.starts_with(Maintenance));
    _key = std::move(key);
    Apply();
}

void OpsCard::Fill(bool isMaintenance) const
{
    if (!_card)
        return;
    if (auto* const icon = _card->Find("ops-icon"))
    {
        icon->SetClass("ops__icon--wait", isMaintenance);
        icon->SetClass("ops__icon--bell", !isMaintenance);
    }
    const std::int64_t until = _state->MaintenanceUntil;
    Kit::SetText(*_card, "ops-title",
                 !isMaintenance ? L::T("Duyuru")
                 : until < 1    ? L::T("Bakım çalışması")
                             : L::F("Bakım çalışması · bitiş {0}", Dates::ToText(until, "HH:mm", Dates::Zone::Local)));
    Kit::SetText(*_card, "ops-text",
                 isMaintenance ? Rules::Pick(_state->MaintenanceTr, _state->MaintenanceEn, L::English())
                               : Rules::Pick(_state->NoticeTr, _state->NoticeEn, L::English()));
}

bool OpsCard::IsShown(std::string_view part) const
{
    const auto* const other = _root.Find(part);
    return other && !other->HasClass("hidden");
}

void OpsCard::Apply() const
{
    if (!_card)
        return;
    const bool isAtHome = IsShown("menu__header") && !IntroCinematic::Playing(); // no room has a place for it
    const bool isWanted = !_key.empty() && isAtHome && !IsShown("invite-card") && !IsShown("rejoin-card");
    if (isWanted != _card->HasClass("hidden"))
        return;
    if (!isWanted)
    {
        _card->AddClass("hidden");
        return;
    }
    if (const auto* const profile = _root.Find("profile"); profile && profile->IsShown())
    {
        const Rect place = profile->WorldRect();
        if (!(place.Height > 0))
            return; // the next frame knows
        _card->Set(&Ui::Style::Top, place.Bottom() - _root.WorldRect().Y + Gap);
    }
    else
        _card->Unset(&Ui::Style::Top); // its own place
    _card->AddClass("invite--off");
    _card->RemoveClass("hidden");
    _card->After(16, [card = _card.Get()] { card->RemoveClass("invite--off"); });
}

void OpsCard::Dismiss()
{
    if (!_state)
        return;
    const bool isMaintenance = _key.starts_with(Maintenance);
    if (isMaintenance)
        s_closedMaintenance = _key;
    else
        try
        {
            Preferences::Default().Set(DismissedKey, _state->NoticeId);
            Preferences::Default().Save();
        }
        catch (const FileError& error)
        {
            Services::GameLog::Warn(std::string("OpsCard: duyuru kapanisi yazilamadi: ") + error.what());
        }
    Services::Analytics::Log(isMaintenance ? "ops_maintenance_ok" : "ops_notice_ok",
                             {{"id", isMaintenance ? std::string() : _state->NoticeId}});
    Evaluate();
}
}
