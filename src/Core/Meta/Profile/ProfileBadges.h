#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class BadgeKind : std::uint8_t
{
    Unknown = 0,
    SeasonLeague = 1,   // L season.league
    WorldStars = 2,     // W world
    WorldTrophy = 3,    // T world
    FriendlyCups = 4,   // F step
    Wins = 5,           // V step
    Elite = 6,          // E window.place
    CupPodium = 7,      // C week.place
    SeasonPass = 8,     // P season
    Camp = 9,           // K1
    SeasonPremium = 10, // Q season
    Founder = 11,       // R1
    Invite = 12         // Y1, Y10
};

struct BadgeInfo
{
    BadgeKind Kind = BadgeKind::Unknown;
    std::int32_t A = 0;
    std::int32_t B = 0;

    bool operator==(const BadgeInfo&) const = default;
};

// Badges for milestones. One is a short id, saved and published as such: a letter for its kind and one or two numbers.
namespace ProfileBadges
{
constexpr std::int32_t ShowcaseSize = 3;
constexpr std::int32_t MaxFirstDigits = 6;
constexpr std::int32_t MaxSecondDigits = 4;
constexpr std::string_view FixedMarker = "!"; // among the pinned ones: show these and no others
constexpr std::array<std::int32_t, 3> WinSteps = {10, 100, 500};
constexpr std::array<std::int32_t, 3> FriendlyCupSteps = {1, 10, 50};

[[nodiscard]] std::string SeasonLeague(std::int32_t season, std::int32_t league);
[[nodiscard]] std::string WorldStars(std::int32_t world);
[[nodiscard]] std::string WorldTrophy(std::int32_t world);
[[nodiscard]] std::string FriendlyCups(std::int32_t step);
[[nodiscard]] std::string Wins(std::int32_t step);
[[nodiscard]] std::string Elite(std::int32_t window, std::int32_t place);
[[nodiscard]] std::string CupPodium(std::int32_t week, std::int32_t place);
[[nodiscard]] std::string SeasonPassBadge(std::int32_t season);
[[nodiscard]] std::string SeasonPremiumBadge(std::int32_t season);
[[nodiscard]] std::string CampBadge();
[[nodiscard]] std::string FounderBadge();
[[nodiscard]] std::string InviteBadge(std::int32_t step);

[[nodiscard]] BadgeInfo Parse(std::string_view id); // of kind Unknown when it is no badge
[[nodiscard]] bool Has(const MetaState& state, std::string_view id);
[[nodiscard]] std::int32_t KindRank(BadgeKind kind);
[[nodiscard]] std::int32_t Primary(const BadgeInfo& badge);
// Below 0 when `a` is worth more.
[[nodiscard]] std::int32_t CompareWorth(const BadgeInfo& a, const BadgeInfo& b);
// The badges among the ids, each once, the worthiest first.
[[nodiscard]] std::vector<std::string> ByWorth(std::span<const std::string> ids);

bool Grant(MetaState& state, std::string_view id); // false for one that is held already
bool GrantSeasonLeague(MetaState& state, std::int32_t season, std::int32_t league);
// Grants what the saved counters have earned. Returns how many badges were new.
std::int32_t Evaluate(MetaState& state, std::int32_t worldCount);
void Pin(MetaState& state, std::span<const std::string> ids, bool fixedSet);

[[nodiscard]] std::vector<std::string> Showcase(const MetaState& state);
[[nodiscard]] std::int32_t FrameLeague(const MetaState& state); // -1 without a frame
}
}
