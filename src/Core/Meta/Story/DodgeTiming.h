#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <string>

namespace Tornik::Core
{
struct RunnerState;
}
namespace Tornik::Core::Meta
{
// How well the player times dodges in this session, and what follows from a moment for who is to dodge. Times are ticks
// of the race; an offset is that of the press to the contact, negative when it came before.
class DodgeTiming
{
public:
    enum class Input : std::uint8_t
    {
        Buttons = 0,
        Swipe = 1,
        Pad = 2
    };
    enum class Hint : std::uint8_t
    {
        None,
        Early,
        Late
    };
    static constexpr std::size_t Inputs = 3;
    static constexpr std::int32_t LateTicks = 24;
    static constexpr std::int32_t Unrelated = -60; // a press so long before had another reason

    std::int32_t Perfect = 0;
    std::int32_t Graze = 0;
    std::int32_t MissPressed = 0;
    std::int32_t MissNoPress = 0;
    std::int32_t MissLate = 0;
    std::int32_t GraceTicks = 3; // of the race

    void Begin(const RunnerState& state); // with a race
    // With every frame of a race, as far as it's certain. `ringLead`: ticks by which the player was shown the moment
    // early. True when a threat is over.
    bool Poll(const RunnerState& state, Input input, bool isOnline, std::int32_t ringLead);
    void Clear(); // what was counted

    [[nodiscard]] std::int32_t Count() const { return Perfect + Graze + MissPressed + MissNoPress + MissLate; }
    [[nodiscard]] std::int32_t Lead(std::size_t input) const { return _lead[input]; }
    [[nodiscard]] std::string ToJson() const;

    // Whether a duck came soon after the contact, but too late.
    [[nodiscard]] static bool IsLatePress(std::int32_t duckPress, std::int32_t check, std::int32_t grace);
    [[nodiscard]] static float RingProgress(std::int32_t contact, std::int32_t trigger, float lead, float now); // 0..1
    [[nodiscard]] static bool RingGreen(std::int32_t contact, float lead, float now, float blendTicks);
    [[nodiscard]] static Hint HintFor(bool isDodged, bool isPerfect, std::int32_t offset, std::int32_t perfectTicks);

private:
    static constexpr std::int32_t MinOffset = -30;
    static constexpr std::int32_t MaxOffset = 24;
    static constexpr std::size_t Channels = Inputs * 2; // each offline and online
    static constexpr std::int32_t NotWatching = std::numeric_limits<std::int32_t>::min();

    void CountOffset(std::size_t channel, std::int32_t offset);
    void WatchLate(const RunnerState& state);

    std::array<std::array<std::int32_t, MaxOffset - MinOffset + 1>, Channels> _offsets{};
    std::array<std::int32_t, Inputs> _lead = {-1, -1, -1}; // of the last ring, in ticks; -1 before the first
    std::int32_t _seenThreat = -1;
    std::int32_t _lateCheck = NotWatching; // of a threat that nobody ducked under
    std::int32_t _lateDuck = 0;
    std::size_t _lateChannel = 0;
};
}
