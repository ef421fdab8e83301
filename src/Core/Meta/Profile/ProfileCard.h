#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Net/Rating.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// A player as everybody sees them. -1 stands for none.
struct ProfileCard
{
    static constexpr std::int32_t GoldFrame = Net::Rating::LeagueCount; // a FrameLeague: who brought friends along

    std::string AccountId;
    std::string Nick;
    std::string Title; // the badge that brings it; empty for the plain one
    std::vector<std::string> Showcase;
    std::int32_t Character = 0;
    std::int32_t Rating = Net::Rating::Start;
    std::int32_t SeasonBestLeague = -1;
    std::int32_t FrameLeague = -1;
    std::int32_t PassSeason = -1; // the latest season whose premium track they hold
    std::int32_t Races = 0;
    std::int32_t Wins = 0;
    std::int32_t FriendlyCups = 0;
    std::int32_t StoryStars = 0;
    std::int32_t Friends = -1;
    std::int32_t CupBestRank = -1;
    bool Plain = false; // a name and a look, and nothing else known
    std::optional<Core::Clan::ClanBadge> Clan;

    [[nodiscard]] std::int32_t League() const { return Net::Rating::LeagueOf(Rating); }

    [[nodiscard]] static ProfileCard Own(const MetaState& state, std::int32_t friends);
};
}
