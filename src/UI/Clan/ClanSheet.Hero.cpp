/*
 * Binds the buttons of the clan's card and fills the card from the current view. BindHero has to
 * run before ShowHero, because it creates the flag element that ShowHero writes to. ShowHero reads
 * the view anew on each call and keeps nothing, so a new role or place shows with the next call.
 */
#include "UI/Clan/ClanSheet.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanWords.h"

// The player's clan on its card, which stays whatever page is open.
namespace Tornik::UI
{
void ClanSheet::BindHero()
{
    _flag = Find("cl-stage")->Insert<ClanFlagView>(0, true);
    _flag->AddClass("cl__hero-flag");
    OnClick("cl-paint", [this] { ChangeFlag(); });
    OnClick("cl-edit", [this] { ShowForm(true); });
    OnClick("cl-room", [this] { StartRoom(); });
}

void ClanSheet::ShowHero() const
{
    const ClanCard* const clan = Own();
    if (!clan)
        return;
    const ClanView& view = *View();
    _flag->SetCode(clan->Flag);
    ShowText("cl-badge", view.Badge > 0 ? L::F("GEÇEN HAFTA #{0}", view.Badge) : std::string());
    SetText("cl-name", clan->Name);
    SetText("cl-code", clan->Tag);
    SetText("cl-count", ClanText::CountLine(*clan));
    ShowText("cl-league", ClanText::LeagueLine(clan->League));
    SetHidden("cl-tools", view.MyRole != Core::Clan::ClanRole::Leader);
    SetHidden("cl-place", !view.Place);
    if (view.Place)
    {
        // A rank below 1 means the clan isn't placed yet: the number stays empty and the gap line
        // says so instead.
        ShowText("cl-place-rank", view.Place->Rank > 0 ? "#" + ClanText::Number(view.Place->Rank) : std::string());
        ShowText("cl-place-gap", ClanWords::Gap(*view.Place));
    }
}

void ClanSheet::ChangeFlag()
{
    // The wait is checked first, so the editor doesn't open while days are left.
    const std::int64_t days = ClanText::WaitDays(View()->FlagWaitMs);
    if (days > 0)
        Context.Toast(L::F("Bayrağı {0} gün sonra yeniden değiştirebilirsin.", days));
    else if (auto* const flags = Context.Nav.Get<ClanFlagSheet>(); flags && Own())
        flags->OpenEdit(*Own());
}
}
