#pragma once

#include <functional>
#include <optional>
#include <type_traits>
#include <utility>

#include "Engine/Waits.h"

namespace Tornik::Services
{
// For those who may not care to hear.
template <typename... T>
void Answer(const std::function<void(T...)>& done, std::type_identity_t<T>... values)
{
    if (done)
        done(std::move(values)...);
}

constexpr double AnswerPatience = 30; // seconds

// What a service answers through the callback that `ask` is given; none when it takes too long. Whatever comes later,
// or again, is ignored.
template <typename T, typename Ask>
[[nodiscard]] Task<std::optional<T>> AnswerTo(Ask&& ask, double patience = AnswerPatience)
{
    const TaskSource<std::optional<T>> answer;
    RealSeconds(patience).Then([answer] { answer.Complete(std::nullopt); });
    std::forward<Ask>(ask)([answer](T value) { answer.Complete(std::move(value)); });
    return answer.GetTask();
}
}
