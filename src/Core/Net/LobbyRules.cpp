#include "Core/Net/LobbyRules.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "Base/Numbers.h"
#include "Core/Net/SkillRating.h"
#include "Core/Race/DeterministicRandom.h"
#include "Core/Race/ElementAssignment.h"

namespace Tornik::Core::Net
{
using Modes::LobbyMode;

namespace LobbyRules
{
bool Matchmade(LobbyMode mode)
{
    return mode == LobbyMode::Public || mode == LobbyMode::Cup;
}

std::int32_t PlayersNeeded(LobbyMode mode)
{
    return Matchmade(mode) ? PlayersPublic : MinPlayersPrivate;
}

bool CanStart(LobbyMode mode, std::int32_t humans)
{
    return humans >= PlayersNeeded(mode) && (Matchmade(mode) || humans <= MaxPlayers);
}

bool AllReady(std::span<const bool> ready, std::int32_t humans)
{
    return humans >= MinPlayersPrivate && humans <= static_cast<std::int32_t>(ready.size()) &&
           std::ranges::all_of(ready.first(static_cast<std::size_t>(humans)), [](bool r) { return r; });
}

bool CanAutoStart(LobbyMode mode, std::int32_t humans, std::span<const bool> ready)
{
    return mode == LobbyMode::Private && CanStart(mode, humans) && AllReady(ready, humans);
}

bool RoomTrackAllowed(std::int32_t world, std::int32_t level)
{
    return level >= 1 && !(world == 0 && level == 1);
}

std::int32_t RoomLevel(std::int32_t world, std::int32_t level)
{
    return RoomTrackAllowed(world, level) ? level : RoomDefaultLevel;
}

bool IsTaken(std::span<const std::int32_t> assigned, std::int32_t count, std::int32_t element, std::int32_t exceptSlot)
{
    const auto seats = std::min(count, static_cast<std::int32_t>(assigned.size()));
    for (std::int32_t slot = 0; slot < seats; ++slot)
        if (slot != exceptSlot && assigned[static_cast<std::size_t>(slot)] == element)
            return true;
    return false;
}

std::int32_t Assign(std::span<const std::int32_t> assigned, std::int32_t count, std::int32_t slot, std::int32_t desired)
{
    constexpr std::int32_t elements = ElementAssignment::Count;
    if (desired >= 0 && desired < elements && !IsTaken(assigned, count, desired, slot))
        return desired;
    for (std::int32_t element = 0; element < elements; ++element)
        if (!IsTaken(assigned, count, element, slot))
            return element;
    return None;
}

std::int32_t Winner(std::span<const std::int32_t> votes, std::int32_t count, std::int32_t candidates,
                    std::uint32_t seed)
{
    if (candidates < 1)
        return None;
    std::vector<std::int32_t> tally(static_cast<std::size_t>(candidates));
    const auto voters = static_cast<std::size_t>(std::clamp(count, 0, static_cast<std::int32_t>(votes.size())));
    for (const std::int32_t vote : votes.first(voters))
        if (vote >= 0 && vote < candidates)
            ++tally[static_cast<std::size_t>(vote)];

    const std::int32_t most = *std::ranges::max_element(tally);
    const auto ties = static_cast<std::int32_t>(std::ranges::count(tally, most));
    std::int32_t drawn = ties == 1 ? 0 : DeterministicRandom(seed | 1).NextInt(ties);
    for (std::int32_t candidate = 0;; ++candidate)
        if (tally[static_cast<std::size_t>(candidate)] == most && drawn-- == 0)
            return candidate;
}

void Candidates(std::uint32_t seed, std::int32_t worldCount, std::int32_t minLevel, std::int32_t maxLevel,
                std::span<std::int32_t> worlds, std::span<std::int32_t> levels)
{
    constexpr std::int32_t draws = 32;
    constexpr std::int32_t drawsForNewWorld = 16;
    DeterministicRandom random(seed ^ 0x9E3779B9u);
    const std::int32_t levelSpan = std::max(1, maxLevel - minLevel + 1);
    const std::size_t count = std::min(worlds.size(), levels.size());
    const bool enoughWorlds = std::max(1, worldCount) >= static_cast<std::int32_t>(count);

    for (std::size_t i = 0; i < count; ++i)
        for (std::int32_t draw = 0; draw < draws; ++draw)
        {
            worlds[i] = worldCount < 2 ? 0 : random.NextInt(worldCount);
            levels[i] = minLevel + random.NextInt(levelSpan);
            bool rejected = false;
            for (std::size_t earlier = 0; earlier < i; ++earlier)
                rejected = rejected || (worlds[earlier] == worlds[i] &&
                                        (levels[earlier] == levels[i] || (enoughWorlds && draw < drawsForNewWorld)));
            if (!rejected)
                break;
        }
}
}

std::int32_t LobbyCountdown::SecondsLeft(double now) const
{
    return Active() ? CeilToInt(std::max(0.0, _endsAt - now)) : 0;
}

LobbyTick LobbyCountdown::Advance(double now, bool eligible, bool allReady)
{
    const bool active = Active();
    if (!eligible)
    {
        Reset();
        return active ? LobbyTick::Cancelled : LobbyTick::None;
    }
    if (!allReady)
    {
        if (_waitingSince < 0)
            _waitingSince = now;
        _endsAt = -1;
        return active ? LobbyTick::Cancelled : LobbyTick::None;
    }
    _waitingSince = -1;
    if (!active)
    {
        _endsAt = now + LobbyRules::CountdownSeconds;
        return LobbyTick::Started;
    }
    if (now < _endsAt)
        return LobbyTick::None;
    _endsAt = -1;
    return LobbyTick::Finished;
}

bool LobbyCountdown::OverrideAvailable(double now) const
{
    return _waitingSince >= 0 && now - _waitingSince >= LobbyRules::HostOverrideSeconds;
}

void LobbyCountdown::Reset()
{
    _endsAt = -1;
    _waitingSince = -1;
}

namespace MatchWindow
{
std::int32_t Encode(double mu, double sigma)
{
    double careful = mu - sigma;
    if (!std::isfinite(careful))
        careful = SkillRating::Mu0 - SkillRating::Sigma0;
    return std::clamp(RoundHalfEvenToInt(careful * Scale), 0, MaxWire);
}

double Decode(std::int32_t value)
{
    return std::clamp(value, 0, MaxWire) / static_cast<double>(Scale);
}

double AllowedGap(double waitSeconds)
{
    return std::min(MaxGap, std::max(0.0, waitSeconds) * GrowPerSecond + BaseGap);
}

bool Accepts(double roomSkill, double joinerSkill, double roomWait, double joinerWait, double& gap)
{
    gap = std::abs(roomSkill - joinerSkill);
    return gap <= AllowedGap(std::max(roomWait, joinerWait));
}

double Blend(double roomSkill, std::int32_t members, double joinerSkill)
{
    return members < 1 ? joinerSkill : (members * roomSkill + joinerSkill) / (members + 1);
}
}

PostRaceRoute PostRace::For(LobbyMode mode, bool hasSeries)
{
    if (LobbyRules::Matchmade(mode))
        return PostRaceRoute::Rematch;
    return hasSeries ? PostRaceRoute::Standings : PostRaceRoute::BackToRoom;
}

bool PostRace::KeepsRoom(LobbyMode mode)
{
    return mode == LobbyMode::Private;
}
}
