#include "Kit/PlayerCard/PlayerCardClan.h"

#include <algorithm>
#include <utility>

#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/UiSound.h"
#include "Services/Backend/IClanService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
using Core::Clan::ClanCard;
using Core::Clan::ClanEntry;
using Core::Clan::ClanLine;
using Core::Clan::ClanReply;
using Core::Clan::ClanView;

namespace
{
void AddSame(Ui::Element& in)
{
    Kit::Text(in, L::T("Aynı klandasınız"), "pc2__clan-same", true);
}
}

void PlayerCardClan::Begin(std::string accountId)
{
    End();
    _showing.Begin();
    _note.clear();
    _hasFailed = _hasAsked = false;
    _service = Services::ServiceLocator::TryGet<Services::Backend::IClanService>();
    if (!_service || accountId.empty())
        return;
    _service->Line(std::move(accountId), _showing.Only<std::optional<ClanLine>>(
                                             [this](std::optional<ClanLine> line)
                                             {
                                                 if (!line || line->Badge.Cid.empty())
                                                     return;
                                                 _line = std::move(line);
                                                 _redraw();
                                             }));
}

void PlayerCardClan::End()
{
    _showing.End();
    _line.reset();
    _look.reset();
    _isLooking = false;
}

bool PlayerCardClan::Same() const
{
    const ClanView* const own = _service && _line ? _service->Current() : nullptr;
    return own && own->InClan() && own->MyCid == _line->Badge.Cid;
}

std::string PlayerCardClan::SubLine(const ClanLine& line)
{
    std::string text = line.Badge.Tag + " · " + ClanText::Members(line.Count);
    if (line.Rank >= 1)
        text += " · " + L::F("bu hafta #{0}", line.Rank);
    return text;
}

Ui::Element* PlayerCardClan::Row(Ui::Element& in)
{
    if (!_line)
        return nullptr;
    auto* const row = Kit::Box(in, "pc2__clan");
    AddClanFlag(*row, _line->Badge.Flag, "pc2__clan-flag");
    auto* const text = Kit::Box(*row, "pc2__clan-text");
    Kit::Text(*text, _line->Name.empty() ? _line->Badge.Tag : _line->Name, "pc2__clan-name", true);
    Kit::Text(*text, SubLine(*_line), "pc2__clan-sub");
    if (Same())
        AddSame(*text);
    Kit::Text(*row, L::T("KLANA BAK ›"), "pc2__clan-go", true);
    return Kit::Tap(row,
                    [this]
                    {
                        UiSound::Click();
                        Look();
                    });
}

void PlayerCardClan::Look()
{
    if (!_line || !_service)
        return;
    _isLooking = true;
    _look.reset();
    _note.clear();
    _hasFailed = false;
    _redraw();
    _service->Get(_line->Badge.Cid, _showing.Only<std::optional<ClanView>>(
                                        [this](std::optional<ClanView> view)
                                        {
                                            if (!_isLooking)
                                                return;
                                            _hasFailed = !view || !view->Clan;
                                            if (!_hasFailed)
                                                _look = std::move(view);
                                            _redraw();
                                        }));
}

void PlayerCardClan::Back()
{
    _note.clear();
    _isLooking = false;
    _redraw();
}

void PlayerCardClan::LookView(Ui::Element& in)
{
    auto* const view = Kit::Box(in, "pcl");
    auto* const head = Kit::Box(*view, "pcl__head");
    Kit::Button(*head, "‹", KitColor::Paper, "pcl__back btn--cream", [this] { Back(); });
    Kit::Text(*head, L::T("KLAN KARTI"), "pcl__k", true);
    if (_look && _look->Clan)
        Draw(*view, *_look->Clan);
    else
        Kit::Text(*view, L::T(_hasFailed ? "Bu klana şu an ulaşamıyoruz." : "Bakıyoruz"), "pcl__note");
}

void PlayerCardClan::Draw(Ui::Element& view, const ClanCard& clan)
{
    auto* const top = Kit::Box(view, "pcl__top");
    AddClanFlag(*top, clan.Flag, "pcl__flag");
    auto* const id = Kit::Box(*top);
    Kit::Text(*id, clan.Name, "pcl__name", true);
    auto* const tags = Kit::Box(*id, "pcl__tags");
    Kit::Text(*tags, clan.Tag, "pcl__tag", true);
    if (Same())
        AddSame(*tags);

    std::string about = ClanText::CountLine(clan);
    if (const auto league = ClanText::LeagueLine(clan.League); !league.empty())
        about += " · " + league;
    Kit::Text(view, about, "pcl__meta");
    if (_line && _line->Rank > 0)
        Kit::Text(view, L::F("Bu hafta #{0}", _line->Rank), "pcl__meta");
    if (const auto pin = ClanText::PinText(clan.Pin); !pin.empty())
        Kit::Text(view, pin, "pcl__pin", true);
    AddJoinButton(*Kit::Box(view, "pcl__actions"), clan);
    if (!_note.empty())
        Kit::Text(view, _note, "pcl__note");
}

void PlayerCardClan::AddJoinButton(Ui::Element& in, const ClanCard& clan)
{
    const ClanView* const own = _service ? _service->Current() : nullptr;
    if (!own || own->InClan())
        return;
    const bool isInvited = std::ranges::find(own->InvitedTo, clan.Cid, &ClanCard::Cid) != own->InvitedTo.end();
    const bool isRequest = clan.Entry == ClanEntry::Request && !isInvited;
    if ((clan.Entry == ClanEntry::Closed && !isInvited) || (isRequest && _hasAsked))
        return;
    auto* const button = Kit::Button(in, L::T(isRequest ? "İSTE" : "KATIL"), KitColor::Pink, "pcl__join focus-default");
    Kit::OnClick(*button, [this, button, cid = clan.Cid, isRequest] { Join(*button, cid, isRequest); });
}

void PlayerCardClan::Join(Ui::Button& button, const std::string& cid, bool isRequest)
{
    button.SetEnabled(false); // until the answer draws another one
    auto answered = _showing.Only<ClanReply>([this, isRequest](const ClanReply& reply) { Answered(reply, isRequest); });
    if (isRequest)
        _service->Request(cid, std::move(answered));
    else
        _service->Join(cid, std::move(answered));
}

void PlayerCardClan::Answered(const ClanReply& reply, bool isRequest)
{
    if (!reply.Ok)
        _note = ClanText::Why(reply.Why, reply.LeftMs);
    else if (isRequest)
        _note = ClanText::Why("request");
    else
        _note = L::T("Klana katıldın.");
    _hasAsked = _hasAsked || (reply.Ok && isRequest);
    _redraw();
}
}
