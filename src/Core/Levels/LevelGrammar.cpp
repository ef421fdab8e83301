/*
 * Turns a world grammar, a level and a seed into a list of piece names, and checks such lists
 * against the same kind of rules. GenerateV2 runs a CupTrack, which builds the track phase by
 * phase while tracking length, boxes, hazards and ledges; Generate is a plainer loop of challenge,
 * connector and box. Both ask PairRules before a template goes down and commit it afterwards, so
 * repeats are judged against the whole track so far. The two Violations functions rebuild their
 * bookkeeping from a finished list and return texts, so they work on lists from elsewhere too.
 */
#include "Core/Levels/LevelGrammar.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Race/DeterministicRandom.h"
#include "Core/Track/PlainSegments.h"

namespace Tornik::Core
{
namespace
{
using namespace LevelGrammar;

// In metres, with level 1 at index 0. If MaxLevel grows without new values here, the added levels
// get a length of zero.
constexpr std::array<float, MaxLevel> TargetLengths = {310, 515, 770, 1030, 1236, 1442, 1648, 1854, 2060};
constexpr int MaxSamePair = 2;

bool IsBox(std::string_view piece)
{
    return piece.starts_with("ItemBox");
}
bool HasBridge(const PieceList& pieces)
{
    // Compares the whole name, so LavaBridge_14 doesn't count as a bridge.
    return std::find(pieces.begin(), pieces.end(), "Bridge_14") != pieces.end();
}
bool AnyOf(const PieceList& pieces, bool (*test)(std::string_view))
{
    return std::any_of(pieces.begin(), pieces.end(), test);
}
bool IsWallIntoTunnel(std::string_view first, std::string_view second)
{
    // The order matters: a tunnel followed by a wall is fine, and one Mountain template does just
    // that. "Wall" also covers WallLow_16.
    return first.starts_with("Wall") && second.starts_with("Tunnel");
}

// How often one challenge follows another, in order of first occurrence.
class PairCounts
{
public:
    struct Pair
    {
        // These are views, not copies, so the names must outlive the counts. The grammars' names
        // are string literals and do.
        std::string_view First;
        std::string_view Second;
        int Count;

        [[nodiscard]] bool Is(std::string_view first, std::string_view second) const
        {
            return First == first && Second == second;
        }
    };

    [[nodiscard]] int Of(std::string_view first, std::string_view second) const
    {
        const auto found =
            std::find_if(_pairs.begin(), _pairs.end(), [&](const Pair& p) { return p.Is(first, second); });
        return found == _pairs.end() ? 0 : found->Count;
    }
    void Add(std::string_view first, std::string_view second)
    {
        for (Pair& pair : _pairs)
            if (pair.Is(first, second))
            {
                ++pair.Count;
                return;
            }
        // New pairs go to the end, which keeps the order of first occurrence that Violations
        // reports in.
        _pairs.push_back({first, second, 1});
    }
    [[nodiscard]] const std::vector<Pair>& All() const { return _pairs; }

private:
    std::vector<Pair> _pairs;
};

// Visits each challenge together with the one before it until `visit` says no; `last` is the one before the first.
// Connectors are no challenge.
bool EachPair(std::string_view& last, const PieceList& pieces, auto visit)
{
    for (const auto piece : pieces)
    {
        // Skipping leaves `last` alone, so a connector doesn't separate two challenges: wall,
        // connector, tunnel still counts as a wall into a tunnel.
        if (PieceLibrary::IsConnector(piece))
            continue;
        if (!last.empty() && !visit(last, piece))
            return false;
        // Moves on only after `visit` has agreed, and through the reference, so the caller's
        // `last` carries over to its next list.
        last = piece;
    }
    return true;
}

// The rules that keep a track from repeating itself.
class PairRules
{
public:
    // Tests a whole list without changing anything: it works on a copy of _last and counts the
    // list's own pairs apart. With A → B committed once, a list that holds A → B twice fails at
    // the second: one of its own plus one committed makes 2, which isn't below MaxSamePair.
    [[nodiscard]] bool Allow(const PieceList& pieces) const
    {
        PairCounts own;
        std::string_view last = _last;
        return EachPair(last, pieces,
                        [&](auto first, auto second)
                        {
                            const int count = own.Of(first, second) + _counts.Of(first, second);
                            own.Add(first, second);
                            return count < MaxSamePair && !IsWallIntoTunnel(first, second);
                        });
    }
    // Counts without judging, so a list that Allow would refuse can still be committed. Whatever
    // goes on the track as a challenge has to pass through here, or later calls to Allow compare
    // with the wrong predecessor.
    void Commit(const PieceList& pieces)
    {
        EachPair(_last, pieces,
                 [&](auto first, auto second)
                 {
                     _counts.Add(first, second);
                     return true;
                 });
    }

private:
    std::string_view _last;
    PairCounts _counts;
};

void Require(const WorldGrammar& grammar)
{
    // Draw indexes straight into its list and can't cope with an empty one. Start and End may be
    // empty, since they are only walked through.
    if (grammar.Templates.empty() || grammar.Connectors.empty() || grammar.Gates.empty() || grammar.Warmup.empty())
        throw ArgumentError("Gramerde bos liste var: " + std::string(grammar.Name), "grammar");
}

std::vector<int> TemplatesWhere(const WorldGrammar& grammar, auto test)
{
    std::vector<int> indices;
    for (std::size_t i = 0; i < grammar.Templates.size(); ++i)
        if (test(grammar.Templates[i]))
            indices.push_back(static_cast<int>(i));
    return indices;
}

bool HasTemplateWith(const WorldGrammar& grammar, int level, bool (*test)(std::string_view))
{
    // The level isn't clamped here, unlike in the generators: level 0 finds nothing in a grammar
    // that starts at 1, while any level above the highest MinLevel sees all templates.
    return std::any_of(grammar.Templates.begin(), grammar.Templates.end(),
                       [&](const auto& t) { return t.MinLevel <= level && AnyOf(t.Pieces, test); });
}

template <typename T>
const T& Draw(DeterministicRandom& random, const std::vector<T>& list)
{
    return list[random.NextInt(static_cast<int>(list.size()))];
}

// One run of the cup generator: warm-up, opening, cycles of gate, box and challenges, closing gate, fill and end. Every
// draw counts: one more or less, and all seeds give other tracks.
class CupTrack
{
public:
    // Keeps a reference to the grammar, which must outlive this object. _newest has to be known
    // before _recent and _opening are filled, as both filters read it.
    CupTrack(int level, std::uint32_t seed, const WorldGrammar& grammar, float target)
        : _grammar(grammar), _random(seed), _target(target), _endLength(PieceLibrary::TotalLength(grammar.End))
    {
        _available = TemplatesWhere(grammar, [&](const auto& t) { return t.MinLevel <= level; });
        for (const int i : _available)
            _newest = std::max(_newest, TemplateAt(i).MinLevel);
        const auto availableWith = [&](auto test)
        { return TemplatesWhere(grammar, [&](const auto& t) { return t.MinLevel <= level && test(t); }); };
        _withLedge = availableWith([](const auto& t) { return AnyOf(t.Pieces, IsLedge); });
        _withWorldHazard = availableWith([](const auto& t) { return AnyOf(t.Pieces, IsWorldHazard); });
        // The newest level and the one below: with _newest at 9 that means 8 and 9, and with 1
        // just 1.
        _recent = availableWith([&](const auto& t) { return t.MinLevel >= std::max(1, _newest - 1); });
        _opening = availableWith([&](const auto& t) { return t.MinLevel == _newest && !HasBridge(t.Pieces); });
    }

    // Good for one call, because it moves the pieces out. The start goes in through Append, so its
    // box isn't noted and nothing is slipped in; automatic boxes begin only after the box that
    // closes the warm-up.
    PieceList Build()
    {
        _pairs.Commit(_grammar.Start);
        for (const auto piece : _grammar.Start)
            Append(piece);
        WarmUp();
        Add("ItemBox_8");
        _boxesAllowed = true;
        Open();
        RunCycles();
        Close();
        End();
        return std::move(_pieces);
    }

private:
    static constexpr int None = -1;

    void WarmUp()
    {
        // Stops once the track is within 20 m of the warm-up length, as a template adds a good
        // stretch at a time. A refused draw puts down Flat_20 instead, so each turn makes the
        // track longer.
        while (_length < WarmupFor(_target) - 20 && _turns++ < 60)
        {
            const PieceList& pieces = Draw(_random, _grammar.Warmup);
            if (_pairs.Allow(pieces))
            {
                AddTemplate(pieces);
                Add(DrawConnector());
            }
            else
                Add("Flat_20");
        }
    }

    void Open()
    {
        // If the opening list is empty or no draw passes, the track simply goes on without an
        // opening.
        if (const int pick = Pick(_opening, true); pick != None)
            Place(pick);
    }

    void RunCycles()
    {
        const float end = _target * (1 - FinalFraction);
        // A new cycle starts only if a full gate cycle still fits before the final part.
        for (int cycle = 0; _length + GateCycleMeters <= end && _turns++ < 200; ++cycle)
        {
            Add(DrawConnector());
            AddGate();
            const float gateEnd = _length;
            Add("Flat_16");
            Add("ItemBox_8");
            // The number is drawn whatever the chance is. A boost still changes the length,
            // though, and with it the decisions and draws that follow.
            if (_random.NextFloat() < _grammar.BoostChance)
                Add("Boost_12");
            // Up to three challenges, fewer once the cycle has run GateCycleMeters from the end of
            // its gate.
            for (int attempt = 0; attempt < 3 && _length < end; ++attempt)
            {
                AddChallenge(PickForCycle(cycle));
                if (_length >= gateEnd + GateCycleMeters)
                    break;
            }
        }
    }

    // The world's own features come first: a ledge from the second cycle on, then a world hazard.
    int PickForCycle(int cycle)
    {
        const bool allowHazard = HazardAllowed();
        int pick = None;
        if (!_ledgePlaced && cycle > 0)
            pick = Pick(_withLedge, allowHazard);
        // Cycle 0 has neither feature forced on it. A world hazard may come from cycle 1 if a
        // ledge already stands or the level has none, and otherwise from cycle 2, which leaves
        // cycle 1 to the ledge. Coast at level 3 has no ledge, so a coconut may come in cycle 1;
        // at level 4 it waits if no ledge has been placed.
        const int hazardCycle = _ledgePlaced || _withLedge.empty() ? 1 : 2;
        if (pick == None && !_worldHazardPlaced && allowHazard && cycle >= hazardCycle)
            pick = Pick(_withWorldHazard, true);
        return pick != None ? pick : Pick(_available, allowHazard);
    }

    void Close()
    {
        AddGate();
        Add("Flat_16");
        Add("ItemBox_8");
        // Even a track that is already too long gets its final stretch behind the last gate's box.
        // The end's length is taken off in the loop, because those pieces are still to come.
        const float goal = std::max(_target, _length + FinalNoBoxFor(_target));
        while (_length < goal - _endLength && _turns++ < 260)
        {
            const bool allowHazard = HazardAllowed();
            int pick = None;
            if (!_worldHazardPlaced && allowHazard)
                pick = Pick(_withWorldHazard, true);
            // Falls back from a world hazard still owed to recent templates, then to all of them.
            // If nothing passes, AddChallenge lays Flat_20, so the loop still moves forward.
            if (pick == None)
                pick = Pick(_recent, allowHazard);
            if (pick == None)
                pick = Pick(_available, allowHazard);
            AddChallenge(pick);
        }
    }

    void End()
    {
        for (const auto filler : {"HillSmall_24", "Obstacle_20", "HillMedium_36"})
        {
            // Fillers go in one by one until the end fits behind the last challenge. A filler that
            // is allowed is both committed and placed, and the end follows in any case.
            if (_pairs.Allow(_grammar.End))
                break;
            if (_pairs.Allow({filler}))
            {
                _pairs.Commit({filler});
                Add(filler);
            }
        }
        _pairs.Commit(_grammar.End);
        for (const auto piece : _grammar.End)
            Add(piece);
    }

    void AddChallenge(int pick)
    {
        if (pick == None)
        {
            Add("Flat_20");
            return;
        }
        Place(pick);
        Add(DrawConnector());
    }

    void Place(int pick)
    {
        AddTemplate(TemplateAt(pick).Pieces);
        _last = pick;
    }

    void AddGate()
    {
        // Gates are judged by the pair rules alone, not by hazard spacing. After six refusals a
        // Flat_30 takes the gate's place.
        for (int i = 0; i < 6; ++i)
            if (const PieceList gate = {Draw(_random, _grammar.Gates)}; _pairs.Allow(gate))
            {
                AddTemplate(gate);
                return;
            }
        AddTemplate({"Flat_30"});
    }

    void AddTemplate(const PieceList& pieces)
    {
        // Counts the template as it was drawn; boxes and level ground that Add slips in between
        // aren't committed.
        _pairs.Commit(pieces);
        for (const auto piece : pieces)
        {
            Add(piece);
            if (IsLedge(piece))
            {
                _ledgePlaced = true;
                ++_ledges;
            }
            _worldHazardPlaced |= IsWorldHazard(piece);
        }
        _bridgeUsed |= HasBridge(pieces);
    }

    // A piece with what must stand before it: a box when the last one is far behind, level ground behind slick ground.
    void Add(std::string_view piece)
    {
        // A route card counts with its full length, so the box comes before the card if the gap
        // would grow too large by its end. A card of 84 m that starts 50 m behind the last box is
        // tested with 134 m, any other piece there with 50 m.
        const float cardLength = IsRouteCard(piece) ? PieceLibrary::LengthOf(piece) : 0;
        if (_boxesAllowed && !IsBox(piece) && cardLength + _length - _lastBoxAt >= MaxBoxGapMeters)
        {
            // Uses Append rather than Add, which would run the same checks on the box again.
            Append("ItemBox_8");
            _lastBoxAt = _length;
        }
        // Looks past boxes, so ice, box, wall still gets its level ground, even when the box was
        // added just above.
        if (IsSlick(LastNonBox()) && NeedsPad(piece))
            Append("Flat_20");
        Append(piece);
        // _length already includes the piece, so spacing is measured from the hazard's end.
        if (IsHazard(piece))
            _lastHazardAt = _length;
        if (IsBox(piece))
            _lastBoxAt = _length;
        // Counts the ridge as if it had a box RidgeBoxFromEnd metres before its end, so the next
        // gap is measured from inside the piece.
        if (piece.starts_with("Ridge_"))
            _lastBoxAt = _length - RidgeBoxFromEnd;
    }

    void Append(std::string_view piece)
    {
        _pieces.push_back(piece);
        _length += PieceLibrary::LengthOf(piece);
    }

    int Pick(const std::vector<int>& list, bool allowHazard)
    {
        if (list.empty())
            return None;
        // Draws until a template passes, at most 14 times, so the number of draws depends on the
        // track so far. The template placed last is refused outright; _last is set only by Place,
        // so gates and warm-up don't affect it.
        for (int i = 0; i < 14; ++i)
            if (const int pick = Draw(_random, list); pick != _last && Allowed(TemplateAt(pick).Pieces, allowHazard))
                return pick;
        return None;
    }

    [[nodiscard]] bool Allowed(const PieceList& pieces, bool allowHazard) const
    {
        if (_bridgeUsed && HasBridge(pieces))
            return false;
        if (!allowHazard && AnyOf(pieces, IsHazard))
            return false;
        // Route cards count as ledges here, so a track with three ridges takes no further ledge or
        // card.
        if (_ledges >= 3 && AnyOf(pieces, IsLedge))
            return false;
        return _pairs.Allow(pieces);
    }

    [[nodiscard]] std::string_view LastNonBox() const
    {
        const auto last = std::find_if_not(_pieces.rbegin(), _pieces.rend(), IsBox);
        return last == _pieces.rend() ? std::string_view() : *last;
    }
    [[nodiscard]] bool HazardAllowed() const { return _length - _lastHazardAt >= HazardSpacingMeters; }
    [[nodiscard]] const WorldGrammar::Template& TemplateAt(int index) const { return _grammar.Templates[index]; }
    std::string_view DrawConnector() { return Draw(_random, _grammar.Connectors); }

    const WorldGrammar& _grammar;
    DeterministicRandom _random;
    const float _target;
    const float _endLength;

    // Indices of the templates that the level may use, and of those among them that have something special.
    std::vector<int> _available;
    std::vector<int> _withLedge;
    std::vector<int> _withWorldHazard;
    std::vector<int> _recent;
    std::vector<int> _opening;
    int _newest = 0;

    PieceList _pieces;
    float _length = 0;
    PairRules _pairs;
    // Shared by warm-up, cycles and closing, so their limits of 60, 200 and 260 are running
    // totals. If the first two use 25 turns, the closing has 235 left.
    int _turns = 0;
    int _last = None;
    int _ledges = 0;
    bool _ledgePlaced = false;
    bool _worldHazardPlaced = false;
    bool _bridgeUsed = false;
    bool _boxesAllowed = false;
    float _lastBoxAt = 0;
    // Starts one full spacing before the track, so a hazard is allowed from the first metre.
    float _lastHazardAt = -HazardSpacingMeters;
};
}

PieceList LevelGrammar::GenerateV2(int level, std::uint32_t seed, const WorldGrammar& grammar, float targetOverride)
{
    Require(grammar);
    // An override changes the length alone; the level still decides which templates are available.
    const float target = targetOverride > 0 ? targetOverride : TargetLength(level);
    return CupTrack(std::clamp(level, 1, MaxLevel), seed, grammar, target).Build();
}

PieceList LevelGrammar::Generate(int level, std::uint32_t seed, const WorldGrammar& grammar)
{
    Require(grammar);
    DeterministicRandom random(seed);
    const auto available =
        TemplatesWhere(grammar, [l = std::clamp(level, 1, MaxLevel)](const auto& t) { return t.MinLevel <= l; });
    // Leaves room for the end, which is appended after the loop.
    const float goal = TargetLength(level) - PieceLibrary::TotalLength(grammar.End);
    PieceList names = grammar.Start;
    PairRules pairs;
    pairs.Commit(names);
    int last = -1;
    bool bridgeUsed = false;

    const auto pick = [&]
    {
        for (int i = 0; i < 12 && !available.empty(); ++i)
        {
            const int drawn = Draw(random, available);
            const PieceList& pieces = grammar.Templates[drawn].Pieces;
            if (drawn != last && !(bridgeUsed && HasBridge(pieces)) && pairs.Allow(pieces))
            {
                last = drawn;
                return pieces;
            }
        }
        // Leaves `last` as it was, so the template drawn before it stays barred from the next
        // turn.
        return PieceList{"Flat_30"};
    };
    for (int turn = 0; turn < 200 && PieceLibrary::TotalLength(names) < goal; ++turn)
    {
        const PieceList pieces = pick();
        pairs.Commit(pieces);
        names.insert(names.end(), pieces.begin(), pieces.end());
        names.push_back(Draw(random, grammar.Connectors));
        names.push_back("ItemBox_8");
        if (random.NextFloat() < grammar.BoostChance)
            names.push_back("Boost_12");
        bridgeUsed |= HasBridge(pieces);
    }

    // A filler that doesn't help stays in the bookkeeping without standing on the track.
    if (!pairs.Allow(grammar.End))
        for (const auto filler : {"HillSmall_24", "HillMedium_36", "Obstacle_20", "WallLow_16"})
        {
            if (!pairs.Allow({filler}))
                continue;
            pairs.Commit({filler});
            if (pairs.Allow(grammar.End))
            {
                names.push_back(filler);
                break;
            }
        }
    names.insert(names.end(), grammar.End.begin(), grammar.End.end());
    return names;
}

float LevelGrammar::TargetLength(int level)
{
    // Levels outside the range take the nearest one: 0 gives 310 and 12 gives 2060.
    return TargetLengths[std::clamp(level, 1, MaxLevel) - 1];
}
float LevelGrammar::WarmupFor(float targetLength)
{
    return std::min(targetLength * WarmupFraction, WarmupMaxMeters);
}
float LevelGrammar::FinalNoBoxFor(float targetLength)
{
    // For a target of 310 m the second value is 46.5 m, so short tracks get a shorter final
    // stretch.
    return std::min(FinalNoBoxMeters, targetLength * 0.15f);
}

bool LevelGrammar::IsHazard(std::string_view piece)
{
    const Piece* const known = PieceLibrary::TryGet(piece);
    // A name that the library doesn't know is no hazard.
    return known && IsHazardSegment(known->Kind) && known->Kind != TrackSegmentKind::Geyser; // which helps
}
bool LevelGrammar::IsWorldHazard(std::string_view piece)
{
    return StartsWithAny(piece, {"Boulder", "Avalanche", "Coconut", "LavaBomb"});
}
bool LevelGrammar::NeedsPad(std::string_view piece)
{
    return StartsWithAny(piece, {"Gap_", "Wall"});
}
bool LevelGrammar::IsSlick(std::string_view piece)
{
    return StartsWithAny(piece, {"Ice_", "Wave_"});
}
bool LevelGrammar::IsRouteCard(std::string_view piece)
{
    return StartsWithAny(piece, {"Ridge_", "CaveIn_", "SkiJump_"}) || LevelScript::IsKisCard(piece) ||
           LevelScript::IsSahilCard(piece) || LevelScript::IsVolkanCard(piece) || LevelScript::IsIzlandaCard(piece) ||
           LevelScript::IsKuzeyCard(piece);
}
bool LevelGrammar::IsLedge(std::string_view piece)
{
    return piece.starts_with("Ledge_") || IsRouteCard(piece);
}

bool LevelGrammar::HasWorldHazardTemplate(const WorldGrammar& grammar, int level)
{
    return HasTemplateWith(grammar, level, IsWorldHazard);
}
bool LevelGrammar::HasShortcutTemplate(const WorldGrammar& grammar, int level)
{
    return HasTemplateWith(grammar, level, IsLedge);
}

std::vector<std::string> LevelGrammar::Violations(const PieceList& pieces)
{
    std::vector<std::string> texts;
    const auto key = [](std::string_view first, std::string_view second) { return Format("{0} → {1}", first, second); };
    PairCounts counts;
    std::string_view last;
    EachPair(last, pieces,
             [&](auto first, auto second)
             {
                 counts.Add(first, second);
                 if (IsWallIntoTunnel(first, second))
                     texts.push_back("duvar → tunel: " + key(first, second));
                 return true;
             });
    // The same limit as in PairRules, seen afterwards: a pair that occurs three times is reported
    // once, with its count. A wall into a tunnel gets a text each time it occurs.
    for (const auto& pair : counts.All())
        if (pair.Count > MaxSamePair)
            texts.push_back(Format("{0} ×{1}", key(pair.First, pair.Second), pair.Count));
    return texts;
}

std::vector<std::string> LevelGrammar::ViolationsV2(const PieceList& pieces)
{
    auto texts = Violations(pieces);
    // Derived from the list's real length, not from a level's target, which isn't known here.
    const float warmup = WarmupFor(PieceLibrary::TotalLength(pieces));
    float x = 0;
    float lastHazard = -HazardSpacingMeters;
    std::string_view lastNonBox = pieces.empty() ? std::string_view() : pieces.front();
    for (const auto piece : pieces)
    {
        if (IsHazard(piece))
        {
            const float distance = x - lastHazard;
            // Hazards closer than HazardGroupMeters count as one group, and one metre of slack is
            // allowed at the upper end. Distances run from start to start here, while the
            // generator measures from a hazard's end.
            if (distance >= HazardGroupMeters && distance < HazardSpacingMeters - 1)
                texts.push_back(Format("tehlike araligi {0:0} m < {1}", distance, HazardSpacingMeters));
            lastHazard = x;
        }
        if (x > 0 && NeedsPad(piece) && IsSlick(lastNonBox))
            texts.push_back(Format("kaygan → {0} (pay yok)", piece));
        // Boxes within 40 m of either end of the warm-up are tolerated: with a warm-up of 100 m,
        // those from 40 m up to just under 60 m are reported.
        if (IsBox(piece) && x >= 40 && x < warmup - 40)
            texts.push_back("isinmada kutu");
        if (!IsBox(piece))
            lastNonBox = piece;
        x += PieceLibrary::LengthOf(piece);
    }
    return texts;
}
}
