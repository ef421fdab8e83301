/*
 * Logs errors that nobody awaited, and passes a gate on in the order of asking: Leave completes
 * the source that the oldest Enter awaits.
 */
#include "Base/Task.h"

#include "Base/Log.h"

namespace Tornik
{
void Tasks::LogUnobserved(std::exception_ptr error)
{
    try
    {
        std::rethrow_exception(error);
    }
    catch (const std::exception& e)
    {
        Log::Exception(std::string("Unobserved: ") + e.what());
    }
    catch (...)
    {
        Log::Exception("Unobserved: an error without a text");
    }
}

Task<TaskGate::Turn> TaskGate::Enter()
{
    if (_taken)
    {
        const TaskSource<> turn;
        _waiting.push_back(turn);
        co_await turn.GetTask();
    }
    _taken = true;
    co_return Turn(this);
}

void TaskGate::Leave()
{
    if (_waiting.empty())
    {
        _taken = false;
        return;
    }
    // Taken off the list first: Complete resumes the waiter at once, which may come back here.
    const auto next = _waiting.front();
    _waiting.erase(_waiting.begin());
    next.Complete();
}
}
