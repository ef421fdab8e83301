#include "UI/Lobby/PartyController.h"

#include <algorithm>
#include <utility>

#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Modes::LobbyMode;
using Services::Net::NetState;

PartyController::PartyController(MenuContext& context)
    : _context(context), _called(context.Net->PartyCalled.Subscribe([this](const std::string&) { Called(); }))
{
    constexpr std::int64_t second = 1000;
    context.Root->Every(second, [this] { CallMissing(); });
}

bool PartyController::CanLead() const
{
    return _context.Net->IsHost() && _context.Net->Roster().size() > 1 && _context.Lobby->InPrivateRoom();
}

bool PartyController::CanLeadRematch() const
{
    const auto& net = *_context.Net;
    return net.Mode() == LobbyMode::Public && !net.LocalId().empty() && net.PartyId() == net.LocalId() &&
           net.PartyMatesInRoom() > 0;
}

void PartyController::LeadToLeague()
{
    if (_context.Net->LocalId().empty())
    {
        _context.Toast(L::T("Hesap hazırlanıyor…"));
        return;
    }
    RememberMates();
    const std::int32_t mates = _context.Net->HostPartyLeague();
    _context.Toast(mates < 1 ? L::T("Eşleşme aranıyor") : L::F("Parti hazır: {0} arkadaş seninle", mates));
    _context.Lobby->Open();
}

void PartyController::RememberMates()
{
    constexpr std::int32_t patience = 4;
    const auto& net = *_context.Net;
    _patience = patience;
    _left = net.RoomCode();
    _mates.clear();
    for (const auto& peer : net.Roster())
        if (peer->Id != net.LocalId() && (net.IsHost() || peer->Party == net.LocalId()))
            _mates.push_back({.Id = peer->Id, .Nick = peer->Name});
}

// Their room tells them only once to come along. Whoever had no line then is called like any friend.
void PartyController::CallMissing()
{
    const auto& net = *_context.Net;
    const bool isThere = net.State() == NetState::Lobby && net.RoomCode() != _left;
    if (!_context.Lobby->IsOpen() || (isThere && net.Mode() != LobbyMode::Public))
        _mates.clear(); // the leader has thought better of it
    if (_mates.empty() || !isThere)
        return;
    std::erase_if(_mates, [this](const auto& mate) { return _context.Invites->IsHere(mate.Id); });
    if (--_patience > 0)
        return;
    for (const auto& mate : std::exchange(_mates, {}))
        _context.Invites->InviteToRoom(mate);
}

bool PartyController::GoOn()
{
    if (CanLeadRematch())
        LeadToLeague();
    else if (_context.Net->AwaitLeader())
        _context.Lobby->Open();
    else
    {
        Clear();
        return false;
    }
    return true;
}

void PartyController::Called() const
{
    _context.Toast(L::T("Parti Lig Yarışı'na giriyor…"));
    if (!_context.Lobby->IsOpen())
        _context.Lobby->Open();
}

void PartyController::Clear()
{
    _mates.clear();
    _context.Net->SetParty({});
}
}
