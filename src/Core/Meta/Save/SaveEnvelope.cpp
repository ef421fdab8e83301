/*
 * Turns a state into JSON once and signs that very text with HMAC-SHA256, under a key made of the
 * salt and an id. IsFrom computes the signatures again from Data, so the text must be kept byte
 * for byte: parsing and rewriting it would break the match.
 */
#include "Core/Meta/Save/SaveEnvelope.h"

#include "Base/Crypto.h"
#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta
{
namespace SaveCodec
{
namespace
{
// No secret. It may never change: every save in the world is signed with it.
constexpr std::string_view Salt = "tornik-save-v01";
constexpr char Separator = '|';
}

std::string Sign(std::string_view payload, std::string_view key)
{
    return Crypto::Hex(Crypto::HmacSha256(Crypto::Bytes(key), Crypto::Bytes(payload)));
}
bool Verify(std::string_view payload, std::string_view key, std::string_view signature)
{
    // Without a machine id MachineSig stays empty, and an empty signature matches nothing.
    return !signature.empty() && Crypto::FixedTimeEquals(Crypto::Bytes(Sign(payload, key)), Crypto::Bytes(signature));
}
std::string KeyFor(std::string_view deviceId)
{
    return std::string(Salt) + Separator + std::string(deviceId);
}
}

SaveEnvelope SaveEnvelope::Seal(const MetaState& state, std::string_view deviceId, std::string_view machineId)
{
    SaveEnvelope envelope{ToJson(state), {}};
    envelope.Sig = SaveCodec::Sign(envelope.Data, SaveCodec::KeyFor(deviceId));
    if (!machineId.empty())
        envelope.MachineSig = SaveCodec::Sign(envelope.Data, SaveCodec::KeyFor(machineId));
    return envelope;
}
bool SaveEnvelope::IsFrom(std::string_view id) const
{
    const std::string key = SaveCodec::KeyFor(id);
    // One match is enough, so a save still counts when just one of the two ids has changed.
    return SaveCodec::Verify(Data, key, Sig) || SaveCodec::Verify(Data, key, MachineSig);
}
}
