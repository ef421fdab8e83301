/*
 * Parses the backend's league answer into one LeagueReply. The league core is required, while
 * wallet, wheels, cup and calendar may each be absent without failing the rest. The tables tie
 * wire keys to members for the parts read here; wallet, wheels and cup are left to their own
 * codecs. The race history and the changes are brought within the limits of LeagueHistory.
 */
#include "Core/Meta/Cups/LeagueReply.h"

#include <algorithm>

#include "Core/Meta/Cups/CupLiveCodec.h"
#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Save/WireFields.h"
#include "Core/Meta/Wallet/WalletCodec.h"

namespace Tornik::Core::Meta::LeagueCodec
{
namespace
{
// A member of LeagueCore without a line here keeps its default whatever the backend sends.
constexpr std::tuple CoreFields = {
    Field("rating", &LeagueCore::Rating),
    Field("rated", &LeagueCore::Rated),
    Field("best", &LeagueCore::Best),
    Field("season", &LeagueCore::Season),
    Field("window", &LeagueCore::Window),
    Field("clock", &LeagueCore::Clock),
    Field("mu", &LeagueCore::Mu),
    Field("sigma", &LeagueCore::Sigma),
    Field("starWeek", &LeagueCore::StarWeek),
    Field("stars", &LeagueCore::Stars),
    Field("starClaimed", &LeagueCore::StarClaimed),
    Field("bonusDay", &LeagueCore::BonusDay),
    Field("bonusRaces", &LeagueCore::BonusRaces),
    Field("bonusBank", &LeagueCore::BonusBank),
    Field("raceDay", &LeagueCore::RaceDay),
    Field("racesToday", &LeagueCore::RacesToday),
    Field("recent", &LeagueCore::Recent),
};
constexpr std::tuple ResultFields = {
    Field("rid", &LeagueResultInfo::Rid),
    Field("at", &LeagueResultInfo::At),
    Field("void", &LeagueResultInfo::Void),
    Field("penalty", &LeagueResultInfo::Penalty),
    Field("delta", &LeagueResultInfo::Delta),
    Field("rating", &LeagueResultInfo::Rating),
    Field("coins", &LeagueResultInfo::Coins),
    Field("bonus", &LeagueResultInfo::Bonus),
    Field("starCoins", &LeagueResultInfo::StarCoins),
    Field("starGems", &LeagueResultInfo::StarGems),
    Field("half", &LeagueResultInfo::Half),
    Field("cup", &LeagueResultInfo::Cup),
    Field("left", &LeagueResultInfo::Left),
    Field("points", &LeagueResultInfo::Points),
};
constexpr std::tuple CalendarFields = {
    Field("season", &LoginCalendar::Season), Field("got", &LoginCalendar::Got), Field("opened", &LoginCalendar::Opened),
    Field("tokens", &LoginCalendar::Tokens), Field("day", &LoginCalendar::Day),
};
}

std::optional<LeagueReply> Parse(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    const MiniJson::Value& league = root["league"];
    // Without this test the defaults of LeagueCore, such as a rating of 1000, would pass for the
    // player's own numbers.
    if (!league["core"].IsObject())
        return {};
    LeagueReply reply;
    MiniJson::Fill(reply.Core, league["core"], CoreFields);
    // The member's own -1 serves as the fallback, so a missing window stays none.
    reply.Elite = MiniJson::Int(league, "elite", reply.Elite);
    // The newest race comes first, so cutting the end drops the oldest.
    if (reply.Core.Recent.size() > LeagueHistory::Capacity)
        reply.Core.Recent.resize(LeagueHistory::Capacity);
    reply.Results = MiniJson::ReadRows(league["results"], ResultFields, &LeagueResultInfo::Rid);
    // The same range that LeagueHistory::Push packs, -4999 to 4999: a change of 6000 becomes 4999.
    for (LeagueResultInfo& result : reply.Results)
        result.Delta = std::clamp(result.Delta, 1 - LeagueHistory::DeltaBias, LeagueHistory::DeltaBias - 1);
    reply.Wallet = WalletCodec::State(root["wallet"]);
    reply.Wheels = WheelCodec::View(root["wheels"]);
    reply.Cup = CupLiveCodec::State(root["cup"]);
    // Cal gets a value only when an object was sent, which keeps a missing calendar apart from one
    // that holds defaults.
    if (root["cal"].IsObject())
        MiniJson::Fill(reply.Cal.emplace(), root["cal"], CalendarFields);
    return reply;
}
}
