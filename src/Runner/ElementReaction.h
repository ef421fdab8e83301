#pragma once

#include <cstdint>

#include "Core/Race/Element.h"
#include "Runner/IReactionBody.h"

namespace Tornik::Runner
{
// How a runner's body takes a hit: squashed, spun, frozen, hopping, tripping, or dripping with whatever hit it. It ends
// with the stun. What has been bent springs back by itself afterwards, also while the next reaction runs.
class ElementReaction
{
public:
    enum class Kind : std::int32_t
    {
        None,
        Soak,
        Sick,
        Ice,
        Crush,
        Spin,
        Shadow,
        Metal,
        Leaves,
        Bonk,
        Ouch,
        Trip
    };
    [[nodiscard]] static Kind For(Core::Element element);

    explicit ElementReaction(IReactionBody& body) : _body(body) {}

    // Instead of the running one. Side: 1 or -1, where the hit came from. False for none, or for no time.
    bool Begin(Kind kind, float seconds, float side);
    void Step(float dt, bool isStunned);
    void Reset(); // at once, without a sound

    [[nodiscard]] Kind Active() const { return _kind; }
    [[nodiscard]] float Crush() const { return _crush.Value; }
    [[nodiscard]] float Spin() const { return _spin; }
    [[nodiscard]] float Lift() const { return _lift; }
    [[nodiscard]] float Tip() const { return _tip.Value; }

private:
    // Pulled back to 0.
    struct Spring
    {
        float Value = 0;
        float Speed = 0;
        bool IsLoose = false;

        void Let();
        void Step(float dt, float stiffness, float damping, float stillValue, float stillSpeed);
    };

    void Drive(float dt);
    void End(bool withCue);
    void SetCrush(float amount);
    void SetSpin(float degrees);
    void SetLift(float meters);
    void SetTip(float degrees);

    IReactionBody& _body;
    Kind _kind = Kind::None;
    float _time = 0; // seconds since it began
    float _end = 0;
    float _nextCue = 0;
    bool _sawStun = false;

    Spring _crush;
    Spring _tip; // degrees
    float _tipTarget = 0;
    float _spin = 0; // degrees
    float _spinTarget = 0;
    bool _isSettling = false;
    float _lift = 0;
};
}
