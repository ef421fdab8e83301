#include "Core/Levels/BoxLayoutGrammar.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "Base/Format.h"
#include "Core/Track/DeckClearance.h"
#include "Core/Track/DeckRules.h"
#include "Core/Track/ItemBoxSize.h"

namespace Tornik::Core
{
namespace
{
using namespace BoxLayoutGrammar;

constexpr float TechnicalGap = 30; // hard elements further apart are no section

std::vector<int> BoxesInOrder(const TrackProfile& track)
{
    std::vector<int> order(track.ItemBoxes().size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return track.ItemBoxes()[a] < track.ItemBoxes()[b]; });
    return order;
}

// Collects the boxes of one station and says what they are together.
class Station
{
public:
    explicit Station(const TrackProfile& track) : _track(track) {}

    void Add(int box)
    {
        const float x = _track.ItemBoxes()[box];
        const bool air = _track.ItemBoxHeights()[box] > 0;
        const BoxType type = _track.BoxTypeAt(box);
        if (_spot.Count++ == 0)
            _spot.X = x;
        _last = x;
        _spot.Air |= air;
        _spot.Authored &= _track.IsAuthoredBox(box);
        _spot.Attack |= type == BoxType::Attack;
        _spot.Defense |= type == BoxType::Defense;
        _spot.Mixed |= type == BoxType::Mixed;
        _raisedDefense |= type == BoxType::Defense && air;
        _approachesRoute |= OnRoute(_track, x, false);
        _onRoute |= OnRoute(_track, x, true);
        _overGap |= !_track.HasGround(x);
        _nearPad |= air && NearPad(_track, x);
        _obstacle |= _track.IsForkGround(box) && ObstacleAt(_track, x);
    }

    Spot Finish()
    {
        _spot.Route = _spot.Fork() ? _approachesRoute : _onRoute;
        _spot.Kind = Kind();
        _spot.Reversed = _spot.Fork() && _raisedDefense;
        _spot.Risky = RiskyAt(_track, _last);
        _spot.Center = (_spot.X + _last) / 2;
        if (_spot.Center < 0)
            _spot.Center = _spot.X;
        return _spot;
    }

private:
    [[nodiscard]] StationKind Kind() const
    {
        if (_spot.Mixed)
            return StationKind::Final;
        if (_spot.Route)
            return StationKind::Route;
        if (_spot.Fork())
            return _obstacle ? StationKind::Bar : StationKind::Cross;
        if (_overGap)
            return StationKind::Risky;
        return _nearPad ? StationKind::Pad : StationKind::Single;
    }

    const TrackProfile& _track;
    Spot _spot{.Authored = true};
    float _last = 0;
    bool _raisedDefense = false;
    bool _approachesRoute = false;
    bool _onRoute = false;
    bool _overGap = false;
    bool _nearPad = false;
    bool _obstacle = false;
};

// Everything that asks for a move of its own, sorted by start.
std::vector<Section> HardElements(const TrackProfile& track)
{
    std::vector<Section> elements;
    for (const ObstacleSpan& obstacle : track.Obstacles())
        elements.push_back({obstacle.Start, obstacle.End});
    for (const HazardSpan& hazard : track.Hazards())
        elements.push_back({hazard.X - hazard.Radius, hazard.X + hazard.Radius});
    for (const float pad : track.BouncePads())
        elements.push_back({pad - 2, pad + 2});
    for (const BridgeSpan& bridge : track.Bridges())
        elements.push_back({bridge.Start, bridge.End});

    constexpr float Step = 0.5f;
    const float length = track.Length();
    float gapStart = -1;
    for (float x = 0; x <= length; x += Step)
    {
        const bool open = x < length && !track.HasGround(x);
        if (open && gapStart < 0)
            gapStart = x;
        else if (!open && gapStart >= 0)
        {
            elements.push_back({gapStart, x});
            gapStart = -1;
        }
    }
    std::stable_sort(elements.begin(), elements.end(),
                     [](const Section& a, const Section& b) { return a.Start < b.Start; });
    return elements;
}

// The level on which a box stands.
float BaseOf(const TrackProfile& track, std::size_t box)
{
    return track.HeightAt(track.ItemBoxes()[box]) + track.ItemBoxHeights()[box];
}
}

std::string_view BoxLayoutGrammar::Spot::Type() const
{
    if (Mixed)
        return "karisik";
    if (Fork())
        return Reversed ? "catal-ters" : "catal";
    return Attack ? "saldiri" : Defense ? "savunma" : "-";
}

std::vector<BoxLayoutGrammar::Spot> BoxLayoutGrammar::Spots(const TrackProfile& track)
{
    std::vector<Spot> spots;
    const auto order = BoxesInOrder(track);
    const auto& boxes = track.ItemBoxes();
    for (std::size_t first = 0, next = 0; first < order.size(); first = next)
    {
        const auto belongs = [&, x = boxes[order[first]], segment = track.SegmentOf(order[first])](int box)
        { return track.SegmentOf(box) == segment || boxes[box] - x <= StationMeters; };
        Station station(track);
        do
            station.Add(order[next++]);
        while (next < order.size() && belongs(order[next]));
        spots.push_back(station.Finish());
    }
    return spots;
}

bool BoxLayoutGrammar::OnRoute(const TrackProfile& track, float x, bool inside)
{
    constexpr float ScreeApproach = 4;
    const auto within = [x](float start, float end) { return start <= x && x <= end; };
    for (const LedgeSpan& deck : track.Ledges())
        if (within(inside ? deck.Start : std::min(deck.Start, deck.ForkStart), deck.End))
            return true;
    for (const FerrySpan& ferry : track.Ferries())
        if (within(ferry.Start, ferry.End))
            return true;
    for (const ScreeSpan& scree : track.Screes())
        if (within(scree.Start - ScreeApproach, scree.End))
            return true;
    return false;
}

bool BoxLayoutGrammar::NearPad(const TrackProfile& track, float x)
{
    const auto& pads = track.BouncePads();
    return std::any_of(pads.begin(), pads.end(), [x](float pad) { return std::abs(pad - x) <= 10; });
}

bool BoxLayoutGrammar::ObstacleAt(const TrackProfile& track, float x)
{
    const auto& obstacles = track.Obstacles();
    return std::any_of(obstacles.begin(), obstacles.end(),
                       [x](const ObstacleSpan& o) { return o.Start - 1 <= x && x <= o.End + 1; });
}

bool BoxLayoutGrammar::RiskyAt(const TrackProfile& track, float x)
{
    const float end = x + RiskyMeters;
    for (float ahead = x + 1; ahead <= end && ahead < track.Length(); ++ahead)
        if (!track.HasGround(ahead))
            return true;
    const auto& obstacles = track.Obstacles();
    const auto& hazards = track.Hazards();
    return std::any_of(obstacles.begin(), obstacles.end(),
                       [&](const ObstacleSpan& o) { return x < o.Start && o.Start <= end; }) ||
           std::any_of(hazards.begin(), hazards.end(), [&](const HazardSpan& h) { return x < h.X && h.X <= end; });
}

std::vector<BoxLayoutGrammar::Section> BoxLayoutGrammar::TechnicalSections(const TrackProfile& track)
{
    std::vector<Section> sections;
    const auto elements = HardElements(track);
    for (std::size_t i = 0; i < elements.size();)
    {
        Section section = elements[i];
        const std::size_t first = i++;
        for (; i < elements.size() && elements[i].Start - section.End <= TechnicalGap; ++i)
            section.End = std::max(section.End, elements[i].End);
        if (i - first > 1)
            sections.push_back(section);
    }
    return sections;
}

bool BoxLayoutGrammar::InTechnical(const std::vector<Section>& sections, float x)
{
    return std::any_of(sections.begin(), sections.end(),
                       [x](const Section& section) { return section.Start < x && x < section.End; });
}

std::vector<std::string> BoxLayoutGrammar::PlacementIssues(const TrackProfile& track)
{
    std::vector<std::string> issues;
    const auto& boxes = track.ItemBoxes();
    for (std::size_t i = 0; i < boxes.size(); ++i)
    {
        const float x = boxes[i];
        const float base = BaseOf(track, i);
        for (std::size_t j = i + 1; j < boxes.size(); ++j)
        {
            const float least = std::abs(BaseOf(track, j) - base) > StackRise ? StackMeters : SideMeters;
            if (std::abs(boxes[j] - x) < least)
                issues.push_back(Format("{0:0.0} m: ust uste kutu ({1:0.0} m)", x, boxes[j]));
        }
        for (const LedgeSpan& deck : track.Ledges())
            if (DeckClearance::Cuts(deck, x, base))
                issues.push_back(Format("{0:0.0} m: katman yapisinda ({1}, tabliye kutu tabanindan {2:0.00} m)", x,
                                        NameOf(deck.Kind), deck.TopY - base));
        if (const int layer = track.BoxLayer(static_cast<int>(i)); layer >= 0)
        {
            const LedgeSpan& deck = track.Ledges()[layer];
            if (x - ItemBoxSize::HalfWidth < deck.Start + EdgeMeters ||
                x + ItemBoxSize::HalfWidth > deck.End - EdgeMeters)
                issues.push_back(Format("{0:0.0} m: katman ucunda ({1} {2:0.0}–{3:0.0} m)", x, NameOf(deck.Kind),
                                        deck.Start, deck.End));
        }
    }
    return issues;
}
}
