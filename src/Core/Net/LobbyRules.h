#pragma once

#include <cstdint>
#include <span>

#include "Core/Modes/MatchConfig.h"

namespace Tornik::Core::Net
{
// The rules of an online room before its race. The room's authority decides by them; the game shows them.
namespace LobbyRules
{
constexpr std::int32_t MaxPlayers = 4;
constexpr std::int32_t MinPlayersPrivate = 2;
constexpr std::int32_t PlayersPublic = 4;
constexpr std::int32_t VoteSeconds = 12;
constexpr std::int32_t VoteSecondsWhenAllVoted = 3;
constexpr std::int32_t VoteCandidates = 3;
constexpr std::int32_t BreakSeconds = 12; // between the races of a series
constexpr std::int32_t PublicMinLevel = 2;
constexpr std::int32_t PublicMaxLevel = 9;
constexpr std::int32_t RoomDefaultLevel = 2;
constexpr std::int32_t None = -1; // no vote, no element
constexpr std::int32_t CountdownSeconds = 3;
constexpr std::int32_t HostOverrideSeconds = 30;

[[nodiscard]] bool Matchmade(Modes::LobbyMode mode);
[[nodiscard]] std::int32_t PlayersNeeded(Modes::LobbyMode mode);
[[nodiscard]] bool CanStart(Modes::LobbyMode mode, std::int32_t humans);
[[nodiscard]] bool AllReady(std::span<const bool> ready, std::int32_t humans);
[[nodiscard]] bool CanAutoStart(Modes::LobbyMode mode, std::int32_t humans, std::span<const bool> ready);

// The very first level teaches; a room never races it.
[[nodiscard]] bool RoomTrackAllowed(std::int32_t world, std::int32_t level);
[[nodiscard]] std::int32_t RoomLevel(std::int32_t world, std::int32_t level);

[[nodiscard]] bool IsTaken(std::span<const std::int32_t> assigned, std::int32_t count, std::int32_t element,
                           std::int32_t exceptSlot);
// The wanted element when nobody else has it, else the first free one, else None.
[[nodiscard]] std::int32_t Assign(std::span<const std::int32_t> assigned, std::int32_t count, std::int32_t slot,
                                  std::int32_t desired);

// The candidate with the most votes; a draw is settled by the seed.
[[nodiscard]] std::int32_t Winner(std::span<const std::int32_t> votes, std::int32_t count, std::int32_t candidates,
                                  std::uint32_t seed);
// Fills as many candidates as both lists hold, of different worlds where there are enough.
void Candidates(std::uint32_t seed, std::int32_t worldCount, std::int32_t minLevel, std::int32_t maxLevel,
                std::span<std::int32_t> worlds, std::span<std::int32_t> levels);
}

enum class LobbyTick : std::uint8_t
{
    None = 0,
    Started = 1,
    Cancelled = 2,
    Finished = 3
};

// The short countdown of a private room once everyone is ready, and the host's right to start after a long wait.
class LobbyCountdown
{
public:
    [[nodiscard]] bool Active() const { return _endsAt >= 0; }
    [[nodiscard]] std::int32_t SecondsLeft(double now) const;
    LobbyTick Advance(double now, bool eligible, bool allReady);
    [[nodiscard]] bool OverrideAvailable(double now) const;
    void Reset();

private:
    double _endsAt = -1;
    double _waitingSince = -1;
};

// How far apart in skill two players may be who meet, widening while they wait.
namespace MatchWindow
{
constexpr std::int32_t Scale = 100;
constexpr std::int32_t MaxWire = 6000;
constexpr double BaseGap = 5.0;
constexpr double GrowPerSecond = 1.0;
constexpr double MaxGap = 60.0;

[[nodiscard]] std::int32_t Encode(double mu, double sigma); // a careful guess of the skill
[[nodiscard]] double Decode(std::int32_t value);
[[nodiscard]] double AllowedGap(double waitSeconds);
[[nodiscard]] bool Accepts(double roomSkill, double joinerSkill, double roomWait, double joinerWait, double& gap);
[[nodiscard]] double Blend(double roomSkill, std::int32_t members, double joinerSkill);
}

enum class PostRaceRoute : std::uint8_t
{
    Rematch = 0,
    BackToRoom = 1,
    Standings = 2
};

namespace PostRace
{
[[nodiscard]] PostRaceRoute For(Modes::LobbyMode mode, bool hasSeries);
[[nodiscard]] bool KeepsRoom(Modes::LobbyMode mode);
}
}
