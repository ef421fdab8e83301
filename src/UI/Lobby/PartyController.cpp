#include "UI/Lobby/PartyController.h"

#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
PartyController::PartyController(MenuContext& context)
    : _context(context), _called(context.Net->PartyCalled.Subscribe([this](const std::string&) { Called(); }))
{
}

bool PartyController::CanLead() const
{
    return _context.Net->IsHost() && _context.Net->Roster().size() > 1 && _context.Lobby->InPrivateRoom();
}

bool PartyController::CanLeadRematch() const
{
    const auto& net = *_context.Net;
    return net.Mode() == Core::Modes::LobbyMode::Public && !net.LocalId().empty() && net.PartyId() == net.LocalId() &&
           net.PartyMatesInRoom() > 0;
}

void PartyController::LeadToLeague()
{
    if (_context.Net->LocalId().empty())
    {
        _context.Toast(L::T("Hesap hazırlanıyor…"));
        return;
    }
    const std::int32_t mates = _context.Net->HostPartyLeague();
    _context.Toast(mates < 1 ? L::T("Eşleşme aranıyor") : L::F("Parti hazır: {0} arkadaş seninle", mates));
    _context.Lobby->Open();
}

void PartyController::Called() const
{
    _context.Toast(L::T("Parti Lig Yarışı'na giriyor…"));
    if (!_context.Lobby->IsOpen())
        _context.Lobby->Open();
}

void PartyController::Clear() const
{
    _context.Net->SetParty({});
}
}
