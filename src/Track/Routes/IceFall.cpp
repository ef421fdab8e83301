#include "Track/Routes/IceFall.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/SnowShelf.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::IceFall
{
using namespace CoursePalette;
using Core::DeckKind;
using Core::LedgeSpan;

namespace
{
bool BeginsFlight(const std::vector<LedgeSpan>& decks, std::size_t i)
{
    return decks[i].Kind == DeckKind::IceStep && (i == 0 || decks[i - 1].Kind != DeckKind::IceStep);
}

// The last deck of the fall that begins with a step: its brow, as a rule.
const LedgeSpan& LastOf(const std::vector<LedgeSpan>& decks, std::size_t first)
{
    constexpr float LargestGap = 4;
    std::size_t last = first;
    while (last + 1 < decks.size() && Core::TrackProfile::IsIceFallDeck(decks[last + 1].Kind) &&
           decks[last + 1].Start - decks[last].End <= LargestGap && !BeginsFlight(decks, last + 1))
        ++last;
    return decks[last];
}

// ---- The waterfall

void AddFall(const RouteSite& site, std::size_t first, const LedgeSpan& brow)
{
    constexpr float Z = 4.55f;
    constexpr float ModelWidth = 11, Width = 22.5f;
    constexpr float Above = 3.5f;              // it comes from higher up than one gets
    constexpr Color Shade{0.74f, 0.8f, 0.92f}; // darker than the runners before it
    const auto& decks = site.Profile.Ledges();
    const LedgeSpan& step = decks[first];
    const std::string number = std::to_string(first);
    if (!site.Look.Routes->IceFallPrefab)
    {
        MeshLists ice; // in steps, behind those that one climbs
        for (std::size_t i = first; i < decks.size() && decks[i].Kind == DeckKind::IceStep; ++i)
            TrackMesh::AddBox(ice, {decks[i].Start + 0.2f, decks[i].End - 0.2f},
                              {site.Profile.HeightAt(decks[i].Start) - 0.3f, decks[i].TopY + Above / 2},
                              {Z + 0.1f, Z + 1}, IceCool, IceLit);
        site.Spawn("Route_IceFallCode_" + number, ice, site.Look.Materials->IceMassMaterial);
        return;
    }
    std::size_t before = 0;
    for (std::size_t i = 0; i < first; ++i)
        before += BeginsFlight(decks, i) ? 1 : 0;
    const TemplatePtr& fall = before % 2 == 1 && site.Look.Routes->IceFallPrefabB ? site.Look.Routes->IceFallPrefabB
                                                                                  : site.Look.Routes->IceFallPrefab;
    Object& shown =
        site.Place(*fall, "Route_IceFall_" + number, {step.Start + Width / 2 - 0.5f, step.OtherY - 0.5f, Z});
    shown.SetLocalScale({Width / ModelWidth, brow.TopY - step.OtherY + Above, 1});
    for (MeshRenderer* part : shown.GetAllBelow<MeshRenderer>())
        part->Properties.Set("_BaseColor", Shade);
}

// ---- The road along the coast

// Pieces of road that follow the ground. At both ends they dive under the snow.
void AddRoad(const RouteSite& site, std::size_t first, Extent along)
{
    constexpr float PieceLength = 12;
    constexpr float Surface = 0.46f; // of a piece, over its origin; a little of it lies over the ground
    constexpr float Sunk = 0.63f, SinksOver = 7;
    const auto* piece = site.Look.Routes->CoastRoadPrefab
                            ? site.Look.Routes->CoastRoadPrefab->Sample().GetBelow<MeshRenderer>(Object::Which::All)
                            : nullptr;
    if (!piece)
        return;
    const float length = along.To - along.From;
    const int count = std::max(1, RoundHalfEvenToInt(static_cast<double>(length / PieceLength)));
    const float stretch = length / (PieceLength * static_cast<float>(count));
    MeshData road;
    for (int j = 0; j < count; ++j)
    {
        const float middle = along.From + length * (static_cast<float>(j) + 0.5f) / static_cast<float>(count);
        MeshData bent = piece->Mesh->Data();
        for (Vec3& p : bent.Positions)
        {
            p.X = middle + stretch * p.X;
            const float inside = SmoothStep(std::min(p.X - along.From, along.To - p.X) / SinksOver);
            p.Y += site.Profile.HeightAt(p.X) - Surface - (1 - inside) * Sunk;
        }
        road.Append(bent, {});
    }
    const std::string name = "Route_CoastRoad_" + std::to_string(first);
    Object& shown = site.Course.AddChild(name);
    shown.Add<MeshRenderer>(std::make_shared<Mesh>(name, std::move(road)), piece->GetMaterial());
    site.Objects.All.emplace_back(&shown);
}

// Snow that the wind has blown over the road, more of it at its ends.
void AddDrifts(const RouteSite& site, std::size_t first, Extent along)
{
    constexpr std::uint32_t Rows = 9, Columns = 10;
    constexpr float Crest = 0.62f; // of a drift's length: it is steeper behind
    MeshLists snow;
    int drift = static_cast<int>(first) * 19;
    float step = 0;
    for (float x = along.From - 3.5f; x < along.To + 1.5f; x += step, ++drift)
    {
        const bool isEnd = x > along.To - 8 || x < along.From + 6;
        const float height = (0.14f * Hash(drift, 63) + 0.16f) * (isEnd ? 1.5f : 1);
        const float length = 1.2f * Hash(drift, 62) + (isEnd ? 2.8f : 1.6f);
        const float skew = (Hash(drift, 64) - 0.5f) * 0.3f, number = static_cast<float>(drift);
        const std::uint32_t start = snow.Next();
        for (std::uint32_t i = 0; i < Rows; ++i)
        {
            const float s = static_cast<float>(i) / (Rows - 1);
            const float rise = s < Crest ? SmoothStep(s / Crest) : 1 - SmoothStep((s - Crest) / (1 - Crest));
            for (std::uint32_t j = 0; j < Columns; ++j)
            {
                const float t = static_cast<float>(j) / (Columns - 1);
                const float z = 3.1f * t - 1.55f + (Noise(2 * s + 0.7f * x, number) - 0.5f) * 0.25f;
                const float at = x + length * s * (0.6f * Noise(1.3f * z + number, 0.3f * x) + 0.7f) +
                                 length * skew * (t - 0.5f) * Noise(z, 0.7f * number);
                const float lift = (0.5f * Noise(0.8f * at, 0.6f * z + number) + 0.75f) * height * rise *
                                   SmoothStep(4 * std::min(t, 1 - t));
                snow.Add({at, site.Profile.HeightAt(at) + 0.04f + lift, z}, Mix(DriftShade, DriftLit, 1.2f * rise));
            }
        }
        TrackMesh::JoinGrid(snow, start, Rows, Columns);
        step = isEnd ? 1.6f : 2.2f * Hash(drift, 61) + 3.4f;
    }
    if (!snow.IsEmpty())
        site.Spawn("Route_CoastDrifts_" + std::to_string(first), snow, site.Look.Materials->SnowMassMaterial);
}

// ---- What one runs on

class Cap
{
public:
    Cap(const RouteSite& site, int index, const LedgeSpan& deck)
        : _profile(site.Profile), _top(deck.TopY), _front(site.DeckFrontZ() - 0.1f),
          _seed(1.37f * static_cast<float>(index) + 0.4f), _from(deck.Start + 0.05f), _to(deck.End - 0.05f),
          _piece(37 * index)
    {
    }

    [[nodiscard]] MeshLists Paint() const
    {
        constexpr float Width = 0.3f;
        const int count = std::max(2, CeilToInt((_to - _from) / Width));
        MeshLists mesh;
        // What bears it, behind all lanes.
        TrackMesh::AddBox(mesh, {_from + 0.15f, _to - 0.15f}, {_profile.HeightAt(_from) - 0.3f, _top - Closed},
                          {2.4f, 4.65f}, IceDeep, IceCool);
        Edge a = EdgeAt(_from);
        for (int i = 0; i < count; ++i)
        {
            const Edge b = EdgeAt(Lerp(_from, _to, static_cast<float>(i + 1) / static_cast<float>(count)));
            AddSegment(mesh, a, b);
            if (a.Open >= 0.99f)
                AddIcicles(mesh, a, b, _piece + i);
            a = b;
        }
        return mesh;
    }

private:
    static constexpr float InnerZ = 2.7f;
    static constexpr float Closed = 0.16f; // thickness where there is no room below

    struct Edge
    {
        float X;
        float Open;
        float Z;
        float Thick;
    };
    [[nodiscard]] Edge EdgeAt(float x) const
    {
        const float ground = std::max(_profile.HeightAt(x - 0.15f), _profile.HeightAt(x + 0.15f));
        const float open = SmoothStep((_top - ground - 0.5f) / 0.3f);
        const float thick = std::min(0.15f * Noise(0.45f * x + _seed, 5.5f) + 0.35f, RoomToHang(_top, ground, _front));
        return {x, open, Lerp(2.25f, _front + (Noise(0.7f * x + _seed, 2.2f) - 0.5f) * 0.3f, open),
                std::max(thick, Closed)};
    }

    void AddSegment(MeshLists& mesh, const Edge& a, const Edge& b) const
    {
        const auto tone = [&](const Edge& e)
        { return Mix(IceMid, IceLit, Noise(0.35f * e.X + _seed, 0.8f * _top + 1.3f) * 0.5f + 0.35f); };
        const auto rim = [&](const Edge& e) { return Vec3{e.X, _top, e.Z + 0.12f}; };
        const auto bevel = [&](const Edge& e) { return Vec3{e.X, _top - 0.45f * e.Thick, e.Z - 0.06f}; };
        const auto low = [&](const Edge& e) { return Vec3{e.X, _top - e.Thick, e.Z + 0.1f}; };
        const auto inner = [&](const Edge& e, float drop) { return Vec3{e.X, _top - drop, InnerZ}; };
        AddQuad(mesh, {rim(a), inner(a, 0), inner(b, 0), rim(b)}, {tone(a), IceLit, IceLit, tone(b)});
        AddQuad(mesh, {bevel(a), rim(a), rim(b), bevel(b)}, {IceLit, SnowLit, SnowLit, IceLit}); // shows where to land
        AddQuad(mesh, {low(a), bevel(a), bevel(b), low(b)}, {IceCool, IceMid, IceMid, IceCool});
        AddQuad(mesh, {low(a), low(b), inner(b, Closed), inner(a, Closed)}, {IceCool, IceCool, IceDeep, IceDeep});
    }

    void AddIcicles(MeshLists& mesh, const Edge& a, const Edge& b, int piece) const
    {
        if (_top - _profile.HeightAt(a.X) > 2.6f && Hash(piece, 56) < 0.35f)
            TrackMesh::AddIcicle(mesh, {(a.X + b.X) / 2, _top - a.Thick + 0.03f, a.Z + 0.1f}, 0.05f,
                                 0.4f * Hash(piece, 57) + 0.2f, IceMid, IceLit);
        if (Noise(0.5f * a.X + _seed, 8.8f) <= 0.66f)
            return;
        const float hang = 1.2f * Noise(1.3f * a.X, _seed) + 0.6f, y = _top - Closed, z = 2.35f;
        AddQuad(mesh, {{a.X, y - hang, z}, {a.X, y, z}, {b.X, y, z}, {b.X, y - 0.8f * hang, z}},
                {IceCool, IceMid, IceMid, IceCool});
    }

    const Core::TrackProfile& _profile;
    float _top;
    float _front;
    float _seed;
    float _from;
    float _to;
    int _piece;
};
}

bool BuildStep(const RouteSite& site, int index, const LedgeSpan& deck)
{
    const auto first = static_cast<std::size_t>(index);
    if (BeginsFlight(site.Profile.Ledges(), first))
    {
        const LedgeSpan& last = LastOf(site.Profile.Ledges(), first);
        AddFall(site, first, last);
        AddRoad(site, first, {deck.ForkStart, last.End});
        AddDrifts(site, first, {deck.ForkStart, last.End});
    }
    site.Spawn("Route_IceCap_" + std::to_string(index), Cap(site, index, deck).Paint(),
               site.Look.Materials->IceMassMaterial);
    return true;
}
}
