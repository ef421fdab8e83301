/*
 * Lays out the datagrams between client and relay and reads them back. Fields carry no tags, so a
 * reader must take them in the order and width in which the matching writer put them. A writer
 * starts with the type byte and gives the length, and Seal appends a shortened keyed hash behind
 * it. On arrival Verify checks that seal and Body gives a reader for the bytes between the head
 * and the seal. Readers check counts against the bytes that are left before a caller relies on
 * them.
 */
#include "Core/Net/RaceProtocol.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Net/RaceTicket.h"

namespace Tornik::Core::Net::RaceProtocol
{
namespace
{
// One byte of slot and two ticks of four bytes, as WriteSpan puts them.
constexpr std::int32_t SpanBytes = 9;
constexpr std::int32_t TicketFrame = 12; // kind, version, length and seal around the ticket text
// Room for the cookie is set aside even when none is sent, so a ticket that fits without one still
// fits when it is sent again with one.
constexpr std::int32_t MaxTicketText = MaxTicketPacket - TicketFrame - static_cast<std::int32_t>(sizeof(Cookie));

ByteWriter Start(Buffer buffer, RaceMsg kind)
{
    ByteWriter writer(buffer);
    writer.U8(static_cast<std::int32_t>(kind));
    return writer;
}

// -1 stands on the wire for a span that is still open.
std::int32_t SpanEnd(std::int32_t to)
{
    return to == BotSpans::Open ? -1 : to;
}

// ReadSpan is its mirror, and SpanBytes must follow any change of these fields.
void WriteSpan(ByteWriter& writer, std::int32_t slot, std::int32_t from, std::int32_t to)
{
    writer.U8(slot);
    writer.I32(from);
    writer.I32(SpanEnd(to));
}

bool IsPlayers(std::int32_t players)
{
    return players >= 1 && players <= MaxSlots;
}

// Ends a reader: an invalid body leaves nothing in its outputs.
template <typename... Outputs>
bool Accept(bool valid, Outputs&... outputs)
{
    // Numbers go back to 0 and structs to their defaults, so no half-read values are left over.
    if (!valid)
        ((outputs = Outputs{}), ...);
    return valid;
}
}

std::string_view NameOf(RejectReason reason)
{
    // Indexed by the enum's value, so the order must be that of RejectReason. A reason may come
    // straight from a received byte; values of 9 and above give the first name.
    constexpr std::string_view Names[] = {"Unknown", "Version", "RoomFull", "NoRoom", "BadMac",
                                          "Busy",    "Left",    "RaceOver", "Stale"};
    return Names[static_cast<std::size_t>(reason) < std::size(Names) ? static_cast<std::size_t>(reason) : 0];
}

// Hashes the first length bytes and puts the leading MacBytes of the digest behind them. The
// result is the length to send. With a negative length or too little room, nothing is written and
// the length comes back unchanged.
std::int32_t Seal(Buffer buffer, std::int32_t length, const Crypto::HmacKey& key)
{
    const auto body = static_cast<std::size_t>(length);
    if (length < 0 || body + MacBytes > buffer.size())
        return length;
    Crypto::Digest digest;
    key.Compute(buffer.first(body), digest);
    std::copy_n(digest.begin(), MacBytes, buffer.begin() + length);
    return length + MacBytes;
}

bool Verify(Packet packet, const Crypto::HmacKey& key)
{
    // At least one byte must stand in front of the seal.
    if (packet.size() <= MacBytes)
        return false;
    Crypto::Digest digest;
    key.Compute(packet.first(packet.size() - MacBytes), digest);
    // The comparison takes equally long wherever the bytes differ, so its time doesn't tell how
    // much of a seal was right.
    return Crypto::FixedTimeEquals(packet.last(MacBytes), std::span(digest).first(MacBytes));
}

ByteReader Body(Packet packet, std::int32_t offset)
{
    // The seal is cut off here, so Remaining in the readers counts body bytes only. A packet too
    // short for offset and seal gives an empty reader; a negative length would become a huge size
    // in the cast.
    const std::int32_t length = static_cast<std::int32_t>(packet.size()) - MacBytes - offset;
    return ByteReader(length > 0 ? packet.subspan(static_cast<std::size_t>(offset), static_cast<std::size_t>(length))
                                 : Packet());
}

// A tick takes one byte for each player: 1000 free bytes hold 250 ticks of 4 players. The lower
// bound of 1 avoids a division by zero.
std::int32_t HistoryTicks(std::int32_t players)
{
    return (HistoryPacket - HistoryHead - MacBytes) / std::max(1, players);
}

// A rejoin has exactly two lengths, with and without the cookie, and the length alone tells them
// apart.
bool RejoinLength(std::int32_t length)
{
    return length == RejoinUnsealed + MacBytes || RejoinCookieAt(length) >= 0;
}

// Gives the cookie's offset in the packet, directly behind the fixed fields, or -1 when the length
// is not that of a rejoin with a cookie.
std::int32_t RejoinCookieAt(std::int32_t length)
{
    return length == RejoinUnsealed + static_cast<std::int32_t>(sizeof(Cookie)) + MacBytes ? RejoinUnsealed : -1;
}

std::string Rules(std::uint32_t dataLock)
{
    // The data lock takes eight hex digits, padded with zeros: version 7 with 0x1A2B gives
    // 7.00001A2B.
    return Format("{0}.{1:X8}", ProtocolVersion, dataLock);
}

std::string ServerTag(std::string_view id, std::uint64_t boot)
{
    return Format("{0}.{1:x16}", id, boot);
}

// Takes 6 bytes: type, four of room, slot. A reader that starts behind the type byte still has
// room and slot before it.
ByteWriter Head(Buffer buffer, RaceMsg kind, std::uint32_t roomId, std::int32_t slot)
{
    ByteWriter writer = Start(buffer, kind);
    writer.U32(roomId);
    writer.U8(slot);
    return writer;
}

// Two versions travel here: Version for this wire format, which ReadAllocate insists on, and the
// caller's protocolVersion, which it only hands on.
std::int32_t WriteAllocate(Buffer buffer, const RaceSetup& setup, std::int32_t protocolVersion)
{
    ByteWriter writer = Start(buffer, RaceMsg::Allocate);
    writer.U8(Version);
    writer.U8(setup.Humans);
    writer.U16(protocolVersion);
    writer.U8(setup.Delay);
    writer.U8(setup.World);
    writer.U8(setup.Level);
    writer.U32(setup.Seed);
    writer.U8(setup.Seats);
    writer.U8(setup.Fill);
    writer.U8(setup.Skill);
    writer.U32(setup.TuningHash);
    // A byte can't carry a negative element, so -1 is sent as 0 and is read back as 0.
    for (const std::int32_t element : setup.Elements)
        writer.U8(std::max(0, element));
    return writer.Length();
}

std::int32_t WriteAllocated(Buffer buffer, std::uint32_t roomId, const Key& key)
{
    ByteWriter writer = Start(buffer, RaceMsg::Allocated);
    writer.U32(roomId);
    writer.Bytes(key);
    return writer.Length();
}

std::int32_t WriteJoin(Buffer buffer, std::uint32_t roomId, std::int32_t slot)
{
    ByteWriter writer = Head(buffer, RaceMsg::Join, roomId, slot);
    writer.U8(Version);
    return writer.Length();
}

std::int32_t WriteJoined(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t players)
{
    ByteWriter writer = Head(buffer, RaceMsg::Joined, roomId, slot);
    writer.U8(players);
    return writer.Length();
}

// The checksum stands behind the frames, whose number varies. A reader calls ReadInput, takes
// count bytes, and only then calls ReadInputChecksum.
std::int32_t WriteInput(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t upTo, std::int32_t ack,
                        std::span<const std::uint8_t> frames, std::int32_t checksumTick, std::uint64_t checksum)
{
    ByteWriter writer = Head(buffer, RaceMsg::Input, roomId, slot);
    writer.I32(upTo);
    writer.I32(ack);
    writer.U8(static_cast<std::int32_t>(frames.size()));
    writer.Bytes(frames);
    writer.I32(checksumTick);
    writer.U64(checksum);
    return writer.Length();
}

std::int32_t WriteStep(Buffer buffer, std::int32_t tick, std::int32_t players, std::int32_t count,
                       std::span<const std::uint8_t> frames, const StepTail& tail)
{
    ByteWriter writer = Start(buffer, RaceMsg::Step);
    writer.I32(tick);
    writer.U8(players);
    writer.U8(count);
    // One byte for each player and tick: 3 ticks of 4 players take 12. The span must hold at least
    // that many.
    writer.Bytes(frames.first(static_cast<std::size_t>(players * count)));
    // These three bytes are written even when there are no drops; ReadStepHead counts on them.
    writer.U8(tail.LateMask);
    writer.U8(tail.DesyncMask);
    writer.U8(tail.DropCount);
    for (std::int32_t i = 0; i < tail.DropCount; ++i)
    {
        const StepTail::Drop& drop = tail.Drops[static_cast<std::size_t>(i)];
        WriteSpan(writer, drop.Slot, drop.From, drop.To);
    }
    return writer.Length();
}

std::int32_t WriteLeave(Buffer buffer, std::uint32_t roomId, std::int32_t slot)
{
    return Head(buffer, RaceMsg::Leave, roomId, slot).Length();
}

std::int32_t WritePing(Buffer buffer, RaceMsg kind, std::uint32_t roomId, std::int32_t slot, std::int32_t sequence,
                       std::int32_t sentMs)
{
    ByteWriter writer = Head(buffer, kind, roomId, slot);
    // The sequence wraps at 65536: 65537 goes out as 1.
    writer.U16(sequence & 0xFFFF);
    writer.I32(sentMs);
    return writer.Length();
}

std::int32_t WriteReject(Buffer buffer, RejectReason reason)
{
    ByteWriter writer = Start(buffer, RaceMsg::Reject);
    writer.U8(static_cast<std::int32_t>(reason));
    return writer.Length();
}

std::int32_t WriteProbe(Buffer buffer, std::int32_t sequence, std::int32_t sentMs)
{
    // As long as its answer, so that a relay never sends more than it was sent.
    const std::int32_t length = WriteProbeReply(buffer, sequence, sentMs, 0, 0);
    // Only the type byte differs from a reply, so ReadProbe can read both.
    buffer[0] = static_cast<std::uint8_t>(RaceMsg::Probe);
    return length;
}

std::int32_t WriteProbeReply(Buffer buffer, std::int32_t sequence, std::int32_t sentMs, std::int32_t rooms,
                             std::uint64_t boot)
{
    ByteWriter writer = Start(buffer, RaceMsg::ProbeReply);
    writer.U16(sequence);
    writer.I32(sentMs);
    writer.U16(rooms);
    writer.U64(boot);
    return writer.Length();
}

std::int32_t WriteRejoin(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int64_t attempt,
                         std::int32_t have, const Cookie* cookie)
{
    ByteWriter writer = Head(buffer, RaceMsg::Rejoin, roomId, slot);
    // Sent as unsigned but read back as signed; ReadRejoin takes only attempts above 0.
    writer.U64(static_cast<std::uint64_t>(attempt));
    writer.I32(have);
    if (cookie)
        writer.Bytes(*cookie);
    return writer.Length();
}

std::int32_t WriteRejoined(Buffer buffer, std::int32_t tick, const BotSpans& spans)
{
    // The total stands in front of the spans, so it is counted in a first pass. ReadRejoinedHead
    // uses it to check that all of them are there.
    std::int32_t count = 0;
    for (std::int32_t slot = 0; slot < spans.Slots(); ++slot)
        count += spans.Count(slot);
    ByteWriter writer = Start(buffer, RaceMsg::Rejoined);
    writer.I32(tick);
    writer.U8(spans.Slots());
    writer.U8(count);
    for (std::int32_t slot = 0; slot < spans.Slots(); ++slot)
        for (std::int32_t k = 0; k < spans.Count(slot); ++k)
            WriteSpan(writer, slot, spans.From(slot, k), spans.To(slot, k));
    return writer.Length();
}

std::int32_t WriteHistoryReq(Buffer buffer, std::uint32_t roomId, std::int32_t slot, std::int32_t from)
{
    ByteWriter writer = Head(buffer, RaceMsg::HistoryReq, roomId, slot);
    writer.I32(from);
    return writer.Length();
}

std::int32_t WriteHistory(Buffer buffer, std::int32_t from, std::int32_t count, std::int32_t players,
                          std::span<const std::uint8_t> frames)
{
    ByteWriter writer = Start(buffer, RaceMsg::History);
    writer.I32(from);
    // The count has 16 bits. HistoryTicks tells how many ticks fit into one packet for a number of
    // players.
    writer.U16(count);
    writer.U8(players);
    writer.Bytes(frames.first(static_cast<std::size_t>(count * players)));
    return writer.Length();
}

std::int32_t WriteResume(Buffer buffer, std::uint32_t roomId, std::int32_t slot)
{
    return Head(buffer, RaceMsg::Resume, roomId, slot).Length();
}

// Gives 0 when there is nothing to send: an empty text, one that is too long, or a buffer that is
// too small. No flag marks the cookie; ReadTicket finds it by the packet's length.
std::int32_t WriteTicket(Buffer buffer, std::string_view ticketText, const Cookie* cookie)
{
    if (ticketText.empty() || ticketText.size() > static_cast<std::size_t>(MaxTicketText))
        return 0;
    ByteWriter writer = Start(buffer, RaceMsg::Ticket);
    writer.U8(Version);
    writer.U16(static_cast<std::int32_t>(ticketText.size()));
    writer.Bytes(Crypto::Bytes(ticketText));
    if (cookie)
        writer.Bytes(*cookie);
    return writer.Overflowed() ? 0 : writer.Length();
}

std::int32_t WriteChallenge(Buffer buffer, const Cookie& cookie)
{
    ByteWriter writer = Start(buffer, RaceMsg::Challenge);
    writer.Bytes(cookie);
    return writer.Length();
}

bool ReadAllocate(ByteReader& reader, RaceSetup& setup, std::int32_t& protocolVersion)
{
    const std::int32_t version = reader.U8();
    setup = {};
    setup.Humans = reader.U8();
    protocolVersion = reader.U16();
    setup.Delay = reader.U8();
    setup.World = reader.U8();
    setup.Level = reader.U8();
    setup.Seed = reader.U32();
    setup.Seats = reader.U8();
    setup.Fill = reader.U8();
    setup.Skill = reader.U8();
    setup.TuningHash = reader.U32();
    for (std::int32_t& element : setup.Elements)
        element = reader.U8();
    // Checked after all reads, because a short body shows only in the reader's state. A delay
    // outside 1 to 12 is refused like a wrong version, and both outputs are reset.
    return Accept(!reader.Failed() && version == Version && IsPlayers(setup.Humans) && setup.Delay >= 1 &&
                      setup.Delay <= 12,
                  setup, protocolVersion);
}

bool ReadAllocated(ByteReader& reader, std::uint32_t& roomId, Key& key)
{
    roomId = reader.U32();
    const auto bytes = reader.Bytes(KeyBytes);
    // Checked before the copy, so the key is filled only from a read that succeeded.
    if (!Accept(!reader.Failed(), roomId, key))
        return false;
    std::ranges::copy(bytes, key.begin());
    return true;
}

bool ReadJoined(ByteReader& reader, std::int32_t& players)
{
    players = reader.U8();
    return Accept(!reader.Failed() && IsPlayers(players), players);
}

bool ReadInput(ByteReader& reader, std::int32_t& upTo, std::int32_t& ack, std::int32_t& count)
{
    upTo = reader.I32();
    ack = reader.I32();
    count = reader.U8();
    // On success the reader stands at the first frame, and count bytes are sure to follow. The
    // checksum behind them is not demanded here.
    return Accept(!reader.Failed() && count <= InputWindow && count <= reader.Remaining(), upTo, ack, count);
}

bool ReadInputChecksum(ByteReader& reader, std::int32_t& checksumTick, std::uint64_t& checksum)
{
    checksumTick = reader.I32();
    checksum = reader.U64();
    if (!reader.Failed() && checksumTick >= 0)
        return true;
    // Not reset through Accept, which would leave tick 0, a valid tick; -1 says that there is no
    // checksum.
    checksumTick = -1;
    checksum = 0;
    return false;
}

bool ReadStepHead(ByteReader& reader, std::int32_t& tick, std::int32_t& players, std::int32_t& count)
{
    constexpr std::int32_t tail = 3; // the two masks and the drop count
    tick = reader.I32();
    players = reader.U8();
    count = reader.U8();
    // The frames and the fixed part of the tail must both be there: 5 ticks of 4 players need 23
    // bytes. The drops behind them are not covered by this check.
    return Accept(!reader.Failed() && IsPlayers(players) && count >= 1 && count <= CatchUpWindow &&
                      count * players + tail <= reader.Remaining(),
                  tick, players, count);
}

bool ReadSpan(ByteReader& reader, std::int32_t& slot, std::int32_t& from, std::int32_t& to)
{
    slot = reader.U8();
    from = reader.I32();
    to = reader.I32();
    // Turns an end of -1, or any negative one, back into the open mark that SpanEnd replaced.
    if (to < 0)
        to = BotSpans::Open;
    return Accept(!reader.Failed(), slot, from, to);
}

bool ReadProbe(ByteReader& reader, std::int32_t& sequence, std::int32_t& sentMs, std::int32_t& rooms,
               std::uint64_t& boot)
{
    rooms = 0;
    boot = 0;
    sequence = reader.U16();
    sentMs = reader.I32();
    if (!Accept(!reader.Failed(), sequence, sentMs))
        return false;
    // Room count and boot value are optional: a shorter packet is still valid and leaves them at
    // 0.
    if (reader.Remaining() >= 2)
        rooms = reader.U16();
    if (reader.Remaining() >= 8)
        boot = reader.U64();
    return true;
}

bool ReadRejoin(ByteReader& reader, std::int64_t& attempt, std::int32_t& have)
{
    attempt = static_cast<std::int64_t>(reader.U64());
    have = reader.I32();
    return Accept(!reader.Failed() && attempt > 0, attempt, have);
}

bool ReadRejoinedHead(ByteReader& reader, std::int32_t& tick, std::int32_t& players, std::int32_t& spans)
{
    tick = reader.I32();
    players = reader.U8();
    spans = reader.U8();
    // Each span takes 9 bytes, so 3 spans need 27 left. A caller can then read that many without
    // running out.
    return Accept(!reader.Failed() && IsPlayers(players) && spans * SpanBytes <= reader.Remaining(), tick, players,
                  spans);
}

bool ReadHistoryReq(ByteReader& reader, std::int32_t& from)
{
    from = reader.I32();
    return Accept(!reader.Failed() && from >= 0, from);
}

bool ReadHistoryHead(ByteReader& reader, std::int32_t& from, std::int32_t& count, std::int32_t& players)
{
    from = reader.I32();
    count = reader.U16();
    players = reader.U8();
    // A count of 0 passes: such a packet has a head and no frames.
    return Accept(!reader.Failed() && from >= 0 && IsPlayers(players) && count * players <= reader.Remaining(), from,
                  count, players);
}

// Works on the whole packet, since the cookie's place follows from its length. The seal is counted
// in the sizes but not compared here.
bool ReadTicket(Packet packet, std::string& ticketText, std::int32_t& cookieAt)
{
    ticketText.clear();
    cookieAt = -1;
    const auto length = static_cast<std::int32_t>(packet.size());
    if (length < TicketFrame || length > MaxTicketPacket)
        return false;
    ByteReader reader = Body(packet, 1);
    const std::int32_t version = reader.U8();
    const std::int32_t textLength = reader.U16();
    // What is left after frame and text must be nothing or exactly one cookie: 212 bytes with a
    // text of 200 leave 0, so there is no cookie.
    const std::int32_t rest = length - textLength - TicketFrame;
    if (version != Version || textLength < 1 || (rest != 0 && rest != static_cast<std::int32_t>(sizeof(Cookie))))
        return false;
    const auto text = reader.Bytes(textLength);
    ticketText.assign(text.begin(), text.end());
    // Counted from the packet's start; the cookie lies between the text and the seal.
    if (rest > 0)
        cookieAt = length - MacBytes - rest;
    return !reader.Failed();
}

bool ReadChallenge(Packet packet, const Crypto::HmacKey& key, Cookie& cookie)
{
    // The exact size comes first, which keeps the access to the type byte and the copy below
    // within the packet. The cookie is written only after the seal has matched, so a failure
    // leaves the caller's old one in place.
    if (packet.size() != ChallengeBody + MacBytes || packet[0] != static_cast<std::uint8_t>(RaceMsg::Challenge) ||
        !Verify(packet, key))
        return false;
    std::copy_n(packet.begin() + 1, cookie.size(), cookie.begin());
    return true;
}
}
