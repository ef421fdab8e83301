#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Dates.h"
#include "Core/Meta/Wallet/PendingClaim.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
struct MetaState;

// The backend owns the player's money; the device predicts it. Every earning shows at once and is queued as claims
// until the backend confirms them; league and live-cup payouts come without a claim and are only predicted. Once
// synced, the balances shown are always the backend's last ones and all that is pending.
namespace WalletSync
{
constexpr std::int32_t BatchMax = 50;
using Dates::DayMs;
constexpr std::int64_t RetryMs = 21'600'000;
constexpr std::int64_t HoldMaxMs = 108'000'000; // a longer hold comes from a clock that was moved back
constexpr std::int32_t StreamLength = 16;
constexpr std::int64_t ClaimMaxCoins = 50'000;
constexpr std::int64_t ClaimMaxGems = 300;
constexpr std::int32_t ChunksMax = 20; // claims of one earning; the last takes what is left
constexpr std::int64_t LeagueMaxAgeMs = 900'000;

struct Balances
{
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::vector<std::string> Items;
};

[[nodiscard]] bool Synced(const MetaState& state);
void Unsync(MetaState& state); // the backend doesn't know the wallet any more

// Queues what was earned; the caller has added it to the balances. False when there is nothing to queue.
bool Earn(MetaState& state, std::string_view kind, std::int64_t coins, std::int64_t gems, std::string_view item,
          std::string_view reference);
[[nodiscard]] std::string NextId(MetaState& state);
[[nodiscard]] bool ValidStream(std::string_view stream);

[[nodiscard]] bool Waiting(const PendingClaim& claim, std::int64_t nowMs);
[[nodiscard]] std::vector<PendingClaim> NextBatch(const MetaState& state, std::int64_t nowMs);
[[nodiscard]] bool HasSendable(const MetaState& state, std::int64_t nowMs);
[[nodiscard]] bool HasPending(const MetaState& state, std::string_view kind);

// The backend's answer: first Hold (why by claim), then Reconcile with the claims that are done.
void Hold(MetaState& state, const std::map<std::string, std::string>& held, std::int64_t nowMs);
void Reconcile(MetaState& state, const WalletState& server, const std::set<std::string>& resolved);
void RecomputeView(MetaState& state);

// When a save from elsewhere replaces the device's: what the backend hasn't confirmed goes along.
void MergeReplaced(const MetaState& local, MetaState& incoming);

// Remembers a payout that the caller has added to the balances. With `marker` also one of nothing.
void Predict(MetaState& state, std::string_view race, std::int64_t coins, std::int64_t gems, std::int64_t nowMs,
             bool marker);
// Drops the payouts of races that the backend answered (true: it paid) and those it never will. True when one went.
bool ResolveLeague(MetaState& state, const std::map<std::string, bool>& answered, std::int64_t nowMs);
[[nodiscard]] bool HasPendingLeague(const MetaState& state);

// What a new wallet on the backend starts with: the device's, without what will follow as claims and payouts.
[[nodiscard]] Balances AdoptBalances(const MetaState& state);
[[nodiscard]] std::int32_t BoughtCharacters(const MetaState& state);
}
}
