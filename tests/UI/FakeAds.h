#pragma once

#include "Services/Ads/IAdsService.h"

namespace Tornik::UI
{
// Every ad that is asked for is shown, and comes out as the test says.
struct FakeAds final : Services::IAdsService
{
    Services::AdOutcome Outcome = Services::AdOutcome::Paid;
    std::string Reference; // of the last one

    [[nodiscard]] bool Offered() const override { return true; }
    [[nodiscard]] bool Available() const override { return true; }
    [[nodiscard]] bool Busy() const override { return false; }
    [[nodiscard]] const std::optional<Core::Meta::AdView>& View() const override { return _view; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override {}
    [[nodiscard]] bool CanWatch(Services::AdKind, const std::string&) const override { return true; }
    [[nodiscard]] std::int32_t Left(Services::AdKind) const override { return 3; }
    void Watch(Services::AdKind kind, std::string reference, std::function<void(Services::AdReward)> done) override
    {
        Reference = std::move(reference);
        done({kind, Outcome, Outcome == Services::AdOutcome::Paid ? 50 : 0, 0});
    }

private:
    std::optional<Core::Meta::AdView> _view;
    Event<> _changed;
};
}
