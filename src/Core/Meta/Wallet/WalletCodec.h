#pragma once

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Wallet/PendingClaim.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// What the backend made of a batch of claims. Those it doesn't mention stay as they were.
struct ClaimReply
{
    std::optional<WalletState> State;        // after the claims
    std::set<std::string> Resolved;          // ids: paid, paid before, or refused for good
    std::map<std::string, std::string> Held; // why by id: to be sent again later
    std::vector<std::string> Refused;        // "id why", for the log
};

struct BuyReply
{
    std::optional<WalletState> State; // after the purchase
    bool Ok = false;
    std::string Why; // it was refused
};

// The wallet's messages to the backend and back. Text that makes no sense reads as an empty reply.
namespace WalletCodec
{
[[nodiscard]] std::optional<WalletState> State(const MiniJson::Value& raw);
[[nodiscard]] std::optional<WalletState> ParseState(std::string_view json);
[[nodiscard]] ClaimReply ParseClaimReply(std::string_view json);
[[nodiscard]] BuyReply ParseBuyReply(std::string_view json);
[[nodiscard]] bool Final(std::string_view why); // no use in sending the claim again

[[nodiscard]] std::string ClaimsJson(std::span<const PendingClaim> batch);
[[nodiscard]] std::string AdoptJson(const MetaState& state);
}
}
