/*
 * Turns the server's league JSON into a LeagueReply. Parse insists on the league core and hands
 * the other sections to their own codecs or to the helpers here. Scalars are read leniently, with
 * a fallback for what is missing, while results without a race id are left out.
 */
#include "Core/Meta/LeagueReply.h"

#include "Base/Numbers.h"
#include "Core/Meta/LiveCupCodec.h"
#include "Core/Meta/WalletCodec.h"

namespace Tornik::Core::Meta::LeagueCodec
{
namespace
{
// AsNumber gives null for anything but a number, which then reads as 0 here.
double Number(const MiniJson::Value& object, std::string_view key)
{
    const double* number = object[key].AsNumber();
    return number ? *number : 0;
}

// Every member that is missing keeps the default of its field.
LeagueCore CoreOf(const MiniJson::Value& raw)
{
    LeagueCore core;
    // The field's present value is passed as the fallback, so the defaults stay in the struct
    // alone.
    const auto read = [&raw](std::string_view key, std::int32_t& field) { field = MiniJson::Int(raw, key, field); };
    read("rating", core.Rating);
    read("rated", core.Rated);
    read("best", core.Best);
    read("season", core.Season);
    read("window", core.Window);
    read("clock", core.Clock);
    core.Mu = Number(raw, "mu");
    core.Sigma = Number(raw, "sigma");
    read("starWeek", core.StarWeek);
    read("stars", core.Stars);
    read("starClaimed", core.StarClaimed);
    read("bonusDay", core.BonusDay);
    read("bonusRaces", core.BonusRaces);
    read("bonusBank", core.BonusBank);
    read("raceDay", core.RaceDay);
    read("racesToday", core.RacesToday);
    // Entries that aren't numbers are skipped; the others keep their order.
    for (const MiniJson::Value& race : raw["recent"].Items())
        if (const double* packed = race.AsNumber())
            core.Recent.push_back(TruncateToInt(*packed));
    return core;
}

// Flags are true only when the JSON says true, so a missing one reads as false. The other defaults
// come from the struct, as in CoreOf.
LeagueResultInfo ResultOf(const MiniJson::Value& raw)
{
    LeagueResultInfo result;
    const auto read = [&raw](std::string_view key, std::int32_t& field) { field = MiniJson::Int(raw, key, field); };
    result.Rid = MiniJson::Str(raw, "rid");
    result.At = MiniJson::Num(raw, "at", 0);
    result.Void = raw["void"].IsTrue();
    result.Penalty = raw["penalty"].IsTrue();
    read("delta", result.Delta);
    read("rating", result.Rating);
    read("coins", result.Coins);
    read("bonus", result.Bonus);
    read("starCoins", result.StarCoins);
    read("starGems", result.StarGems);
    result.Half = raw["half"].IsTrue();
    result.Cup = raw["cup"].IsTrue();
    result.Left = raw["left"].IsTrue();
    read("points", result.Points);
    return result;
}

std::optional<LoginCalendar> CalendarOf(const MiniJson::Value& raw)
{
    // An empty optional tells a reply without a calendar apart from a calendar whose members are
    // all at their defaults.
    if (!raw.IsObject())
        return {};
    LoginCalendar calendar;
    calendar.Season = MiniJson::Int(raw, "season", calendar.Season);
    calendar.Got = MiniJson::Int(raw, "got", calendar.Got);
    calendar.Opened = MiniJson::Int(raw, "opened", calendar.Opened);
    calendar.Tokens = MiniJson::Int(raw, "tokens", calendar.Tokens);
    calendar.Day = MiniJson::Int(raw, "day", calendar.Day);
    return calendar;
}
}

std::optional<LeagueReply> Parse(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    const MiniJson::Value& league = root["league"];
    // Without a core the whole reply is refused, even if the wallet or cup in it could be read.
    if (!league["core"].IsObject())
        return {};
    LeagueReply reply;
    reply.Core = CoreOf(league["core"]);
    reply.Elite = MiniJson::Int(league, "elite", reply.Elite);
    // The Rid ties a result to its race, so one without it is dropped and the rest are kept.
    for (const MiniJson::Value& raw : league["results"].Items())
        if (LeagueResultInfo result = ResultOf(raw); !result.Rid.empty())
            reply.Results.push_back(std::move(result));
    reply.Wallet = WalletCodec::State(root["wallet"]);
    reply.Wheels = WheelCodec::View(root["wheels"]);
    // Stays empty when the cup section has no week, without failing the reply.
    reply.Cup = LiveCupCodec::State(root["cup"]);
    reply.Cal = CalendarOf(root["cal"]);
    return reply;
}
}
