#include "Race/Hud/RaceHud.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemSlots.h"
#include "Race/Hud/CallOuts.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using Weight = BigWord::Weight;
using Core::ItemKind;
using Core::Meta::DodgeTiming;

// The screen flashes for what strikes the player, and for the player's own lightning, and says what it was.
void RaceHud::UpdateFlash(const Core::RunnerState& state)
{
    const bool wasInAsh = std::exchange(_isInAsh, state.AshBlindTicks >= 1);
    if (_isInAsh && !wasInAsh)
    {
        _word->Say(L::T("KÜL BULUTU!"), Weight::Mishap, true);
        _screenFlash->Ash(static_cast<float>(state.AshBlindTicks) / Core::RaceSim::TicksPerSecond);
    }
    for (const Core::RaceEvent& event : _race.Events().Since(_heard))
        Notice(event, state);
    TellMishaps(state);
    if (state.ItemsUsed != _slots.Used && Core::ItemSlots::UsedItem(_slots, state) == ItemKind::Lightning)
        _screenFlash->Lightning();
    _slots = Core::ItemSlots::Snapshot::Of(state);
}

void RaceHud::Notice(const Core::RaceEvent& event, const Core::RunnerState& state)
{
    using Kind = Core::RaceEvent::Kind;
    if (event.What == Kind::SetBack)
        return Forget(state);
    if (event.Runner != _race.PlayerIndex())
        return;
    if (event.What == Kind::Hit)
        FlashHit(event.State, event.Lag);
    if (event.What != Kind::Skill)
        return;
    const bool isSuper = event.State.LastAbilityTier == Core::ItemKinds::SuperTier;
    _word->Say(CallOuts::OfAbility(_race.Stage().PlayerTheme(), isSuper), Weight::Praise, false);
    if (isSuper)
        _screenFlash->Lightning();
}

void RaceHud::Forget(const Core::RunnerState& state)
{
    _slots = Core::ItemSlots::Snapshot::Of(state);
    _seenCrashes = state.ObstacleHits;
    _seenFalls = state.FallCount;
    _seenLandings = state.LandingCount;
    _power->Forget();
    _attack->Forget();
}

void RaceHud::TellMishaps(const Core::RunnerState& state)
{
    if (std::exchange(_seenCrashes, state.ObstacleHits) < state.ObstacleHits)
    {
        const CallOuts::Advice advice = CallOuts::OfCrash(state);
        _word->Say(advice.Text, Weight::Mishap, true);
        if (!advice.Id.empty())
            Services::Analytics::Log("hint_shown", {{"id", advice.Id}});
        _screenFlash->Hit();
    }
    if (std::exchange(_seenFalls, state.FallCount) < state.FallCount)
    {
        _word->Say(L::T("SUYA DÜŞTÜN!"), Weight::Mishap, true);
        _screenFlash->Hit();
    }
}

void RaceHud::FlashHit(const Core::RunnerState& hit, float lag)
{
    constexpr float AfterStun = 0.5f; // seconds
    _word->Say(CallOuts::OfHit(_race.Stage(), hit), Weight::Mishap, true);
    const auto hint = Core::ItemKinds::IsDodgeable(hit.LastHitBy) && hit.LastThreatTick == hit.LastHitTick
                          ? DodgeTiming::HintFor(false, false, hit.LastThreatOffset, 0)
                          : DodgeTiming::Hint::None;
    if (hint == DodgeTiming::Hint::None)
        _tips->NoticeHit(hit.LastHitBy);
    else
        _tips->Tell(hint);
    const auto from = static_cast<std::size_t>(hit.LastHitFrom);
    if (Core::ItemKinds::IsSkill(hit.LastHitBy) && from < _race.Stage().Elements.size())
        _screenFlash->Element(_race.Stage().Elements[from], hit.StunRemaining + AfterStun - lag);
    else if (hit.LastHitBy == ItemKind::Lightning)
        _screenFlash->Lightning();
    else
        _screenFlash->Hit();
}

void RaceHud::TellDealt(ItemKind with, std::int32_t victim)
{
    if (_race.CountsForPlayer())
        Core::Meta::PlayerMastery::RecordDealt(Services::SaveService::State(), with);
    if (Core::ItemKinds::IsSkill(with))
        _tips->PraiseAbility(with, victim);
    const std::string what = L::T(with == ItemKind::Swap ? "YER DEĞİŞTİRDİN" : "VURDUN");
    _word->Say(what + " · " + L::Upper(_race.Stage().ShortNameFor(victim)), Weight::Praise, false);
}
}
