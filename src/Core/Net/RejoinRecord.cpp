#include "Core/Net/RejoinRecord.h"

#include <algorithm>

#include "Core/Net/NetCodec.h"

namespace Tornik::Core::Net
{
namespace
{
constexpr std::size_t CheckBytes = 4;

std::uint32_t CheckValue(std::span<const std::uint8_t> data)
{
    std::uint32_t hash = 0x811C9DC5u;
    for (const std::uint8_t byte : data)
        hash = (hash ^ byte) * 16777619u;
    return hash;
}

// A part with its length before it: readers go on behind it, whatever they understood of it.
template <typename Write>
void WriteBlock(ByteWriter& writer, Write&& write)
{
    std::array<std::uint8_t, 8192> scratch;
    ByteWriter block(scratch);
    write(block);
    writer.U16(block.Length());
    writer.Bytes(std::span<const std::uint8_t>(scratch).first(block.Position()));
}

// Failed unless the block begins with its type.
ByteReader ReadBlock(ByteReader& reader, NetMessageType type)
{
    ByteReader block(reader.Bytes(reader.U16()));
    if (block.U8() != static_cast<std::int32_t>(type))
        block.Skip(-1);
    return block;
}
}

std::vector<std::uint8_t> RejoinRecord::ToBytes() const
{
    std::vector<std::uint8_t> buffer(Capacity);
    ByteWriter writer(buffer);
    writer.U8(FormatVersion);
    writer.U16(GameProtocol);
    writer.U64(static_cast<std::uint64_t>(SavedUnix));
    WriteBlock(writer,
               [&](ByteWriter& block)
               {
                   NetCodec::WriteStart(block, Start);
                   if (Start.HiddenBots())
                       NetCodec::WriteHiddenBots(block, Start);
               });
    writer.U8(Slot);
    writer.Bytes(Token);
    writer.U8(static_cast<std::int32_t>(Mode));
    writer.Str(Room);
    writer.Str(Rid);
    writer.U8(Series ? 1 : 0);
    if (Series)
    {
        WriteBlock(writer, [&](ByteWriter& block) { NetCodec::WriteSeries(block, *Series); });
        writer.I32(SeriesRaceAtStart);
    }
    const auto looks = std::clamp(Start.PlayerCount, 0, static_cast<std::int32_t>(Looks.size()));
    writer.U8(looks);
    for (const SeatLook& seat : std::span(Looks).first(static_cast<std::size_t>(looks)))
    {
        const bool known = seat.Look && seat.Character >= 0;
        writer.U8(known ? 1 : 0);
        if (known)
            LookCodec::Write(writer, *seat.Look, seat.Character);
    }
    writer.U32(CheckValue(std::span<const std::uint8_t>(buffer).first(writer.Position())));
    buffer.resize(writer.Position());
    return buffer;
}

std::optional<RejoinRecord> RejoinRecord::FromBytes(std::span<const std::uint8_t> data)
{
    if (data.size() < 8)
        return {};
    const auto body = data.first(data.size() - CheckBytes);
    ByteReader check(data.last(CheckBytes));
    ByteReader reader(body);
    if (check.U32() != CheckValue(body) || reader.U8() != FormatVersion)
        return {};

    RejoinRecord record;
    record.GameProtocol = reader.U16();
    record.SavedUnix = static_cast<std::int64_t>(reader.U64());
    ByteReader startBlock = ReadBlock(reader, NetMessageType::Start);
    auto start = NetCodec::ReadStart(startBlock);
    if (!start)
        return {};
    record.Start = std::move(*start);
    if (startBlock.HasMore())
        NetCodec::ReadHiddenBots(startBlock, record.Start);

    record.Slot = reader.U8();
    std::ranges::copy(reader.Bytes(RaceProtocol::KeyBytes), record.Token.begin());
    record.Mode = static_cast<Modes::LobbyMode>(reader.U8());
    record.Room = reader.Str();
    record.Rid = reader.Str();
    if (reader.U8() == 1)
    {
        ByteReader seriesBlock = ReadBlock(reader, NetMessageType::Series);
        record.Series = NetCodec::ReadSeries(seriesBlock);
        record.SeriesRaceAtStart = reader.I32();
        if (!record.Series)
            return {};
    }
    const std::int32_t looks = reader.U8();
    if (looks > static_cast<std::int32_t>(record.Looks.size()))
        return {};
    for (SeatLook& seat : std::span(record.Looks).first(static_cast<std::size_t>(looks)))
    {
        if (reader.U8() != 1)
            continue;
        seat.Look = LookCodec::Read(reader, seat.Character);
        if (!seat.Look)
            return {};
    }
    if (reader.Failed() || reader.HasMore())
        return {};
    return record;
}

bool RejoinRecord::IsFresh(std::int64_t nowUnix) const
{
    return GameProtocol == RaceProtocol::ProtocolVersion && Start.UsesServer() && Slot < Start.PlayerCount &&
           SavedUnix <= nowUnix && nowUnix - SavedUnix <= MaxAgeSeconds;
}
}
