#include "Services/Backend/Bank.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Save/MetaState.h"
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
    if (id == "shop_buy")
    {
        const std::string item = MiniJson::Str(body, "item");
        const auto* const row = Services::CosmeticCatalog::OfTheGame().Get(item);
        const bool gems = MiniJson::Str(body, "pay") == "gems";
        return done(Buy(gems ? 0 : row->Coins, gems ? row->Gems : 0, item, Lists::Contains(Wallet.Items, item)));
    }
    if (id == "char_buy")
    {
        const std::int32_t bit = 1 << MiniJson::Int(body, "character", 0);
        const std::string reply = Buy(7500, 0, {}, (Wallet.Chars & bit) != 0);
        if (reply.starts_with("{\"ok\":true"))
            Wallet.Chars |= bit;
        return done("{\"ok\":" + std::string(reply.starts_with("{\"ok\":true") ? "true" : "false") +
                    reply.substr(reply.find(','), reply.find("\"state\"") - reply.find(',')) + "\"state\":" + State() +
                    "}");
    }
    if (id == "pass_tier_buy")
    {
        std::int32_t& bought = Tiers[MiniJson::Int(body, "season", -1)];
        const std::int32_t asked = MiniJson::Int(body, "n", 0);
        std::string reply =
            asked != bought + 1 ? "{\"ok\":false,\"why\":\"stale\",\"state\":" + State() + "}" : Buy(0, 150, {}, false);
        if (reply.starts_with("{\"ok\":true"))
            bought = asked;
        reply.pop_back();
        return done(reply + Format(",\"bought\":{0}}}", bought));
    }
    return {404, {}, "RPC function not found"};
}

std::string Bank::Buy(std::int64_t coins, std::int64_t gems, const std::string& item, bool isOwned)
{
    const char* const why = isOwned ? "owned" : Wallet.Coins < coins || Wallet.Gems < gems ? "funds" : "";
    const bool isSold = !*why;
    if (isSold)
    {
        Wallet.Coins -= coins;
        Wallet.Gems -= gems;
        Spent += coins;
        SpentGems += gems;
        if (!item.empty())
            Wallet.Items.push_back(item);
    }
    return Format("{{\"ok\":{0},\"why\":\"{1}\",\"state\":{2}}}", isSold ? "true" : "false", why, State());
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
    return "{\"league\":{\"core\":{" + (Core ? Core() : CoreOfDevice()) + "},\"results\":[" + results +
           "]},\"wallet\":" + State() + Extra + "}";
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
    if (fault != RequestLost)
        reply = _bank.Answer(id, payload);
    if (fault == CameTwice)
        reply = _bank.Answer(id, payload);
    if (fault == Late)
        co_await RealSeconds(1 + _chance.NextInt(40)); // sometimes nobody waits for it any more
    else
        co_await NextFrame();
    co_return fault == AnswerLost || _isCut ? CallReply{} : reply;
}
}
