#include "Services/Audio/AlbumPlaylist.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Tornik::Services::Audio
{
AlbumPlaylist::AlbumPlaylist(std::int32_t count, std::int32_t opening, std::uint32_t seed)
    : _order(static_cast<std::size_t>(std::max(count, 0))), _failed(_order.size()), _random(std::max(seed, 1u))
{
    std::iota(_order.begin(), _order.end(), 0);
    Shuffle();
    if (const auto found = std::ranges::find(_order, opening); found != _order.end())
        std::iter_swap(found, _order.begin());
}

void AlbumPlaylist::Shuffle()
{
    for (std::size_t last = _order.size(); last-- > 1;)
        std::swap(_order[last], _order[_random.NextUInt() % (last + 1)]);
}

// The song that has just played doesn't begin the next round as long as another one can.
void AlbumPlaylist::NewRound()
{
    _position = 0;
    Shuffle();
    std::vector<std::size_t> playable;
    for (std::size_t i = 0; i < _order.size(); ++i)
        if (!IsFailed(_order[i]))
            playable.push_back(i);
    if (playable.size() > 1 && _order[playable.front()] == _last)
        std::swap(_order[playable.front()], _order[playable[1 + _random.NextUInt() % (playable.size() - 1)]]);
}

std::int32_t AlbumPlaylist::Peek()
{
    if (AllFailed())
        return -1;
    while (true)
    {
        for (; _position < _order.size(); ++_position)
            if (!IsFailed(_order[_position]))
                return _order[_position];
        NewRound();
    }
}

std::int32_t AlbumPlaylist::Next()
{
    _last = Peek();
    ++_position;
    return _last;
}

bool AlbumPlaylist::IsFailed(std::int32_t song) const
{
    return static_cast<std::size_t>(song) < _failed.size() && _failed[static_cast<std::size_t>(song)];
}

void AlbumPlaylist::Skip(std::int32_t song)
{
    if (static_cast<std::size_t>(song) < _failed.size())
        _failed[static_cast<std::size_t>(song)] = true;
}

bool AlbumPlaylist::AllFailed() const
{
    return std::ranges::find(_failed, false) == _failed.end();
}
}
