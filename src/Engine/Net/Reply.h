#pragma once

#include <exception>
#include <memory>
#include <utility>

#include "Base/MainThread.h"
#include "Base/Task.h"
#include "Engine/Net/NetError.h"

namespace Tornik
{
// The way back from another thread to whoever waits on the main one, where alone the waiting is touched. A reply that
// goes without an answer says so.
template <typename T>
class Reply
{
public:
    Reply() = default;
    Reply(Reply&&) noexcept = default;
    Reply& operator=(Reply&&) = delete;
    ~Reply()
    {
        if (_source)
            Fail(std::make_exception_ptr(NetError(NetError::Kind::Stopped, "stopped before there was an answer")));
    }

    [[nodiscard]] Task<T> GetTask() const { return _source->GetTask(); }

    template <typename... Value>
    void Complete(Value... value)
    {
        MainThread::Post([source = std::move(_source), ... value = std::move(value)] { source->Complete(value...); });
    }
    void Fail(std::exception_ptr error)
    {
        MainThread::Post([source = std::move(_source), error = std::move(error)] { source->Fail(error); });
    }

private:
    std::shared_ptr<TaskSource<T>> _source = std::make_shared<TaskSource<T>>();
};
}
