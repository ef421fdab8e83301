#include "UI/Story/StoryRoad.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Core/Meta/Story/StoryMapLayout.h"
#include "Engine/Ui/Mesh.h"

namespace Tornik::UI
{
namespace Map = Core::Meta::StoryMapLayout;

namespace
{
constexpr int Steps = 16; // between two points of the road
constexpr int CapSteps = 6;
constexpr float Soft = 1;      // of the edges, map units
constexpr float Beyond = 1000; // map units that it runs on at both ends: beside a notch or a card one sees past the map

constexpr float InkWidth = 46;
constexpr float RoadWidth = 32;
constexpr float DashWidth = 10;
constexpr float Dash = 30;
constexpr float Gap = 24;
constexpr float GoldInkWidth = 20;
constexpr float GoldWidth = 12;

constexpr Color32 Ink{27, 16, 51, 255};
constexpr Color32 GoldInk{62, 29, 0, 255};
constexpr Color32 Gold{255, 194, 26, 255};

struct RoadColors
{
    Color32 Road;
    Color32 Dashes;
};
constexpr std::array<RoadColors, 5> Worlds = {{{{155, 210, 95, 255}, {244, 231, 191, 255}},
                                               {{255, 255, 255, 255}, {170, 199, 228, 255}},
                                               {{251, 233, 184, 255}, {214, 180, 116, 255}},
                                               {{124, 101, 105, 255}, {255, 134, 64, 255}},
                                               {{230, 216, 191, 255}, {170, 138, 98, 255}}}};

Vec2 Normalized(Vec2 v)
{
    const float length = std::sqrt(Dot(v, v));
    return length > 0 ? v * (1 / length) : Vec2{1, 0};
}

// Straight on from where it ends, as it comes from `before`.
Vec2 RunOn(Map::Point end, Map::Point before)
{
    return Vec2{end.X, end.Y} + Normalized({end.X - before.X, end.Y - before.Y}) * Beyond;
}
}

StoryRoad::StoryRoad()
{
    SetPickable(false);
    OnMesh([this](Ui::Mesh& mesh) { Build(mesh); });
}

void StoryRoad::Show(std::int32_t world)
{
    if (_world == world)
        return;
    _world = world;
    _marks.clear();
    const Map::Road points = Map::Points(world);
    const auto add = [this](Vec2 place)
    {
        const float way = _marks.empty() ? 0 : _marks.back().Way + Length(place - _marks.back().Place);
        _marks.push_back({place, {}, way});
    };
    add(RunOn(points.front(), Map::Controls(points, 0).First));
    add({points.front().X, points.front().Y});
    for (std::size_t i = 0; i + 1 < points.size(); ++i)
    {
        const auto [first, second] = Map::Controls(points, static_cast<std::int32_t>(i));
        for (int step = 1; step <= Steps; ++step)
        {
            const float t = static_cast<float>(step) / Steps;
            add({Map::Bez(points[i].X, first.X, second.X, points[i + 1].X, t),
                 Map::Bez(points[i].Y, first.Y, second.Y, points[i + 1].Y, t)});
        }
    }
    add(RunOn(points.back(), Map::Controls(points, static_cast<std::int32_t>(points.size()) - 2).Second));
    for (std::size_t i = 0; i < _marks.size(); ++i)
    {
        const Vec2 along =
            Normalized(_marks[std::min(i + 1, _marks.size() - 1)].Place - _marks[i > 0 ? i - 1 : 0].Place);
        _marks[i].Aside = {along.Y, -along.X};
    }
    Repaint();
}

void StoryRoad::SetDone(float x)
{
    if (_done == x)
        return;
    _done = x;
    Repaint();
}

StoryRoad::Mark StoryRoad::At(float way) const
{
    const auto after = std::ranges::lower_bound(_marks, way, {}, &Mark::Way);
    if (after == _marks.begin())
        return _marks.front();
    if (after == _marks.end())
        return _marks.back();
    const Mark& before = *(after - 1);
    const float t = (way - before.Way) / (after->Way - before.Way);
    return {before.Place + (after->Place - before.Place) * t, before.Aside, way};
}

float StoryRoad::WayTo(float x) const
{
    const auto after = std::ranges::lower_bound(_marks, x, {}, [](const Mark& mark) { return mark.Place.X; });
    if (after == _marks.begin() || after == _marks.end())
        return after == _marks.end() ? _marks.back().Way : 0;
    const Mark& before = *(after - 1);
    return before.Way + (after->Way - before.Way) * (x - before.Place.X) / (after->Place.X - before.Place.X);
}

// A stretch of the road with round ends and soft edges.
void StoryRoad::AddRibbon(Ui::Mesh& mesh, float from, float to, float width, Color32 color) const
{
    const float half = width / 2;
    const Color32 clear{color.R, color.G, color.B, 0};
    int rows = 0;
    // Four corners across: soft, full, full, soft.
    const auto cross = [&](Vec2 center, Vec2 aside, float reach)
    {
        const auto first = static_cast<std::uint16_t>(mesh.Vertices.size());
        for (const auto& [share, tint] : {std::pair(reach + Soft / 2, clear), std::pair(reach - Soft / 2, color),
                                          std::pair(Soft / 2 - reach, color), std::pair(-reach - Soft / 2, clear)})
            mesh.Vertices.push_back({center + aside * share, tint, {}});
        if (rows++ > 0)
            for (std::uint16_t i = 0; i < 3; ++i)
            {
                const auto a = static_cast<std::uint16_t>(first - 4 + i);
                const auto b = static_cast<std::uint16_t>(first + i);
                for (const int corner : {int(a), a + 1, int(b), int(b), a + 1, b + 1})
                    mesh.Indices.push_back(static_cast<std::uint16_t>(corner));
            }
    };
    const auto cap = [&](const Mark& end, float towards)
    {
        const Vec2 along = Vec2{-end.Aside.Y, end.Aside.X} * towards;
        for (int i = 0; i <= CapSteps; ++i)
        {
            const float turn = Pi / 2 * static_cast<float>(towards < 0 ? CapSteps - i : i) / CapSteps;
            cross(end.Place + along * (half * std::sin(turn)), end.Aside, std::max(half * std::cos(turn), Soft / 2));
        }
    };
    const Mark first = At(from);
    const Mark last = At(to);
    cap(first, -1);
    for (auto mark = std::ranges::upper_bound(_marks, from, {}, &Mark::Way); mark != _marks.end() && mark->Way < to;
         ++mark)
        cross(mark->Place, mark->Aside, half);
    cap(last, 1);
}

void StoryRoad::Build(Ui::Mesh& mesh) const
{
    if (_marks.empty())
        return;
    const RoadColors& colors = Worlds[static_cast<std::size_t>(Map::Clamp(_world))];
    const float end = _marks.back().Way;
    AddRibbon(mesh, 0, end, InkWidth, Ink);
    AddRibbon(mesh, 0, end, RoadWidth, colors.Road);
    const float gold = _done > 1 ? WayTo(_done) : 0;
    for (float way = 0; way < end; way += Dash + Gap)
        if (way + Dash > gold) // the gold covers the others
            AddRibbon(mesh, way, std::min(way + Dash, end), DashWidth, colors.Dashes);
    if (gold <= 0)
        return;
    AddRibbon(mesh, 0, gold, GoldInkWidth, GoldInk);
    AddRibbon(mesh, 0, gold, GoldWidth, Gold);
}
}
