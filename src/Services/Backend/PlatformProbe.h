#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Base/Task.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Whether the backend still holds something, to check that a deletion was one. None without an answer.
struct PlatformProbe
{
    static Task<std::optional<bool>> UserExists(std::shared_ptr<PlatformSession> session, std::string userId);
    static Task<std::optional<bool>> ObjectExists(std::shared_ptr<PlatformSession> session, std::string collection,
                                                  std::string key, std::string userId);
};
}
