#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>

#include "Core/Modes/MatchConfig.h"
#include "Core/Net/RaceProtocol.h"
#include "Core/Net/SkillRating.h"

namespace Tornik::Core::Net
{
// All that a race scene needs to start an online race. Lists have an entry a seat: humans first, then bots.
struct StartInfo
{
    static constexpr std::size_t MaxSeats = 8;
    template <typename T>
    using Seats = std::array<T, MaxSeats>;

    std::int32_t World = 0;
    std::int32_t Level = 0;
    std::uint32_t Seed = 0;
    std::int32_t PlayerCount = 0; // human seats
    Seats<std::string> Ids;
    Seats<std::string> Names;
    Seats<std::int32_t> Elements{};
    std::int32_t Delay = 3; // ticks
    Modes::MatchConfig Match = Modes::MatchConfig::League();
    Seats<std::int32_t> Parties{}; // 0: plays alone

    std::uint32_t RoomId = 0; // of the relay; 0 without one
    std::string ServerHost;
    std::int32_t ServerPort = 0;
    RaceProtocol::Key Key{}; // seals the relay's messages

    Seats<Skill> Skills{};
    Seats<bool> SkillKnown{};

    // Of the bots that pose as players, by bot.
    Seats<std::string> BotNames;
    Seats<std::int32_t> BotRatings{};
    Seats<std::uint32_t> BotSeeds{};

    [[nodiscard]] bool UsesServer() const { return RoomId != 0 && !ServerHost.empty(); }
    [[nodiscard]] bool HiddenBots() const { return Match.HiddenBots(); }
    [[nodiscard]] bool AllSkillsKnown() const
    {
        return PlayerCount > 0 &&
               std::all_of(SkillKnown.begin(), SkillKnown.begin() + PlayerCount, [](bool known) { return known; });
    }
};
}
