/*
 * Finds the lift lines among the ferries of the course and builds what stands still about each:
 * cables with their wheels, supports, platforms, a sign and a lamp. A line is built for chairs or
 * for cabins, depending on whether the look has a cabin. Either way its parts hang on two heights,
 * that of the cable and that of the ground at the same x, so supports fit whatever slope the lift
 * climbs. The lamps are also handed to the site with both their lights, so that they can be
 * switched later.
 */
#include "Track/Routes/LiftLines.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Course/BoxSight.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/ForkSigns.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
constexpr float OutZ = Lanes::ChairZ + Lanes::ChairHangerZ;        // of the cable up,
constexpr float BackZ = Lanes::ChairReturnZ + Lanes::ChairHangerZ; // and back

void AddSteel(MeshLists& to, Extent x, Extent y, Extent z)
{
    AddBox(to, x, y, z, LiftSteel, LiftSteelLight);
}
void AddSnow(MeshLists& to, Extent x, Extent y, Extent z)
{
    AddBox(to, x, y, z, SnowShade, SnowBank);
}

// The first cabin of each line; the others share its start.
std::vector<std::size_t> LinesOf(const Core::TrackProfile& profile)
{
    // Returns places in the list of ferries, in its order. Ferries that don't rise and those on a
    // rack are left out. Cars belong to one line if their starts are exactly equal: starts of 40,
    // 40 and 90 give 0 and 2.
    std::vector<std::size_t> lines;
    const auto& cars = profile.Ferries();
    for (std::size_t i = 0; i < cars.size(); ++i)
        if (cars[i].Rise != 0 && !cars[i].Rack &&
            std::ranges::none_of(lines, [&](std::size_t line) { return cars[line].Start == cars[i].Start; }))
            lines.push_back(i);
    return lines;
}

// Keeps references to the site and to one ferry of its profile, so it must not outlive them.
// `_car` has to stay declared above the cable's ends and these above the spans, as each is worked
// out from the former.
class Line
{
public:
    // The cable runs from the middle of the lower deck to the middle of the upper one. With a deck
    // of 4 m, a start at 10 and an end at 114 it goes from 12 to 112, and 100 / 22 gives five
    // spans. A short line still has one.
    Line(const RouteSite& site, std::size_t number)
        : _site(site), _car(site.Profile.Ferries()[number]), _number(std::to_string(number)),
          _from(_car.Start + _car.DeckLength / 2), _to(_car.End - _car.DeckLength / 2),
          _spans(std::max(1, RoundHalfEvenToInt(static_cast<double>((_to - _from) / 22)))),
          _index(static_cast<int>(number))
    {
    }

    void BuildChairs() const;
    void BuildCabins(bool isFirst, bool isLast, bool hasStairs) const;

private:
    [[nodiscard]] float GroundAt(float x) const { return _site.Profile.HeightAt(x); }
    // Of the cable: where the hangers of chairs and cabins end.
    [[nodiscard]] float CableY(float x) const
    {
        const float above = _site.Look.Props->CabinPrefab ? 4.5f : 4.2f;
        // A straight line that also holds beyond both ends. With TopY at 2, a rise of 10 and
        // chairs, the cable is 11.2 high halfway. The least length keeps a cable without extent
        // from dividing by zero.
        return _car.TopY + above + _car.Rise * (x - _from) / std::max(_to - _from, 0.01f);
    }
    void AddCables(MeshLists& to) const;
    void AddEnd(MeshLists& to, float x) const;
    void AddTower(MeshLists& to, float x) const;
    void AddPier(MeshLists& to, float x, float top) const;
    void BuildPylon(MeshLists& steel, float x, int pylon) const;
    void BuildStonePath() const;
    void AddFlagStone(MeshLists& to, Vec2 center, Vec2 half, int stone) const;
    void BuildLamp(Vec3 at) const;
    void BuildSign(ForkSigns::Glyph glyph) const
    {
        ForkSigns::AddGlyphs(_site, _car.Start - CourseLayout::SignBeforeRide, glyph, ForkSigns::Glyph::Box,
                             "ForkSign_Lift");
    }
    [[nodiscard]] float StairsX() const;

    const RouteSite& _site;
    const Core::FerrySpan& _car;
    std::string _number;
    float _from; // of the cable
    float _to;
    int _spans;
    int _index;
};

// The wheel about which the cable turns, on a mast behind it.
void Line::AddEnd(MeshLists& to, float x) const
{
    constexpr int Sides = 12;
    // The radius is half the distance between the two cables, so the rim touches both.
    constexpr float Radius = (BackZ - OutZ) / 2, Middle = (OutZ + BackZ) / 2, Half = 0.09f;
    const float y = CableY(x);
    const auto rim = [&](int i, float up)
    {
        const float angle = 2 * Pi * static_cast<float>(i) / Sides;
        return Vec3{x + Radius * std::cos(angle), y + up, Middle + Radius * std::sin(angle)};
    };
    for (int i = 0; i < Sides; ++i)
    {
        AddQuad(to, {rim(i, -Half), rim(i, Half), rim(i + 1, Half), rim(i + 1, -Half)},
                {LiftSteel, LiftSteel, LiftSteel, LiftSteel});
        AddTriangle(to, {x, y + Half, Middle}, rim(i + 1, Half), rim(i, Half), LiftSteelLight);
        AddTriangle(to, {x, y - Half, Middle}, rim(i, -Half), rim(i + 1, -Half), LiftSteel);
    }
    // The mast stands 0.4 behind the returning cable, clear of what hangs from it, with its foot
    // sunk into the ground. An arm reaches forward from it, a short axle joins that to the wheel,
    // and snow lies on the arm.
    AddSteel(to, Around(x, 0.14f), {GroundAt(x) - 0.3f, y + 0.55f}, Around(BackZ + 0.4f, 0.14f));
    AddSteel(to, Around(x, 0.12f), {y + 0.3f, y + 0.55f}, {Middle - 0.12f, BackZ + 0.4f});
    AddSteel(to, Around(x, 0.07f), {y, y + 0.3f}, Around(Middle, 0.07f));
    AddSnow(to, Around(x, 0.2f), {y + 0.55f, y + 0.66f}, {Middle - 0.2f, BackZ + 0.56f});
}

void Line::AddCables(MeshLists& to) const
{
    constexpr float Half = 0.05f, Beyond = 2;
    // The heights are taken at the lengthened ends, so the slope stays that of CableY and the
    // cable passes each support where that expects it.
    const float from = _from - Beyond, until = _to + Beyond, low = CableY(from), high = CableY(until);
    for (const float end : {from, until})
        AddEnd(to, end);
    for (const float z : {OutZ, BackZ})
    {
        // A cable is a strip facing the front and a narrow one on top. They end level with the
        // centre of each wheel, where the rim runs along the course.
        TrackMesh::Face(to, {from, low - Half, z}, {from, low + Half, z}, {until, high + Half, z},
                        {until, high - Half, z}, LiftSteel);
        TrackMesh::Face(to, {from, low + Half, z}, {from, low + Half, z + 0.06f}, {until, high + Half, z + 0.06f},
                        {until, high + Half, z}, LiftSteelLight);
    }
}

// ---- Chairs

void Line::AddTower(MeshLists& to, float x) const
{
    // The post stands behind the course and reaches 3 m below the ground, which hides its foot on
    // a slope. Its arm comes forward past the outgoing cable, 0.25 above it.
    const float y = CableY(x), z = _site.HalfWidth + 1.2f;
    AddSteel(to, Around(x, 0.18f), {GroundAt(x) - 3, y + 0.6f}, {z, z + 0.36f});
    AddSteel(to, Around(x, 0.15f), {y + 0.25f, y + 0.45f}, {OutZ - 0.3f, z + 0.36f});
    AddSnow(to, Around(x, 0.25f), {y + 0.45f, y + 0.6f}, {OutZ - 0.4f, z + 0.4f});
}

void Line::BuildChairs() const
{
    MeshLists line;
    AddCables(line);
    // One tower more than there are spans, as both ends have one: five spans make six.
    for (int i = 0; i <= _spans; ++i)
        AddTower(line, Lerp(_from, _to, static_cast<float>(i) / static_cast<float>(_spans)));
    // Snow under the lower and the upper deck. The upper one begins a deck's length before the end
    // and is higher by the full rise; both banks stop 0.55 below the deck.
    for (const auto& [x, top] : {std::pair{_car.Start, _car.TopY}, {_car.End - _car.DeckLength, _car.TopY + _car.Rise}})
        AddSnow(line, {x - 1.2f, x + _car.DeckLength + 1.2f}, {GroundAt(x + 1) - 0.2f, top - 0.55f},
                {Lanes::DeepLaneBackZ, _site.HalfWidth + 0.4f});
    _site.Spawn("Lift_" + _number, line, _site.Surface.Metal);
    BuildSign(ForkSigns::Glyph::Chair);
    BuildLamp({_from, _car.TopY + 3.35f, _site.HalfWidth + 0.5f});
}

// ---- Cabins

// Where a stair beside the line is farthest from its pylons.
float Line::StairsX() const
{
    const float from = _car.Start + 2, until = _car.End - 2;
    // The same number and spacing as in BuildCabins. If one changes, the other has to follow, or
    // the stair is kept away from pylons that stand elsewhere.
    const int pylons = std::max(1, _spans - 1);
    float best = -1, found = (from + until) / 2;
    // Tries places from a fifth to four fifths of the way and measures the gap to the nearest
    // pylon at each.
    for (float part = 0.2f; part <= 0.8f; part += 0.05f)
    {
        const float x = Lerp(from, until, part);
        float gap = until - from;
        for (int p = 1; p <= pylons; ++p)
            gap = std::min(gap, std::abs(x - Lerp(_from, _to, static_cast<float>(p) / static_cast<float>(pylons + 1))));
        // A later place has to be better by more than half a metre, so among near equals the first
        // one stays. The first try is taken in any case, as `best` starts below zero.
        if (gap > best + 0.5f)
        {
            best = gap;
            found = x;
        }
    }
    return found;
}

void Line::BuildPylon(MeshLists& steel, float x, int pylon) const
{
    constexpr float ModelHeight = 12.35f, Z = 6.7f;
    const float y = CableY(x), foot = GroundAt(x) - 0.2f;
    // The model is stretched so that its top comes 0.55 above the cable: with the foot at 0 and
    // the cable at 11.8 the scale is 1. Depth and width don't change with the height.
    if (_site.Look.Routes->PylonPrefab)
        _site
            .Place(*_site.Look.Routes->PylonPrefab, "Lift_Pylon_" + _number + "_" + std::to_string(pylon), {x, foot, Z})
            .SetLocalScale({0.8f, (y + 0.55f - foot) / ModelHeight, 0.55f});
    // The arm and the two holders for the cables go into the mesh of the line, so they are there
    // with or without a model for the pylon.
    AddSteel(steel, Around(x, 0.16f), {y + 0.42f, y + 0.66f}, {OutZ - 0.35f, Z});
    for (const float z : {OutZ, BackZ})
        AddSteel(steel, Around(x, 0.42f), {y + 0.05f, y + 0.42f}, Around(z, 0.12f));
}

void Line::BuildCabins(bool isFirst, bool isLast, bool hasStairs) const
{
    constexpr float StairsRoom = 11.5f;
    const BiomeProfile& look = _site.Look;
    const float stairs = StairsX();
    MeshLists line;
    AddCables(line);
    // Pylons stand between the stations, so there is one fewer than spans: five spans put four at
    // a fifth, two fifths and so on. A line of one span still gets one, in the middle.
    const int pylons = std::max(1, _spans - 1);
    for (int p = 0; p < pylons; ++p)
    {
        float x = Lerp(_from, _to, static_cast<float>(p + 1) / static_cast<float>(pylons + 1));
        // A pylon near the stair moves away on the side it already is on, to 11.5 m from it.
        // Staying 3 m inside the ends of the cable comes first, so near an end it may remain
        // closer.
        if (hasStairs && look.Routes->StairsPrefab && std::abs(x - stairs) < StairsRoom)
            x = std::clamp(x < stairs ? stairs - StairsRoom : stairs + StairsRoom, _from + 3, _to - 3);
        // SignX is given the depth from 6.2 to 7.2, about the 6.7 where a pylon stands, and its
        // height up to the cable; the pylon goes where it answers.
        BuildPylon(line, BoxSight::SignX(_site.Profile, x, 6.2f, 7.2f, CableY(x) - GroundAt(x)), p);
    }
    // Only now, as every pylon has added steel to this mesh.
    _site.Spawn("Lift_" + _number, line, _site.Surface.Metal);

    MeshLists piers;
    AddPier(piers, _car.Start, _car.TopY);
    AddPier(piers, _car.End - _car.DeckLength, _car.TopY + _car.Rise);
    _site.Spawn("Lift_Pier_" + _number, piers, _site.Surface.Wood);
    // The lower station belongs to the first line of the course and the upper one to the last, so
    // lines between them have piers alone.
    if (isFirst && look.Routes->StationLowPrefab)
        _site
            .Place(*look.Routes->StationLowPrefab, "Lift_StationLow_" + _number,
                   {_car.Start - 2, GroundAt(_car.Start) - 0.1f, 8.4f})
            .SetLocalScale({0.6f, 0.6f, 0.6f});
    if (isLast && look.Routes->StationTopPrefab)
        _site
            .Place(*look.Routes->StationTopPrefab, "Lift_StationTop_" + _number,
                   {_car.End + 4, GroundAt(_car.End) - 0.6f, 10})
            .SetLocalScale({0.45f, 0.45f, 0.45f});
    BuildStonePath();
    if (hasStairs && look.Routes->StairsPrefab)
        _site.Place(*look.Routes->StairsPrefab, "Lift_Sherpatrappa_" + _number, {stairs, GroundAt(stairs) - 0.3f, 7.2f})
            .SetLocalScale({0.55f, 0.55f, 0.55f});
    BuildSign(ForkSigns::Glyph::Cabin);

    const float post = _car.Start - 1.1f;
    // The post ends at 2.15 above the deck, which is just where the housing of the lamp begins.
    BuildLamp({post, _car.TopY + 2.2f, 2.5f});
    MeshLists pole;
    AddSteel(pole, Around(post, 0.08f), {GroundAt(post) - 0.2f, _car.TopY + 2.15f}, Around(2.5f, 0.08f));
    _site.Spawn("Lift_LampPost_" + _number, pole, _site.Surface.Metal);
}

// A platform behind the cabin's line, on legs.
void Line::AddPier(MeshLists& to, float x, float top) const
{
    constexpr Color32 Side{84, 62, 46, 255}, Top{122, 92, 66, 255}, Kerb{242, 194, 48, 255};
    const float from = x - 0.6f, until = x + _car.DeckLength + 0.6f;
    // The planks stop 6 cm below `top` and the snow fills that up, so that its surface is level
    // with the deck.
    AddBox(to, {from, until}, {top - 0.32f, top - 0.06f}, {2.2f, 4.75f}, Side, Top);
    AddSnow(to, {from + 0.1f, until - 0.1f}, {top - 0.06f, top}, {2.45f, 4.65f});
    AddBox(to, {from, until}, {top - 0.06f, top - 0.02f}, {2.18f, 2.38f}, Kerb);
    float last = 0;
    // `last` takes the place of the leg before `leg` moves on. A deck of 4 m has four pairs of
    // legs, at 0.3, 1.9, 3.5 and 5.1 from the edge.
    for (float leg = from + 0.3f; leg < until; last = leg, leg += 1.6f)
    {
        for (const float z : {2.45f, 4.45f})
            AddSteel(to, Around(leg, 0.07f), {GroundAt(leg) - 0.25f, top - 0.32f}, Around(z, 0.07f));
        // A brace goes from the foot of the front leg before up to the head of this one, so the
        // first leg has none.
        if (leg > from + 0.3f)
            TrackMesh::Face(to, {last, GroundAt(last) - 0.1f, 2.42f}, {last, GroundAt(last) - 0.04f, 2.42f},
                            {leg, top - 0.32f, 2.42f}, {leg, top - 0.38f, 2.42f}, LiftSteel);
    }
}

// ---- The way up on foot

void Line::BuildStonePath() const
{
    constexpr float Steep = 0.18f; // metres in two
    const float from = _car.Start + 2, until = _car.End - 2, half = _site.HalfWidth;
    MeshLists path;
    // Each line begins elsewhere in the hashes, so their paths differ.
    int k = 11 * _index;
    // The spacing draws on k + 1 and the stones on k, which is why k goes up by two. Both advance
    // also where a stone is left out.
    for (float x = from; x < until; x += 2.2f * (0.8f + 0.5f * Hash(k + 1, 80)), k += 2)
    {
        const float start = x + 0.99f + 0.4f * (Hash(k, 81) - 0.5f), length = 0.55f + 0.5f * Hash(k, 82);
        // No stone where chance leaves a gap, where the ground rises or falls by less than 0.18
        // over two metres, or where it would reach past the end.
        if (Hash(k, 94) < 0.3f || std::abs(GroundAt(x + 1) - GroundAt(x - 1)) < Steep || start + length > until)
            continue;
        AddFlagStone(path, {start + length / 2, 0.56f - 0.1f * half + 0.5f * (Hash(k, 93) - 0.5f)},
                     {length / 2, 0.4f + 0.3f * Hash(k, 95)}, k);
    }
    // A line over level ground has no stones and so no object.
    if (!path.IsEmpty())
        _site.Spawn("Lift_StonePath_" + _number, path, _site.Surface.Rock);
}

void Line::AddFlagStone(MeshLists& to, Vec2 center, Vec2 half, int stone) const
{
    constexpr int Sides = 6;
    const Color32 base = Mix(StepStone, StepStoneDark, 0.65f * Hash(stone, 87));
    const Color32 top = Mix(base, {128, 118, 112, 255}, 0.35f * Hash(stone, 96));
    const auto rim = [&](int i, float out, float lift)
    {
        // Corner six is corner zero again with the same hashes, so the outline closes.
        const int j = i % Sides;
        const float angle = 2 * Pi * (static_cast<float>(j) + 0.4f * Hash(stone, 100 + j)) / Sides;
        const float reach = 0.75f + 0.3f * Hash(stone, 110 + j);
        const float x = center.X + (reach * half.X + out) * std::cos(angle);
        // Every corner takes the ground below itself, so a stone lies along the slope.
        return Vec3{x, GroundAt(x) + lift, center.Y + (reach * half.Y + out) * std::sin(angle)};
    };
    const Vec3 middle{center.X, GroundAt(center.X) + 0.065f, center.Y};
    const bool hasSnow = Hash(stone, 88) < 0.35f;
    for (int i = 0; i < Sides; ++i)
    {
        const Vec3 a = rim(i, 0, 0.05f), b = rim(i + 1, 0, 0.05f);
        AddTriangle(to, middle, b, a, top);
        // The side flares out by 0.14 and goes 5 cm into the ground, so that no light shows under
        // the stone.
        AddQuad(to, {rim(i, 0.14f, -0.05f), a, b, rim(i + 1, 0.14f, -0.05f)}, {StepStoneDark, top, top, StepStoneDark});
        // The snow covers 0.7 of the way to the rim and is highest in the middle.
        if (hasSnow)
            AddTriangle(to, middle + Vec3{0, 0.1f, 0}, Lerp(middle, b, 0.7f) + Vec3{0, 0.04f, 0},
                        Lerp(middle, a, 0.7f) + Vec3{0, 0.04f, 0}, i % 2 == 0 ? SnowBank : SnowShade);
    }
}

// ---- Whether one can get on

void Line::BuildLamp(Vec3 at) const
{
    const auto [x, y, z] = at;
    MeshLists housing;
    AddSteel(housing, Around(x, 0.22f), {y - 0.05f, y + 0.55f}, {z - 0.2f, z + 0.2f});
    AddBox(housing, Around(x, 0.26f), {y + 0.5f, y + 0.56f}, {z - 0.36f, z + 0.2f}, LiftSteel);
    constexpr Extent Wide{-0.22f, 0.22f}, High{0.02f, 0.48f};
    // Four bars stand just before the glass, which itself comes 6 cm out of the housing.
    for (const auto& [across, up] : {std::pair{Wide, Extent{0.02f, 0.06f}},
                                     {Wide, {0.44f, 0.48f}},
                                     {{-0.22f, -0.18f}, High},
                                     {{0.18f, 0.22f}, High}}) // a frame about the light
        AddBox(housing, {x + across.From, x + across.To}, {y + up.From, y + up.To}, {z - 0.3f, z - 0.27f}, LiftSteel);
    _site.Spawn("LiftLampHousing_" + _number, housing, _site.Surface.Metal);
    // Both lights fill the same space, so just one of them may be active at a time.
    const auto light = [&](const char* name, Color32 color) -> Object&
    {
        MeshLists glass;
        AddBox(glass, Around(x, 0.17f), {y + 0.05f, y + 0.45f}, {z - 0.26f, z + 0.15f}, color);
        return _site.Spawn(name + _number, glass, _site.Look.Materials->GlowMaterial);
    };
    Object& lit = light("LiftLampOn_", {96, 232, 128, 255});
    Object& dark = light("LiftLampOff_", {235, 86, 78, 255});
    // The lamp starts with the second light showing, until something switches it.
    lit.SetActive(false);
    // The list keeps plain pointers, so both objects must live as long as it is used. The index is
    // that of the line's first ferry.
    _site.Objects.LiftLamps.push_back({&lit, &dark, _index});
}
}

void BuildLiftLines(const RouteSite& site)
{
    constexpr float StairsAt = 0.3f; // of the course, as near as a line is to that
    const std::vector<std::size_t> lines = LinesOf(site.Profile);
    // The search for the nearest line and the calls for the first and last below need at least
    // one.
    if (lines.empty())
        return;
    const auto away = [&](std::size_t line)
    {
        const Core::FerrySpan& car = site.Profile.Ferries()[line];
        // How far the middle of a line is from that share: on a course of 400 m, a line from 100
        // to 160 has its middle at 0.325 and is 0.025 away.
        return std::abs((car.Start + car.End) / 2 / std::max(site.Profile.Length(), 1.0f) - StairsAt);
    };
    // One line has the stair; if two are equally near, the earlier one gets it.
    const std::size_t withStairs = *std::ranges::min_element(lines, {}, away);
    for (const std::size_t line : lines)
        if (site.Look.Props->CabinPrefab)
            Line(site, line).BuildCabins(line == lines.front(), line == lines.back(), line == withStairs);
        else
            Line(site, line).BuildChairs();
}
}
