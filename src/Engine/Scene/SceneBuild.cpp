#include "Engine/Scene/SceneBuild.h"

#include <algorithm>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/context/protected_fixedsize_stack.hpp>
#include <chrono>
#include <limits>
#include <thread>

#include "Engine/Scene/Loading.h"
#include "Engine/Scene/SceneLoop.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

namespace Tornik
{
namespace
{
constexpr std::size_t StackSize = 8 << 20; // bytes, as the main thread has; only what is used takes memory

SceneBuild* s_current = nullptr;

// One of the two stacks that the main thread is on in turn. The address sanitizer wants to hear of each change, and
// takes what lies on an unknown stack for an overflow. Without the sanitizer nothing of it is left.
class Stack
{
public:
    Stack() = default;
    Stack(const void* lowest, std::size_t size) : _lowest(lowest), _size(size) {}

    // Right before the change and right after it.
    void LeaveFor([[maybe_unused]] const Stack& next, [[maybe_unused]] bool isForGood = false)
    {
#ifdef __SANITIZE_ADDRESS__
        __sanitizer_start_switch_fiber(isForGood ? nullptr : &_state, next._lowest, next._size);
#endif
    }
    void ArriveFrom([[maybe_unused]] Stack& last)
    {
#ifdef __SANITIZE_ADDRESS__
        __sanitizer_finish_switch_fiber(_state, &last._lowest, &last._size);
        _state = nullptr;
#endif
    }

private:
    const void* _lowest = nullptr;
    std::size_t _size = 0;
    void* _state = nullptr; // the sanitizer's, while the program is elsewhere
};
Stack s_frames;
Stack s_builder;

// Tells where the builder's stack lies.
class NotedStack : public boost::context::protected_fixedsize_stack
{
public:
    using basic_protected_fixedsize_stack::basic_protected_fixedsize_stack;
    boost::context::stack_context allocate()
    {
        const auto made = basic_protected_fixedsize_stack::allocate();
        s_builder = Stack(static_cast<const char*>(made.sp) - made.size, made.size);
        return made;
    }
};

double Now()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}

SceneBuild::SceneBuild(std::function<void()> build)
    : _build(std::move(build)), _builder(std::allocator_arg, NotedStack(StackSize),
                                         [this](boost::context::fiber&& frames)
                                         {
                                             s_builder.ArriveFrom(s_frames);
                                             _frames = std::move(frames);
                                             try
                                             {
                                                 _build();
                                             }
                                             catch (...)
                                             {
                                                 _error = std::current_exception();
                                             }
                                             s_builder.LeaveFor(s_frames, true);
                                             return std::move(_frames);
                                         })
{
}

SceneBuild::~SceneBuild()
{
    if (_builder)
        SceneLoop::Guard([this] { GoOn(std::numeric_limits<double>::infinity()); });
}

bool SceneBuild::HasTime() const
{
    return Now() < _end;
}

bool SceneBuild::GoOn(double seconds)
{
    _end = Now() + seconds;
    s_current = this;
    s_frames.LeaveFor(s_builder);
    _builder = std::move(_builder).resume();
    s_frames.ArriveFrom(s_builder);
    s_current = nullptr;
    if (_error)
        std::rethrow_exception(std::exchange(_error, nullptr));
    return !_builder;
}

void SceneBuild::LeaveToFrames()
{
    s_builder.LeaveFor(s_frames);
    _frames = std::move(_frames).resume();
    s_builder.ArriveFrom(s_frames);
}

bool Loading::Pause()
{
    // The frames have errors of their own to handle, and the language keeps one list of them for both.
    if (!s_current || s_current->HasTime() || std::current_exception() || std::uncaught_exceptions() > 0)
        return false;
    s_current->LeaveToFrames();
    return true;
}

bool Loading::CanPause()
{
    return s_current != nullptr;
}

void Loading::Queue(std::function<void()> work)
{
    static boost::asio::thread_pool pool(std::clamp(std::thread::hardware_concurrency(), 2U, 5U) - 1);
    boost::asio::post(pool, std::move(work));
}

void Loading::Wait(const std::function<bool()>& isReady)
{
    for (; !isReady(); Pause())
        std::this_thread::sleep_for(std::chrono::microseconds(100));
}
}
