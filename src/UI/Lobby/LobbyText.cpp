#include "UI/Lobby/LobbyText.h"

#include <algorithm>
#include <array>
#include <vector>

#include "Base/Numbers.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Social/PendingInvites.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "UI/Lobby/RoomText.h"

namespace Tornik::UI::LobbyText
{
using Core::Modes::BotSkill;
using Core::Modes::LobbyMode;
using Core::Modes::SeatFill;
using Core::Social::PendingInvites;
using Services::Net::NetState;
namespace LobbyRules = Core::Net::LobbyRules;

namespace
{
constexpr float TellSearchAfter = 20; // seconds

std::int32_t Players(const Net& net)
{
    return static_cast<std::int32_t>(std::max<std::size_t>(net.InLobby().size(), 1) + net.LobbyBots().size());
}

std::string Awaited(const std::vector<std::string>& names)
{
    switch (names.size())
    {
    case 1:
        return L::F("{0} bekleniyor", names[0]);
    case 2:
        return L::F("{0} ve {1} bekleniyor", names[0], names[1]);
    default:
        return L::F("{0} kişi bekleniyor", names.size());
    }
}

std::string CalledLine(const PendingInvites& invites)
{
    std::vector<std::string> names;
    for (const auto& invite : invites.Items())
        names.push_back(invite.Nick);
    return Awaited(names);
}

std::string ReadyLine(const Net& net)
{
    const auto seats = std::min<std::size_t>(LobbyRules::MaxPlayers, net.Roster().size());
    std::vector<std::string> missing;
    for (std::size_t i = 0; i < seats; ++i)
        if (const auto& peer = *net.Roster()[i]; !peer.Ready)
            missing.push_back(peer.Id == net.LocalId() ? L::T("sen") : peer.Name);
    return L::F("{0} / {1} hazır", net.ReadyCount(), seats) + " · " + Awaited(missing);
}

std::string PrivateStatus(const Net& net, const PendingInvites& invites)
{
    if (net.SeriesActive())
    {
        const auto plan = net.ActivePlan();
        return L::F("Turnuva · {0} / {1} yarış bitti", net.SeriesRaceIndex(),
                    plan ? plan->Races() : net.SeriesRaceIndex());
    }
    if (std::ssize(net.Roster()) < LobbyRules::MinPlayersPrivate)
        return invites.Count() > 0 ? CalledLine(invites) : L::T("Arkadaşlarını çağır · en az 2 kişi");
    if (net.StartPending())
        return L::T("Yarış başlıyor…");
    return net.CountdownSeconds() > 0 ? L::T("Herkes hazır") : ReadyLine(net);
}
}

std::string Title(const Net& net)
{
    return L::T(net.Mode() == LobbyMode::Cup      ? "HAFTALIK KUPA"
                : net.Mode() == LobbyMode::Public ? "LİG YARIŞI"
                                                  : "DOSTLUK YARIŞI");
}

std::string Sub(const Net& net)
{
    if (LobbyRules::Matchmade(net.Mode()))
        return L::F("{0} kişi olunca başlar", LobbyRules::PlayersPublic) +
               Format(" · {0} / {1}", Players(net), LobbyRules::PlayersPublic);
    constexpr std::array<std::string_view, 3> Skills = {"kolay bot", "orta bot", "zor bot"};
    const auto plan = net.ActivePlan();
    return (plan && plan->Races() > 1 ? L::F("Turnuva · {0} parkur", plan->Races()) : L::T("Tek yarış")) + " · " +
           L::F("{0} koltuk", net.Match.Seats) + " · " +
           L::T(net.Match.Fill == SeatFill::Empty ? "botsuz" : Skills[static_cast<std::size_t>(net.Match.Skill)]);
}

std::string Status(const Net& net, const PendingInvites& invites, bool isCutOff)
{
    if (net.RematchWaiting() && net.IsReachable())
    {
        const auto* const leader = net.AwaitedLeader();
        return leader ? Awaited({leader->Name}) : L::T("Partin yarışı bitiriyor · sonra birlikte aranacak");
    }
    if (net.HasMissedRace())
        return L::T("Yarış bitti");
    if (isCutOff)
    {
        if (net.State() == NetState::Connected) // and was in a room before
            return RoomText::For("closed");
        const std::string code = net.State() == NetState::Error ? net.Error() : "network";
        const std::string reason = RoomText::For(code);
        return L::F("Bağlanamadı: {0}", reason.empty() ? code : reason);
    }
    if (!net.IsReachable()) // the room is still there, but nothing reaches it
        return L::T("Bağlanıyor…");
    if (net.State() == NetState::Connecting && net.MergeMoving())
        return Search(net);
    if (net.State() != NetState::Lobby)
        return L::T(net.State() == NetState::Connecting ? "Bağlanıyor…" : "Oda aranıyor…");
    if (net.RoomRaceRunning())
        return L::T("Yarış sürüyor · bitince burada buluşursunuz");
    if (net.Mode() == LobbyMode::Private)
        return PrivateStatus(net, invites);
    if (Players(net) >= LobbyRules::PlayersPublic)
        return L::T(net.Mode() == LobbyMode::Cup ? "Yarış başlıyor" : "Oylama bitince başlar");
    return Search(net);
}

std::string Search(const Net& net)
{
    std::string text = L::F("{0} kişi olunca başlar", LobbyRules::PlayersPublic);
    if (const std::int32_t mates = net.PartyMatesInRoom(); mates > 0)
        text += " · " + L::F("parti {0} kişi", mates + 1);
    if (const float seconds = net.SearchSeconds(); seconds >= TellSearchAfter)
        text += " · " + L::F("{0} sn", RoundHalfEvenToInt(static_cast<double>(seconds)));
    return text;
}
}
