#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Core/Social/InviteState.h"

namespace Tornik::Services::Backend
{
using Core::Social::InviteEnterReply;
using Core::Social::InviteNews;
using Core::Social::InviteState;

// Bringing friends into the game.
class IReferralService
{
public:
    virtual ~IReferralService() = default;
    [[nodiscard]] virtual const std::optional<InviteState>& State() const = 0;
    [[nodiscard]] virtual bool Failed() const = 0; // nothing is known, and nobody answered
    virtual Event<>& Changed() = 0;
    virtual void Refresh() = 0;
    // `pickedId` chooses between several players with the same code; empty for none.
    virtual void Enter(std::string code, std::string pickedId, std::function<void(InviteEnterReply)> done) = 0;
    virtual std::vector<InviteNews> TakeNews() = 0; // each once
    [[nodiscard]] virtual bool HasNews() const = 0;
};
}
