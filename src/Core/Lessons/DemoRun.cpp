#include "Core/Lessons/DemoRun.h"

#include <algorithm>

namespace Tornik::Core::Lessons
{
DemoRun::DemoRun(const DemoScenario& scenario, const RaceSim& race)
    : _scenario(scenario), _race(race), _outcomes(race.Entrants().size())
{
    for (std::size_t i = 0; i < _outcomes.size(); ++i)
        _outcomes[i].StartX = _outcomes[i].PrevX = StateOf(i).X;
}

const RunnerState& DemoRun::StateOf(std::size_t runner) const
{
    return _race.Entrants()[runner].Sim->State();
}

void DemoRun::Track()
{
    const RunnerState& user = StateOf(static_cast<std::size_t>(_scenario.User));
    _used = _used || user.ItemsUsed > 0 || user.AbilitiesUsed > 0;
    for (std::size_t i = 0; i < _outcomes.size(); ++i)
    {
        const RunnerState& s = StateOf(i);
        Outcome& o = _outcomes[i];
        const auto keep = [](std::int32_t& most, std::int32_t value) { most = std::max(most, value); };
        keep(o.HitsTaken, s.HitsTaken);
        keep(o.Dodges, s.Dodges);
        keep(o.ShieldAbsorbs, s.ShieldAbsorbs);
        keep(o.BalloonPops, s.BalloonPops);
        keep(o.FallCount, s.FallCount);
        keep(o.ObstacleHits, s.ObstacleHits);
        keep(o.SwapsDone, s.SwapsDone);
        keep(o.BoostsUsed, s.BoostsUsed);
        o.Pulled |= s.PulledRemaining > 0;
        o.Slipped |= s.SlipRemaining > 0;
        o.Blinded |= s.AshBlindTicks > 0;
        o.Shielded |= s.ShieldRemaining > 0;
        o.Regressed |= _used && s.X < o.PrevX - 0.01f;
        o.PrevX = s.X;
    }
}

void DemoRun::End()
{
    for (std::size_t i = 0; i < _outcomes.size(); ++i)
    {
        const RunnerState& s = StateOf(i);
        _outcomes[i].WindsUsed = s.WindsUsed;
        _outcomes[i].MirrorsCopied = s.MirrorsCopied;
        _outcomes[i].DoorsTaken = s.DoorsTaken;
        _outcomes[i].EndX = s.X;
        _outcomes[i].EndHeld = s.HeldItem;
    }
}

bool DemoRun::HasPassed() const
{
    const Outcome& user = _outcomes[static_cast<std::size_t>(_scenario.User)];
    const Outcome& target = _outcomes[std::min(static_cast<std::size_t>(_scenario.Target), _outcomes.size() - 1)];
    switch (_scenario.Check)
    {
    case DemoCheck::TargetHit:
        return std::ranges::any_of(_outcomes, [&](const Outcome& o)
                                   { return &o != &user && (o.HitsTaken > 0 || o.Slipped || o.Regressed); });
    case DemoCheck::UserAhead:
        return user.EndX > target.EndX;
    case DemoCheck::UserUnharmed:
        return user.Unharmed() && user.EndX > 60;
    case DemoCheck::TargetDodged:
        return target.HitsTaken == 0 && target.Dodges > 0;
    case DemoCheck::TargetShielded:
        return (target.ShieldAbsorbs > 0 || target.Shielded) && target.HitsTaken == 0 && !target.Pulled &&
               target.SwapsDone == 0 && !target.Blinded && !target.Regressed;
    case DemoCheck::TargetUnharmed:
        return target.HitsTaken == 0 && !target.Regressed && !target.Slipped;
    case DemoCheck::UserPopped:
        return user.BalloonPops > 0;
    case DemoCheck::UserHit:
        return user.HitsTaken > 0;
    case DemoCheck::ItemStolen:
        return user.EndHeld == ItemKind::Boost;
    case DemoCheck::ItemNotStolen:
        return target.BoostsUsed > 0 && user.EndHeld == ItemKind::None;
    case DemoCheck::TargetBlinded:
        return target.Blinded;
    case DemoCheck::TargetPulled:
        return target.Pulled || target.EndX - user.EndX < target.StartX - user.StartX - 3;
    case DemoCheck::Swapped:
        return user.EndX > target.EndX && user.SwapsDone > 0;
    case DemoCheck::UserShielded:
        return user.ShieldAbsorbs > 0 && user.HitsTaken == 0;
    case DemoCheck::UserTunneled:
        return user.EndX > target.EndX && user.HitsTaken == 0 && user.WindsUsed > 0;
    case DemoCheck::ItemCopied:
        return user.EndHeld == ItemKind::Boost && target.EndHeld == ItemKind::Boost && user.MirrorsCopied > 0;
    case DemoCheck::ItemNotCopied:
        return user.MirrorsCopied == 0 && target.BoostsUsed > 0;
    default:
        return user.Unharmed() && user.DoorsTaken > 0 && user.EndX > 70;
    }
}

std::string_view DemoRun::Reason() const
{
    constexpr std::string_view Reasons[] = {"hedef vurulmadi",
                                            "kullanici hedefi gecemedi",
                                            "kullanici zarar gordu ya da ilerlemedi",
                                            "hedef savusturamadi",
                                            "kalkan korumadi",
                                            "hedef yine de vuruldu",
                                            "balon patlamadi",
                                            "kullanici vurulmadi",
                                            "esya kapilmadi",
                                            "hedef esyasini once kullanamadi",
                                            "hedef kor olmadi",
                                            "hedef cekilmedi",
                                            "yer degismedi",
                                            "kalkan emmedi",
                                            "tunel tamamlanmadi ya da hedef gecilmedi",
                                            "kopya gelmedi ya da hedefin esyasi gitti",
                                            "hedef esyasini once kullanamadi",
                                            "kapidan gecilmedi ya da dusuldu"};
    return HasPassed() ? std::string_view() : Reasons[static_cast<std::size_t>(_scenario.Check)];
}
}
