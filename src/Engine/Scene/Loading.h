#pragma once

#include <functional>
#include <future>
#include <type_traits>
#include <utility>

// A scene may take longer to build than a frame lasts. Its builder says where it can stop, and the frames go on
// meanwhile, with curtain, sound and network:
//
//     for (const Place& place : places)
//     {
//         PlantTree(place);
//         Loading::Pause();
//     }
//
// What needs neither the scene nor the graphics card can be made on another thread:
//
//     auto land = Loading::Start([profile, look] { return LandOf(*profile, *look); });
//     PlantTrees();
//     AddLand(land.Take());
namespace Tornik::Loading
{
// After every few milliseconds of work. It stops only while a scene is built, and once the frame has no time left; the
// new scene stays as it is until the builder goes on, but anything else may have changed. True when it stopped.
bool Pause();
[[nodiscard]] bool CanPause(); // a scene is built, and this is a part of it

// Runs on another thread, as soon as one is free.
void Queue(std::function<void()> work);
void Wait(const std::function<bool()>& isReady); // pauses until then

template <typename T>
class [[nodiscard]] Result
{
public:
    explicit Result(std::future<T> value) : _value(std::move(value)) {}
    // Once. Frames go on until it is there; raises what the work raised.
    T Take()
    {
        Wait([this] { return _value.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
        return _value.get();
    }

private:
    std::future<T> _value;
};

template <typename Work>
auto Start(Work work)
{
    using T = std::invoke_result_t<Work&>;
    auto task = std::make_shared<std::packaged_task<T()>>(std::move(work));
    Result<T> result(task->get_future());
    Queue([task] { (*task)(); });
    return result;
}
}
