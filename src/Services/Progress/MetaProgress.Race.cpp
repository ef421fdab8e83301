#include "Services/Progress/MetaProgress.h"

#include <algorithm>
#include <utility>

#include "Base/Format.h"
#include "Core/Meta/Cups/LeagueHistory.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Season/DailyBonus.h"
#include "Core/Meta/Season/RookieGoals.h"
#include "Core/Meta/Season/WeeklyStars.h"
#include "Core/Meta/Shop/CharacterStats.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Net/Rating.h"
#include "Services/Analytics.h"
#include "Services/Net/NetLog.h"
#include "Services/Progress/Booking.h"
#include "Services/SaveService.h"

namespace Tornik::Services
{
using namespace Core::Meta;
using Core::Net::Rating::LeagueOf;
using Progress::Booking;

// One race on its way into the player's state. The steps depend on each other's order.
class RaceBooking
{
public:
    explicit RaceBooking(const RaceSummary& race) : _race(race) {}

    RaceGains Run(std::int32_t worlds)
    {
        PayPlace();
        CountCups();
        MetaProgress::RollSeason(_booking); // a season that ended since has no part in this race
        _passFactor = MetaProgress::CatchUpFactor();
        const std::int32_t points = _state.SeasonPoints;
        const std::int32_t tier = SeasonPass::Tier(_state, _config);
        if (_race.CountsOnline())
            SeasonPass::AddRace(_state, _race.Won(), _config, _passFactor);
        _progress.Has = true;
        if (_race.IsRated)
            CountLeague();
        PayDailyBonus();
        PayGoals();
        _progress.PassGained = std::max(0, _state.SeasonPoints - points);
        _progress.PassTier = SeasonPass::Tier(_state, _config);
        _progress.PassTierUp = _progress.PassTier > tier;

        _state.PendingRatingPenalty = 0;
        _state.TotalPerfectLandings = SaturatingAdd(_state.TotalPerfectLandings, std::max(0, _race.PerfectLandings));
        _state.TotalWins = SaturatingAdd(_state.TotalWins, _race.Won() ? 1 : 0);
        CharacterStats::Record(_state, _race.Character, _race.Won());
        MetaProgress::EvaluateBadges(worlds);
        return _gains;
    }

private:
    void PayPlace()
    {
        RaceSummary paid = _race;
        if (_race.IsRated)
            paid.HalfCoins = !LeagueDay::Record(_state, _today, _config);
        _gains.Reward = RaceRewards::Compute(paid);
        _booking.Purse.AddCoins(_gains.Reward.Total());
        if (_race.IsRated)
            _booking.Predict(_race.Rid);
        else if (_race.IsStory)
            _booking.Claim(ClaimKinds::StoryStar,
                           RewardKeys::Story(_race.WorldIndex, _race.LevelIndex, _race.PreviousStars, _race.Stars));
        else if (!_race.IsLiveCup)
            _booking.Claim(_race.IsCup ? ClaimKinds::CupRace : ClaimKinds::Practice,
                           RewardKeys::Race(_race.Rank, _race.Finished, _race.PerfectLandings));
    }

    void CountCups()
    {
        const std::int32_t week = MetaProgress::Week();
        if (_race.IsLiveCup)
        {
            _gains.CupPoints = LiveCupMirror::Predict(_state, week, _config, _race.HumanRank, _race.Finished);
            const CupLiveState& cup = _state.CupLive;
            Net::NetLog::Write(Format("kupa: tahmin +{0} puan, toplam {1}, sira {2}/{3}, hak {4}/{5}, yaris {6}",
                                      _gains.CupPoints, cup.Points, _race.HumanRank, _race.Humans, cup.Used, cup.Max,
                                      _race.Rid));
        }
        else if (_race.IsCup)
        {
            _gains.Cup = WeeklyCup::Record(_state, _booking.Purse, week, _race.Finished, _race.FinishTicks, _config);
            const auto grant = [this](bool isPaid, std::string key, std::int32_t coins)
            {
                if (isPaid)
                    _booking.Grants.push_back(
                        {.Kind = std::string(ClaimKinds::Cup), .Key = std::move(key), .Coins = coins});
            };
            grant(_gains.Cup.Participation, RewardKeys::CupJoin(week), _config.CupParticipationCoins);
            grant(_gains.Cup.NewBest, RewardKeys::CupBest(week, _race.FinishTicks), _config.CupBestCoins);
            _booking.ClaimGrants();
        }
    }

    void CountLeague()
    {
        MetaProgress::SyncLeague();
        const std::int32_t before = _state.Rating;
        Core::Net::ProtectNote note{};
        _state.Rating = Core::Net::Rating::ApplyProtected(before, _race.RatingDelta, _state.RatedRaces,
                                                          _state.SeasonBestLeague, false, note);
        _progress.Rated = true;
        _progress.LeagueDelta = _state.Rating - before;
        _progress.LeagueNote =
            note == Core::Net::ProtectNote::None ? _race.RatingNote : static_cast<std::uint8_t>(note);
        if (_race.SkillSigma > 0)
        {
            _state.SkillMu = _race.SkillMu;
            _state.SkillSigma = _race.SkillSigma;
        }
        LeagueHistory::Push(_state, _progress.LeagueDelta, _race.HumanRank, _progress.LeagueNote);
        _state.RatedRaces = SaturatingAdd(_state.RatedRaces, 1);
        _state.SeasonBestLeague = std::max(_state.SeasonBestLeague, LeagueOf(_state.Rating));
        _progress.RatedRaces = _state.RatedRaces;
        _progress.RatingAfter = _state.Rating;
        _progress.LeagueBefore = LeagueOf(before);
        _progress.LeagueAfter = LeagueOf(_state.Rating);
        PayLeagueStars();
        _booking.Predict(_race.Rid);
    }

    void PayLeagueStars()
    {
        _progress.StarsGained = WeeklyStars::StarsFor(_race.HumanRank, _race.Humans);
        for (const StarReward& reward : WeeklyStars::Add(_state, MetaProgress::Week(), _progress.StarsGained, _config))
        {
            _progress.StarsCrossed = true;
            _booking.Purse.AddCoins(reward.Coins);
            _booking.Purse.AddGems(reward.Gems);
            SeasonPass::AddPoints(_state, reward.PassPoints, _passFactor);
            _progress.StarCoins += reward.Coins;
            _progress.StarGems += reward.Gems;
            _progress.StarWheel = std::max(_progress.StarWheel, reward.Wheel);
            Analytics::Log("reward_claimed",
                           {{"kind", "league_stars"}, {"threshold", reward.Threshold}, {"wheel", reward.Wheel}});
        }
        _progress.StarsTotal = _state.LeagueStars;
        _progress.StarsTarget = WeeklyStars::NextTarget(_progress.StarsTotal, _config);
    }

    void PayDailyBonus()
    {
        const DailyBonus::Result bonus = DailyBonus::Record(_state, _today, _race, _config);
        if (bonus.Earned)
        {
            _booking.Purse.AddCoins(_config.DailyBonusCoins);
            SeasonPass::AddPoints(_state, _config.DailyBonusPass, _passFactor);
        }
        if (_race.IsRated || _race.IsLiveCup)
            _booking.Predict(_race.Rid, _race.IsLiveCup);
        else
            _booking.Claim(ClaimKinds::DailyBonus, RewardKeys::DailyBonus(_race.Rank, _race.Finished));
        _progress.DailyBonus = bonus.Earned;
        _progress.DailyBanked = bonus.Banked;
        _progress.DailyUsed = DailyBonus::Used(_state, _today, _config);
        _progress.DailyTotal = _config.DailyBonusRaces;
        _progress.DailyCoins = _config.DailyBonusCoins;
        _progress.DailyPass = _config.DailyBonusPass * _passFactor;
    }

    void PayGoals()
    {
        const WeeklyGoals::List goals = MetaProgress::Goals();
        const std::int32_t week = MetaProgress::GoalWeek();
        WeeklyGoals::Apply(_state, goals, week, _race, _progress.StarsGained);
        const std::int32_t done =
            WeeklyGoals::ClaimCompleted(_state, goals, week, _booking.Purse, _config, _booking.Grants, _passFactor);
        _progress.GoalsDone = done;
        _progress.GoalCoins = done * _config.GoalCoins;
        _progress.GoalPass = done * _config.GoalPass * _passFactor;
        if (done > 0)
            Analytics::Log("reward_claimed", {{"kind", "weekly_goal"}, {"count", done}});
        if (const std::int32_t coins = RookieGoals::GrantCompleted(_state, _booking.Purse, _booking.Grants); coins > 0)
        {
            _progress.GoalCoins += coins;
            Analytics::Log("reward_claimed", {{"kind", "rookie_goal"}, {"coins", coins}});
        }
        _booking.ClaimGrants();
    }

    const RaceSummary& _race;
    MetaState& _state = SaveService::State();
    const LiveConfig& _config = MetaProgress::Config();
    const std::int32_t _today = MetaProgress::Today();
    RaceGains _gains;
    RaceProgress& _progress = _gains.Progress;
    Booking _booking;
    std::int32_t _passFactor = 1; // on every season point of this race
};

RaceGains MetaProgress::OnRaceFinished(const RaceSummary& race, std::int32_t worlds)
{
    const RaceGains gains = RaceBooking(race).Run(worlds);
    SaveService::Save();
    if (race.IsCup && !race.IsLiveCup)
        SyncCup();
    if (race.IsRated)
        SyncElite();
    Analytics::Log("race_finish", {{"world", race.WorldIndex},
                                   {"level", race.LevelIndex},
                                   {"story", race.IsStory},
                                   {"cup", race.IsCup},
                                   {"rank", race.Rank},
                                   {"finished", race.Finished},
                                   {"seconds", race.FinishSeconds},
                                   {"abilities", race.AbilitiesUsed},
                                   {"perfect", race.PerfectLandings},
                                   {"coins", gains.Reward.Total()}});
    return gains;
}

void MetaProgress::OnLiveCupRaceStarted(const std::string& race)
{
    MetaState& state = SaveService::State();
    if (!race.empty() && race == state.CupStartedRid)
        return; // built again, after a rejoin
    state.CupStartedRid = race;
    LiveCupMirror::RaceStarted(state, Week(), Config());
    SaveService::MarkDirty();
}

bool MetaProgress::TryBookOnline(const std::string& race)
{
    MetaState& state = SaveService::State();
    std::erase(state.UnseenRids, race); // the player came back into it
    return race.empty() || std::exchange(state.BookedRid, race) != race;
}

std::int32_t MetaProgress::GrantCampStep(CampStep step)
{
    Booking booking;
    const std::int32_t coins = Camp::Pass(SaveService::State(), step, booking.Purse);
    booking.Claim(ClaimKinds::Camp, RewardKeys::Camp(static_cast<std::uint8_t>(step)));
    return coins;
}

bool MetaProgress::TryWorldItemReward(Core::ItemKind item)
{
    Booking booking;
    if (!ItemAlbum::TryWorldReward(SaveService::State(), item, booking.Purse))
        return false;
    booking.Claim(ClaimKinds::WorldItem, RewardKeys::WorldItem(static_cast<std::uint8_t>(item)));
    SaveService::Save();
    Analytics::Log("reward_claimed", {{"kind", "world_item"}, {"coins", ItemAlbum::WorldItemCoins}});
    return true;
}

bool MetaProgress::TryAwardTrophy(std::int32_t world)
{
    const std::vector<std::string> owned = SaveService::State().Owned;
    if (!StoryGates::TryAwardTrophy(SaveService::State(), world))
        return false;
    Booking::ClaimItems(owned, ClaimKinds::Trophy, RewardKeys::Trophy(world));
    SaveService::Save();
    return true;
}
}
