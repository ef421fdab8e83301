/*
 * Adds one move of the player to the saved state and returns the new count for it. Items are
 * counted one by one, other moves by their kind; where a record call reports a first time, an
 * analytics event follows. Guided item uses still count for mastery but stay out of the item
 * album.
 */
#include "Race/Modes/MoveBook.h"

#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Services/Analytics.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using namespace Core::Meta;
using Core::ItemKinds::NameOf;
using Services::Analytics;

std::int32_t BookMove(const Core::Lessons::MoveEvent& move, bool isGuided)
{
    MetaState& player = Services::SaveService::State();
    switch (move.Kind)
    {
    case MoveKind::Skill:
        if (PlayerMastery::Record(player, MoveKind::Skill))
            Analytics::Log("skill_first", {{"tier", move.Tier}});
        // The increment yields the old count, so only the first super is logged. For lower tiers
        // the left side fails and SuperUses stays untouched.
        if (move.Tier == Core::ItemKinds::SuperTier && player.SuperUses++ == 0)
            Analytics::Log("super_first");
        return PlayerMastery::Moves(player, MoveKind::Skill);
    case MoveKind::ItemUse:
        if (PlayerMastery::RecordItem(player, move.Item, true))
            Analytics::Log("item_use_first", {{"kind", NameOf(move.Item)}});
        PlayerMastery::Record(player, MoveKind::ItemUse);
        // In a guided race the first test fails, so neither the album nor the world reward is
        // reached.
        if (!isGuided && ItemAlbum::RecordRaceUse(player, move.Item))
        {
            Analytics::Log("album_use_first", {{"kind", NameOf(move.Item)}});
            Services::MetaProgress::TryWorldItemReward(move.Item);
        }
        // The count of this item alone, not of all item uses.
        return PlayerMastery::ItemUses(player, move.Item);
    case MoveKind::ItemPick:
        if (PlayerMastery::RecordItem(player, move.Item, false))
            Analytics::Log("item_pick_first", {{"kind", NameOf(move.Item)}});
        PlayerMastery::Record(player, MoveKind::ItemPick);
        return PlayerMastery::ItemPicks(player, move.Item);
    default:
        if (move.Kind == MoveKind::Dodge && move.Item != Core::ItemKind::None)
            ItemAlbum::RecordDodge(player, move.Item);
        if (PlayerMastery::Record(player, move.Kind))
            Analytics::Log("move_first", {{"kind", PlayerMastery::NameOf(move.Kind)}});
        return PlayerMastery::Moves(player, move.Kind);
    }
}
}
