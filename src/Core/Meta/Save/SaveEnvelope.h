#pragma once

#include <string>
#include <string_view>
#include <tuple>

#include "Base/Records.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// Signatures that bind a saved state to the device that wrote it. They show damage and tampering; they hide nothing.
namespace SaveCodec
{
[[nodiscard]] std::string Sign(std::string_view payload, std::string_view key); // 64 lower-case hex digits
[[nodiscard]] bool Verify(std::string_view payload, std::string_view key, std::string_view signature);
[[nodiscard]] std::string KeyFor(std::string_view deviceId);
}

// The content of the save file: a state as JSON, and the signatures of exactly that text: by the id that the game gave
// the device, and by the machine's own, where it has one.
struct SaveEnvelope
{
    std::string Data;
    std::string Sig;
    std::string MachineSig{};

    [[nodiscard]] static SaveEnvelope Seal(const MetaState& state, std::string_view deviceId,
                                           std::string_view machineId = {});
    [[nodiscard]] bool IsFrom(std::string_view id) const; // written where this is one of the ids, and unchanged since

    static constexpr auto Fields()
    {
        return std::tuple{Field("Data", &SaveEnvelope::Data), Field("Sig", &SaveEnvelope::Sig),
                          Field("MachineSig", &SaveEnvelope::MachineSig)};
    }
};
}
