#pragma once

#include <string>

#include "Engine/Render/Renderer.h"

namespace Tornik::Runner
{
// A ring that widens, fast at first, and fades. It lies on the ground, turned a little towards the viewer.
class ExpandingRing
{
public:
    ExpandingRing() = default;
    ExpandingRing(Object& parent, const std::string& name); // which outlives it; hidden

    void Start(Color tint, float size, float seconds); // metres at its widest
    void Stop();                                       // hides it at once
    void Step(float dt);
    [[nodiscard]] Object& Thing() const { return _shape->Owner(); }

private:
    MeshRenderer* _shape = nullptr;
    Color _tint;
    float _size = 0;
    float _seconds = 1;
    float _left = 0; // seconds
};
}
