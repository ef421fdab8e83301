#include "Track/Scenery/Backdrop.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Woods.h"

namespace Tornik::Track::Backdrop
{
namespace
{
constexpr float Foot = -25; // below the course at large, so that no valley looks under it

Color32 HillBand(const Scenery& s, Color32 color, int row)
{
    return s.Sloped() && row % 4 == 3 ? Mix(color, ToColor32(s.Look.Course->Wall), 0.5f) : color;
}

// Light and dark patches; peaks have a snow line. t is 0 at the crest and 1 at the foot.
Color32 RichColor(const Ridge& ridge, float t, float x)
{
    const float wide = Noise(0.035f * x + 0.01f * ridge.Z, 2.3f * t + 0.07f * ridge.Z);
    const float fine = Noise(0.11f * x + 5.3f, 4.1f * t + 1.7f);
    if (!ridge.Jagged)
    {
        const Color32 plain = Mix(ridge.Top, ridge.Bottom, 0.1f * t + 0.9f * t * t);
        const float light = 0.42f * (wide - 0.5f) + 0.18f * (fine - 0.5f) + 0.2f * Clamp01(1 - 5 * t);
        return light > 0 ? Mix(plain, {255, 250, 220, 255}, light) : Mix(plain, {20, 40, 25, 255}, -light);
    }
    const float snowLine = 0.4f + 0.3f * (wide - 0.5f) + 0.12f * (fine - 0.5f);
    if (t < snowLine)
        return ridge.Top;
    const float down = (t - snowLine) / std::max(0.01f, 1 - snowLine);
    return Lighten(Mix(ridge.Bottom, Darken(ridge.Bottom, 0.25f), down), 0.08f * (fine - 0.5f));
}
}

void BuildApron(Scenery& s)
{
    constexpr float Skirt = 14;          // of its front, seen through the gaps of the course
    constexpr float BehindWalls = 0.06f; // of those gaps
    if (CityScenery::BuildTerraceApron(s))
        return;
    const float step = s.ApronStep();
    const std::vector<float> rows = s.ApronRows();
    const Color32 apron = ToColor32(s.Look.Ground->Apron);
    const Color32 front = s.Look.Ground->ApronHug                          ? Darken(apron, 0.28f)
                          : s.Look.Course->Surface == SurfaceStyle::Meadow ? ToColor32(s.Look.Course->SoilDeep)
                                                                           : Darken(apron, 0.18f);
    MeshData land;
    for (float x0 = s.From; x0 < s.To; x0 += step)
    {
        Loading::Pause();
        const float x1 = std::min(x0 + step, s.To);
        if (s.OnBridge(x0 + step / 2))
            continue;
        for (std::size_t row = 0; row + 1 < rows.size(); ++row)
        {
            const float z0 = rows[row], z1 = rows[row + 1];
            AddQuad(land, {s.P(x0, z0), s.P(x0, z1), s.P(x1, z1), s.P(x1, z0)},
                    {s.ApronTone(x0, z0), s.ApronTone(x0, z1), s.ApronTone(x1, z1), s.ApronTone(x1, z0)});
        }
        Vec3 left = s.P(x0, Scenery::ApronNear), right = s.P(x1, Scenery::ApronNear);
        left.Z = right.Z = Scenery::ApronNear + BehindWalls;
        AddQuad(land, {left, right, right - Vec3{0, Skirt, 0}, left - Vec3{0, Skirt, 0}}, front, {0, 0, -1});
    }
    const bool isQuay = s.IsCity() && s.Look.Backdrop != BackdropKind::Hills && !s.Look.Waters->NaturalShore;
    s.MakeMeshObject("Apron", std::move(land), isQuay ? s.Look.Materials->RockMaterial : nullptr);
}

// ---- Ridges

float RidgeY(const Scenery& s, const Ridge& ridge, float x)
{
    const float f = x * ridge.Freq;
    const float large = Noise(f + ridge.Offset, 0.37f * ridge.Offset);
    const float middle = Noise(2.3f * f + 1.9f * ridge.Offset, ridge.Offset);
    const float small = Noise(5.1f * f + 0.7f * ridge.Offset, 2.2f * ridge.Offset);
    const float base = s.WideHeight(x) + ridge.Base - WaterScenery::CapeSink(s, x);
    if (ridge.Jagged)
    {
        const auto sharp = [](float n) { return 1 - std::abs(2 * n - 1); };
        return base + ridge.Amp * (2 * (sharp(large) - 0.45f) + 0.6f * (sharp(middle) - 0.5f) + 0.2f * (small - 0.5f));
    }
    const float round = 1 - (1 - large) * (1 - large) - 0.5f;
    return s.MarkDipY(x, ridge.Z, base + ridge.Amp * (2 * round + 0.45f * (middle - 0.5f) + 0.12f * (small - 0.5f)));
}

void BuildRidge(Scenery& s, const Ridge& ridge)
{
    struct Edge
    {
        float X;
        float Crest;
        float Foot;
    };
    const auto edgeAt = [&](float x)
    {
        const float sunk = WaterScenery::StraitSink(s, x, ridge.Z);
        return Edge{x, RidgeY(s, ridge, x) - sunk, s.WideHeight(x) + Foot - WaterScenery::CapeSink(s, x) - sunk};
    };
    const bool isBanded = s.Sloped() && std::string_view(ridge.Name) != "HillsFar";
    const int rows = !s.Look.Ground->RichHills ? 1 : isBanded ? 16 : 5;
    const auto colorAt = [&](float t, float x, int row)
    {
        if (!s.Look.Ground->RichHills)
            return t == 0 ? ridge.Top : ridge.Bottom;
        return HillBand(s, RichColor(ridge, t, x), row);
    };
    MeshData curtain;
    Edge left = edgeAt(ridge.From);
    for (float x = ridge.From + ridge.Step; x <= ridge.To + ridge.Step / 2; x += ridge.Step)
    {
        const Edge right = edgeAt(x);
        for (int row = 0; row < rows; ++row)
        {
            const float t0 = static_cast<float>(row) / static_cast<float>(rows);
            const float t1 = static_cast<float>(row + 1) / static_cast<float>(rows);
            const auto at = [&](const Edge& edge, float t) {
                return Vec3{edge.X, Lerp(edge.Crest, edge.Foot, t), ridge.Z};
            };
            AddQuad(curtain, {at(left, t0), at(right, t0), at(right, t1), at(left, t1)},
                    {colorAt(t0, left.X, row), colorAt(t0, right.X, row), colorAt(t1, right.X, row),
                     colorAt(t1, left.X, row)});
        }
        left = right;
    }
    s.MakeMeshObject(ridge.Name, std::move(curtain));
}

// ---- By the kind of world

namespace
{
void BuildGreenHills(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    const float scale = std::clamp(look.Ground->HillScale, 0.2f, 1.0f);
    const float back = s.FarOnly ? 20 : 0;
    const bool isOpen = !s.FarOnly && WaterScenery::FarFjordOpen(s);
    const Color32 midA = ToColor32(look.Ground->HillMidA), midB = ToColor32(look.Ground->HillMidB),
                  apron = ToColor32(look.Ground->Apron);
    if (!isOpen)
        BuildRidge(s, {"HillsNear", s.From - 40, s.To + 40, 24 + back, 7 * scale, 4.5f * scale, 3,
                       Mix(midA, apron, 0.5f), Mix(midB, apron, 0.35f), 0.03f, 1.9f});
    if (!s.FarOnly && WaterScenery::FarFjord(s))
        WaterScenery::BuildFarFjord(s);
    if (isOpen)
        return;
    const Ridge middle{"HillsMid", s.From - 60, s.To + 60, 34 + back, 13 * scale, 8 * scale,
                       4,          midA,        midB,      0.021f,    3.7f};
    BuildRidge(s, middle);
    if (look.Ground->TreeLine)
    {
        Ridge trees = middle;
        trees.Z -= 0.4f; // before it, or both would flicker
        Woods::BuildTreeLine(s, trees);
    }
    if (!s.FarOnly)
        Woods::PlaceSteads(s, middle);
    BuildRidge(s, {"HillsFar", s.From - 120, s.To + 120, 82 + back, 26 * scale, 14 * scale, 7,
                   ToColor32(look.Ground->HillFarA), ToColor32(look.Ground->HillFarB), 0.012f, 8.3f});
}

void BuildVolcanicHills(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    WaterScenery::BuildLavaRiver(s);
    BuildRidge(s, {"HillsMid", s.From - 100, s.To + 100, 104, 9, 7, 5, ToColor32(look.Ground->HillMidA),
                   ToColor32(look.Ground->HillMidB), 0.018f, 3.7f});
    BuildRidge(s, {"HillsFar", s.From - 160, s.To + 160, 150, 20, 12, 8, ToColor32(look.Ground->HillFarA),
                   ToColor32(look.Ground->HillFarB), 0.011f, 8.3f});
    WaterScenery::BuildVolcanoCones(s);
}
}

void BuildHills(Scenery& s)
{
    switch (s.Look.Backdrop)
    {
    case BackdropKind::City:
        CityScenery::BuildCityBackdrop(s);
        break;
    case BackdropKind::Volcano:
        BuildVolcanicHills(s);
        break;
    case BackdropKind::Sea:
        WaterScenery::BuildSea(s);
        break;
    case BackdropKind::Glacier:
        BuildGreenHills(s);
        WaterScenery::BuildGlacier(s);
        break;
    case BackdropKind::Hills:
        BuildGreenHills(s);
    }
}

void BuildPeaks(Scenery& s)
{
    const BiomeProfile& look = s.Look;
    const Color32 snow = ToColor32(look.Ground->PeakSnow), light = ToColor32(look.Ground->PeakA),
                  dark = ToColor32(look.Ground->PeakB);
    if (look.Ground->PeakMassif && !look.Ground->HideMassif)
    {
        if (look.Ground->PeakMassifFjord)
            WaterScenery::FjordPeakRow(s);
        else
            BuildRidge(s, {"PeaksMassif", s.From - 160, s.To + 160, 118, 14, 34, 10, snow,
                           ToColor32(look.Ground->PeakRock), 0.0105f, 5.3f, true});
    }
    if (!look.Ground->Peaks)
        return;
    BuildRidge(s, {"PeaksFar", s.From - 200, s.To + 200, 150, 44, 26, 9, snow, light, 0.0085f, 14.1f, true});
    BuildRidge(
        s, {"PeaksBack", s.From - 260, s.To + 260, 190, 58, 30, 11, Mix(snow, dark, 0.5f), dark, 0.006f, 21.7f, true});
}
}
