#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Crypto.h"
#include "Core/Modes/MatchConfig.h"
#include "Core/Net/RaceProtocol.h"

namespace Tornik::Core::Net
{
// The race that a ticket admits to.
struct RaceSetup
{
    std::int32_t World = 0;
    std::int32_t Level = 0;
    std::int32_t Humans = 0; // 1..4
    std::int32_t Delay = 0;  // ticks, 1..12
    std::int32_t Seats = 0;  // 2..8, at least Humans
    std::int32_t Fill = 0;   // Modes::SeatFill
    std::int32_t Skill = 0;  // Modes::BotSkill
    std::uint32_t Seed = 0;
    std::uint32_t TuningHash = 0;
    std::array<std::int32_t, RaceProtocol::MaxSlots> Elements{};
    std::int32_t ElementCount = 0;
    std::array<std::int32_t, RaceProtocol::MaxSlots> BotLevels{};
    std::int32_t BotLevelCount = 0;

    bool operator==(const RaceSetup&) const = default;
    [[nodiscard]] Modes::MatchConfig Match() const;
};

// A signed text that admits one seat of one race on one relay. The backend issues it, the client carries it unread,
// only the relay verifies it. Signing keys arrive when the relay starts; the program holds none.
class RaceTicket
{
public:
    using SigningKeys = std::map<std::string, std::vector<std::uint8_t>, std::less<>>;
    using Key = RaceProtocol::Key;

    enum class Verdict : std::uint8_t
    {
        Ok = 0,
        Malformed = 1,
        UnknownKey = 2,
        BadMac = 3,
        Expired = 4,
        NotYet = 5,
        WrongServer = 6,
        WrongRules = 7,
        BadPayload = 8,
    };
    [[nodiscard]] static std::string_view NameOf(Verdict verdict);

    static constexpr std::string_view Version = "v1";
    static constexpr std::size_t MinKeyChars = 64;
    static constexpr std::size_t MaxBytes = 1200;
    static constexpr std::int64_t TtlSeconds = 60;
    static constexpr std::int64_t SkewSeconds = 5;

    std::string Rid; // race
    std::string Uid; // player
    std::string Srv; // relay
    std::string Rs;  // rules
    std::string Jti; // of this ticket alone
    std::int32_t Slot = 0;
    std::int64_t Iat = 0; // Unix seconds
    std::int64_t Exp = 0;
    RaceSetup Setup;

    [[nodiscard]] std::string Encode(std::string_view keyId, std::span<const std::uint8_t> key) const;
    [[nodiscard]] std::string Json() const;

    // The first rule that fails decides. `key` is the signing key whenever the signature held, also when the ticket is
    // refused for what it says; empty otherwise.
    static Verdict Verify(std::string_view text, const SigningKeys& keys, std::int64_t nowUnix,
                          std::string_view serverId, std::string_view rules, RaceTicket& into,
                          std::span<const std::uint8_t>& key);
    static bool Parse(std::string_view json, RaceTicket& into);

    // Pieces "id:64 or more hex digits", separated by commas, semicolons or blanks. What is wrong is counted and
    // skipped.
    [[nodiscard]] static SigningKeys ParseKeys(std::string_view raw, std::int32_t& invalid);
    [[nodiscard]] static bool KeyId(std::string_view text);
    [[nodiscard]] static bool IsHex(std::string_view text);
    [[nodiscard]] static bool Id(std::string_view text); // of races, players, relays and tickets
    [[nodiscard]] static std::optional<std::vector<std::uint8_t>> FromBase64Url(std::string_view text);

    [[nodiscard]] static Crypto::Digest Mac(std::span<const std::uint8_t> key, std::string_view text);
    [[nodiscard]] static Key SlotKey(std::span<const std::uint8_t> key, std::string_view rid, std::int32_t slot,
                                     std::string_view jti);
    [[nodiscard]] static Key RoomKey(std::span<const std::uint8_t> key, std::string_view rid);
    [[nodiscard]] static Key RejoinToken(const Key& slotKey);

private:
    [[nodiscard]] static Key Derive(std::span<const std::uint8_t> key, std::string_view label);
};
}
