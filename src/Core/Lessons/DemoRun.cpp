/*
 * Judges a scripted race from the live state of its runners. The constructor makes a seat for each
 * entrant, Track latches effects that come and go, and Reason asks HasPassed whether the outcome
 * that the scenario names has come about. Track has to follow each step, since a pull or slip that
 * ends between two calls leaves no mark. Runner states and the scenario are held by reference, so
 * both must outlive this object.
 */
#include "Core/Lessons/DemoRun.h"

#include <algorithm>

namespace Tornik::Core::Lessons
{
// A seat copies the runner's X as its start here, so the runners must already stand in their
// places.
DemoRun::DemoRun(const DemoScenario& scenario, const RaceSim& race) : _scenario(scenario)
{
    for (const RaceEntrant& entrant : race.Entrants())
        _seats.push_back({entrant.Sim->State()});
}

void DemoRun::Track()
{
    const RunnerState& user = _seats[static_cast<std::size_t>(_scenario.User)].Now;
    const bool isUsed = user.ItemsUsed > 0 || user.AbilitiesUsed > 0;
    for (Seat& seat : _seats)
    {
        const RunnerState& s = seat.Now;
        seat.Pulled |= s.PulledRemaining > 0;
        seat.Slipped |= s.SlipRemaining > 0;
        seat.Blinded |= s.AshBlindTicks > 0;
        seat.Shielded |= s.ShieldRemaining > 0;
        // A move back counts only after the user has used something, with a centimetre of slack:
        // from 40.00 to 39.995 is no regress, to 39.97 is.
        seat.Regressed |= isUsed && s.X < seat.PrevX - 0.01f;
        seat.PrevX = s.X;
    }
}

bool DemoRun::HasPassed() const
{
    const Seat& user = _seats[static_cast<std::size_t>(_scenario.User)];
    // A scene with the user alone has one seat, so Target 1 is clamped to 0 and the target is the
    // user itself.
    const Seat& target = _seats[std::min(static_cast<std::size_t>(_scenario.Target), _seats.size() - 1)];
    switch (_scenario.Check)
    {
    case DemoCheck::TargetHit:
        // Looks at each seat but the user's, not just at Target, so a hit on another runner passes
        // too.
        return std::ranges::any_of(
            _seats, [&](const Seat& seat)
            { return &seat != &user && (seat.Now.HitsTaken > 0 || seat.Slipped || seat.Regressed); });
    case DemoCheck::UserAhead:
        return user.Now.X > target.Now.X;
    case DemoCheck::UserUnharmed:
        return user.Unharmed() && user.Now.X > 60;
    case DemoCheck::TargetDodged:
        return target.Now.HitsTaken == 0 && target.Now.Dodges > 0;
    case DemoCheck::TargetShielded:
        // The hit count alone doesn't tell of a pull, a swap, ash or a throw back, so these are
        // ruled out one by one.
        return (target.Now.ShieldAbsorbs > 0 || target.Shielded) && target.Now.HitsTaken == 0 && !target.Pulled &&
               target.Now.SwapsDone == 0 && !target.Blinded && !target.Regressed;
    case DemoCheck::TargetUnharmed:
        return target.Now.HitsTaken == 0 && !target.Regressed && !target.Slipped;
    case DemoCheck::UserPopped:
        return user.Now.BalloonPops > 0;
    case DemoCheck::UserHit:
        return user.Now.HitsTaken > 0;
    case DemoCheck::ItemStolen:
        return user.Now.HeldItem == ItemKind::Boost;
    case DemoCheck::ItemNotStolen:
        return target.Now.BoostsUsed > 0 && user.Now.HeldItem == ItemKind::None;
    case DemoCheck::TargetBlinded:
        return target.Blinded;
    case DemoCheck::TargetPulled:
        // With the user starting at 10 and the target at 22, a gap below 12 - 3 = 9 passes even
        // when no pull was latched.
        return target.Pulled || target.Now.X - user.Now.X < target.StartX - user.StartX - 3;
    case DemoCheck::Swapped:
        return user.Now.X > target.Now.X && user.Now.SwapsDone > 0;
    case DemoCheck::UserShielded:
        return user.Now.ShieldAbsorbs > 0 && user.Now.HitsTaken == 0;
    case DemoCheck::UserTunneled:
        return user.Now.X > target.Now.X && user.Now.HitsTaken == 0 && user.Now.WindsUsed > 0;
    case DemoCheck::ItemCopied:
        return user.Now.HeldItem == ItemKind::Boost && target.Now.HeldItem == ItemKind::Boost &&
               user.Now.MirrorsCopied > 0;
    case DemoCheck::ItemNotCopied:
        return user.Now.MirrorsCopied == 0 && target.Now.BoostsUsed > 0;
    default:
        return user.Unharmed() && user.Now.DoorsTaken > 0 && user.Now.X > 70;
    }
}

std::string_view DemoRun::Reason() const
{
    // Indexed by the value of DemoCheck, so the order must match the enum. No entry may be empty,
    // because Passes takes an empty reason for success.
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
