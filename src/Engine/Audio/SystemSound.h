#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

namespace Tornik
{
// The system's loudspeakers. Sound servers take their time, go and come back, and sometimes stop answering: all talk
// with them is on a thread of its own, which tries again for as long as nothing is heard.
class SystemSound
{
public:
    using Render = std::function<void(std::span<float>)>; // on the device's own thread

    // `render` is kept for as long as the device may ask for it, which after a server that hangs is for good.
    explicit SystemSound(Render render);
    ~SystemSound();
    SystemSound(const SystemSound&) = delete;
    SystemSound& operator=(const SystemSound&) = delete;

    [[nodiscard]] bool IsOpen() const;
    void SetPaused(bool paused);
    void Lost(std::uint32_t device); // as the system reports it
    void TryNow();                   // there is another one
    // Runs while nobody else renders, if the device is closed.
    void WhileClosed(const std::function<void()>& work);

private:
    struct Shared;
    static void Run(const std::shared_ptr<Shared>& shared);

    std::shared_ptr<Shared> _shared;
};
}
