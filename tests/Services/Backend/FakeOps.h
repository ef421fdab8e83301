#pragma once

#include "Base/Dates.h"
#include "Services/Backend/IOpsService.h"

namespace Tornik::Tests
{
// Knows of updates, pauses and the time what the test says.
class FakeOps final : public Services::Backend::IOpsService
{
public:
    std::optional<Core::Meta::OpsState> Known;
    std::int64_t ClockOffMs = 0; // against the machine's

    [[nodiscard]] const std::optional<Core::Meta::OpsState>& State() const override { return Known; }
    [[nodiscard]] std::int64_t ServerNow() const override { return Dates::NowMs() + ClockOffMs; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override {}
    void RefreshIfStale() override {}

private:
    Event<> _changed;
};
}
