#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Core::Meta
{
struct MetaState;

enum class TitleKind : std::uint8_t
{
    Racer = 0, // everyone's
    WorldMaster = 1,
    Elite = 2,
    CupChampion = 3,
    TournamentMaster = 4,
    Veteran = 5,
    Legend = 6,
    SeasonPremium = 7,
    Founder = 8,
    Pathfinder = 9
};

struct ProfileTitle
{
    TitleKind Kind = TitleKind::Racer;
    std::int32_t World = -1; // for the titles that a world names

    bool operator==(const ProfileTitle&) const = default;
};

// Some badges bring a title. The one worn is saved as the badge that brought it, the plain title as an empty text.
namespace ProfileTitles
{
[[nodiscard]] std::optional<ProfileTitle> FromBadge(std::string_view badgeId);
[[nodiscard]] std::vector<std::string> Earned(const MetaState& state); // the plain one first, each title once
[[nodiscard]] std::string Current(const MetaState& state);
bool TrySet(MetaState& state, std::string_view badgeId);
}
}
