#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Cups/EliteCodec.h"

namespace Tornik::Services::Backend
{
// The list of the best players of a window of days. Answers as those of the cup service.
class IEliteService
{
public:
    using List = std::optional<std::vector<Core::Meta::EliteEntry>>;

    virtual ~IEliteService() = default;

    virtual void Publish(std::int32_t window, std::string nick, std::int32_t element, std::int32_t rating,
                         std::function<void(bool)> done) = 0;
    virtual void Remove(std::int32_t window, std::function<void(bool)> done) = 0;
    virtual void Top(std::int32_t window, std::function<void(List)> done) = 0; // the best first
};
}
