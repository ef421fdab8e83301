/*
 * Frames a level's scenes with an opening and a finale and puts item boxes between them, in two
 * ways. BuildV5 thins out the authored stations, plans on trial copies where the track must not
 * grow, then places, types, repairs and shares the boxes. Build walks the beats once with a
 * running distance, inserts a plain box when the spacing runs out, and finally measures the real
 * profile to fill gaps that remain. The planning queries prepare their list as BuildV5 does, so
 * they look at the same track.
 */
#include "Core/Levels/LevelScript.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <span>

#include "Base/Errors.h"
#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Levels/BoxTyping.h"
#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/LevelRules.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Levels/StationPlacement.h"

namespace Tornik::Core
{
namespace
{
using namespace LevelScript;

constexpr std::string_view Opening[] = {"Flat_16", "ItemBox_8"};
constexpr std::string_view Finale[] = {"Flat_30", "ItemBox_8", "Flat_45", "Flat_20"};
constexpr std::string_view FinaleV5[] = {"ItemBox_8", "Flat_16", "Flat_16", "ItemBox_8", "Flat_45", "Flat_20"};

void Append(PieceList& pieces, std::span<const std::string_view> names)
{
    pieces.insert(pieces.end(), names.begin(), names.end());
}

PieceList Framed(const PieceList& beats)
{
    PieceList pieces(std::begin(Opening), std::end(Opening));
    Append(pieces, beats);
    Append(pieces, FinaleV5);
    return pieces;
}

void RequireKnown(const PieceList& beats)
{
    for (const auto beat : beats)
        if (!PieceLibrary::TryGet(beat))
            throw ArgumentError("Bilinmeyen parca: " + std::string(beat), "beats");
}

// The untagged form of the piece at x takes its place, if the piece there is a fork or an attack box.
void Demote(PieceList& pieces, float x)
{
    // Piece ends are exclusive, so an x on a boundary belongs to the later piece. Cutting the last
    // letter turns ItemBox_8F into ItemBox_8; if the library lacks the shorter name, the piece
    // stays as it is.
    float start = 0;
    for (auto& piece : pieces)
    {
        const float end = start + PieceLibrary::LengthOf(piece);
        if (start <= x && x < end)
        {
            if (piece.ends_with('F') || piece.ends_with('A'))
                if (const Piece* plain = PieceLibrary::TryGet(piece.substr(0, piece.size() - 1)))
                    piece = plain->Name;
            return;
        }
        start = end;
    }
}

// Of the authored stations, one risky one per feast zone stays, and no fork at a bar.
void LimitAuthored(PieceList& pieces)
{
    using BoxLayoutGrammar::Spot;
    const TrackProfile track = Profile(pieces);
    const auto stations = BoxLayoutGrammar::Spots(track);
    const auto feast = FeastZones::Of(track);
    std::vector<const Spot*> keep;
    // Each zone takes the risky station nearest its centre that is not kept yet, so the two zones
    // cannot claim the same one.
    for (const float center : {(feast.MiddleStart + feast.MiddleEnd) / 2, (feast.FinalStart + feast.FinalEnd) / 2})
    {
        const Spot* nearest = nullptr;
        for (const Spot& station : stations)
            if (station.Kind == StationKind::Risky && std::find(keep.begin(), keep.end(), &station) == keep.end() &&
                (!nearest || std::abs(station.X - center) < std::abs(nearest->X - center)))
                nearest = &station;
        if (nearest)
            keep.push_back(nearest);
    }

    // Starts far before the track so that the first station passes the spacing test. Every kept
    // station moves it, so even a chosen risky one is demoted if it follows a kept station too
    // closely.
    float last = -1000;
    for (const Spot& station : stations)
    {
        const bool kept = station.Kind == StationKind::Risky
                              ? std::find(keep.begin(), keep.end(), &station) != keep.end() &&
                                    station.X - last >= BoxLayoutGrammar::MinStationMeters
                              : station.Kind != StationKind::Bar;
        if (kept)
            last = station.X;
        else
            Demote(pieces, station.X);
    }
}

// Where a position on the list with the chosen slots applied was before them.
float Unshift(std::vector<Slot> chosen, float x)
{
    // Each slot's place on the grown list depends on the growth before it, hence the sorted copy.
    // With slots at 100 and 200 that grow 8 m each, 150 maps to 142 and 250 to 234.
    std::sort(chosen.begin(), chosen.end(), [](const Slot& a, const Slot& b) { return CompareSlots(a, b) < 0; });
    float shift = 0;
    for (const Slot& slot : chosen)
        if (x > shift + slot.Center)
            shift += slot.Grow;
    return x - shift;
}

// Adds where the track must not grow, for every breach that growing caused. Returns whether there was one.
bool ForbidGrowth(const TrackProfile& track, const std::vector<Slot>& chosen, Zones& zones)
{
    using LevelRules::Rule;
    const std::size_t before = zones.NoGrow.size();
    for (const auto& violation : LevelRules::Check(track))
    {
        // Violations are measured on the grown trial, but zones refer to the list before it grew.
        // Each zone covers the stretch whose growth stretches the distance: all before the first
        // decision, all after the last, or the gap itself, with 1 m to spare.
        const float x = Unshift(chosen, violation.X);
        if (violation.Broken == Rule::FirstDecision && violation.X > LevelRules::FirstDecisionMaxMeters)
            zones.NoGrow.push_back({-1, x + 1});
        else if (violation.Broken == Rule::FinalDecision &&
                 track.Length() - violation.X > LevelRules::LastDecisionMaxFromEnd)
            zones.NoGrow.push_back({x - 1, std::numeric_limits<float>::infinity()});
        else if (violation.Broken == Rule::DecisionGap)
            zones.NoGrow.push_back({x - 1, x + LevelRules::DecisionGapMaxMeters + 1});
    }
    return zones.NoGrow.size() > before;
}

// Lays the boxes out on trial until the exceptions that the layout needs are known.
Zones PlanZones(const PieceList& pieces, const BoxWorld& world, ForkMapping mapping)
{
    // Each round starts from the untouched list with the zones gathered so far. Converged means a
    // round added nothing, so its trial used exactly the zones returned; if the rounds run out
    // first, the zones are returned with Converged false.
    constexpr int Rounds = 4;
    Zones zones;
    for (int round = 0; round < Rounds && !zones.Converged; ++round)
    {
        PieceList trial = pieces;
        const auto chosen = PlaceStations(trial, world, zones);
        TypeBoxes(trial, mapping, world);
        FixTypes(trial);
        const TrackProfile track = Profile(trial);
        bool added = false;
        if (round == 0)
            for (const auto& gap : BoxLayoutGrammar::TypeGaps(track))
            {
                zones.Relax.push_back({Unshift(chosen, gap.From), Unshift(chosen, gap.To)});
                added = true;
            }
        added |= ForbidGrowth(track, chosen, zones);
        zones.Converged = !added;
    }
    return zones;
}

PieceList Prepared(const PieceList& beats)
{
    PieceList pieces = Framed(beats);
    LimitAuthored(pieces);
    return pieces;
}

bool IsCard(std::string_view piece)
{
    return IsAlpsCard(piece) || IsKisCard(piece) || IsSahilCard(piece) || IsVolkanCard(piece) || IsIzlandaCard(piece) ||
           IsKuzeyCard(piece);
}

// Pieces that are better raced with an item in hand.
bool IsContextBeat(std::string_view piece)
{
    return IsCard(piece) || StartsWithAny(piece, {"Gap_", "SkiJump_", "CaveIn_", "Ridge_", "Bounce_", "Bridge_"});
}

// Where the plain builder counts the last box of a piece that brings its own; none for other pieces.
std::optional<float> OwnBox(std::string_view piece, float start, float length)
{
    if (piece.starts_with("Ridge_"))
        return start + length - LevelGrammar::RidgeBoxFromEnd;
    if (IsBoxPiece(piece) || piece.starts_with("CaveIn_") || piece.starts_with("SkiJump_") || IsCard(piece))
        return start + length / 2;
    return std::nullopt;
}

// The last place before `limit`, behind a level or rolling piece, where a box can go in; -1 without one.
int SafeBoundary(const PieceList& pieces, float after, float limit)
{
    int boundary = -1;
    float start = 0;
    // The box would go in before piece i, which begins at `start`. Later matches overwrite earlier
    // ones, so the place nearest the limit wins.
    for (std::size_t i = 0; i < pieces.size() && start <= limit; start += PieceLibrary::LengthOf(pieces[i++]))
        if (i >= 1 && start > after + 8 && (pieces[i - 1].starts_with("Flat_") || pieces[i - 1].starts_with("Hill")))
            boundary = static_cast<int>(i);
    return boundary;
}

void RepairBoxGaps(PieceList& pieces, float boxEvery)
{
    constexpr int MaxRepairs = 32;
    const auto findPlace = [&]
    {
        const TrackProfile track = Profile(pieces);
        const auto& boxes = track.ItemBoxes();
        // The 4 m are half the new box: after a box at 100 m with a spacing of 88, the new piece
        // must start by 184 m to have its centre by 188 m. A gap without a place is passed over
        // for the next one.
        for (std::size_t i = 1; i < boxes.size(); ++i)
            if (boxes[i] - boxes[i - 1] > boxEvery)
                if (const int place = SafeBoundary(pieces, boxes[i - 1], boxes[i - 1] + boxEvery - 4); place >= 0)
                    return place;
        return -1;
    };
    // Each insertion moves everything behind it, so the profile is built anew before the next
    // search.
    for (int i = 0; i < MaxRepairs; ++i)
    {
        const int place = findPlace();
        if (place < 0)
            return;
        pieces.insert(pieces.begin() + place, "ItemBox_8");
    }
}
}

// Names are checked before any length is needed. Typing follows placement because it looks at what
// lies around each box, and ShareBlue comes last so that it measures its changes against the
// repaired types.
PieceList LevelScript::BuildV5(const BoxWorld& world, const PieceList& beats, ForkMapping mapping)
{
    RequireKnown(beats);
    PieceList pieces = Prepared(beats);
    PlaceStations(pieces, world, PlanZones(pieces, world, mapping));
    TypeBoxes(pieces, mapping, world);
    FixTypes(pieces);
    ShareBlue(pieces);
    return pieces;
}

PieceList LevelScript::Build(const PieceList& beats, float boxEvery, float contextAfter)
{
    RequireKnown(beats);
    PieceList names(std::begin(Opening), std::end(Opening));
    float cursor = PieceLibrary::TotalLength(names);
    // The opening ends with an 8 m box piece, whose centre lies 4 m back.
    float lastBox = cursor - 4;
    const auto addBox = [&]
    {
        names.push_back("ItemBox_8");
        lastBox = cursor + 4;
        cursor += 8;
    };
    for (const auto beat : beats)
    {
        const float length = PieceLibrary::LengthOf(beat);
        // The spacing is tested at the end of the beat: with the last box at 20 m, the cursor at
        // 90 m and a 30 m beat, 100 m exceeds 88 and a box goes in first. The shorter limit for
        // context beats is tested at their start.
        const bool due =
            cursor + length - lastBox > boxEvery || (IsContextBeat(beat) && cursor - lastBox > contextAfter);
        if (due && !IsBoxPiece(beat))
            addBox();
        names.push_back(beat);
        // Must come before the cursor moves on, because OwnBox takes the start of the beat.
        lastBox = OwnBox(beat, cursor, length).value_or(lastBox);
        cursor += length;
    }
    // The 30 m flat at the head of Finale plus half of the box piece after it.
    constexpr float FinaleBoxAt = 34;
    if (cursor + FinaleBoxAt - lastBox > boxEvery)
        addBox();
    Append(names, Finale);
    RepairBoxGaps(names, boxEvery);
    return names;
}

bool LevelScript::ZonesConverge(const BoxWorld& world, const PieceList& beats, ForkMapping mapping)
{
    return PlanZones(Prepared(beats), world, mapping).Converged;
}

std::vector<LevelScript::CandidatePlace> LevelScript::CandidatePlaces(const BoxWorld& world, const PieceList& beats)
{
    const PieceList pieces = Prepared(beats);
    std::vector<CandidatePlace> places;
    for (const Slot& slot : Slots(pieces))
    {
        const SlotCost cost = SlotPenalty(pieces, slot, world, true);
        places.push_back({slot.Center - cost.Offset, cost.Penalty});
    }
    // Offsets can upset the order of the slots; places with equal X keep the order in which Slots
    // gave them.
    std::stable_sort(places.begin(), places.end(), [](const auto& a, const auto& b) { return a.X < b.X; });
    return places;
}

std::vector<std::string> LevelScript::ExplainPlacement(const BoxWorld& world, const PieceList& beats)
{
    PieceList pieces = Prepared(beats);
    std::vector<std::string> reasons;
    // Planned with the Fixed mapping, so a build with another mapping may get other trial types,
    // other zones and thus other reasons.
    PlaceStations(pieces, world, PlanZones(pieces, world, ForkMapping::Fixed), &reasons);
    return reasons;
}
}
