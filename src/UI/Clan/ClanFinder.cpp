#include "UI/Clan/ClanFinder.h"

#include <algorithm>
#include <utility>

#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::size_t MostPicks = 3;

std::string CountOf(const ClanCard& clan)
{
    return std::to_string(clan.Count) + " / " + std::to_string(Services::LiveConfigService::Config().ClanMembers);
}

void AddFigure(Ui::Element& in, std::string_view value, std::string_view caption)
{
    auto* const figure = Kit::Box(in, "cl__stat");
    Kit::Text(*figure, value, "cl__stat-v", true);
    Kit::Text(*figure, caption, "cl__stat-k");
}
}

ClanFinder::ClanFinder(ClanSheet& sheet, Ui::Element& root) : _sheet(sheet), _pane(*root.Find("cl-find")) {}

std::vector<ClanCard> ClanFinder::Picks(const ClanView& view, const ClanFindView& found)
{
    std::vector<ClanCard> picks;
    const auto add = [&picks](const std::vector<ClanCard>& clans)
    {
        for (const ClanCard& clan : clans)
            if (picks.size() < MostPicks && std::ranges::find(picks, clan.Cid, &ClanCard::Cid) == picks.end())
                picks.push_back(clan);
    };
    if (!view.InClan())
        add(view.InvitedTo);
    add(found.Best);
    return picks;
}

void ClanFinder::Open()
{
    _shown.reset(); // a button may still wait for an answer to the last visit
    if (std::string account = ModesParts::AccountId(); std::exchange(_account, account) != account)
        _found.reset(); // somebody else has asked to be let in there
    if (_found && _found->Best.empty())
        _found.reset(); // whether there is a clan now is for the backend to say
    Update();
    CatchUp();
}

void ClanFinder::CatchUp()
{
    if (!_sheet.Clans())
        return;
    _sheet.Clans()->Find(L::English() ? "en" : "tr",
                         _sheet.WhileOpen<std::optional<ClanFindView>>(
                             [this, wishes = _wishes](std::optional<ClanFindView> found)
                             {
                                 if (_found && wishes != _wishes)
                                     return;
                                 if (found)
                                     _found = std::move(found);
                                 else if (!_found && (!_shown || _shown->Picks.empty()) && _sheet.Shows(*this))
                                     return _sheet.ShowOffline();
                                 Update();
                             }));
}

void ClanFinder::Update()
{
    if (!_sheet.View())
        return;
    const ClanView& view = *_sheet.View();
    Shown now;
    now.Picks = Picks(view, _found.value_or(ClanFindView()));
    now.IsMember = _sheet.Own() != nullptr;
    now.IsKnown = _found.has_value();
    for (const ClanCard& clan : view.InvitedTo)
        now.Invited.push_back(clan.Cid);
    if (_shown == now)
        return;
    _shown = std::move(now);
    Draw();
}

void ClanFinder::Draw()
{
    _pane.Clear();
    const std::vector<ClanCard>& picks = _shown->Picks;
    if (picks.empty())
        AddNone();
    else
        AddBest(picks.front());
    auto* const side = Kit::Box(_pane, "cl__find-side fit-bleed");
    for (std::size_t i = 1; i < picks.size(); ++i)
        AddMini(*side, picks[i]);
    Kit::Box(*side, "cl__grow");
    if (_shown->IsMember)
        return;
    auto* const found = Kit::Box(*side, "cl__card cl__create");
    Kit::Text(*found, L::T("Aradığını bulamadın mı?"), "cl__create-t");
    auto* const button = Kit::Button(*found, "", KitColor::Sky, "cl__create-btn", [this] { _sheet.ShowForm(false); });
    button->SetName("cl-create");
    Kit::Box(*button, "btn__icon wallet__coin");
    Kit::Text(*button, L::F("KLAN KUR · {0}", Services::LiveConfigService::Config().ClanCreateCoins));
}

void ClanFinder::AddNone()
{
    auto* const card = Kit::Box(_pane, "cl__card cl__best cl__best--empty");
    Kit::Box(*card, "cl__empty-art");
    if (!_shown->IsKnown)
    {
        Kit::Text(*card, L::T("Bakıyoruz"), "cl__name", true);
        return;
    }
    Kit::Text(*card, L::T("Şu an önerecek klan yok"), "cl__name", true);
    if (!_shown->IsMember)
        Kit::Text(*card, L::T("Kendi klanını kur, arkadaşlarını çağır."), "cl__meta");
}

void ClanFinder::AddBest(const ClanCard& clan)
{
    auto* const card = Kit::Box(_pane, "cl__card cl__best");
    card->SetName("cl-best");
    AddClanFlag(*Kit::Box(*card, "cl__best-flag"), clan.Flag, "cl__best-flagview", false);
    auto* const info = Kit::Box(*card, "cl__best-info");
    auto* const tags = Kit::Box(*info, "cl__tags");
    Kit::Text(*tags, L::T(IsInvited(clan) ? "SENİ DAVET ETTİ" : "SENİN İÇİN EN UYGUN"), "cl__tag cl__tag--sky", true);
    Kit::Text(*tags, clan.Tag, "cl__tag", true);
    Kit::Text(*info, clan.Name, "cl__name", true);
    const std::string league = ClanText::LeagueLine(clan.League);
    Kit::Text(*info, ClanText::Entry(clan.Entry) + (league.empty() ? "" : " · " + league), "cl__meta");
    if (const std::string notice = ClanText::PinText(clan.Pin); !notice.empty())
    {
        auto* const pin = ClanParts::Row(*info, "cl__find-pin");
        ClanParts::AddKind(*pin, ClanFeedKind::Pin, "cl__find-pin-ic");
        Kit::Text(*pin, notice, "cl__find-pin-t", true);
    }
    auto* const figures = Kit::Box(*info, "cl__stats");
    AddFigure(*figures, CountOf(clan), L::T("üye"));
    AddFigure(*figures, std::to_string(clan.Active), L::T("bu hafta oyunda"));
    Kit::Box(*info, "cl__grow");
    auto* const buttons = ClanParts::Row(*info, "cl__best-btns");
    if (!_shown->IsMember)
        AddJoin(*buttons, clan, KitColor::Yellow, "cl__best-join");
    Kit::Box(*buttons, "cl__grow");
    ClanParts::AddReport(*buttons, _sheet, clan.Cid);
}

void ClanFinder::AddMini(Ui::Element& in, const ClanCard& clan)
{
    auto* const card = Kit::Box(in, "cl__card cl__mini");
    AddClanFlag(*card, clan.Flag, "cl__mini-flag", false);
    auto* const words = Kit::Box(*card, "cl__mini-text");
    Kit::Text(*words, clan.Name, "cl__mini-name", true);
    Kit::Text(*words, CountOf(clan) + " · " + ClanText::Entry(clan.Entry), "cl__meta");
    ClanParts::AddReport(*card, _sheet, clan.Cid, "cl__report--mini");
    if (!_shown->IsMember)
        AddJoin(*card, clan, KitColor::Mint, "cl__mini-btn");
}

// ---- Joining

bool ClanFinder::IsInvited(const ClanCard& clan) const
{
    return _shown && std::ranges::count(_shown->Invited, clan.Cid) > 0;
}

void ClanFinder::AddJoin(Ui::Element& in, const ClanCard& clan, KitColor color, std::string_view classes)
{
    const bool isInvited = IsInvited(clan);
    const bool isAsked = clan.Entry == ClanEntry::Request && clan.Asked && !isInvited;
    const bool isShut = clan.Entry == ClanEntry::Closed && !isInvited;
    const std::string text = L::T(isShut                                           ? "DAVETLE"
                                  : isAsked                                        ? "GERİ AL"
                                  : clan.Entry == ClanEntry::Request && !isInvited ? "İSTE"
                                                                                   : "KATIL");
    auto* const button = color == KitColor::Yellow && !isShut && !isAsked
                             ? ClanParts::Main(in, text, classes, {})
                             : Kit::Button(in, text, isShut || isAsked ? KitColor::Paper : color, classes);
    ClanParts::SetOff(button, isShut);
    Kit::OnClick(*button,
                 [this, button, clan, isShut]
                 {
                     if (isShut)
                         _sheet.Menu().Toast(ClanText::Why("closed"));
                     else
                         Join(*button, clan);
                 });
}

void ClanFinder::Join(Ui::Button& button, const ClanCard& clan)
{
    auto* const clans = _sheet.Clans();
    if (!clans)
        return _sheet.Menu().Toast(ClanText::Why("network"));
    button.SetEnabled(false);
    ++_wishes;
    const bool isRequest = clan.Entry == ClanEntry::Request && !IsInvited(clan);
    auto done = _sheet.WhileOpen<ClanReply>(
        [this, cid = clan.Cid, isRequest, wasAsked = clan.Asked](const ClanReply& reply)
        {
            ++_wishes;
            const bool isIn = !isRequest && (reply.Ok || reply.Why == "member" || reply.Why == "in_clan");
            if (!reply.Ok && !isIn)
                _sheet.Menu().Toast(ClanText::Why(reply.Why, reply.LeftMs));
            else if (isRequest)
                _sheet.Menu().Toast(wasAsked ? L::T("İsteğini geri aldın.") : ClanText::Why("request"));
            if (isRequest && reply.Ok)
                Asked(cid, !wasAsked);
            _shown.reset(); // the button may be pressed again
            if (reply.Why == "gone")
                Open(); // there are others
            else
                Update();
            if (isIn && !_sheet.Own())
                _sheet.Reload(); // only an answer was lost, and the clan's page tells the rest
        });
    if (!isRequest)
        clans->Join(clan.Cid, std::move(done)); // and the sheet turns to it
    else if (clan.Asked)
        clans->CancelRequest(clan.Cid, std::move(done));
    else
        clans->Request(clan.Cid, std::move(done));
}

void ClanFinder::Asked(const std::string& cid, bool hasAsked)
{
    if (!_found)
        return;
    for (ClanCard& clan : _found->Best)
        if (clan.Cid == cid)
            clan.Asked = hasAsked;
}
}
