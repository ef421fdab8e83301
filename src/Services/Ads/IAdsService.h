#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "Base/Event.h"
#include "Core/Meta/Wallet/AdRules.h"
#include "Core/Meta/Wallet/AdView.h"

namespace Tornik::Services
{
using Core::Meta::AdKind;

enum class AdOutcome : std::uint8_t
{
    Paid = 0,
    Pending = 1, // watched; the backend hasn't decided yet
    Refused = 2,
    Skipped = 3,
    Unavailable = 4,
    Offline = 5,
    Later = 6 // the race it doubles isn't booked yet
};

struct AdReward
{
    AdKind Kind = AdKind::Road;
    AdOutcome Outcome = AdOutcome::Unavailable;
    std::int32_t Coins = 0; // only when paid
    std::int32_t Gems = 0;

    bool operator==(const AdReward&) const = default;
};

// Ads that pay whoever watches them to the end. The backend decides about every payment.
class IAdsService
{
public:
    virtual ~IAdsService() = default;

    [[nodiscard]] virtual bool Offered() const = 0;   // to this player at all
    [[nodiscard]] virtual bool Available() const = 0; // now; the question for consent may come first
    [[nodiscard]] virtual bool Busy() const = 0;
    [[nodiscard]] virtual const std::optional<Core::Meta::AdView>& View() const = 0; // the backend's last word
    virtual Event<>& Changed() = 0;

    virtual void Refresh() = 0;
    // The reference of a doubled reward is the race's id.
    [[nodiscard]] virtual bool CanWatch(AdKind kind, const std::string& reference) const = 0;
    [[nodiscard]] virtual std::int32_t Left(AdKind kind) const = 0; // today
    virtual void Watch(AdKind kind, std::string reference, std::function<void(AdReward)> done) = 0;
};
}
