#pragma once

#include <cstddef>
#include <string>

#include "Engine/Scene/Component.h"

namespace Tornik::Race
{
class RaceController;
}

namespace Tornik::UI
{
// Takes pictures of a whole course while somebody races it, every so many metres and where decks fork off.
class CourseStrip final : public Component
{
public:
    explicit CourseStrip(const Race::RaceController& race) : _race(race) {}

    void Frame() override;

private:
    void TakeFork(float x);
    static void Take(std::string tag, bool isLast);

    const Race::RaceController& _race;
    float _next = 0;       // metres
    double _finishAt = -1; // real time
    std::size_t _fork = 0;
    bool _isForkDecided = false;
    bool _isDone = false;
};
}
