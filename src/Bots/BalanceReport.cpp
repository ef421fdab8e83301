/*
 * Runs a plan's races one after the other and boils them down to the averages, ratios and
 * percentiles of one report, which Summary prints in Turkish. For each race Run builds new
 * entrants, steps the simulation and lets a RaceWatch look at it after every step, since gaps,
 * hits and ranks along the way can't be read from the end state. Totals then adds up the watch and
 * the final runner states. Only when all races are in are the sums divided.
 */
#include "Bots/BalanceReport.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Bots
{
using namespace Core;

namespace
{
using Ranks = std::array<std::int32_t, RaceSim::MaxEntrants>;

// A part of nothing is 0, so a report without, say, any boost shows 0 and not a division by zero.
float Ratio(std::int32_t part, std::int32_t whole)
{
    return whole < 1 ? 0 : static_cast<float>(part) / static_cast<float>(whole);
}

float Seconds(std::int32_t ticks)
{
    return static_cast<float>(ticks) * TickSeconds;
}

// One use of an ability: the step at which it was seen and who used it.
struct Ability
{
    std::int32_t Step;
    std::int32_t Entrant;
};

// An entrant's own uses don't count as company. Two entrants within the window make both of their
// uses synchronised, so a lone pair adds 2 to the count, not 1.
bool IsSynchronised(const Ability& ability, const std::vector<Ability>& all)
{
    return std::any_of(all.begin(), all.end(),
                       [&](const Ability& other) {
                           return other.Entrant != ability.Entrant &&
                                  std::abs(other.Step - ability.Step) <= BalanceReport::SyncWindowTicks;
                       });
}

// The standard deviation over all uses, divided by the full count. Steps 100 and 300 have the mean
// 200 and the squares 10000 each, which gives 100 ticks, turned into seconds. The list must not be
// empty; AddAbilities asks only with two or more.
float DeviationSeconds(const std::vector<Ability>& abilities)
{
    const auto count = static_cast<float>(abilities.size());
    float sum = 0;
    for (const Ability& ability : abilities)
        sum += static_cast<float>(ability.Step);
    const float mean = sum / count;
    float squares = 0;
    for (const Ability& ability : abilities)
        squares += (static_cast<float>(ability.Step) - mean) * (static_cast<float>(ability.Step) - mean);
    return std::sqrt(squares / count) * TickSeconds;
}

// What only shows while a race runs.
class RaceWatch
{
public:
    // Keeps a reference, so the race must outlive the watch.
    explicit RaceWatch(const RaceSim& race) : _race(race), _ranks(BalanceReport::LastWindowTicks) {}

    // To be called once after each step of the race. The step number goes up last, because the
    // abilities and the ring of ranks are both filed under the current one.
    void AfterStep()
    {
        for (std::int32_t i = 0; i < Count(); ++i)
            WatchRunner(i);
        WatchField();
        ++_step;
    }

    // Asks whether the one who leads now was first when the window began, so it is meant for the
    // end of the race. Without a finisher there is no window, and the answer is false.
    [[nodiscard]] bool LeaderChanged() const { return _window && (*_window)[_race.Standings()[0].EntrantIndex] != 1; }
    [[nodiscard]] bool AnyRankChanged() const
    {
        for (std::int32_t i = 0; _window && i < Count(); ++i)
            if (_race.RankOf(i) != (*_window)[i])
                return true;
        return false;
    }

    std::vector<Ability> Abilities;
    std::int32_t HazardHits = 0;
    std::int32_t ItemHits = 0;
    std::int32_t StunTicks = 0;
    std::int32_t Stuck = 0;
    float LargestGap = 0; // metres from the first to the last who still run
    float LeaderGap = 0;  // metres to the second when the first finished

private:
    // What the step before left behind for one runner; the watch finds events by comparing it with
    // the state now.
    struct Seen
    {
        std::int32_t Abilities = 0;
        std::int32_t LastHitTick = -1;
        std::int32_t StillTicks = 0;
        bool Stuck = false;
    };

    [[nodiscard]] std::int32_t Count() const { return static_cast<std::int32_t>(_race.Entrants().size()); }
    [[nodiscard]] const RunnerState& StateOf(std::int32_t i) const { return _race.StateOf(i); }

    void WatchRunner(std::int32_t i)
    {
        const RunnerState& s = StateOf(i);
        Seen& seen = _seen[i];
        // Notes that the counter has moved, not by how much. The ability total of the report comes
        // from the runner's own counter instead.
        if (s.AbilitiesUsed != seen.Abilities)
            Abilities.push_back({_step, i});
        seen.Abilities = s.AbilitiesUsed;
        // A new tick means a new hit. A negative source counts as a hazard, any other as an item;
        // hits that share a tick count once.
        if (s.LastHitTick != seen.LastHitTick)
            ++(s.LastHitFrom < 0 ? HazardHits : ItemHits);
        seen.LastHitTick = s.LastHitTick;
        StunTicks += s.StunRemaining > 0;

        // Standing still because of a stun or while waiting to respawn isn't being stuck; either
        // one sets the count back to 0, as does moving again.
        const bool still = !s.Finished && s.Speed < 1 && s.RespawnRemaining <= 0 && s.StunRemaining <= 0;
        seen.StillTicks = still ? seen.StillTicks + 1 : 0;
        // Counts a runner once in a race at the most, however often it gets stuck again.
        if (seen.StillTicks == BalanceReport::StuckTicks && !seen.Stuck)
        {
            seen.Stuck = true;
            ++Stuck;
        }
    }

    void WatchField()
    {
        float first = std::numeric_limits<float>::lowest();
        float last = std::numeric_limits<float>::max();
        bool finished = false;
        // The slot of the oldest step is overwritten, so the ring holds the last LastWindowTicks
        // steps, this one included.
        Ranks& ranks = _ranks[_step % BalanceReport::LastWindowTicks];
        for (std::int32_t i = 0; i < Count(); ++i)
        {
            const RunnerState& s = StateOf(i);
            ranks[i] = _race.RankOf(i);
            finished = finished || s.Finished;
            // Finished runners are left out, so the gap is between those still racing.
            if (!s.Finished)
            {
                first = std::max(first, s.X);
                last = std::min(last, s.X);
            }
        }
        // When everybody has finished, `first` is still the lowest value and `last` the highest,
        // and the difference would be nonsense. A single runner has no gap either.
        if (first > last)
            LargestGap = std::max(LargestGap, first - last);
        // Happens once, at the step that shows the first finisher. The slot after the current one
        // is the oldest: with a ring of 100, step 104 has just filled slot 4, and slot 5 still
        // holds step 5.
        if (finished && !_window)
        {
            // The oldest step that is still known, which is the start in a short race.
            _window = _ranks[_step < BalanceReport::LastWindowTicks ? 0 : (_step + 1) % BalanceReport::LastWindowTicks];
            LeaderGap = GapOfFirstTwo();
        }
    }

    // Sorts only the two largest positions to the front, finished runners included: 90, 120 and
    // 117 give 3. One runner alone has a gap of 0.
    [[nodiscard]] float GapOfFirstTwo() const
    {
        if (Count() < 2)
            return 0;
        std::vector<float> places;
        for (std::int32_t i = 0; i < Count(); ++i)
            places.push_back(StateOf(i).X);
        std::ranges::partial_sort(places, places.begin() + 2, std::greater());
        return places[0] - places[1];
    }

    const RaceSim& _race;
    std::int32_t _step = 0;
    std::array<Seen, RaceSim::MaxEntrants> _seen;
    std::vector<Ranks> _ranks;    // of the last steps, in a ring
    std::optional<Ranks> _window; // when the last window began
};

// Sums over all races.
struct Totals
{
    explicit Totals(std::int32_t entrants) : FinishTicks(entrants), Finishes(entrants) {}

    // To be called once per race, after its last step. All entrants are expected in the same order
    // in every race, since the finishes are summed by index.
    void Add(const RaceSim& race, const RaceWatch& watch)
    {
        AddAbilities(watch.Abilities);
        HazardHits += watch.HazardHits;
        ItemHits += watch.ItemHits;
        StunTicks += watch.StunTicks;
        LeaderGap += watch.LeaderGap;
        LargestGaps.push_back(watch.LargestGap);

        std::vector<std::int32_t> finishes;
        std::int32_t first = std::numeric_limits<std::int32_t>::max();
        std::int32_t last = 0;
        for (std::size_t i = 0; i < Finishes.size(); ++i)
        {
            const RunnerState& s = race.StateOf(i);
            // Who didn't finish counts as ending with the race, which widens the spread. The
            // average finish and the win margin below take real finishes only.
            const std::int32_t end = s.Finished ? s.FinishTick : race.RaceTick();
            first = std::min(first, end);
            last = std::max(last, end);
            if (s.Finished)
            {
                finishes.push_back(end);
                FinishTicks[i] += end;
                ++Finishes[i];
            }
            AddCounters(s);
        }
        FinishSpread += Seconds(last - first);
        std::ranges::sort(finishes);
        // A race with fewer than two finishers has no margin and is missing from the median,
        // rather than pulling it down with a 0.
        if (finishes.size() > 1)
            WinMargins.push_back(Seconds(finishes[1] - finishes[0]));
    }

    std::int32_t Hits = 0;
    std::int32_t HazardHits = 0;
    std::int32_t ItemHits = 0;
    std::int32_t Crashes = 0;
    std::int32_t ItemsUsed = 0;
    std::int32_t HeldUsed = 0;
    std::int32_t Abilities = 0;
    std::int32_t Supernovas = 0;
    std::int32_t Boosts = 0;
    std::int32_t BoostPasses = 0;
    std::int32_t Ledges = 0;
    std::int32_t StunTicks = 0;
    std::int32_t AbilityEvents = 0;
    std::int32_t Synchronised = 0;
    std::int32_t RacesWithDeviation = 0;
    float Deviation = 0;    // seconds
    float FinishSpread = 0; // seconds
    float LeaderGap = 0;    // metres
    std::vector<float> LargestGaps;
    std::vector<float> WinMargins;
    std::vector<std::int32_t> FinishTicks; // by entrant, as the next one
    std::vector<std::int32_t> Finishes;

private:
    void AddAbilities(const std::vector<Ability>& abilities)
    {
        AbilityEvents += static_cast<std::int32_t>(abilities.size());
        for (const Ability& ability : abilities)
            Synchronised += IsSynchronised(ability, abilities);
        // A single use has no spread. Such races are left out of the divisor too, which is why
        // they have a count of their own.
        if (abilities.size() > 1)
        {
            Deviation += DeviationSeconds(abilities);
            ++RacesWithDeviation;
        }
    }

    // The runner's counters run over the whole race, so they are added once at its end and not at
    // each step.
    void AddCounters(const RunnerState& s)
    {
        Hits += s.HitsTaken;
        Crashes += s.ObstacleHits;
        ItemsUsed += s.ItemsUsed;
        HeldUsed += s.ItemsHeldUsed;
        Abilities += s.AbilitiesUsed;
        Supernovas += s.SupernovasUsed;
        Boosts += s.BoostsUsed;
        BoostPasses += s.BoostPasses;
        Ledges += s.LedgesTaken;
    }
};

// Makes new simulations and inputs for each race, so nothing carries over from the one before.
// Entrant 0 is marked as the player.
std::vector<RaceEntrant> EntrantsOf(const BalanceReport::Plan& plan, std::uint32_t raceSeed)
{
    std::vector<RaceEntrant> entrants;
    for (std::int32_t i = 0; i < plan.Entrants; ++i)
    {
        MovementParams movement = plan.Movement;
        // The list of multipliers may be shorter than the field; the others keep the plan's
        // speeds. `movement` is a copy, so the factors don't pile up from one entrant to the next.
        if (i < static_cast<std::int32_t>(plan.SpeedMultipliers.size()))
        {
            movement.BaseSpeed *= plan.SpeedMultipliers[i];
            movement.MaxSpeed *= plan.SpeedMultipliers[i];
        }
        entrants.push_back({.Name = Format("E{0}", i),
                            .Sim = std::make_shared<RunnerSim>(movement, plan.Track),
                            .Input = plan.Inputs(i, raceSeed),
                            .IsPlayer = i == 0});
    }
    return entrants;
}
}

BalanceReport BalanceReport::Run(const Plan& plan)
{
    BalanceReport report;
    report.Races = plan.Races;
    report.WinsByEntrant.resize(plan.Entrants);
    Totals sum(plan.Entrants);
    for (std::int32_t i = 0; i < plan.Races; ++i)
    {
        // Depends on the plan's seed and the race's number only, so a plan can be run again with
        // the same seeds. Plan seed 1 and race 2 give 7919 + 209458 = 217377.
        const std::uint32_t seed = plan.Seed * 7919 + static_cast<std::uint32_t>(i) * 104729;
        RaceSim race(plan.Track, EntrantsOf(plan, seed), seed, plan.Tuning);
        race.Items().SignatureItem = plan.Signature;
        RaceWatch watch(race);
        // A race that doesn't end by itself is cut off after MaxTicks and still counts: whoever
        // stands first then gets the win, finished or not.
        for (std::int32_t step = 0; step < MaxTicks && !race.Finished(); ++step)
        {
            race.Step();
            watch.AfterStep();
        }
        ++report.WinsByEntrant[race.Standings()[0].EntrantIndex];
        report.LeaderChangedInLastWindow += watch.LeaderChanged();
        report.AnyRankChangedInLastWindow += watch.AnyRankChanged();
        report.Stuck += watch.Stuck;
        sum.Add(race, watch);
    }

    // One run is one entrant in one race; figures per runner are divided by this, figures per race
    // by the races alone.
    const std::int32_t runs = plan.Entrants * plan.Races;
    const auto races = static_cast<float>(plan.Races);
    for (std::int32_t i = 0; i < plan.Entrants; ++i)
    {
        const std::int32_t finishes = sum.Finishes[i];
        // -1 stands for an entrant that never finished, as 0 would read as a very fast one.
        report.AverageFinishByEntrant.push_back(
            finishes == 0 ? -1 : Seconds(sum.FinishTicks[i]) / static_cast<float>(finishes));
        report.Unfinished += plan.Races - finishes;
    }
    report.AverageHitsPerRace = Ratio(sum.Hits, plan.Races);
    report.AverageItemsUsedPerRace = Ratio(sum.ItemsUsed, plan.Races);
    report.AverageAbilitiesPerRunnerPerRace = Ratio(sum.Abilities, runs);
    report.SupernovaRatio = Ratio(sum.Supernovas, sum.Abilities);
    report.HeldThenUsedRatio = Ratio(sum.HeldUsed, sum.ItemsUsed);
    report.BoostPassRatio = Ratio(sum.BoostPasses, sum.Boosts);
    report.AverageFinishSpread = sum.FinishSpread / races;
    report.AverageLeaderGapAtWindow = sum.LeaderGap / races;
    report.AbilitySyncRatio = Ratio(sum.Synchronised, sum.AbilityEvents);
    report.AbilityTimeSpread =
        sum.RacesWithDeviation == 0 ? 0 : sum.Deviation / static_cast<float>(sum.RacesWithDeviation);
    // Percentile sorts the list it is given, which does no harm here because the order of the
    // races no longer matters.
    report.WinMarginMedian = Percentile(sum.WinMargins, 0.5f);
    report.MaxGapP90 = Percentile(sum.LargestGaps, 0.9f);
    report.AverageStunPerRunner = Seconds(sum.StunTicks) / static_cast<float>(runs);
    // The most that could be taken is every ledge by every runner in every race. On a track
    // without ledges Ratio makes it 0.
    report.LedgeTakeRatio = Ratio(sum.Ledges, runs * static_cast<std::int32_t>(plan.Track->Ledges().size()));
    report.CrashesPerRunner = Ratio(sum.Crashes, runs);
    report.HazardHitsPerRunner = Ratio(sum.HazardHits, runs);
    report.ItemHitsPerRunner = Ratio(sum.ItemHits, runs);
    return report;
}

float BalanceReport::Percentile(std::vector<float>& values, float p)
{
    if (values.empty())
        return 0;
    std::ranges::sort(values);
    const auto last = static_cast<std::int32_t>(values.size()) - 1;
    return values[std::clamp(TruncateToInt(RoundHalfEven(static_cast<float>(last) * p)), 0, last)];
}

// The spans of 20, 5 and 2 seconds and the targets in brackets are plain text here. They don't
// follow LastWindowTicks, StuckTicks or SyncWindowTicks, so a change there needs one here as well.
std::string BalanceReport::Summary(std::span<const std::string> entrantNames) const
{
    // Cuts the decimals off instead of rounding: 0.258 is shown as 25.
    const auto percent = [](float ratio) { return TruncateToInt(ratio * 100); };
    std::string text = Format("Denge raporu: {0} yaris; son 20 s'de lider degisti: %{1}, herhangi sira degisti: %{2}; "
                              "vurus/yaris {3:0.0}; esya/yaris {4:0.0}; bitiremeyen {5}\n",
                              Races, percent(ChurnRatio()), percent(AnyRankChurnRatio()), AverageHitsPerRace,
                              AverageItemsUsedPerRace, Unfinished);
    text += Format("  Faz 3.5: yetenek/kosucu/yaris {0:0.00} (hedef 2,5-4); Supernova %{1} (25-40); "
                   "tutup-kullanma %{2} (>=30); Hiz ile gecis %{3} (>=50)\n",
                   AverageAbilitiesPerRunnerPerRace, percent(SupernovaRatio), percent(HeldThenUsedRatio),
                   percent(BoostPassRatio));
    text += Format("  Kopma: bitis yayilimi {0:0.0} s (hedef <= 6); son 20 s'de lider-2. farki {1:0.0} m\n",
                   AverageFinishSpread, AverageLeaderGapAtWindow);
    text += Format("  takilan (5 s hiz<1): {0}; bitiremeyen = yaris kapaninca 10 s+ geride\n", Stuck);
    text += Format("  v2: ayni 2 s'de yetenek %{0} (<=25); yayilim {1:0.0} s (>=8); kazanma farki medyan {2:0.00} s "
                   "(<=1,5); en buyuk kopma p90 {3:0.0} m (<=20); sendeleme/kosucu {4:0.0} s (<=6); kestirme alma %{5} "
                   "(35-70)\n",
                   percent(AbilitySyncRatio), AbilityTimeSpread, WinMarginMedian, MaxGapP90, AverageStunPerRunner,
                   percent(LedgeTakeRatio));
    text += Format("  sendeleme kaynagi/kosucu: carpma {0:0.0}, tehlike {1:0.0}, esya {2:0.0}\n", CrashesPerRunner,
                   HazardHitsPerRunner, ItemHitsPerRunner);
    // Entrants beyond the given names appear as E and their index, the same name that EntrantsOf
    // gave them in the race.
    for (std::size_t i = 0; i < WinsByEntrant.size(); ++i)
        text += Format("  {0}: kazanma {1}/{2}, ort. bitis {3:0.0} s\n",
                       i < entrantNames.size() ? entrantNames[i] : Format("E{0}", i), WinsByEntrant[i], Races,
                       AverageFinishByEntrant[i]);
    return text;
}
}
