#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "Base/Crypto.h"
#include "Core/Net/BotSpans.h"
#include "Core/Net/ByteCodec.h"

namespace Tornik::Core::Net
{
struct RaceSetup;

// The first byte of every datagram between a client and the race relay.
enum class RaceMsg : std::uint8_t
{
    None = 0,
    Allocate = 1,
    Allocated = 2,
    Join = 3,
    Joined = 4,
    Input = 5,
    Step = 6,
    Leave = 7,
    Ping = 8,
    Pong = 9,
    Reject = 10,
    Probe = 11,
    ProbeReply = 12,
    Rejoin = 13,
    Rejoined = 14,
    HistoryReq = 15,
    History = 16,
    Resume = 17,
    Ticket = 18,
    Challenge = 19,
};

// The datagrams of an online race. Clients send their input bytes, the relay closes each tick by wall clock and sends
// all inputs back. Most messages end with a seal, the first 8 bytes of an HMAC-SHA256 over all that stands before it:
//   room key      what an admitted seat sends, and every answer to it
//   slot key      Ticket, and the Challenge that answers it
//   rejoin token  Rejoin, and the Challenge that answers it
// Writers give the length before the seal. Readers take the body between kind or header and seal, and say whether it is
// valid; outputs of an invalid body are zero.
namespace RaceProtocol
{
constexpr std::int32_t Version = 4;
constexpr std::int32_t ProtocolVersion = 55; // of the room channel, part of the rules that a ticket names
constexpr std::int32_t KeyBytes = 16;
constexpr std::int32_t MacBytes = 8;
constexpr std::int32_t HeadBytes = 6; // kind, room id, slot
constexpr std::int32_t MaxSlots = 4;
constexpr std::int32_t InputWindow = 8;    // frames in an Input at the most
constexpr std::int32_t StepWindow = 8;     // ticks in a Step at the least
constexpr std::int32_t CatchUpWindow = 48; // and at the most
constexpr std::int32_t HistoryHead = 8;
constexpr std::int32_t HistoryPacket = 1200;
constexpr std::int32_t HistoryBurst = 8;
constexpr std::int32_t RejoinUnsealed = 18; // where a Rejoin's cookie begins
constexpr std::int32_t MaxTicketPacket = 1200;
constexpr std::int32_t ProbeBytes = 17;
constexpr std::int32_t ChallengeBody = 17;
constexpr std::int32_t MaxPacket = 320; // of every kind but Ticket and History
constexpr double TickSeconds = 1.0 / 60.0;

using Key = std::array<std::uint8_t, KeyBytes>;
using Cookie = std::array<std::uint8_t, 16>;
using Buffer = std::span<std::uint8_t>;
using Packet = std::span<const std::uint8_t>;

enum class RejectReason : std::uint8_t
{
    Unknown = 0,
    Version = 1,
    RoomFull = 2,
    NoRoom = 3,
    BadMac = 4,
    Busy = 5,
    Left = 6,
    RaceOver = 7,
    Stale = 8,
};
[[nodiscard]] std::string_view NameOf(RejectReason reason);

// The seal.
std::int32_t Seal(Buffer buffer, std::int32_t length, const Crypto::HmacKey& key); // the sealed length
[[nodiscard]] bool Verify(Packet packet, const Crypto::HmacKey& key);
// The body of a sealed packet from `offset` up to the seal.
[[nodiscard]] ByteReader Body(Packet packet, std::int32_t offset);

[[nodiscard]] std::int32_t HistoryTicks(std::int32_t players); // that fit into one History
[[nodiscard]] bool RejoinLength(std::int32_t length);
[[nodiscard]] std::int32_t RejoinCookieAt(std::int32_t length); // -1 without a cookie
[[nodiscard]] std::string Rules(std::uint32_t dataLock);
[[nodiscard]] std::string ServerTag(std::string_view id, std::uint64_t boot);

// Writers.
[[nodiscard]] ByteWriter Head(Buffer buffer, RaceMsg kind, std::uint32_t roomId, std::int32_t slot);
std::int32_t WriteAllocate(Buffer buffer, const RaceSetup& setup, std::int32_t protocolVersion);
std::int32_t WriteAllocated(Buffer buffer, std::uint32_t roomId, const Key& key);
std::int32_t WriteJoin(Buffer buffer, std::uint32_t roomId, std::int32_t slot);
std::int32_t WriteJoined(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t players);
// upTo is one past the last tick carried; checksumTick -1 without a report.
std::int32_t WriteInput(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t upTo, std::int32_t ack,
                        std::span<const std::uint8_t> frames, std::int32_t checksumTick, std::uint64_t checksum);
std::int32_t WriteLeave(Buffer buffer, std::uint32_t roomId, std::int32_t slot);
std::int32_t WritePing(Buffer buffer, RaceMsg kind, std::uint32_t roomId, std::int32_t slot, std::int32_t sequence,
                       std::int32_t sentMs);
std::int32_t WriteReject(Buffer buffer, RejectReason reason);
std::int32_t WriteProbe(Buffer buffer, std::int32_t sequence, std::int32_t sentMs);
std::int32_t WriteProbeReply(Buffer buffer, std::int32_t sequence, std::int32_t sentMs, std::int32_t rooms,
                             std::uint64_t boot);
std::int32_t WriteRejoin(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int64_t attempt,
                         std::int32_t have, const Cookie* cookie);
std::int32_t WriteRejoined(Buffer buffer, std::int32_t tick, const BotSpans& spans);
std::int32_t WriteHistoryReq(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t from);
// Frames stand tick by tick, one byte a seat.
std::int32_t WriteHistory(Buffer buffer, std::int32_t from, std::int32_t count, std::int32_t players,
                          std::span<const std::uint8_t> frames);
std::int32_t WriteResume(Buffer buffer, std::uint32_t roomId, std::int32_t slot);
std::int32_t WriteTicket(Buffer buffer, std::string_view ticketText, const Cookie* cookie); // 0 when it doesn't fit
std::int32_t WriteChallenge(Buffer buffer, const Cookie& cookie);

// What a Step says besides its frames.
struct StepTail
{
    struct Drop
    {
        std::int32_t Slot = 0;
        std::int32_t From = 0;
        std::int32_t To = BotSpans::Open;
    };

    std::int32_t LateMask = 0;   // whose input for the last tick came too late
    std::int32_t DesyncMask = 0; // whose checksum the referee did not accept
    std::int32_t DropCount = 0;
    std::array<Drop, 3 * MaxSlots> Drops; // as many as MaxPacket has room for
};
std::int32_t WriteStep(Buffer buffer, std::int32_t tick, std::int32_t players, std::int32_t count,
                       std::span<const std::uint8_t> frames, const StepTail& tail);

// Readers.
bool ReadAllocate(ByteReader& reader, RaceSetup& setup, std::int32_t& protocolVersion);
bool ReadAllocated(ByteReader& reader, std::uint32_t& roomId, Key& key);
bool ReadJoined(ByteReader& reader, std::int32_t& players);
bool ReadInput(ByteReader& reader, std::int32_t& upTo, std::int32_t& ack, std::int32_t& count);  // the frames follow
bool ReadInputChecksum(ByteReader& reader, std::int32_t& checksumTick, std::uint64_t& checksum); // behind the frames
bool ReadStepHead(ByteReader& reader, std::int32_t& tick, std::int32_t& players,
                  std::int32_t& count); // the frames follow
bool ReadSpan(ByteReader& reader, std::int32_t& slot, std::int32_t& from, std::int32_t& to);
bool ReadProbe(ByteReader& reader, std::int32_t& sequence, std::int32_t& sentMs, std::int32_t& rooms,
               std::uint64_t& boot);
bool ReadRejoin(ByteReader& reader, std::int64_t& attempt, std::int32_t& have);
bool ReadRejoinedHead(ByteReader& reader, std::int32_t& tick, std::int32_t& players,
                      std::int32_t& spans); // the spans follow
bool ReadHistoryReq(ByteReader& reader, std::int32_t& from);
bool ReadHistoryHead(ByteReader& reader, std::int32_t& from, std::int32_t& count,
                     std::int32_t& players); // the frames follow
bool ReadTicket(Packet packet, std::string& ticketText,
                std::int32_t& cookieAt); // the whole datagram; -1 without a cookie
bool ReadChallenge(Packet packet, const Crypto::HmacKey& key, Cookie& cookie); // the whole datagram
}
}
