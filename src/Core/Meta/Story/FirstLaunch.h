#pragma once

#include <cstdint>

namespace Tornik::Core::Meta
{
struct MetaState;

// Why the player is asked for a nickname.
enum class NameCardReason : std::uint8_t
{
    NoName = 0,
    Conflict = 1, // somebody else has it
    Rename = 2
};

// What a new player sees first.
namespace FirstLaunch
{
constexpr float CloudWaitSeconds = 5; // a save from the cloud may bring the name

[[nodiscard]] bool NeedsName(const MetaState& state);
[[nodiscard]] bool WaitForCloud(const MetaState& state, bool cloudSettled, float waitedSeconds);
[[nodiscard]] bool NameConflict(const MetaState& state);
[[nodiscard]] constexpr bool CodeCardAfterName(NameCardReason reason) // the own friend code
{
    return reason == NameCardReason::NoName;
}

// The two switches are those of the live configuration.
[[nodiscard]] bool HomeCampMode(const MetaState& state, bool campOn, bool homeFirst); // home offers the camp alone
[[nodiscard]] bool CampAfterName(const MetaState& state, bool campOn, bool homeFirst);
[[nodiscard]] bool RevealDue(const MetaState& state, bool campOn, bool homeFirst);
}
}
