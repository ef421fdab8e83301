#include "Core/Meta/WheelCodec.h"

#include "Base/Numbers.h"
#include "Core/Meta/WalletCodec.h"

namespace Tornik::Core::Meta::WheelCodec
{
namespace
{
std::vector<PendingWheel> Pending(const MiniJson::Value& list)
{
    std::vector<PendingWheel> wheels;
    for (const MiniJson::Value& raw : list.Items())
        if (std::string id = MiniJson::Str(raw, "id"); !id.empty())
            wheels.push_back({std::move(id), MiniJson::Str(raw, "src"), MiniJson::Str(raw, "ref"),
                              MiniJson::Int(raw, "tier", 0), MiniJson::Num(raw, "at", 0)});
    return wheels;
}

void AddSlices(std::vector<WheelSlice>& slices, const MiniJson::Value& list, std::int32_t tier)
{
    for (const MiniJson::Value& raw : list.Items())
    {
        WheelSlice slice{
            tier, MiniJson::Int(raw, "amount", 0), MiniJson::Int(raw, "weight", 0), MiniJson::Str(raw, "kind"), {}};
        for (const MiniJson::Value& rarity : raw["rarity"].Items())
            if (const double* number = rarity.AsNumber())
                slice.Rarity.push_back(TruncateToInt(*number));
        if (!slice.Kind.empty() && slice.Weight >= 1)
            slices.push_back(std::move(slice));
    }
}
}

std::optional<WheelView> View(const MiniJson::Value& raw)
{
    if (!raw["pending"].IsList())
        return {};
    WheelView view{Pending(raw["pending"]), {}};
    std::int32_t tier = 0;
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
    reply.Reward = {MiniJson::Int(reward, "slice", 0), MiniJson::Int(reward, "amount", 0),
                    MiniJson::Str(reward, "kind"), MiniJson::Str(reward, "item"), reward["dup"].IsTrue()};
    reply.Tier = MiniJson::Int(root, "tier", 0);
    AddSlices(reply.Slices, root["slices"], reply.Tier);
    reply.Pending = Pending(root["pending"]);
    reply.State = WalletCodec::State(root["state"]);
    reply.Replay = root["replay"].IsTrue();
    return reply;
}
}
