#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Core/Meta/News/OpsRules.h"

namespace Tornik::Services::Backend
{
// What the backend says about itself: maintenance, forced updates, notices, its clock.
class IOpsService
{
public:
    virtual ~IOpsService() = default;

    [[nodiscard]] virtual const std::optional<Core::Meta::OpsState>& State() const = 0; // none until it has answered
    [[nodiscard]] virtual std::int64_t ServerNow() const = 0;                           // Unix ms
    virtual Event<>& Changed() = 0;                                                     // with every new state
    virtual void Refresh() = 0;
    virtual void RefreshIfStale() = 0;
};

// The shop that the game comes from, as the backend names it: "ios" or "android"; empty on a desktop, whose builds are
// never forced to update.
struct OpsPlatform
{
    static inline std::string Current;
};
}
