#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Story/RaceProgress.h"
#include "Core/Meta/Wallet/RaceRewards.h"
#include "Core/Race/Element.h"
#include "Core/Results/ResultsPlan.h"

namespace Tornik::UI
{
// A race that nobody ran, for the results to tell of.
struct MadeUpRace
{
    struct Runner
    {
        std::string Name{};
        Core::Element Element = Core::Element::Water;
        bool Bot = false;
        bool Me = false;
        float Time = 0; // seconds
        std::int32_t Hits = 0;
        std::int32_t Items = 0;
        std::int32_t Perfect = 0;
        std::int32_t Abilities = 0;
        std::int32_t Taken = 2; // hits
        bool Finished = true;
    };

    Core::Results::ResultsMode Kind = Core::Results::ResultsMode::Quick;
    Core::LevelRef Level{};
    std::vector<Runner> Runners{}; // the winner first
    Core::Meta::RaceProgress Progress{};
    Core::Meta::RewardBreakdown Reward{};
    bool IsRecord = false;
    bool HasTrophy = false;       // of the level's world
    std::int32_t CupPoints = 0;   // for the live cup
    std::int32_t ClanPoints = -1; // below 0 until the backend says so
    std::optional<Core::Clan::ClanRoomHead> Clan{};
    std::int32_t AdsLeft = 0; // above 0: one would double the reward

    // The races of its series before it: who came in, by their place now, such as "0213".
    std::vector<std::string> Earlier{};
    std::int32_t SeriesRaces = 0; // 0: no series

    void Remember() const; // in the session and for the results, as after such a race
    static void Forget();  // the next results tell of a real one
    [[nodiscard]] static bool IsShown();

    [[nodiscard]] std::int32_t Place() const; // the player's
};
}
