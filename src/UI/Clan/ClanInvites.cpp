#include "UI/Clan/ClanInvites.h"

#include <algorithm>

#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/ClanText.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Core::Social::FriendState;
using Core::Social::Presence;

ClanInvites::ClanInvites(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _layer(*root.Find("cl-invite")), _list(*_layer.Find<Ui::ScrollView>("cl-invite-list"))
{
    for (const std::string_view way : {"cl-invite-scrim", "cl-invite-close"})
        Kit::OnClick(*_layer.Find(way), [this] { Close(); });
}

std::vector<ClanInvites::FriendEntry> ClanInvites::Invitable(std::vector<FriendEntry> friends, const ClanView& view)
{
    std::erase_if(friends,
                  [&view](const FriendEntry& entry)
                  {
                      return entry.State != FriendState::Friend || entry.Card.Id.empty() ||
                             std::ranges::count(view.Members, entry.Card.Id, &ClanMemberRow::Uid) > 0;
                  });
    std::ranges::sort(friends, {},
                      [](const FriendEntry& entry)
                      { return std::pair(entry.Presence == Presence::Offline, entry.Card.Nick); });
    return friends;
}

void ClanInvites::Open()
{
    if (!_sheet.Own())
        return;
    Draw();
    SheetFx::Open(&_layer);
}

bool ClanInvites::Close()
{
    if (_layer.HasClass("hidden") || _layer.HasClass(SheetFx::Leaving))
        return false;
    SheetFx::Close(&_layer);
    return true;
}

void ClanInvites::Draw()
{
    Kit::SetText(_layer, "cl-invite-sub",
                 L::T(_sheet.Own()->Entry == ClanEntry::Closed
                          ? "Klanın yalnız davetle giriliyor. Davet ettiğin arkadaş Klan bul'da görür."
                          : "Davet ettiğin arkadaş Klan bul'da görür, tek dokunuşla katılır."));
    _rows.clear();
    _list.Clear();
    const auto* const friends = Services::ServiceLocator::TryGet<Services::Backend::IFriendsService>();
    for (const FriendEntry& entry :
         Invitable(friends ? friends->Friends() : std::vector<FriendEntry>(), *_sheet.View()))
        AddRow(entry);
    if (_rows.empty())
        AddNobody();
}

void ClanInvites::AddNobody()
{
    auto* const box = Kit::Box(_list, "cl__invite-empty");
    Kit::Box(*box, "cl__empty-art");
    Kit::Text(*box, L::T("Davet edecek arkadaşın yok. Önce arkadaş ekle, sonra buradan çağır."), "cl__meta");
    if (_sheet.Menu().OpenFriends)
        Kit::Button(*box, L::T("ARKADAŞ EKLE"), KitColor::Sky, "cl__invite-btn focus-default",
                    [this]
                    {
                        Close();
                        _sheet.Menu().OpenFriends();
                    });
}

void ClanInvites::AddRow(const FriendEntry& entry)
{
    const std::string& uid = entry.Card.Id;
    const bool isPending = std::ranges::count(_sheet.View()->Invites, uid, &ClanPendingRow::Uid) > 0;
    Row& row = _rows[uid] = {std::make_shared<FriendRowView>(_list, entry.Card), entry.Card,
                             isPending ? State::Sent : State::Free};
    row.View->Root()->SetName("cl-invite-" + uid);
    row.View->SetPresence(entry.Presence);
    ShowState(uid);
}

void ClanInvites::ShowState(const std::string& uid)
{
    const auto found = _rows.find(uid);
    if (found == _rows.end())
        return;
    const Row& row = found->second;
    if (row.Is == State::Free)
        row.View->SetAction(L::T("DAVET ET"), KitColor::Mint, [this, card = row.Card] { Invite(card); });
    else
        row.View->SetAction(L::T(row.Is == State::Sending ? "Gönderiliyor"
                                 : row.Is == State::Sent  ? "Davet edildi"
                                                          : "Klanı var"),
                            KitColor::Paper);
}

void ClanInvites::Invite(Core::Social::PlayerCard card)
{
    if (!_sheet.Clans())
        return _sheet.Menu().Toast(ClanText::Why("network"));
    const auto become = [this, uid = card.Id](State state)
    {
        if (const auto row = _rows.find(uid); row != _rows.end())
            row->second.Is = state;
        ShowState(uid);
    };
    become(State::Sending);
    _sheet.Clans()->Invite(card.Id, _sheet.WhileOpen<ClanReply>(
                                        [this, become, nick = card.Nick](const ClanReply& reply)
                                        {
                                            const bool isInClan = reply.Why == "in_clan" || reply.Why == "member";
                                            become(reply.Ok ? State::Sent : isInClan ? State::InClan : State::Free);
                                            _sheet.Menu().Toast(reply.Ok ? L::F("{0} davet edildi.", nick)
                                                                         : ClanText::InviteWhy(reply.Why));
                                        }));
}
}
