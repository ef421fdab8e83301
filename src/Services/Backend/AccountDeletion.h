#pragma once

#include <cstdint>

#include "Base/Task.h"

namespace Tornik::Services::Backend
{
// Deletes the account and all that the device holds of it. The game then begins anew, as on a first launch.
struct AccountDeletion
{
    static constexpr double QuietTimeoutSeconds = 15;

    enum class Result : std::int32_t
    {
        Deleted = 0,
        Offline = 1,
        Failed = 2 // and nothing is lost
    };

    static inline bool Running = false; // meanwhile nothing synchronises

    static Task<Result> RunAsync();
};
}
