#include "Track/Course/CityWall.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track
{
using namespace CoursePalette;

namespace
{
constexpr float CapHeight = 0.18f, CapOut = 0.07f, CapJoint = 0.06f;
}

CityWall::CityWall(const CoursePaint& paint, std::vector<std::uint32_t>& painted, const Core::TrackProfile& profile,
                   const QuayLevels* quays)
    : _to(paint.To), _painted(painted), _paint(paint), _surface(paint.Surface), _colors(paint.Colors),
      _look(paint.Look), _profile(profile), _quays(quays), _z(CourseLayout::TunnelFrontZ(paint.HalfWidth))
{
}

void CityWall::Add(const Face& wall)
{
    if (AddPontoon(wall))
        return;
    AddCoping(wall);
    AddMasonry(wall);
    AddDetails(wall);
}

// ---- Where

const Core::StairSpan* CityWall::StairsAt(float x) const
{
    const auto& all = _profile.Stairs();
    const auto found = std::ranges::find_if(all, [x](const Core::StairSpan& s) { return s.Start <= x && x <= s.End; });
    return found == all.end() ? nullptr : &*found;
}

float CityWall::LineAt(const Face& wall, float x) const
{
    return StairsAt((wall.X0 + wall.X1) / 2) ? _profile.HeightAt(x) : wall.TopAt(x);
}

bool CityWall::HasWaterBefore(float x) const
{
    constexpr float Margin = 1, Gallery = 3;
    const float length = _paint.Length;
    if (!_look.Waters->FrontLake)
        return false;
    if (_look.Routes->GalataGallery && x > _look.Routes->GalataFrom * length - Gallery &&
        x < _look.Routes->GalataTo * length + Gallery)
        return false;
    const auto isIn = [&](float from, float to) { return from * length - Margin <= x && x <= to * length + Margin; };
    if (const Vec2 second = _look.Waters->FrontLake2; second.Y > second.X && isIn(second.X, second.Y))
        return true;
    return isIn(_look.Waters->FrontLakeFrom, _look.Waters->FrontLakeTo < 1 ? _look.Waters->FrontLakeTo : 2);
}

bool CityWall::IsQuayOpen(float x) const
{
    return InSpans(_look.City->QuayOpenSpans, x / _paint.Length);
}

bool CityWall::IsOpenDeep(const BiomeProfile& look, float part)
{
    constexpr float Deep = 2;
    const std::size_t count = std::min(look.City->QuayOpenSpans.size(), look.City->QuaySpanDrop.size());
    for (std::size_t i = 0; i < count && look.BogazRules; ++i)
        if (const Vec2 span = look.City->QuayOpenSpans[i];
            span.X <= part && part <= span.Y && look.City->QuaySpanDrop[i] >= Deep)
            return true;
    return false;
}

CityWall::Style CityWall::StyleAt(float x) const
{
    int style = _look.Course->CityWallStyle;
    const bool isWet = HasWaterBefore(x) && !StairsAt(x);
    if (style == 1 && _look.PeraRich && !isWet)
        style = 0;
    if (_look.BogazRules)
    {
        const float at = x / _paint.Length;
        const auto own = std::ranges::find_if(_look.Course->CityWallStyleSpans,
                                              [at](Vec3 span) { return span.X <= at && at < span.Y; });
        if (own != _look.Course->CityWallStyleSpans.end())
            style = RoundHalfEvenToInt(static_cast<double>(own->Z));
        if (style == 1 && (StairsAt(x) || !(isWet || IsQuayOpen(x))))
            style = 2;
    }
    return static_cast<Style>(std::clamp(style, 0, 3));
}

// ---- Masonry

void CityWall::AddCoping(const Face& wall)
{
    const Extent x{wall.X0, wall.X1};
    const Vec2 top{wall.Top0, wall.Top1};
    const auto down = [top](float by) { return Vec2{top.X - by, top.Y - by}; };
    const Color32 stone = ToColor32(Lerp(_colors.WallTop, _colors.SkirtA, 0.35f));
    const Color32 under = ToColor32(Lerp(_colors.SkirtB, _colors.Ink, 0.55f));
    Front(x, top, down(0.02f), -_paint.HalfWidth, _z - CapOut, stone);
    Front(x, down(0.02f), down(CapHeight), _z - CapOut, _z - CapOut, stone);
    Front(x, down(CapHeight), down(CapHeight + CapJoint), _z - CapOut, _z, under);
}

// Light and patchy near the street, dark towards the water.
Color32 CityWall::ToneAt(float x, float depth) const
{
    float patch = 1 + 0.11f * (Noise(0.043f * x + 3.7f, 1.3f) - 0.5f) + 0.05f * (Noise(0.19f * x + 9.1f, 4.4f) - 0.5f);
    if (_look.BogazRules)
        patch += 0.16f * (Noise(0.58f * x + 1.9f, 1.7f * depth + 0.3f) - 0.5f) +
                 0.06f * (Noise(1.9f * x + 7.3f, 3.1f * depth) - 0.5f);
    const float dim = patch * (1 - 0.3f * Clamp01(depth / 1.6f));
    Color light = Lerp(_colors.SkirtA, _colors.SkirtB, 0.32f);
    light = {light.R * dim, light.G * dim, light.B * dim, 1};
    return ToColor32(Lerp(light, Lerp(_colors.SkirtB, _colors.Fill, 0.7f), 0.6f * SmoothStep(depth - 0.8f)));
}

void CityWall::AddMasonry(const Face& wall)
{
    constexpr Color32 White{236, 230, 216, 255};
    const std::span<const float> bands = _look.BogazRules ? std::span<const float>(BogazBands) : PlainBands;
    const float middle = (wall.X0 + wall.X1) / 2;
    const bool isMarble = StyleAt(middle) == Style::Palace;
    const bool isDryQuay = _look.PeraRich && _look.Course->CityWallStyle == 1 && !HasWaterBefore(middle);
    const float line0 = LineAt(wall, wall.X0), line1 = LineAt(wall, wall.X1);
    const auto tone = [&](float x, float depth)
    {
        Color32 color = ToneAt(x, depth);
        if (isDryQuay)
            color = Darken(color, 0.1f);
        return isMarble ? Mix(color, White, 0.4f) : color;
    };
    struct Line
    {
        float Y0;
        float Y1;
        Color32 Tone0;
        Color32 Tone1;
    };
    const auto at = [&](float y0, float y1) {
        return Line{y0, y1, tone(wall.X0, line0 - y0), tone(wall.X1, line1 - y1)};
    };
    Line top = at(wall.Top0 - CapHeight - CapJoint, wall.Top1 - CapHeight - CapJoint);
    for (std::size_t i = 0; i <= bands.size(); ++i)
    {
        const Vec2 wanted =
            i < bands.size() ? Vec2{line0 - bands[i], line1 - bands[i]} : Vec2{wall.Bottom0, wall.Bottom1};
        if (wanted.X >= top.Y0 && wanted.Y >= top.Y1)
            continue;
        const Line bottom = at(std::min(wanted.X, top.Y0), std::min(wanted.Y, top.Y1));
        TrackMesh::Quad(
            _to, {{wall.X0, bottom.Y0, _z}, {wall.X0, top.Y0, _z}, {wall.X1, top.Y1, _z}, {wall.X1, bottom.Y1, _z}},
            {bottom.Tone0, top.Tone0, top.Tone1, bottom.Tone1}, true);
        top = bottom;
    }
}

// ---- A landing stage in place of the wall

bool CityWall::AddPontoon(const Face& wall)
{
    constexpr float PlankWidth = 0.3f, PileSpacing = 2.5f, BuoySpacing = 15, Deep = 6;
    const float middle = (wall.X0 + wall.X1) / 2;
    if (!_look.BogazRules || !_look.Course->QuayPontoon || !IsQuayOpen(middle) || !HasWaterBefore(middle) ||
        StairsAt(middle) || !ReachesWater(middle))
        return false;
    const std::size_t start = Now();
    const Extent x{wall.X0, wall.X1};
    const Vec2 top{wall.Top0, wall.Top1};
    const auto down = [top](float by) { return Vec2{top.X - by, top.Y - by}; };
    Front(x, top, down(0.02f), -_paint.HalfWidth, _z - 0.1f, Lighten(PontoonWood, 0.2f));
    Front(x, down(0.02f), down(0.42f), _z - 0.1f, _z - 0.1f, PontoonWood);
    Front(x, down(0.42f), down(0.52f), _z - 0.11f, _z - 0.11f, PontoonSteel);
    Front(x, down(0.52f), down(Deep), _z + 0.6f, _z + 0.6f, PontoonVoid);
    ForPlaces({wall.X0, wall.X1}, PlankWidth, 0,
              [&](float at, int)
              {
                  const float y = wall.TopAt(at);
                  Front(Around(at, 0.012f), {y - 0.41f, y - 0.03f}, _z - 0.105f, Darken(PontoonWood, 0.35f));
              });
    ForPlaces({wall.X0, wall.X1}, PileSpacing, 0,
              [&](float at, int)
              {
                  const float y = wall.TopAt(at);
                  Front(Around(at, 0.13f), {y - Deep, y - 0.52f}, _z + 0.2f, Darken(PontoonWood, 0.2f));
              });
    ForPlaces({wall.X0, wall.X1}, BuoySpacing, 7,
              [&](float at, int)
              {
                  constexpr int Segments = 12;
                  constexpr Color32 Band{245, 242, 232, 255};
                  const Vec3 center{at, wall.TopAt(at) - 0.23f, _z - 0.14f};
                  const auto on = [&](int i, float radius)
                  {
                      const float angle = 2 * Pi * static_cast<float>(i) / Segments;
                      return center + Vec3{radius * std::cos(angle), radius * std::sin(angle), 0};
                  };
                  for (int i = 0; i < Segments; ++i)
                      TrackMesh::Face(_to, on(i, 0.12f), on(i + 1, 0.12f), on(i + 1, 0.2f), on(i, 0.2f),
                                      i % 3 == 0 ? Band : Lifebuoy);
              });
    Paint(start);
    return true;
}

// ---- Shapes

void CityWall::Front(Extent x, Vec2 top, Vec2 bottom, float topZ, float bottomZ, Color32 color)
{
    TrackMesh::Facing(
        _to, {{x.From, top.X, topZ}, {x.From, bottom.X, bottomZ}, {x.To, top.Y, topZ}, {x.To, bottom.Y, bottomZ}},
        color, color);
}

void CityWall::Side(float x, Extent y, Extent z, Color32 color)
{
    TrackMesh::Sheet(_to, {{x, y.From, z.From}, {x, y.To, z.From}, {x, y.To, z.To}, {x, y.From, z.To}}, color);
}

void CityWall::Paint(std::size_t from)
{
    if (_surface.Sign)
        TrackMesh::MoveTriangles(_to, from, _painted);
}
}
