#pragma once

#include "Services/Ads/IAdProvider.h"
#include "Services/Ads/IAdsService.h"
#include "Services/Answer.h"

namespace Tornik::Services
{
// Without a backend nobody decides about rewards: no ads.
class NoAdsService : public IAdsService
{
public:
    [[nodiscard]] bool Offered() const override { return false; }
    [[nodiscard]] bool Available() const override { return false; }
    [[nodiscard]] bool Busy() const override { return false; }
    [[nodiscard]] const std::optional<Core::Meta::AdView>& View() const override { return _view; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override {}
    [[nodiscard]] bool CanWatch(AdKind, const std::string&) const override { return false; }
    [[nodiscard]] std::int32_t Left(AdKind) const override { return 0; }
    void Watch(AdKind kind, std::string, std::function<void(AdReward)> done) override
    {
        Answer(done, {.Kind = kind, .Outcome = AdOutcome::Unavailable});
    }

private:
    std::optional<Core::Meta::AdView> _view;
    Event<> _changed;
};

// Stands where an ad network would: never ready.
class NoAdProvider final : public IAdProvider
{
public:
    [[nodiscard]] bool Configured() const override { return false; }
    [[nodiscard]] bool Working() const override { return false; }
    [[nodiscard]] bool Ready() const override { return false; }
    [[nodiscard]] bool IsTest() const override { return false; }
    Event<>& ReadyChanged() override { return _readyChanged; }
    void Start(const std::string&) override {}
    void Show(Core::Meta::AdKind, const std::string&, std::function<void(AdShow)> done) override
    {
        done(AdShow::Failed);
    }

private:
    Event<> _readyChanged;
};
}
