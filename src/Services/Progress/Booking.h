#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Wallet/RewardGrant.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Services::Progress
{
// A purse over the saved balances, which rules pay into. Each booking writes what came in since the last one to the
// state, and says what the backend will pay it for. What none follows is lost, and logged as an error. Lives for one
// call.
class Booking
{
public:
    Booking();
    Booking(const Booking&) = delete;
    Booking& operator=(const Booking&) = delete;
    ~Booking();

    Core::Meta::Wallet Purse;
    std::vector<Core::Meta::RewardGrant> Grants; // that rules name while they pay

    void Claim(std::string_view kind, std::string_view key, std::string_view item = {}); // all as one
    void ClaimGrants();                                                                  // all as they are named
    // The backend pays for the race by itself. With `marker` the race is remembered even if it brought nothing.
    void Predict(const std::string& race, bool marker = false);
    // What was added to the owned items since.
    static void ClaimItems(const std::vector<std::string>& ownedBefore, std::string_view kind, std::string_view key);

private:
    struct Gain
    {
        std::int64_t Coins = 0;
        std::int64_t Gems = 0;
    };
    Gain Take();

    Core::Meta::Wallet _booked;
};
}
