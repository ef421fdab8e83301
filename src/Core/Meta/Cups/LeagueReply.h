#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Season/LoginCalendar.h"
#include "Core/Meta/Shop/WheelCodec.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
// The backend's view of the player in the league. -1 stands for none.
struct LeagueCore
{
    std::int32_t Rating = 1000;
    std::int32_t Rated = 0; // races
    std::int32_t Best = -1; // league of the season
    std::int32_t Season = -1;
    std::int32_t Window = -1; // of the elite list
    std::int32_t Clock = 0;   // 1 once the season clock runs
    double Mu = 0;
    double Sigma = 0;
    std::int32_t StarWeek = -1;
    std::int32_t Stars = 0;
    std::int32_t StarClaimed = 0;
    std::int32_t BonusDay = -1;
    std::int32_t BonusRaces = 0;
    std::int32_t BonusBank = 0;
    std::int32_t RaceDay = -1;
    std::int32_t RacesToday = 0;
    std::vector<std::int32_t> Recent; // packed as LeagueHistory does
};

// The backend's record of one rated race.
struct LeagueResultInfo
{
    std::string Rid;
    std::int64_t At = 0;
    bool Void = false; // not paid
    bool Penalty = false;
    std::int32_t Delta = 0;
    std::int32_t Rating = 0; // after the race
    std::int32_t Coins = 0;
    std::int32_t Bonus = 0;
    std::int32_t StarCoins = 0;
    std::int32_t StarGems = 0;
    bool Half = false; // half the coins
    bool Cup = false;  // a live-cup race
    bool Left = false;
    std::int32_t Points = 0;
};

struct LeagueReply
{
    LeagueCore Core;
    std::vector<LeagueResultInfo> Results;
    std::optional<WalletState> Wallet;
    std::int32_t Elite = -1; // window
    std::optional<WheelView> Wheels;
    std::optional<CupLiveState> Cup;
    std::optional<LoginCalendar> Cal;
};

namespace LeagueCodec
{
[[nodiscard]] std::optional<LeagueReply> Parse(std::string_view json);
}
}
