#pragma once

#include <cstdint>
#include <string>

#include "Base/Task.h"

namespace Tornik::Services::Backend
{
enum class TelemetryKind : std::int32_t
{
    Perf = 0,
    Diag = 1
};

// Takes to the backend what the device noted about itself.
class ITelemetryTransport
{
public:
    virtual ~ITelemetryTransport() = default;

    // `batch` is JSON. The status as of a remote call: 200 when it was taken.
    virtual Task<std::int32_t> Upload(TelemetryKind kind, std::string batch) = 0;
    virtual Task<std::string> DeviceTable() = 0; // JSON; empty when it can't be had
};
}
