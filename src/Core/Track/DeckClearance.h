#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "Core/Track/LedgeSpan.h"
#include "Core/Track/Stretches.h"
#include "Core/Track/TrackSample.h"

namespace Tornik::Core
{
// Moves the item boxes on the ground out from under decks that hang too low over them, into the nearest hole of the
// same row of decks. Boxes placed together move together.
class DeckClearance
{
public:
    DeckClearance(std::span<const LedgeSpan> decks, std::span<const TrackSample> samples)
        : _decks(decks), _samples(samples)
    {
    }

    void MoveBoxes(std::vector<float>& boxes, std::span<const float> heights) const;

    // Whether the deck cuts through a box at x whose foot is at that height.
    [[nodiscard]] static bool Cuts(const LedgeSpan& deck, float x, float foot);

private:
    struct Box
    {
        float X;
        float Height;
    };
    struct Unit // boxes First to Last
    {
        std::size_t First;
        std::size_t Last;
    };

    [[nodiscard]] static Unit UnitFrom(std::size_t first, std::span<const float> boxes, std::span<const float> heights);
    [[nodiscard]] float ShiftOf(const Unit& unit, std::span<const float> boxes, std::span<const float> heights) const;
    [[nodiscard]] bool UnitBlocked(const Unit& unit, float shift, std::span<const float> boxes,
                                   std::span<const float> heights) const;
    [[nodiscard]] bool Blocked(const Box& box, bool moved) const;
    [[nodiscard]] bool LevelAround(int sample) const;
    [[nodiscard]] Stretch DeckChain(float from, float to) const;

    std::span<const LedgeSpan> _decks;
    std::span<const TrackSample> _samples;
};
}
