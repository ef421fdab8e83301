#include "Core/Meta/Wallet/WalletSync.h"

#include <algorithm>
#include <limits>

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Meta/Save/EconomyReset.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::WalletSync
{
namespace
{
constexpr std::int64_t NeverSynced = -1;

void AddItem(std::vector<std::string>& items, const std::string& item)
{
    if (!item.empty() && !Lists::Contains(items, item))
        items.push_back(item);
}

// All that is shown and not yet confirmed.
template <std::int64_t PendingClaim::*ClaimAmount, std::int64_t PendingLeague::*LeagueAmount>
std::int64_t PendingSum(const MetaState& state)
{
    std::int64_t sum = 0;
    for (const PendingLeague& payout : state.PendingLeagues)
        sum = SaturatingAdd(sum, payout.*LeagueAmount);
    for (const PendingClaim& claim : state.PendingClaims)
        sum = SaturatingAdd(sum, claim.*ClaimAmount);
    return sum;
}
std::int64_t PendingCoins(const MetaState& state)
{
    return PendingSum<&PendingClaim::Coins, &PendingLeague::Coins>(state);
}
std::int64_t PendingGems(const MetaState& state)
{
    return PendingSum<&PendingClaim::Gems, &PendingLeague::Gems>(state);
}

void AddToBalances(MetaState& state, std::int64_t coins, std::int64_t gems)
{
    Wallet purse(state.Coins, state.Gems);
    purse.AddCoins(coins);
    purse.AddGems(gems);
    state.Coins = purse.Coins();
    state.Gems = purse.Gems();
}
std::int64_t Without(std::int64_t balance, std::int64_t part)
{
    return Wallet::Clamp(Wallet::Clamp(balance) - Wallet::Clamp(part));
}

// Appends the entries that `incoming` lacks, told apart by `Key`. Calls `onAdded` with each.
template <auto Key, typename Entry, typename OnAdded>
void Merge(const std::vector<Entry>& local, std::vector<Entry>& incoming, OnAdded onAdded)
{
    std::set<std::string> known;
    for (const Entry& entry : incoming)
        known.insert(entry.*Key);
    for (const Entry& entry : local)
    {
        if (!known.insert(entry.*Key).second)
            continue;
        incoming.push_back(entry);
        onAdded(entry);
    }
}
}

bool Synced(const MetaState& state)
{
    return state.ServerCoins >= 0;
}
void Unsync(MetaState& state)
{
    state.ServerCoins = NeverSynced;
}

bool Earn(MetaState& state, std::string_view kind, std::int64_t coins, std::int64_t gems, std::string_view item,
          std::string_view reference)
{
    coins = std::max<std::int64_t>(0, coins);
    gems = std::max<std::int64_t>(0, gems);
    if (coins == 0 && gems == 0 && item.empty())
        return false;
    for (std::int32_t chunk = 1; chunk == 1 || coins > 0 || gems > 0; ++chunk)
    {
        const bool last = chunk == ChunksMax;
        PendingClaim claim;
        claim.Id = NextId(state);
        claim.Kind = kind;
        claim.Item = chunk == 1 ? item : std::string_view();
        claim.Coins = last ? coins : std::min(coins, ClaimMaxCoins);
        claim.Gems = last ? gems : std::min(gems, ClaimMaxGems);
        claim.Ref = reference;
        coins -= claim.Coins;
        gems -= claim.Gems;
        state.PendingClaims.push_back(std::move(claim));
    }
    return true;
}

std::string NextId(MetaState& state)
{
    const bool isUsedUp = state.WalletSeq == std::numeric_limits<std::int64_t>::max();
    if (isUsedUp || !ValidStream(state.WalletStream))
    {
        state.WalletStream = Crypto::RandomId().substr(0, StreamLength);
        state.WalletSeq = 0;
    }
    state.WalletSeq = std::max<std::int64_t>(0, state.WalletSeq) + 1;
    return Format("{0}:{1}", state.WalletStream, state.WalletSeq);
}
bool ValidStream(std::string_view stream)
{
    return stream.size() >= 6 && stream.size() <= 32 &&
           std::ranges::all_of(stream, [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z'); });
}

bool Waiting(const PendingClaim& claim, std::int64_t nowMs)
{
    return nowMs < claim.HoldUntil && claim.HoldUntil <= SaturatingAdd(nowMs, HoldMaxMs);
}
std::vector<PendingClaim> NextBatch(const MetaState& state, std::int64_t nowMs)
{
    std::vector<PendingClaim> batch;
    for (const PendingClaim& claim : state.PendingClaims)
        if (!Waiting(claim, nowMs) && batch.size() < BatchMax)
            batch.push_back(claim);
    return batch;
}
bool HasSendable(const MetaState& state, std::int64_t nowMs)
{
    return std::ranges::any_of(state.PendingClaims, [&](const PendingClaim& claim) { return !Waiting(claim, nowMs); });
}
bool HasPending(const MetaState& state, std::string_view kind)
{
    return std::ranges::find(state.PendingClaims, kind, &PendingClaim::Kind) != state.PendingClaims.end();
}

void Hold(MetaState& state, const std::map<std::string, std::string>& held, std::int64_t nowMs)
{
    for (PendingClaim& claim : state.PendingClaims)
        if (const auto why = held.find(claim.Id); why != held.end())
            claim.HoldUntil = why->second == "cap" ? (nowMs / DayMs + 1) * DayMs : nowMs + RetryMs;
}

void Reconcile(MetaState& state, const WalletState& server, const std::set<std::string>& resolved)
{
    state.ServerCoins = Wallet::Clamp(server.Coins);
    state.ServerGems = Wallet::Clamp(server.Gems);
    state.ServerCrowns = Wallet::Clamp(server.Crowns);
    state.ServerItems = server.Items;
    state.ServerChars = server.Chars;
    std::erase_if(state.PendingClaims, [&](const PendingClaim& claim) { return resolved.contains(claim.Id); });
    RecomputeView(state);
}

void RecomputeView(MetaState& state)
{
    if (!Synced(state))
        return;
    state.Coins = Wallet::Clamp(SaturatingAdd(state.ServerCoins, PendingCoins(state)));
    state.Gems = Wallet::Clamp(SaturatingAdd(state.ServerGems, PendingGems(state)));
    state.Crowns = state.ServerCrowns;
    state.Owned = state.ServerItems;
    for (const PendingClaim& claim : state.PendingClaims)
        AddItem(state.Owned, claim.Item);
    state.UnlockedCharacters = CharacterUnlocks::ProgressMask(state) | (state.ServerChars & CharacterUnlocks::CoinMask);
    EconomyReset::ClearUnowned(state);
}

void MergeReplaced(const MetaState& local, MetaState& incoming)
{
    const bool synced = Synced(incoming);
    Merge<&PendingClaim::Id>(local.PendingClaims, incoming.PendingClaims,
                             [&](const PendingClaim& claim)
                             {
                                 if (synced)
                                     return;
                                 AddToBalances(incoming, claim.Coins, claim.Gems);
                                 AddItem(incoming.Owned, claim.Item);
                             });
    Merge<&PendingLeague::Rid>(local.PendingLeagues, incoming.PendingLeagues,
                               [&](const PendingLeague& payout)
                               {
                                   if (!synced)
                                       AddToBalances(incoming, payout.Coins, payout.Gems);
                               });
    RecomputeView(incoming);
}

void Predict(MetaState& state, std::string_view race, std::int64_t coins, std::int64_t gems, std::int64_t nowMs,
             bool marker)
{
    coins = std::max<std::int64_t>(0, coins);
    gems = std::max<std::int64_t>(0, gems);
    if (race.empty() || (coins == 0 && gems == 0 && !marker))
        return;
    auto payout = std::ranges::find(state.PendingLeagues, race, &PendingLeague::Rid);
    if (payout == state.PendingLeagues.end())
        payout = state.PendingLeagues.insert(payout, {std::string(race), 0, 0, nowMs});
    payout->Coins = SaturatingAdd(payout->Coins, coins);
    payout->Gems = SaturatingAdd(payout->Gems, gems);
}

bool ResolveLeague(MetaState& state, const std::map<std::string, bool>& answered, std::int64_t nowMs)
{
    std::vector<PendingLeague> open;
    for (const PendingLeague& payout : state.PendingLeagues)
    {
        const auto answer = answered.find(payout.Rid);
        const bool hasAnswer = answer != answered.end();
        const bool expired = payout.At <= nowMs - LeagueMaxAgeMs || payout.At > nowMs + LeagueMaxAgeMs;
        if (!hasAnswer && !expired)
            open.push_back(payout);
        else if (!(hasAnswer && answer->second) && !Synced(state))
        {
            state.Coins = Without(state.Coins, payout.Coins);
            state.Gems = Without(state.Gems, payout.Gems);
        }
    }
    const bool resolved = open.size() < state.PendingLeagues.size();
    state.PendingLeagues = std::move(open);
    return resolved;
}
bool HasPendingLeague(const MetaState& state)
{
    return !state.PendingLeagues.empty();
}

Balances AdoptBalances(const MetaState& state)
{
    Balances balances{Without(state.Coins, PendingCoins(state)), Without(state.Gems, PendingGems(state)), {}};
    const auto isQueued = [&](const std::string& id)
    { return std::ranges::find(state.PendingClaims, id, &PendingClaim::Item) != state.PendingClaims.end(); };
    for (const std::string& id : state.Owned)
        if (!id.empty() && !isQueued(id))
            balances.Items.push_back(id);
    return balances;
}
std::int32_t BoughtCharacters(const MetaState& state)
{
    return state.UnlockedCharacters & ~CharacterUnlocks::ProgressMask(state) & CharacterUnlocks::CoinMask;
}
}
