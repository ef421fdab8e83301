#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Core::Meta
{
struct MetaState;

// A few numbers by which a player tells two saves apart.
struct SaveSummary
{
    std::int32_t Races = 0;
    std::int32_t Stars = 0;
    std::int32_t Characters = 0;
    std::int32_t Wins = 0;
    std::int32_t Element = 0;
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::string Nick;

    [[nodiscard]] static SaveSummary Of(const MetaState& state);
    bool operator==(const SaveSummary&) const = default;
};

enum class CloudSyncAction : std::uint8_t
{
    None = 0,
    Push = 1,
    Adopt = 2,
    Ask = 3, // the player
    Skip = 4 // a newer game wrote it
};

// Which of two saves wins, the device's or the cloud's. Revisions count up; -1 is before the first.
namespace CloudSaveRules
{
// The base is the revision that the device last pushed or adopted.
[[nodiscard]] CloudSyncAction Decide(bool cloudExists, std::int64_t cloudRev, std::int32_t cloudSchema,
                                     std::int64_t baseRev, bool localChanged, bool localFresh);
[[nodiscard]] std::int64_t EffectiveBaseRev(std::int64_t storedBaseRev, bool localStartedFresh);
[[nodiscard]] std::int64_t NextRev(std::int64_t cloudRev, std::int64_t baseRev);
[[nodiscard]] bool IsFresh(const MetaState& state); // never played
// What belongs to the device stays when `to` replaces `from` on it.
void CopyDeviceLocal(const MetaState& from, MetaState& to);
}
}
