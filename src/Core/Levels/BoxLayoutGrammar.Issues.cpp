#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Core/Levels/BoxLayoutGrammar.h"

namespace Tornik::Core
{
namespace
{
using namespace BoxLayoutGrammar;

constexpr float Step = 0.5f; // between the samples of the ground before a box

// Whether something that ends at `end` lies in the approach to x.
bool EndsInApproach(float end, float x)
{
    return x - ApproachMeters <= end && end <= x;
}

std::string_view GroundIssue(const TrackProfile& track, float x)
{
    const float end = std::min(track.Length(), x + AfterMeters);
    for (float at = std::max(0.0f, x - TakeoffMeters); at <= end; at += Step)
    {
        if (!track.HasGround(at))
            return "yarik";
        if (std::abs(track.SlopeAt(at)) > FlatSlope)
            return "egim";
    }
    return {};
}

bool LandsInApproach(const TrackProfile& track, float x)
{
    float at = std::max(0.0f, x - ApproachMeters);
    bool ground = track.HasGround(at);
    for (at += Step; at <= x; at += Step)
    {
        const bool before = std::exchange(ground, track.HasGround(at));
        if (ground && !before)
            return true;
    }
    return false;
}

// The ground drops away just before the box and hides it.
bool BehindCrest(const TrackProfile& track, float x)
{
    float at = std::max(0.0f, x - ApproachMeters);
    float slope = track.SlopeAt(at);
    for (at += Step; at <= x; at += Step)
    {
        const float before = std::exchange(slope, track.SlopeAt(at));
        if (before >= -0.02f && slope < -FlatSlope)
            return true;
    }
    return false;
}

float DistanceTo(const ObstacleSpan& obstacle, float x)
{
    return std::max({0.0f, obstacle.Start - x, x - obstacle.End});
}
float DistanceTo(const HazardSpan& hazard, float x)
{
    return std::max(0.0f, std::abs(hazard.X - x) - hazard.Radius);
}

template <typename Spans>
float Crowding(const Spans& spans, float x)
{
    float penalty = 0;
    for (const auto& span : spans)
        if (const float distance = DistanceTo(span, x); distance < ClearMeters)
            penalty += (ClearMeters - distance) * 0.5f;
    return penalty;
}

class LayoutCheck
{
public:
    explicit LayoutCheck(const TrackProfile& track) : _track(track), _spots(Spots(track)) {}

    std::vector<std::string> Run()
    {
        if (_spots.empty())
            return {"kutu yok"};
        CheckSpacing();
        CheckRhythm();
        CheckFinal();
        CheckChoices();
        return std::move(_issues);
    }

private:
    template <typename... Arguments>
    void Add(std::string_view pattern, const Arguments&... arguments)
    {
        _issues.push_back(Format(pattern, arguments...));
    }

    void CheckSpacing()
    {
        if (_spots.front().X > FirstMeters)
            Add("ilk kutu {0:0} m (≤ {1:0})", _spots.front().X, FirstMeters);
        for (std::size_t i = 1; i < _spots.size(); ++i)
        {
            const Spot& a = _spots[i - 1];
            const Spot& b = _spots[i];
            if (const float dry = b.Last() - a.X; dry > MaxGapMeters)
                Add("kuru bolge {0:0}–{1:0} m ({2:0} m)", a.X, b.Last(), dry);
            if (const float apart = b.Center - a.Center; apart < MinStationMeters)
                Add("yakin durak {0:0}–{1:0} m ({2:0.0} m < {3:0})", a.Center, b.Center, apart, MinStationMeters);
        }
        if (const float toEnd = _track.Length() - _spots.back().X; toEnd > MaxGapMeters)
            Add("son kutudan bitise {0:0} m", toEnd);
    }

    void CheckRhythm()
    {
        int run = 0;
        bool attackRun = false;
        for (const Spot& spot : _spots)
        {
            if (spot.Mixed || spot.Fork())
            {
                run = 0;
                continue;
            }
            run = run >= 1 && spot.Attack == attackRun ? run + 1 : 1;
            attackRun = spot.Attack;
            if (run > MaxSameInRow)
                Add("ust uste {0} {1} ({2:0} m)", run, TypeName(attackRun), spot.X);
        }
        for (const TypeGap& gap : TypeGaps(_spots, _track.Length()))
            Add("{0} arasi {1:0}–{2:0} m", TypeName(gap.IsAttack), gap.From, gap.To);
    }

    void CheckFinal()
    {
        const float finalStart = FinalStart(_track.Length());
        const float forkStart = _track.Length() - FinalForkMeters;
        const Spot& last = _spots.back();
        int count = 0;
        bool attack = false;
        bool defense = false;
        bool fork = false;
        for (const Spot& spot : _spots)
        {
            fork |= spot.Fork() && spot.X >= forkStart && &spot != &last;
            if (spot.X < finalStart)
                continue;
            ++count;
            attack |= spot.Attack;
            defense |= spot.Defense;
        }
        if (count > MaxFinalStations)
            Add("son duzlukte {0} durak (≤ {1})", count, MaxFinalStations);
        else if (count == MaxFinalStations && !last.Mixed && !(attack && defense))
            Add("son duzlukteki iki durak ayni tur");
        if (!last.Mixed)
            Add("son durak karisik degil ({0})", last.Type());
        if (!fork)
            Add("son {0:0} m'de catal yok", FinalForkMeters);
    }

    void CheckChoices()
    {
        int risky = 0;
        int bars = 0;
        bool choice = false;
        for (const Spot& spot : _spots)
        {
            if (!spot.Authored)
                Add("yazilmamis kutu {0:0} m", spot.X);
            risky += spot.Kind == StationKind::Risky;
            bars += spot.Kind == StationKind::Bar;
            if (spot.Kind == StationKind::Cross && &spot != &_spots.front())
                if (const auto issue = ChoiceIssue(_track, spot.X); !issue.empty())
                    Add("secim {0:0} m ({1})", spot.X, issue);
            choice |= spot.Route || spot.Fork() || spot.Air || spot.Risky;
        }
        if (bars > MaxBarForks)
            Add("bar catali {0} (≤ {1})", bars, MaxBarForks);
        if (risky > MaxRiskyBoxes)
            Add("riskli kutu {0} (≤ {1})", risky, MaxRiskyBoxes);
        if (!choice)
            Add("rota secimi ya da riskli kutu yok (catal, rota kartinda, havada ya da tehlikenin agzinda kutu)");
    }

    static std::string_view TypeName(bool attack) { return attack ? "saldiri" : "savunma"; }

    const TrackProfile& _track;
    const std::vector<Spot> _spots;
    std::vector<std::string> _issues;
};
}

std::string_view BoxLayoutGrammar::ChoiceIssue(const TrackProfile& track, float x)
{
    if (const auto issue = GroundIssue(track, x); !issue.empty())
        return issue;
    for (const ObstacleSpan& obstacle : track.Obstacles())
        if (x - 3 <= obstacle.End && x + 8 >= obstacle.Start)
            return "yayda engel";
    if (LandsInApproach(track, x))
        return "inis";
    for (const LedgeSpan& deck : track.Ledges())
        if (EndsInApproach(deck.End, x))
            return "kart cikisi";
    for (const StairSpan& stairs : track.Stairs())
        if (EndsInApproach(stairs.End, x))
            return "merdiven cikisi";
    for (const ObstacleSpan& obstacle : track.Obstacles())
        if (obstacle.Kind == ObstacleKind::Tunnel && EndsInApproach(obstacle.End, x))
            return "tunel cikisi";
    return {};
}

std::string_view BoxLayoutGrammar::ArtIssue(const TrackProfile& track, float x)
{
    if (BehindCrest(track, x))
        return "tepe";
    for (const float pad : track.BouncePads())
        if (x - ApproachMeters <= pad && pad <= x + ClearMeters)
            return "yastik";
    return ClearIssue(track, x);
}

std::string_view BoxLayoutGrammar::ClearIssue(const TrackProfile& track, float x)
{
    for (const ObstacleSpan& obstacle : track.Obstacles())
        if (x - ClearMeters <= obstacle.End && x + ClearMeters >= obstacle.Start)
            return "engel 13 m";
    for (const HazardSpan& hazard : track.Hazards())
        if (std::abs(hazard.X - x) < hazard.Radius + ClearMeters)
            return "tehlike 13 m";
    return {};
}

bool BoxLayoutGrammar::ClearApproach(const TrackProfile& track, float x)
{
    return ChoiceIssue(track, x).empty() && ArtIssue(track, x).empty();
}

bool BoxLayoutGrammar::SightIssue(const TrackProfile& track, float x)
{
    const auto issue = ArtIssue(track, x);
    return issue == "tepe" || issue == "yastik";
}

float BoxLayoutGrammar::Penalty(const TrackProfile& track, float x, const std::vector<Section>& technical,
                                bool strictClear)
{
    if (!track.HasGround(x))
        return 1'000'000;
    float penalty = ChoiceIssue(track, x).empty() ? 0 : ArtPenalty;
    if (InTechnical(technical, x))
        penalty += TechnicalPenalty;
    if (strictClear && !ClearIssue(track, x).empty())
        penalty += ClearPenalty;
    if (ArtIssue(track, x).empty())
        return penalty;
    penalty += SightIssue(track, x) ? SightPenalty : ArtPenalty;
    return penalty + Crowding(track.Obstacles(), x) + Crowding(track.Hazards(), x);
}

float BoxLayoutGrammar::FinalStart(float length)
{
    return length - std::min(FinalShare * length, FinalMaxMeters);
}

std::vector<BoxLayoutGrammar::TypeGap> BoxLayoutGrammar::TypeGaps(const TrackProfile& track)
{
    return TypeGaps(Spots(track), track.Length());
}

std::vector<BoxLayoutGrammar::TypeGap> BoxLayoutGrammar::TypeGaps(const std::vector<Spot>& spots, float length)
{
    std::vector<TypeGap> gaps;
    const float end = FinalStart(length);
    float lastAttack = 0;
    float lastDefense = 0;
    const auto reach = [&](float& last, float x, bool isAttack)
    {
        if (x - last > SameTypeMaxMeters)
            gaps.push_back({isAttack, last, x});
        last = x;
    };
    for (const Spot& spot : spots)
    {
        if (spot.X >= end)
            break;
        if (spot.Mixed || spot.Attack)
            reach(lastAttack, spot.X, true);
        if (spot.Mixed || spot.Defense)
            reach(lastDefense, spot.X, false);
    }
    return gaps;
}

std::vector<BoxLayoutGrammar::FeastRun> BoxLayoutGrammar::FeastRuns(const std::vector<Spot>& spots)
{
    std::vector<FeastRun> runs;
    for (std::size_t i = 0; i + 1 < spots.size();)
    {
        std::size_t last = i;
        while (last + 1 < spots.size() && spots[last + 1].X - spots[last].X <= FeastMaxMeters + 1)
            ++last;
        if (last > i)
            runs.push_back({spots[i].X, static_cast<int>(last - i) + 1});
        i = std::max(last, i + 1);
    }
    return runs;
}

std::vector<std::string> BoxLayoutGrammar::Check(const TrackProfile& track)
{
    return LayoutCheck(track).Run();
}

std::vector<std::string> BoxLayoutGrammar::ArtIssues(const TrackProfile& track)
{
    std::vector<std::string> issues;
    const auto spots = Spots(track);
    const auto technical = TechnicalSections(track);
    for (std::size_t i = 1; i < spots.size(); ++i)
    {
        const float x = spots[i].X;
        if (!spots[i].Free())
            continue;
        if (InTechnical(technical, x))
            issues.push_back(Format("{0:0} m: teknik gecit icinde", x));
        if (const auto issue = ChoiceIssue(track, x); !issue.empty())
            issues.push_back(Format("{0:0} m: {1} (tek tur)", x, issue));
        if (const auto issue = ArtIssue(track, x); !issue.empty())
            issues.push_back(Format("{0:0} m: {1}", x, issue));
    }
    return issues;
}
}
