#include "UI/Lobby/OnlineMenu.h"

#include <utility>

#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/StandingsSheet.h"
#include "UI/Season/EventsSheet.h"

namespace Tornik::UI
{
OnlineMenu::OnlineMenu(MenuContext& context)
    : _context(context), _lobby(context), _session(context), _invites(context), _party(context), _rejoin(context)
{
    context.Lobby = &_lobby;
    context.Online = &_session;
    context.Invites = &_invites;
    context.Party = &_party;
}

OnlineMenu::~OnlineMenu()
{
    _context.Lobby = nullptr;
    _context.Online = nullptr;
    _context.Invites = nullptr;
    _context.Party = nullptr;
}

bool OnlineMenu::Start()
{
    const bool isOffered = _rejoin.Start(); // first: invitations make room for it
    _invites.Start();
    return isOffered;
}

void OnlineMenu::Rematch(Services::GameSession& session)
{
    if (std::exchange(session.RematchCup, false))
        EventsSheet::StartCup(_context);
    else if (!_party.GoOn())
        _lobby.OpenQuickMatch();
}

void OnlineMenu::ReturnToRoom()
{
    if (_context.Net->State() == Services::Net::NetState::Starting) // the room's next race, which begins at once
        return;
    if (!_context.Net->ReturnToRoom())
    {
        _context.Toast(L::T("Oda kapandı"));
        return;
    }
    _lobby.Open();
    const bool isCounted = _context.Net->SeriesRaceIndex() > 0; // not yet for who has left the first race
    if (auto* const standings = _context.Nav.Get<StandingsSheet>();
        standings && isCounted && _context.Net->SeriesActive())
        standings->Open();
}
}
