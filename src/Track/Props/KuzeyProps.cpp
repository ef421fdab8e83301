/*
 * Puts up and moves what a winter course shows beside its runners: ploughs with their snow clouds,
 * fences, gust spray and streaks of headwind. Build walks the profile and appends whatever has to
 * move to the lists; Pose then runs through those lists and sets places, visibility and spray
 * rates from the view's ticks and clocks. Fences and convoy stops are placed once and join no
 * list. Since Build only appends, Clear has to come before another Build, and Pose needs the
 * profile that Build was given, because streaks keep an index into its lanes.
 */
#include "Track/Props/KuzeyProps.h"

#include "Base/Numbers.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Props/SteamFx.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Props/Veil.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track
{
namespace
{
// The ploughs are modelled larger than they drive. From their origin:
constexpr float PloughScale = 0.72f;
constexpr float PloughRear = 4.49f * PloughScale;
constexpr float PloughBlade = 6.08f * PloughScale;
// In metres at the driven size, because the steam hangs on the plough object itself and only the
// body below it is scaled.
constexpr Vec3 PloughFunnel{3.7776f, 0.2f, -0.6f};
constexpr float PloughHeight = 2.7f;
constexpr Vec3 PloughFront{0.57f, 0, -1}; // its middle, between its side and the runners
constexpr Color32 PloughSnow{208, 218, 244, 255};
// Rise over run, so about 32 degrees at the steepest.
constexpr float PloughMaxSlope = 0.62f;
// Across the course: behind the runners, and aside where they join and leave it.
constexpr float PloughLaneZ = 3.05f;
constexpr float PloughDepotZ = 5.2f;
constexpr float PloughDepotRun = 8;
constexpr float PloughExitZ = 5.8f;
constexpr float PloughExitRun = 10;

constexpr float FenceModule = 9.2f; // metres long
constexpr float FenceZ = 3.6f;
constexpr float FenceZScale = 0.7f;
constexpr float FenceRampClear = 12; // at both ends of a plateau
constexpr float FenceShortest = 3;

constexpr float HeadwindSpeed = 15;
constexpr int HeadwindStreaks = 14;
}

void KuzeyProps::Build(const Core::TrackProfile& profile)
{
    const BiomeProfile& look = _view.Look();
    if (look.Props->PloughPrefab && !profile.Ploughs().empty())
    {
        // One mesh serves the clouds of all ploughs. It is as long as a plough, about 7.6 m, and 2
        // m more.
        const MeshPtr snow = Veil::Cloud(look, PloughRear + PloughBlade + 2, PloughHeight, PloughSnow);
        for (std::size_t i = 0; i < profile.Ploughs().size(); ++i)
            BuildPlough(static_cast<int>(i), profile.Ploughs()[i], profile, snow);
    }
    const Core::PloughSpan* last = nullptr;
    for (const Core::PloughSpan& span : profile.Ploughs())
    {
        // Spans of one convoy share their start, and they have to follow each other in the profile
        // for this to place one gate and one layby per convoy.
        if (!last || last->Start != span.Start) // the first of a convoy
            BuildConvoyStops(span, profile);
        last = &span;
    }
    for (std::size_t i = 0; i < profile.Ledges().size(); ++i)
        if (profile.Ledges()[i].Kind == Core::DeckKind::Plateau)
            BuildFences(static_cast<int>(i), profile.Ledges()[i], profile);
    for (std::size_t i = 0; i < profile.CrossWinds().size(); ++i)
        BuildGustSpray(static_cast<int>(i), profile.CrossWinds()[i], profile);
    BuildHeadwind(profile);
}

bool KuzeyProps::BuildHazard(int index, const Core::HazardSpan& span, const Core::TrackProfile& profile)
{
    const BiomeProfile& look = _view.Look();
    if (span.Kind == Core::HazardKind::Avalanche)
        return look.Props->SnowballCornice && BuildSnowball(index, span, profile);
    // A drip is built whatever the look offers, while other icicles need a wall or a ledge to hang
    // from. False hands the hazard back to the caller.
    const bool isDrip = profile.IsIceDrip(index);
    return span.Kind == Core::HazardKind::Icicle && (isDrip || look.Props->IcicleSource || look.Props->IcicleLedge) &&
           BuildIceHang(index, span, profile, isDrip);
}

void KuzeyProps::Pose(const Core::TrackProfile& profile)
{
    for (const Plough& plough : _ploughs)
        PosePlough(plough, profile);
    for (const Gust& gust : _gusts)
        if (gust.Spray)
            gust.Spray->Settings.Rate = SprayRate(gust.Span.Until(_view.Tick()));
    const float sway = TrackPropsView::SwayTime();
    for (const IceHang& hang : _iceHangs)
        PoseIceHang(hang, sway);
    for (const Snowball& snowball : _snowballs)
        PoseSnowball(snowball);
    for (const Streak& streak : _headwind)
        PoseStreak(streak, profile, Clock::Frame().Game);
}

void KuzeyProps::Clear()
{
    _ploughs.clear();
    _gusts.clear();
    _headwind.clear();
    _snowballs.clear();
    _iceHangs.clear();
}

// ---- Snow ploughs

void KuzeyProps::BuildPlough(int index, const Core::PloughSpan& span, const Core::TrackProfile& profile,
                             const MeshPtr& snow)
{
    Object& plough = _view.AddOwned("Plough_" + std::to_string(index), {});
    Object& body = _view.Look().Props->PloughPrefab->Place(plough);
    body.Name = "Body";
    body.SetLocalScale(PloughScale);
    if (const MaterialPtr& exhaust = _view.Look().Materials->SteamMaterial)
        SteamFx::Add(plough, PloughFunnel, exhaust,
                     {.Height = 2.4f,
                      .FootRadius = 0.35f,
                      .PuffRadius = 1.1f,
                      .Drift = -1.4f,
                      .Density = 1.3f,
                      .Seed = 17 * index + 311});
    // The entry has to be in the list before the loop, which fills in its two clouds through
    // back().
    _ploughs.push_back({&plough, span});
    for (std::size_t i = 0; i < 2; ++i)
    {
        constexpr float Drives = 3; // metres in the cloud; it may come nearer on them
        const float rear = (i == 0 ? span.Start : span.End) - Core::PloughSpan::Length;
        // The plough still moves sideways while the cloud hides it. Its place is therefore also
        // taken 3 m further into the run, after the start or before the end, and the cloud takes
        // the smaller Z of the two, the one nearer to the runners.
        const float seen = i == 0 ? rear + Drives : rear - Drives;
        Stand stand = StandOf(span, rear, profile);
        stand.Position.Z = std::min(stand.Position.Z, StandOf(span, seen, profile).Position.Z);
        Object& veil = _view.AddOwned("PloughSnow", stand.Position + PloughFront);
        veil.SetLocalRotation(stand.Turn);
        Veil::Add(veil, snow);
        _ploughs.back().Snow[i] = &veil;
    }
}

// Finds place and tilt from the rear's position alone, without any state, so BuildPlough can ask
// for places the plough has yet to reach and PosePlough gets the same answers later.
KuzeyProps::Stand KuzeyProps::StandOf(const Core::PloughSpan& span, float rear, const Core::TrackProfile& profile)
{
    const float front = rear + PloughRear + PloughBlade;
    float lowest = profile.HeightAt(rear);
    float highest = lowest;
    // Samples the ground each metre, from 2 m behind the plough to 2 m ahead of it, so that it
    // begins to change lanes before it meets a slope.
    for (float x = rear - 2; x <= front + 2; x += 1)
    {
        lowest = std::min(lowest, profile.HeightAt(x));
        highest = std::max(highest, profile.HeightAt(x));
    }
    // Only level ground goes on beside the course; elsewhere it keeps to its lane.
    const float level = Clamp01(1 - (highest - lowest - 0.2f) / 0.4f);
    // With its front at the span's start it stands at depth 5.2, 4 m on at 4.125, and after 8 m in
    // its lane at 3.05.
    const float joining = Lerp(PloughDepotZ, PloughLaneZ, SmoothStep((front - span.Start) / PloughDepotRun));
    // Starts from the joining depth, so a span too short for both moves still gives one smooth
    // path. Over the last 10 m it goes out to 5.8.
    const float leaving = Lerp(PloughExitZ, joining, SmoothStep((span.End - front) / PloughExitRun));

    const float back = rear + 1.2f;
    const float axle = front - 1.6f;
    const float backY = profile.HeightAt(back);
    const float axleY = profile.HeightAt(axle);
    // Measured between two points of contact, 1.2 m from the rear and 1.6 m from the front.
    const float slope = std::clamp((axleY - backY) / std::max(axle - back, 1.0f), -PloughMaxSlope, PloughMaxSlope);
    const float x = rear + PloughRear;
    // Both lines meet at the origin unless the slope was clamped; then the higher one keeps the
    // plough out of the ground. With the back at 0 m and the axle at 4 m the slope is cut from
    // 0.83 to 0.62, the lines give 1.26 and 2.28 m, and 2.28 is used.
    const float y = std::max(backY + (x - back) * slope, axleY - (axle - x) * slope) + 0.02f;
    return {{x, y, Lerp(PloughLaneZ, leaving, level)},
            Quaternion::AngleAxis(std::atan(slope) * Degrees, Vec3::Forward())};
}

void KuzeyProps::PosePlough(const Plough& plough, const Core::TrackProfile& profile) const
{
    if (!plough.Shown)
        return;
    const Core::PloughSpan& span = plough.Span;
    // Alpha is added to the previous tick's phase instead of blending two phases, which would run
    // backwards where the cycle wraps. The clouds are posed before the test for presence, so they
    // go on while the plough itself is hidden.
    const float driven = static_cast<float>(span.Local(_view.PrevTick())) + _view.Alpha();
    Veil::Pose(*plough.Snow[0], driven, span.PeriodTicks);
    // Counted from the end of the run, so it is negative until the plough has arrived there.
    Veil::Pose(*plough.Snow[1], driven - static_cast<float>(span.RunTicks()), span.PeriodTicks);

    // At the wrapped start of its cycle it would be seen for a single frame.
    const bool isPresent = span.Present(_view.Tick()) && span.Present(_view.PrevTick());
    TrackPropsView::Show(*plough.Shown, isPresent);
    if (!isPresent)
        return;
    const float rear = _view.TickLerp(span.RearAt(_view.PrevTick()), span.RearAt(_view.Tick()));
    const auto [position, turn] = StandOf(span, rear, profile);
    plough.Shown->SetLocalPosition(position);
    plough.Shown->SetLocalRotation(turn);
}

// ---- Where the convoy gathers and ends, and the fences of its plateau

void KuzeyProps::BuildConvoyStops(const Core::PloughSpan& span, const Core::TrackProfile& profile)
{
    const auto place = [&](const TemplatePtr& what, const char* name, float x, float depth)
    {
        if (what)
            _view.Place(*what, name, x, 0).SetLocalPosition({x, profile.HeightAt(x), depth});
    };
    place(_view.Look().Props->ConvoyGatePrefab, "ConvoyGate", span.Start + 1.5f, 6.3f);
    place(_view.Look().Props->LaybyPrefab, "ConvoyLayby",
          TrackPropsView::ClearOfBoxes(profile, span.End + 3.5f, span.End, span.End + 10), 6.2f);
}

// Everywhere but where gusts blow.
void KuzeyProps::BuildFences(int index, const Core::LedgeSpan& plateau, const Core::TrackProfile& profile)
{
    const auto& gusts = profile.CrossWinds();
    const float last = plateau.End - FenceRampClear;
    // Sweeps along the plateau and fences each gap up to the next gust, which needs the gusts in
    // order of their start. On a plateau from 100 to 200 with a gust from 140 to 160, fences stand
    // from 112 to 140 and from 160 to 188.
    float from = plateau.Start + FenceRampClear;
    for (std::size_t k = 0; k <= gusts.size(); ++k)
    {
        const bool isLast = k == gusts.size();
        if (!isLast && (gusts[k].End < plateau.Start || gusts[k].Start > plateau.End))
            continue;
        // A gust that begins before `from`, or reaches past the end, leaves a gap of negative
        // length, which FenceRun drops.
        FenceRun(10 * index + static_cast<int>(k), from, isLast ? last : std::min(last, gusts[k].Start), plateau.TopY);
        if (!isLast)
            from = std::max(from, gusts[k].End);
    }
}

void KuzeyProps::FenceRun(int run, float from, float to, float deckY)
{
    const TemplatePtr& fence = _view.Look().Props->SnowFencePrefab;
    if (!fence || to - from < FenceShortest)
        return;
    // Whole modules are stretched to fill the run: 20 m gives 2 of 10 m, each scaled by 1.087. A
    // run of 3 m would round to none, hence the minimum of one.
    const int modules = std::max(RoundHalfEvenToInt((to - from) / FenceModule), 1);
    const float length = (to - from) / static_cast<float>(modules);
    for (int k = 0; k < modules; ++k)
    {
        // The middle of the module, which is scaled evenly to both sides.
        const float x = from + (static_cast<float>(k) + 0.5f) * length;
        Object& module = _view.Place(*fence, "SnowFence_" + std::to_string(run) + "_" + std::to_string(k), x, 0);
        module.SetLocal({x, deckY - 0.05f, FenceZ}, {}, {length / FenceModule, 1, FenceZScale});
    }
}

// ---- Wind: gusts blow snow across the course, the headwind rushes along it

float KuzeyProps::SprayRate(std::int32_t until)
{
    constexpr std::int32_t Ahead = 60;
    if (until == 0)
        return 95;
    // Rises from 8 at 60 ticks ahead over 23 at 30 ticks to nearly 38 just before the gust, then
    // jumps to 95 as it blows.
    return until > Ahead ? 0 : 8 + 30 * (1 - static_cast<float>(until) / Ahead);
}

void KuzeyProps::BuildGustSpray(int index, const Core::WaveSpan& span, const Core::TrackProfile& profile)
{
    const MaterialPtr& puffs = _view.Look().Materials->SteamMaterial;
    if (!puffs)
        return;
    const float middle = (span.Start + span.End) / 2;
    float y = span.OnDeck ? span.DeckY : profile.HeightAt(middle);
    // A plateau over the gust's middle overrides both the deck and the ground, or the spray would
    // start at the wrong level.
    for (const Core::LedgeSpan& ledge : profile.Ledges())
        if (ledge.Kind == Core::DeckKind::Plateau && ledge.Start <= middle && middle <= ledge.End)
            y = ledge.TopY;

    Object& gust = _view.AddOwned("GustSpray_" + std::to_string(index), {middle, y + 0.3f, 2.6f});
    auto& spray = gust.Add<ParticleSystem>(puffs);
    spray.CastsShadows = spray.ReceivesShadows = false;
    spray.Settings = {
        .Duration = 2,
        .Lifetime = {0.7f, 1.1f},
        .Speed = 0,
        .Size = {0.6f, 1.3f},
        .Rotation = {0, 360},
        .From = {0.74f, 0.82f, 0.94f, 0.75f},
        .To = {0.86f, 0.91f, 0.98f, 1},
        .Capacity = 160,
        .Seed = static_cast<std::uint32_t>(31 * index + 977),
        .Shape = {.Is = ParticleShape::Kind::Box,
                  .Size = {span.End - span.Start, 1.4f, 0.4f},
                  .Position = {0, 0.6f, 0},
                  .Rotation = {}},
        .DriftX = {.Times = {-3.5f, -1.5f}},
        .DriftY = {.Times = {-0.2f, 0.6f}},
        .DriftZ = {.Times = {-8, -5.5f}},
        .SizeOver = Curve::Linear(0.6f, 1.4f),
        .ColorOver = Gradient({}, {{0, 0}, {0.15f, 0.85f}, {0.6f, 0.6f}, {1, 0}}),
        .TilesX = 2,
        .TilesY = 2,
    };
    _gusts.push_back({&spray, span});
}

void KuzeyProps::BuildHeadwind(const Core::TrackProfile& profile)
{
    if (profile.ConvoyLanes().empty())
        return;
    const MeshPtr mesh = WindStreakMesh();
    const MaterialPtr air = Material::Find("course/Gust");
    for (std::size_t lane = 0; lane < profile.ConvoyLanes().size(); ++lane)
        for (int i = 0; i < HeadwindStreaks; ++i)
        {
            Object& streak = _view.AddOwned("Headwind_" + std::to_string(lane) + "_" + std::to_string(i), {});
            AddMesh(streak, "Streak", mesh, air, false);
            const auto n = static_cast<float>(i);
            // Multiples of three different fractions scatter the streaks without random numbers,
            // the same on each build. Positions along the lane begin 0, 0.618, 0.236; heights stay
            // within 0.35 to 2.25 m and depths within -1.9 to 1.7.
            _headwind.push_back({&streak, lane, Fraction(0.618f * n), Fraction(0.37f * n) * 1.9f + 0.35f,
                                 Fraction(0.71f * n) * 3.6f - 1.9f});
        }
}

void KuzeyProps::PoseStreak(const Streak& streak, const Core::TrackProfile& profile, double time) const
{
    if (!streak.Shown)
        return;
    const Core::IceSpan& lane = profile.ConvoyLanes()[streak.Lane];
    const float length = lane.End - lane.Start;
    const auto blown =
        static_cast<float>(std::fmod(double{HeadwindSpeed} * time + double{length * streak.Along}, double{length}));
    const float x = lane.End - blown;
    // Behind a plough it is calm.
    const bool isVisible =
        !profile.InPloughDraft(x, _view.Tick()) && !profile.InPloughDraft(x + WindStreakLength, _view.Tick());
    TrackPropsView::Show(*streak.Shown, isVisible);
    if (isVisible)
        streak.Shown->SetLocalPosition({x, profile.HeightAt(x) + streak.Height, streak.Depth});
}
}
