#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Modes/Tournament.h"

namespace Tornik::UI
{
// The room that the race came from, as it was at its end. A trial may make one up (Services/TrialHook.h).
struct ResultsRoom
{
    std::optional<Core::Modes::LobbyMode> Mode{};                 // none: the race was offline
    std::shared_ptr<const Core::Modes::TournamentState> Series{}; // none without one
    std::string LocalId{};
    std::optional<Core::Clan::ClanRoomHead> Clan{};            // whose room it is
    std::vector<std::optional<Core::Clan::ClanBadge>> Clans{}; // by entrant
    std::int32_t ClanPoints = -1;                              // that the race brought the clan; below 0: not known yet
};
}
