/*
 * Builds the rows of each tab from invitations, friend entries and recent cards. Only friends are
 * sorted by Rank and then by folded nick; the other rows keep the order they came in. KeepOrder
 * can then rearrange a fresh list by the keys of the one before it, which puts old places above
 * that sorting.
 */
#include "Core/Social/FriendsLayout.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Social/SocialRules.h"

namespace Tornik::Core::Social::FriendsLayout
{
Rows Friends(std::span<const RaceInviteRef> live, std::span<const RaceInviteRef> missed,
             std::span<const FriendEntry> entries)
{
    Rows rows;
    for (const RaceInviteRef& invite : live)
        rows.push_back(InviteRow(FriendRowKind::LiveInvite, invite));
    for (const RaceInviteRef& invite : missed)
        rows.push_back(InviteRow(FriendRowKind::MissedInvite, invite));
    // Sorting starts behind the invitations, which keep the order they were given in.
    const auto friends = static_cast<std::ptrdiff_t>(rows.size());
    for (const FriendEntry& entry : entries)
        if (entry.State == FriendState::Friend)
            rows.push_back({FriendRowKind::Friend, entry.Card, entry.Presence, {}});
    std::stable_sort(rows.begin() + friends, rows.end(),
                     [](const FriendRowModel& a, const FriendRowModel& b) { return ByStatusThenName(a, b) < 0; });
    return rows;
}

FriendRowModel InviteRow(FriendRowKind kind, const RaceInviteRef& invite)
{
    // The invite is dereferenced, so it must not be null; Online is set without looking the sender
    // up.
    return {kind,
            {.Id = invite->FromId, .Nick = invite->FromNick, .Element = invite->FromElement},
            Presence::Online,
            invite};
}

Rows Requests(std::span<const FriendEntry> incoming, std::span<const FriendEntry> entries)
{
    Rows rows;
    for (const FriendEntry& entry : incoming)
        rows.push_back({FriendRowKind::Incoming, entry.Card, entry.Presence, {}});
    // Entries hold friends too, so only outgoing requests are picked.
    for (const FriendEntry& entry : entries)
        if (entry.State == FriendState::OutgoingRequest)
            rows.push_back({FriendRowKind::Outgoing, entry.Card, entry.Presence, {}});
    return rows;
}

Rows Recent(std::span<const PlayerCard> recent, std::span<const std::string> known)
{
    Rows rows;
    for (const PlayerCard& card : recent)
        if (!card.Id.empty() && !Meta::Lists::Contains(known, card.Id))
            rows.push_back({FriendRowKind::Recent, card, Presence::Offline, {}});
    return rows;
}

std::int32_t OnlineCount(std::span<const FriendEntry> entries)
{
    // Racing counts as online here, though Rank puts it below those who can be invited.
    return static_cast<std::int32_t>(
        std::ranges::count_if(entries, [](const FriendEntry& entry)
                              { return entry.State == FriendState::Friend && entry.Presence != Presence::Offline; }));
}

std::int32_t Rank(Presence presence)
{
    return CanInvite(presence) ? 0 : presence == Presence::Racing ? 1 : 2;
}
std::int32_t ByStatusThenName(const FriendRowModel& a, const FriendRowModel& b)
{
    const std::int32_t byStatus = Rank(a.Status) - Rank(b.Status);
    return byStatus != 0 ? byStatus : Text::Compare16(SocialRules::Fold(a.Card.Nick), SocialRules::Fold(b.Card.Nick));
}

Rows KeepOrder(std::span<const std::string> previousKeys, Rows fresh)
{
    // A key not found gets the place past the end, and the stable sort keeps such rows in their
    // fresh order: keys a, b before and b, c, a now give a, b, c.
    const auto place = [&](const FriendRowModel& row)
    { return std::ranges::find(previousKeys, row.Key()) - previousKeys.begin(); };
    std::ranges::stable_sort(fresh, {}, place);
    return fresh;
}
}
