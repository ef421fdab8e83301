#pragma once

#include <memory>
#include <string>

#include "Base/Task.h"
#include "Core/Meta/Wallet/AdConsent.h"
#include "Services/Ads/AdDevice.h"
#include "Services/Ads/IAdProvider.h"
#include "Services/Ads/IAdsBackend.h"
#include "Services/Ads/IAdsService.h"

namespace Tornik::Services
{
// Leads through an ad: the backend's ticket, the show, the backend's word on whether it pays. The wallet books what
// comes of it. Lives in a shared pointer.
class AdsService final : public IAdsService, public std::enable_shared_from_this<AdsService>
{
public:
    using RegionSource = Core::Meta::AdRegion (*)();

    AdsService(std::shared_ptr<IAdsBackend> backend, std::shared_ptr<IAdProvider> live,
               std::shared_ptr<IAdProvider> test, RegionSource region = AdDevice::Region);

    void Start(const std::string& userId); // whenever the player has signed in

    [[nodiscard]] bool Offered() const override;
    [[nodiscard]] bool Available() const override;
    [[nodiscard]] bool Busy() const override { return _isBusy; }
    [[nodiscard]] const std::optional<Core::Meta::AdView>& View() const override { return _view; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override;
    [[nodiscard]] bool CanWatch(AdKind kind, const std::string& reference) const override;
    [[nodiscard]] std::int32_t Left(AdKind kind) const override;
    void Watch(AdKind kind, std::string reference, std::function<void(AdReward)> done) override;

private:
    [[nodiscard]] bool IsTesting() const { return _view && _view->Test; }
    [[nodiscard]] IAdProvider& Provider() const { return IsTesting() ? *_test : *_live; }
    [[nodiscard]] bool IsAsking() const;  // the player hasn't answered yet
    [[nodiscard]] bool IsAllowed() const; // and agrees, where that is asked
    void StartLive();
    void Adopt(Core::Meta::AdView view);

    Task<> Load();
    Task<> Run(AdKind kind, std::string reference, std::function<void(AdReward)> done);
    Task<AdReward> Flow(AdKind kind, std::string reference);
    Task<std::optional<Core::Meta::AdStatusReply>> AwaitCredit(std::string ticket, bool isTest);

    std::shared_ptr<IAdsBackend> _backend;
    std::shared_ptr<IAdProvider> _live;
    std::shared_ptr<IAdProvider> _test;
    RegionSource _region;
    std::optional<Core::Meta::AdView> _view;
    std::string _userId; // without dashes, as ad networks want it
    bool _isBusy = false;
    bool _isLoading = false;
    Event<> _changed;
    Subscription _ready;
    Subscription _consent;
};
}
