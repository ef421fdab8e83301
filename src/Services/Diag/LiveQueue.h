#pragma once

#include <cstddef>
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>
#include <string_view>

namespace Tornik::Services::Diag
{
// Who sends the live log: the same for a whole run, but for the build, which the menu knows first.
struct LiveSource
{
    std::string Session;
    std::string Build;
    std::string Device;
};

// What the live log still has to send. When there is too much the oldest goes, and the next batch says how much. From
// any thread.
class LiveQueue
{
public:
    static constexpr int MostText = 400;           // UTF-16 units of an event
    static constexpr std::size_t MostEvents = 250; // of a batch
    static constexpr std::size_t MostBytes = 40'960;
    static constexpr std::string_view Lost = "kayip";

    explicit LiveQueue(std::size_t capacity) : _capacity(capacity) {}

    void Add(std::int64_t unixMs, std::string_view kind, std::string_view text);
    void SetCapacity(std::size_t capacity);
    void Clear();
    [[nodiscard]] std::size_t Count() const;

    // Takes the oldest events out, as one JSON object; empty when there are none. `number`: of the batch.
    [[nodiscard]] std::string TakeBatch(const LiveSource& source, std::int32_t number);

private:
    struct Event
    {
        std::int64_t UnixMs = 0;
        std::string Kind;
        std::string Text;
    };
    void LetGo(); // of what doesn't fit
    [[nodiscard]] static std::string ToJson(const Event& event);

    mutable std::mutex _mutex;
    std::size_t _capacity;
    std::deque<Event> _events;
    std::int32_t _lost = 0;
    std::int64_t _lostSince = 0; // Unix ms of the first of them
};
}
