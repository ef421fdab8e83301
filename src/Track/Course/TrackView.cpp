#include "Track/Course/TrackView.h"

#include <utility>

#include "Core/Race/RunnerState.h"
#include "Core/Track/TrackProfile.h"
#include "Core/Track/TrackQuery.h"
#include "Engine/Clock.h"
#include "Engine/Scene/Loading.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/GeyserEruption.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Routes/GalataBridge.h"
#include "Track/Routes/IcelandPits.h"
#include "Track/Scenery/Water/FrontWater.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float StepsPerSecond = 60;
// What the lists of the main mesh have room for from the start.
constexpr std::size_t FirstPositions = 8192;
constexpr std::size_t FirstCorners = 16384;
constexpr std::size_t FirstLipCorners = 4096;
constexpr std::size_t FirstWaterCorners = 1024;
constexpr std::size_t FirstPaintCorners = 256;
}

TrackColors TrackColors::Of(const BiomeProfile& look)
{
    const CourseLook& of = *look.Course;
    return {of.TrackTop, of.TrackInk, of.SkirtA,      of.SkirtB, of.GroundFill, of.DeckTop, of.DeckSide,  of.GatePost,
            of.GateBar,  of.Obstacle, of.ObstacleTop, of.Wall,   of.WallTop,    of.Tunnel,  of.TunnelTop, of.Boost,
            of.BoostAlt, of.Water,    of.WaterFoam,   of.Ice,    of.IceAlt,     of.Ash,     of.AshAlt};
}

TrackView& TrackView::AddTo(Scene& scene)
{
    auto& scenery = scene.Add("Biome").Add<BiomeView>();
    auto& props = scene.Add("TrackProps").Add<TrackPropsView>();
    props.Templates = TrackPropsView::TemplateSet::OfTheGame();
    auto& track = scene.Add("TrackView").Add<TrackView>();
    track.Scenery = &scenery;
    track.Props = &props;
    track.PadLength = 40; // room to run out behind the finish
    return track;
}

void TrackView::Created()
{
    auto& renderer = Owner().GetOrAdd<MeshRenderer>();
    if (renderer.Materials.empty())
        renderer.SetMaterial(Material::Find("Course"));
    _main.Reserve(FirstPositions, FirstCorners);
    _lipTriangles.reserve(FirstLipCorners);
    _waterTriangles.reserve(FirstWaterCorners);
    _paintTriangles.reserve(FirstPaintCorners);
}

void TrackView::Destroyed()
{
    ClearDecks();
    ClearWaves();
}

void TrackView::ApplyBiome(const BiomeProfilePtr& look)
{
    if (!look)
        return;
    _look = look;
    _colors = TrackColors::Of(*look);
    WaterMaterial = look->Materials->WaterMaterial;
    ApplySurface(*look);
    ApplyGroundDetail(*Owner().Get<MeshRenderer>(), *look);
    if (Scenery)
        Scenery->ApplyBiome(look);
    if (Props)
        Props->ApplyBiome(look);
}

bool TrackView::IzlChapter() const
{
    return _look->IsOfLava();
}

void TrackView::ApplyGroundDetail(Renderer& renderer, const BiomeProfile& look)
{
    if (!look.Course->GroundDetail)
        return;
    renderer.Properties.Set("_DetailMap", look.Course->GroundDetail);
    renderer.Properties.Set("_DetailTiling", look.Course->GroundDetailTiling);
    renderer.Properties.Set("_DetailStrength", look.Course->GroundDetailStrength);
}

// ---- The build

void TrackView::Build(const Profile& profile)
{
    if (!_mesh)
        _mesh = std::make_shared<Mesh>("Track");
    _main.Clear();
    _girders.Clear();
    _quayPit.Clear();
    for (auto* extra : {&_lipTriangles, &_waterTriangles, &_paintTriangles})
        extra->clear();
    _stairsDrawn.assign(profile.Stairs().size(), false);
    ClearDecks();
    _profile = &profile;
    _quays.reset();
    if (FrontWater::HasQuays(*_look))
        _quays.emplace(profile, _look->Waters->FrontLakeDrop);
    _hump = BridgeHump::Of(profile, *_look);

    BuildColumns(profile);
    BuildPads(profile);
    BuildRoutes(profile);
    _hump.Build(Site());
    FlushGirder();
    BuildGalataBridge(Site());
    if (IzlChapter())
        BuildIcelandPits(Site());
    BuildBridges(profile);
    if (!Props || !Props->DrawsFinishGate())
        AddPlainFinish(profile);
    if (!Props || !Props->DrawsObstacles())
        AddPlainObstacles(profile);
    for (const Core::BoostSpan& boost : profile.Boosts())
        TrackMesh::Chevrons(_main, profile, boost.Start, boost.End, HalfWidth(), ToColor32(_colors.Boost),
                            ToColor32(_colors.BoostAlt));
    BuildSheets(profile);
    ShowTrack();
    BuildWaves(profile);
    _profile = nullptr;

    if (Scenery)
    {
        Scenery->Build(profile);
        GeyserEruption::AddToAll(Scenery->Owner());
    }
    if (Props)
    {
        Props->FinishX = Scenery ? Scenery->CampExitX() : std::numeric_limits<float>::quiet_NaN();
        Props->Build(profile);
    }
}

void TrackView::BuildColumns(const Profile& profile)
{
    constexpr float LeastWidth = 0.001f;
    const float length = profile.Length();
    const float width = static_cast<float>(SampleStride) * Profile::SampleStep;
    const int count = CeilToInt((length - LeastWidth) / width); // the last one may be narrower
    bool hadGround = true;
    for (int i = 0; i < count; ++i)
    {
        Loading::Pause();
        const float x0 = static_cast<float>(i) * width;
        const float x1 = std::min(x0 + width, length);
        const Column column{x0, profile.HeightAt(x0), x1, profile.HeightAt(x1)};
        const bool hasGround = profile.HasGround(column.Middle());
        const int bridge = profile.BridgeIndexAt(column.Middle());
        if (bridge >= 0)
            PitPainter(Paint(), _quayPit)
                .AddCanyon({x0, column.Y0, x1, column.Y1}, profile.Bridges()[static_cast<std::size_t>(bridge)].LowerY);
        else if (!hasGround)
            AddPit({x0, column.Y0, x1, column.Y1, hadGround, i + 1 == count || profile.HasGround(x1 + width / 2)});
        else if (!AddStairsColumn(profile, x0, x1) && !AddTunnelColumn(profile, x0, x1))
            AddGround(column);
        hadGround = hasGround;
    }
    FlushQuayPit(); // of a basin that ends under a bridge
}

void TrackView::BuildPads(const Profile& profile)
{
    if (PadLength <= 0)
        return;
    const float length = profile.Length();
    const float atStart = profile.HeightAt(0), atEnd = profile.HeightAt(length);
    constexpr float Width = 1; // as on the course, what the ground shows changes from column to column
    for (float x = 0; x < PadLength; x += Width)
    {
        AddGround({-x - Width, atStart, -x, atStart});
        AddGround({length + x, atEnd, length + x + Width, atEnd});
    }
}

void TrackView::BuildBridges(const Profile& profile)
{
    for (std::size_t i = 0; i < profile.Bridges().size(); ++i)
    {
        const Core::BridgeSpan& bridge = profile.Bridges()[i];
        if (bridge.RampStart > bridge.Start)
            AddGround({bridge.Start, bridge.LowerY, bridge.RampStart, bridge.LowerY});
        AddGround({bridge.RampStart, bridge.LowerY, bridge.End, bridge.UpperY});
        const Color32 wall = ToColor32(_colors.SkirtB);
        if (_look->AlpsRoutes)
            PitPainter(Paint(), _quayPit).AddAlpsFall(bridge, profile);
        else
            TrackMesh::SideBand(_main, {bridge.Start, bridge.UpperY}, {bridge.Start, bridge.LowerY},
                                {CourseLayout::TunnelFrontZ(HalfWidth()), HalfWidth()}, true, wall, wall);
        BuildDeck(static_cast<int>(i), bridge);
    }
}

void TrackView::AddPlainFinish(const Profile& profile)
{
    const float x = profile.Length();
    const float ground = profile.HeightAt(x);
    const float h = HalfWidth();
    const Extent along{x - 0.15f, x + 0.15f};
    const Extent post{ground, ground + FinishPostHeight};
    const Color32 color = ToColor32(_colors.GatePost);
    TrackMesh::AddBox(_main, along, post, {-h, 0.35f - h}, color);
    TrackMesh::AddBox(_main, along, post, {h - 0.35f, h}, color);
    TrackMesh::AddBox(_main, along, {post.To, post.To + 0.5f}, {-h, h}, ToColor32(_colors.GateBar));
}

void TrackView::AddPlainObstacles(const Profile& profile)
{
    const float h = HalfWidth();
    const Color32 post = ToColor32(_colors.GatePost);
    const Color32 tunnel = ToColor32(_colors.Tunnel);
    for (const Core::ObstacleSpan& o : profile.Obstacles())
    {
        const float middle = (o.Start + o.End) / 2;
        const float ground = profile.HeightAt(middle);
        const Extent along{o.Start, o.End};
        // Two of them, at the near and at the far edge.
        const auto addPosts = [&](Extent x, float thickness, Color32 color)
        {
            const Extent up{ground, ground + o.Bottom};
            TrackMesh::AddBox(_main, x, up, {-h, thickness - h}, color);
            TrackMesh::AddBox(_main, x, up, {h - thickness, h}, color);
        };
        switch (o.Kind)
        {
        case Core::ObstacleKind::Wall:
            TrackMesh::AddBox(_main, along, {ground, ground + o.Top - 0.12f}, {-h, h}, ToColor32(_colors.Wall));
            TrackMesh::AddBox(_main, {o.Start - 0.1f, o.End + 0.1f}, {ground + o.Top - 0.12f, ground + o.Top},
                              {-h - 0.1f, h + 0.1f}, ToColor32(_colors.WallTop));
            break;
        case Core::ObstacleKind::Tunnel:
            TrackMesh::AddBox(_main, {o.Start - 0.2f, o.End + 0.2f}, {ground + o.Bottom, ground + o.Bottom + 0.3f},
                              {-h - 0.15f, h + 0.15f}, tunnel, ToColor32(_colors.TunnelTop));
            for (float x = o.Start; x <= o.End - 0.3f; x += 2.2f)
                addPosts({x, x + 0.35f}, 0.45f, tunnel);
            break;
        case Core::ObstacleKind::Low:
        default:
            TrackMesh::AddBox(_main, along, {ground + o.Bottom, ground + o.Top}, {-h, h}, ToColor32(_colors.Obstacle),
                              ToColor32(_colors.ObstacleTop));
            addPosts({middle - 0.12f, middle + 0.12f}, 0.3f, post);
        }
    }
}

void TrackView::ShowTrack()
{
    MeshData& data = _mesh->Edit();
    data.Positions = std::move(_main.Positions); // megabytes, which nobody needs twice
    data.Colors = std::move(_main.Colors);
    SetTrackTriangles(data);
    data.RecalculateNormals();
    Owner().GetOrAdd<MeshRenderer>().Mesh = _mesh;
}

// What has a material of its own is a submesh of its own.
void TrackView::SetTrackTriangles(MeshData& data)
{
    auto& renderer = Owner().GetOrAdd<MeshRenderer>();
    renderer.SetMaterial(renderer.GetMaterial());
    data.Submeshes.clear();
    data.Submeshes.push_back(std::move(_main.Triangles));
    const auto add = [&](std::vector<std::uint32_t>& triangles, const MaterialPtr& material)
    {
        if (!material || triangles.empty())
            return;
        data.Submeshes.push_back(std::move(triangles));
        renderer.Materials.push_back(material);
    };
    add(_lipTriangles, _surface.Lip);
    add(_waterTriangles, _surface.Water);
    add(_paintTriangles, _surface.Sign);
}

// ---- The race

void TrackView::SetRaceTick(std::int32_t tick)
{
    _tick = tick;
    if (Props)
        Props->SetRaceTick(tick);
}

void TrackView::SetRouteState(const Core::TrackQuery& query, const Core::RunnerState* player, std::int32_t tick)
{
    UpdateKisState(query, tick);
    PoseGates(query, tick);
    PoseLamps(player);
}

void TrackView::PoseGates(const Core::TrackQuery& query, std::int32_t tick)
{
    for (const RouteObjects::Rubble& rubble : _routes.Rubbles)
    {
        const bool isOpen = query.IsGateOpen(rubble.Gate, tick);
        float& standing = _gateAnim[static_cast<std::size_t>(rubble.Gate)];
        standing = MoveTowards(standing, isOpen ? 0.0f : 1.0f,
                               1 / ((isOpen ? GateCrumbleSeconds : GateRebuildSeconds) * StepsPerSecond));
        // Its mesh lies where it is on the course, so it is held at its base.
        const Vec3 scale{1 + 0.4f * (1 - standing), std::max(standing, 0.02f), 1};
        if (rubble.Shown)
            rubble.Shown->SetLocal(rubble.Base - scale * rubble.Base, {}, scale);
    }
}

void TrackView::PoseLamps(const Core::RunnerState* player)
{
    static const PropertyId baseColor = "_BaseColor";
    static constexpr Color go{0.36f, 0.86f, 0.42f}, stop{0.95f, 0.33f, 0.3f};
    constexpr float LastChance = 16; // metres before the deck
    for (const RouteObjects::Lamp& lamp : _routes.Lamps)
    {
        const Core::LedgeSpan& deck = lamp.Deck;
        const bool counts = player && deck.ForkStart < player->X && player->X < deck.Start - LastChance;
        const Color color = !counts ? LampIdle() : player->Speed >= deck.RequiredSpeed ? go : stop;
        if (lamp.Shown && lamp.Shown->Properties.GetColor(baseColor) != color)
            lamp.Shown->Properties.Set(baseColor, color);
    }
}

void TrackView::SetBridgeCollapsed(int bridge)
{
    const auto index = static_cast<std::size_t>(bridge);
    if (bridge >= 0 && index < _decks.size() && _decks[index].DropStart < 0)
        _decks[index].DropStart = Clock::Frame().Game;
}

void TrackView::Frame()
{
    UpdateWaves();
    for (std::size_t i = 0; i < _decks.size(); ++i)
        if (_decks[i].DropStart >= 0 && _decks[i].Shown && _decks[i].Shown->IsActive())
            PoseDrop(i, static_cast<float>(Clock::Frame().Game - _decks[i].DropStart) / DeckDropSeconds);
}

void TrackView::PoseCollapsesAt(const Core::TrackQuery& query, std::int32_t tick)
{
    const std::size_t count = std::min(_decks.size(), query.Bridges().size());
    for (std::size_t i = 0; i < count; ++i)
        if (const int bridge = static_cast<int>(i); _decks[i].Shown && query.IsBridgeCollapsed(bridge))
        {
            const float seconds = static_cast<float>(tick - query.BridgeCollapseTick(bridge)) / StepsPerSecond;
            _decks[i].DropStart = std::max(0.0, Clock::Frame().Game - static_cast<double>(seconds));
            PoseDrop(i, seconds / DeckDropSeconds);
        }
}

// It tips about its start and falls, faster and faster.
void TrackView::PoseDrop(std::size_t deck, float t)
{
    Object& shown = *_decks[deck].Shown;
    if (t >= 1)
        return shown.SetActive(false);
    const Vec3 pivot = _decks[deck].Pivot;
    const auto turn = Quaternion::AngleAxis(-DeckDropTiltDeg * t * t, Vec3::Forward());
    shown.SetLocal(pivot - turn * pivot - Vec3{0, DeckDropDistance * t * t, 0}, turn);
}

void TrackView::ClearDecks()
{
    for (Deck& deck : _decks)
        Kill(deck.Shown);
    _decks.clear();
    for (Ref<Object>& object : _routes.All)
        Kill(object);
    _routes = {};
}

MaterialPtr TrackView::LedgeMaterial()
{
    if (!_ledgeMaterial && _surface.Rock)
    {
        _ledgeMaterial = _surface.Rock->Copy("Toon_Obsidian");
        _ledgeMaterial->Set("_VertexColorStrength", 0.9f);
    }
    return _ledgeMaterial ? _ledgeMaterial : PropsMaterial ? PropsMaterial : _surface.Rock;
}
}
