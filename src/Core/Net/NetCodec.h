#pragma once

#include <cstdint>
#include <optional>

#include "Core/Meta/Shop/Look.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/ByteCodec.h"
#include "Core/Net/StartInfo.h"

namespace Tornik::Core::Net
{
// The first byte of a record.
enum class NetMessageType : std::uint8_t
{
    Start = 3,
    Series = 14
};

// Binary forms of a race start and of a series, as the rejoin file keeps them. Readers begin behind the type byte.
namespace NetCodec
{
void WriteStart(ByteWriter& writer, const StartInfo& start);
// Older, shorter records are complete too: what they lack keeps its default. None for a malformed one.
[[nodiscard]] std::optional<StartInfo> ReadStart(ByteReader& reader);

void WriteSeries(ByteWriter& writer, const Modes::SeriesInfo& series);
[[nodiscard]] std::optional<Modes::SeriesInfo> ReadSeries(ByteReader& reader);

// The lists of bots that pose as players. The start record has no room for them; a reader that doesn't know them skips
// them.
void WriteHiddenBots(ByteWriter& writer, const StartInfo& start);
void ReadHiddenBots(ByteReader& reader, StartInfo& start);
}

// One runner's look with its character.
namespace LookCodec
{
constexpr std::int32_t MaxIdLength = 40; // UTF-16 units

void Write(ByteWriter& writer, const Meta::Look& look, std::int32_t character);
[[nodiscard]] std::optional<Meta::Look> Read(ByteReader& reader, std::int32_t& character); // character -1 on failure
}
}
