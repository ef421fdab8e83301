#pragma once

#include <cstdint>

#include "Runner/IGagBody.h"

namespace Tornik::Runner
{
// What happens to runners in comics: blown away, struck to a skeleton and then to ash, cut in two. Then they pop back
// as if nothing had been. Between gags a burning runner gathers soot.
class RunnerGag
{
public:
    enum class Kind : std::int32_t
    {
        None,
        Blast,
        Zap,
        Slice
    };

    explicit RunnerGag(IGagBody& body) : _body(body) {}

    // Instead of the running one; false for no time.
    bool Blast(float seconds);
    bool Zap(float seconds);
    bool Slice(float seconds);
    void Burn(bool on) { _isBurning = on; }
    void Step(float dt, bool isStunned);
    void Reset(); // at once, without a sound

    [[nodiscard]] Kind Active() const { return _kind; }
    [[nodiscard]] bool Hidden() const { return _isHidden; }
    [[nodiscard]] bool SkeletonOn() const { return _hasSkeleton; }
    [[nodiscard]] float Soot() const { return _soot; }

private:
    bool Begin(Kind kind, float seconds);
    void Finish();
    void StepSoot(float dt);
    void Hide(bool on);
    void Skeleton(bool on);
    void Unslice();
    void SetSoot(float body, float face);

    IGagBody& _body;
    Kind _kind = Kind::None;
    float _time = 0; // seconds since it began
    float _end = 0;
    float _soot = 0; // between gags
    bool _isHidden = false;
    bool _hasSkeleton = false;
    bool _isSliced = false;
    bool _isBurning = false;
    bool _isSootShown = false;
    bool _sawStun = false;
};
}
