#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

namespace Tornik::Core::Modes
{
enum class LobbyMode : std::uint8_t
{
    Private = 0, // made by a player, joined by code or invitation
    Public = 1,  // a matchmade league room
    Cup = 2,     // a matchmade cup room
};

enum class SeatFill : std::uint8_t
{
    Bot = 0,
    Empty = 1
};
enum class BotSkill : std::uint8_t
{
    Easy = 0,
    Medium = 1,
    Hard = 2
};

// How a race fills its seats.
class MatchConfig
{
public:
    std::int32_t Seats = 4; // 2..8
    SeatFill Fill = SeatFill::Bot;
    BotSkill Skill = BotSkill::Medium;
    std::optional<std::vector<std::int32_t>> BotElements; // of each bot seat, in seat order after the human seats
    std::optional<std::vector<std::int32_t>> BotLevels;   // 0..100, of each bot that poses as a player

    [[nodiscard]] static std::int32_t ClampSeats(std::int32_t seats) { return std::clamp(seats, 2, 8); }

    [[nodiscard]] static MatchConfig League()
    {
        MatchConfig config;
        config.Fill = SeatFill::Empty;
        return config;
    }
    [[nodiscard]] static MatchConfig Friendly(std::int32_t seats, SeatFill fill, BotSkill skill)
    {
        MatchConfig config;
        config.Seats = ClampSeats(seats);
        config.Fill = fill;
        config.Skill = skill;
        return config;
    }
    [[nodiscard]] static MatchConfig Practice() { return {}; }

    // The race's bots appear as players, with names, ratings and seeds of the race start.
    [[nodiscard]] bool HiddenBots() const { return BotLevels && !BotLevels->empty(); }

    [[nodiscard]] std::int32_t RunnerCount(std::int32_t humans) const
    {
        const std::int32_t seats = ClampSeats(Seats);
        return Fill == SeatFill::Bot ? seats : std::max(1, std::min(humans, seats));
    }
    [[nodiscard]] std::int32_t BotCount(std::int32_t humans) const
    {
        return std::max(0, RunnerCount(humans) - std::max(0, humans));
    }

    bool operator==(const MatchConfig&) const = default;
};
}
