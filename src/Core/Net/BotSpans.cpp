/*
 * Keeps for each seat a short sorted array of tick ranges in which a bot drives, the end tick
 * excluded. Begin and End add and close the last range on the relay, while Merge sorts arriving
 * ranges into a client's copy. The lookups go through SeatOf, so an unknown slot gives 0, -1 or
 * false.
 */
#include "Core/Net/BotSpans.h"

#include <algorithm>

namespace Tornik::Core::Net
{
BotSpans::BotSpans(std::int32_t slots) : _seats(static_cast<std::size_t>(std::max(0, slots))) {}

const BotSpans::Seat* BotSpans::SeatOf(std::int32_t slot) const
{
    return slot >= 0 && slot < Slots() ? &_seats[static_cast<std::size_t>(slot)] : nullptr;
}

const BotSpans::Span* BotSpans::Last(std::int32_t slot) const
{
    const Seat* seat = SeatOf(slot);
    return seat && seat->Count > 0 ? &seat->Spans[seat->Count - 1] : nullptr;
}

std::int32_t BotSpans::Count(std::int32_t slot) const
{
    const Seat* seat = SeatOf(slot);
    return seat ? seat->Count : 0;
}

std::int32_t BotSpans::From(std::int32_t slot, std::int32_t k) const
{
    // Count is 0 for an unknown slot, so SeatOf is only dereferenced when it has found a seat.
    return k >= 0 && k < Count(slot) ? SeatOf(slot)->Spans[k].From : -1;
}
std::int32_t BotSpans::To(std::int32_t slot, std::int32_t k) const
{
    return k >= 0 && k < Count(slot) ? SeatOf(slot)->Spans[k].To : -1;
}

std::int32_t BotSpans::LastFrom(std::int32_t slot) const
{
    const Span* last = Last(slot);
    return last ? last->From : -1;
}

std::int32_t BotSpans::LastTo(std::int32_t slot) const
{
    const Span* last = Last(slot);
    return last ? last->To : -1;
}

bool BotSpans::IsOpen(std::int32_t slot) const
{
    return LastTo(slot) == Open;
}

bool BotSpans::BotAt(std::int32_t slot, std::int32_t tick) const
{
    // The latest span that starts by this tick decides alone. With 10 to 20 and 30 to Open, tick
    // 25 meets the first span and is past its end.
    for (std::int32_t k = Count(slot) - 1; k >= 0; --k)
        if (From(slot, k) <= tick)
            return tick < To(slot, k);
    return false;
}

bool BotSpans::Begin(std::int32_t slot, std::int32_t from)
{
    if (!SeatOf(slot) || Full(slot) || IsOpen(slot))
        return false;
    Seat& seat = _seats[static_cast<std::size_t>(slot)];
    // Never before the end of the last span, which keeps them in order: from 15 after an end at 20
    // starts at 20.
    seat.Spans[seat.Count++] = {std::max({from, LastTo(slot), 0}), Open};
    return true;
}

bool BotSpans::End(std::int32_t slot, std::int32_t to)
{
    if (!IsOpen(slot))
        return false;
    Seat& seat = _seats[static_cast<std::size_t>(slot)];
    Span& last = seat.Spans[seat.Count - 1];
    // An end before the start leaves an empty span that covers no tick.
    last.To = std::max(to, last.From);
    return true;
}

std::int32_t BotSpans::Merge(std::int32_t slot, std::int32_t from, std::int32_t to)
{
    if (!SeatOf(slot) || from < 0)
        return -1;
    to = std::max(to, from);
    Seat& seat = _seats[static_cast<std::size_t>(slot)];

    std::int32_t place = seat.Count; // behind the last span that starts earlier
    while (place > 0 && seat.Spans[place - 1].From > from)
        --place;
    if (place > 0 && seat.Spans[place - 1].From == from)
    {
        Span& known = seat.Spans[place - 1];
        if (known.To != Open || to == Open) // the relay never reopens a span: this one comes late
            return -1;
        known.To = to;
        // The start was known already, so the driver changes only from the end on.
        return to;
    }

    // Spans may touch but not overlap. Beside 10 to 20 and 40 to 60, 25 to 35 fits between, while
    // 25 to 45 counts as a conflict.
    const bool overlapsEarlier = place > 0 && seat.Spans[place - 1].To > from;
    const bool overlapsLater = place < seat.Count && to > seat.Spans[place].From;
    if (seat.Count == MaxPerSlot || overlapsEarlier || overlapsLater)
    {
        ++_conflicts;
        return -1;
    }
    // Copying from the back keeps the shifted spans from overwriting each other. The check against
    // MaxPerSlot has left room for one more.
    std::move_backward(seat.Spans + place, seat.Spans + seat.Count, seat.Spans + seat.Count + 1);
    seat.Spans[place] = {from, to};
    ++seat.Count;
    return from;
}
}
