#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "Base/Dates.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Shop/ShopView.h"
#include "Core/Meta/Wallet/WalletState.h"
#include "Core/Race/DeterministicRandom.h"
#include "Engine/Waits.h"
#include "Services/EmptyBackend.h"

namespace Tornik::Tests
{
// The backend as far as money goes: it keeps one player's wallet, pays each claim and race once, and sells. What it
// answers can be late, lost, or the answer to a call that arrived twice.
class Bank
{
public:
    struct Race
    {
        std::int64_t Coins = 0;
        std::int64_t Gems = 0;
        bool IsVoid = false;
        bool IsBooked = false;
        std::string Told{}; // members of the league's result beside those that money needs
    };

    Core::Meta::WalletState Wallet;
    std::map<std::string, Race> Races; // by id; paid with the first look at the league after they are here
    std::int64_t Spent = 0;            // coins
    std::int64_t SpentGems = 0;
    std::map<std::int32_t, std::int32_t> Tiers; // bought, by season
    std::map<std::string, int> Calls;
    std::map<std::string, Services::Backend::CallReply> Scripted; // answers in place of its own
    std::string Extra;                                            // members of league_get beside the wallet
    std::int32_t Elite = -1;           // the window in which the league lists the player among the best
    std::function<std::string()> Core; // what the league says of the player; else what the device said last
    std::function<void(const std::string& kind, const std::string& reference)> Paid; // a claim
    bool IsOfMany = false; // devices: what one has claimed, the other may claim, too
    std::int32_t FaultPercent = 0;
    std::function<std::int64_t()> NowMs = Dates::NowMs;
    std::string RefusedKind; // of claims; with the reason
    std::string RefusedWhy;

    [[nodiscard]] Services::Backend::CallReply Answer(const std::string& id, const std::string& payload);

private:
    std::string Sell(const std::string& id, const Core::Meta::MiniJson::Value& wish);
    // Money against items and characters, unless there is a reason not to.
    std::string Buy(const Core::Meta::WalletState& deal, std::string why);
    [[nodiscard]] Core::Meta::ShopView Shelf() const; // of today
    std::string League();
    std::string Claims(const Core::Meta::MiniJson::Value& claims);
    [[nodiscard]] std::string State() const;

    std::set<std::string> _booked; // claim ids
    std::set<std::string> _events; // that paid, where each can happen only once
};

// The line of one start of the game to the bank.
class Line final : public EmptyBackend, public std::enable_shared_from_this<Line>
{
public:
    Line(Bank& bank, std::uint32_t seed) : _bank(bank), _chance(seed) {}
    void Cut() { _isCut = true; }

    Task<Services::Backend::CallReply> Call(std::string id, std::string payload, bool isQuiet) override;

private:
    Bank& _bank;
    Core::DeterministicRandom _chance;
    bool _isCut = false;
};
}
