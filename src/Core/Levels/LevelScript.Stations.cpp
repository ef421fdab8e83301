#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "Base/Format.h"
#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Levels/LevelRules.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/StationPlacement.h"

namespace Tornik::Core
{
namespace
{
using namespace LevelScript;

constexpr std::string_view Box = "ItemBox_8";
constexpr float BoxCenter = 4;

constexpr float StationCost = 3;
constexpr float GrowWeight = 0.5f; // per metre of change
constexpr float GrowBlocked = 50'000;
constexpr float GrowRoomMeters = 16;
constexpr float Infeasible = 100'000;
constexpr float InfeasibleWeight = 1000; // per metre beyond the limit
constexpr float MinCenters = 40.5f;
constexpr float CalmWeight = 200;
constexpr float FeastWeight = 0.1f;
constexpr float FeastCrowded = 10;

struct Rebuild
{
    std::string_view Piece;
    std::array<std::string_view, 3> With;
};
constexpr Rebuild Rebuilds[] = {
    {"Flat_45", {"Flat_16", Box, "Flat_20"}},
    {"Flat_45", {"Flat_20", Box, "Flat_16"}},
    {"Flat_45", {"Flat_20", Box, "Flat_20"}},
    {"Flat_45", {"Flat_16", Box, "Flat_16"}},
    {"Flat_45", {"Flat_30", Box}},
    {"Flat_45", {Box, "Flat_30"}},
    {"Flat_30", {"Flat_20", Box}},
    {"Flat_30", {"Flat_16", Box}},
    {"Flat_30", {Box, "Flat_20"}},
    {"Flat_30", {Box, "Flat_16"}},
    {"Flat_20", {"Flat_16", Box}},
    {"Flat_20", {Box, "Flat_16"}},
};

std::span<const std::string_view> NamesOf(const Rebuild& rebuild)
{
    return std::span(rebuild.With).first(rebuild.With.back().empty() ? 2 : 3);
}

// Throws runners into the air, so that no box may follow at once.
bool Launch(std::string_view piece)
{
    return piece.starts_with("Bounce_") || piece.starts_with("Ramp_");
}

std::string Joined(std::span<const std::string_view> names)
{
    std::string text;
    for (const auto name : names)
        text.append(text.empty() ? "" : "|").append(name);
    return text;
}

template <typename T>
int Compare(const T& a, const T& b)
{
    return a < b ? -1 : b < a ? 1 : 0;
}

bool Overlaps(const std::vector<Range>& ranges, float from, float to)
{
    return std::any_of(ranges.begin(), ranges.end(), [&](const Range& r) { return from < r.To && to > r.From; });
}
bool InAny(const std::vector<Range>& ranges, float x)
{
    return std::any_of(ranges.begin(), ranges.end(), [x](const Range& r) { return r.From <= x && x <= r.To; });
}

// Where obstacles and hazards slow the runners.
std::vector<Range> SlowItems(const TrackProfile& track)
{
    std::vector<Range> slow;
    for (const ObstacleSpan& obstacle : track.Obstacles())
        slow.push_back({obstacle.Start, obstacle.End});
    for (const HazardSpan& hazard : track.Hazards())
        slow.push_back({hazard.X - hazard.Radius, hazard.X + hazard.Radius});
    return slow;
}

// Where runners will meet a new station: a fork begins with its ground box, before the centre. These are the cases in
// which typing will make no fork of it.
float MeasurePoint(const PieceList& pieces, int box, const TrackProfile& track, float center, const BoxWorld& world)
{
    const bool single = HardAhead(pieces, box, StripLookahead, world) ||
                        world.IsOpenBeat(NextBeat(pieces, box, StripLookahead)) || AfterGap(pieces, box) ||
                        !BoxLayoutGrammar::ChoiceIssue(track, center - SpotOffset).empty();
    return single ? center : center - SpotOffset;
}

// The track as it would be with one slot applied.
struct Trial
{
    TrackProfile Track;
    std::vector<BoxLayoutGrammar::Section> Technical;
    float Center;
    float Point;

    Trial(PieceList pieces, const Slot& slot, const BoxWorld& world) : Trial(Applied(std::move(pieces), slot), world) {}

private:
    struct Edited
    {
        PieceList Pieces;
        int Box;
    };
    static Edited Applied(PieceList pieces, const Slot& slot)
    {
        Apply(pieces, slot);
        const auto inside = std::find(slot.With.begin(), slot.With.end(), Box) - slot.With.begin();
        return {std::move(pieces), slot.Piece + (slot.With.empty() ? 0 : static_cast<int>(inside))};
    }
    Trial(const Edited& edited, const BoxWorld& world)
        : Track(Profile(edited.Pieces)), Technical(BoxLayoutGrammar::TechnicalSections(Track)),
          Center(BoxCenter + PieceLibrary::TotalLength({edited.Pieces.begin(), edited.Pieces.begin() + edited.Box})),
          Point(MeasurePoint(edited.Pieces, edited.Box, Track, Center, world))
    {
    }
};

std::string_view SlotArt(const PieceList& pieces, const Slot& slot, const BoxWorld& world)
{
    const Trial trial(pieces, slot, world);
    if (BoxLayoutGrammar::InTechnical(trial.Technical, trial.Point))
        return "teknik gecit icinde";
    const auto choice = BoxLayoutGrammar::ChoiceIssue(trial.Track, trial.Point);
    return choice.empty() ? BoxLayoutGrammar::ArtIssue(trial.Track, trial.Point) : choice;
}

struct Solution
{
    float Cost;
    std::vector<int> Picks; // slots, the last one on the track first
};

// Everything that placing needs to know of the track before the first box is added.
class Placement
{
public:
    static constexpr int NoSlot = -1;

    Placement(const PieceList& pieces, const BoxWorld& world, const Zones& zones)
        : _track(Profile(pieces)), _feast(FeastZones::Of(_track)), _slow(SlowItems(_track)), _slots(Slots(pieces))
    {
        std::stable_sort(_slots.begin(), _slots.end(),
                         [](const Slot& a, const Slot& b) { return CompareSlots(a, b) < 0; });
        const auto decisions = LevelRules::DecisionPoints(_track);
        for (const Slot& slot : _slots)
        {
            _costs.push_back(SlotPenalty(pieces, slot, world, !InAny(zones.Relax, slot.Center)));
            if (!MayGrow(slot, decisions, zones))
                _costs.back().Penalty += GrowBlocked;
        }
    }

    [[nodiscard]] const TrackProfile& Track() const { return _track; }
    [[nodiscard]] const Slot& SlotAt(int index) const { return _slots[index]; }
    [[nodiscard]] float ArtOf(const std::vector<int>& picks) const
    {
        float art = 0;
        for (const int pick : picks)
            art += CostAt(pick).Penalty;
        return art;
    }

    // The cheapest way from one station to the next, without the slot `forbidden`.
    [[nodiscard]] Solution Solve(const BoxLayoutGrammar::Spot& from, const BoxLayoutGrammar::Spot& to,
                                 int forbidden = NoSlot) const
    {
        std::vector<Node> nodes = {{.Point = from.X, .Center = from.Center}};
        for (int i = 0; i < static_cast<int>(_slots.size()); ++i)
            if (const Slot& slot = SlotAt(i); i != forbidden && from.X + 1 < slot.Center && slot.Center < to.X - 1)
                nodes.push_back({.Point = slot.Center - CostAt(i).Offset,
                                 .Center = slot.Center,
                                 .Grow = slot.Grow,
                                 .Own = CostAt(i).Penalty + StationCost + GrowWeight * std::abs(slot.Grow),
                                 .Slot = i});
        nodes.push_back({.Point = to.Last(), .Center = to.Center});
        for (std::size_t i = 1; i < nodes.size(); ++i)
            Reach(nodes, i);

        Solution solution{nodes.back().Best, {}};
        for (std::size_t i = nodes.back().From; i != 0; i = nodes[i].From)
            solution.Picks.push_back(nodes[i].Slot);
        return solution;
    }

private:
    struct Node
    {
        float Point;
        float Center;
        float Grow = 0;
        float Own = 0;
        int Slot = NoSlot;
        float Best = 0;
        std::size_t From = 0;
    };

    [[nodiscard]] const SlotCost& CostAt(int index) const { return _costs[index]; }

    void Reach(std::vector<Node>& nodes, std::size_t index) const
    {
        Node& to = nodes[index];
        to.Best = std::numeric_limits<float>::infinity();
        for (std::size_t i = 0; i < index; ++i)
        {
            const Node& from = nodes[i];
            if (from.Slot != NoSlot && to.Slot != NoSlot && SlotAt(from.Slot).Piece == SlotAt(to.Slot).Piece)
                continue;
            const float cost =
                from.Best + to.Own +
                Edge(to.Point + from.Grow - from.Point, to.Center + from.Grow - from.Center,
                     _feast.Contains((to.Point + from.Point) / 2), Overlaps(_slow, from.Point, to.Point));
            if (cost < to.Best)
            {
                to.Best = cost;
                to.From = i;
            }
        }
    }

    // Whether the pacing of decisions leaves room for what a slot adds to the track.
    [[nodiscard]] bool MayGrow(const Slot& slot, const std::vector<float>& decisions, const Zones& zones) const
    {
        if (slot.Grow <= 0)
            return true;
        constexpr float JustBefore = 0.01f;
        const float x = slot.With.empty() ? slot.Center - (BoxCenter + JustBefore) : slot.Center;
        const Room room = DecisionRoom(decisions, x, _track.Length());
        return room.Meters >= (room.Edge ? slot.Grow : GrowRoomMeters) && !InAny(zones.NoGrow, x);
    }

    const TrackProfile _track;
    const FeastZones _feast;
    const std::vector<Range> _slow;
    std::vector<Slot> _slots;
    std::vector<SlotCost> _costs;
};

// Why a box stands at a place that breaks a rule, found by solving its stretch again without that place.
std::string Explain(const Placement& placement, const Solution& solution, const Solution& without, bool relaxed)
{
    constexpr float MuchBetter = 75;
    const float art = placement.ArtOf(solution.Picks);
    const float otherArt = placement.ArtOf(without.Picks);
    std::string reason;
    if (relaxed)
        reason = Format("tur ritmi: bu aralikta 13 m kurali tutarsa bir tur {0:0} m'yi asar",
                        BoxLayoutGrammar::SameTypeMaxMeters);
    else if (without.Cost >= Infeasible)
        reason = "sert sinir bozulur (kuru bolge > 80 m ya da durak < 40 m)";
    else if (otherArt <= art - MuchBetter)
        reason = Format("ihlal kalkar ama engelli bir aralik {0:0} m'yi (yavas arazide 8 s) asar", CalmTarget);
    else
        reason = "yer degisse de ihlal kalir (baska yer de kurali bozar)";
    return Format("kural motoru; o yer yasaklaninca: {0} (sanat cezasi {1:0} → {2:0})", reason, art, otherArt);
}
}

std::vector<LevelScript::Slot> LevelScript::Slots(const PieceList& pieces)
{
    std::vector<Slot> slots;
    const auto isBox = [&](std::size_t i) { return i < pieces.size() && IsBoxPiece(pieces[i]); };
    float start = 0;
    for (std::size_t i = 0; i < pieces.size(); start += PieceLibrary::LengthOf(pieces[i++]))
    {
        if (isBox(i) || isBox(i + 1) || (i > 0 && isBox(i - 1)))
            continue;
        const int piece = static_cast<int>(i);
        const bool boxFirst = i == 0 || !Launch(pieces[i - 1]); // whether a box may begin here
        for (const Rebuild& rebuild : Rebuilds)
        {
            const auto with = NamesOf(rebuild);
            if (rebuild.Piece != pieces[i] || (with.front() == Box && !boxFirst))
                continue;
            const float before = with.front() == Box ? 0 : PieceLibrary::LengthOf(with.front());
            const float grow =
                PieceLibrary::TotalLength({with.begin(), with.end()}) - PieceLibrary::LengthOf(pieces[i]);
            slots.push_back({piece, with, start + before + BoxCenter, grow});
        }
        if (i > 0 && boxFirst)
            slots.push_back({piece, {}, start + BoxCenter, PieceLibrary::LengthOf(Box)});
    }
    return slots;
}

int LevelScript::CompareSlots(const Slot& a, const Slot& b)
{
    if (const int order = Compare(a.Center, b.Center))
        return order;
    if (const int order = Compare(a.Piece, b.Piece))
        return order;
    return Compare(Joined(a.With), Joined(b.With));
}

void LevelScript::Apply(PieceList& pieces, const Slot& slot)
{
    const auto place = pieces.begin() + slot.Piece;
    if (slot.With.empty())
    {
        pieces.insert(place, Box);
        return;
    }
    *place = slot.With.front();
    pieces.insert(place + 1, slot.With.begin() + 1, slot.With.end());
}

LevelScript::SlotCost LevelScript::SlotPenalty(const PieceList& pieces, const Slot& slot, const BoxWorld& world,
                                               bool strictClear)
{
    const Trial trial(pieces, slot, world);
    return {BoxLayoutGrammar::Penalty(trial.Track, trial.Point, trial.Technical, strictClear),
            trial.Center - trial.Point};
}

LevelScript::Room LevelScript::DecisionRoom(const std::vector<float>& decisions, float x, float length)
{
    const auto next = std::upper_bound(decisions.begin(), decisions.end(), x);
    const bool first = next == decisions.begin();
    const bool last = next == decisions.end();
    const float from = first ? 0 : *(next - 1);
    const float to = last ? length : *next;
    float limit = LevelRules::DecisionGapMaxMeters;
    if (!decisions.empty() && first)
        limit = LevelRules::FirstDecisionMaxMeters;
    else if (!decisions.empty() && last)
        limit = LevelRules::LastDecisionMaxFromEnd;
    return {limit - (to - from), !decisions.empty() && (first || last)};
}

float LevelScript::Edge(float apart, float centers, bool feast, bool slow)
{
    if (centers < MinCenters)
        return Infeasible + (MinCenters - centers) * InfeasibleWeight;
    if (apart > CalmMaxMeters)
        return Infeasible + (apart - CalmMaxMeters) * InfeasibleWeight;
    if (feast)
    {
        const float error = apart - FeastTarget;
        return (apart < BoxLayoutGrammar::FeastMinMeters ? FeastCrowded : 0) + FeastWeight * error * error;
    }
    const float excess = slow ? std::max(0.0f, apart - CalmTarget) : 0;
    return CalmWeight * excess * excess;
}

std::vector<LevelScript::Slot> LevelScript::PlaceStations(PieceList& pieces, const BoxWorld& world, const Zones& zones,
                                                          std::vector<std::string>* explain)
{
    struct Note
    {
        float X;
        std::string Text;
    };
    std::vector<Slot> chosen;
    std::vector<Note> notes;
    const Placement placement(pieces, world, zones);
    const auto stations = BoxLayoutGrammar::Spots(placement.Track());
    for (std::size_t i = 1; i < stations.size(); ++i)
    {
        const Solution solution = placement.Solve(stations[i - 1], stations[i]);
        for (const int pick : solution.Picks)
        {
            const Slot& slot = placement.SlotAt(pick);
            chosen.push_back(slot);
            if (explain && !SlotArt(pieces, slot, world).empty())
                notes.push_back(
                    {slot.Center, Explain(placement, solution, placement.Solve(stations[i - 1], stations[i], pick),
                                          InAny(zones.Relax, slot.Center))});
        }
    }

    // From the back, so that each index still names its piece.
    std::stable_sort(chosen.begin(), chosen.end(), [](const Slot& a, const Slot& b) { return a.Piece > b.Piece; });
    for (const Slot& slot : chosen)
        Apply(pieces, slot);

    for (const Note& note : notes)
    {
        float x = note.X;
        for (const Slot& slot : chosen)
            if (slot.Center < note.X)
                x += slot.Grow;
        explain->push_back(Format("{0:0.0}|{1}", x, note.Text));
    }
    return chosen;
}
}
