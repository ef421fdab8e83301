#pragma once

#include <cstdint>
#include <string>

#include "Base/Event.h"
#include "Base/Task.h"

namespace Tornik::Services::Backend
{
// One save as the backend keeps it.
struct CloudSaveRecord
{
    std::string Data; // the state as JSON
    std::int64_t Rev = -1;
    std::int32_t Schema = 0;
    std::string Device;         // the model that wrote it
    std::int64_t SavedAtMs = 0; // 0 when unknown
};

struct CloudSaveRead
{
    bool Ok = false; // the backend answered
    bool Exists = false;
    CloudSaveRecord Record;
    std::string Version; // for a conditional write; "*" when there is none yet
};

enum class CloudSaveWrite : std::int32_t
{
    Ok = 0,
    Conflict = 1,
    Failed = 2
};

// The one save that an account has in the cloud.
class ICloudSaveStore
{
public:
    virtual ~ICloudSaveStore() = default;

    [[nodiscard]] virtual std::string AccountId() const = 0; // empty without one
    virtual Event<>& AccountChanged() = 0;
    virtual Task<CloudSaveRead> Read() = 0; // signs in when need be, so that there is an account afterwards
    // Only when the save in the cloud is still the one with that version.
    virtual Task<CloudSaveWrite> Write(std::string data, std::int64_t rev, std::int32_t schema, std::string device,
                                       std::string version) = 0;
};
}
