/*
 * Turns the backend's JSON into wheel structures: View reads the waiting wheels and the slices of
 * all tiers, ParseOpen the result of opening one. The field tables tie JSON keys to members. Both
 * ways filter slices through AddSlices, and ParseOpen also has it correct the index of the winning
 * slice.
 */
#include "Core/Meta/Shop/WheelCodec.h"

#include "Core/Meta/Save/SaveLimits.h"
#include "Core/Meta/Save/WireFields.h"
#include "Core/Meta/Wallet/WalletCodec.h"

namespace Tornik::Core::Meta::WheelCodec
{
namespace
{
constexpr std::tuple PendingFields = {
    Field("id", &PendingWheel::Id),     Field("src", &PendingWheel::Src), Field("ref", &PendingWheel::Ref),
    Field("tier", &PendingWheel::Tier), Field("at", &PendingWheel::At),
};
constexpr std::tuple SliceFields = {
    Field("kind", &WheelSlice::Kind),
    Field("amount", &WheelSlice::Amount),
    Field("weight", &WheelSlice::Weight),
    Field("rarity", &WheelSlice::Rarity),
};
constexpr std::tuple RewardFields = {
    Field("slice", &WheelReward::Slice), Field("kind", &WheelReward::Kind), Field("amount", &WheelReward::Amount),
    Field("item", &WheelReward::Item),   Field("dup", &WheelReward::Dup),
};

std::vector<PendingWheel> Pending(const MiniJson::Value& list)
{
    return MiniJson::ReadRows(list, PendingFields, &PendingWheel::Id);
}

constexpr std::size_t MaxSlices = 24; // of a tier: nobody could tell more apart

// Slices that can't be won aren't on the wheel. `won` follows its slice to its new place.
void AddSlices(std::vector<WheelSlice>& slices, const MiniJson::Value& list, std::int32_t tier,
               std::int32_t* won = nullptr)
{
    std::int32_t index = 0;
    std::int32_t dropped = 0; // before the one that was won
    // Counted from what is already there, because View gathers all tiers in one vector and each
    // may add its own 24.
    const std::size_t most = slices.size() + MaxSlices;
    for (const MiniJson::Value& raw : list.Items())
    {
        if (slices.size() == most)
            break;
        WheelSlice slice;
        slice.Tier = tier;
        MiniJson::Fill(slice, raw, SliceFields);
        SaveLimits::Limit<WheelSlice>(slice, {&WheelSlice::Amount, &WheelSlice::Weight});
        if (!slice.Kind.empty() && slice.Weight >= 1)
            slices.push_back(std::move(slice));
        else if (won && index < *won)
            ++dropped;
        // Counts the entries as sent, dropped ones included, since the backend's winning index
        // refers to that list.
        ++index;
    }
    // If entry 3 won and entries 0 and 2 were dropped, 3 - 2 = 1, which is where entry 3 now lies.
    if (won)
        *won -= dropped;
}
}

std::optional<WheelView> View(const MiniJson::Value& raw)
{
    // Without a pending list there is no view at all, while missing tables only leave the slices
    // empty.
    if (!raw["pending"].IsList())
        return {};
    WheelView view{Pending(raw["pending"]), {}};
    std::int32_t tier = 0;
    // A table's position is its tier, so an empty table must keep its place.
    for (const MiniJson::Value& table : raw["tables"].Items())
        AddSlices(view.Slices, table, tier++);
    return view;
}

std::optional<WheelView> ParseView(std::string_view json)
{
    return View(MiniJson::Parse(json));
}

std::optional<WheelOpenReply> ParseOpen(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    const MiniJson::Value& reward = root["reward"];
    if (!reward.IsObject())
        return {};
    WheelOpenReply reply;
    MiniJson::Fill(reply.Reward, reward, RewardFields);
    SaveLimits::Limit<WheelReward>(reply.Reward, {&WheelReward::Amount});
    reply.Tier = MiniJson::Int(root, "tier", 0);
    // The reward and the tier have to be read first: the tier is stamped on each slice, and the
    // winning index is changed in place.
    AddSlices(reply.Slices, root["slices"], reply.Tier, &reply.Reward.Slice);
    // An empty list says that no wheels wait; an absent one leaves Pending unset.
    if (root["pending"].IsList())
        reply.Pending = Pending(root["pending"]);
    reply.State = WalletCodec::State(root["state"]);
    reply.Replay = root["replay"].IsTrue();
    return reply;
}
}
