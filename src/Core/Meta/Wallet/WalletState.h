#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tornik::Core::Meta
{
// The player's wallet as the backend holds it.
struct WalletState
{
    std::int64_t Coins = 0;
    std::int64_t Gems = 0;
    std::int64_t Crowns = 0;
    std::vector<std::string> Items; // owned
    std::int32_t Chars = 0;         // bit n: character n was bought with coins
    bool Adopted = false;           // it has taken over what the device had before

    bool operator==(const WalletState&) const = default;
};
}
