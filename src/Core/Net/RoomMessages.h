#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Clan/ClanBadge.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/RoomStage.h"
#include "Core/Net/StartInfo.h"

// What the backend's room says, as plain records.
namespace Tornik::Core::Net
{
struct RoomMember
{
    std::string Uid;
    std::string Name = "?";
    std::string Look; // as text; see RoomWire::ReadLook
    std::string Party;
    std::int32_t Element = -1; // 0..9; -1 for none
    std::int32_t Rating = 0;
    bool Ready = false;
    bool Away = false;
    bool AtResults = false;
    bool InRace = false;
    std::optional<Clan::ClanBadge> Clan;
};

struct RoomBot
{
    std::string Id;
    std::string Name = "?";
    std::int32_t Element = 0;
    std::int32_t Rating = 0;
    std::uint32_t Seed = 0;
};

// A running vote for the next track.
struct VoteInfo
{
    static constexpr std::size_t MaxCandidates = 3;
    static constexpr std::size_t Seats = 4;

    std::int32_t Count = 0; // candidates
    std::array<std::int32_t, MaxCandidates> Worlds{};
    std::array<std::int32_t, MaxCandidates> Levels{};
    std::int32_t SecondsLeft = 0;
    std::array<std::int32_t, Seats> Votes = {-1, -1, -1, -1}; // members in order, then bots

    [[nodiscard]] bool Active() const { return Count > 0; }
    bool operator==(const VoteInfo&) const = default;
};

struct RoomSnapshot
{
    RoomStage Stage = RoomStage::Lobby;
    Modes::LobbyMode Mode = Modes::LobbyMode::Private;
    std::string Owner;
    std::vector<RoomMember> Members;
    std::vector<RoomBot> Bots;
    std::int32_t World = 0;
    std::int32_t Level = 1;
    Modes::MatchConfig Match = Modes::MatchConfig::League();
    std::optional<Modes::TournamentPlan> Plan;
    std::optional<VoteInfo> Vote;
    std::int32_t Countdown = 0; // seconds
    bool Override = false;      // the host may start without waiting
    bool Pending = false;       // a start is on its way
    std::optional<Modes::SeriesInfo> Series;
    std::string RaceRid;
    std::int32_t Fill = -1; // seconds until bots fill the lobby; -1 unknown
    std::int32_t CupLeague = -1;
    std::optional<Clan::ClanRoomHead> Clan;

    [[nodiscard]] std::int32_t IndexOf(std::string_view uid) const
    {
        for (std::size_t i = 0; i < Members.size(); ++i)
            if (Members[i].Uid == uid)
                return static_cast<std::int32_t>(i);
        return -1;
    }
};

// A seat at the race relay. Both keys are secrets of this race.
struct SeatTicket
{
    std::string Ticket; // for the relay alone
    std::string Host;
    std::string Rid;
    RaceProtocol::Key SlotKey{};
    RaceProtocol::Key RoomKey{};
    std::int32_t Port = 0;
    std::int32_t Slot = 0;
    std::int64_t Exp = 0;
};

struct RoomRace
{
    StartInfo Start;
    SeatTicket Ticket;
    std::vector<std::string> Looks; // of the human seats
    Modes::LobbyMode Mode = Modes::LobbyMode::Private;
    std::int32_t SeriesRace = -1; // races of the series before this one; -1 without a series
    std::uint32_t Tuning = 0;
    std::vector<std::optional<Clan::ClanBadge>> Clans; // of the human seats
};

struct RoomEntrant
{
    std::int32_t Slot = 0;
    std::int32_t Rank = -1;
    std::int32_t Ms = 0;
    std::string Id;
    bool Bot = false;
    bool Finished = false;
    bool Counted = false;
    bool Left = false;
};

struct RoomResult
{
    std::string Rid;
    bool Void = false; // without a referee: no table changes
    std::vector<RoomEntrant> Entrants;
    std::optional<Modes::SeriesInfo> Series;
    std::vector<std::optional<Clan::ClanBadge>> Clans;
    std::map<std::string, std::int32_t> ClanPoints;
};

struct RaceServerInfo
{
    std::string Id;
    std::string Host;
    std::string Region;
    std::int32_t Port = 0;
};
}
