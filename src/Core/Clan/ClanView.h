#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Clan/ClanCard.h"
#include "Core/Clan/ClanMeet.h"

// What the backend tells of clans. Times are Unix milliseconds, waits milliseconds.
namespace Tornik::Core::Clan
{
struct ClanMemberRow
{
    std::string Uid;
    std::string Nick;
    ClanRole Role = ClanRole::Member;
    std::int64_t JoinedMs = 0;
    bool Idle = false;

    bool operator==(const ClanMemberRow&) const = default;
};

// A player who asks to join, or who was asked to.
struct ClanPendingRow
{
    std::string Uid;
    std::string Nick;
    std::int64_t AtMs = 0;

    bool operator==(const ClanPendingRow&) const = default;
};

struct ClanWeekView
{
    std::int32_t Week = 0;
    std::int32_t Points = 0;
    std::int32_t Goal = 0;     // progress
    std::int32_t GoalKind = 0; // 0 perfect landings, 1 last-moment ducks, 2 hits
    std::int32_t Target = 0;
    std::int32_t Racers = 0; // members who raced
    std::int32_t Level = 0;  // of the chest
    std::int32_t Mine = 0;   // the player's races that count
    std::int32_t Races = 0;
    std::int32_t Limit = 0; // races that count for each member
    std::int64_t EndMs = 0;
    std::vector<std::int32_t> Levels; // points for each level of the chest
    std::int32_t NextGoalKind = -1;
    std::int32_t NextTarget = 0;
    std::vector<std::int32_t> Coins; // in each level of the chest
};

// In the week's ranking.
struct ClanPlace
{
    std::int32_t Rank = 0;
    std::int32_t Points = 0;
    std::int32_t UpRank = 0; // the next better place
    std::int32_t UpPoints = 0;
    bool HasUp = false;

    [[nodiscard]] std::int32_t Gap() const { return UpPoints - Points; }
    bool operator==(const ClanPlace&) const = default;
};

// The week's chest of a clan that the player raced for.
struct ClanChestRow
{
    std::int32_t Week = 0;
    std::int32_t Level = 0;
    std::int32_t Coins = 0;
    std::int32_t Emblem = -1;
    std::int32_t Decor = -1;
    std::int32_t Points = 0;
    std::int32_t Racers = 0;
    std::int32_t Mine = 0;
    std::string Cid;
    std::string Name;
    std::string Why; // it can't be paid out; empty when it can
    bool Frame = false;
    bool Paid = false;
};

// All that the player sees of clans: the one they are in, and what waits for them.
struct ClanView
{
    std::optional<ClanCard> Clan;
    std::vector<ClanMemberRow> Members;
    std::vector<ClanPendingRow> Requests;
    std::vector<ClanPendingRow> Invites;
    std::optional<ClanWeekView> Week;
    std::int32_t Badge = 0;
    std::string MyCid;
    ClanRole MyRole = ClanRole::Member;
    std::int64_t CooldownMs = 0; // until the player may join again
    std::int64_t FlagWaitMs = 0; // until the flag may change again
    std::int64_t NameWaitMs = 0;
    std::vector<ClanCard> InvitedTo;
    std::vector<ClanChestRow> Chests;

    bool V11 = false; // the backend knows all that follows, and the calls that go with it
    std::int32_t Unread = 0;
    std::int32_t Top = 0;    // id of the newest feed card
    std::int32_t Notify = 0; // one of the levels in ClanNews
    std::vector<std::string> Muted;
    std::vector<std::int32_t> Tips; // tip messages that may be sent now
    std::int32_t DeputyCap = 0;
    std::optional<ClanPlace> Place;
    std::optional<ClanMeet> Meet;

    [[nodiscard]] bool InClan() const { return !MyCid.empty(); }
    [[nodiscard]] const ClanChestRow* ClaimableChest() const; // the oldest one; null for none
};

struct ClanFindView
{
    std::vector<ClanCard> Best;
    std::vector<ClanCard> List;
};

struct ClanRankRow
{
    std::int32_t Rank = 1;
    std::int32_t Points = 0;
    std::int32_t Badge = 0;
    ClanCard Clan;

    bool operator==(const ClanRankRow&) const = default;
};

struct ClanRankView
{
    std::int32_t Week = 0;
    std::int32_t MyRank = 0;
    std::int32_t MyPoints = 0;
    std::int64_t EndMs = 0;
    std::vector<ClanRankRow> Rows;
    std::optional<ClanPlace> MyPlace;

    bool operator==(const ClanRankView&) const = default;
};

// What came of opening a chest.
struct ClanClaim
{
    bool Ok = false;
    bool Frame = false;
    std::string Why;
    std::string Cid;
    std::int32_t Week = 0;
    std::int32_t Level = 0;
    std::int32_t Coins = 0;
    std::int32_t Emblem = -1;
    std::int32_t Decor = -1;
    std::int64_t Wallet = 0;
};

// What came of anything else that a player does in a clan.
struct ClanReply
{
    bool Ok = false;
    std::string Why; // the backend's reason, or one of ours: "refused", "network", "old", "invalid"
    std::string Cid;
    std::int64_t LeftMs = 0; // of the wait that is the reason
    std::int32_t Id = 0;     // of what was made
    std::int32_t Value = 0;  // the pinned notice, or the level of notifications
    std::int32_t My = 0;     // the player's reaction or answer
    std::vector<std::int32_t> Counts;
    std::vector<std::string> Muted;

    [[nodiscard]] static ClanReply Failed(std::string why)
    {
        ClanReply reply;
        reply.Why = std::move(why);
        return reply;
    }
};

struct ClanRoomTicket
{
    bool Ok = false;
    std::string Why;
    std::string Room;
    std::string Invite;
    std::int64_t ExpiresUnix = 0;
};

// Whether a flag is too close to another clan's.
struct ClanFlagCheck
{
    bool Ok = false;
    std::string Why;
    std::optional<ClanCard> Similar;
    std::int32_t Same = 0;         // parts in common
    std::vector<std::string> Diff; // names of the others
};

// The clan on a player's card.
struct ClanLine
{
    ClanBadge Badge;
    std::string Name;
    std::int32_t Count = 0; // members
    std::int32_t Rank = 0;  // this week
};
}
