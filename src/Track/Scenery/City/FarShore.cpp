/*
 * Paints a far coast as flat coloured shapes: land, rows of houses, landings, a ferry, a plinth
 * and a mosque are gathered in one Silhouette and then made into mesh objects. LineZ tells where
 * the coast begins at an x and WaterLevel how high the water stands there; the ground and what
 * stands on it build on these two. The constructor has to settle _peak and _flat before anything
 * is drawn, since GroundY shapes the hill by both. SeatMarks then sets the far landmarks on that
 * same ground. A smaller z is nearer to the course.
 */
#include "Track/Scenery/City/FarShore.h"

#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/MeshPieces.h"
#include "Track/Scenery/City/Silhouette.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track::FarShore
{
namespace
{
constexpr float OpenWater = 250;
constexpr float QuayHeight = 2.2f;
constexpr float Overlap = 160; // beyond the ends of the land

// The ground below the far landmark: level, and the land runs into it.
struct Plateau
{
    Vec2 Middle;
    // Zero stands for no plateau: GroundY then gives the bare hill and Build leaves out the
    // plinth.
    float Radius = 0;
    float Y = 0;
};

class Painter
{
public:
    // Faded reads _fog, so _fog must stay declared before _quay and _dark: members are initialised
    // in the order of their declaration, not of this list.
    explicit Painter(Scenery& s)
        : _s(s), _look(s.Look), _peak((s.From + s.To) / 2), _fog(ColorOr(s.Look.Air->FogColor, {228, 236, 242, 255})),
          _quay(Faded(ToColor32(s.Look.Course->Wall), 0.25f)),
          _dark(Faded(Mix(ToColor32(s.Look.Course->Wall), ToColor32(s.Look.Waters->BackdropB), 0.5f), 0.2f))
    {
        for (const Ref<Object>& mark : s.FarMarks)
            if (mark && mark->LocalPosition().Z > LineZ(s, mark->LocalPosition().X))
                _peak = mark->LocalPosition().X;
        // A loop of its own, because GroundY needs the final _peak. As in the first loop, the last
        // mark beyond the line wins.
        for (const Ref<Object>& mark : s.FarMarks)
            if (mark && mark->LocalPosition().Z > LineZ(s, mark->LocalPosition().X))
            {
                const Bounds of = Scenery::WorldBounds(*mark);
                const Vec3 middle = of.Center();
                // Cleared first, so that GroundY measures the bare hill and not the plateau of the
                // mark before.
                _flat = {};
                // The radius is half the longer side and 2.5 to spare: a mark of 20 by 12 gets
                // 12.5.
                _flat = {
                    {middle.X, middle.Z}, std::max(of.Size().X, of.Size().Z) / 2 + 2.5f, GroundY(middle.X, middle.Z)};
            }
    }

    void Build()
    {
        constexpr float RowDepths[] = {3, 13, 27, 42};
        Land();
        for (int row = 0; row < 4; ++row)
            Houses(row, RowDepths[row]);
        if (_look.City->FarShoreRich)
        {
            Landing(_peak - 46);
            const float x = _peak + 58;
            Landing(x);
            Ferry(x + 4, LineZ(_s, x) - 10, WaterLevel(_s, x));
        }
        if (_flat.Radius > 0)
            Plinth();
        // A share of the level's length; zero or less means no mosque. At 95 it stands behind the
        // last row of land, which ends at 75, but it brings a hill of its own.
        if (const float x = _look.City->FarMosqueAt * _s.LevelLength; x > 0)
            Mosque(x, LineZ(_s, x) + (_look.City->FarShoreGalata ? 32.0f : 95.0f));
        MakePieces(_s, "FarShore", _to.Take());
        SeatMarks();
    }

private:
    [[nodiscard]] Color32 Faded(Color32 color, float by) const { return Mix(color, _fog, by); }

    // The hill rises from the quay's height at the line to its full height 45 behind it. At _peak
    // that is, leaving the noise aside, 2.2 + 4 + 13 = 19.2 above the water; 90 to the side the 13
    // shrinks to 13 / e, about 4.8, which leaves 11.
    [[nodiscard]] float GroundY(float x, float z) const
    {
        const float back = SmoothStep((z - LineZ(_s, x)) / 45);
        const float away = (x - _peak) / 90;
        const float land = WaterLevel(_s, x) + QuayHeight +
                           (4 + 13 * std::exp(-away * away) + 3 * Noise(0.012f * x + 4.1f, 2.3f)) * back;
        if (_flat.Radius <= 0)
            return land;
        // Negative inside the plateau, where SmoothStep gives 0 and so the level Y; over the next
        // 6 outside, the ground passes into the hill without a step.
        const float outside = Length(Vec2{x, z} - _flat.Middle) - _flat.Radius;
        return Lerp(_flat.Y, land, SmoothStep(outside / 6));
    }

    void Face(float x0, float x1, float y0, float y1, float z, Color32 color)
    {
        _to.Face({x0, x1}, {y0, y1}, z, color);
    }

    void Land()
    {
        constexpr float Step = 6;
        constexpr std::array<float, 5> Rows = {0.8f, 10, 25, 45, 75};
        const Color32 land = Faded({150, 146, 118, 255}, 0.3f);
        for (float x0 = _s.From - Overlap; x0 < _s.To + Overlap; x0 += Step)
        {
            // The next strip begins at exactly this x1, so neighbours share their edge and no
            // crack opens. A strip is left out only if both its ends lie in open water.
            const float x1 = x0 + Step, z0 = LineZ(_s, x0), z1 = LineZ(_s, x1);
            if (z0 > OpenWater && z1 > OpenWater)
                continue;
            const float w0 = WaterLevel(_s, x0), w1 = WaterLevel(_s, x1), y0 = w0 + QuayHeight, y1 = w1 + QuayHeight;
            _to.Quad({{x0, y0, z0}, {x1, y1, z1}, {x1, w1 + 0.3f, z1}, {x0, w0 + 0.3f, z0}}, _quay);
            _to.Quad({{x0, w0 + 0.3f, z0}, {x1, w1 + 0.3f, z1}, {x1, w1 - 0.4f, z1}, {x0, w0 - 0.4f, z0}}, _dark);
            _to.Quad({{x0, y0, z0}, {x0, y0, z0 + 0.8f}, {x1, y1, z1 + 0.8f}, {x1, y1, z1}}, _quay);
            // The rows start at 0.8, where the top of the quay ends; the slope has hardly begun
            // there, so the two meet almost level.
            for (std::size_t i = 0; i + 1 < Rows.size(); ++i)
            {
                const auto at = [&](float x, float z) { return Vec3{x, GroundY(x, z), z}; };
                _to.Quad(
                    {at(x0, z0 + Rows[i]), at(x0, z0 + Rows[i + 1]), at(x1, z1 + Rows[i + 1]), at(x1, z1 + Rows[i])},
                    land);
            }
        }
    }

    // ---- Houses

    [[nodiscard]] bool IsOldTown(float x) const
    {
        const float from = _look.Routes->GalataFrom * _s.LevelLength, to = _look.Routes->GalataTo * _s.LevelLength;
        return _look.City->FarShoreGalata && x > from - 40 && x < (from + to) / 2;
    }

    [[nodiscard]] Color32 WallColor(float x, float fade)
    {
        static constexpr std::array<Color32, 5> Plain = {{{232, 214, 186, 255},
                                                          {214, 178, 150, 255},
                                                          {200, 196, 188, 255},
                                                          {226, 196, 150, 255},
                                                          {190, 160, 150, 255}}};
        static constexpr std::array<Color32, 5> Rich = {{{222, 190, 150, 255},
                                                         {200, 150, 120, 255},
                                                         {184, 176, 164, 255},
                                                         {212, 172, 118, 255},
                                                         {172, 136, 126, 255}}};
        static constexpr std::array<Color32, 4> Old = {
            {{200, 182, 156, 255}, {184, 160, 132, 255}, {210, 194, 170, 255}, {170, 146, 122, 255}}};
        // Draws once for a wall, whichever palette applies. A chance of 0.5 gives 2.5 among five
        // colours and so the one at index 2; the remainder keeps the index in range should the
        // draw be 1.
        const auto one = [chance = _s.Next01()](const auto& of)
        { return of[static_cast<std::size_t>(chance * static_cast<float>(of.size())) % of.size()]; };
        return Faded(IsOldTown(x) ? one(Old) : _look.City->FarShoreRich ? one(Rich) : one(Plain), fade);
    }

    // Walks along the shore house by house; x has to grow in both branches, or the loop wouldn't
    // end.
    void Houses(int row, float depth)
    {
        constexpr float RoomForPeak = 9;
        for (float x = _s.From - Overlap + 4 * _s.Next01(); x < _s.To + Overlap;)
        {
            Loading::Pause();
            const float width = row == 0 ? 9 + 8 * _s.Next01() : 6 + 6 * _s.Next01();
            const float middle = x + width / 2, toPeak = std::abs(middle - _peak);
            // Behind the front row, space is kept free around _peak: a house 8 wide is left out if
            // its middle is less than 13 from it.
            if (row > 0 && toPeak < width / 2 + RoomForPeak)
                x += width + 2;
            else
            {
                if (LineZ(_s, middle) <= OpenWater)
                    House(row, depth, x, width);
                x += width + (_s.Next01() < 0.25f ? 1.2f + 2 * _s.Next01() : 0);
            }
        }
    }

    // The details go before the wall by tiny steps in z, windows by 0.05, sills by 0.06, bands by
    // 0.07 and the eaves by 0.08, so that they don't share a plane and flicker.
    void House(int row, float depth, float x, float width)
    {
        const bool isRich = _look.City->FarShoreRich;
        const float fade = isRich ? 0.06f + 0.09f * static_cast<float>(row) : 0.18f + 0.07f * static_cast<float>(row);
        const float middle = x + width / 2, end = x + width, z = LineZ(_s, middle) + depth;
        // The lower of the two ends, and the wall goes 6 further down, so that no gap opens under
        // a house on the slope.
        const float base = std::min(GroundY(x, z), GroundY(end, z));
        const bool isOld = IsOldTown(middle);
        float height = row == 0 ? 6 + 5 * _s.Next01() : 9 + 7 * _s.Next01();
        // Houses shrink towards _peak: to 0.45 of their height within 9 of it, 0.725 at 22 and the
        // full height from 35 on.
        if (isRich && row > 0)
            height *= 0.45f + 0.55f * Clamp01((std::abs(middle - _peak) - 9) / 26);
        if (isOld)
            height *= 0.75f;
        const float top = base + height;
        const Color32 wall = WallColor(middle, fade), trim = Faded({246, 240, 230, 255}, fade);
        Face(x, end, base - 6, top, z, wall);

        const float column = isRich ? 1.4f + 0.8f * _s.Next01() : 1.6f;
        const float floor = isRich ? 2.6f + 0.6f * _s.Next01() : 2.8f;
        // One draw decides the extra: below 0.12 a band at each floor, from there to 0.22 a bay if
        // the house is large enough and not old, up to 0.3 a raised strip on the roof of a newer
        // house. The 1 of plain shores rules out all three.
        const float pattern = isRich ? _s.Next01() : 1;
        for (float y = base + 1.6f; y < top - 1.2f; y += floor)
        {
            for (float at = x + 0.8f; at < end - 1; at += column)
            {
                Face(at, at + 0.6f, y, y + 1.1f, z - 0.05f, Faded({78, 82, 100, 255}, fade));
                Face(at - 0.1f, at + 0.7f, y - 0.14f, y - 0.02f, z - 0.06f, trim);
            }
            if (pattern < 0.12f)
                Face(x, end, y - 0.34f, y - 0.24f, z - 0.07f, trim);
        }
        if (width > 7 && !isOld && pattern >= 0.12f && pattern < 0.22f && height > 7)
            Face(x + 0.35f * width, x + 0.35f * width + 2.6f, base + 3.2f, top - 1.2f, z - 0.5f,
                 Mix(wall, trim, 0.25f));
        Face(x - 0.25f, end + 0.25f, top - 0.3f, top, z - 0.08f, trim);
        if (isOld)
            LeadRoof(x, width, top, z, Faded({104, 112, 128, 255}, fade));
        else if (pattern >= 0.22f && pattern < 0.3f)
            Face(x + 0.4f, end - 0.4f, top, top + 0.9f, z + 0.6f, Faded(wall, 0.1f));
        else if (_s.Next01() < 0.6f)
            _to.Triangle({x - 0.3f, top, z - 0.04f}, {middle, top + std::min(2.2f, 0.22f * width), z - 0.04f},
                         {end + 0.3f, top, z - 0.04f}, Faded({178, 88, 66, 255}, fade));
    }

    // A low gable for a bit over half of the old houses, else a row of domes; a house 6 wide gets
    // two, at 1.6 and 4.4.
    void LeadRoof(float x, float width, float top, float z, Color32 lead)
    {
        if (_s.Next01() < 0.55f)
            return _to.Triangle({x - 0.2f, top, z - 0.04f},
                                {x + width / 2, top + std::min(1.4f, 0.14f * width), z - 0.04f},
                                {x + width + 0.2f, top, z - 0.04f}, lead);
        for (float at = x + 1.6f; at < x + width - 1.2f; at += 2.8f)
            _to.Fan({{at, top, z - 0.05f}, 1.1f, 0.95f, 180, 6}, lead);
    }

    // ---- At the water

    void Landing(float x)
    {
        const float line = LineZ(_s, x), water = WaterLevel(_s, x), deck = water + 1.7f;
        const Color32 plank = Faded({150, 120, 92, 255}, 0.12f), roof = Faded({120, 128, 140, 255}, 0.1f);
        _to.Quad({{x - 6, deck, line - 7}, {x - 6, deck, line}, {x + 6, deck, line}, {x + 6, deck, line - 7}}, plank);
        _to.Face({x - 6, x + 6}, {water - 0.3f, deck}, line - 7, plank, Faded({48, 56, 70, 255}, 0.3f));
        Face(x - 3.5f, x + 3.5f, deck, deck + 3.6f, line - 4.5f, Faded({232, 222, 204, 255}, 0.1f));
        for (float at = x - 2.8f; at < x + 3; at += 1.4f)
            Face(at, at + 0.8f, deck + 1.2f, deck + 2.8f, line - 4.55f, Faded({78, 82, 100, 255}, 0.1f));
        const float z = line - 4.6f;
        _to.Triangle({x - 4.2f, deck + 3.6f, z}, {x, deck + 5.4f, z}, {x + 4.2f, deck + 3.6f, z}, roof);
    }

    void Ferry(float x, float z, float water)
    {
        const Color32 dark = Faded({48, 56, 70, 255}, 0.1f), white = Faded({244, 242, 236, 255}, 0.08f);
        Face(x - 12, x + 12, water - 0.2f, water + 1.6f, z, dark);
        _to.Triangle({x + 12, water + 1.6f, z}, {x + 14, water + 1.8f, z}, {x + 12, water - 0.2f, z}, dark);
        Face(x - 10, x + 10, water + 1.6f, water + 4.2f, z - 0.05f, white);
        for (float at = x - 9; at < x + 9; at += 1.3f)
            Face(at, at + 0.7f, water + 2.4f, water + 3.3f, z - 0.08f, dark);
        Face(x - 6, x + 6, water + 4.2f, water + 5.6f, z - 0.06f, white);
        Face(x - 1, x + 0.6f, water + 5.6f, water + 7.6f, z - 0.07f, Faded({236, 214, 150, 255}, 0.08f));
        Face(x - 1, x + 0.6f, water + 7.2f, water + 7.6f, z - 0.08f, dark);
    }

    void Plinth()
    {
        // The top is 0.35 above the plateau, and SeatMarks adds the same 0.35; change both
        // together, or the landmark sinks in or floats.
        const float top = _flat.Y + 0.35f, foot = _flat.Y - 6;
        const auto corner = [&](int i, float y)
        {
            // Half a step turns the octagon so that a side, not a corner, faces the course. Corner
            // 8 falls on corner 0 and closes the ring.
            const float angle = (static_cast<float>(i) + 0.5f) * Pi / 4;
            return Vec3{_flat.Middle.X + _flat.Radius * std::cos(angle), y,
                        _flat.Middle.Y + _flat.Radius * std::sin(angle)};
        };
        for (int i = 0; i < 8; ++i)
        {
            _to.Quad({corner(i, top), corner(i + 1, top), corner(i + 1, foot), corner(i, foot)}, _dark);
            _to.Triangle({_flat.Middle.X, top, _flat.Middle.Y}, corner(i, top), corner(i + 1, top), _quay);
        }
    }

    void Mosque(float x, float z)
    {
        const bool isRich = _look.PeraRich;
        // The floor of the mosque, 15 above the land. The hill drawn for it is a fan centred at y
        // - 20 and 21 high, so its summit reaches y + 1 behind the walls.
        const float y = GroundY(x, z) + 15;
        const float fade = isRich ? 0.08f : 0.18f;
        const Color32 stone = Faded(isRich ? Color32{196, 186, 172, 255} : Color32{206, 198, 188, 255}, fade);
        const Color32 lead = Faded(isRich ? Color32{78, 86, 104, 255} : Color32{112, 120, 138, 255}, fade);
        const Color32 hill = Faded({142, 138, 110, 255}, isRich ? 0.12f : 0.3f);
        const auto face = [&](float at, float half, float low, float high, float near)
        { Face(at - half, at + half, y + low, y + high, z - near, stone); };
        const auto dome = [&](float at, float over, float radius, float flat, float near) {
            _to.Fan({{at, y + over, z - near}, radius, radius * flat}, lead);
        };
        const auto minaret = [&](float at, float height, int balconies)
        {
            face(at, 0.45f, 0, height, 0.12f);
            for (int i = 0; i < balconies; ++i)
                face(at, 0.8f, height - 1.2f - 4.5f * static_cast<float>(i),
                     height - 0.8f - 4.5f * static_cast<float>(i), 0.14f);
            _to.Triangle({at - 0.5f, y + height, z - 0.12f}, {at, y + height + 4.2f, z - 0.12f},
                         {at + 0.5f, y + height, z - 0.12f}, lead);
        };
        _to.Fan({{x, y - 20, z + 0.1f}, 70, 21, 180, 12}, hill);
        Face(x - 70, x + 70, y - 40, y - 20, z + 0.05f, hill);
        face(x, 13, 0, 9, 0);
        face(x, 25, 0, 4, -0.02f);
        face(x, 6.5f, 9, 12, 0.05f);
        dome(x, 12, 7.5f, 0.85f, 0.1f);
        for (const float side : {-1.0f, 1.0f})
        {
            dome(x + 7.5f * side, 9, 4.6f, 0.8f, 0.08f);
            dome(x + 11.5f * side, 9, 1.8f, 1, 0.06f);
            minaret(x + 14.5f * side, 30, 3);
            minaret(x + 24 * side, 23, 2);
        }
        face(x, 0.12f, 18.4f, 20.4f, 0.12f);
    }

    // Goes by the bounds of a mark, not its origin, so it doesn't matter where in the model the
    // origin lies.
    void SeatMarks()
    {
        for (const Ref<Object>& mark : _s.FarMarks)
        {
            const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{};
            const Vec3 middle = of.Center();
            if (!mark || middle.Z < LineZ(_s, middle.X))
                continue;
            // The mark that the plinth was made for is known by its middle, within 1 of that of
            // _flat; others stand on the plain ground. The 0.05 taken off below sinks the foot a
            // little, so that no slit shows.
            const float ground =
                GroundY(middle.X, middle.Z) + (Length(Vec2{middle.X, middle.Z} - _flat.Middle) < 1 ? 0.35f : 0);
            const float up = ground - 0.05f - of.Min.Y;
            Scenery::Move(*mark, {0, up, 0});
            for (int i = 0; i < mark->ChildCount(); ++i)
                if (Object& part = mark->Child(i); KindOf(part) == ThingKind::Vehicle)
                    Scenery::Move(part, {0, -up, 0}); // boats stay on the water
        }
    }

    Scenery& _s;
    const BiomeProfile& _look;
    float _peak; // the land rises towards it
    const Color32 _fog, _quay, _dark;
    Plateau _flat;
    Silhouette _to;
};
}

// With FarShoreGalata the line comes in to 120 before the middle of the Galata stretch and to 105
// after it, and swings out to 400 between them, which leaves open water there. Both halves give
// 400 at the middle, so they meet without a jump. For example, 30 before the middle the second
// SmoothStep is 0.5, and the line lies at 120 + 0.5 * 280 = 260, past the 250 where land ends.
float LineZ(const Scenery& s, float x)
{
    const BiomeProfile& look = s.Look;
    if (!look.City->FarShoreGalata)
        return look.City->FarShoreZ;
    const float from = look.Routes->GalataFrom * s.LevelLength, to = look.Routes->GalataTo * s.LevelLength,
                middle = (from + to) / 2;
    if (x < middle)
    {
        const float near = Lerp(look.City->FarShoreZ, 120, SmoothStep(from - 40, from + 15, x));
        return Lerp(near, 400, SmoothStep(middle - 40, middle - 20, x));
    }
    const float away = 400 - 295 * SmoothStep(middle + 20, middle + 40, x);
    return Lerp(away, look.City->FarShoreZ, SmoothStep(to - 5, to + 60, x));
}

float WaterLevel(const Scenery& s, float x)
{
    // If the quay opens before the end of the level, its one water height holds for the whole
    // shore; otherwise it is the sea, whose height depends on x.
    return s.City.QuayOpenX < s.To ? s.City.QuayWaterY : WaterScenery::SeaLevel(s, x);
}

void Build(Scenery& s)
{
    if (s.Look.City->FarShoreZ > 0 && s.Look.Backdrop == BackdropKind::Sea)
        Painter(s).Build();
}
}
