#pragma once

#include <cstdint>

namespace Tornik::Core::Net
{
// What a message between a player and their room is about. The numbers are the backend's; it may come to send others.
enum class RoomOp : std::int64_t
{
    // From the player
    Ready = 1,
    Pick = 2, // of a character
    Vote = 3,
    Settings = 4,
    Start = 5,
    BackFromResults = 6,
    ReadyForNextRace = 7,
    RelayDistances = 8,
    AskForTicket = 9, // for the seat in the race that is running
    LeftRace = 10,
    LeaveRoom = 11,

    // From the room
    State = 100,
    Race = 101,
    Result = 102,
    Error = 103,
    Follow = 104, // the party or the whole room goes on to another one
};
}
