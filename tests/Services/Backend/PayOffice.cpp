#include "PayOffice.h"

#include <algorithm>
#include <functional>
#include <set>

#include "Backend/JsonList.h"
#include "Base/Dates.h"
#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Cups/EliteCodec.h"
#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/DayIndex.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Wallet/RaceRewards.h"
#include "Core/Net/Rating.h"

namespace Tornik::Tests
{
using namespace Core::Meta;
using Core::Modes::LobbyMode;
using Core::Net::Skill;
using Services::Backend::CallReply;
namespace Rating = Core::Net::Rating;
namespace SkillRating = Core::Net::SkillRating;

namespace
{
constexpr std::int32_t WheelCoins = 100;

// Of every wheel: whoever spins wins coins.
std::string Slices()
{
    return Format(R"([{{"kind":"coins","amount":{0},"weight":1}}])", WheelCoins);
}

CallReply Done(std::string text)
{
    return {200, std::move(text), {}};
}
}

std::int32_t PayOffice::Today() const
{
    return DayIndex::FromUtc(_nowMs());
}
std::int32_t PayOffice::Week() const
{
    return WeekIndex::FromDay(Today());
}

PayOffice::Player& PayOffice::Of(const std::string& user)
{
    const auto [place, isNew] = Players.try_emplace(user);
    Player& player = place->second;
    if (isNew)
    {
        player.League.LeagueStarWeek = Week();
        player.League.LeagueStars = FirstStars;
        player.Money.IsOfMany = true;
        player.Money.NowMs = _nowMs;
        player.Money.Core = [this, &player] { return League(player); };
        player.Money.Paid = [&player](const std::string& kind, const std::string& reference)
        {
            const auto parts = Text::Split(reference, '.');
            if (kind != "login")
                return;
            const std::int32_t season = Text::ParseInt(parts[0]).value_or(-1);
            if (std::exchange(player.GiftSeason, season) != season)
                player.Gifts = 0;
            player.Gifts |= 1 << (Text::ParseInt(parts[1]).value_or(1) - 1);
        };
    }
    return player;
}

std::string PayOffice::League(Player& player) const
{
    MetaState& s = player.League;
    Rating::SyncSeason(s, Rating::SeasonIndex(Today(), _config), Rating::EliteWindowIndex(Today(), _config));
    WeeklyStars::Sync(s, Week());
    return Body()
        .Add("rating", s.Rating)
        .Add("rated", s.RatedRaces)
        .Add("best", s.SeasonBestLeague)
        .Add("season", s.RatingSeason)
        .Add("window", s.EliteWindow)
        .Add("clock", s.LeagueClock)
        .AddRaw("mu", ToText(s.SkillMu))
        .AddRaw("sigma", ToText(s.SkillSigma))
        .Add("starWeek", s.LeagueStarWeek)
        .Add("stars", s.LeagueStars)
        .Add("starClaimed", s.LeagueStarClaimed)
        .Add("bonusDay", s.BonusDay)
        .Add("bonusRaces", s.BonusRaces)
        .Add("raceDay", s.LeagueRaceDay)
        .Add("racesToday", s.LeagueRacesToday)
        .AddRaw("recent", List(s.LeagueRecent, [](std::int32_t race) { return std::to_string(race); }))
        .Members();
}

std::optional<CallReply> PayOffice::Call(const std::string& user, const std::string& function, const std::string& body)
{
    static const std::set<std::string> functions = {
        "league_get",   "wallet_get", "wallet_adopt", "reward_claim", "shop_get",  "shop_buy",
        "shop_buy_set", "color_buy",  "char_buy",     "crown_shop",   "crown_buy", "pass_tier_buy",
        "cup_get",      "cup_join",   "cup_submit",   "cup_board",    "elite_top", "wheel_open"};
    if (!functions.contains(function))
        return {};
    CloseWeek();
    Player& player = Of(user);
    const Value asked = MiniJson::ParseObject(body);
    if (function == "cup_get")
        return Done(CupState(user, true));
    if (function == "cup_join")
        return Done("{\"group\":0}");
    if (function == "cup_submit")
    {
        _times[CupBoard(asked)][user] = {MiniJson::Int(asked, "ticks", 0), MiniJson::Int(asked, "element", 0)};
        return Done("{}");
    }
    if (function == "cup_board")
        return Done("{\"entries\":" +
                    List(_times[CupBoard(asked)],
                         [](const auto& time) {
                             return Body()
                                 .Add("id", time.first)
                                 .Add("n", "Oyuncu")
                                 .Add("e", time.second.Element)
                                 .Add("t", time.second.Ticks);
                         }) +
                    "}");
    if (function == "elite_top")
        return Done(
            "{\"entries\":" +
            List(_elite[MiniJson::Int(asked, "window", -1)], [](const auto& member)
                 { return Body().Add("id", member.first).Add("n", "Oyuncu").Add("e", 0).Add("r", member.second); }) +
            "}");
    if (function == "wheel_open")
        return OpenWheel(player, MiniJson::Str(asked, "id"));
    if (function == "league_get")
    {
        (void)League(player); // of today
        const bool isElite = player.League.Rating >= EliteCodec::Floor;
        if (isElite)
            _elite[player.League.EliteWindow][user] = player.League.Rating;
        player.Money.Elite = isElite ? player.League.EliteWindow : -1;
        player.Money.Extra = ",\"cup\":" + CupState(user, false) + ",\"wheels\":" + WheelList(player);
        if (player.GiftSeason >= 0)
            player.Money.Extra +=
                Format(",\"cal\":{{\"season\":{0},\"got\":{1},\"day\":{2}}}", player.GiftSeason, player.Gifts, Today());
    }
    return player.Money.Answer(function, body);
}

void PayOffice::Rate(Player& player, std::size_t runner, const std::vector<Runner>& runners) const
{
    const Runner& own = runners[runner];
    const auto humans = static_cast<double>(std::ranges::count(runners, false, &Runner::IsBot));
    Skill mean = {0, 0};
    for (const Runner& other : runners)
        if (!other.IsBot)
        {
            const Skill skill = SkillRating::Sanitize(other.Skill);
            mean = {mean.Mu + skill.Mu / humans, mean.Sigma + skill.Sigma / humans};
        }
    std::vector<Skill> skills;
    std::vector<std::int32_t> ranks;
    for (const Runner& other : runners)
    {
        skills.push_back(SkillRating::Sanitize(other.IsBot ? mean : other.Skill));
        ranks.push_back(other.Rank);
    }
    MetaState& s = player.League;
    const std::vector<std::int32_t> parties(runners.size());
    Core::Net::DeltaReason reason{};
    const std::int32_t won = Rating::WeightedPartyDelta(static_cast<std::int32_t>(runner), parties, ranks, skills,
                                                        static_cast<std::int32_t>(runners.size()), reason);
    const std::int32_t delta = own.HasLeft ? Rating::Delta(Rating::LastPlace, Rating::LastPlace) : won;
    const std::int32_t before = s.Rating;
    s.Rating = Rating::ApplyProtected(before, delta, s.RatedRaces, s.SeasonBestLeague, own.HasLeft);
    const Skill skill = SkillRating::Update(skills, ranks)[runner];
    s.SkillMu = skill.Mu;
    s.SkillSigma = skill.Sigma;
    s.RatedRaces += 1;
    s.SeasonBestLeague = std::max(s.SeasonBestLeague, Rating::LeagueOf(s.Rating));
    LeagueHistory::Push(s, s.Rating - before, own.Rank, 0);
}

void PayOffice::BookRace(const std::string& race, LobbyMode mode, const std::vector<Runner>& runners)
{
    if (mode == LobbyMode::Private)
        return;
    CloseWeek();
    const auto humans = static_cast<std::int32_t>(runners.size()); // whom bots pose as
    for (std::size_t i = 0; i < runners.size(); ++i)
    {
        const Runner& runner = runners[i];
        if (runner.IsBot)
            continue;
        Player& player = Of(runner.Id);
        (void)League(player); // of today
        MetaState& s = player.League;
        const bool isCup = mode == LobbyMode::Cup;
        RaceSummary summary{.Rank = runner.Rank, .Finished = runner.HasFinished && !runner.HasLeft};
        summary.IsRated = !isCup;
        summary.IsCup = summary.IsLiveCup = isCup;
        summary.HumanRank = runner.Rank;
        summary.Humans = humans;
        const std::int32_t before = s.Rating;
        std::int32_t coins = 0;
        std::int32_t points = 0;
        if (isCup)
        {
            auto row = std::ranges::find(_cup, runner.Id, &CupRow::Id);
            if (row == _cup.end())
                row = _cup.insert(row, {.Id = runner.Id, .Name = runner.Nick, .Element = runner.Element});
            points = LiveCup::PointsFor(runner.Rank, runner.HasFinished, runner.HasLeft);
            LiveCup::Add(*row, points, runner.Rank, runner.HasFinished, runner.HasLeft, runner.Ticks);
            LiveCup::Rank(_cup);
        }
        else
        {
            summary.HalfCoins = !LeagueDay::Record(s, Today(), _config);
            Rate(player, i, runners);
        }
        if (!runner.HasLeft)
        {
            coins = RaceRewards::Compute(summary).Total();
            if (DailyBonus::Record(s, Today(), summary, _config).Earned)
                coins += _config.DailyBonusCoins;
            if (!isCup)
                for (const StarReward& reward :
                     WeeklyStars::Add(s, Week(), WeeklyStars::StarsFor(runner.Rank, humans), _config))
                    AddWheel(player, "stars", std::to_string(Week()), reward.Wheel);
        }
        player.Money.Races[race] = {.Coins = coins,
                                    .Told = "," + Body()
                                                      .Add("at", _nowMs())
                                                      .Add("penalty", runner.HasLeft && !isCup)
                                                      .Add("delta", s.Rating - before)
                                                      .Add("rating", s.Rating)
                                                      .Add("coins", coins)
                                                      .Add("cup", isCup)
                                                      .Add("left", runner.HasLeft)
                                                      .Add("points", points)
                                                      .Members()};
    }
}

// ---- The cups of the week

std::string PayOffice::WhyNoCup(const std::string& user)
{
    CloseWeek();
    Player& player = Of(user);
    (void)League(player);
    return std::string(LiveCup::Gate(12, player.League.LeagueStars, player.CupRaces, _config));
}

void PayOffice::CloseWeek()
{
    const std::int32_t ended = std::exchange(_cupWeek, Week());
    if (ended == _cupWeek)
        return;
    const auto size = static_cast<std::int32_t>(_cup.size());
    for (const CupRow& row : std::exchange(_cup, {}))
    {
        Player& player = Of(row.Id);
        const std::int32_t band = LiveCup::BandFor(row.Rank, size);
        const std::int32_t crowns = LiveCup::CrownTable[static_cast<std::size_t>(band)];
        player.Money.Wallet.Crowns += crowns;
        player.CupWeeks.push_back(
            {.Week = ended, .Rank = row.Rank, .Size = size, .Band = band, .Crowns = crowns, .Item = {}});
        AddWheel(player, "cup", std::to_string(ended), band);
    }
    for (auto& [user, player] : Players)
        player.CupRaces = 0;
}

std::string PayOffice::CupState(const std::string& user, bool hasRows)
{
    Player& player = Of(user);
    (void)League(player);
    const auto row = std::ranges::find(_cup, user, &CupRow::Id);
    const Core::LevelRef track = LiveCup::TrackFor(Week());
    Body state;
    state.Add("week", Week())
        .Add("lg", Rating::LeagueOf(player.League.Rating))
        .Add("g", row == _cup.end() ? -1 : 0)
        .Add("used", player.CupRaces)
        .Add("max", _config.CupRaces)
        .Add("need", _config.CupEntryStars)
        .Add("stars", player.League.LeagueStars)
        .Add("p", row == _cup.end() ? 0 : row->Points)
        .Add("r", row == _cup.end() ? 0 : row->Races)
        .Add("rank", row == _cup.end() ? 0 : row->Rank)
        .Add("size", _cup.size())
        .Add("ends", WeekIndex::FirstDay(Week() + 1) * Dates::DayMs)
        .Add("track", Body().Add("w", track.WorldIndex).Add("l", track.LevelIndex))
        .AddRaw("past", List(player.CupWeeks,
                             [](const CupWeekResult& past)
                             {
                                 return Body()
                                     .Add("week", past.Week)
                                     .Add("lg", past.League)
                                     .Add("rank", past.Rank)
                                     .Add("size", past.Size)
                                     .Add("band", past.Band)
                                     .Add("crowns", past.Crowns);
                             }));
    if (hasRows)
        state.AddRaw("rows", List(_cup,
                                  [](const CupRow& each)
                                  {
                                      return Body()
                                          .Add("id", each.Id)
                                          .Add("n", each.Name)
                                          .Add("e", each.Element)
                                          .Add("p", each.Points)
                                          .Add("r", each.Races)
                                          .Add("c1", each.Firsts)
                                          .Add("t", each.BestTicks)
                                          .Add("rank", each.Rank);
                                  }));
    return state;
}

std::string PayOffice::CupBoard(const Value& group)
{
    return Format("{0}/{1}", MiniJson::Int(group, "week", -1), MiniJson::Int(group, "league", -1));
}

// ---- Wheels

void PayOffice::AddWheel(Player& player, const std::string& source, const std::string& reference,
                         std::int32_t tier) const
{
    player.Wheels.push_back({source + reference + "." + std::to_string(tier), source, reference, tier, _nowMs()});
}

std::string PayOffice::WheelList(const Player& player)
{
    return "{\"pending\":" +
           List(player.Wheels,
                [](const PendingWheel& wheel)
                {
                    return Body()
                        .Add("id", wheel.Id)
                        .Add("src", wheel.Src)
                        .Add("ref", wheel.Ref)
                        .Add("tier", wheel.Tier)
                        .Add("at", wheel.At);
                }) +
           ",\"tables\":" + List(std::vector(4, Slices()), std::identity()) + "}";
}

CallReply PayOffice::OpenWheel(Player& player, const std::string& id)
{
    const auto wheel = std::ranges::find(player.Wheels, id, &PendingWheel::Id);
    const bool isReplay = player.Opened.contains(id);
    if (wheel == player.Wheels.end() && !isReplay)
        return {404, {}, "no such wheel"};
    if (!isReplay)
    {
        player.Money.Wallet.Coins += WheelCoins;
        player.Opened[id] = Body()
                                .Add("tier", wheel->Tier)
                                .Add("reward", Body().Add("slice", 0).Add("kind", "coins").Add("amount", WheelCoins))
                                .AddRaw("slices", Slices())
                                .Members();
        player.Wheels.erase(wheel);
    }
    return Done("{" + player.Opened[id] + (isReplay ? ",\"replay\":true" : "") +
                ",\"state\":" + player.Money.Answer("wallet_get", "{}").Payload + "}");
}
}
