#pragma once

#include <cstdint>
#include <vector>

#include "Core/Race/DeterministicRandom.h"

namespace Tornik::Services::Audio
{
// An endless, shuffled run through an album: every song once a round, none twice in a row, those that can't play left
// out.
class AlbumPlaylist
{
public:
    // The opening song comes first; -1 leaves that to chance.
    AlbumPlaylist(std::int32_t count, std::int32_t opening, std::uint32_t seed);

    std::int32_t Next(); // -1 when none can play
    std::int32_t Peek(); // what Next will return

    [[nodiscard]] bool IsFailed(std::int32_t song) const;
    void Skip(std::int32_t song); // from now on
    [[nodiscard]] bool AllFailed() const;

private:
    void Shuffle();
    void NewRound();

    std::vector<std::int32_t> _order;
    std::vector<bool> _failed; // by song
    Core::DeterministicRandom _random;
    std::size_t _position = 0; // in the order, of the next song
    std::int32_t _last = -1;
};
}
