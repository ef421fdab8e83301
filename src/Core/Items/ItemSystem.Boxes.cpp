/*
 * Decides which boxes a runner takes as it moves and what they hold. TryPickup walks the boxes
 * from NextItemBox on; Pickup chooses a slot, rolls a kind for it and updates the runner's
 * counters. Outside the tutorial the draws come from the runner's own generator, and their order
 * matters: a draw added or left out on one path shifts those that follow. SeenKinds is shared by
 * the runners, so with RaceBag on a box given to one affects the rolls of the others.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Core/Items/ItemSystem.Search.h"
#include "Core/Track/TrackQuery.h"

namespace Tornik::Core
{
BoxType ItemSystem::BoxTypeAt(std::int32_t box) const
{
    return _track.Profile().BoxTypeAt(box);
}

std::int32_t ItemSystem::BoxRespawnTicks() const
{
    return RoundHalfEvenToInt(_tuning.BoxRespawnSeconds / TickSeconds);
}

float ItemSystem::BoxRespawnProgress(std::int32_t box) const
{
    if (BoxOpen(box))
        return 1;
    // With 300 ticks to respawn and 75 still to go, this is 0.75.
    return 1 - static_cast<float>(_state.BoxRespawnTick[box] - _state.Tick) / static_cast<float>(BoxRespawnTicks());
}

float ItemSystem::LeaderX() const
{
    float leader = RunnerStateAt(0).X;
    for (std::int32_t i = 1; i < RacerCount(); ++i)
        leader = std::max(leader, RunnerStateAt(i).X);
    return leader;
}

// Every runner may have every box once, in order. It passes several in one tick when it's fast.
void ItemSystem::TryPickup(std::int32_t runner, std::int32_t tick)
{
    RunnerState& s = At(runner);
    const TrackProfile& profile = _track.Profile();
    const auto& boxes = _track.ItemBoxes();
    const float floor = _track.HeightAt(s.X);
    // Where the runner was a tick ago, so that a box passed over at high speed still counts as
    // touched.
    const float prevX = s.X - std::abs(s.Speed) / 60;
    for (std::int32_t box = s.NextItemBox; box < static_cast<std::int32_t>(boxes.size()); ++box)
    {
        const float near = boxes[box] - PickupRadius;
        const float far = boxes[box] + PickupRadius;
        if (s.X < near)
            return;
        const bool touches = s.X <= far || prevX < near;
        if (touches && profile.CanReachBox(box, s, floor) && (s.WindTarget < 0 || profile.IsAirBox(box)))
        {
            // Taking a box gives up the earlier ones that were still in range.
            s.NextItemBox = box;
            if (Pickup(runner, box, tick))
                SkipStation(s, box);
            ++s.NextItemBox;
            // The loop's own increment then lands on NextItemBox, past the boxes that SkipStation
            // left out.
            box = s.NextItemBox - 1;
        }
        else if (box == s.NextItemBox && s.X > far)
            s.NextItemBox = box + 1; // out of reach for good
    }
}

// A station gives one item, whichever of its boxes it comes from.
void ItemSystem::SkipStation(RunnerState& s, std::int32_t box) const
{
    const TrackProfile& profile = _track.Profile();
    const auto count = static_cast<std::int32_t>(_track.ItemBoxes().size());
    // Stops on the last box of the station, and the caller steps past it. The boxes of a station
    // must be neighbours in the list for this to work.
    while (s.NextItemBox + 1 < count && profile.StationOf(s.NextItemBox + 1) == profile.StationOf(box))
        ++s.NextItemBox;
}

// Answers whether there was anything inside.
bool ItemSystem::Pickup(std::int32_t runner, std::int32_t box, std::int32_t tick)
{
    RunnerState& s = At(runner);
    ItemKind kind = ItemKind::None;
    if (Tutorial)
    {
        kind = Tutorial->ItemFor(runner, box);
        if (kind == ItemKind::None)
            return false;
    }
    else
    {
        DeterministicRandom& rng = _state.Rng[runner];
        const bool defense = BoxFillsDefense(s, box, rng);
        const float t = ItemTable::CatchUp(_rankOf(runner) == 1, LeaderX() - s.X, _tuning);
        kind = defense ? RollOrdinary(s.HeldItem, s.LastItem, box, t, true, rng) : RollAttack(s, box, t, rng);
        MarkSeen(kind);
    }
    GiveToSlot(s, kind, tick);
    s.LastItem = kind;
    ++s.ItemsPicked;
    // TryPickup doesn't look at this tick, so a box that one runner has just taken still gives to
    // the next.
    _state.BoxRespawnTick[box] = tick + BoxRespawnTicks();
    return true;
}

bool ItemSystem::BoxFillsDefense(const RunnerState& s, std::int32_t box, DeterministicRandom& rng) const
{
    const BoxType type = BoxTypeAt(box);
    if (type != BoxType::Mixed)
        return type == BoxType::Defense;
    const bool defense = rng.NextFloat() < 0.5f;
    const bool preferredFull = (defense ? s.HeldItem : s.HeldAttack) != ItemKind::None;
    const bool otherFree = (defense ? s.HeldAttack : s.HeldItem) == ItemKind::None;
    // The coin gives way when its slot is full and the other is empty. With both full it stands,
    // and the item in that slot is replaced.
    return preferredFull && otherFree ? !defense : defense;
}

ItemKind ItemSystem::RollAttack(RunnerState& s, std::int32_t box, float t, DeterministicRandom& rng) const
{
    // While a skill is held there's neither a draw nor a reset here, so AttackSinceSkill keeps
    // growing and a skill may be due as soon as the slot is free of one.
    if (!ItemKinds::IsSkill(s.HeldAttack) &&
        (s.AttackSinceSkill >= _tuning.V5SkillPity || rng.NextFloat() < _tuning.V5SkillShare))
    {
        s.AttackSinceSkill = 0;
        // Shares of 0.1 for the leader and 0.5 for the last make 0.3 at t = 0.5.
        const float supernova = _tuning.V5TripleLeader + t * (_tuning.V5TripleLast - _tuning.V5TripleLeader);
        return rng.NextFloat() < supernova ? ItemKind::Supernova : ItemKind::Nova;
    }
    ++s.AttackSinceSkill;
    return RollOrdinary(s.HeldAttack, s.LastItem, box, t, false, rng);
}

// Never what the slot holds, and for an empty slot not what the last box gave.
ItemKind ItemSystem::RollOrdinary(ItemKind held, ItemKind last, std::int32_t box, float t, bool defense,
                                  DeterministicRandom& rng) const
{
    const ItemKind exclude = held != ItemKind::None ? held : last;
    const ItemKind rolled = ItemTable::RollClass(rng, t, _tuning, exclude, defense, BagMask(defense));
    // A pool ends the roll here, so the signature item can't bring in a kind that the pool lacks.
    if (Pool)
        return Pool->ClampClass(rolled, rng, exclude, defense);
    if (SignatureItem == ItemKind::None || ItemKinds::IsDefense(SignatureItem) != defense)
        return rolled;
    const ItemKind drawn = WithSignature(rolled, box, rng);
    return drawn == held ? rolled : drawn;
}

// Kinds that a roll avoids: those that some box of this race has given.
std::uint32_t ItemSystem::BagMask(bool defense) const
{
    if (!_tuning.RaceBag)
        return ItemTable::EveryKind;
    std::uint32_t possible = ItemTable::ClassMask(defense) & _drawable;
    for (int i = 0; Pool && i < ItemKinds::Count; ++i)
    {
        if (!Pool->Allows(ItemTable::KindAt(i)))
            possible &= ~(1u << i);
    }
    // A bit is clear just for a possible kind that hasn't been given yet. With bits 1 and 2
    // possible and bit 1 seen, all but bit 2 are set; once nothing new is left, all are set.
    return ~(possible & ~_state.SeenKinds);
}

void ItemSystem::MarkSeen(ItemKind kind)
{
    const int index = ItemTable::KindIndex(kind);
    if (index >= 0)
        _state.SeenKinds |= 1u << index;
}

ItemKind ItemSystem::WithSignature(ItemKind rolled, std::int32_t box, DeterministicRandom& rng) const
{
    const TrackProfile& profile = _track.Profile();
    if (profile.IsDefensiveBox(box))
        return rolled;
    const float share = _tuning.SignatureShare * (profile.BoxContextAt(box) == BoxContext::Crush ? 2 : 1);
    return rng.NextFloat() < share ? SignatureItem : rolled;
}
}
