#pragma once

#include "Services/Backend/IReferralService.h"

namespace Tornik::UI
{
// Answers when the test says so.
class FakeReferral final : public Services::Backend::IReferralService
{
public:
    std::optional<Core::Social::InviteState> Known;
    bool HasFailed = false;
    int Refreshes = 0;
    std::vector<std::string> Entered; // codes, with who was picked
    std::function<void(Core::Social::InviteEnterReply)> Reply;

    [[nodiscard]] const std::optional<Core::Social::InviteState>& State() const override { return Known; }
    [[nodiscard]] bool Failed() const override { return HasFailed; }
    Event<>& Changed() override { return _changed; }
    void Refresh() override { ++Refreshes; }
    void Enter(std::string code, std::string picked, std::function<void(Core::Social::InviteEnterReply)> done) override
    {
        Entered.push_back(code + " " + picked);
        Reply = std::move(done);
    }
    std::vector<Core::Social::InviteNews> TakeNews() override { return {}; }
    [[nodiscard]] bool HasNews() const override { return false; }

private:
    Event<> _changed;
};
}
