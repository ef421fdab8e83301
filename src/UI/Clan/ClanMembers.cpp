#include "UI/Clan/ClanMembers.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Kit/Kit.h"
#include "Kit/Texts/ClanText.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "UI/Clan/ClanInvites.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Clan/ClanWords.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Clans = ClanSheet::IClanService;

ClanMembers::ClanMembers(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _list(*root.Find<Ui::ScrollView>("cl-member-list")), _side(*root.Find("cl-side"))
{
}

bool ClanMembers::MayRemove(ClanRole me, const ClanMemberRow& member, bool isMe)
{
    return !isMe && (me == ClanRole::Leader || (me == ClanRole::Deputy && member.Role == ClanRole::Member));
}

void ClanMembers::Open()
{
    _picked.clear();
    Update();
}

void ClanMembers::Update()
{
    if (!_sheet.Own())
        return;
    const ClanView& view = *_sheet.View();
    const std::string me = _sheet.Me();
    if (List list{view.Members, view.Muted, me, view.MyRole, _picked}; _shownList != list)
    {
        _shownList = std::move(list);
        DrawList();
    }
    ShowPresence();

    Side side;
    if (const auto picked = std::ranges::find(view.Members, _picked, &ClanMemberRow::Uid); picked != view.Members.end())
        side.Picked = *picked;
    if (view.MyRole != ClanRole::Member)
        side.Requests = view.Requests;
    side.Me = me;
    side.Role = view.MyRole;
    side.Deputies = static_cast<std::int32_t>(std::ranges::count(view.Members, ClanRole::Deputy, &ClanMemberRow::Role));
    side.DeputyCap = view.DeputyCap;
    side.IsMuted = std::ranges::count(view.Muted, _picked) > 0;
    side.CanMute = view.V11;
    side.IsAlone = view.Members.size() == 1;
    if (_shownSide == side)
        return;
    if (_shownSide && _shownSide->Requests != side.Requests)
        _requestTaps.Begin();
    _shownSide = std::move(side);
    DrawSide();
}

void ClanMembers::Pick(const std::string& uid)
{
    _picked = _picked == uid ? std::string() : uid;
    Update();
}

// ---- The list

void ClanMembers::DrawList()
{
    const Vec2 before = _list.Offset();
    _list.Clear();
    _presence.clear();
    auto* const head = ClanParts::Row(_list, "cl__list-head");
    Kit::Text(*head, ClanText::Members(static_cast<std::int32_t>(_shownList->Members.size())), "cl__h", true);
    for (const ClanMemberRow& member : _shownList->Members)
        AddMember(member);
    _list.SetOffset(before);
}

void ClanMembers::AddMember(const ClanMemberRow& member)
{
    const bool isMe = member.Uid == _shownList->Me;
    const bool isPicked = member.Uid == _picked;
    auto* const row = Kit::Box(_list, "friends__row cl__member");
    row->SetName("cl-member-" + member.Uid);
    row->SetClass("cl__member--on", isPicked);
    row->SetPickable(true);
    row->AddClass(Kit::FocusTarget);
    row->On(Ui::EventKind::Click,
            [this, uid = member.Uid](Ui::UiEvent& event)
            {
                if (Kit::ClickedButton(event))
                    return;
                UiSound::Click();
                Pick(uid);
            });

    auto* const words = Kit::Box(*row, "cl__member-text");
    auto* const name = ClanParts::Row(*words);
    Kit::Text(*name, isMe ? L::F("{0} (sen)", member.Nick) : member.Nick, "friends__name", true);
    if (member.Role != ClanRole::Member)
        Kit::Text(*name, ClanWords::Role(member.Role),
                  member.Role == ClanRole::Leader ? "cl__chip cl__chip--lead" : "cl__chip cl__chip--dep");
    if (member.Idle)
        Kit::Text(*name, L::T("pasif"), "cl__chip cl__chip--idle");
    if (std::ranges::count(_shownList->Muted, member.Uid) > 0)
        Kit::Text(*name, L::T("sessizde"), "cl__chip");
    auto* const meta = Kit::Box(*words, "friends__metarow");
    _presence[member.Uid] = {Kit::Box(*meta, "dot friends__dot"), Kit::Text(*meta, "", "friends__meta"),
                             ClanWords::Joined(member.JoinedMs, Dates::NowMs())};
    if (member.Idle && !isPicked && MayRemove(_shownList->Role, member, isMe))
        AddKick(*row, "friends__action", member.Uid);
}

void ClanMembers::ShowPresence() const
{
    for (const auto& [uid, presence] : _presence)
    {
        const bool isOnline = uid == _shownList->Me || (_sheet.Clans() && _sheet.Clans()->IsOnline(uid));
        presence.Dot->SetClass("friends__dot--on", isOnline);
        presence.Text->SetText(presence.Joined.empty() ? L::T(isOnline ? "Çevrim içi" : "Çevrim dışı")
                               : isOnline              ? L::T("Çevrim içi") + " · " + presence.Joined
                                                       : presence.Joined);
    }
}

void ClanMembers::AddKick(Ui::Element& in, std::string_view classes, const std::string& uid)
{
    auto* const button = Kit::Button(in, L::T("ÇIKAR"), KitColor::Red, classes);
    button->SetName("cl-kick-" + uid);
    _sheet.ShowWaiting(*button, "kick " + uid);
    ClanParts::PressTwice(*button,
                          [this, uid] {
                              _sheet.Act("kick " + uid, [&uid](Clans& clans, Clans::Replied done)
                                         { clans.Kick(uid, std::move(done)); });
                          });
}

// ---- What may be done

void ClanMembers::DrawSide()
{
    _side.Clear();
    const auto& picked = _shownSide->Picked;
    if (picked)
    {
        auto* const head = ClanParts::Row(_side);
        Kit::Text(*head, picked->Nick, "cl__name", true);
        auto* const card = head->Add<Ui::Button>("", "kround");
        card->SetName("cl-card");
        Kit::Box(*card, "kround__icon cl__i--card");
        Kit::OnClick(*card, [this, uid = picked->Uid, nick = picked->Nick]
                     { _sheet.Menu().ShowPlayer(Core::Social::PlayerCard::OfName(uid, nick)); });
        Kit::Text(_side,
                  ClanWords::Role(picked->Role) + (picked->Idle ? " · " + L::T("14 gündür yarışmadı") : std::string()),
                  "cl__meta");
        AddActions(*ClanParts::Scroll(_side, "cl__acts"), *picked);
    }
    else
    {
        if (_shownSide->Role != ClanRole::Member)
        {
            auto* const invite =
                Kit::Button(_side, "", KitColor::Sky, "cl__invite-btn", [this] { _sheet.Invites().Open(); });
            invite->SetName("cl-invite-open");
            Kit::Box(*invite, "btn__icon cl__i--add");
            Kit::Text(*invite, L::T("DAVET ET"));
        }
        if (_shownSide->Requests.empty())
            Kit::Text(_side, L::T("Bir üyeye dokun, ne yapabileceğin burada çıkar."), "cl__meta cl__hint");
        else
            AddRequests(_side);
    }
    Kit::Box(_side, "cl__grow");
    if (_shownSide->IsAlone)
        Kit::Text(_side, L::T("Son üye sensin: ayrılırsan klan silinir."), "cl__meta");
    Kit::Text(_side, L::T("Ayrılırsan 24 saat başka klana giremezsin."), "cl__meta");
    auto* const leave = Kit::Button(_side, L::T("KLANDAN AYRIL"), KitColor::Paper, "cl__leave");
    leave->SetName("cl-leave");
    _sheet.ShowWaiting(*leave, "leave");
    ClanParts::PressTwice(*leave, [this] { _sheet.Leave(); });
}

void ClanMembers::AddActions(Ui::Element& in, const ClanMemberRow& member)
{
    if (member.Uid == _shownSide->Me)
    {
        Kit::Text(in, L::T("Bu sensin."), "cl__meta");
        return;
    }
    const std::string uid = member.Uid;
    if (_shownSide->Role == ClanRole::Leader)
    {
        AddRoleButton(in, member);
        auto* const transfer = Kit::Button(in, L::T("LİDERLİĞİ DEVRET"), KitColor::Yellow, "btn--cream cl__act");
        transfer->SetName("cl-transfer");
        _sheet.ShowWaiting(*transfer, "lead " + uid);
        ClanParts::PressTwice(*transfer,
                              [this, uid] {
                                  _sheet.Act("lead " + uid, [&uid](Clans& clans, Clans::Replied done)
                                             { clans.Transfer(uid, std::move(done)); });
                              });
    }
    if (_shownSide->CanMute)
    {
        const bool isMuted = _shownSide->IsMuted;
        auto* const mute =
            Kit::Button(in, L::T(isMuted ? "SESİNİ AÇ" : "SESSİZE AL"), KitColor::Yellow, "btn--cream cl__act",
                        [this, uid, isMuted] {
                            _sheet.Act("mute " + uid, [&](Clans& clans, Clans::Replied done)
                                       { clans.Mute(uid, !isMuted, std::move(done)); });
                        });
        mute->SetName("cl-mute");
        _sheet.ShowWaiting(*mute, "mute " + uid);
        Kit::Text(in,
                  L::T(isMuted ? "Mesajlarını görmüyorsun. Bundan haberi yok."
                               : "Mesajları yalnız senden gizlenir. Ona söylenmez."),
                  "cl__meta");
    }
    if (MayRemove(_shownSide->Role, member, false))
        AddKick(in, "cl__act", uid);
    if (in.Count() == 0)
        Kit::Text(in, L::T("Bu üye için yapabileceğin bir şey yok."), "cl__meta");
}

void ClanMembers::AddRoleButton(Ui::Element& in, const ClanMemberRow& member)
{
    const bool isDeputy = member.Role == ClanRole::Deputy;
    const bool isFull = !isDeputy && _shownSide->DeputyCap > 0 && _shownSide->Deputies >= _shownSide->DeputyCap;
    auto* const button = Kit::Button(in,
                                     isFull ? L::F("YARDIMCI {0} / {1}", _shownSide->Deputies, _shownSide->DeputyCap)
                                            : L::T(isDeputy ? "ÜYE YAP" : "YARDIMCI YAP"),
                                     KitColor::Yellow, "btn--cream cl__act",
                                     [this, uid = member.Uid, isDeputy, isFull]
                                     {
                                         if (isFull)
                                             return _sheet.Menu().Toast(ClanText::Why("deputies_full"));
                                         _sheet.Act("role " + uid, [&](Clans& clans, Clans::Replied done)
                                                    { clans.SetRole(uid, !isDeputy, std::move(done)); });
                                     });
    button->SetName("cl-role");
    if (isFull)
        ClanParts::SetOff(button, true);
    else
        _sheet.ShowWaiting(*button, "role " + member.Uid);
}

void ClanMembers::AddRequests(Ui::Element& in)
{
    Kit::Text(in, L::F("İSTEKLER · {0}", _shownSide->Requests.size()), "cl__h", true);
    auto* const list = ClanParts::Scroll(in, "cl__reqs");
    for (const ClanPendingRow& request : _shownSide->Requests)
    {
        auto* const row = Kit::Box(*list, "cl__req");
        Kit::Text(*row, request.Nick, "cl__req-name", true);
        auto* const buttons = ClanParts::Row(*row, "cl__req-btns");
        for (const bool isYes : {true, false})
        {
            auto* const button = Kit::Button(*buttons, L::T(isYes ? "ONAYLA" : "REDDET"),
                                             isYes ? KitColor::Mint : KitColor::Paper, "cl__req-btn",
                                             [this, uid = request.Uid, isYes]
                                             {
                                                 if (!_requestTaps.IsSecond())
                                                     _sheet.Act("request " + uid, [&](Clans& clans, Clans::Replied done)
                                                                { clans.Approve(uid, isYes, std::move(done)); });
                                             });
            _sheet.ShowWaiting(*button, "request " + request.Uid);
        }
    }
}
}
