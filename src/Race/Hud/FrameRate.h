#pragma once

#include <cstdint>

namespace Tornik::Ui
{
class Element;
class Label;
}

namespace Tornik::Race
{
// How fast the game runs, for development builds.
class FrameRate
{
public:
    explicit FrameRate(Ui::Element& root); // the race's document, which outlives it

    void Update(); // every frame

private:
    Ui::Label* _label;
    float _seconds = 0; // so far, as all that follow
    std::int32_t _frames = 0;
    float _cpuMs = 0;
    float _gpuMs = 0;
};
}
