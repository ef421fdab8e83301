#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Core/Modes/Tournament.h"
#include "Core/Net/StartInfo.h"

namespace Tornik::Core::Net
{
// All that it takes to come back to an online race after a restart. Holds live keys: the file belongs to the user
// alone.
struct RejoinRecord
{
    static constexpr std::int32_t FormatVersion = 3;
    static constexpr std::int64_t MaxAgeSeconds = 420;
    static constexpr std::size_t Capacity = 16384; // bytes

    struct SeatLook
    {
        std::optional<Meta::Look> Look;
        std::int32_t Character = -1;
    };

    std::int32_t GameProtocol = RaceProtocol::ProtocolVersion;
    std::int64_t SavedUnix = 0; // seconds
    StartInfo Start;
    std::int32_t Slot = 0;
    RaceProtocol::Key Token{}; // proves the seat to the relay
    Modes::LobbyMode Mode = Modes::LobbyMode::Private;
    std::string Room;
    std::string Rid;
    std::optional<Modes::SeriesInfo> Series; // as it stood when the race began
    std::int32_t SeriesRaceAtStart = -1;
    StartInfo::Seats<SeatLook> Looks;

    [[nodiscard]] std::vector<std::uint8_t> ToBytes() const;
    [[nodiscard]] static std::optional<RejoinRecord> FromBytes(std::span<const std::uint8_t> data);
    [[nodiscard]] bool IsFresh(std::int64_t nowUnix) const;
};
}
