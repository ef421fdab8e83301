/*
 * Draws flights of steps and the steel bridges that carry the road. Ground columns come in through
 * AddStairsColumn, which draws a whole flight at the first column on it and marks it in
 * _stairsDrawn, and through AddSpanFace, which tells whether the face below is drawn elsewhere.
 * Girders are gathered piece by piece in _girders, and FlushGirder turns them into one object and
 * empties the list. Riser, StepNose, AddRoad and AddRails supply the parts.
 */
#include "Track/Course/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Routes/SlopeSteps.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
using namespace CoursePalette;
using TrackMesh::AddBeam;
using TrackMesh::AddBox;

namespace
{
constexpr float LevelSlack = 0.005f; // metres by which a piece of road may rise and still be level
}

// ---- Flights of steps

// The first column on a flight draws all of it. True when the column lies on one.
bool TrackView::AddStairsColumn(const Profile& profile, float x0, float x1)
{
    const float middle = (x0 + x1) / 2;
    const auto& flights = profile.Stairs();
    // The middle of the column decides, ends included. Where two flights share an end, the first
    // in the list wins.
    const auto found =
        std::ranges::find_if(flights, [&](const Core::StairSpan& s) { return s.Start <= middle && middle <= s.End; });
    if (found == flights.end())
        return false;
    const auto index = static_cast<std::size_t>(found - flights.begin());
    if (!_stairsDrawn[index])
    {
        // _stairsDrawn needs an entry for each flight before columns arrive, since the index is
        // not checked.
        _stairsDrawn[index] = true;
        DrawStairs(*found);
    }
    // The flight covers just its own span, so a column that sticks out at either end fills the
    // rest with ground. For a flight from 10 to 14, a column from 9.8 to 10.3 has its middle at
    // 10.05 and adds the ground from 9.8 to 10.
    if (x0 < found->Start)
        AddGround({x0, profile.HeightAt(x0), found->Start, found->FromY});
    if (x1 > found->End)
        AddGround({found->End, found->ToY, x1, profile.HeightAt(x1)});
    return true;
}

// The smooth ground under a flight whose steps come from SlopeSteps. It uses two pieces per metre,
// rounded up, and at least two: a flight of 3.2 metres gets 7. Neighbours compute their common
// point in the same way, so no gap opens between them.
void TrackView::DrawSlope(const Core::StairSpan& stairs)
{
    const int count = std::max(2, CeilToInt(2 * (stairs.End - stairs.Start)));
    const auto at = [&](int i)
    {
        const float x = Lerp(stairs.Start, stairs.End, static_cast<float>(i) / static_cast<float>(count));
        return Vec2{x, _profile->HeightAt(x)};
    };
    for (int i = 0; i < count; ++i)
        AddGround({at(i).X, at(i).Y, at(i + 1).X, at(i + 1).Y});
}

// Lays treads of equal length with a riser before each and one after the last. Looks with a
// SlopeSteps kind get the plain slope and those steps instead.
void TrackView::DrawStairs(const Core::StairSpan& stairs)
{
    if (const auto kind = SlopeSteps::KindOf(*_look); kind != SlopeSteps::Kind::None)
    {
        DrawSlope(stairs);
        return SlopeSteps::Add(Site(), stairs, kind);
    }
    const float rise = std::abs(stairs.ToY - stairs.FromY);
    // At least two steps, even for a flat flight. Halves go to the even number: a rise of 4.5
    // times StepRise gives 4 steps and one of 5.5 gives 6.
    const int count = std::max(2, RoundHalfEvenToInt(static_cast<double>(rise / CourseLayout::StepRise)));
    // A riser colour with an alpha of zero counts as not set, and then the surface or the road's
    // colours supply one.
    const Color32 riser = _look->Course->StairRiser.A > 0 ? ToColor32(_look->Course->StairRiser)
                          : _surface.HasBeds              ? MixExactly(_surface.StoneDark, {0, 0, 0, 255}, 0.1f)
                                                          : ToColor32(Lerp(_colors.Top, _colors.Ink, 0.35f));

    MeshLists own;
    // Risers and noses get a mesh of their own only if there is a material for it; otherwise they
    // join _main. Treads go through AddGround in both cases.
    const bool isApart = _surface.HasBeds && _look->Course->StairPlainRiser && StairFaceMat();
    MeshLists& face = isApart ? own : _main;
    const float tread = (stairs.End - stairs.Start) / static_cast<float>(count);
    float previous = stairs.FromY;
    // A member that outlives this call, so it has to be lowered again once the treads are laid.
    _stairFace = _surface.HasBeds;
    for (int i = 0; i < count; ++i)
    {
        const float x = stairs.Start + tread * static_cast<float>(i);
        const float y = _profile->HeightAt(x + tread / 2); // a flight begins and ends gently, as one runs on it
        AddGround({x, y, x + tread, y});
        Riser(face, x, previous, y, riser, stairs.Down());
        // The nose belongs to the higher of the two levels meeting at x: this tread when climbing,
        // the one before it when going down.
        if (_surface.HasBeds)
            StepNose(face, x, std::max(previous, y), x, x + tread, y, stairs.Down());
        previous = y;
    }
    _stairFace = false;
    // Closes the step between the last tread, sampled at its middle, and the end of the flight.
    Riser(face, stairs.End, previous, stairs.ToY, riser, stairs.Down());
    if (isApart)
    {
        const auto number = RoundHalfEvenToInt(static_cast<double>(stairs.Start));
        Object& shown = Spawn("Route_StairFace_" + std::to_string(number), own, StairFaceMat());
        shown.Get<MeshRenderer>()->CastsShadows = false;
        // Gives the faces one even light, so their colours alone set them apart.
        UpNormals(shown);
    }
}

// One upright face across the course. Differences below 1 cm get none, which spares the gently
// beginning and ending flights slivers at their ends.
void TrackView::Riser(MeshLists& to, float x, float from, float until, Color32 color, bool down) const
{
    const float low = std::min(from, until), high = std::max(from, until);
    if (high - low < 0.01f)
        return;
    // The corners are near low, near high, far low and far high, in that order. Going down, both
    // triangles swap two of them and so face the other way.
    const std::uint32_t s = to.Next();
    for (const float z : {-HalfWidth(), HalfWidth()})
        for (const float y : {low, high})
            to.Add({x, y, z}, color);
    to.AddTriangle(s, down ? s + 2 : s + 1, down ? s + 1 : s + 2);
    to.AddTriangle(down ? s + 1 : s + 2, down ? s + 2 : s + 1, s + 3);
}

// The stone edge of a tread, and two strips on it against slipping.
void TrackView::StepNose(MeshLists& to, float edge, float high, float x0, float x1, float y, bool down) const
{
    const float h = HalfWidth();
    Color32 light = Lighten(_surface.Stone, 0.35f);
    Color32 strip = Darken(_surface.StoneDark, 0.2f);
    if (_look->Course->StairPlainRiser && _look->Course->StairRiser.A > 0)
    {
        const Color32 riser = ToColor32(_look->Course->StairRiser);
        light = Lighten(riser, 0.3f);
        strip = Mix(riser, {60, 56, 50, 255}, 0.45f);
    }
    // The block lies on the upper tread and juts out 2 cm over the edge. At an edge of 5 it runs
    // from 4.98 to 5.16 when climbing and from 4.84 to 5.02 when going down.
    const Extent along = down ? Extent{edge - 0.16f, edge + 0.02f} : Extent{edge - 0.02f, edge + 0.16f};
    AddBox(to, along, {high - 0.08f, high + 0.004f}, {-h - 0.09f, h}, Mix(light, _surface.StoneDark, 0.25f), light);
    for (const float z : {-0.34f * h, 0.34f * h})
        AddBox(to, {x0 + 0.04f, x1 - 0.04f}, {y - 0.01f, y + 0.003f}, {z - 0.022f, z + 0.022f}, strip);
}

// The props material if there is one, else a copy made once and kept. Changing a copy leaves the
// rock or road material as it was for its other users. The result is null when there is nothing to
// copy, so DrawStairs tests it.
MaterialPtr TrackView::StairFaceMat()
{
    if (PropsMaterial)
        return PropsMaterial;
    const MaterialPtr source = _surface.Rock ? _surface.Rock : OwnMaterial();
    if (!_stairFaceMaterial && source)
    {
        _stairFaceMaterial = source->Copy("Toon_StairFace");
        _stairFaceMaterial->Set("_VertexColorStrength", 1.0f);
        _stairFaceMaterial->Set("_TriStrength", 0.0f);
    }
    return _stairFaceMaterial;
}

// ---- Steel bridges that carry the course

// Whether the face below a column is drawn elsewhere.
bool TrackView::AddSpanFace(const Column& column)
{
    const float middle = column.Middle();
    if (_hump.Contains(middle))
    {
        _hump.AddFascia(_main, {column.X0, column.Y0}, {column.X1, column.Y1}, HalfWidth());
        // While the hump's share is below 1 its fascia is added and the usual face is still
        // wanted, so the answer is false.
        return _hump.ShareAt(middle) >= 1;
    }
    return _profile &&
           std::ranges::any_of(_profile->Viaducts(), [=](const Core::IceSpan& v) { return v.Contains(middle); });
}

void TrackView::FlushGirder()
{
    constexpr float PieceLength = 2;
    for (const Core::IceSpan& viaduct : _profile->Viaducts())
        for (float x = viaduct.Start; x < viaduct.End - 0.01f; x += PieceLength)
        {
            const float end = std::min(x + PieceLength, viaduct.End);
            // Level pieces need one slice; sloped ones get four to follow the curve. Only the
            // heights at both ends are compared.
            const bool isSloped = std::abs(_profile->HeightAt(x) - _profile->HeightAt(end)) > LevelSlack;
            const int slices = isSloped ? 4 : 1;
            const auto at = [&](int i)
            {
                const float way = Lerp(x, end, static_cast<float>(i) / static_cast<float>(slices));
                return Vec2{way, _profile->HeightAt(way)};
            };
            for (int i = 0; i < slices; ++i)
            {
                // Slices carry the start of their whole piece for the patterns, and the first is
                // marked so that posts and ribs come once per piece and not four times.
                const GirderPiece piece{at(i), at(i + 1), x, i == 0};
                if (_look->BogazRules)
                    BogazGirder(piece);
                else
                    PlainGirder(piece);
            }
        }
    if (!_girders.IsEmpty())
        Spawn("Viaduct", _girders, _surface.Sign ? _surface.Sign : _surface.Metal);
    _girders.Clear();
}

namespace
{
// Where a piece lies in a pattern of this length.
float Within(float x, float length)
{
    return x - length * std::floor(x / length);
}

// Its pieces have no ends, which would shine through between them as dotted lines.
void AddRoad(MeshLists& to, Vec2 from, Vec2 until, float halfWidth, float start)
{
    constexpr float Top = 0.012f, Low = -0.02f;
    const auto band = [&](float y0, float z0, float y1, float z1)
    {
        TrackMesh::Face(to, {from.X, from.Y + y0, z0}, {from.X, from.Y + y1, z1}, {until.X, until.Y + y1, z1},
                        {until.X, until.Y + y0, z0}, Asphalt9);
    };
    band(Low, -halfWidth, Top, -halfWidth);
    band(Top, -halfWidth, Top, halfWidth);
    // Pieces starting at 0 and 2 get the centre line and the one at 4 does not: 4 metres of line,
    // then 2 of gap.
    if (Within(start, 6) < 3)
        AddBeam(to, from, until, {Top, Top + 0.004f}, {-0.08f, 0.08f}, Stripe, Stripe);
}
}

// The near one is low, so that it never runs across a runner.
void TrackView::AddRails(const GirderPiece& p, Color32 color)
{
    constexpr float NearHeight = 0.3f;
    const float h = HalfWidth();
    for (const auto& [z, height] : {std::pair{-h, NearHeight}, {h, CourseLayout::RailHeight}})
    {
        const Extent across{z - 0.05f, z + 0.04f};
        AddBeam(_girders, p.From, p.To, {height - 0.05f, height}, across, color, color);
        if (p.IsFirst)
            AddBox(_girders, {p.From.X, p.From.X + 0.06f}, {p.From.Y, p.From.Y + height}, across, GirderShade);
    }
}

void TrackView::PlainGirder(const GirderPiece& p)
{
    constexpr float Low = -CourseLayout::GirderDepth;
    const float h = HalfWidth();
    const auto beam = [&](Extent over, Extent z, Color32 side, Color32 top)
    { AddBeam(_girders, p.From, p.To, over, z, side, top); };
    AddRoad(_girders, p.From, p.To, h, p.Start);
    beam({Low, -0.02f}, {-0.08f - h, h}, Girder9, GirderShade);
    beam({Low - 0.06f, Low + 0.16f}, {-0.14f - h, 0.2f - h}, GirderShade, GirderShade);
    beam({-0.14f, -0.02f}, {-0.13f - h, -0.07f - h}, Stripe, Stripe);
    // Upright stiffeners that fit between the top of the lower flange and the bottom of the
    // stripe.
    if (p.IsFirst && Within(p.Start, 4) < 1)
        AddBox(_girders, {p.From.X, p.From.X + 0.07f}, {p.From.Y + Low + 0.16f, p.From.Y - 0.14f},
               {-0.12f - h, -0.08f - h}, GirderShade);
    AddRails(p, Girder9);
}

// With a fascia and a soffit that slopes back, ribs, drains and lamps.
void TrackView::BogazGirder(const GirderPiece& p)
{
    constexpr float Fascia = -0.405f, Low = -CourseLayout::GirderDepth;
    const float h = HalfWidth(), fasciaZ = -0.08f - h, lowZ = 1.3f - h;
    const auto beam = [&](Extent over, Extent z, Color32 color)
    { AddBeam(_girders, p.From, p.To, over, z, color, color); };
    AddRoad(_girders, p.From, p.To, h, p.Start);
    beam({Fascia, -0.02f}, {fasciaZ, h}, GirderCool);
    beam({-0.14f, -0.02f}, {fasciaZ - 0.05f, fasciaZ + 0.01f}, Stripe);
    // The soffit runs from the lower edge of the fascia back and down to the full depth, 1.38
    // metres further in.
    TrackMesh::Sheet(_girders,
                     {{p.From.X, p.From.Y + Fascia, fasciaZ},
                      {p.To.X, p.To.Y + Fascia, fasciaZ},
                      {p.To.X, p.To.Y + Low, lowZ},
                      {p.From.X, p.From.Y + Low, lowZ}},
                     GirderSlope);
    beam({Low - 0.01f, Low + 0.01f}, {lowZ, h}, GirderSlope);
    beam({Low + 0.05f, Low + 0.11f}, {lowZ - 0.06f, lowZ}, DrainDark);
    AddRails(p, GirderCool);
    if (!p.IsFirst)
        return;

    const auto [x, top] = p.From;
    // True for one of two successive pieces, wherever the viaduct begins.
    if (Within(p.Start, 4) < 2)
        TrackMesh::Face(_girders, {x, top + Fascia - 0.02f, fasciaZ - 0.03f},
                        {x + 0.08f, top + Fascia - 0.02f, fasciaZ - 0.03f}, {x + 0.08f, top + Low, lowZ - 0.03f},
                        {x, top + Low, lowZ - 0.03f}, GirderRib);
    // One piece in six gets a drain and a lamp. The count follows the course and not the viaduct:
    // one that starts at 10 has them at 12 and then at 24.
    if (Within(p.Start, 12) >= 2)
        return;
    AddBox(_girders, {x + 0.4f, x + 0.7f}, {top + Fascia - 0.04f, top + Fascia + 0.12f}, {fasciaZ - 0.03f, fasciaZ},
           DrainDark);
    // The post stands beyond the far edge, and its arm brings the lamp back over the road.
    AddBox(_girders, {x + 0.95f, x + 1.05f}, {top, top + 4.2f}, {h + 0.1f, h + 0.2f}, GirderShade);
    AddBox(_girders, {x + 0.97f, x + 1.03f}, {top + 4.1f, top + 4.16f}, {h - 0.7f, h + 0.2f}, GirderShade);
    AddBox(_girders, {x + 0.88f, x + 1.12f}, {top + 3.98f, top + 4.1f}, {h - 0.85f, h - 0.55f}, LampGlow);
}
}
