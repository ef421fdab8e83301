#pragma once

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "Services/Diag/LiveSender.h"

namespace Tornik::Services::Diag
{
// The live log: what is added leaves within a second, for as long as the backend wants it. Until that is known the last
// lines are kept. From any thread; Turn and SetTarget from one.
class LiveStream
{
public:
    static constexpr std::size_t CapacityBefore = 600;
    static constexpr std::size_t Capacity = 3000;

    explicit LiveStream(std::string device);

    void Add(std::string_view kind, std::string_view text);
    void Wake(); // sends what there is at once

    void Turn(bool isOn); // off: nothing of what was added so far is sent any more
    [[nodiscard]] bool IsOn() const { return _isOn; }
    [[nodiscard]] bool IsCollecting() const { return _isCollecting; }
    [[nodiscard]] bool TakeRefusal() { return _isRefused.exchange(false); }

    void End(); // as off, and for good: once this returns nothing is under way either

    void SetTarget(std::string url, std::string token); // each time that it was turned on
    [[nodiscard]] std::string RefusedToken();           // the last one; empty if all were taken
    void SetBuild(std::string build);
    [[nodiscard]] const std::string& SessionId() const { return _session; }

private:
    void Send(const std::stop_token& stop);
    void Fail(std::string_view what); // for the rest of the run

    const std::string _session;
    LiveQueue _queue{CapacityBefore};
    std::atomic<bool> _isOn = false;
    std::atomic<bool> _isCollecting = true;
    std::atomic<bool> _isRefused = false;
    std::atomic<bool> _hasFailed = false;
    bool _hasEnded = false;

    std::mutex _mutex; // of the three below
    LiveSender::Target _target;
    std::string _refusedToken;
    bool _isWoken = false;
    std::condition_variable_any _changed;
    std::jthread _thread; // from the first time that it is on; ends before all it uses
};
}
