#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Core/Net/RoomMessages.h"

namespace Tornik::Core::Net
{
// Every text between the game and the backend's rooms. A message that breaks a rule is dropped whole: its reader gives
// none.
class RoomWire
{
public:
    // The tuning hash of this build's simulation data. Only builds with the same one race each other; the backend and
    // the relay check it too.
    static constexpr std::uint32_t DataLock = 0x1A40DDF8;
    static constexpr int MaxLookChars = 300;

    // "ios", "android" or nothing, and the build's stamp. The main menu sets them once.
    static std::string Platform;
    static std::string Build;

    [[nodiscard]] static std::string LookText(const std::optional<Meta::Look>& look, std::int32_t character);
    [[nodiscard]] static std::optional<Meta::Look> ReadLook(std::string_view text,
                                                            std::int32_t& character); // character -1 on failure

    // Messages into the room.
    [[nodiscard]] static std::string Ready(bool ready);
    [[nodiscard]] static std::string Pick(std::int32_t element, std::string_view look);
    [[nodiscard]] static std::string Vote(std::int32_t candidate);
    [[nodiscard]] static std::string Settings(std::int32_t world, std::int32_t level, const Modes::MatchConfig& match,
                                              const std::optional<Modes::TournamentPlan>& plan);
    struct RelayRtt
    {
        std::string Id;
        std::int32_t P90 = 0; // ms
        std::int32_t Samples = 0;
    };
    [[nodiscard]] static std::string Rtt(std::span<const RelayRtt> relays);
    [[nodiscard]] static std::string Left(bool finished);
    [[nodiscard]] static std::map<std::string, std::string> JoinMeta(std::int32_t element, std::int32_t rating,
                                                                     double mu, double sigma, std::string_view look,
                                                                     std::string_view invite);

    // Bodies of remote calls.
    [[nodiscard]] static std::string RoomCreate(std::int32_t world, std::int32_t level, const Modes::MatchConfig& match,
                                                const std::optional<Modes::TournamentPlan>& plan, bool clan);
    [[nodiscard]] static std::string QueueJoin(double mu, double sigma, std::int32_t waitSeconds, std::string_view from,
                                               bool cup);
    [[nodiscard]] static std::string RaceServers();
    [[nodiscard]] static std::string RoomInvite(std::string_view room, std::string_view friendId);

    // What comes back.
    [[nodiscard]] static std::optional<RoomSnapshot> ParseState(std::string_view json);
    [[nodiscard]] static std::optional<RoomRace> ParseRace(std::string_view json);
    [[nodiscard]] static std::optional<RoomResult> ParseResult(std::string_view json);
    [[nodiscard]] static std::string ParseError(std::string_view json);
    [[nodiscard]] static std::string ParseFollow(std::string_view json); // a room id or empty
    [[nodiscard]] static bool ParseFollowMerge(std::string_view json);
    [[nodiscard]] static std::string ParseRoomReply(std::string_view json); // a room id or empty
    [[nodiscard]] static bool ParseInviteReply(std::string_view json, std::string& reason);
    [[nodiscard]] static std::vector<RaceServerInfo> ParseServers(std::string_view json); // 16 at the most

    [[nodiscard]] static bool IsRoomId(std::string_view text);
    [[nodiscard]] static std::string RoomId(std::string_view text); // the text, or empty when it is none
    [[nodiscard]] static bool ValidHost(std::string_view text);
};
}
