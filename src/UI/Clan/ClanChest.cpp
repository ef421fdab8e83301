#include "UI/Clan/ClanChest.h"

#include <algorithm>
#include <utility>

#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/ClanText.h"
#include "Services/Backend/IWalletService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
void SyncWallet()
{
    if (auto* const wallet = Services::ServiceLocator::TryGet<Services::Backend::IWalletService>())
        wallet->Sync();
}
}

ClanChest::ClanChest(ClanSheet& sheet, Ui::Element& root) : _sheet(sheet), _layer(*root.Find("cl-chest"))
{
    Kit::OnClick(*_layer.Find("cl-take"), [this] { Claim(); });
    Kit::OnClick(*_layer.Find("cl-chest-close"), [this] { Close(); });
}

void ClanChest::Offer()
{
    const ClanChestRow* const chest = _sheet.Own() ? _sheet.View()->ClaimableChest() : nullptr;
    if (_week != None && !_isClaiming && (!chest || chest->Week != _week))
    {
        TellIfOpened();
        Hide();
    }
    if (chest && chest->Week != _putOff && _week == None)
        Show(*chest);
}

// On another device, or here and the answer was lost. Else somebody else has signed in.
void ClanChest::TellIfOpened()
{
    const auto* const view = _sheet.Own() ? _sheet.View() : nullptr;
    if (!view ||
        std::ranges::none_of(view->Chests, [this](const ClanChestRow& row) { return row.Week == _week && row.Paid; }))
        return;
    SyncWallet();
    _sheet.Menu().Toast(_unsure == _week ? L::F("+{0} coin", ClanText::Number(_coins))
                                         : L::T("Bu sandığı zaten açmıştın."));
}

void ClanChest::Show(const ClanChestRow& chest)
{
    _week = chest.Week;
    _coins = chest.Coins;
    Kit::SetText(_layer, "cl-chest-level", L::F("KLAN SANDIĞI · SEVİYE {0}", chest.Level));
    Kit::SetText(_layer, "cl-chest-clan", L::F("{0} başardı!", chest.Name.empty() ? _sheet.Own()->Name : chest.Name));
    Kit::SetText(_layer, "cl-chest-who", L::F("{0} kişi katkı verdi · sen {1} yarış", chest.Racers, chest.Mine));
    auto* const loot = _layer.Find("cl-loot");
    loot->Clear();
    AddPrize("cl__loot-ic cl__loot-ic--coin", "+" + ClanText::Number(chest.Coins));
    if (chest.Emblem >= 0)
    {
        auto* const tile = Kit::Box(*loot, "cl__loot-tile");
        auto* const emblem = tile->Add<ClanFlagView>();
        emblem->AddClass("cl__loot-glyph");
        emblem->SetGlyph(chest.Emblem);
        Kit::Text(*tile, L::T("Yeni amblem"), "cl__loot-t", true);
    }
    if (chest.Frame)
        AddPrize("cl__loot-ic cl__loot-ic--frame", L::T("Plaka çerçevesi"));
    if (chest.Decor >= 0)
        AddPrize("cl__loot-ic cl__loot-ic--decor", L::T("Bayrak süsü"));
    SheetFx::Open(&_layer);
}

void ClanChest::AddPrize(std::string_view icon, std::string_view text) const
{
    auto* const tile = Kit::Box(*_layer.Find("cl-loot"), "cl__loot-tile");
    Kit::Box(*tile, icon);
    Kit::Text(*tile, text, "cl__loot-t", true);
}

bool ClanChest::Close()
{
    if (_week == None)
        return false;
    _putOff = _week;
    Hide();
    return true;
}

void ClanChest::Hide()
{
    _week = None;
    SetClaiming(false);
    _layer.AddClass("hidden");
}

void ClanChest::SetClaiming(bool isClaiming)
{
    _isClaiming = isClaiming;
    Kit::SetText(_layer, "cl-take-text", isClaiming ? "…" : L::T("TOPLA"));
}

void ClanChest::Claim()
{
    if (_isClaiming || _week == None)
        return;
    if (!_sheet.Clans())
        return _sheet.Menu().Toast(ClanText::Why("network"));
    SetClaiming(true);
    auto tell = _sheet.WhileOpen<ClanClaim>([this, week = _week](const ClanClaim& claim) { Claimed(week, claim); });
    _sheet.Clans()->Claim(_week,
                          [tell = std::move(tell)](ClanClaim claim)
                          {
                              SyncWallet(); // whoever looks on, and whatever the answer
                              tell(std::move(claim));
                          });
}

void ClanChest::Claimed(std::int32_t week, const ClanClaim& claim)
{
    if (_week == week) // else it was closed meanwhile
        SetClaiming(false);
    if (!claim.Ok)
    {
        const bool isLost = claim.Why == "network";
        if (isLost)
        {
            _unsure = week;
            _sheet.Menu().Toast(ClanText::Why(claim.Why));
        }
        _sheet.Clans()->Refresh(_sheet.WhileOpen<std::optional<ClanView>>(
            [this, week, why = isLost ? std::string() : claim.Why](const std::optional<ClanView>&)
            {
                if (_week == week && !why.empty()) // it is still there
                    _sheet.Menu().Toast(ClanText::Why(why));
            }));
        return;
    }
    if (claim.Coins > 0)
        _sheet.Menu().Toast(L::F("+{0} coin", ClanText::Number(claim.Coins)));
    if (_week == week)
        Close();
    _sheet.Reload();
}
}
