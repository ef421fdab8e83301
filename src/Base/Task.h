#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "Base/Errors.h"
#include "Base/MainThread.h"

// Work that waits. A function returning Task<T> starts at once and runs until it awaits something that isn't there yet;
// what is there already is taken without a pause. It goes on on the main thread. Several callers may await one task.
// An error travels to whoever awaits; one that nobody awaits is logged when the task goes.
//
// A coroutine keeps references only to what outlives it: pass by value, and keep `this` alive with a shared pointer.
namespace Tornik
{
template <typename T>
class Task;

namespace Tasks
{
void LogUnobserved(std::exception_ptr error);

struct Nothing
{
};

// What a task, its promise and its awaiters share.
template <typename T>
struct State
{
    using Stored = std::conditional_t<std::is_void_v<T>, Nothing, T>;

    std::optional<Stored> Value;
    std::exception_ptr Error;
    bool Observed = false;
    std::vector<std::function<void()>> Waiting;

    ~State()
    {
        if (Error && !Observed)
            LogUnobserved(Error);
    }

    [[nodiscard]] bool IsDone() const { return Value.has_value() || Error; }

    // Nobody is left who could finish the task: those who wait go too.
    void Abandon()
    {
        if (!IsDone())
            std::exchange(Waiting, {}).clear();
    }

    void Finish() noexcept
    {
        for (auto& next : std::exchange(Waiting, {}))
        {
            try
            {
                next();
            }
            catch (...)
            {
                LogUnobserved(std::current_exception());
            }
        }
    }

    Stored& Get()
    {
        Observed = true;
        if (Error)
            std::rethrow_exception(Error);
        return *Value;
    }
};

// A coroutine that waits. When what it waits for goes without ever being finished, the coroutine goes with it.
class Waiter
{
public:
    explicit Waiter(std::coroutine_handle<> coroutine) : _coroutine(coroutine) {}
    Waiter(const Waiter&) = delete;
    Waiter& operator=(const Waiter&) = delete;
    ~Waiter()
    {
        if (_coroutine)
            _coroutine.destroy();
    }
    void Resume() { std::exchange(_coroutine, nullptr).resume(); }

private:
    std::coroutine_handle<> _coroutine;
};

template <typename T>
struct PromiseBase
{
    std::shared_ptr<State<T>> Shared = std::make_shared<State<T>>();

    ~PromiseBase() { Shared->Abandon(); }

    // Those who wait go on after the coroutine's own variables are gone, so that a gate it held is free again.
    struct Ending
    {
        std::shared_ptr<State<T>> Shared;

        bool await_ready() noexcept
        {
            Shared->Finish();
            return true;
        }
        void await_suspend(std::coroutine_handle<>) noexcept {}
        void await_resume() noexcept {}
    };

    std::suspend_never initial_suspend() noexcept { return {}; }
    Ending final_suspend() noexcept { return {Shared}; }
    void unhandled_exception()
    {
        Shared->Value.reset();
        Shared->Error = std::current_exception();
    }
};

template <typename T>
struct Promise : PromiseBase<T>
{
    Task<T> get_return_object() { return Task<T>(this->Shared); }
    template <typename U>
    void return_value(U&& value)
    {
        this->Shared->Value.emplace(std::forward<U>(value));
    }
};

template <>
struct Promise<void> : PromiseBase<void>
{
    Task<void> get_return_object();
    void return_void() { Shared->Value.emplace(); }
};
}

template <typename T = void>
class [[nodiscard]] Task
{
public:
    using promise_type = Tasks::Promise<T>;

    explicit Task(std::shared_ptr<Tasks::State<T>> state) : _state(std::move(state)) {}

    [[nodiscard]] bool IsDone() const { return _state->IsDone(); }
    [[nodiscard]] bool HasFailed() const { return _state->Error != nullptr; }
    // Of a finished task; raises its error.
    decltype(auto) Result() const
    {
        if (!IsDone())
            throw InvalidOperationError("the task is not finished");
        if constexpr (std::is_void_v<T>)
            _state->Get();
        else
            return static_cast<const T&>(_state->Get());
    }

    // Starts and goes on by itself; its error is logged.
    void Forget() const {}

    // Calls back once, at once when the task is finished already.
    void Then(std::function<void()> next) const
    {
        if (IsDone())
            next();
        else
            _state->Waiting.push_back(std::move(next));
    }

    bool await_ready() const { return _state->IsDone(); }
    void await_suspend(std::coroutine_handle<> waiting) const
    {
        auto waiter = std::make_shared<Tasks::Waiter>(waiting);
        _state->Waiting.push_back([waiter] { waiter->Resume(); });
    }
    T await_resume() const
    {
        if constexpr (std::is_void_v<T>)
            _state->Get();
        else if constexpr (std::is_copy_constructible_v<T>)
            return _state->Get();
        else
            return std::move(_state->Get()); // has one awaiter
    }

private:
    std::shared_ptr<Tasks::State<T>> _state;
};

inline Task<void> Tasks::Promise<void>::get_return_object()
{
    return Task<void>(Shared);
}

// The other end of a task that isn't a coroutine: whoever holds it finishes the task, once, on the main thread. Copies
// share the task; when the last of them goes, so does whoever still waits. From another thread, finish inside
// MainThread::Post.
template <typename T = void>
class TaskSource
{
public:
    [[nodiscard]] Task<T> GetTask() const { return Task<T>(_state); }
    [[nodiscard]] bool IsDone() const { return _state->IsDone(); }

    // A second call, whatever the first was, does nothing and returns false.
    template <typename... U>
    bool Complete(U&&... value) const
    {
        if (_state->IsDone())
            return false;
        _state->Value.emplace(std::forward<U>(value)...);
        const auto keep = _state;
        keep->Finish();
        return true;
    }
    bool Fail(std::exception_ptr error) const
    {
        if (_state->IsDone())
            return false;
        _state->Error = std::move(error);
        const auto keep = _state;
        keep->Finish();
        return true;
    }

private:
    std::shared_ptr<Tasks::State<T>> _state = std::make_shared<Tasks::State<T>>();
    std::shared_ptr<void> _last = {nullptr, [state = _state](void*) { state->Abandon(); }};
};

// One holder at a time, in the order of asking: `auto turn = co_await gate.Enter();`
class TaskGate
{
public:
    class [[nodiscard]] Turn
    {
    public:
        explicit Turn(TaskGate* gate) : _gate(gate) {}
        Turn(Turn&& other) noexcept : _gate(std::exchange(other._gate, nullptr)) {}
        Turn& operator=(Turn&&) = delete;
        ~Turn()
        {
            if (_gate)
                _gate->Leave();
        }

    private:
        TaskGate* _gate;
    };

    Task<Turn> Enter();

private:
    void Leave();

    bool _taken = false;
    std::vector<TaskSource<>> _waiting;
};
}
