/*
 * Copies a look into the flat settings of the surface and draws the fronts of grassy ground from
 * them. A meadow front is stacked downwards: a lip of grass, then rock or soil, then fill, with
 * tufts and stones set just before it. The grass goes into _main first and is moved out by
 * MoveToLip before the next layer is added. Lip heights follow from x alone, so neighbouring
 * columns meet at their common edge without knowing of each other.
 */
#include "Track/Course/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
// Course, Materials and Props are read without a test, so a look must have them.
TrackSurface TrackSurface::Of(const BiomeProfile& look)
{
    const CourseLook& course = *look.Course;
    const MaterialLook& materials = *look.Materials;
    TrackSurface s;
    s.Style = course.Surface;
    s.IsCityWall = look.IstanbulCity;
    s.IsLavaFace = course.LavaCrustFace;
    s.IsColumnar = course.ColumnarFace;
    s.HasStrata = course.StrataFace;
    s.HasLenses = course.StrataLenses;
    // StrataBeds has no effect without StrataFace.
    s.HasBeds = course.StrataFace && course.StrataBeds;
    s.HasOwnSlidePass = look.Props->SlidePassPrefab != nullptr;
    s.Grass = ToColor32(course.GrassLip);
    s.GrassDark = ToColor32(course.GrassLipDark);
    s.Soil = ToColor32(course.Soil);
    s.SoilDeep = ToColor32(course.SoilDeep);
    s.Stone = ToColor32(course.Stone);
    s.StoneDark = ToColor32(course.StoneDark);
    s.TopAlt = course.TrackTopAlt;
    s.WaterDeep = course.WaterDeep;
    s.SignPlate = course.SignPlate;
    s.SignIcon = course.SignIcon;
    s.Wood = materials.WoodMaterial;
    s.Rock = materials.RockMaterial;
    s.Metal = materials.MetalMaterial;
    s.Lip = materials.LipMaterial;
    s.Water = materials.WaterMaterial;
    s.Ice = materials.IceMaterial;
    s.Sign = materials.SignMaterial;
    return s;
}

void TrackView::ApplySurface(const BiomeProfile& look)
{
    auto& renderer = Owner().GetOrAdd<MeshRenderer>();
    // Remembered before the first SetMaterial. Later the renderer may hold the material of some
    // look, and a look without its own would then not get the default back.
    if (!_defaultTrackMaterial)
        _defaultTrackMaterial = renderer.GetMaterial();
    renderer.SetMaterial(look.Materials->TrackMaterial ? look.Materials->TrackMaterial : _defaultTrackMaterial);
    _surface = TrackSurface::Of(look);
    // A look without lava leaves the last material in place.
    if (look.Materials->LavaMaterial)
        LavaMaterial = look.Materials->LavaMaterial;
    _ledgeMaterial = nullptr; // copies of the rock of another look
    _stairFaceMaterial = nullptr;
}

// Patches of a second colour, as large as a few steps.
Color32 TrackView::Mottle(Color32 color, float x, float z) const
{
    const Color alt = _surface.TopAlt;
    if (alt.A <= 0)
        return color;
    // The alpha of the second colour sets how much ground it covers. At 1 patches begin where the
    // noise passes 0.22, and noise of 0.4 gives (0.4 - 0.22) * 3.5 * 0.9 = 0.57; at 0.5 they begin
    // at 0.47. The mix stops at 0.9, so some of the first colour stays.
    const float t = Clamp01((Noise(x * 0.13f + 1.7f, z * 0.5f + 4.2f) - 0.72f + alt.A * 0.5f) * 3.5f) * 0.9f;
    Color32 mixed = Mix(color, ToColor32(alt), t);
    // Mixing must not change the alpha that the caller gave.
    mixed.A = color.A;
    return mixed;
}

float TrackView::InkAt(float x) const
{
    return _surface.HasLenses ? (Noise(x * 0.31f + 2.2f, 9.1f) * 0.7f + 0.6f) * 0.1f : 0.1f;
}
float TrackView::LipAt(float x) const
{
    // Noise from 0 to 1 gives a lip of 0.19 to 0.45, while InkAt gives 0.06 to 0.13. The lip stays
    // the deeper of the two, so the grass between them does not turn over.
    return _surface.HasLenses ? (Noise(x * 0.19f + 1.3f, 4.4f) - 0.5f) * 0.26f + 0.32f : 0.32f;
}

// Grass that hangs over whatever the land is made of.
void TrackView::AddMeadowFace(const Column& c)
{
    // Beds have a lip, a depth and a fill of their own, so nothing below applies to them.
    if (_surface.HasBeds)
        return MeadowBedFace(c);
    const float z = CourseLayout::TunnelFrontZ(HalfWidth());
    const float ink0 = InkAt(c.X0), ink1 = InkAt(c.X1);
    const float lip0 = LipAt(c.X0), lip1 = LipAt(c.X1);
    const std::size_t lip = _main.Triangles.size();
    FrontQuad(c, c.Y0 - ink0, c.Y1 - ink1, -HalfWidth(), z, _surface.GrassDark);
    FrontQuad({c.X0, c.Y0 - ink0, c.X1, c.Y1 - ink1}, c.Y0 - lip0, c.Y1 - lip1, z, z, _surface.Grass);
    MoveToLip(lip);

    // Begins at the same lip heights at which the grass ended, which leaves no gap.
    const Face face{c.X0, c.Y0 - lip0, c.X1, c.Y1 - lip1, c.Y0 - SkirtDepth, c.Y1 - SkirtDepth, z};
    // The first match wins: lava, then strata, then columns, and plain soil if none is set.
    if (_surface.IsLavaFace)
        Faces().LavaCrustFace(face);
    else if (_surface.HasStrata)
        Faces().StrataFace(face);
    else if (_surface.IsColumnar)
        Faces().ColumnFace(face);
    else
        GradientQuad({c.X0, face.Top0, c.X1, face.Top1}, face.Bottom0, face.Bottom1, z, _surface.Soil,
                     _surface.SoilDeep);
    // Must start at the depth where the face ends: SkirtDepth here, 2.5 more for beds.
    AddFill(c, SkirtDepth, z);
    if (!_surface.Lip)
        AddTufts(c, z);
    if (!_surface.HasStrata && !_surface.IsColumnar && !_surface.IsLavaFace)
        AddFaceStones(c, z);
}

FacePainter TrackView::Faces()
{
    return {_main, _surface, *_look, _profile ? _profile->Length() : 0};
}

void TrackView::AddFill(const Column& c, float from, float z)
{
    if (FillDepth > 0)
        FrontQuad({c.X0, c.Y0 - from, c.X1, c.Y1 - from}, c.Y0 - from - FillDepth, c.Y1 - from - FillDepth, z, z,
                  _surface.SoilDeep);
}

// A thin edge over beds of rock. The steps of a flight have no grass.
void TrackView::MeadowBedFace(const Column& c)
{
    constexpr float Ink = 0.1f;
    const float z = CourseLayout::TunnelFrontZ(HalfWidth());
    const float depth = SkirtDepth + 2.5f;
    FacePainter faces = Faces();
    // Steps get a band equal to Ink, so the rock follows right under the dark edge and no grass is
    // drawn. Elsewhere noise from 0 to 1 gives 0.14 to 0.24, which is deeper than Ink.
    const auto band = [&](float x) { return _stairFace ? Ink : Noise(x * 0.4f, 3.3f) * 0.1f + 0.14f; };
    const float band0 = band(c.X0), band1 = band(c.X1);

    Color32 lip = _stairFace ? _surface.StoneDark : _surface.GrassDark, grass = _surface.Grass;
    if (!_stairFace && faces.InSandFace(c.X0, c.X1))
    {
        const Color32 sand = ToColor32(_look->Course->ApronSand);
        lip = Mix(sand, _surface.SoilDeep, 0.3f);
        grass = Lighten(sand, 0.06f);
    }
    const std::size_t start = _main.Triangles.size();
    FrontQuad(c, c.Y0 - Ink, c.Y1 - Ink, -HalfWidth(), z, lip);
    if (!_stairFace)
        FrontQuad({c.X0, c.Y0 - Ink, c.X1, c.Y1 - Ink}, c.Y0 - band0, c.Y1 - band1, z, z, grass);
    MoveToLip(start);

    const Face face{c.X0, c.Y0 - band0, c.X1, c.Y1 - band1, c.Y0 - depth, c.Y1 - depth, z};
    faces.BedFace(face);
    // Steps and sand are left out here, as they have no grass edge.
    if (!_stairFace && _look->Course->StrataRough && !faces.InSandFace(c.X0, c.X1))
        faces.LipMaki(face);
    AddFill(c, depth, z);
}

void TrackView::AddTufts(const Column& c, float z)
{
    if (Hash(c.X0 * 3.1f) >= 0.42f)
        return;
    // The floor of 0.01 keeps a very narrow column from dividing by zero.
    const float slope = (c.Y1 - c.Y0) / std::max(c.X1 - c.X0, 0.01f);
    const auto lip = [&](float x) { return c.Y0 + slope * (x - c.X0) - LipAt(x); };
    // One tuft or more: a hash of 0.5 gives 1 + 1 = 2, centred at 0.25 and 0.75 of the column
    // before the hash shifts them by up to 0.15.
    const int count = TruncateToInt(Hash(c.X0 * 5.7f) * 3) + 1;
    for (int i = 0; i < count; ++i)
    {
        const auto n = static_cast<float>(i);
        const float along = Clamp01((n + 0.5f) / static_cast<float>(count) + (Hash(c.X0 * 2.3f + n) - 0.5f) * 0.3f);
        const float x = Lerp(c.X0, c.X1, along);
        const float half = Hash(n * 4.1f + c.X0) * 0.1f + 0.07f;
        const float length = (i == 1 ? 1.0f : 0.6f) * Hash(c.X0 * 7.9f + n) * 0.3f + 0.07f;
        // The root starts 0.02 above the lower edge of the grass, so no gap shows, and the tuft
        // hangs just before the face.
        AddTriangle(_main, {x - half, lip(x - half) + 0.02f, z - 0.004f}, {x + half, lip(x + half) + 0.02f, z - 0.004f},
                    {x + (Hash(c.X0 + n) - 0.5f) * 0.12f, lip(x) - length, z - 0.004f},
                    i % 2 == 1 ? _surface.Grass : _surface.GrassDark);
    }
}

// At most one in every two metres. The column that begins the stretch draws it.
void TrackView::AddFaceStones(const Column& c, float z)
{
    const float cell = std::floor(c.X0 * 0.5f);
    // With columns of 0.5 the one at x = 4 draws for the stretch from 4 to 6; the one at 4.5 is
    // already 0.5 into it and returns. The 0.0001 lets a column that ends exactly at 6 count as
    // inside.
    if (std::floor(c.X1 * 0.5f - 0.0001f) != cell || c.X1 - c.X0 <= c.X0 - 2 * cell || Hash(cell * 7.3f) > 0.35f)
        return;
    const float x = 2 * cell + 0.3f + Hash(cell * 1.7f) * 1.4f;
    const float size = Hash(cell * 5.9f) * 0.38f + 0.22f;
    float y = (c.Y0 + c.Y1) / 2 - 0.7f - Hash(cell * 3.3f) * 1.05f;
    if (_look->AlpsRoutes)
    {
        // The stone may lie beyond this column's end, so the slope is carried on to its x. On land
        // that falls steeply, a height taken from the column's middle could put it above the edge.
        const float top = c.Y0 + (c.Y1 - c.Y0) / std::max(c.X1 - c.X0, 0.01f) * (x - c.X0);
        y = std::min(y, top - 0.7f - size);
    }
    TrackMesh::Stone(_main, {x, y, z - 0.008f}, size, Hash(cell * 9.1f), _surface.Stone, _surface.StoneDark);
}
}
