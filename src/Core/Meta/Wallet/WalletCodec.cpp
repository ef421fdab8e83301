#include "Core/Meta/Wallet/WalletCodec.h"

#include "Base/Format.h"
#include "Core/Meta/Wallet/WalletSync.h"

namespace Tornik::Core::Meta::WalletCodec
{
namespace
{
// "name":"text", or nothing for an empty text.
std::string TextMember(std::string_view name, const std::string& text)
{
    return text.empty() ? std::string() : Format(",\"{0}\":", name) + MiniJson::Quote(text);
}
std::string AmountMember(std::string_view name, std::int64_t amount)
{
    return amount > 0 ? Format(",\"{0}\":{1}", name, amount) : std::string();
}

std::string ClaimJson(const PendingClaim& claim)
{
    return "{\"id\":" + MiniJson::Quote(claim.Id) + ",\"kind\":" + MiniJson::Quote(claim.Kind) +
           AmountMember("coins", claim.Coins) + AmountMember("gems", claim.Gems) + TextMember("item", claim.Item) +
           TextMember("ref", claim.Ref) + "}";
}

template <typename List, typename Write>
std::string JsonList(const List& items, Write write)
{
    std::string json = "[";
    for (const auto& item : items)
        json += (json.size() > 1 ? "," : "") + write(item);
    return json + "]";
}
}

std::optional<WalletState> State(const MiniJson::Value& raw)
{
    if (!raw.Find("coins"))
        return {};
    WalletState state;
    state.Coins = MiniJson::Num(raw, "coins", 0);
    state.Gems = MiniJson::Num(raw, "gems", 0);
    state.Crowns = MiniJson::Num(raw, "crowns", 0);
    for (const MiniJson::Value& item : raw["items"].Items())
        if (const std::string* id = item.AsText(); id && !id->empty())
            state.Items.push_back(*id);
    // Bits, not an amount: those that no character has are left out.
    state.Chars = static_cast<std::int32_t>(static_cast<std::uint32_t>(MiniJson::Num(raw, "chars", 0)));
    state.Adopted = raw["adopted"].IsTrue();
    return state;
}
std::optional<WalletState> ParseState(std::string_view json)
{
    return State(MiniJson::Parse(json));
}

bool Final(std::string_view why)
{
    return why == "dup" || why == "bad" || why == "amount" || why == "empty" || why == "rank";
}

ClaimReply ParseClaimReply(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    ClaimReply reply;
    for (const MiniJson::Value& result : root["results"].Items())
    {
        const std::string id = MiniJson::Str(result, "id");
        if (id.empty())
            continue;
        const std::string why = MiniJson::Str(result, "why");
        const bool paid = result["ok"].IsTrue();
        if (!paid && !Final(why))
        {
            reply.Held[id] = why;
            continue;
        }
        reply.Resolved.insert(id);
        if (!paid && why != "dup")
            reply.Refused.push_back(id + " " + why);
    }
    reply.State = State(root["state"]);
    return reply;
}

BuyReply ParseBuyReply(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    return {State(root["state"]), root["ok"].IsTrue(), MiniJson::Str(root, "why")};
}

std::string ClaimsJson(std::span<const PendingClaim> batch)
{
    return "{\"claims\":" + JsonList(batch, ClaimJson) + "}";
}

std::string AdoptJson(const MetaState& state)
{
    const WalletSync::Balances wallet = WalletSync::AdoptBalances(state);
    return Format("{{\"coins\":{0},\"gems\":{1},\"chars\":{2},\"items\":", wallet.Coins, wallet.Gems,
                  WalletSync::BoughtCharacters(state)) +
           JsonList(wallet.Items, MiniJson::Quote) + "}";
}
}
