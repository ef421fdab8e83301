#pragma once

#include <cstdint>

namespace Tornik::Runner
{
// Where an idle head looks: now and then to one side, and back. The same for the same seed.
class HeadLook
{
public:
    explicit HeadLook(std::uint32_t seed) : _random(seed | 1) {}

    [[nodiscard]] float Tick(double time); // degrees; goes on with the plan
    [[nodiscard]] float Evaluate(double time) const;

private:
    [[nodiscard]] float Between(float a, float b);

    std::uint32_t _random; // never 0
    float _from = 0;       // degrees
    float _to = 0;
    double _startedAt = 0;
    double _nextAt = -1; // below 0 before the first tick
};
}
