/*
 * Searches the course for stretches with neither ground nor a bridge and dresses each as a pit,
 * with two side walls, a back wall and boulders at its foot. The pieces gather in one mesh and
 * share one set of tones, so a course gets a single rock object however many pits it has. Where
 * the look asks for rubble, stones also step down at the mouths of pits and at the starts of
 * bridges. The variety comes from noise and hashes of position and number, so no random state is
 * carried from one piece to the next.
 */
#include "Track/Routes/IcelandPits.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/RockBody.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
using TrackMesh::Dome;

namespace
{
// A little more than FloorDepth, so that the walls reach at least as deep as the base of the
// boulders.
constexpr float WallHeight = 2.7f;
constexpr float FloorDepth = 2.6f;
constexpr float Step = 0.25f; // of the search for pits

// The tones are filled in by position, so both lists must keep to the order of the fields in
// LedgeTones. Strata win where a look has both strata and a crust of lava.
LedgeTones TonesOf(const RouteSite& site)
{
    const BiomeProfile& look = site.Look;
    const bool isStrata = look.Course->StrataFace && look.Course->PitStrataTones;
    if (!isStrata && !look.Course->LavaCrustFace)
    {
        // With neither face there is one base colour, and the rock tones are lighter or darker
        // steps of it.
        const Color32 base = site.Surface.Style == SurfaceStyle::Meadow ? site.Surface.SoilDeep
                                                                        : ToColor32(Darken(site.Colors.SkirtB, 0.25f));
        return {Lighten(base, 0.22f),
                base,
                Darken(base, 0.3f),
                Darken(base, 0.5f),
                base,
                LavaTones.Accent,
                Darken(base, 0.6f),
                LavaTones.Stain,
                LavaTones.StainAlt};
    }
    const Color32 soil = site.Surface.Soil, deep = site.Surface.SoilDeep;
    return {isStrata ? soil : Lighten(soil, 0.08f),
            isStrata ? Mix(soil, site.Surface.Stone, 0.55f) : soil,
            deep,
            site.Surface.StoneDark,
            soil,
            isStrata ? site.Surface.Grass : LavaTones.Accent,
            Darken(deep, 0.4f),
            LavaTones.Stain,
            LavaTones.StainAlt};
}

class Painter
{
public:
    explicit Painter(const RouteSite& site) : _site(site), _tones(TonesOf(site)) {}

    void AddPit(Extent pit, int number);
    void AddBridge(const Core::BridgeSpan& bridge, int number);
    [[nodiscard]] const MeshLists& Rock() const { return _rock; }

private:
    // A point of a wall with its own colour, so that tones blend across a cell.
    struct Corner
    {
        Vec3 At;
        Color32 Color;
    };
    // The corners go round the cell, and their order decides which side the face is seen from.
    void Cell(const Corner& a, const Corner& b, const Corner& c, const Corner& d)
    {
        AddQuad(_rock, {a.At, b.At, c.At, d.At}, {a.Color, b.Color, c.Color, d.Color});
    }
    // How far a wall bulges there: less just below its top.
    static float Bulge(float below, Vec2 at) { return Clamp01(2 * below) * 0.45f * Noise(at.X, at.Y); }
    void AddSide(float x, float top, float into, float seed);
    void AddBack(Extent along, Vec2 tops, float seed);
    void AddStone(Vec3 top, float radius, Color32 crown);
    void AddMouth(float x, float top, float into, int seed, int mouth);
    void AddBoulders(Extent along, Vec2 tops, int number);

    const RouteSite& _site;
    LedgeTones _tones;
    MeshLists _rock;
    // Both read _site while the painter is made, so _site has to stay declared above them.
    float _frontZ = CourseLayout::TunnelFrontZ(_site.HalfWidth);
    float _backZ = _site.HalfWidth;
};

// The seed moves on by 5.1 with each pit, from 11.3 to 16.4 and so on, so that neighbours do not
// repeat the same bulges. The left wall leans into the pit with 1, the right one with -1.
void Painter::AddPit(Extent pit, int number)
{
    const Vec2 tops{_site.Profile.HeightAt(pit.From), _site.Profile.HeightAt(pit.To)};
    const float seed = 5.1f * static_cast<float>(number) + 11.3f;
    AddSide(pit.From, tops.X, 1, seed);
    AddSide(pit.To, tops.Y, -1, seed + 2);
    AddBack(pit, tops, seed);
    if (_site.Look.Course->PitMouthRubble)
    {
        AddMouth(pit.From, tops.X, 1, number, 0);
        AddMouth(pit.To, tops.Y, -1, number, 1);
    }
    AddBoulders(pit, tops, number);
}

// Nine rows, as 2.7 / 0.32 is 8.4, and two columns to a metre of depth. The top row stops 3 cm
// below the course, where the bulge is still slight; it has its full strength from half a metre
// down.
void Painter::AddSide(float x, float top, float into, float seed)
{
    const int rows = CeilToInt(WallHeight / 0.32f), columns = std::max(1, CeilToInt(2 * (_backZ - _frontZ)));
    const auto corner = [&](int row, int column)
    {
        const float y = top - WallHeight + (WallHeight - 0.03f) * static_cast<float>(row) / static_cast<float>(rows);
        const float z = Lerp(_frontZ, _backZ, static_cast<float>(column) / static_cast<float>(columns));
        return Corner{{x + into * (Bulge(top - y, {0.9f * z + seed, 1.1f * y}) + 0.04f), y, z},
                      RockBody::ColorAt(_tones, LedgeStyle::LavaRock, {2 * z + seed, y}, top, 0, seed)};
    };
    // From where the ground ends to the wall, or one would look in behind it.
    const auto end = [&](int row)
    {
        Corner c = corner(row, 0);
        c.At.X = x;
        return c;
    };
    for (int i = 0; i < rows; ++i)
    {
        // The second order is the first one reversed, as the two walls of a pit face each other.
        if (into > 0)
            Cell(end(i), end(i + 1), corner(i + 1, 0), corner(i, 0));
        else
            Cell(corner(i, 0), corner(i + 1, 0), end(i + 1), end(i));
        for (int j = 0; j < columns; ++j)
            if (into > 0)
                Cell(corner(i + 1, j), corner(i + 1, j + 1), corner(i, j + 1), corner(i, j));
            else
                Cell(corner(i, j), corner(i, j + 1), corner(i + 1, j + 1), corner(i + 1, j));
    }
}

void Painter::AddBack(Extent along, Vec2 tops, float seed)
{
    constexpr int Rows = 9;
    // At least one column, also for a pit so short that both its ends round to the same x;
    // otherwise the share along the wall would divide by zero.
    const int columns = std::max(1, CeilToInt(2 * (along.To - along.From)));
    const auto corner = [&](int row, int column)
    {
        const float part = static_cast<float>(column) / static_cast<float>(columns);
        // The top follows a straight line between the heights at both ends, 8 cm lower, as the
        // course may be higher on one side of the pit.
        const float x = Lerp(along.From, along.To, part), top = Lerp(tops.X, tops.Y, part) - 0.08f;
        const float y = top - WallHeight * (1 - static_cast<float>(row) / Rows);
        return Corner{{x, y, _backZ - 0.03f - Bulge(top - y, {0.7f * x + seed, 0.9f * y})},
                      RockBody::ColorAt(_tones, LedgeStyle::LavaRock, {x, y}, top, 0, seed)};
    };
    for (int i = 0; i < Rows; ++i)
        for (int j = 0; j < columns; ++j)
            Cell(corner(i, j), corner(i + 1, j), corner(i + 1, j + 1), corner(i, j + 1));
}

// It ends below the course's edge, which stays a clear line to jump from.
void Painter::AddStone(Vec3 top, float radius, Color32 crown)
{
    // The lump is lowered by half its height, so that `top` is its highest level: a radius of 0.4
    // gives a half height of 0.18.
    const Vec3 half{radius, 0.45f * radius, 0.8f * radius};
    TrackMesh::RockLump(_rock, top - Vec3{0, half.Y, 0}, half, top.X + top.Y, {crown, _tones.Mid, _tones.Dark});
}

// Rubble that steps down into the pit.
void Painter::AddMouth(float x, float top, float into, int seed, int mouth)
{
    // Each stone lies 0.38 lower and 0.3 farther back than the one before: 0.12, 0.5, 0.88 and
    // 1.26 below the edge. The uppermost takes the accent.
    for (int i = 0; i < 4; ++i)
    {
        const auto down = static_cast<float>(i);
        const float radius = Hash(5 * seed + 11 * mouth + i, 46) * 0.3f + 0.28f;
        const float out = Hash(seed + 3 * mouth + i, 47) * 0.35f - 0.1f;
        AddStone({x + into * out, top - 0.12f - 0.38f * down, _frontZ + 0.15f + 0.3f * down}, radius,
                 i == 0 ? _tones.Accent : _tones.Light);
    }
}

void Painter::AddBoulders(Extent along, Vec2 tops, int number)
{
    const bool isFlat = _site.Look.TrackR2;
    // A pit of 1.1 m or less gets no boulder, as the first would stand at 0.6 and the last must
    // keep 0.5 from the end.
    for (float x = along.From + 0.6f; x < along.To - 0.5f; x += Hash(number + TruncateToInt(3 * x), 40) * 1.2f + 1.3f)
    {
        const float size = Hash(TruncateToInt(7 * x), 41) * 0.3f + 0.25f;
        const float top = Lerp(tops.X, tops.Y, (x - along.From) / std::max(along.To - along.From, 0.01f));
        Dome(_rock,
             {x, top - FloorDepth - (isFlat ? 0.1f : 0.05f), _backZ - 0.55f - Hash(TruncateToInt(5 * x), 42) * 0.5f},
             isFlat ? 1.3f * size : size, (isFlat ? 0.3f : 0.5f) * size, _tones.Light, _tones.Dark);
    }
}

// Rubble below the start of a bridge. At its end the way below comes up to it, and stones would hang before its ramp.
void Painter::AddBridge(const Core::BridgeSpan& bridge, int number)
{
    const int seed = 31 * number;
    const float top = _site.Profile.HeightAt(bridge.Start);
    // Steps of about 0.45 m: a drop of 2 m gives 5, so six stones. The least of two also keeps the
    // division by `last` sound where the drop is small.
    const int last = std::max(2, CeilToInt((top - bridge.LowerY) / 0.45f));
    for (int j = 0; j <= last; ++j)
    {
        const float radius = Hash(seed + j, 48) * 0.28f + 0.3f;
        const float out = Hash(j, 49) * 0.3f - 0.05f;
        const float y = Lerp(top - 0.1f, bridge.LowerY - 0.05f, static_cast<float>(j) / static_cast<float>(last));
        AddStone({bridge.Start + out, y, _frontZ + 0.12f + Hash(3 * j, 50) * 0.25f}, radius,
                 j == 0       ? _tones.Accent
                 : j % 3 == 1 ? _tones.Mid
                              : _tones.Light);
    }
}

// Ground is painted in columns of half a metre: so a pit begins and ends with one, or one would see past its walls.
float ColumnAt(float x)
{
    // Rounds down, so 3.7 becomes 3.5.
    constexpr float Width = 0.5f;
    return std::floor(x / Width) * Width;
}
}

void BuildIcelandPits(const RouteSite& site)
{
    const Core::TrackProfile& profile = site.Profile;
    Painter painter(site);
    int count = 0;
    for (float x = 0; x < profile.Length(); x += Step)
    {
        // Stretches under a bridge are no pits; their stones come from the loop over bridges
        // further down.
        if (profile.HasGround(x) || profile.BridgeIndexAt(x) >= 0)
            continue;
        const float left = ColumnAt(x);
        while (x < profile.Length() && !profile.HasGround(x))
            x += Step;
        // A pit may still be open where the course ends, so its end is held to the length.
        const float right = ColumnAt(std::min(x, profile.Length()));
        painter.AddPit({left, right}, count++);
        // The search goes on one column past the right wall, less the step that the loop adds.
        // With ground again at 7.75, `right` is 7.5 and the next x is 8. That is beyond where this
        // pit was left, so it can't be found twice.
        x = right + 0.5f - Step;
    }
    if (site.Look.Course->PitMouthRubble)
        for (std::size_t i = 0; i < profile.Bridges().size(); ++i)
            painter.AddBridge(profile.Bridges()[i], static_cast<int>(i));
    if (!painter.Rock().IsEmpty())
        site.Spawn("IzlandaPitRock", painter.Rock(), site.Ledge);
}
}
