#include "Core/Race/RaceSim.h"

#include <numeric>
#include <utility>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Race/ElementAssignment.h"
#include "Core/Race/IRollbackState.h"
#include "Core/Race/RaceSnapshot.h"

namespace Tornik::Core
{
namespace
{
std::shared_ptr<const TrackProfile> Checked(std::shared_ptr<const TrackProfile> track,
                                            const std::vector<RaceEntrant>& entrants)
{
    if (!track)
        throw ArgumentNullError("Parkur gerekli.", "track");
    if (entrants.empty())
        throw ArgumentError("En az bir yarisci gerekli.", "entrants");
    if (entrants.size() > RaceSim::MaxEntrants)
        throw ArgumentError(Format("En fazla {0} yarisci olabilir.", RaceSim::MaxEntrants), "entrants");
    return track;
}

std::vector<RunnerSim*> SimsOf(const std::vector<RaceEntrant>& entrants)
{
    std::vector<RunnerSim*> sims;
    for (const RaceEntrant& entrant : entrants)
        sims.push_back(entrant.Sim.get());
    return sims;
}

std::vector<Element> ElementsOf(const std::vector<RaceEntrant>& entrants)
{
    std::vector<Element> elements;
    for (const RaceEntrant& entrant : entrants)
        elements.push_back(entrant.Element.value_or(static_cast<Element>(elements.size() % ElementAssignment::Count)));
    return elements;
}

// Holding duck acts once, as a slam in the air and a slide on the ground.
RunnerInputFrame WithDuckEdge(RunnerInputFrame frame, RunnerState& state)
{
    const bool held = std::exchange(state.DuckHeldPrev, frame.DuckHeld);
    if (frame.DuckHeld && !held && !frame.SlamPressed && !frame.SlidePressed)
    {
        frame.SlamPressed = true;
        frame.SlidePressed = true;
    }
    return frame;
}
}

RaceSim::RaceSim(std::shared_ptr<const TrackProfile> track, std::vector<RaceEntrant> entrants, std::uint32_t seed,
                 const std::optional<ItemTuning>& itemTuning)
    : _entrants(std::move(entrants)), _query(std::make_shared<TrackQuery>(Checked(std::move(track), _entrants))),
      _items(
          *_query, SimsOf(_entrants), seed, [this](std::int32_t runner) { return RankOf(runner); }, itemTuning,
          ElementsOf(_entrants))
{
    std::vector<const RunnerState*> states;
    for (const RaceEntrant& entrant : _entrants)
    {
        entrant.Sim->AttachTrack(_query);
        states.push_back(&entrant.Sim->State());
        if (auto* const inputState = dynamic_cast<IRollbackState*>(entrant.Input.get()))
            _inputStates.push_back(inputState);
        _anyCounts = _anyCounts || entrant.CountsForFinish;
    }
    _query->SetRaceContext(std::move(states), &_items);
}

void RaceSim::Step()
{
    if (_finished)
        return;
    if (_tick < StartTick)
    {
        ++_tick;
        return;
    }

    const std::int32_t tick = _tick - StartTick;
    float leaderX = 0;
    bool allFinished = true;
    bool countingDone = true;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(_entrants.size()); ++i)
    {
        const RaceEntrant& entrant = _entrants[i];
        RunnerState& state = entrant.Sim->State();
        const RunnerInputFrame frame = WithDuckEdge(entrant.Input->Next(state, *_query, tick), state);
        entrant.Sim->Step(frame, tick);
        _items.HandleInput(i, frame);

        leaderX = std::max(leaderX, state.X);
        allFinished = allFinished && state.Finished;
        countingDone = countingDone && (state.Finished || !entrant.CountsForFinish);
    }
    if (countingDone && _anyCounts && _playerFinishedAt < 0)
        _playerFinishedAt = tick;

    _items.Step(tick);
    _query->UpdateCollapses(leaderX, tick);
    _query->UpdatePlates(tick);

    ++_tick;
    _checksum = NextChecksum();
    _finished = allFinished || (_playerFinishedAt >= 0 && tick - _playerFinishedAt >= AfterPlayerFinishTicks) ||
                _tick >= LastTick;
}

// Equal values mean equal histories, so two devices compare one number. What isn't in here shows as soon as it touches
// something that is.
std::uint64_t RaceSim::NextChecksum() const
{
    SimHash hash{_checksum};
    hash.Add(_tick);
    for (const RaceEntrant& entrant : _entrants)
    {
        const RunnerState& s = entrant.Sim->State();
        hash.Add(s.X);
        hash.Add(s.Y);
        hash.Add(s.Speed);
        hash.Add(s.VelY);
        hash.Add(s.Grounded);
        hash.Add(s.Sliding);
        hash.Add(static_cast<std::int32_t>(s.HeldItem));
        hash.Add(static_cast<std::int32_t>(s.HeldAttack));
        hash.Add(s.HeldItemTicks);
        hash.Add(s.HeldAttackTicks);
        hash.Add(static_cast<std::int32_t>(s.Transformation));
        hash.Add(s.StunRemaining);
        hash.Add(s.Combo);
        hash.Add(s.HitsTaken);
        hash.Add(s.Finished);
        hash.Add(s.FinishTick);
        hash.Add(s.Dodges);
        hash.Add(s.WindTarget);
        hash.Add(s.MirrorArmed);
    }
    const auto addLasting = [&hash](const auto& objects)
    {
        for (const auto& object : objects)
        {
            hash.Add(object.Active);
            hash.Add(object.X);
            hash.Add(object.RemainingTicks);
        }
    };
    addLasting(_items.Saws());
    addLasting(_items.Traps());
    for (const MissileState& missile : _items.Missiles())
    {
        hash.Add(missile.Active);
        hash.Add(missile.X);
        hash.Add(missile.Target);
    }
    addLasting(_items.Snowmen());
    for (const DoorState& door : _items.Doors())
    {
        hash.Add(door.Active);
        hash.Add(door.EntryX);
        hash.Add(door.ExitX);
        hash.Add(door.RemainingTicks);
    }
    hash.Add(_items.SeenKinds());
    return hash.Value;
}

bool RaceSim::IsAhead(const RunnerState& a, const RunnerState& b, bool aHasLowerIndex)
{
    if (a.Finished != b.Finished)
        return a.Finished;
    if (a.Finished && a.FinishTick != b.FinishTick)
        return a.FinishTick < b.FinishTick;
    if (!a.Finished && a.X != b.X)
        return a.X > b.X;
    return aHasLowerIndex;
}

std::int32_t RaceSim::RankOf(std::int32_t entrant) const
{
    std::int32_t rank = 1;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(_entrants.size()); ++i)
        rank += i != entrant && IsAhead(_entrants[i].Sim->State(), _entrants[entrant].Sim->State(), i < entrant);
    return rank;
}

std::vector<RaceStanding> RaceSim::Standings() const
{
    std::vector<RaceStanding> standings(_entrants.size());
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(_entrants.size()); ++i)
    {
        const RunnerState& s = _entrants[i].Sim->State();
        const std::int32_t rank = RankOf(i);
        standings[rank - 1] = {i, rank, s.Finished, s.Finished ? static_cast<float>(s.FinishTick) * TickSeconds : -1,
                               s.X};
    }
    return standings;
}

std::size_t RaceSim::InputWords() const
{
    return std::accumulate(_inputStates.begin(), _inputStates.end(), std::size_t{0},
                           [](std::size_t words, const IRollbackState* input) { return words + input->StateSize(); });
}

void RaceSim::SaveTo(RaceSnapshot& snapshot) const
{
    snapshot.Runners.resize(_entrants.size());
    for (std::size_t i = 0; i < _entrants.size(); ++i)
        snapshot.Runners[i] = _entrants[i].Sim->State();

    snapshot.InputState.resize(InputWords());
    std::uint32_t* word = snapshot.InputState.data();
    for (const IRollbackState* const input : _inputStates)
    {
        input->SaveState(word);
        word += input->StateSize();
    }

    _items.SaveTo(snapshot.Items);
    _query->SaveTo(snapshot.Track);
    snapshot.Tick = _tick;
    snapshot.Finished = _finished;
    snapshot.Checksum = _checksum;
    snapshot.PlayerFinishedAt = _playerFinishedAt;
    snapshot.Valid = true;
}

void RaceSim::LoadFrom(const RaceSnapshot& snapshot)
{
    if (!snapshot.Valid)
        throw InvalidOperationError("bos anlik goruntu");
    if (snapshot.Runners.size() != _entrants.size() || snapshot.InputState.size() != InputWords() ||
        snapshot.Items.BoxRespawnTick.size() != _query->ItemBoxes().size())
        throw InvalidOperationError("baska bir yarisin anlik goruntusu");
    for (std::size_t i = 0; i < _entrants.size(); ++i)
        _entrants[i].Sim->State() = snapshot.Runners[i];
    const std::uint32_t* word = snapshot.InputState.data();
    for (IRollbackState* const input : _inputStates)
    {
        input->LoadState(word);
        word += input->StateSize();
    }
    _items.LoadFrom(snapshot.Items);
    _query->LoadFrom(snapshot.Track);
    _tick = snapshot.Tick;
    _finished = snapshot.Finished;
    _checksum = snapshot.Checksum;
    _playerFinishedAt = snapshot.PlayerFinishedAt;
}
}
