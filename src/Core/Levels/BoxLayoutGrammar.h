#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Track/TrackProfile.h"

// Where item boxes may stand on a built track, for the tools that lay them out and check them; no race asks. A station
// is a group of boxes that a runner meets at one place. Issues are short Turkish texts for authors, and the tools that
// repair a layout tell them apart by their first words.
namespace Tornik::Core::BoxLayoutGrammar
{
inline constexpr float StackMeters = 2.4f;    // between two boxes at different heights
inline constexpr float SideMeters = 1.46f;    // between two boxes at the same height
inline constexpr float StackRise = 0.5f;      // from this difference in height on
inline constexpr float EdgeMeters = 1;        // from a box to the end of its deck
inline constexpr float StationMeters = 8;     // boxes this close to the first of a station belong to it
inline constexpr float FirstMeters = 25;      // latest first station
inline constexpr float MaxGapMeters = 80;     // longest stretch without a station
inline constexpr float MinStationMeters = 40; // between the centres of two stations
inline constexpr float SameTypeMaxMeters = 190;
inline constexpr int MaxSameInRow = 2;
inline constexpr float FinalShare = 0.1f;    // of the track is its final stretch,
inline constexpr float FinalMaxMeters = 150; // but no more than this
inline constexpr int MaxFinalStations = 2;
inline constexpr float FinalForkMeters = 150; // before the end must hold a fork
inline constexpr float FeastMinMeters = 45;   // station spacing inside a feast zone
inline constexpr float FeastMaxMeters = 55;
inline constexpr int MaxBarForks = 0;
inline constexpr int MaxRiskyBoxes = 2;
inline constexpr float ApproachMeters = 20; // what lies this far before a box decides how well it is seen
inline constexpr float TakeoffMeters = 4;   // level ground behind a fork,
inline constexpr float AfterMeters = 5;     // and ahead of it
inline constexpr float FlatSlope = 0.1f;
inline constexpr float ClearMeters = 13; // from obstacles and hazards
inline constexpr float RiskyMeters = 16;
inline constexpr float ArtPenalty = 150;
inline constexpr float TechnicalPenalty = 1500;
inline constexpr float SightPenalty = 1500;
inline constexpr float ClearPenalty = 3000;

struct Spot
{
    float X = 0; // of the first box
    int Count = 0;
    bool Air = false;      // some box stands above the ground
    bool Authored = false; // every box has a type of its own
    bool Attack = false;
    bool Defense = false;
    bool Mixed = false;
    bool Route = false; // on a set piece
    bool Risky = false; // danger follows at once
    StationKind Kind = StationKind::Cross;
    bool Reversed = false; // a fork with its defense box in the air
    float Center = 0;

    [[nodiscard]] float Last() const { return Kind == StationKind::Route ? 2 * Center - X : X; }
    [[nodiscard]] bool Fork() const { return Attack && Defense; }
    [[nodiscard]] bool Free() const
    {
        return Kind == StationKind::Cross || Kind == StationKind::Single || Kind == StationKind::Final;
    }
    [[nodiscard]] std::string_view Type() const;
};

// A stretch where hard elements follow closely on each other.
struct Section
{
    float Start;
    float End;
};

struct TypeGap
{
    bool IsAttack;
    float From;
    float To;
};

struct FeastRun
{
    float X;
    int Count;
};

// Stations and terrain.
[[nodiscard]] std::vector<Spot> Spots(const TrackProfile& track);
[[nodiscard]] bool OnRoute(const TrackProfile& track, float x, bool inside);
[[nodiscard]] bool NearPad(const TrackProfile& track, float x);
[[nodiscard]] bool ObstacleAt(const TrackProfile& track, float x);
[[nodiscard]] bool RiskyAt(const TrackProfile& track, float x);
[[nodiscard]] std::vector<Section> TechnicalSections(const TrackProfile& track);
[[nodiscard]] bool InTechnical(const std::vector<Section>& sections, float x);

// Questions about one place; an empty word means that nothing is wrong there.
[[nodiscard]] std::string_view ChoiceIssue(const TrackProfile& track, float x); // why no fork can stand there
[[nodiscard]] std::string_view ArtIssue(const TrackProfile& track, float x);    // why a box would be hidden or crowded
[[nodiscard]] std::string_view ClearIssue(const TrackProfile& track, float x);
[[nodiscard]] bool ClearApproach(const TrackProfile& track, float x);
[[nodiscard]] bool SightIssue(const TrackProfile& track, float x);
[[nodiscard]] float Penalty(const TrackProfile& track, float x, const std::vector<Section>& technical,
                            bool strictClear = true);

// The whole layout.
[[nodiscard]] float FinalStart(float length);
[[nodiscard]] std::vector<TypeGap> TypeGaps(const TrackProfile& track);
[[nodiscard]] std::vector<TypeGap> TypeGaps(const std::vector<Spot>& spots, float length);
[[nodiscard]] std::vector<FeastRun> FeastRuns(const std::vector<Spot>& spots);
[[nodiscard]] std::vector<std::string> Check(const TrackProfile& track);
[[nodiscard]] std::vector<std::string> ArtIssues(const TrackProfile& track);
[[nodiscard]] std::vector<std::string> PlacementIssues(const TrackProfile& track);
}
