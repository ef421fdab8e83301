#include "Core/Levels/LevelRules.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Core/Race/MovementParams.h"

namespace Tornik::Core
{
namespace
{
using namespace LevelRules;

constexpr float MeasureSlack = 0.01f; // for lengths that are right at the limit but for rounding
constexpr float SlidePassMaxMeters = 6;

float Seconds(float meters)
{
    return meters / MovementParams().BaseSpeed;
}

class Checker
{
public:
    explicit Checker(const TrackProfile& track) : _track(track) {}

    std::vector<Violation> Run()
    {
        CheckBoxes();
        CheckDecisions();
        CheckObstacles();
        CheckDecks();
        return std::move(_violations);
    }

private:
    void Add(Rule rule, float x, std::string detail) { _violations.push_back({rule, x, std::move(detail)}); }

    void CheckBoxes()
    {
        const auto& boxes = _track.ItemBoxes();
        if (boxes.empty())
        {
            Add(Rule::FirstBox, 0, "kutu yok");
            return;
        }
        if (boxes.front() > FirstBoxMaxMeters)
            Add(Rule::FirstBox, boxes.front(), Format("ilk kutu {0:0.0} s", Seconds(boxes.front())));
        for (std::size_t i = 1; i < boxes.size(); ++i)
            if (const float gap = boxes[i] - boxes[i - 1]; gap > BoxGapMaxMeters)
                Add(Rule::BoxGap, boxes[i - 1], Format("kutusuz {0:0.0} s", Seconds(gap)));
        const float toEnd = _track.Length() - boxes.back();
        if (toEnd < LastBoxMinFromEnd)
            Add(Rule::FinalBox, boxes.back(), Format("son kutu bitise {0:0} m", toEnd));
        else if (toEnd > BoxGapMaxMeters)
            Add(Rule::BoxGap, boxes.back(), Format("son kutudan bitise kutusuz {0:0.0} s", Seconds(toEnd)));
    }

    void CheckDecisions()
    {
        const auto points = DecisionPoints(_track);
        if (points.empty())
        {
            Add(Rule::FirstDecision, 0, "karar noktasi yok");
            return;
        }
        if (points.front() > FirstDecisionMaxMeters)
            Add(Rule::FirstDecision, points.front(), Format("ilk karar {0:0.0} s", Seconds(points.front())));
        for (std::size_t i = 1; i < points.size(); ++i)
            if (const float gap = points[i] - points[i - 1]; gap > DecisionGapMaxMeters)
                Add(Rule::DecisionGap, points[i - 1], Format("kararsiz {0:0.0} s", Seconds(gap)));
        const float toEnd = _track.Length() - points.back();
        if (toEnd < LastDecisionMinFromEnd || toEnd > LastDecisionMaxFromEnd)
            Add(Rule::FinalDecision, points.back(), Format("son karar bitise {0:0} m (150-250)", toEnd));
    }

    void CheckObstacles()
    {
        const auto& obstacles = _track.Obstacles();
        int chain = 1;
        for (std::size_t i = 0; i < obstacles.size(); ++i)
        {
            const ObstacleSpan& obstacle = obstacles[i];
            const float length = obstacle.End - obstacle.Start;
            if (obstacle.Kind == ObstacleKind::Tunnel && length > SlidePassMaxMeters + MeasureSlack)
                Add(Rule::SlidePassLength, obstacle.Start, Format("kayma gecidi {0:0.0} m", length));
            if (i == 0)
                continue;
            const float run = obstacle.Start - obstacles[i - 1].End;
            if (run < ObstacleGapMinMeters)
                Add(Rule::ObstacleGap, obstacle.Start,
                    Format("engeller arasi {0:0.0} m (< {1})", run, ObstacleGapMinMeters));
            chain = run < ChainGapMeters && obstacle.Kind == obstacles[i - 1].Kind ? chain + 1 : 1;
            if (chain > SameActionMaxInChain)
                Add(Rule::SameActionChain, obstacle.Start, Format("ayni eylem {0}. kez", chain));
        }
    }

    void CheckDecks()
    {
        for (const LedgeSpan& deck : _track.Ledges())
            if (const float apart = std::abs(deck.TopY - deck.OtherY);
                deck.Kind != DeckKind::Ledge && apart > DeckSeparationMax + MeasureSlack)
                Add(Rule::DeckSeparation, deck.Start, Format("katlar arasi {0:0.0} m", apart));
    }

    const TrackProfile& _track;
    std::vector<Violation> _violations;
};
}

std::string_view LevelRules::ToText(Rule rule)
{
#define NAMED(rule)                                                                                                    \
    case Rule::rule:                                                                                                   \
        return #rule;
    switch (rule)
    {
        NAMED(FirstBox)
        NAMED(BoxGap)
        NAMED(FirstDecision)
        NAMED(DecisionGap)
        NAMED(FinalBox)
        NAMED(FinalDecision)
        NAMED(ObstacleGap)
        NAMED(SameActionChain)
        NAMED(DeckSeparation)
        NAMED(SlidePassLength)
    }
#undef NAMED
    return {};
}

std::string LevelRules::Violation::ToText() const
{
    return Format("{0} @{1:0} m: {2}", LevelRules::ToText(Broken), X, Detail);
}

std::vector<float> LevelRules::DecisionPoints(const TrackProfile& track)
{
    std::vector<float> points;
    for (const LedgeSpan& deck : track.Ledges())
        if (deck.Kind != DeckKind::Ledge)
            points.push_back(std::max(0.0f, deck.ForkStart));
    for (const HazardSpan& hazard : track.Hazards())
        points.push_back(hazard.X);
    for (const float pad : track.BouncePads())
        points.push_back(pad);
    for (const BridgeSpan& bridge : track.Bridges())
        points.push_back(bridge.Start);
    for (const FerrySpan& ferry : track.Ferries())
        points.push_back(ferry.Chase ? (ferry.Start + ferry.End) / 2 : ferry.Start);
    for (const WaveSpan& wave : track.Waves())
        if (!wave.Permanent() && !wave.OnDeck)
            points.push_back(wave.Start);
    for (const StairSpan& stairs : track.Stairs())
        if (stairs.Down())
            points.push_back(stairs.Start);
    for (const ScreeSpan& scree : track.Screes())
        points.push_back(scree.Start);
    for (const WaveSpan& wind : track.Winds())
        points.push_back(wind.Start);
    std::sort(points.begin(), points.end());
    return points;
}

std::vector<LevelRules::Violation> LevelRules::Check(const TrackProfile& track)
{
    return Checker(track).Run();
}

std::vector<LevelRules::Violation> LevelRules::CheckTutorial(const TrackProfile& track)
{
    auto violations = Check(track);
    std::erase_if(violations,
                  [](const Violation& violation)
                  {
                      return violation.Broken == Rule::FirstDecision || violation.Broken == Rule::DecisionGap ||
                             violation.Broken == Rule::FinalDecision;
                  });
    return violations;
}
}
