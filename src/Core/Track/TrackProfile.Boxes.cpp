#include <algorithm>
#include <limits>

#include "Core/Race/RunnerState.h"
#include "Core/Track/ItemBoxSize.h"
#include "Core/Track/TrackProfile.h"

// Item boxes: on which layer they stand, who reaches them, which belong together, and what they give.
namespace Tornik::Core
{
namespace
{
constexpr float LayerSlack = 0.3f;
constexpr float StationGap = 2;
constexpr float Infinity = std::numeric_limits<float>::infinity();

// Whether something starts ahead of x, up to so many metres away.
constexpr bool Ahead(float x, float start, float distance)
{
    return x < start && start <= x + distance;
}
}

void TrackProfile::DescribeBoxes()
{
    FindBoxLayers();
    FindBoxStations();
    FindBoxTypes();
}

void TrackProfile::FindBoxLayers()
{
    for (std::size_t i = 0; i < _boxes.size(); ++i)
    {
        ItemBoxFacts& box = _boxFacts[i];
        const float x = _boxes[i];
        float floor = HeightAt(x);
        const float level = floor + _boxHeights[i];
        for (std::size_t j = 0; j < Ledges().size(); ++j)
        {
            const LedgeSpan& deck = Ledges()[j];
            if (deck.Contains(x) && deck.TopY > floor && deck.TopY <= level + 0.25f)
            {
                box.Layer = static_cast<int>(j);
                floor = deck.TopY;
            }
        }
        box.Rest = std::max(0.0f, level - floor);
        box.Ceiling = CeilingOver(x, level);
    }
}

float TrackProfile::CeilingOver(float x, float floor) const
{
    float ceiling = Infinity;
    for (const LedgeSpan& deck : Ledges())
    {
        if (deck.Contains(x) && deck.TopY >= floor + ItemBoxSize::HeadRoom)
            ceiling = std::min(ceiling, deck.TopY);
    }
    return ceiling;
}

void TrackProfile::FindBoxStations()
{
    for (std::size_t i = 1; i < _boxes.size(); ++i)
    {
        const ItemBoxFacts& before = _boxFacts[i - 1];
        ItemBoxFacts& box = _boxFacts[i];
        const bool beforeInAir = _boxHeights[i - 1] > 0;
        const bool inAir = _boxHeights[i] > 0;
        const bool fork = before.ForkGround && !beforeInAir && inAir;
        const bool row = before.Tag == box.Tag && _boxes[i] - _boxes[i - 1] <= StationGap && beforeInAir == inAir;
        box.Station = before.Station + (before.Segment == box.Segment && (fork || row) ? 0 : 1);
    }
}

// Boxes without a type of their own take turns, place by place, and give anything near the finish.
void TrackProfile::FindBoxTypes()
{
    bool defenseNext = false;
    for (std::size_t i = 0; i < _boxes.size(); ++i)
    {
        if (i > 0 && (_boxes[i] < _boxes[i - 1] || _boxes[i] - _boxes[i - 1] > StationGap))
            defenseNext = !defenseNext;

        ItemBoxFacts& box = _boxFacts[i];
        box.Context = ContextAt(_boxes[i]);
        if (box.Tag != BoxTags::Auto)
            box.Type = static_cast<BoxType>(box.Tag - BoxTags::Mixed);
        else if (box.Defensive)
            box.Type = BoxType::Defense;
        else if (box.Context == BoxContext::Final)
            box.Type = BoxType::Mixed;
        else
            box.Type = defenseNext ? BoxType::Defense : BoxType::Attack;
    }
}

BoxContext TrackProfile::ContextAt(float x) const
{
    constexpr float FinalMeters = 250;
    constexpr float Lookahead = 100;
    constexpr float GateLookahead = 150;
    constexpr float RidgeLookahead = 60;
    constexpr float DeepDrop = 6;

    if (_length - x <= FinalMeters)
        return BoxContext::Final;
    for (const LedgeSpan& deck : Ledges())
    {
        if (deck.EnteredByGate() && Ahead(x, deck.Start, GateLookahead))
            return BoxContext::Gate;
        if (deck.Kind == DeckKind::Landing && Ahead(x, deck.Start, Lookahead))
            return BoxContext::Gap;
    }
    const float end = x + Lookahead;
    for (float ahead = x + 2; ahead < end && ahead < _length; ++ahead)
    {
        if (!HasGround(ahead))
            return BoxContext::Gap;
    }

    const auto anyAhead = [x](const auto& list, float distance, const auto& matches)
    {
        return std::any_of(list.begin(), list.end(),
                           [&](const auto& span) { return Ahead(x, span.Start, distance) && matches(span); });
    };
    const auto every = [](const auto&) { return true; };
    if (anyAhead(Bridges(), Lookahead, every) ||
        anyAhead(Ledges(), RidgeLookahead, [](const LedgeSpan& deck) { return deck.Kind == DeckKind::Ridge; }) ||
        anyAhead(Obstacles(), Lookahead, [](const ObstacleSpan& o) { return o.Kind == ObstacleKind::Tunnel; }))
        return BoxContext::Bottleneck;

    const auto obstacles = std::count_if(Obstacles().begin(), Obstacles().end(),
                                         [x](const ObstacleSpan& o) { return Ahead(x, o.Start, Lookahead); });
    if (obstacles > 1 || HeightAt(x) - LowestBetween(x, end) >= DeepDrop)
        return BoxContext::Crush;

    const bool hazard =
        std::any_of(Hazards().begin(), Hazards().end(), [x](const HazardSpan& h) { return Ahead(x, h.X, Lookahead); });
    const bool pad =
        std::any_of(BouncePads().begin(), BouncePads().end(), [x](float at) { return Ahead(x, at, Lookahead); });
    return hazard || pad || obstacles > 0 ? BoxContext::None : BoxContext::Flat;
}

float TrackProfile::LowestBetween(float from, float to) const
{
    float lowest = HeightAt(from);
    for (float x = from + 2; x <= to && x < _length; x += 2)
        lowest = std::min(lowest, HeightAt(x));
    return lowest;
}

const ItemBoxFacts* TrackProfile::FactsOf(int box) const
{
    return box >= 0 && box < static_cast<int>(_boxFacts.size()) ? &_boxFacts[box] : nullptr;
}

bool TrackProfile::InRoom(const Room& room, const RunnerState& runner) const
{
    const auto within = [&](float y, float top) { return room.Floor - LayerSlack <= y && y < top; };
    const int deck = runner.LedgeIndex;
    if (deck >= 0 && deck < static_cast<int>(Ledges().size()) && Ledges()[deck].Contains(runner.X))
        return deck == room.Layer || within(Ledges()[deck].TopY, room.Top);
    const bool onPlatform = runner.FerryIndex >= 0 || runner.HangFerry >= 0;
    return within(runner.Y, onPlatform ? room.Top : room.Ceiling);
}

bool TrackProfile::IsAirBox(int box) const
{
    return BoxRest(box) > ItemBoxSize::AirRest;
}

bool TrackProfile::InBoxLayer(int box, const RunnerState& runner, float mainFloor) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    if (!facts)
        return false;
    const float floor = FloorOf(facts->Layer, mainFloor);
    const float top = IsAirBox(box) ? floor + LayerSlack : floor + facts->Rest + ItemBoxSize::HeadRoom;
    return InRoom({facts->Layer, floor, top, facts->Ceiling}, runner);
}

bool TrackProfile::CanReachBox(int box, const RunnerState& runner, float mainFloor) const
{
    constexpr float ArmLength = 1.2f;
    constexpr float ForkGroundMax = 0.6f; // who is higher has chosen the fork's other box
    constexpr float GroundMax = 3;
    if (!InBoxLayer(box, runner, mainFloor))
        return false;
    const float above = runner.Y - FloorOf(BoxLayer(box), mainFloor);
    if (above < -LayerSlack)
        return false;
    if (IsAirBox(box))
        return above >= BoxRest(box) - ArmLength;
    return above <= (IsForkGround(box) ? ForkGroundMax : GroundMax);
}

bool TrackProfile::InDoorLayer(float x, int layer, const RunnerState& runner, float mainFloor) const
{
    if (layer >= static_cast<int>(Ledges().size()))
        return false;
    const float floor = FloorOf(layer, mainFloor);
    return InRoom({layer, floor, floor + ItemBoxSize::HeadRoom, CeilingOver(x, floor)}, runner);
}

bool TrackProfile::IsForkGround(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts && facts->ForkGround;
}
bool TrackProfile::IsAuthoredBox(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts && facts->Tag != BoxTags::Auto;
}
bool TrackProfile::IsDefensiveBox(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts && facts->Defensive;
}
int TrackProfile::SegmentOf(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts ? facts->Segment : box;
}
int TrackProfile::StationOf(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts ? facts->Station : box;
}
BoxType TrackProfile::BoxTypeAt(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts ? facts->Type : BoxType::Attack;
}
BoxContext TrackProfile::BoxContextAt(int box) const
{
    const ItemBoxFacts* facts = FactsOf(box);
    return facts ? facts->Context : BoxContext::None;
}

int TrackProfile::ForkAirOf(int box) const
{
    if (!IsForkGround(box))
        return -1;
    for (int i = box + 1; StationOf(i) == StationOf(box) && FactsOf(i); ++i)
    {
        if (_boxHeights[i] > 0)
            return i;
    }
    return -1;
}
}
