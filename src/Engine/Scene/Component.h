#pragma once

#include <cstdint>
#include <memory>

#include "Engine/Waits.h"

namespace Tornik
{
class Object;

// A piece of behaviour or looks on an object. Override what is needed, publicly: a hook that isn't overridden costs
// nothing.
//
// Created runs inside the call that adds it, Enabled when it and its object are active, Started once before its first
// Frame. Destroying takes effect at the end of the frame; from the call on nothing is called any more but Disabled and
// Destroyed.
class Component
{
public:
    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;
    virtual ~Component() = default;

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Started() {}
    virtual void FixedStep() {}
    virtual void Frame() {}
    virtual void LateFrame() {} // animators have posed their bones, nothing is drawn yet
    virtual void Disabled() {}
    virtual void Destroyed() {}

    // Among the components of a frame lower ones come first, equal ones in the order of their creation.
    [[nodiscard]] virtual int Order() const { return 0; }

    [[nodiscard]] Object& Owner() const { return *_owner; }
    [[nodiscard]] bool IsEnabled() const { return _isEnabled; } // its own switch
    void SetEnabled(bool enabled);
    [[nodiscard]] bool IsRunning() const { return _isRunning; } // enabled on an object that is active, parents included
    void Destroy();
    [[nodiscard]] bool IsDestroyed() const { return _isDestroyed; }

    // What makes Ref<Component> work: reads as gone from Destroy on.
    [[nodiscard]] std::weak_ptr<const void> weak_from_this() const { return _alive; }

protected:
    // For coroutines of the component: co_await GameSeconds(1, Waits) ends with it.
    WaitOwner Waits;

private:
    friend class Object;
    friend class SceneLoop;

    enum Hook : std::uint8_t
    {
        StartHook = 1,
        FixedHook = 2,
        FrameHook = 4,
        LateHook = 8
    };

    void UpdateRunning();

    Object* _owner = nullptr;
    std::shared_ptr<const void> _alive = std::make_shared<char>();
    std::uint64_t _number = 0; // of its creation
    std::uint8_t _hooks = 0;
    bool _isEnabled = true;
    bool _isRunning = false;
    bool _hasStarted = false;
    bool _isDestroyed = false;
    bool _isGone = false; // Destroyed was called
};
}
