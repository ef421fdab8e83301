#include <algorithm>
#include <numeric>

#include "Base/Format.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Core/Net/Rating.h"
#include "Race/Modes/CourseRace.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/GameLog.h"
#include "Services/Net/NetLog.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::Race
{
using namespace Services;
using Core::Meta::RaceSummary;
using Core::Modes::LobbyMode;
using Core::Net::Skill;
using Core::Net::StartInfo;
namespace SkillRating = Core::Net::SkillRating;

namespace
{
// Bots that pose as players are taken to be as good as the humans are on average.
std::vector<Skill> SkillsOf(const StartInfo& start, std::int32_t humans, std::size_t seats)
{
    std::vector<Skill> skills;
    Skill sum = {0, 0};
    for (std::int32_t seat = 0; seat < humans; ++seat)
    {
        skills.push_back(SkillRating::Sanitize(start.Skills[static_cast<std::size_t>(seat)]));
        sum = {sum.Mu + skills.back().Mu, sum.Sigma + skills.back().Sigma};
    }
    skills.resize(seats, SkillRating::Sanitize({sum.Mu / humans, sum.Sigma / humans}));
    return skills;
}

void Rate(RaceSummary& summary, const StartInfo& start, std::int32_t player, const std::vector<std::int32_t>& ranks)
{
    const auto seats = static_cast<std::int32_t>(ranks.size());
    const std::int32_t humans = std::min(start.PlayerCount, seats);
    const std::span parties(start.Parties);
    if (!start.AllSkillsKnown())
    {
        summary.RatingDelta = Core::Net::Rating::PartyDelta(player, parties, ranks, seats);
        return;
    }
    const std::vector<Skill> skills = SkillsOf(start, humans, ranks.size());
    auto reason = Core::Net::DeltaReason::Table;
    summary.RatingDelta = Core::Net::Rating::WeightedPartyDelta(player, parties, ranks, skills, seats, reason);
    if (reason != Core::Net::DeltaReason::Table)
        summary.RatingNote =
            static_cast<std::uint8_t>(Core::Net::Rating::WeightNoteBase + static_cast<std::int32_t>(reason));
    if (player < humans)
    {
        const Skill own = SkillRating::Update(skills, ranks)[static_cast<std::size_t>(player)];
        summary.SkillMu = own.Mu;
        summary.SkillSigma = own.Sigma;
    }
}
}

// As the room has seen it, where this device hasn't: what is paid and what is shown are the same place.
std::int32_t CourseRace::RankOf(std::int32_t seat) const
{
    const OnlineLink* const link = _scene.Link();
    if (const auto* const told = link && link->HasRunOut() ? ToldByRoom() : nullptr)
        if (const auto entrant = std::ranges::find(told->Entrants, seat, &Core::Net::RoomEntrant::Slot);
            entrant != told->Entrants.end() && entrant->Rank > 0)
            return entrant->Rank;
    return _stage.Race()->RankOf(seat);
}

// Places among the seats that count, by seat from 1.
std::vector<std::int32_t> CourseRace::RanksOf(std::int32_t seats) const
{
    std::vector<std::int32_t> places;
    for (std::int32_t seat = 0; seat < seats; ++seat)
        places.push_back(RankOf(seat));
    std::vector<std::int32_t> ranks;
    for (const std::int32_t place : places)
        ranks.push_back(1 + static_cast<std::int32_t>(
                                std::ranges::count_if(places, [&](std::int32_t other) { return other < place; })));
    return ranks;
}

RaceSummary CourseRace::Summarise() const
{
    const Core::RunnerState& player = _stage.PlayerSim()->State();
    const Core::LevelRef level = _session.SelectedLevel;
    RaceSummary summary{.Rank = RankOf(_stage.Player),
                        .Finished = player.Finished,
                        .PerfectLandings = player.PerfectLandings,
                        .AbilitiesUsed = player.AbilitiesUsed,
                        .ItemsUsed = player.ItemsUsed,
                        .WorldIndex = level.HasTrack() || _request.Cup ? level.WorldIndex : -1,
                        .LevelIndex = level.LevelIndex,
                        .IsStory = _stage.Level != nullptr,
                        .FinishSeconds = player.Finished ? static_cast<float>(player.FinishTick) / 60 : -1,
                        .IsCup = _request.Cup.has_value(),
                        .FinishTicks = player.Finished ? player.FinishTick : -1,
                        .Character =
                            static_cast<std::int32_t>(_stage.Elements[static_cast<std::size_t>(_stage.Player)])};
    if (_stage.Level)
    {
        summary.Stars = std::max(0, _session.Last.Stars);
        summary.PreviousStars = std::max(0, _session.Last.PreviousStars);
    }
    if (_scene.Online())
        SummariseOnline(summary);
    return summary;
}

void CourseRace::SummariseOnline(RaceSummary& summary) const
{
    const StartInfo& start = _scene.Link()->Start();
    const Net::NetService& net = _scene.Link()->Net();
    const LobbyMode mode = net.Mode();
    if (mode != LobbyMode::Cup && mode != LobbyMode::Public)
    {
        summary.NoCoins = summary.IsFriendly = true;
        return;
    }
    summary.Rid = net.RaceRid();
    summary.IsCup = summary.IsLiveCup = mode == LobbyMode::Cup;
    summary.IsRated = mode == LobbyMode::Public;
    const auto entrants = static_cast<std::int32_t>(_stage.Race()->Entrants().size());
    const bool allCount = summary.IsLiveCup || start.HiddenBots();
    const std::vector<std::int32_t> ranks = RanksOf(allCount ? entrants : std::clamp(start.PlayerCount, 0, entrants));
    summary.Humans = static_cast<std::int32_t>(ranks.size());
    const bool isCounted = _stage.Player >= 0 && _stage.Player < summary.Humans;
    summary.HumanRank = isCounted ? ranks[static_cast<std::size_t>(_stage.Player)] : summary.Humans;
    if (summary.IsRated && isCounted)
        Rate(summary, start, _stage.Player, ranks);
}

// The one place where a race is booked: once, even if the player comes back to it after the program had ended.
void CourseRace::Book()
{
    if (std::exchange(_isBooked, true) || _request.IsReplay)
        return;
    const OnlineLink* const link = _scene.Link();
    if (link && !MetaProgress::TryBookOnline(link->Net().RaceRid()))
        return;
    const SaveTogether together; // the stars and what they pay
    MarkTutorialDone(true);
    PlayerProgress::CountRace();
    if (_stage.Level)
        BookStars();
    if (link && (_scene.PlayerFinished() ? link->BotFinished(_stage.Player) : link->IsBotDriving()))
        GameLog::Info("Race: bitisi bot yapti ya da yaris biterken bot suruyordu: odul yok, lig cezasini sunucu yazar");
    else
        Pay();
}

void CourseRace::BookStars()
{
    const Core::RunnerState& player = _stage.PlayerSim()->State();
    const std::int32_t rank = _stage.Race()->RankOf(_stage.Player);
    const Core::LevelRef level = _session.SelectedLevel;
    SaveService::State().SetQuickLevel(level.WorldIndex, level.LevelIndex);
    GameSession::Outcome& last = _session.Last;
    last.PreviousStars = PlayerProgress::Stars(level.WorldIndex, level.LevelIndex);
    last.PreviousBestTicks = PlayerProgress::BestTicks(level.WorldIndex, level.LevelIndex);
    last.Stars = Core::LevelRef::StarsFor(rank, player.Finished);
    last.UnlockedNext = PlayerProgress::RecordStars(level.WorldIndex, level.LevelIndex, last.Stars);
    last.Record =
        player.Finished && PlayerProgress::RecordBest(level.WorldIndex, level.LevelIndex, rank, player.FinishTick);
}

void CourseRace::Pay()
{
    RaceSummary summary = Summarise();
    const auto worlds = static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
    (void)MetaProgress::Goals(); // of this season, whose progress is compared
    _session.Last.QuestsBefore = PlayerProgress::S().GoalProgress;
    const Core::Meta::RaceGains gains = MetaProgress::OnRaceFinished(summary, std::max(1, worlds));
    if (summary.IsRated)
    {
        summary.RatingDelta = gains.Progress.LeagueDelta;
        summary.RatingNote = gains.Progress.LeagueNote;
        const Core::Meta::MetaState& state = PlayerProgress::S();
        Net::NetLog::Write(Format("lig: {0:+#;-#;0} (not {1}, sira {2}/{3}), puan {4}, beceri {5:0.00}/{6:0.00}",
                                  summary.RatingDelta, static_cast<std::int32_t>(summary.RatingNote), summary.HumanRank,
                                  summary.Humans, state.Rating, state.SkillMu, state.SkillSigma));
    }
    _session.RecordReward(summary, gains);
    if (!_stage.Level || !MetaProgress::TryAwardTrophy(summary.WorldIndex))
        return;
    _session.Last.TrophyWorld = summary.WorldIndex;
    const auto* const flyer = CosmeticCatalog::OfTheGame().Get(Core::Meta::Flyers::ForWorld(summary.WorldIndex));
    _session.Last.TrophyFlyer = flyer ? flyer->DisplayName : std::string();
}
}
