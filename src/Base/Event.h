#pragma once

#include <algorithm>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace Tornik
{
// Ends its subscription when it goes, so a handler never outlives its owner. Safe after the event itself is gone.
class [[nodiscard]] Subscription
{
public:
    Subscription() = default;
    explicit Subscription(std::weak_ptr<bool> alive) : _alive(std::move(alive)) {}
    Subscription(Subscription&& other) noexcept : _alive(std::exchange(other._alive, {})) {}
    Subscription& operator=(Subscription&& other) noexcept
    {
        if (this != &other)
        {
            End();
            _alive = std::exchange(other._alive, {});
        }
        return *this;
    }
    ~Subscription() { End(); }

    void End()
    {
        if (auto alive = _alive.lock())
            *alive = false;
        _alive.reset();
    }
    // The handler stays for as long as the event does.
    void Keep() { _alive.reset(); }

private:
    std::weak_ptr<bool> _alive;
};

// Calls its handlers in the order in which they subscribed. Handlers may subscribe and end subscriptions while the
// event is raised: a new one is first called the next time, an ended one not any more. They may even take the event
// down.
template <typename... Arguments>
class Event
{
public:
    using Handler = std::function<void(Arguments...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Subscribe(Handler handler)
    {
        LetGoOfEnded();
        auto alive = std::make_shared<bool>(true);
        _handlers.push_back(std::make_shared<Entry>(Entry{alive, std::move(handler)}));
        return Subscription(alive);
    }

    void operator()(Arguments... arguments) const
    {
        Visit([&](const Handler& handler) { handler(arguments...); });
    }
    // The same, but a handler that fails is reported and the next one still called.
    template <typename Report>
    void RaiseEach(Report&& report, Arguments... arguments) const
    {
        Visit(
            [&](const Handler& handler)
            {
                try
                {
                    handler(arguments...);
                }
                catch (const std::exception& error)
                {
                    report(error);
                }
            });
    }

    [[nodiscard]] bool HasHandlers() const
    {
        return std::any_of(_handlers.begin(), _handlers.end(), [](const auto& entry) { return *entry->Alive; });
    }

private:
    template <typename Call>
    void Visit(Call&& call) const
    {
        LetGoOfEnded();
        const auto handlers = _handlers; // from the first call on the event itself may be gone
        for (const auto& entry : handlers)
            if (*entry->Alive)
                call(entry->Call);
    }

    void LetGoOfEnded() const
    {
        std::erase_if(_handlers, [](const auto& entry) { return !*entry->Alive; });
    }

    struct Entry
    {
        std::shared_ptr<bool> Alive;
        Handler Call;
    };
    mutable std::vector<std::shared_ptr<Entry>> _handlers;
};
}
