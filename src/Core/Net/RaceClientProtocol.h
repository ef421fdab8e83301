#pragma once

#include <cstdint>

#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceProtocol.h"
#include "Core/Net/RaceReconnect.h"

namespace Tornik::Core::Net
{
// What a datagram from the relay said.
struct ServerPacket
{
    RaceMsg Type = RaceMsg::None; // None: not accepted
    std::int32_t PongSentMs = 0;
    RaceProtocol::RejectReason Reject = RaceProtocol::RejectReason::Unknown;
    std::uint32_t Room = 0; // of Joined
    std::int32_t Slot = 0;
};

// The client's side of the protocol without a socket: what arrives goes into the session and the reconnect policy.
namespace RaceClientProtocol
{
ServerPacket Apply(RaceProtocol::Packet packet, const Crypto::HmacKey& roomKey, LockstepSession* session,
                   RaceReconnect* policy, double now);

// Sealed requests; each gives its length.
std::int32_t Rejoin(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot, std::int64_t attempt,
                    const LockstepSession* session, const Crypto::HmacKey& rejoinToken,
                    const RaceProtocol::Cookie* cookie);
std::int32_t HistoryReq(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot,
                        const LockstepSession& session, const Crypto::HmacKey& roomKey);
std::int32_t Resume(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot, const Crypto::HmacKey& roomKey);
}
}
