#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace Tornik::Core::Net
{
class BotSpans;
}

namespace Tornik::Core::Modes
{
enum class RaceKind : std::uint8_t
{
    Story = 0,
    Practice = 1,
    WeeklyCup = 2, // up to here offline
    League = 3,
    Friendly = 4,
    FriendlySeries = 5,
    LiveCup = 6,
};
[[nodiscard]] constexpr std::string_view NameOf(RaceKind kind) // for logs and analytics
{
    constexpr std::string_view Names[] = {"Story",    "Practice",       "WeeklyCup", "League",
                                          "Friendly", "FriendlySeries", "LiveCup"};
    return Names[static_cast<std::size_t>(kind)];
}

// What pausing and leaving mean in each kind of race. Texts are Turkish; whoever shows them looks them up.
namespace PauseRules
{
struct Facts
{
    bool IsOnline = false;
    bool IsPublicRoom = false; // of strangers
    bool IsCupRoom = false;
    bool HasSeries = false;
    bool IsCup = false; // offline
    bool IsStory = false;
};
[[nodiscard]] RaceKind KindOf(const Facts& race);
[[nodiscard]] bool IsOnline(RaceKind kind);
[[nodiscard]] bool Freezes(RaceKind kind); // pausing stops the race
[[nodiscard]] bool CanRestart(RaceKind kind, bool finished);
[[nodiscard]] bool StaysInRoom(RaceKind kind);
[[nodiscard]] bool CountsAsFinished(bool finished, bool leftBeforeFinish, bool botFinished);
// A bot drove the seat when its runner finished. No spans: no bot.
[[nodiscard]] bool BotFinished(const Net::BotSpans* spans, std::int32_t slot, bool finished,
                               std::int32_t finishRaceTick);

[[nodiscard]] std::int32_t LeaguePenalty(); // league points of the last place
[[nodiscard]] std::string_view ExitLabel(RaceKind kind);
[[nodiscard]] std::string_view ModeLabel(RaceKind kind);
[[nodiscard]] std::string_view Consequence(RaceKind kind, bool finished);
[[nodiscard]] std::string SignedPoints(std::int32_t delta);
}
}
