#include "Core/Meta/Story/PlayerMastery.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::PlayerMastery
{
namespace
{
bool CountOne(std::vector<std::int32_t>& counts, std::int32_t index)
{
    std::int32_t& count = Lists::Room(counts, index, index + 1);
    count = SaturatingAdd(count, 1);
    return count == 1;
}
}

std::int32_t Moves(const MetaState& state, MoveKind kind)
{
    return Lists::At(state.MoveCounts, static_cast<std::int32_t>(kind));
}
std::string_view NameOf(MoveKind kind)
{
#define NAMED(kind)                                                                                                    \
    case MoveKind::kind:                                                                                               \
        return #kind;
    switch (kind)
    {
        NAMED(Jump)
        NAMED(DoubleJump)
        NAMED(Slam)
        NAMED(Slide)
        NAMED(PerfectLanding)
        NAMED(TimedVault)
        NAMED(Dodge)
        NAMED(ItemPick)
        NAMED(ItemUse)
        NAMED(Skill)
        NAMED(Crash)
        NAMED(Fall)
        NAMED(ShieldBlock)
    }
#undef NAMED
    return {};
}
std::int32_t ItemPicks(const MetaState& state, ItemKind item)
{
    return Lists::At(state.ItemPickCounts, static_cast<std::int32_t>(item));
}
std::int32_t ItemUses(const MetaState& state, ItemKind item)
{
    return Lists::At(state.ItemUseCounts, static_cast<std::int32_t>(item));
}

bool Record(MetaState& state, MoveKind kind)
{
    Ensure(state);
    return CountOne(state.MoveCounts, static_cast<std::int32_t>(kind));
}
bool RecordItem(MetaState& state, ItemKind item, bool isUse)
{
    Ensure(state);
    return item != ItemKind::None &&
           CountOne(isUse ? state.ItemUseCounts : state.ItemPickCounts, static_cast<std::int32_t>(item));
}

std::int32_t RecordHit(MetaState& state, ItemKind by)
{
    Ensure(state);
    if (by == ItemKind::None)
        return 0;
    CountOne(state.HitByCounts, static_cast<std::int32_t>(by));
    return state.HitByCounts[static_cast<std::size_t>(by)];
}
void RecordDealt(MetaState& state, ItemKind with)
{
    Ensure(state);
    if (with != ItemKind::None)
        CountOne(state.HitWithCounts, static_cast<std::int32_t>(with));
}
std::int32_t DealtWith(const MetaState& state, ItemKind item)
{
    return item == ItemKind::None ? 0 : Lists::At(state.HitWithCounts, static_cast<std::int32_t>(item));
}

void Ensure(MetaState& state)
{
    Lists::Grow(state.MoveCounts, MetaState::MoveKinds);
    for (auto* counts : {&state.ItemPickCounts, &state.ItemUseCounts, &state.HitByCounts, &state.HitWithCounts})
        Lists::Grow(*counts, MetaState::ItemKinds);
}

void Bump(std::vector<std::int32_t>& counts, std::int32_t index, std::int32_t least)
{
    std::int32_t& count = counts[static_cast<std::size_t>(index)];
    count = std::max(count, least);
}

void SeedVeteran(MetaState& state)
{
    if (state.RacesPlayed < VeteranRaces)
        return;
    Ensure(state);
    for (const MoveKind kind : {MoveKind::Jump, MoveKind::DoubleJump, MoveKind::Slam, MoveKind::Slide,
                                MoveKind::PerfectLanding, MoveKind::TimedVault, MoveKind::ItemPick, MoveKind::ItemUse})
        Bump(state.MoveCounts, static_cast<std::int32_t>(kind), 1);
    Bump(state.MoveCounts, static_cast<std::int32_t>(MoveKind::Skill), 2);
    for (std::int32_t item = 1; item < MetaState::ItemKinds; ++item)
    {
        Bump(state.ItemPickCounts, item, 1);
        Bump(state.ItemUseCounts, item, 2);
        Bump(state.HitByCounts, item, 3);
    }
    state.TutorialDone = true;
    state.SuperCardSeen = true;
    state.CupUnlockSeen = true;
    state.LeagueUnlockSeen = true;
    state.Veteran = true;
    state.AlbumRewarded = true;
}
}
