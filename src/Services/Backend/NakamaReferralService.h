#pragma once

#include <cstdint>
#include <memory>

#include "Base/Task.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Backend/IWalletService.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
class NakamaReferralService final : public IReferralService, public std::enable_shared_from_this<NakamaReferralService>
{
public:
    // `installTrace` tells installations apart.
    NakamaReferralService(std::shared_ptr<PlatformSession> session, std::shared_ptr<IFriendsService> friends,
                          std::string installTrace, std::shared_ptr<IWalletService> wallet);

    [[nodiscard]] const std::optional<InviteState>& State() const override { return _state; }
    [[nodiscard]] bool Failed() const override { return _failed; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override;
    void Enter(std::string code, std::string pickedId, std::function<void(InviteEnterReply)> done) override;
    std::vector<InviteNews> TakeNews() override;
    [[nodiscard]] bool HasNews() const override;

    void OnAccount(const std::string& userId); // empty: signed out

private:
    void OnWalletChanged();
    Task<> Get();
    Task<> Fetch();
    [[nodiscard]] InviteEnterReply Entered(const CallReply& call);
    void NoReply();

    const std::shared_ptr<PlatformSession> _session;
    const std::shared_ptr<IFriendsService> _friends;
    const std::string _installTrace;
    const std::shared_ptr<IWalletService> _wallet; // told to fetch what the backend has just paid

    std::string _user; // whose state it is
    std::optional<InviteState> _state;
    bool _failed = false;
    bool _busy = false;
    bool _again = false;
    bool _afterAdopt = false;    // has asked again since the backend knows the wallet
    std::int64_t _shownUpTo = 0; // Unix ms of the newest news that were taken
    std::int64_t _ack = 0;       // and that the backend is told of
    Event<> _changed;
    Subscription _walletChanged;
};
}
