#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Cups/CupGroups.h"
#include "Core/Meta/Cups/CupLiveCodec.h"

namespace Tornik::Services::Backend
{
// The groups of the weekly cup on the backend. Every answer comes once at most, on the main thread, and may come before
// the call returns.
class ICupService
{
public:
    // None: the board can't be had now. Empty: the backend knows no such group.
    using Rows = std::optional<std::vector<Core::Meta::CupEntry>>;

    virtual ~ICupService() = default;

    // The player's group of that week and league; -1 without one.
    virtual void Join(std::int32_t week, std::int32_t league, std::function<void(std::int32_t)> done) = 0;
    virtual void Submit(std::int32_t week, std::int32_t league, std::int32_t group, std::string nick,
                        std::int32_t element, std::int32_t ticks, std::function<void(bool)> done) = 0;
    virtual void Board(std::int32_t week, std::int32_t league, std::int32_t group,
                       std::function<void(Rows)> done) = 0; // the best first
    virtual void Live(std::function<void(std::optional<Core::Meta::CupLiveView>)> done) = 0;
};
}
