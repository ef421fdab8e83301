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

namespace Tornik
{
namespace
{
constexpr std::size_t StackSize = 8 << 20; // bytes, as the main thread has; only what is used takes memory

SceneBuild* s_current = nullptr;

double Now()
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}

SceneBuild::SceneBuild(std::function<void()> build)
    : _build(std::move(build)), _builder(std::allocator_arg, boost::context::protected_fixedsize_stack(StackSize),
                                         [this](boost::context::fiber&& frames)
                                         {
                                             _frames = std::move(frames);
                                             try
                                             {
                                                 _build();
                                             }
                                             catch (...)
                                             {
                                                 _error = std::current_exception();
                                             }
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
    _builder = std::move(_builder).resume();
    s_current = nullptr;
    if (_error)
        std::rethrow_exception(std::exchange(_error, nullptr));
    return !_builder;
}

void SceneBuild::LeaveToFrames()
{
    _frames = std::move(_frames).resume();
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
