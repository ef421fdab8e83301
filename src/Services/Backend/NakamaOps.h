#pragma once

#include <memory>

#include "Base/Task.h"
#include "Services/Backend/IOpsService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
// Asks after every sign-in, on coming back to the game, and when the backend refuses something for maintenance or for
// this build's age. Fetches the live configuration when there is a newer one.
class NakamaOps final : public IOpsService, public std::enable_shared_from_this<NakamaOps>
{
public:
    static constexpr double StaleSeconds = 60;

    explicit NakamaOps(std::shared_ptr<PlatformSession> session);

    [[nodiscard]] const std::optional<Core::Meta::OpsState>& State() const override { return _state; }
    [[nodiscard]] std::int64_t ServerNow() const override;
    Event<>& Changed() override { return _changed; }
    void Refresh() override { RefreshAsync().Forget(); }
    void RefreshIfStale() override;

private:
    Task<> RefreshAsync();
    Task<> Fetch();
    Task<> FetchConfig();

    const std::shared_ptr<PlatformSession> _session;
    std::optional<Core::Meta::OpsState> _state;
    bool _busy = false;
    bool _again = false;
    bool _isConfigDue = false;
    double _answeredAt = 0;     // seconds since the start; with a state only
    std::int64_t _offsetMs = 0; // the backend's clock minus the device's
    Event<> _changed;
    Subscription _signedIn;
    Subscription _refused;
    Subscription _pause;
};
}
