#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Core/Net/RejoinRecord.h"

namespace Tornik::Services::Net
{
// The one file that leads back into an interrupted race. Trouble with it costs the offer to return, nothing else.
class RejoinStore
{
public:
    static void Save(Core::Net::RejoinRecord record);
    // Also one that is too old to lead back. Deletes what is damaged.
    [[nodiscard]] static std::optional<Core::Net::RejoinRecord> Load();
    static void Clear();

    [[nodiscard]] static std::string FilePath();
    [[nodiscard]] static std::int64_t NowUnix();
};
}
