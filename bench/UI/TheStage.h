#pragma once

#include <functional>
#include <utility>

#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
// What the benchmarks of a file share. One application runs at a time: whoever needs another one frees the stage first.
inline std::function<void()>& EndOfStage()
{
    static auto& end = *new std::function<void()>;
    return end;
}

inline void FreeStage()
{
    if (const auto end = std::exchange(EndOfStage(), {}))
        end();
}

template <typename T>
T& TheStage()
{
    static T* stage = nullptr;
    if (!stage)
    {
        FreeStage();
        stage = new T;
        EndOfStage() = []
        {
            delete stage;
            stage = nullptr;
            Services::ServiceLocator::Clear();
        };
    }
    return *stage;
}
}
