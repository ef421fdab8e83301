/*
 * Keeps two balances, coins and gems, under the same rules. The public methods pick a balance and
 * hand it to one shared helper for earning, checking or spending, so a rule changed there holds
 * for both.
 */
#pragma once

#include <algorithm>
#include <cstdint>

namespace Tornik::Core::Meta
{
// A purse that rewards are paid into and the game's own prices are paid from. Balances stay within 0 and MaxBalance.
class Wallet
{
public:
    static constexpr std::int64_t MaxBalance = 999'999'999;

    // Clamps what it is given, so a wallet made with -5 coins starts at 0.
    explicit constexpr Wallet(std::int64_t coins = 0, std::int64_t gems = 0) : _coins(Clamp(coins)), _gems(Clamp(gems))
    {
    }

    [[nodiscard]] static constexpr std::int64_t Clamp(std::int64_t balance)
    {
        return std::clamp<std::int64_t>(balance, 0, MaxBalance);
    }
    [[nodiscard]] static constexpr std::int64_t Add(std::int64_t balance, std::int64_t amount)
    {
        // Compares with the room that is left instead of adding first, so a huge amount can't
        // overflow. With 999,999,990 in the purse the room is 9, and adding 20 gives MaxBalance.
        return amount >= MaxBalance - balance ? MaxBalance : balance + amount;
    }

    [[nodiscard]] constexpr std::int64_t Coins() const { return _coins; }
    [[nodiscard]] constexpr std::int64_t Gems() const { return _gems; }

    constexpr void AddCoins(std::int64_t amount) { Earn(_coins, amount); }
    constexpr void AddGems(std::int64_t amount) { Earn(_gems, amount); }

    [[nodiscard]] constexpr bool CanAffordCoins(std::int64_t price) const { return CanAfford(_coins, price); }
    [[nodiscard]] constexpr bool CanAffordGems(std::int64_t price) const { return CanAfford(_gems, price); }
    constexpr bool TrySpendCoins(std::int64_t price) { return TrySpend(_coins, price); }
    constexpr bool TrySpendGems(std::int64_t price) { return TrySpend(_gems, price); }

private:
    static constexpr void Earn(std::int64_t& balance, std::int64_t amount)
    {
        // Zero and negative amounts are ignored, so earning can't lower a balance.
        if (amount > 0)
            balance = Add(balance, amount);
    }
    [[nodiscard]] static constexpr bool CanAfford(std::int64_t balance, std::int64_t price)
    {
        // A negative price is refused, as subtracting it would add money. A price of 0 can always
        // be paid.
        return price >= 0 && balance >= price;
    }
    static constexpr bool TrySpend(std::int64_t& balance, std::int64_t price)
    {
        // On failure the balance stays untouched.
        if (!CanAfford(balance, price))
            return false;
        balance -= price;
        return true;
    }

    std::int64_t _coins;
    std::int64_t _gems;
};
}
