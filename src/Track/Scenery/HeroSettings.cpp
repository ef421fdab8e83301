#include "Engine/Math/Noise.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterScenery.h"

// What frames a landmark: coloured ground before it, buildings to both sides and behind, and smaller ones of its kind
// further along the course.
namespace Tornik::Track::Dressing
{
namespace
{
constexpr Bounds FarHero(float x)
{
    return {{x - 15, -0.5f, 39.5f}, {x + 15, 0.5f, 40.5f}};
}

// ---- Ground

void Ground(Scenery& s, const Bounds& hero)
{
    constexpr float Cell = 1.2f;
    constexpr float Near = 3.6f;
    const BiomeProfile& look = s.Look;
    const float far = std::min(s.ApronFar(), hero.Min.Z + 2.5f);
    if (look.Marks->HeroGround.A <= 0 || far <= Near + 1)
        return;
    const float reach = std::max(8.0f, look.Marks->HeroGroundReach), from = hero.Min.X - reach, to = hero.Max.X + reach;
    const Color32 apron = ToColor32(look.Ground->Apron);
    MeshData ground;
    for (float x = from; x < to; x += Cell)
        for (float z = Near; z < far; z += Cell)
        {
            const float midX = x + Cell / 2, midZ = z + Cell / 2;
            const bool isPath =
                look.Marks->HeroPath.A > 0 && std::abs(midX - hero.Center().X - 1.2f * std::sin(0.45f * midZ)) < 1.1f;
            const float aside = Clamp01(std::min(midX - from, to - midX) / reach);
            const float weight = aside * SmoothStep(1.3f * Clamp01((midZ - Near) / std::max(1.0f, far - Near)));
            if (!isPath && weight < 0.25f + 0.55f * Noise(0.42f * midX + 3.1f, 0.42f * midZ + 7.7f))
                continue;
            AddQuad(ground,
                    {s.P(x, z, 0.2f), s.P(x, z + Cell, 0.2f), s.P(x + Cell, z + Cell, 0.2f), s.P(x + Cell, z, 0.2f)},
                    isPath ? ToColor32(look.Marks->HeroPath)
                           : Mix(apron, ToColor32(look.Marks->HeroGround), weight + 0.45f));
        }
    if (!ground.Positions.empty())
        s.MakeMeshObject("HeroGround", std::move(ground), look.Materials->TrackMaterial);
}

// ---- Buildings beside it

void Settle(Scenery& s, Object& building)
{
    if (s.Look.Marks->SeatLandmarks && IsBuilding(building))
        s.Seat(building);
    else if (s.Look.Decor->SinkRoadKit)
        s.SinkToLowest(building);
}

void ClaimAround(Scenery& s, Object& building, float room)
{
    const Bounds of = Scenery::WorldBounds(building);
    s.HeroClear.push_back({of.Min.X - room, of.Max.X + room, true});
    Scenery::NoShadows(building);
}

float FlankScale(const BiomeProfile& look, bool isOuter, float heroHeight, float height)
{
    if (look.Marks->HeroFlankNative)
        return 1;
    if (look.Marks->AlpsFlankScale > 0)
        return look.Marks->AlpsFlankScale * (isOuter ? 0.8f : 1);
    return std::max(0.4f, heroHeight * (isOuter ? 0.36f : 0.55f) / std::max(1.0f, height));
}

// Two on each side. Returns how far beyond the landmark's sides they reach.
float Flanks(Scenery& s, const Bounds& hero, std::vector<Bounds>& placed)
{
    const BiomeProfile& look = s.Look;
    float reach = 0;
    for (const int side : {-1, 1})
        for (const int row : {0, 1})
        {
            const auto index = static_cast<std::size_t>(side > 0 ? row + 1 : row);
            const TemplatePtr what = look.Marks->HeroFlanks.empty()
                                         ? nullptr
                                         : look.Marks->HeroFlanks[index % look.Marks->HeroFlanks.size()];
            if (!what)
                continue;
            const auto out = static_cast<float>(side), back = static_cast<float>(row);
            Object& flank = s.Place(*what, {}, (6 + 5 * back) * out);
            const Bounds own = Scenery::WorldBounds(flank);
            const float scale = FlankScale(look, row == 1, hero.Size().Y, own.Size().Y);
            const float width = own.Size().X, half = width * scale / 2;
            const float away =
                look.Marks->HeroFlankNative ? half + 2 + (width + 2) * back : 0.3f * half + 1.25f * half * back;
            const float x = (side < 0 ? hero.Min.X : hero.Max.X) + away * out;
            const float face = look.Marks->HeroFlankBehind ? hero.Max.Z - 1 + 4 * back : hero.Min.Z + 1.5f + 3 * back;
            float z = face - own.Min.Z * scale;
            if (look.Backdrop == BackdropKind::Sea)
                z = std::min(z, WaterScenery::SeaNearZ(s) - 1 - own.Max.Z * scale);
            flank.SetLocalPosition({x, s.Height(x) - 0.3f, z});
            flank.SetLocalScale(scale);
            if (look.AlpsRoutes)
                AlpsScenery::KeepApart(flank, out, placed);
            Settle(s, flank);
            ClaimAround(s, flank, 2);
            reach = std::max(reach, half + away);
        }
    return reach;
}

void BackBand(Scenery& s, const Bounds& hero)
{
    const BiomeProfile& look = s.Look;
    if (look.Marks->HeroFlanks.empty() || look.Marks->HeroFlankNative || look.Marks->AlpsNoBackBand)
        return;
    for (const int place : {-3, -2, 2, 3})
    {
        const TemplatePtr what =
            look.Marks->HeroFlanks[static_cast<std::size_t>(place + 7) % look.Marks->HeroFlanks.size()];
        if (!what)
            continue;
        Object& house = s.Place(*what, {}, (s.Next01() - 0.5f) * 14);
        const Bounds own = Scenery::WorldBounds(house);
        const auto at = static_cast<float>(place);
        const float x = hero.Center().X + (0.42f * hero.Size().X + 6) * at + (s.Next01() - 0.5f) * 4;
        const float share = 0.48f + 0.25f * (1 - std::abs(at) / 4.5f);
        const float scale = std::max(0.5f, hero.Size().Y * share / std::max(1.0f, own.Size().Y));
        house.SetLocalPosition({x, s.Height(x) - 0.5f, 21 + 1.5f * s.Next01() - own.Min.Z * scale});
        house.SetLocalScale(scale);
        Scenery::NoShadows(house);
    }
}

// Smaller ones of its kind to both sides, the most alike nearest.
void Echoes(Scenery& s, const Bounds& hero, float reach)
{
    const BiomeProfile& look = s.Look;
    const int count = look.Marks->HeroEchoCount < 4 ? 3 : look.Marks->HeroEchoCount;
    for (int i = 0; i < count && !look.Marks->HeroEchoes.empty(); ++i)
    {
        const float side = i % 2 == 1 ? 1 : -1;
        const auto pair = static_cast<float>(i / 2);
        const float x = hero.Center().X + side * (11 * pair + hero.Size().X / 2 + reach + 4 + 5 * s.Next01());
        if (x < 0 || x > s.LevelLength || s.OnBridge(x) || s.DeckNear(x, x) || s.City.InQuayOpen(x) ||
            s.InHeroClear(x - 3, x + 3))
            continue;
        const float z = 6 + 7 * s.Next01();
        const float near = Clamp01(1 - pair / static_cast<float>(std::max(1, count / 2)));
        const int last = static_cast<int>(look.Marks->HeroEchoes.size()) - 1;
        const int index = RoundHalfEvenToInt(static_cast<double>(near * static_cast<float>(last)));
        const TemplatePtr what = look.Marks->HeroEchoes[static_cast<std::size_t>(index)];
        if (!what)
            continue;
        const float turn = (s.Next01() - 0.5f) * 30, scale = 0.8f + 0.4f * near;
        Object& echo = s.Place(*what, s.P(x, z, -0.15f), turn, scale);
        if (look.AlpsRoutes && (i & 2) != 0)
            echo.SetLocalScale({-scale, scale, scale});
        if (look.Marks->SeatLandmarks && IsBuilding(*what))
            s.Seat(echo);
        ClaimAround(s, echo, 1);
    }
}
}

void PlaceHeroSettings(Scenery& s)
{
    if (!s.Track ||
        (s.Look.Marks->HeroGround.A <= 0 && s.Look.Marks->HeroFlanks.empty() && s.Look.Marks->HeroEchoes.empty()))
        return;
    for (const Ref<Object>& mark : std::vector<Ref<Object>>(s.FarMarks))
        if (mark)
            Echoes(s, FarHero(mark->LocalPosition().X), 0);
    std::vector<Bounds> flanks;
    for (const Bounds& hero : std::vector<Bounds>(s.Heroes))
    {
        Ground(s, hero);
        const float reach = Flanks(s, hero, flanks);
        BackBand(s, hero);
        Echoes(s, hero, reach);
    }
}
}
