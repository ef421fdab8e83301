#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Core/Items/ItemSystem.h"
#include "Core/Race/RaceEntrant.h"
#include "Core/Race/RaceStanding.h"
#include "Core/Race/SimHash.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
class IRollbackState;
struct RaceSnapshot;

// One race. It moves only by Step, once every 1/60 s, and knows no other time. The same course, entrants, inputs, seed
// and tuning give the same race to the last bit, and the same Checksum after every tick. A step allocates nothing.
//
// First the course is shown, then there's a countdown, then the runners go. RaceTick counts from there.
class RaceSim
{
public:
    static constexpr std::int32_t MaxEntrants = ItemSnapshot::MaxRunners;
    static constexpr std::int32_t PreviewTicks = 180;
    static constexpr std::int32_t CountdownTicks = 180;
    static constexpr std::int32_t StartTick = PreviewTicks + CountdownTicks;
    static constexpr std::int32_t AfterPlayerFinishTicks = 600; // left to the others
    static constexpr float TicksPerSecond = 60;

    // The runners of the entrants move to the race's own track.
    RaceSim(std::shared_ptr<const TrackProfile> track, std::vector<RaceEntrant> entrants, std::uint32_t seed,
            const std::optional<ItemTuning>& itemTuning = {});
    RaceSim(const RaceSim&) = delete;
    RaceSim& operator=(const RaceSim&) = delete;

    void Step();
    std::int32_t LastTick = std::numeric_limits<std::int32_t>::max(); // over then, whoever still runs

    [[nodiscard]] std::int32_t Tick() const { return _tick; } // steps taken
    [[nodiscard]] bool IsPreview() const { return _tick < PreviewTicks; }
    [[nodiscard]] float PreviewProgress() const
    {
        return std::min(1.0f, static_cast<float>(_tick) / static_cast<float>(PreviewTicks));
    }
    [[nodiscard]] bool Started() const { return _tick >= StartTick; }
    [[nodiscard]] float CountdownRemaining() const // seconds
    {
        return static_cast<float>(std::max(0, StartTick - std::max(_tick, PreviewTicks))) / TicksPerSecond;
    }
    [[nodiscard]] std::int32_t RaceTick() const { return std::max(0, _tick - StartTick); }
    [[nodiscard]] float ElapsedRaceTime() const { return static_cast<float>(RaceTick()) * TickSeconds; }
    [[nodiscard]] bool Finished() const { return _finished; }
    [[nodiscard]] std::uint64_t Checksum() const { return _checksum; } // of everything up to this tick

    [[nodiscard]] std::span<const RaceEntrant> Entrants() const { return _entrants; }
    [[nodiscard]] const RunnerState& StateOf(std::integral auto runner) const
    {
        return _entrants[static_cast<std::size_t>(runner)].Sim->State();
    }
    [[nodiscard]] RunnerState& StateOf(std::integral auto runner)
    {
        return _entrants[static_cast<std::size_t>(runner)].Sim->State();
    }
    [[nodiscard]] const TrackProfile& Track() const { return _query->Profile(); }
    [[nodiscard]] const TrackQuery& Query() const { return *_query; }
    [[nodiscard]] ItemSystem& Items() { return _items; }
    [[nodiscard]] const ItemSystem& Items() const { return _items; }

    [[nodiscard]] std::int32_t RankOf(std::int32_t entrant) const; // from 1
    [[nodiscard]] std::vector<RaceStanding> Standings() const;     // the first one first
    [[nodiscard]] static bool IsAhead(const RunnerState& a, const RunnerState& b, bool aHasLowerIndex);

    void SaveTo(RaceSnapshot& snapshot) const;
    // Raises an InvalidOperationError for a snapshot that was never saved, or that doesn't fit this race.
    void LoadFrom(const RaceSnapshot& snapshot);

private:
    [[nodiscard]] std::uint64_t NextChecksum() const;
    [[nodiscard]] std::size_t InputWords() const;

    std::vector<RaceEntrant> _entrants; // stepped, hashed and saved in this order
    std::shared_ptr<TrackQuery> _query;
    ItemSystem _items;
    std::vector<IRollbackState*> _inputStates; // of the sources that have any, in entrant order
    std::int32_t _playerFinishedAt = -1;       // race tick at which all that count had finished
    bool _anyCounts = false;
    std::int32_t _tick = 0;
    bool _finished = false;
    std::uint64_t _checksum = SimHash::Offset;
};
}
