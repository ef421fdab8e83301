#pragma once

#include <cstdint>
#include <limits>
#include <vector>

namespace Tornik::Core::Net
{
// The ticks during which a bot drives a seat. The relay keeps the true copy, every client mirrors it: all of them run
// the same bot over the same ticks. A seat's spans never overlap and stand in order; only the last one can be open.
class BotSpans
{
public:
    static constexpr std::int32_t MaxPerSlot = 8;
    static constexpr std::int32_t Open = std::numeric_limits<std::int32_t>::max(); // the bot still drives

    explicit BotSpans(std::int32_t slots);

    [[nodiscard]] std::int32_t Slots() const { return static_cast<std::int32_t>(_seats.size()); }
    [[nodiscard]] std::int32_t Conflicts() const { return _conflicts; } // spans that found no place

    [[nodiscard]] std::int32_t Count(std::int32_t slot) const;
    [[nodiscard]] std::int32_t From(std::int32_t slot, std::int32_t k) const;
    [[nodiscard]] std::int32_t To(std::int32_t slot, std::int32_t k) const; // exclusive
    [[nodiscard]] std::int32_t LastFrom(std::int32_t slot) const;           // -1 without a span
    [[nodiscard]] std::int32_t LastTo(std::int32_t slot) const;
    [[nodiscard]] bool BotAt(std::int32_t slot, std::int32_t tick) const;
    [[nodiscard]] bool IsOpen(std::int32_t slot) const;
    [[nodiscard]] bool Full(std::int32_t slot) const { return Count(slot) == MaxPerSlot; }

    // The relay's side.
    bool Begin(std::int32_t slot, std::int32_t from);
    bool End(std::int32_t slot, std::int32_t to);

    // The client's side: takes over one span of the relay, in whatever order they arrive. The earliest tick whose
    // driver changed, or -1.
    std::int32_t Merge(std::int32_t slot, std::int32_t from, std::int32_t to);

private:
    struct Span
    {
        std::int32_t From;
        std::int32_t To;
    };
    struct Seat
    {
        Span Spans[MaxPerSlot];
        std::int32_t Count = 0;
    };

    [[nodiscard]] const Seat* SeatOf(std::int32_t slot) const;
    [[nodiscard]] const Span* Last(std::int32_t slot) const;

    std::vector<Seat> _seats;
    std::int32_t _conflicts = 0;
};
}
