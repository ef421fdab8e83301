/*
 * Builds an arch over each tunnel of the course that has no model of its own, for runners to slide
 * below. BuildSlideArches goes through the obstacles, makes an Arch for a pass and picks one of
 * four looks by the rock material and the world, then sets a mark in the middle if there is one.
 * The looks share the measures that the constructor takes, and pile their parts up from the roof
 * of the passage. Snow, rock and alpine arches become objects of their own, while the plain one
 * goes into the ground's mesh. What varies is hashed from the obstacle's number and the place, so
 * a rebuild gives the same arch.
 */
#include "Track/Routes/SlideArches.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track
{
using CoursePalette::SnowBank;
using CoursePalette::SnowShade;
using TrackMesh::AddBox;

namespace
{
class Arch
{
public:
    // The ground is measured once, in the middle, so the whole arch is level even on a slope.
    // _roof reads _ground, which therefore has to stay declared before it.
    Arch(const RouteSite& site, const Core::ObstacleSpan& pass, int index)
        : _site(site), _start(pass.Start), _end(pass.End), _ground(site.Profile.HeightAt((pass.Start + pass.End) / 2)),
          _roof(_ground + pass.Bottom), _front(site.DeckFrontZ()), _back(site.HalfWidth),
          _seed(static_cast<float>(index)), _number(index)
    {
    }

    void BuildSnow() const;
    void BuildAlps() const;
    void BuildRock() const;
    void BuildPlain() const;

private:
    [[nodiscard]] Color32 Wall() const { return ToColor32(_site.Colors.Wall); }
    [[nodiscard]] Color32 WallTop() const { return ToColor32(_site.Colors.WallTop); }
    [[nodiscard]] Color32 Dark() const { return Darken(Wall(), 0.38f); }
    [[nodiscard]] Color32 Side() const { return Mix(Wall(), WallTop(), 0.55f); }
    [[nodiscard]] Color32 Slab(int number) const
    {
        // Three tones in turn, by a number that must not be negative.
        const std::array tones = {Mix(WallTop(), ToColor32(_site.Colors.Top), 0.35f), WallTop(), Side()};
        return tones[static_cast<std::size_t>(number) % tones.size()];
    }
    // Behind the lanes: nobody runs through them.
    void AddPillars(MeshLists& to, Extent out, float top, Color32 side, Color32 cap) const
    {
        // `out` is measured outward from each end, so its From is the side next to the passage.
        // For a pass from 100 to 104, an extent of 0.5 to 1.4 gives pillars at 98.6 to 99.5 and
        // 104.5 to 105.4.
        for (const Extent& x : {Extent{_start - out.To, _start - out.From}, Extent{_end + out.From, _end + out.To}})
            AddBox(to, x, {_ground, top}, {Lanes::DeepLaneBackZ, _back + 0.5f}, side, cap);
    }
    template <typename Foot>
    void AddSnow(MeshLists& to, float out, Color32 below, Color32 above, Foot foot) const;
    void AddCourse(MeshLists& to, int course, Extent along, float y, float height) const;

    const RouteSite& _site;
    float _start;
    float _end;
    float _ground;
    float _roof; // one has to slide below it
    float _front;
    float _back;
    float _seed;
    int _number;
};

// A sheet over the whole drift, from `foot` (0 to 1, for each place from -1 to 1 across it) up to its ridge.
template <typename Foot>
void Arch::AddSnow(MeshLists& to, float out, Color32 below, Color32 above, Foot foot) const
{
    constexpr int Columns = 12, Rows = 5;
    // `out` makes the sheet bigger at the sides, at the front and on top, so that one sheet can
    // lie over another without touching it.
    const float middle = (_start + _end) / 2, wide = (_end - _start + 3.2f) / 2 + out, back = _back + 0.9f;
    const auto at = [&](float across, float up)
    {
        // The outline narrows toward the ridge, where the root of 1 - 0.85 leaves 0.39 of the
        // width, and leans back by 1 m up there.
        return Vec3{middle + across * wide * std::sqrt(1 - 0.85f * up * up), _roof + 0.3f + (1.9f + out) * up,
                    _front - 0.2f - out + up * up};
    };
    const auto behind = [&](Vec3 point) { return Vec3{point.X, point.Y, back}; };
    for (int row = 0; row < Rows; ++row)
    {
        // Rows divide what is left between the foot and the ridge, so a raised foot gives lower
        // rows, not fewer. The last one ends at 1 everywhere, which makes the ridge a straight,
        // level line.
        const auto upAt = [&](float across, int r)
        { return Lerp(foot(across), 1, static_cast<float>(r) / static_cast<float>(Rows)); };
        const Color32 low = Mix(below, above, static_cast<float>(row) / Rows),
                      high = Mix(below, above, static_cast<float>(row + 1) / Rows);
        for (int column = 0; column < Columns; ++column)
        {
            const float left = 2 * static_cast<float>(column) / Columns - 1, right = left + 2.0f / Columns;
            TrackMesh::Quad(to,
                            {at(left, upAt(left, row)), at(left, upAt(left, row + 1)), at(right, upAt(right, row + 1)),
                             at(right, upAt(right, row))},
                            {low, high, high, low}, true);
        }
        // The ends are closed back to `back`. The right one takes its corners the other way round,
        // since it faces the other way, and its colours are ordered to match.
        const Vec3 a = at(-1, upAt(-1, row)), b = at(-1, upAt(-1, row + 1)), c = at(1, upAt(1, row)),
                   d = at(1, upAt(1, row + 1));
        TrackMesh::Quad(to, {a, behind(a), behind(b), b}, {low, low, high, high}, true);
        TrackMesh::Quad(to, {c, d, behind(d), behind(c)}, {low, high, high, low}, true);
    }
    // A single face can close the top because the ridge is straight.
    TrackMesh::Face(to, at(-1, 1), behind(at(-1, 1)), behind(at(1, 1)), at(1, 1), above);
}

// Packed snow on a beam of ice, and fresh snow over it.
void Arch::BuildSnow() const
{
    const Color32 ice = ToColor32(_site.Colors.Ice), sheen = ToColor32(_site.Colors.IceAlt);
    const Color32 deep = Mix(ice, ToColor32(_site.Colors.Ink), 0.5f); // it has to show before snow
    MeshLists snow;
    AddBox(snow, {_start - 0.3f, _end + 0.3f}, {_roof, _roof + 0.3f}, {_front, _back}, deep);
    AddSnow(snow, 0, deep, Mix(deep, SnowShade, 0.45f), [](float) { return 0.0f; });
    // This sheet starts well above the foot of the dark one and lies 0.14 outside it, so below its
    // wavy edge a band of ice stays in sight over the passage.
    AddSnow(snow, 0.14f, SnowShade, SnowBank,
            [&](float across) { return 0.42f + 0.3f * Noise(2.2f * across + 5.3f * _seed, 1.7f); });
    AddPillars(snow, {0.35f, 1.8f}, _roof + 0.3f, SnowShade, SnowBank);
    // Icicles, one every 0.55 m along the front edge. They hang from the roof by 0.12 m and a
    // hashed part of another 0.12.
    for (float x = _start + 0.25f; x < _end - 0.1f; x += 0.55f)
        AddBox(snow, {x, x + 0.14f}, {_roof - 0.12f - 0.12f * Hash(x + 3.1f * _seed), _roof},
               {_front - 0.06f, _front + 0.12f}, sheen, ice);
    // Without a material given, Spawn uses the ground's.
    _site.Spawn("SnowArch_" + std::to_string(_number), snow);
}

// Where there is no rock to build of, boxes in the colours of the course.
void Arch::BuildPlain() const
{
    // These boxes join the mesh of all ground, so nothing is spawned here or recorded among the
    // site's objects.
    MeshLists& to = _site.Ground;
    const Color32 wall = Wall();
    AddBox(to, {_start - 0.3f, _end + 0.3f}, {_roof, _roof + 0.35f}, {_front, _back}, Darken(wall, 0.45f));
    // From here on each box starts where the one below ends and has its front further back, so
    // whoever changes a height has to move those above it.
    AddBox(to, {_start - 0.6f, _end + 0.6f}, {_roof + 0.35f, _roof + 3.4f}, {_front - 0.1f, _back + 0.3f}, wall,
           WallTop());
    AddBox(to, {_start - 0.1f, _end + 0.2f}, {_roof + 3.4f, _roof + 5.6f}, {_front + 0.3f, _back + 0.6f}, wall,
           WallTop());
    AddBox(to, {_start + 0.6f, _end - 0.4f}, {_roof + 5.6f, _roof + 7.4f}, {_front + 0.6f, _back + 0.9f}, wall,
           ToColor32(_site.Colors.Top));
    AddPillars(to, {0.5f, 1.4f}, _roof + 3.4f, wall, wall);
}

// Blocks in courses, with grass on top.
void Arch::BuildRock() const
{
    // The edges between courses, above the roof: six of them make five courses. The grass below
    // starts at the last one, 7.2, and has to move with it.
    constexpr std::array Heights = {0.35f, 1.9f, 3.4f, 4.7f, 5.9f, 7.2f};
    const Color32 dark = Darken(Wall(), 0.45f);
    MeshLists rock;
    AddBox(rock, {_start - 0.3f, _end + 0.3f}, {_roof, _roof + 0.35f}, {_front, _back}, dark);
    for (std::size_t i = 0; i + 1 < Heights.size(); ++i)
    {
        const auto course = static_cast<float>(i);
        // Two and three blocks by turns keep the joints of one course from lying over those of the
        // next.
        const int blocks = i % 2 == 0 ? 2 : 3;
        // Each course is 0.35 m shorter than the one below. Over a pass of 4 m the first is 5.4 m,
        // in two blocks of 2.7, and the second 5.05 m, in three of 1.68.
        const float length = _end - _start + 1.4f - 0.35f * course, width = length / static_cast<float>(blocks);
        for (int j = 0; j < blocks; ++j)
        {
            const auto n = static_cast<float>(j);
            const float out = Hash(3.7f * course + 13.1f * _seed + n);
            const float wide = Hash(2.2f * n + 5.1f * course + 7.3f * _seed);
            const float x = (_start + _end - length) / 2 + width * n - 0.2f + 0.35f * out;
            const Color32 top = Mix(Wall(), WallTop(), 0.6f * wide);
            // The hashes only widen a block, lower its bottom and raise its top, so a course
            // reaches at least to the edges it shares with its neighbours.
            AddBox(rock, {x, x + width + 0.3f + 0.3f * wide},
                   {_roof + Heights[i] - 0.1f * wide, _roof + Heights[i + 1] + 0.12f * out},
                   {_front - 0.15f + 0.35f * out + 0.08f * course, _back + 0.3f + 0.15f * course},
                   Mix(top, dark, 0.35f), top);
        }
    }
    // A grass colour with no alpha counts as none, and the course's top colour stands in for it.
    const Color32 grass = _site.Surface.Grass.A > 0 ? _site.Surface.Grass : ToColor32(_site.Colors.Top);
    AddBox(rock, {_start + 0.2f, _end - 0.1f}, {_roof + 7.2f, _roof + 7.48f}, {_front + 0.4f, _back + 1.1f},
           Darken(grass, 0.2f), grass);
    AddPillars(rock, {0.5f, 1.4f}, _roof + 3.4f, dark, Wall());
    _site.Spawn("RockArch_" + std::to_string(_number), rock, _site.Surface.Rock);
}

// A row of slabs, none of them a sliver.
void Arch::AddCourse(MeshLists& to, int course, Extent along, float y, float height) const
{
    constexpr float Sliver = 0.45f;
    // One depth for each course, so `course` has to be 0 to 2; BuildAlps makes three at most.
    constexpr std::array Depths = {-0.3f, 0.12f, -0.05f};
    const auto number = static_cast<float>(course);
    const Color32 own = Slab(_number + course);
    const float front = _front + Depths[static_cast<std::size_t>(course)] - (_number % 3 == 2 ? 0.15f : 0);
    for (float x = along.From; x < along.To - 0.2f;)
    {
        const float chance = Hash(2.9f * number + 11.3f * _seed + 1.3f * x);
        // A slab takes the whole rest if less than 0.45 m would be left after it. With a chance of
        // 0.5 it is 1.25 m wide: of 2 m it leaves 0.75, but of 1.5 m it takes all. A slab longer
        // than the rest is cut by the same test.
        const float left = along.To - x, width = left - (0.7f + 1.1f * chance) < Sliver ? left : 0.7f + 1.1f * chance;
        const Color32 face = Mix(own, chance > 0.6f ? WallTop() : Wall(), 0.25f * chance);
        // The first course starts 0.04 above y, clear of the ceiling's edge, while later ones sink
        // 0.06 into the course below.
        const float bottom = y - (course == 0 ? -0.04f : 0.06f), high = height * (0.8f + 0.35f * chance);
        const float z = front + (chance - 0.5f) * 0.22f;
        TrackMesh::ChamferSlab(to, {x, x + width}, {bottom, bottom + high}, {z, _back + 0.5f}, 0.2f,
                               {face, Lighten(face, 0.12f), Dark()});
        // About a third of the slabs stay bare. On the others the lump is at most 0.4 of the
        // slab's height to either side of its centre.
        if (const float lump = Hash(4.7f * x + number + _seed); lump > 0.35f)
            TrackMesh::RockLump(to,
                                {x + width * (0.25f + 0.5f * lump), bottom + high * (0.35f + 0.3f * lump), z - 0.05f},
                                {0.22f + 0.25f * lump, std::min(0.2f + 0.15f * lump, 0.4f * high), 0.22f},
                                6.3f * x + number, {face, Side(), Dark()});
        x += width;
    }
}

void Arch::BuildAlps() const
{
    // Shifts of a course's two ends, where a plus on the left and a minus on the right lead
    // inward. The first course juts out at both ends and those above step back. In variant 2 the
    // second is moved by 0.4 * 1.8 = 0.72 and -0.5 * 1.6 = -0.8.
    constexpr std::array Left = {-0.35f, 0.4f, 0.9f}, Right = {0.3f, -0.5f, -1.1f};
    const int variant = _number % 3, courses = variant == 1 ? 3 : 2;
    const float from = _start - 1.1f, until = _end + 1.1f, back = _back + 0.6f;
    const Color32 dark = Dark(), side = Side();
    MeshLists rock;
    // The ceiling slopes from 0.32 above the roof at the front, where the first course begins,
    // down to the roof at the back.
    TrackMesh::Face(rock, {from, _roof + 0.32f, _front}, {until, _roof + 0.32f, _front}, {until, _roof, back},
                    {from, _roof, back}, dark);
    for (float x = from; x < until - 0.05f;)
    {
        const float length = 0.9f + 0.8f * Hash(2.1f * x + 3.7f * _seed);
        // A wall of lumps closes the passage at the back. Each is 1.24 of its length wide but the
        // next follows after 0.85, so they overlap, and the last centre is held 0.3 m inside the
        // end.
        TrackMesh::RockLump(rock, {std::min(x + length / 2, until - 0.3f), (_ground + _roof) / 2 - 0.1f, back + 0.25f},
                            {0.62f * length, 0.62f * (_roof - _ground), 0.55f}, 1.3f * x + _seed,
                            {Darken(Wall(), 0.12f), side, dark});
        x += 0.85f * length;
    }
    float y = _roof + 0.32f;
    for (int c = 0; c < courses; ++c)
    {
        const auto i = static_cast<std::size_t>(c);
        // The first term shares 2.23 m among the courses, with more for the lowest; the second is
        // hashed and caps it. With three courses the upper two get 2.23 / 3 * 0.9 = 0.67 m. y adds
        // up what was really used, so the crown and the grass sit on the last course.
        const float high = std::min(2.23f / static_cast<float>(courses) * (c == 0 ? 1.2f : 0.9f),
                                    0.7f + 0.45f * Hash(1.7f * static_cast<float>(c) + 5.1f * _seed));
        const auto k = static_cast<float>(variant);
        AddCourse(rock, c, {from + (1 + 0.4f * k) * Left[i], until + (1 + 0.3f * k) * Right[i]}, y, high);
        y += high;
    }
    for (int j = 0; j < variant + 2; ++j) // its crown
    {
        const auto n = static_cast<float>(j);
        const float chance = Hash(3.9f * _seed + n);
        // Each lump stays between 0.3 and 0.7 of its own share of the width, so the crown is
        // uneven but never bunched up.
        const float x = Lerp(from + 1.2f, until - 1.2f, (n + 0.3f + 0.4f * chance) / static_cast<float>(variant + 2));
        TrackMesh::RockLump(rock, {x, y + 0.1f + 0.15f * chance, _front + 1.3f},
                            {0.8f + 0.4f * chance, 0.32f + 0.15f * chance, 0.9f}, 17 * _seed + n,
                            {Slab(j + 1), side, dark});
    }
    const Color32 grass = _site.Surface.Grass, deep = _site.Surface.GrassDark;
    for (float x = from + 0.5f + 0.3f * static_cast<float>(variant); x < until - 0.5f;
         x += 0.9f + 0.7f * Hash(x + _seed))
    {
        const float chance = Hash(3.3f * x + _seed);
        TrackMesh::RockLump(rock, {x, y + 0.02f, _front + 0.9f + 0.6f * chance},
                            {0.6f + 0.3f * chance, 0.16f + 0.1f * chance, 0.9f}, 5.1f * x, {grass, deep, deep});
        // A place with a high chance gets a second, darker lump on top of its grass, like a bush.
        if (chance > 0.65f)
            TrackMesh::RockLump(rock, {x + 0.2f, y + 0.25f, _front + 1.3f}, {0.3f, 0.28f, 0.3f}, 7.7f * x,
                                {deep, deep, Darken(deep, 0.3f)});
    }
    _site.Spawn("AlpsArch_" + std::to_string(_number), rock, _site.Surface.Rock);
}
}

void BuildSlideArches(const RouteSite& site)
{
    const TemplatePtr mark = Template::Find("course/SlideMark"); // rock alone doesn't say what to do
    const auto& obstacles = site.Profile.Obstacles();
    for (std::size_t i = 0; i < obstacles.size(); ++i)
    {
        // A district of a city may have a model where the city has none.
        if (obstacles[i].Kind != Core::ObstacleKind::Tunnel ||
            site.Look.SlidePassAt(obstacles[i].Start / site.Profile.Length()))
            continue;
        // The obstacle's place in the list is both number and seed. It picks the variant and names
        // arch and mark alike, so an obstacle put in before it changes the look.
        const Arch arch(site, obstacles[i], static_cast<int>(i));
        // The order matters: without a rock material the arch is plain even in a world of snow,
        // and snow goes before the alpine look where both are set.
        if (!site.Surface.Rock)
            arch.BuildPlain();
        else if (site.Look.Routes->SnowArch)
            arch.BuildSnow();
        else if (site.Look.AlpsRoutes)
            arch.BuildAlps();
        else
            arch.BuildRock();
        if (mark)
        {
            // The same middle as the arch measures its ground at, so the mark stands on the level
            // from which the passage's height is counted.
            const float x = (obstacles[i].Start + obstacles[i].End) / 2;
            site.Place(*mark, "SlideMark_" + std::to_string(i), {x, site.Profile.HeightAt(x), 0});
        }
    }
}
}
