#pragma once

#include <cstdint>
#include <utility>

namespace Tornik::Race
{
// The player's place as it is worth a word: side by side it changes many times a second, so a new one has to hold.
class HeldPlace
{
public:
    // The place before when a new one has held; 0 while there's nothing to tell.
    std::int32_t Update(std::int32_t place, float seconds)
    {
        constexpr float Hold = 0.5f; // seconds
        _since = std::exchange(_now, place) == place ? _since + seconds : 0;
        if (_told == 0)
            _told = place;
        return _since >= Hold && _told != place ? std::exchange(_told, place) : 0;
    }

private:
    std::int32_t _now = 0;
    std::int32_t _told = 0;
    float _since = 0; // seconds
};
}
