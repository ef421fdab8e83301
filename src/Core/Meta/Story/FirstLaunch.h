#pragma once

namespace Tornik::Core::Meta
{
struct MetaState;

// What a new player sees first.
namespace FirstLaunch
{
constexpr float CloudWaitSeconds = 5; // a save from the cloud may bring the name

[[nodiscard]] bool NeedsName(const MetaState& state);
[[nodiscard]] bool WaitForCloud(const MetaState& state, bool cloudSettled, float waitedSeconds);
[[nodiscard]] bool NameConflict(const MetaState& state);

// The two switches are those of the live configuration.
[[nodiscard]] bool HomeCampMode(const MetaState& state, bool campOn, bool homeFirst); // home offers the camp alone
[[nodiscard]] bool CampAfterName(const MetaState& state, bool campOn, bool homeFirst);
[[nodiscard]] bool RevealDue(const MetaState& state, bool campOn, bool homeFirst);
}
}
