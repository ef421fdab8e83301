#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Core/Items/ItemKind.h"

namespace Tornik::Core::Meta
{
struct MetaState;

enum class MoveKind : std::uint8_t
{
    Jump = 0,
    DoubleJump = 1,
    Slam = 2,
    Slide = 3,
    PerfectLanding = 4,
    TimedVault = 5,
    Dodge = 6,
    ItemPick = 7,
    ItemUse = 8,
    Skill = 9,
    Crash = 10,
    Fall = 11,
    ShieldBlock = 12
};

// What the player has done over all races, by move and by item.
namespace PlayerMastery
{
constexpr std::int32_t VeteranRaces = 3;

[[nodiscard]] std::int32_t Moves(const MetaState& state, MoveKind kind);
[[nodiscard]] std::string_view NameOf(MoveKind kind); // for the analytics
[[nodiscard]] std::int32_t ItemPicks(const MetaState& state, ItemKind item);
[[nodiscard]] std::int32_t ItemUses(const MetaState& state, ItemKind item);
// Count one more, up to the most that fits. True for the first ever.
bool Record(MetaState& state, MoveKind kind);
bool RecordItem(MetaState& state, ItemKind item, bool isUse); // a use or a pick
std::int32_t RecordHit(MetaState& state, ItemKind by);        // by a rival; returns how many by now
void RecordDealt(MetaState& state, ItemKind with);            // on a rival
[[nodiscard]] std::int32_t DealtWith(const MetaState& state, ItemKind item);

void Ensure(MetaState& state); // the lists have their length
void Bump(std::vector<std::int32_t>& counts, std::int32_t index, std::int32_t least);
// Who raced before these counts were kept knows it all already.
void SeedVeteran(MetaState& state);
}
}
