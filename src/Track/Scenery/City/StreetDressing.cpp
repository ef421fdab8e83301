#include "Track/Scenery/City/StreetDressing.h"

#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Scenery/BoxClearance.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/Skyline.h"
#include "Track/Scenery/City/StreetFronts.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track::StreetDressing
{
namespace
{

// How far its crown reaches from where it stands.
float PlantReach(const TemplatePtr& plant)
{
    if (!plant || !plant->Sample().GetBelow<MeshRenderer>(Object::Which::All))
        return 0;
    const Bounds b = Scenery::WorldBounds(plant->Sample());
    return std::hypot(std::max(-b.Min.X, b.Max.X), std::max(-b.Min.Z, b.Max.Z));
}

float ChanceOf(Scenery& s, float low, float high)
{
    return Lerp(low, high, s.Next01());
}
}

void Dress(Scenery& s)
{
    PlantTrees(s);
    PlantYards(s);
    DressSides(s);
    BuildBackFacades(s);
    BuildParks(s);
    BuildTramLine(s);
    SetOutTowerSquare(s);
}

void PlantTrees(Scenery& s)
{
    constexpr float Narrow = 5.5f;
    constexpr float Smallest = 0.55f;
    const float toWalls = s.Look.City->FrontNoRepeat > 0 ? 0.85f : 0.35f;
    if (s.Look.Decor->Trees.empty())
        return;
    for (const Extent& gap : s.City.StreetGaps)
    {
        const float width = gap.To - gap.From, middle = gap.Middle();
        if (width < Narrow || s.Next01() > 0.6f || s.OnBridge(middle) || s.InGalata(middle) ||
            s.City.InQuayOpen(middle) || s.DeckNear(gap.From - 2, gap.To + 2) ||
            s.InHeroClear(middle - 3, middle + 3) || s.City.InHeroFront(gap.From, gap.To))
            continue;
        const TemplatePtr tree = s.Pick(s.Look.Decor->Trees);
        const float room = width / 2 - toWalls, reach = PlantReach(tree);
        float scale = ChanceOf(s, 0.75f, 1);
        if (reach > 0)
            scale = std::min(scale, room / reach);
        if (scale < Smallest)
            continue;
        const float x = middle + 0.4f * (s.Next01() - 0.5f);
        s.Spawn({tree}, x, s.Look.City->StreetZ - 2.2f + 2.5f * s.Next01(), scale);
    }
}

void PlantYards(Scenery& s)
{
    constexpr float Near = 16;
    if (s.Look.Decor->Trees.empty() && s.Look.Decor->Pines.empty())
        return;
    for (float x = s.From; x < s.To; x += ChanceOf(s, 4, 10))
    {
        const float z = ChanceOf(s, Near, std::min(s.ApronFar() - 2, 27.0f));
        if (s.OnBridge(x) || s.City.InQuayOpen(x) || s.InHeroClear(x - 3, x + 3) || s.DeckNear(x, x) ||
            Skyline::HidesMark(s, x - 4, x + 4, z))
            continue;
        const std::vector<TemplatePtr>& plain = s.Next01() < 0.4f ? s.Look.Decor->Trees : s.Look.Decor->Pines;
        s.Spawn(plain.empty() ? s.Look.Decor->Trees : plain, x, z, ChanceOf(s, 1, 1.45f));
    }
}

// ---- Beds beside landmarks

namespace
{
class Beds
{
public:
    explicit Beds(Scenery& s) : _s(s) {}

    void Plant(float from, float to)
    {
        constexpr float Narrow = 2.5f;
        constexpr Color32 Kerb{214, 204, 184, 255};
        if (to - from < Narrow || _s.DeckNear(from, to) || _s.OnBridge(from) || _s.OnBridge(to))
            return;
        const float near = _s.FrontFaceZ() - 1.2f, far = std::min(_s.ApronFar() - 1, _s.FrontFaceZ() + 9);
        for (float x = from; x < to; x += 2)
        {
            const float end = std::min(x + 2, to);
            for (float z = near; z < far; z += 3)
            {
                const float back = std::min(z + 3, far);
                AddQuad(_mesh, {_s.P(x, z, 0.13f), _s.P(x, back, 0.13f), _s.P(end, back, 0.13f), _s.P(end, z, 0.13f)},
                        {Turf(x, z), Turf(end, back), Turf(end, back), Turf(x, z)});
            }
            const auto edge = [&](float at, float lift, float z) {
                return Vec3{at, _s.ApronHeight(at, near) + lift, z};
            };
            const float front = near - 0.12f, back = near + 0.1f;
            AddQuad(_mesh,
                    {edge(x, 0.16f, front), edge(end, 0.16f, front), edge(end, -0.05f, front), edge(x, -0.05f, front)},
                    Kerb, {0, 0, -1});
            AddQuad(_mesh,
                    {edge(x, 0.16f, front), edge(x, 0.16f, back), edge(end, 0.16f, back), edge(end, 0.16f, front)},
                    Kerb);
        }
        constexpr float Largest = 0.8f; // of flowers, which stay inside the kerb however they are turned
        float reach = 0;
        for (const TemplatePtr& flower : _s.Look.Decor->Flowers)
            reach = std::max(reach, Largest * PlantReach(flower));
        for (float x = from + reach; x < to - reach; x += ChanceOf(_s, 0.9f, 1.5f))
        {
            const float z = near + reach + 0.5f * _s.Next01();
            _s.Spawn(_s.Look.Decor->Flowers, x, z, ChanceOf(_s, 0.55f, Largest));
        }
        Trees(from, to);
    }

    void Finish()
    {
        if (!_mesh.Positions.empty())
            _s.MakeMeshObject("TerracesBeds", std::move(_mesh));
    }

private:
    void Trees(float from, float to)
    {
        while (!_s.Look.Decor->Trees.empty())
        {
            const TemplatePtr tree = _s.Pick(_s.Look.Decor->Trees);
            const float scale = ChanceOf(_s, 1.05f, 1.35f);
            const float reach = std::max(scale * PlantReach(tree), 1.5f) + 0.4f;
            if (to < from + 2 * reach)
                return;
            _s.Spawn({tree}, from + reach, _s.FrontFaceZ() + 4 + 3 * _s.Next01(), scale);
            from += 2 * reach + 1;
        }
    }

    [[nodiscard]] static Color32 Turf(float x, float z)
    {
        return Mix({118, 158, 84, 255}, {98, 140, 72, 255}, Noise(0.3f * x, 0.3f * z));
    }

    Scenery& _s;
    MeshData _mesh;
};
}

void BuildParks(Scenery& s)
{
    if (!s.IsCity())
        return;
    Beds beds(s);
    for (const Bounds& hero : std::vector<Bounds>(s.Heroes))
    {
        const float middle = hero.Center().X;
        const auto* const clear = s.FindHeroClear(middle - 0.1f, middle + 0.1f);
        if (!clear || !s.Look.City->Districts[static_cast<std::size_t>(s.DistrictAt(middle))].Park)
            continue;
        const Extent free{clear->From, clear->To};
        beds.Plant(free.From + 0.6f, hero.Min.X - 0.8f);
        beds.Plant(hero.Max.X + 0.8f, free.To - 0.6f);
    }
    // Those that stand further back keep a little of the street clear.
    constexpr float Farthest = 60, Beside = 6; // metres
    std::vector<Bounds> marks;
    for (const Ref<Object>& mark : s.FarMarks)
        if (const Bounds of = mark ? Scenery::WorldBounds(*mark) : Bounds{}; mark && of.Min.Z < Farthest)
            marks.push_back(of);
    for (const Bounds& mark : marks)
        for (const Extent bed :
             {Extent{mark.Min.X - Beside, mark.Min.X - 0.8f}, {mark.Max.X + 0.8f, mark.Max.X + Beside}})
            if (s.Look.City->Districts[static_cast<std::size_t>(s.DistrictAt(bed.Middle()))].Park &&
                std::ranges::none_of(marks, [bed](const Bounds& of) { return bed.Overlaps(of.Min.X, of.Max.X); }))
                beds.Plant(bed.From, bed.To);
    beds.Finish();
}

// ---- The tram's street

namespace
{
constexpr float RailZ[] = {3.6f, 5.035f};
constexpr float WireZ = (RailZ[0] + RailZ[1]) / 2;
constexpr float WireHeight = 6;

void Rails(const Scenery& s, MeshData& to, float x0, float x1)
{
    const auto strip = [&](float z0, float z1, float lift, Color32 color) {
        AddQuad(to, {s.P(x0, z0, lift), s.P(x0, z1, lift), s.P(x1, z1, lift), s.P(x1, z0, lift)}, color);
    };
    for (const float z : RailZ)
    {
        strip(z - 0.05f, z + 0.05f, 0.02f, {206, 210, 216, 255});
        strip(z - 0.14f, z - 0.05f, 0.015f, {120, 124, 132, 255});
    }
}

void Pole(const Scenery& s, MeshLists& to, float x)
{
    constexpr Color32 Iron{70, 76, 84, 255};
    constexpr float Height = 6.4f;
    const float z = s.FrontFaceZ() + 0.7f, y = s.ApronHeight(x, z);
    const Bounds size{{x - 0.07f, y, std::min(z, WireZ) - 0.07f}, {x + 0.07f, y + Height, std::max(z, WireZ) + 0.07f}};
    if (s.Boxes->BoxClearOn() && BoxWindow::Blocking(s.Track.get(), size, {.MaxDepth = BoxSight::NearDepth}) >= 0)
        return;
    TrackMesh::AddBox(to, {x - 0.07f, x + 0.07f}, {y, y + Height}, {z - 0.07f, z + 0.07f}, Iron);
    TrackMesh::AddBox(to, {x - 0.03f, x + 0.03f}, {y + WireHeight - 0.1f, y + WireHeight}, Between(z, WireZ), Iron);
}
}

void BuildTramLine(Scenery& s)
{
    constexpr float Cell = 2;
    constexpr float Between = 18; // poles
    if (s.City.Terraces.empty())
        return;
    MeshData rails;
    MeshLists poles;
    for (const Vec2 span : s.Look.City->TramDecorSpans)
    {
        const float from = span.X * s.LevelLength, to = span.Y * s.LevelLength;
        for (float x = from; x < to - 0.01f; x += Cell)
        {
            const float end = std::min(x + Cell, to);
            if (s.City.TerraceLevel(x) == s.City.TerraceLevel(end - 0.01f) && !s.OnBridge(x))
                Rails(s, rails, x, end);
        }
        // A line on the course bears the wires of both.
        for (float x = std::ceil(from / Between) * Between; x < to && s.Look.Routes->TramLineSpans.empty();
             x += Between)
            if (const auto gap = s.City.GapNear(x, 7); gap && !s.OnBridge(*gap))
                Pole(s, poles, *gap);
    }
    if (!rails.Positions.empty())
        s.MakeMeshObject("TramDecor", std::move(rails));
    if (!poles.IsEmpty())
        s.MakeMeshObject("TramPoles", poles.ToMesh("TramPoles"), s.Look.Materials->MetalMaterial);
}

// ---- Before a tower that stands back

void SetOutTowerSquare(Scenery& s)
{
    constexpr float Deepest = 45;
    if (!s.Look.PeraRich || !s.Look.City->LandmarkStreetGap)
        return;
    const auto find = [&s](std::string_view word)
    {
        TemplatePtr last;
        for (const StreetDistrict& district : s.Look.City->Districts)
            for (const TemplatePtr& prop : district.Props)
                if (prop && IsAlso(*prop, word))
                    last = prop;
        return last;
    };
    const TemplatePtr tea = find("tea"), rings = find("bread");
    for (const Ref<Object>& mark : s.FarMarks)
    {
        if (!mark || mark->LocalPosition().Z > Deepest || s.City.InQuayOpen(mark->LocalPosition().X))
            continue;
        const float x = mark->LocalPosition().X, z = s.FrontFaceZ() + 4.5f;
        StreetFronts::Put(s, tea, x - 2.6f, z + 1.5f * s.Next01(), {.Vary = false});
        StreetFronts::Put(s, rings, x + 2.4f, z + 1.5f * s.Next01(), {.Vary = false});
        for (const float beside : {-4.2f, 4.6f})
            if (const TemplatePtr tree = s.Pick(s.Look.Decor->Trees))
            {
                const float treeZ = s.FrontFaceZ() + 13 + 3 * s.Next01();
                s.Spawn({tree}, x + beside, treeZ, ChanceOf(s, 0.8f, 1));
            }
    }
}
}
