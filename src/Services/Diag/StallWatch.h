#pragma once

#include <cstdint>

namespace Tornik::Services::Diag
{
// Tells from the main thread's heartbeats when it stands still and when it goes on. For one thread, which isn't the
// main one; all times are milliseconds of one clock.
class StallWatch
{
public:
    enum class Event : std::uint8_t
    {
        None,
        Started,
        Progress, // it still stands; once for each step
        Ended,
        Paused // the game went to the background, where nobody waits for it
    };
    struct Sign
    {
        Event Is = Event::None;
        std::int64_t Ms = 0; // so long has it stood
    };

    StallWatch(std::int64_t threshold, std::int64_t step) : _threshold(threshold), _step(step) {}

    [[nodiscard]] Sign Check(std::int64_t now, std::int64_t lastBeat, bool isForeground)
    {
        const std::int64_t stood = now - lastBeat;
        if (!_isStalled)
        {
            if (!isForeground || stood < _threshold)
                return {};
            _isStalled = true;
            _beat = lastBeat;
            _told = now;
            return {Event::Started, stood};
        }
        if (!isForeground || lastBeat != _beat)
        {
            _isStalled = false;
            return isForeground ? Sign{Event::Ended, lastBeat - _beat} : Sign{Event::Paused, stood};
        }
        if (now - _told < _step)
            return {};
        _told = now;
        return {Event::Progress, stood};
    }
    void Reset() { _isStalled = false; }

private:
    const std::int64_t _threshold;
    const std::int64_t _step;
    bool _isStalled = false;
    std::int64_t _beat = 0; // the last one before it
    std::int64_t _told = 0;
};

// The same for a hang that is worth a report. It ends with a heartbeat alone.
class HangWatch
{
public:
    static constexpr std::int64_t ThresholdMs = 5000;

    [[nodiscard]] StallWatch::Sign Check(std::int64_t now, std::int64_t lastBeat, bool isForeground)
    {
        if (_isHanging)
        {
            if (lastBeat == _beat)
                return {};
            _isHanging = false;
            return {StallWatch::Event::Ended, lastBeat - _beat};
        }
        if (!isForeground || now - lastBeat < ThresholdMs)
            return {};
        _isHanging = true;
        _beat = lastBeat;
        return {StallWatch::Event::Started, now - lastBeat};
    }
    [[nodiscard]] bool IsHanging() const { return _isHanging; }

private:
    bool _isHanging = false;
    std::int64_t _beat = 0;
};
}
