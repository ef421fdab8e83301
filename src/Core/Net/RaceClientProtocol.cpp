/*
 * Apply turns one datagram into a ServerPacket, passing its content to the session and its news to
 * the reconnect policy, either of which may be null. Type stays None unless the packet was
 * accepted, so callers look at it before the other fields. The remaining functions write a request
 * into the buffer and seal it in place.
 */
#include "Core/Net/RaceClientProtocol.h"

namespace Tornik::Core::Net::RaceClientProtocol
{
namespace
{
bool ApplyBody(ServerPacket& result, RaceMsg kind, ByteReader body, LockstepSession* session, RaceReconnect* policy,
               double now)
{
    switch (kind)
    {
    case RaceMsg::Joined:
    {
        std::int32_t players = 0;
        result.Room = body.U32();
        result.Slot = body.U8();
        return RaceProtocol::ReadJoined(body, players);
    }
    case RaceMsg::Step:
        return session && session->ApplyServerStep(body);
    case RaceMsg::Pong:
        // The body starts behind the type byte, so 4 bytes of room, 1 of slot and 2 of sequence
        // come before the time.
        body.Skip(RaceProtocol::HeadBytes - 1 + 2); // room, slot and sequence
        result.PongSentMs = body.I32();
        return !body.Failed();
    case RaceMsg::Rejoined:
        // The policy hears of a rejoin only after the session has accepted it.
        if (!session || !session->ApplyRejoined(body))
            return false;
        if (policy)
            policy->OnRejoined(now);
        return true;
    case RaceMsg::History:
        return session && session->ApplyHistory(body);
    default:
        return false;
    }
}
}

ServerPacket Apply(RaceProtocol::Packet packet, const Crypto::HmacKey& roomKey, LockstepSession* session,
                   RaceReconnect* policy, double now)
{
    ServerPacket result;
    if (packet.empty())
        return result;
    const auto kind = static_cast<RaceMsg>(packet[0]);
    if (kind == RaceMsg::Reject)
    {
        // The reason is the second byte; without it the packet counts as not accepted.
        if (packet.size() < 2)
            return result;
        result.Type = kind;
        result.Reject = static_cast<RaceProtocol::RejectReason>(packet[1]);
        if (policy)
            policy->OnReject(result.Reject, now);
        return result;
    }
    // The seal is checked first, so a packet that fails it never reaches the session. A fresh
    // result is returned because ApplyBody may have filled some fields before it failed.
    if (!RaceProtocol::Verify(packet, roomKey) ||
        !ApplyBody(result, kind, RaceProtocol::Body(packet, 1), session, policy, now))
        return {};
    result.Type = kind;
    // A relay that sends its steps elsewhere, or none any more, still answers pings.
    const bool isSignOfLife = kind != RaceMsg::Pong || !session || session->ServerSteps() == 0;
    if (policy && isSignOfLife)
        policy->Heard(now);
    return result;
}

std::int32_t Rejoin(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot, std::int64_t attempt,
                    const LockstepSession* session, const Crypto::HmacKey& rejoinToken,
                    const RaceProtocol::Cookie* cookie)
{
    // Without a session nothing is held yet, so the count of known ticks is 0.
    const std::int32_t have = session ? session->ServerKnown() : 0;
    return RaceProtocol::Seal(buffer, RaceProtocol::WriteRejoin(buffer, room, slot, attempt, have, cookie),
                              rejoinToken);
}

std::int32_t HistoryReq(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot,
                        const LockstepSession& session, const Crypto::HmacKey& roomKey)
{
    // With ticks 0 to 119 known, this asks for history from 120 on.
    return RaceProtocol::Seal(buffer, RaceProtocol::WriteHistoryReq(buffer, room, slot, session.ServerKnown()),
                              roomKey);
}

std::int32_t Resume(RaceProtocol::Buffer buffer, std::uint32_t room, std::int32_t slot, const Crypto::HmacKey& roomKey)
{
    return RaceProtocol::Seal(buffer, RaceProtocol::WriteResume(buffer, room, slot), roomKey);
}
}
