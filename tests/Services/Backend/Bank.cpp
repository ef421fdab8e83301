#include "Services/Backend/Bank.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Cups/CupColors.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/SeasonPremium.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/CosmeticColors.h"
#include "Core/Meta/Shop/Shop.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/SaveService.h"

namespace Tornik::Tests
{
using namespace Core::Meta;
using Services::Backend::CallReply;

std::string Bank::State() const
{
    std::string items;
    for (const std::string& item : Wallet.Items)
        items += (items.empty() ? "" : ",") + MiniJson::Quote(item);
    return Format("{{\"coins\":{0},\"gems\":{1},\"crowns\":{2},\"chars\":{3},\"adopted\":{4},\"items\":[{5}]}}",
                  Wallet.Coins, Wallet.Gems, Wallet.Crowns, Wallet.Chars, Wallet.Adopted ? "true" : "false", items);
}

CallReply Bank::Answer(const std::string& id, const std::string& payload)
{
    ++Calls[id];
    if (const auto scripted = Scripted.find(id); scripted != Scripted.end())
        return scripted->second;
    const MiniJson::Value body = MiniJson::ParseObject(payload);
    const auto done = [](std::string text) { return CallReply{200, std::move(text), {}}; };
    if (id == "league_get")
        return done(League());
    if (id == "wallet_get")
        return done(State());
    if (id == "wallet_adopt")
    {
        if (!Wallet.Adopted)
        {
            Wallet.Coins = MiniJson::Num(body, "coins", -1);
            Wallet.Gems = MiniJson::Num(body, "gems", -1);
            Wallet.Chars = MiniJson::Int(body, "chars", -1);
            for (const MiniJson::Value& item : body["items"].Items())
                Wallet.Items.push_back(*item.AsText());
            Wallet.Adopted = true;
        }
        return done(State());
    }
    if (!Wallet.Adopted)
        return {400, {}, "not_adopted"};
    if (id == "reward_claim")
        return done(Claims(body["claims"]));
    if (std::string sold = Sell(id, body); !sold.empty())
        return done(std::move(sold));
    return {404, {}, "RPC function not found"};
}

// ---- The shops

ShopView Bank::Shelf() const
{
    MetaState owner;
    owner.Owned = Wallet.Items;
    const std::int32_t today = DayIndex::FromUtc(NowMs());
    return ShopView::Local(owner, today, WeekIndex::FromDay(today), Services::CosmeticCatalog::OfTheGame().Rules());
}

std::string Bank::Sell(const std::string& id, const MiniJson::Value& wish)
{
    static const std::map<std::string, std::int32_t> forCrowns = {{"Crown_Coral", 50}, {"Cap_Red~mercan", 25}};
    const std::string item = MiniJson::Str(wish, "item");
    const auto* const row = Services::CosmeticCatalog::OfTheGame().Get(item);
    const auto owned = [this](const std::string& thing)
    { return std::string(Lists::Contains(Wallet.Items, thing) ? "owned" : ""); };
    const ShopView shelf = Shelf();
    if (id == "shop_buy" && row)
    {
        const bool inGems = MiniJson::Str(wish, "pay") == "gems" || row->Coins < 1;
        const std::string why = !Shop::ForSale(row->Item())                             ? "bad"
                                : Shop::OnSale(row->Item(), shelf.Showcase, shelf.Week) ? owned(item)
                                                                                        : "not_today";
        return Buy(
            {.Coins = inGems ? 0 : row->Coins, .Gems = inGems ? Shop::GemPrice(row->Item()) : 0, .Items = {item}}, why);
    }
    if (id == "shop_buy_set")
        return Buy({.Gems = shelf.SetGems, .Items = shelf.SetItems}, MiniJson::Int(wish, "week", -1) != shelf.Week
                                                                         ? "week"
                                                                     : shelf.SetWas == 0 ? "owned"
                                                                                         : "");
    if (id == "color_buy" && row)
    {
        const std::string tint = CosmeticColors::IdOf(item, MiniJson::Int(wish, "tint", 0));
        return Buy({.Coins = CosmeticColors::PriceFor(row->Rarity), .Items = {tint}},
                   owned(item).empty() || !CosmeticColors::IsColor(tint) ? "bad" : owned(tint));
    }
    if (id == "crown_buy")
    {
        const auto offer = forCrowns.find(item);
        return offer == forCrowns.end() ? Buy({}, "bad") : Buy({.Crowns = offer->second, .Items = {item}}, owned(item));
    }
    if (id == "char_buy")
    {
        const std::int32_t bit = 1 << MiniJson::Int(wish, "character", 0);
        return Buy({.Coins = CharacterUnlocks::Price, .Items = {}, .Chars = bit},
                   (Wallet.Chars & bit) != 0 ? "owned" : "");
    }
    if (id == "pass_tier_buy")
    {
        std::int32_t& bought = Tiers[MiniJson::Int(wish, "season", -1)];
        const std::int32_t asked = MiniJson::Int(wish, "n", 0);
        std::string reply = Buy({.Gems = SeasonPremium::TierBuyGems, .Items = {}}, asked != bought + 1 ? "stale" : "");
        if (reply.starts_with("{\"ok\":true"))
            bought = asked;
        reply.pop_back();
        return reply + Format(",\"bought\":{0}}}", bought);
    }
    const auto list = [](const std::vector<std::string>& ids)
    {
        std::string text;
        for (const std::string& each : ids)
            text += (text.empty() ? "" : ",") + MiniJson::Quote(each);
        return "[" + text + "]";
    };
    if (id == "shop_get")
        return MiniJson::Body()
            .Add("shop", MiniJson::Body()
                             .Add("day", shelf.Day)
                             .Add("week", shelf.Week)
                             .AddRaw("showcase", list(shelf.Showcase))
                             .Add("set", MiniJson::Body()
                                             .Add("id", shelf.SetId)
                                             .Add("world", shelf.SetWorld)
                                             .Add("gems", shelf.SetGems)
                                             .Add("was", shelf.SetWas)
                                             .AddRaw("items", list(shelf.SetItems))))
            .AddRaw("state", State());
    if (id == "crown_shop")
    {
        std::string items;
        for (const auto& [each, price] : forCrowns)
            items +=
                (items.empty() ? "" : ",") + std::string(MiniJson::Body()
                                                             .Add("id", each)
                                                             .Add("kind", CupColors::IsCupColor(each) ? "color" : "cup")
                                                             .Add("price", price)
                                                             .Add("week", shelf.Week));
        return MiniJson::Body().Add("week", shelf.Week).AddRaw("items", "[" + items + "]").AddRaw("state", State());
    }
    return {};
}

std::string Bank::Buy(const WalletState& deal, std::string why)
{
    if (why.empty() && (Wallet.Coins < deal.Coins || Wallet.Gems < deal.Gems || Wallet.Crowns < deal.Crowns))
        why = "funds";
    if (why.empty())
    {
        Wallet.Coins -= deal.Coins;
        Wallet.Gems -= deal.Gems;
        Wallet.Crowns -= deal.Crowns;
        Wallet.Chars |= deal.Chars;
        Spent += deal.Coins;
        SpentGems += deal.Gems;
        for (const std::string& item : deal.Items)
            if (!Lists::Contains(Wallet.Items, item))
                Wallet.Items.push_back(item);
    }
    return Format("{{\"ok\":{0},\"why\":\"{1}\",\"state\":{2}}}", why.empty() ? "true" : "false", why, State());
}

namespace
{
std::string CoreOfDevice()
{
    const MetaState& s = Services::SaveService::State();
    return Format("\"rating\":{0},\"rated\":{1},\"best\":{2},\"season\":{3},\"window\":{4},\"clock\":{5}", s.Rating,
                  s.RatedRaces, s.SeasonBestLeague, s.RatingSeason, s.EliteWindow, s.LeagueClock) +
           Format(",\"starWeek\":{0},\"stars\":{1},\"starClaimed\":{2},\"bonusDay\":{3},\"bonusRaces\":{4}",
                  s.LeagueStarWeek, s.LeagueStars, s.LeagueStarClaimed, s.BonusDay, s.BonusRaces) +
           Format(",\"raceDay\":{0},\"racesToday\":{1}", s.LeagueRaceDay, s.LeagueRacesToday);
}
}

std::string Bank::League()
{
    std::string results;
    for (auto& [id, race] : Races)
    {
        if (!Wallet.Adopted)
            break; // there is nothing yet to pay into
        if (!std::exchange(race.IsBooked, true) && !race.IsVoid)
        {
            Wallet.Coins += race.Coins;
            Wallet.Gems += race.Gems;
        }
        results += Format("{0}{{\"rid\":\"{1}\",\"void\":{2}{3}}}", results.empty() ? "" : ",", id,
                          race.IsVoid ? "true" : "false",
                          race.Told.empty() ? Format(",\"at\":{0}", Dates::NowMs()) : race.Told);
    }
    return "{\"league\":{\"core\":{" + (Core ? Core() : CoreOfDevice()) +
           Format("}},\"elite\":{0},\"results\":[", Elite) + results + "]},\"wallet\":" + State() + Extra + "}";
}

std::string Bank::Claims(const MiniJson::Value& claims)
{
    static const std::set<std::string> repeatable = {"practice", "cup_race", "daily_bonus"};
    std::string results;
    for (const MiniJson::Value& claim : claims.Items())
    {
        const std::string id = MiniJson::Str(claim, "id");
        const std::string kind = MiniJson::Str(claim, "kind");
        std::string why;
        const std::string event = kind + " " + MiniJson::Str(claim, "ref") + " " + MiniJson::Str(claim, "item");
        if (kind == RefusedKind)
            why = RefusedWhy;
        else if (!_booked.insert(id).second || (IsOfMany && _events.contains(event)))
            why = "dup";
        else
        {
            EXPECT_TRUE(repeatable.contains(kind) || _events.insert(event).second) << "paid twice: " << event;
            Wallet.Coins += MiniJson::Num(claim, "coins", 0);
            Wallet.Gems += MiniJson::Num(claim, "gems", 0);
            const std::string item = MiniJson::Str(claim, "item");
            if (!item.empty() && !Lists::Contains(Wallet.Items, item))
                Wallet.Items.push_back(item);
            if (Paid)
                Paid(kind, MiniJson::Str(claim, "ref"));
        }
        results += Format("{0}{{\"id\":\"{1}\",\"ok\":{2},\"why\":\"{3}\"}}", results.empty() ? "" : ",", id,
                          why.empty() ? "true" : "false", why);
    }
    return "{\"results\":[" + results + "],\"state\":" + State() + "}";
}

Task<CallReply> Line::Call(std::string id, std::string payload, bool)
{
    enum Fault
    {
        RequestLost,
        AnswerLost,
        CameTwice,
        Late,
        Gateway, // done, but something between says 504
        TooMany, // not done: 429
        Count
    };
    const auto self = shared_from_this(); // an answer may be under way when the game ends
    if (_isCut)
    {
        co_await NextFrame();
        co_return CallReply{};
    }
    const std::int32_t fault = _chance.NextInt(100) < _bank.FaultPercent ? _chance.NextInt(Count) : -1;
    CallReply reply;
    if (fault == TooMany)
    {
        co_await NextFrame();
        co_return CallReply{429, {}, "too many"};
    }
    if (fault != RequestLost)
        reply = _bank.Answer(id, payload);
    if (fault == CameTwice)
        reply = _bank.Answer(id, payload);
    if (fault == Late)
        co_await RealSeconds(1 + _chance.NextInt(40)); // sometimes nobody waits for it any more
    else
        co_await NextFrame();
    if (fault == Gateway && !_isCut)
        co_return CallReply{504, {}, "timeout"};
    co_return fault == AnswerLost || _isCut ? CallReply{} : reply;
}
}
