#include "Track/Course/CityWall.h"
#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/TrackColors.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
using namespace CoursePalette;

namespace
{
constexpr float UnderCoping = 0.24f;
constexpr float BandDepth = 1.25f; // of the string course below the line
constexpr float PilasterPitch = 7.5f;
constexpr float WindowPitch = 15, OrnamentAt = 3.75f;
constexpr float HalfWindow = 0.52f; // with its frame
constexpr Color32 Metal{52, 54, 60, 255};

struct Tones
{
    Color32 Trim;
    Color32 Shade;
    Color32 Opening;
    Color32 Cut;

    explicit Tones(const TrackColors& c)
        : Trim(ToColor32(Lerp(c.WallTop, c.SkirtA, 0.55f))), Shade(ToColor32(Lerp(c.SkirtB, c.Ink, 0.35f))),
          Opening(ToColor32(Lerp(c.SkirtB, c.Ink, 0.62f))), Cut(MixExactly(CutStone, ToColor32(c.WallTop), 0.3f))
    {
    }
};

// Calls with each stretch of a band along the column that leaves openings this wide to both sides of their middle. They
// are OrnamentAt + k * pitch, where `isOpen` says so of k.
template <typename IsOpen, typename Add>
void ForStretches(const Face& wall, float opening, float pitch, IsOpen&& isOpen, Add&& add)
{
    constexpr float Shortest = 0.01f;
    const auto piece = [&](float from, float to)
    {
        if (to - from > Shortest)
            add(Extent{from, to});
    };
    float from = wall.X0;
    for (int k = FloorToInt((wall.X0 - OrnamentAt + opening) / pitch);
         OrnamentAt + static_cast<float>(k) * pitch - opening < wall.X1; ++k)
        if (const float middle = OrnamentAt + static_cast<float>(k) * pitch; isOpen(k))
        {
            piece(from, std::min(middle - opening, wall.X1));
            from = std::max(from, middle + opening);
        }
    piece(from, wall.X1);
}
}

void CityWall::AddDetails(const Face& wall)
{
    constexpr float FromStairs = 0.9f;
    const float middle = (wall.X0 + wall.X1) / 2;
    const bool isOnStairs = StairsAt(middle) != nullptr;
    const Style style = StyleAt(middle);
    if (style != Style::Palace)
        AddStones(wall);
    AddStringCourse(wall, style);
    ForPlaces({wall.X0, wall.X1}, PilasterPitch, 0,
              [&](float x, int number)
              {
                  if (style == Style::Palace || EndsTurn(number))
                      AddPilaster(x, {wall.BottomAt(x), wall.TopAt(x) - UnderCoping}, style);
              });
    if (style == Style::Waterside)
        return ForPlaces({wall.X0, wall.X1}, PilasterPitch, OrnamentAt, [&](float x, int bay) { AddQuayLife(x, bay); });
    if (style == Style::Plain)
        return;
    if (style == Style::Palace)
    {
        if (!isOnStairs)
            AddPanels(wall);
        return;
    }
    const auto isNearStairs = [&](float x)
    {
        return _look.BogazRules && std::ranges::any_of(_profile.Stairs(), [x](const Core::StairSpan& s)
                                                       { return s.Start - FromStairs < x && x < s.End + FromStairs; });
    };
    if (!_look.PeraRich)
        return ForPlaces({wall.X0, wall.X1}, WindowPitch, OrnamentAt,
                         [&](float x, int number)
                         {
                             if (!isNearStairs(x))
                                 AddWindow(x, wall.TopAt(x) - UnderCoping, number % 2 == 0);
                         });
    if (!isOnStairs)
        ForPlaces({wall.X0, wall.X1}, PilasterPitch, OrnamentAt,
                  [&](float x, int bay)
                  {
                      if (!isNearStairs(x))
                          AddStreetLife(x, bay, wall.TopAt(x));
                  });
}

// What a street has in its wall, in turn as a quay has it. Tiles and ivy need a level one.
CityWall::StreetPiece CityWall::StreetPieceAt(int bay)
{
    using enum StreetPiece;
    constexpr std::array<std::array<StreetPiece, 2>, 5> Kinds = {
        {{Fountain, Basement}, {Ivy, Niche}, {Tiles, Tiles}, {Basement, Basement}, {Niche, Ivy}}};
    const Turn turn = TurnOf(bay, Kinds.size());
    return turn.IsDressed ? Kinds[turn.Kind][turn.Bay] : Rest;
}

void CityWall::AddStreetLife(float x, int bay, float top)
{
    using enum StreetPiece;
    const StreetPiece piece = StreetPieceAt(bay);
    if (piece == Fountain || piece == Niche)
        return AddNiche(x, top - UnderCoping, piece == Fountain);
    if (piece == Rest)
        return;
    if (piece == Basement || !IsLevelBay(x))
        return AddBasementWindow(x, top - UnderCoping - 0.32f);
    if (piece == Ivy)
        AddIvy(x, top);
    else
        AddTiles(x, top);
}

// Some stones of the masonry show, in level courses.
void CityWall::AddStones(const Face& wall)
{
    constexpr float Pitch = 1.3f, Course = 0.42f, Joint = 0.05f, UnderLine = 0.6f, Share = 0.35f;
    constexpr int Courses = 12; // as far down as one sees beside a flight of steps
    ForPlaces({wall.X0, wall.X1}, Pitch, Pitch / 2,
              [&](float at, int number)
              {
                  const auto place = static_cast<float>(number);
                  const float half = Lerp(0.28f, 0.5f, Hash(place));
                  if (!_profile.HasGround(at - half) || !_profile.HasGround(at + half))
                      return;
                  const float line = std::min(wall.TopAt(at), LineAt(wall, at));
                  const int highest = FloorToInt((line - UnderLine) / Course);
                  for (int course = highest; course > highest - Courses; --course)
                  {
                      const float chance = Hash(place, course);
                      if (chance > Share)
                          continue;
                      const float top = static_cast<float>(course) * Course, foot = top - Course + Joint;
                      const Color32 tone = ToneAt(at, line - top);
                      Front(Around(at, half), {foot, top}, _z - 0.012f,
                            chance < Share / 3 ? Darken(tone, 0.12f) : Lighten(tone, 0.1f));
                      Front(Around(at, half), {foot - Joint, foot}, _z - 0.012f, Darken(tone, 0.28f));
                  }
              });
}

// ---- Bands along the wall

void CityWall::AddStringCourse(const Face& wall, Style style)
{
    constexpr float LeastBelow = 0.48f;
    const Tones tones(_colors);
    const float middle = (wall.X0 + wall.X1) / 2;
    Vec2 y{wall.Top0 - BandDepth, wall.Top1 - BandDepth};
    if (const Core::StairSpan* stairs = StairsAt(middle)) // level, and with a riser at each step
    {
        const float level = LineAt(wall, middle) - BandDepth, before = wall.X0 - (wall.X1 - wall.X0) / 2;
        const float last = LineAt(wall, before) - BandDepth;
        y = {level, level};
        if (stairs->Start < wall.X0 - 0.05f && std::abs(last - level) > 0.01f)
            Front(Around(wall.X0, 0.06f), {std::min(last, level) - 0.12f, std::max(last, level)}, _z - 0.04f,
                  tones.Trim);
    }
    if (y.X > wall.Top0 - LeastBelow || y.Y > wall.Top1 - LeastBelow)
        return;
    const bool isOpen = style == Style::Windows && !StairsAt(middle);
    if (_look.PeraRich)
        return AddRichBand(wall, y, isOpen);
    const Face line{wall.X0, y.X, wall.X1, y.Y, 0, 0, 0};
    ForStretches(
        wall, HalfWindow, WindowPitch, [&](int) { return isOpen; },
        [&](Extent x)
        {
            const Vec2 high{line.TopAt(x.From), line.TopAt(x.To)}, foot{high.X - 0.12f, high.Y - 0.12f};
            Front(x, high, foot, _z - 0.04f, _z - 0.04f, tones.Trim);
            Front(x, foot, {high.X - 0.17f, high.Y - 0.17f}, _z - 0.04f, _z, tones.Shade);
        });
}

// Cut stone in even courses, open where niches stand.
void CityWall::AddRichBand(const Face& wall, Vec2 y, bool leavesNiches)
{
    constexpr float Course = 0.231f, HalfNiche = 0.78f;
    constexpr Color32 Shadow{40, 34, 32, 255};
    if (std::abs(y.X - y.Y) < 0.02f)
        y.X = y.Y = RoundHalfEven(y.X / Course) * Course;
    const Color32 cut = MixExactly(Tones(_colors).Cut, ToneAt(wall.X0, BandDepth), 0.45f), top = Lighten(cut, 0.12f);
    const Face line{wall.X0, y.X, wall.X1, y.Y, 0, 0, 0};
    const auto isOpen = [&](int bay)
    {
        const StreetPiece piece = StreetPieceAt(bay);
        return leavesNiches && (piece == StreetPiece::Niche || piece == StreetPiece::Fountain);
    };
    ForStretches(wall, HalfNiche, PilasterPitch, isOpen,
                 [&](Extent x)
                 {
                     const Vec2 high{line.TopAt(x.From), line.TopAt(x.To)}, low{high.X - 0.12f, high.Y - 0.12f};
                     const std::size_t start = Now();
                     Front(x, low, {high.X - 0.2f, high.Y - 0.2f}, _z - 0.07f, _z - 0.002f, Shadow);
                     Paint(start);
                     Front(x, high, high, _z, _z - 0.07f, top);
                     Front(x, high, low, _z - 0.07f, _z - 0.07f, cut);
                 });
}

void CityWall::AddPilaster(float x, Extent y, Style style)
{
    constexpr float Half = 0.42f, Strip = 0.05f;
    constexpr Color32 White{236, 230, 216, 255};
    const Tones tones(_colors);
    const float front = _z - 0.26f, top = y.To;
    Color32 face = MixExactly(ToneAt(x + 5, 0.3f), _look.PeraRich ? CutStone : ToColor32(_colors.WallTop), 0.2f);
    if (style == Style::Palace)
        face = Mix(face, White, 0.4f);
    const Color32 ink = ToColor32(_colors.Ink), side = MixExactly(ToneAt(x + 5, 1.2f), ink, 0.35f);
    Front(Around(x, Half), y, front, face);
    const std::size_t start = Now();
    for (const float edge : {x - Half, x + Half})
        Side(edge, y, {front, _z}, side);
    if (_look.BogazRules)
        for (const auto& [edge, lean] : {std::pair{x - Half - Strip, Strip}, {x + Half, 0.0f}})
            Front({edge, edge + Strip}, {top, top}, {y.From, y.From}, front + lean, front + Strip - lean,
                  MixExactly(side, ink, 0.3f));
    Paint(start);
    Front(Around(x, 0.5f), {top - 0.16f, top + 0.02f}, _z - 0.31f, tones.Trim);
    Front(Around(x, 0.5f), {top - 0.16f, top - 0.16f}, {top - 0.22f, top - 0.22f}, _z - 0.31f, front, tones.Shade);
}

void CityWall::AddPanels(const Face& wall)
{
    constexpr Color32 Moulding{242, 236, 224, 255}, Line{150, 142, 130, 255}, Edge{226, 218, 202, 255};
    constexpr float Half = 3.05f, Height = 1.35f, FromCoping = 0.35f;
    for (float k = std::floor(wall.X0 / PilasterPitch); OrnamentAt + (k - 1) * PilasterPitch < wall.X1; ++k)
    {
        const Extent panel = Around(OrnamentAt + k * PilasterPitch, Half);
        const Extent x{std::max(panel.From, wall.X0), std::min(panel.To, wall.X1)};
        if (x.To - x.From < 0.05f || !IsLevelBay(panel.Middle())) // steps would cut it off
            continue;
        const auto down = [&](Extent at, float by)
        {
            const float from = UnderCoping + FromCoping + by;
            return Vec2{wall.TopAt(at.From) - from, wall.TopAt(at.To) - from};
        };
        Front(x, down(x, 0), down(x, 0.1f), _z - 0.06f, _z - 0.06f, Moulding);
        Front(x, down(x, Height - 0.1f), down(x, Height), _z - 0.06f, _z - 0.06f, Moulding);
        const Extent inner{std::max(x.From, panel.From + 0.12f), std::min(x.To, panel.To - 0.12f)};
        const std::size_t start = Now();
        for (const float by : {0.3875f, 0.675f, 0.9625f})
            if (inner.From < inner.To)
                Front(inner, down(inner, by), down(inner, by + 0.035f), _z - 0.035f, _z - 0.035f, Line);
        Paint(start);
        for (const float edge : {panel.From, panel.To - 0.1f})
            if (wall.Holds(edge))
            {
                const Extent strip{edge, edge + 0.1f};
                Front(strip, down(strip, 0), down(strip, Height), _z - 0.06f, _z - 0.06f, Edge);
            }
    }
}

// ---- Ornaments

void CityWall::AddRing(float x, float y)
{
    const std::size_t start = Now();
    Front(Around(x, 0.15f), {y + 0.17f, y + 0.41f}, _z - 0.03f, Metal);
    Front(Around(x, 0.05f), {y + 0.16f, y + 0.26f}, _z - 0.06f, Lighten(Metal, 0.18f));
    const auto at = [&](float dx, float dy) { return Vec3{x + dx, y + dy, _z - 0.05f}; };
    Ring(_look.BogazRules ? 16 : 10, 2 * Pi, 0.195f, 0.24f, at, Metal);
    Paint(start);
}

void CityWall::AddWindow(float x, float top, bool hasBox)
{
    constexpr int Slices = 6;
    constexpr float Half = 0.42f;
    const Tones tones(_colors);
    const float arch = top - 0.75f, bottom = arch - 0.95f;
    Front(Around(x, HalfWindow), {bottom - 0.1f, arch + 0.54f}, _z - 0.03f, tones.Trim);
    Front(Around(x, Half), {bottom, arch}, _z - 0.035f, tones.Opening);
    const auto height = [&](float dx) { return arch + std::sqrt(std::max(0.0f, Half * Half - dx * dx)); };
    for (int i = 0; i < Slices; ++i)
    {
        const float a = Half * (2 * static_cast<float>(i) / Slices - 1), b = a + 2 * Half / Slices;
        Front({x + a, x + b}, {height(a), height(b)}, {arch, arch}, _z - 0.035f, _z - 0.035f, tones.Opening);
    }
    if (!hasBox)
        return;
    Front(Around(x, Half), {arch - 0.23f, arch - 0.19f}, _z - 0.05f, Metal);
    Front(Around(x, 0.38f), {bottom + 0.02f, bottom + 0.26f}, _z - 0.2f, tones.Trim);
    const Vec2 lid{bottom + 0.26f, bottom + 0.26f};
    Front(Around(x, 0.38f), lid, lid, _z - 0.035f, _z - 0.2f, tones.Shade);
}

void CityWall::AddBasementWindow(float x, float top)
{
    constexpr Color32 Bar{44, 38, 40, 255};
    const Color32 frame = Tones(_colors).Cut;
    const float bottom = top - 0.42f;
    const std::size_t start = Now();
    Front(Around(x, 0.45f), {bottom, top}, _z - 0.02f, NicheDark);
    for (const float bar : {-0.3f, -0.1f, 0.1f, 0.3f})
        Front(Around(x + bar, 0.018f), {bottom, top}, _z - 0.05f, Bar);
    Paint(start);
    Front(Around(x, 0.58f), {top, top + 0.14f}, _z - 0.08f, frame);
    Front(Around(x, 0.58f), {bottom, bottom}, {bottom, bottom}, _z, _z - 0.1f, frame);
    Front(Around(x, 0.58f), {bottom - 0.1f, bottom}, _z - 0.1f, frame);
    for (const float jamb : {x - 0.58f, x + 0.45f})
        Front({jamb, jamb + 0.13f}, {bottom, top}, _z - 0.08f, frame);
}

void CityWall::AddNiche(float x, float top, bool hasFountain)
{
    constexpr Color32 Inner{102, 80, 68, 255}, Grey{120, 110, 100, 255};
    constexpr int Segments = 12;
    constexpr float Half = 0.42f, Outer = 0.56f;
    const Color32 stone = Tones(_colors).Trim, shade = MixExactly(stone, Grey, 0.35f);
    const float arch = top - 0.7f, bottom = arch - 0.78f, front = _z - 0.13f, back = _z - 0.03f;
    const std::size_t start = Now();
    Front(Around(x, Half), {bottom, arch}, back, NicheDark);
    Ring(
        Segments, Pi, 0.01f, Half,
        [&](float dx, float dy) {
            return Vec3{x + dx, arch + dy, back};
        },
        NicheDark);
    for (const float side : {x - Half, x + Half})
        Side(side, {bottom, arch}, {front, back}, Inner);
    Paint(start);

    for (const float jamb : {x - Outer, x + Half})
        Front({jamb, jamb + Outer - Half}, {bottom - 0.1f, arch}, front, stone);
    for (const float side : {x - Outer, x + Outer})
        Side(side, {bottom - 0.1f, arch}, {front, _z}, shade);
    Ring(
        Segments, Pi, Half, Outer,
        [&](float dx, float dy) {
            return Vec3{x + dx, arch + dy, front};
        },
        stone);
    Front(Around(x, 0.1f), {arch + 0.4f, arch + 0.66f}, front - 0.04f, Lighten(stone, 0.12f));
    const Vec2 sill{bottom - 0.1f, bottom - 0.1f};
    Front(Around(x, 0.64f), sill, sill, _z, front - 0.05f, stone);
    Front(Around(x, 0.64f), {bottom - 0.24f, bottom - 0.1f}, front - 0.05f, stone);
    if (hasFountain)
        AddFountain(x, bottom, back, front);
}

void CityWall::AddFountain(float x, float bottom, float back, float front)
{
    constexpr Color32 Grey{120, 110, 100, 255};
    const Color32 stone = Tones(_colors).Trim;
    const float spout = back - 0.32f, basin = front - 0.14f;
    Front(Around(x, 0.24f), {bottom + 0.8f, bottom + 1.18f}, back - 0.01f, Lighten(stone, 0.18f));
    const std::size_t start = Now();
    const Vec2 lip{bottom + 0.76f, bottom + 0.76f}, water{bottom + 0.27f, bottom + 0.27f};
    Front(Around(x, 0.045f), {bottom + 0.68f, bottom + 0.76f}, spout, Bronze);
    Front(Around(x, 0.045f), lip, lip, back, spout, Lighten(Bronze, 0.25f));
    for (const float side : {x - 0.045f, x + 0.045f})
        Side(side, {bottom + 0.68f, bottom + 0.76f}, {spout, back}, Bronze);
    Front(Around(x, 0.36f), water, water, back, front - 0.08f, ToColor32(_colors.Water));
    Paint(start);
    Front(Around(x, 0.42f), {bottom + 0.02f, bottom + 0.3f}, basin, stone);
    for (const float side : {x - 0.42f, x + 0.42f})
        Side(side, {bottom + 0.02f, bottom + 0.3f}, {basin, back}, MixExactly(stone, Grey, 0.35f));
}
}
