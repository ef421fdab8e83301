#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tornik::Core::Clan
{
enum class ClanFeedKind : std::uint8_t
{
    League = 0, // a member reached a league
    Room = 1,   // a member opened a clan room
    Chest = 2,  // the week's chest reached a level
    Goal = 3,   // the week's goal is met
    Join = 4,
    Say = 5,
    Tip = 6,
    Meet = 7, // a clan race was set
    Pin = 8,
    Kick = 9
};

// One entry of what the clan reads of itself.
struct ClanFeedCard
{
    ClanFeedKind Kind = ClanFeedKind::League;
    std::string Uid; // who wrote it; empty for the clan itself
    std::string Nick;
    std::string Room;
    std::int64_t AtMs = 0;
    std::int32_t Message = 0; // of ClanMessages, the kind of a meet, or the pinned notice
    std::int32_t League = -1;
    std::int32_t Level = 0;
    std::int32_t Id = 0; // newer cards have higher ones
    std::string To;      // the member it speaks to or of
    std::string ToNick;
    std::int32_t Repeat = 1;
    std::int32_t Value = 0;
    std::int64_t TimeMs = 0;             // the start of a meet
    std::vector<std::int32_t> Reactions; // none, or a count for each of the five
    std::int32_t MyReaction = 0;         // 0 for none
    std::int32_t RoomState = -1;         // 0 open, 1 racing, 2 closed; -1 unknown

    [[nodiscard]] bool Joinable() const { return Kind == ClanFeedKind::Room && !Room.empty() && RoomState < 1; }
    [[nodiscard]] bool Faded() const { return Kind == ClanFeedKind::Room && RoomState > 0; }
    bool operator==(const ClanFeedCard&) const = default;
};

struct ClanFeedView
{
    std::vector<ClanFeedCard> Cards;
    std::int64_t ReadMs = 0; // the player has read up to here
    bool V11 = false;
};

// What a new card does to the player.
enum class ClanNewsKind : std::uint8_t
{
    None = 0,
    Count = 1, // one more unread
    Strip = 2  // and a line on the home screen
};

struct ClanNewsItem
{
    ClanFeedCard Card;
    ClanNewsKind Kind = ClanNewsKind::None;
    bool Off = false; // takes back what was said before, such as a meet
};

// A member calls the clan into a room.
struct ClanRoomCall
{
    std::string Room;
    std::string From;
    std::string Nick;
};
}
