#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Shop/PendingWheel.h"
#include "Core/Meta/Wallet/WalletState.h"

namespace Tornik::Core::Meta
{
// The player's wheels and what is on them, as the backend tells it.
struct WheelView
{
    std::vector<PendingWheel> Pending;
    std::vector<WheelSlice> Slices; // of all tiers
};

struct WheelReward
{
    std::int32_t Slice = 0; // of the tier's slices
    std::int32_t Amount = 0;
    std::string Kind;
    std::string Item;
    bool Dup = false; // the item was owned already; something else was paid
};

struct WheelOpenReply
{
    WheelReward Reward;
    std::int32_t Tier = 0;
    std::vector<WheelSlice> Slices;
    std::optional<std::vector<PendingWheel>> Pending; // that still wait; none when the answer doesn't say
    std::optional<WalletState> State;
    bool Replay = false; // the wheel had been opened before
};

namespace WheelCodec
{
[[nodiscard]] std::optional<WheelView> View(const MiniJson::Value& raw);
[[nodiscard]] std::optional<WheelView> ParseView(std::string_view json);
[[nodiscard]] std::optional<WheelOpenReply> ParseOpen(std::string_view json);
}
}
