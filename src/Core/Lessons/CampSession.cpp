#include "Core/Lessons/CampSession.h"

#include <algorithm>
#include <utility>

#include "Base/Format.h"

namespace Tornik::Core::Lessons
{
namespace
{
constexpr std::uint32_t Seed = 11;
constexpr std::int32_t RingEveryTicks = 30;
constexpr std::int32_t RewindTicks = 180;
constexpr std::int32_t DemoLeadTicks = 96; // shown before the move,
constexpr std::int32_t DemoTailTicks = 83; // and after it
constexpr std::int32_t DemoSearchTicks = 1199;
constexpr float DemoSlowScale = 0.6f;
}

struct CampSession::SourceSwitch final : IRunnerInput
{
    explicit SourceSwitch(std::shared_ptr<IRunnerInput> player) : Player(std::move(player)) {}

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override
    {
        return (UseCoach ? *Coach : *Player).Next(state, track, tick);
    }

    std::shared_ptr<IRunnerInput> Player;
    std::shared_ptr<IRunnerInput> Coach; // none before the first demonstration
    bool UseCoach = false;
};

CampSession::CampSession(std::shared_ptr<const CampStrip> strip, bool isWarmup, const MovementParams& movement,
                         std::shared_ptr<IRunnerInput> player, std::span<const Element> elements,
                         std::span<const std::string> names, std::function<Presses()> presses)
    : _strip(std::move(strip)), _isWarmup(isWarmup), _presses(std::move(presses)),
      _source(std::make_shared<SourceSwitch>(std::move(player))),
      _buffer(std::make_shared<CampInputBuffer>(_source, *_strip, isWarmup, movement))
{
    std::vector<RaceEntrant> entrants;
    const auto seat = [&](std::shared_ptr<IRunnerInput> input)
    {
        const std::size_t index = entrants.size();
        const std::string unnamed = index == 0 ? "sen" : Format("kukla{0}", index - 1);
        entrants.push_back({.Name = index < names.size() ? names[index] : unnamed,
                            .Sim = std::make_shared<RunnerSim>(movement, _strip->Track),
                            .Input = std::move(input),
                            .IsPlayer = index == 0,
                            .Element = elements[index]});
    };
    seat(_buffer);
    for (const CampDummy& dummy : _strip->Dummies)
        seat(dummy.Input);
    _race = std::make_shared<RaceSim>(_strip->Track, std::move(entrants), Seed);
    _race->Items().Tutorial = _strip->Rules();

    State().X = CampStrip::PlayerStartX;
    for (std::size_t i = 0; i < _strip->Dummies.size(); ++i)
    {
        RunnerState& dummy = _race->StateOf(i + 1);
        dummy.X = _strip->Dummies[i].StartX;
        dummy.HeldItem = _strip->Dummies[i].Held; // their item button uses whatever it is
    }
    while (!_race->Started())
        _race->Step();
    _race->SaveTo(_start);
    _moves.Reset(State());
    _director = NewDirector(false);
}

std::unique_ptr<CampDirector> CampSession::NewDirector(bool isDemo) const
{
    const ItemSystem& items = _race->Items();
    CampDirector::Dodging dodging;
    if (!isDemo)
        dodging = {ItemSystem::DodgeAimBeforeTicks(items.Tuning()), items.DodgeWindowTicks(), items.DodgeGraceTicks()};
    return std::make_unique<CampDirector>(_strip, _isWarmup, isDemo, dodging);
}

std::shared_ptr<DemoInput> CampSession::CoachPilot(const CampStrip& strip)
{
    auto pilot = std::make_shared<DemoInput>();
    pilot->DodgeThreats = true;
    pilot->JumpObstacles = true;
    pilot->HoldJump = true;
    pilot->DoubleJumpGaps = true;
    pilot->DuckBars = true;
    pilot->SlamHills = true;
    pilot->UseWhenHeld = true;
    for (const CampGate& gate : strip.Gates)
        if (gate.Move == MoveKind::TimedVault)
            pilot->VaultBars.emplace_back(gate.Start, gate.End);
    return pilot;
}

float CampSession::SlowScale() const
{
    return _isDemo ? DemoSlowScale : _director->SlowScale();
}

void CampSession::Load(const RaceSnapshot& snapshot)
{
    _race->LoadFrom(snapshot);
    _moves.Reset(State());
    _buffer->Reset();
}

void CampSession::Begin(double now)
{
    _buffer->Reset();
    _director->Begin(State(), now);
}

// One tick of the race, and the moves that the runner made in it.
void CampSession::StepRace(std::int32_t gate, bool isPlayers)
{
    _buffer->Gate = gate;
    _race->Step();
    _events.clear();
    const std::int32_t tick = _race->RaceTick() - 1;
    Presses pressed = {tick, tick};
    if (isPlayers && _presses)
    {
        const Presses own = _presses(); // only now are those of this tick written down
        pressed = {std::max(own.Jump, _buffer->LastJumpRelease()), std::max(own.Duck, _buffer->LastDuckRelease())};
    }
    _moves.Poll(State(), tick, pressed.Jump, pressed.Duck, _events);
}

bool CampSession::Step(double now)
{
    _hasRewound = _hasFailed = _hasDemoEnded = false;
    if (_director->Frozen())
        return false;
    if (_isDemo)
    {
        StepDemo(now);
        return true;
    }
    StepRace(_director->Gate(), true);
    const std::int32_t errors = _director->Errors();
    _director->Tick(State(), _events, now, _race->RaceTick());
    _hasFailed = _director->Errors() > errors;
    SaveToRing();
    if (const auto again = _director->TakeRewind(); again != CampDirector::Again::No)
        Rewind(again == CampDirector::Again::Start);
    return true;
}

void CampSession::SaveToRing()
{
    if (_race->RaceTick() - _ringTick < RingEveryTicks)
        return;
    _ringTick = _race->RaceTick();
    _race->SaveTo(_ring[_ringHead]);
    _ringHead = (_ringHead + 1) % _ring.size();
}

void CampSession::Rewind(bool toStart)
{
    const std::int32_t latest = _race->Tick() - RewindTicks;
    const RaceSnapshot* target = &_start;
    for (std::size_t i = 0; !toStart && i < _ring.size(); ++i)
        if (_ring[i].Valid && _ring[i].Tick <= latest && _ring[i].Tick > target->Tick)
            target = &_ring[i];
    Load(*target);
    for (RaceSnapshot& kept : _ring)
        kept.Valid = kept.Valid && kept.Tick <= target->Tick;
    _ringHead = target == &_start ? 0 : (static_cast<std::size_t>(target - _ring.data()) + 1) % _ring.size();
    _ringTick = _race->RaceTick();
    _director->OnRewound(State());
    _hasRewound = true;
    ++_rewinds;
}

void CampSession::LapAgain(double now)
{
    _director = NewDirector(false);
    Rewind(true);
    Begin(now);
}

// Lets the coach run until the first gate is passed, to find the moment that is worth seeing.
bool CampSession::PlanDemo()
{
    if (_strip->Gates.empty())
        return false;
    if (!_source->Coach)
        _source->Coach = CoachPilot(*_strip);
    _source->UseCoach = true;
    const auto trial = NewDirector(true);
    Load(_start);
    const std::int32_t begin = _race->RaceTick();
    std::int32_t hit = -1;
    double clock = 0;
    trial->Begin(State(), clock);
    while (trial->Gate() == 0 && _race->RaceTick() < begin + DemoSearchTicks)
    {
        StepRace(trial->Gate(), false);
        if (hit < 0 &&
            std::ranges::any_of(_events, [this](const MoveEvent& e) { return e.Kind == _strip->Gates[0].Move; }))
            hit = _race->RaceTick() - 1;
        clock += 1.0 / 60;
        trial->Tick(State(), _events, clock, _race->RaceTick());
    }
    const bool isShown = trial->Gate() > 0;
    if (hit < 0)
        hit = _race->RaceTick() - 1;
    Load(_start);
    if (!isShown)
    {
        _source->UseCoach = false;
        return false;
    }
    _demoEnd = hit + DemoTailTicks;
    for (_buffer->Gate = 0; _race->RaceTick() < hit - DemoLeadTicks;)
        _race->Step();
    _race->SaveTo(_demoStart);
    return true;
}

bool CampSession::BeginDemo(double now, bool isSkippable)
{
    if (!PlanDemo())
    {
        Begin(now);
        return false;
    }
    _director = NewDirector(true);
    Load(_demoStart);
    _isDemo = true;
    _isSkippable = isSkippable;
    _director->Begin(State(), now);
    return true;
}

void CampSession::StepDemo(double now)
{
    StepRace(_director->Gate(), false);
    _director->Tick(State(), _events, now, _race->RaceTick());
    _events.clear(); // they aren't the player's
    if (_race->RaceTick() > _demoEnd)
        EndDemo(now);
}

void CampSession::EndDemo(double now)
{
    _source->UseCoach = false;
    _isDemo = false;
    _hasDemoEnded = _hasRewound = true;
    Load(_start);
    for (RaceSnapshot& kept : _ring)
        kept.Valid = false;
    _ringHead = 0;
    _ringTick = -1;
    _director = NewDirector(false);
    Begin(now);
    _director->SayTurn(now);
}

bool CampSession::SkipDemo(double now)
{
    if (!DemoSkippable())
        return false;
    EndDemo(now);
    return true;
}
}
