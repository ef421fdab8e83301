/*
 * Paints a distant peninsula as flat shapes close to one plane, Depth: land, mosques, a palace and
 * cypresses, gathered in _town and made into one mesh object. HillY is the ground that the land
 * and the buildings share, so a change to it moves both. In the drawing helpers a larger near
 * means closer to the course, and a few hundredths decide what covers what. PeninsulaSpan gives
 * the two ends as shares of the level's length, and nothing is drawn unless the second is greater
 * than the first.
 */
#include "Track/Scenery/City/Peninsula.h"

#include "Track/Look/AirLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/Silhouette.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"

namespace Tornik::Track::Peninsula
{
namespace
{
constexpr float Depth = 185;

bool Exists(const Scenery& s)
{
    return s.Look.City->PeninsulaSpan.Y > s.Look.City->PeninsulaSpan.X;
}

class Painter
{
public:
    // The initialisers lean on earlier members: _sea needs _from, and the colours read the fog
    // through _s, so the order of the declarations below must stay. One sea height, taken at
    // _from, serves the whole peninsula.
    explicit Painter(Scenery& s)
        : _s(s), _from(s.Look.City->PeninsulaSpan.X * s.LevelLength), _to(s.Look.City->PeninsulaSpan.Y * s.LevelLength),
          _sea(s.WideHeight(_from) - s.Look.Waters->SeaDrop),
          _stone(Tone(s.Look.Ground->HillFarB, {52, 48, 74, 255}, 0.55f, 0.06f)),
          _lead(Tone(s.Look.Ground->HillFarB, {30, 32, 54, 255}, 0.7f, 0.04f)),
          _land(Tone(s.Look.Ground->HillFarA, {52, 58, 66, 255}, 0.6f, 0.08f)),
          _cypress(Faded({34, 50, 48, 255}, 0.08f))
    {
    }

    void Build()
    {
        const bool isFinal = _s.Look.City->PeninsulaFinal;
        Land();
        if (!isFinal)
        {
            SixMinarets(At(0.12f));
            GreatDome(At(0.36f));
        }
        // Without the two mosques the palace moves towards the start: with ends at 200 and 500,
        // from 380 to 290.
        const float palace = At(isFinal ? 0.3f : 0.6f);
        Palace(palace);
        for (float x = palace + 24; x < _to + 10; x += 3.4f + 2 * _s.Next01())
            Cypress(x, 7 + 4 * _s.Next01());
        for (float x = palace - 30; x < palace - 18; x += 3.6f)
            Cypress(x, 6 + 3 * _s.Next01());
        FarMosque(At(isFinal ? 0.68f : 0.86f));
        _s.MakeMeshObject("PeninsulaSilhouette", _town.Take());
    }

private:
    [[nodiscard]] Color32 Faded(Color32 color, float by) const
    {
        return Mix(color, ColorOr(_s.Look.Air->FogColor, {230, 220, 210, 255}), by);
    }
    [[nodiscard]] Color32 Tone(Color far, Color32 to, float by, float fade) const
    {
        return Faded(Mix(ToColor32(far), to, by), fade);
    }
    [[nodiscard]] float At(float part) const { return Lerp(_from, _to, part); }

    [[nodiscard]] float HillY(float x) const
    {
        // The hill starts 4 above the sea, is highest at 20 about 0.59 of the way along, where the
        // sine's angle is Pi / 2, and ends at 4 + 16 * sin(0.85 * Pi), about 11.3. Clamp01 keeps
        // it level beyond both ends, where Land still draws.
        const float start = _from - 40, end = _to - 0.12f * (_to - _from);
        return _sea + 4 + 16 * std::sin(0.85f * Pi * Clamp01((x - start) / (end - start)));
    }

    void Face(float x, float half, float y0, float y1, float near, Color32 color)
    {
        _town.Face({x - half, x + half}, {y0, y1}, Depth - near, color);
    }
    void Dome(float x, float y, float radius, float flat, float near)
    {
        _town.Fan({{x, y, Depth - near}, radius, radius * flat, 180, 12}, _lead);
    }

    struct Tower
    {
        float Height;
        int Balconies;
        float Half = 0.4f; // width
        float Back = 0;    // behind the silhouette
    };
    void Minaret(float x, float ground, const Tower& tower)
    {
        // Back sets the whole tower behind the plane: 25 makes near -24.8, and so z becomes 185 +
        // 24.8 = 209.8.
        const float top = ground + tower.Height, near = 0.2f - tower.Back, half = tower.Half;
        Face(x, half, ground, top, near, _stone);
        for (int i = 0; i < tower.Balconies; ++i)
        {
            const float y = top - 3.6f * static_cast<float>(i);
            Face(x, half + 0.4f, y - 1.1f, y - 0.7f, near + 0.02f, _stone);
        }
        const float z = Depth - near;
        _town.Triangle({x - half - 0.05f, top, z}, {x, top + 3.6f, z}, {x + half + 0.05f, top, z}, _lead);
    }

    void Cypress(float x, float height)
    {
        // A full ellipse centred at 0.45 of the height, with half the height as its upright
        // radius: a tree of 8 reaches from 0.4 below the ground to 7.6 above it.
        _town.Fan({{x, HillY(x) + 0.45f * height, Depth - 0.15f}, 1.1f, height / 2, 360, 8}, _cypress);
    }

    void Land()
    {
        constexpr float Step = 6;
        // Behind the buildings near Depth, but before FarMosque, whose foot the land covers.
        constexpr float Behind = 0.3f;
        for (float x = _from - 60; x < _to + 20; x += Step)
            _town.Quad({{x, HillY(x), Depth + Behind},
                        {x + Step, HillY(x + Step), Depth + Behind},
                        {x + Step, _sea - 2, Depth + Behind},
                        {x, _sea - 2, Depth + Behind}},
                       _land);
    }

    void SixMinarets(float x)
    {
        const float y = HillY(x);
        Face(x, 15, y - 2, y + 7, 0.05f, _stone);
        Dome(x, y + 13.5f, 6, 0.9f, 0.12f);
        Face(x, 5, y + 7, y + 13.5f, 0.1f, _stone);
        for (const float side : {-1.0f, 1.0f})
        {
            Dome(x + 6.5f * side, y + 10, 4, 0.8f, 0.1f);
            Dome(x + 10.5f * side, y + 7.5f, 2.6f, 0.85f, 0.08f);
            Minaret(x + 14 * side, y, {22, 3});
            Minaret(x + 11 * side, y, {22, 3});
            Minaret(x + 19 * side, y, {18, 2});
        }
    }

    void GreatDome(float x)
    {
        const float y = HillY(x);
        Face(x, 13, y - 2, y + 9, 0.05f, _stone);
        Face(x, 7, y + 9, y + 12, 0.1f, _stone);
        Dome(x, y + 12, 7.6f, 0.55f, 0.12f);
        for (const float side : {-1.0f, 1.0f})
        {
            Face(x + 7.4f * side, 1.4f, y, y + 12.5f, 0.14f, _stone);
            Dome(x + 9.5f * side, y + 9, 3.4f, 0.7f, 0.1f);
        }
        Minaret(x - 15, y, {19, 1, 0.55f});
        Minaret(x - 12.5f, y, {17, 1, 0.5f});
        Minaret(x + 12.5f, y, {17, 2, 0.45f});
        Minaret(x + 15, y, {19, 2, 0.45f});
    }

    void Palace(float x)
    {
        const float y = HillY(x);
        Face(x + 1, 21, y - 2, y + 4, 0.05f, _stone);
        // Six roofs, beginning at x - 18 and then every 7 up to x + 17; the last wall ends at x +
        // 21.5, still above the long one, which ends at x + 22.
        for (float at = x - 18; at < x + 20; at += 7)
        {
            Face(at + 2.25f, 2.25f, y + 4, y + 6.5f, 0.08f, _stone);
            const float z = Depth - 0.09f;
            _town.Triangle({at - 0.4f, y + 6.5f, z}, {at + 2.25f, y + 8.2f, z}, {at + 4.9f, y + 6.5f, z}, _lead);
        }
        Face(x, 1.6f, y, y + 17, 0.15f, _stone);
        Face(x, 2.1f, y + 13, y + 13.6f, 0.16f, _stone);
        const float z = Depth - 0.15f;
        _town.Triangle({x - 2, y + 17, z}, {x, y + 23, z}, {x + 2, y + 17, z}, _lead);
    }

    void FarMosque(float x)
    {
        // Sets everything 25 behind the plane; the walls can start 8 below the hill's height
        // because the land before them hides that part.
        constexpr float Back = 25;
        const float y = HillY(x + 6);
        Face(x, 12, y - 8, y + 7, -Back, _stone);
        Dome(x, y + 10, 6.2f, 0.85f, 0.1f - Back);
        Face(x, 5, y + 7, y + 10, 0.05f - Back, _stone);
        for (const float side : {-1.0f, 1.0f})
        {
            Dome(x + 6.2f * side, y + 7, 3.8f, 0.8f, 0.08f - Back);
            Minaret(x + 13 * side, y - 2, {22, 3, 0.4f, Back});
            Minaret(x + 20 * side, y - 4, {16, 2, 0.4f, Back});
        }
    }

    Scenery& _s;
    const float _from, _to, _sea;
    const Color32 _stone, _lead, _land, _cypress;
    Silhouette _town;
};
}

bool Covers(const Scenery& s, float x)
{
    constexpr float Room = 30;
    // Takes in 30 more at each end, the limits themselves excluded. Without a peninsula it is
    // false for every x.
    return Exists(s) && x > s.Look.City->PeninsulaSpan.X * s.LevelLength - Room &&
           x < s.Look.City->PeninsulaSpan.Y * s.LevelLength + Room;
}

void Build(Scenery& s)
{
    if (Exists(s))
        Painter(s).Build();
}
}
