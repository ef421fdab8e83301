/*
 * Builds and moves the water on the course. BuildWaves clears the old slabs, then sends permanent
 * spans to BuildHarborWater and the others to BuildWave, which stores its objects in _waveSlabs.
 * UpdateWaves raises and lowers those slabs from the wave's level at _tick. Permanent water is not
 * in that list, so it stays where it was put.
 */
#include "Track/Course/TrackView.h"

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Engine/Clock.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Routes/Pond.h"
#include "Track/Routes/Quays.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr float WaveHidden = -0.95f; // below its base while the water is out
constexpr float WaveRaised = 0.32f;
constexpr float DeckWaveRaised = 0.10f;
constexpr float WaveThickness = 0.6f;
constexpr float CrestHeight = 0.5f;
constexpr float Surge = 1.6f; // metres along the course as it comes in

// The crest from its back over the lip into the tube, from where it starts; heights are parts of CrestHeight.
constexpr std::array<Vec2, 11> CrestProfile = {{{1.5f, 0},
                                                {1.5f, 0.12f},
                                                {1.275f, 0.42f},
                                                {0.93f, 0.78f},
                                                {0.57f, 0.97f},
                                                {0.21f, 1},
                                                {-0.09f, 0.9f},
                                                {-0.21f, 0.68f},
                                                {-0.12f, 0.45f},
                                                {0.09f, 0.26f},
                                                {0.03f, 0}}};
// The foam on the lip. It follows points of the crest's own outline and returns a little outside
// them, so the two shapes meet without a gap.
constexpr std::array<Vec2, 8> CapProfile = {{{0.75f, 0.9f},
                                             {0.21f, 1},
                                             {-0.09f, 0.9f},
                                             {-0.21f, 0.68f},
                                             {-0.315f, 0.7f},
                                             {-0.195f, 0.96f},
                                             {0.21f, 1.07f},
                                             {0.78f, 0.98f}}};

// Moves an outline to its place along the course and turns the height shares into metres: a share
// of 0.9 becomes 0.45.
template <std::size_t Count>
std::array<Vec2, Count> At(const std::array<Vec2, Count>& profile, float x)
{
    std::array<Vec2, Count> placed;
    std::ranges::transform(profile, placed.begin(), [x](Vec2 p) { return Vec2{x + p.X, p.Y * CrestHeight}; });
    return placed;
}

struct Across
{
    float Half;
    float Middle;
    [[nodiscard]] Extent Whole() const { return {Middle - Half, Middle + Half}; }
};
// On the ground a wave nearly fills the width, centred on the course. On a deck it covers the far
// side: with h = 2 it runs from -0.3 to 2.3, so Half is 1.3 and Middle is 1.
Across AcrossOf(const Core::WaveSpan& wave, float h)
{
    const float front = wave.OnDeck ? 0.1f - 0.2f * h : -0.97f * h;
    const float back = wave.OnDeck ? h + 0.3f : 0.97f * h;
    return {(back - front) / 2, (back + front) / 2};
}

// The polygon is extruded about the centre line, so the new vertices are then shifted to the
// wave's middle. Counting from `first` leaves earlier ones in the list alone.
void Extrude(MeshLists& to, std::span<const Vec2> outline, float half, float middle,
             const TrackMesh::PaintCorner& paint)
{
    const std::size_t first = to.Positions.size();
    TrackMesh::ExtrudePolygon(to, outline, half, paint);
    for (std::size_t i = first; i < to.Positions.size(); ++i)
        to.Positions[i].Z += middle;
}

MeshLists Crest(const Core::WaveSpan& wave, Across across, const TrackColors& colors)
{
    const Color32 sea = ToColor32(colors.Water), foam = ToColor32(colors.WaterFoam);
    const Color32 deep = Darken(sea, 0.28f), lip = Mix(sea, foam, 0.5f), tube = Darken(sea, 0.45f);
    const float start = wave.Start - 0.6f;
    MeshLists crest;
    Extrude(crest, At(CrestProfile, start), across.Half, across.Middle,
            [&](int k, float, float y)
            {
                // k is the place in CrestProfile, so these numbers must change along with that
                // table. The rest shades from deep at the foot to the plain sea colour at about
                // 0.38 metres.
                const bool isLip = k == 5 || k == 6, isTube = k == 8 || k == 9;
                return isLip ? lip : isTube ? tube : Mix(deep, sea, 1.3f * y / CrestHeight);
            });
    // Slightly wider than the crest on both sides, so the foam also covers the edges of its ends.
    Extrude(crest, At(CapProfile, start), across.Half + 0.04f, across.Middle, [&](int, float, float) { return foam; });
    TrackMesh::AddBox(crest, {wave.Start - Surge, start}, {-0.02f, 0.1f}, across.Whole(), foam);
    return crest;
}

// On the ground it thins out over wet sand.
MeshLists Body(const Core::WaveSpan& wave, Across across, const TrackColors& colors)
{
    const Color32 water = ToColor32(colors.Water);
    const float start = wave.Start - 0.6f, end = wave.End + 0.6f;
    MeshLists body;
    if (wave.OnDeck)
    {
        TrackMesh::AddBox(body, {start, end}, {-0.15f, 0}, across.Whole(), water);
        return body;
    }
    // The top falls from 0 at the front to -0.3 at the far end. Raised by 0.32, that end lies 2 cm
    // above the wave's base.
    const std::array<Vec2, 4> wedge = {
        {{start, -WaveThickness}, {end, -WaveThickness}, {end, -WaveThickness / 2}, {start, 0}}};
    const Color32 sand = Mix(water, ToColor32(colors.Top), 0.85f);
    Extrude(body, wedge, across.Half, across.Middle,
            [&](int, float x, float)
            {
                // The lower bound of 1 keeps a very short wave from dividing by zero. Halfway
                // along, the power turns 0.5 into about 0.38, so the water keeps its colour longer
                // before turning to sand.
                const float along = Clamp01((x - wave.Start) / std::max(wave.End - wave.Start, 1.0f));
                return Mix(water, sand, std::pow(along, 1.4f));
            });
    return body;
}
}

void TrackView::BuildWaves(const Profile& profile)
{
    // Has to come first: BuildWave appends to _waveSlabs, and old slabs would otherwise stay on
    // and keep moving.
    ClearWaves();
    for (std::size_t i = 0; i < profile.Waves().size(); ++i)
    {
        const Core::WaveSpan& wave = profile.Waves()[i];
        const int index = static_cast<int>(i);
        // A wave on the ground takes its base from the middle of its span, one on a deck from the
        // deck.
        const float base = wave.OnDeck ? wave.DeckY : profile.HeightAt((wave.Start + wave.End) / 2);
        if (wave.Permanent())
            BuildHarborWater(index, wave, base, HarborVisualEnd(profile, index));
        else
            BuildWave(index, wave, base);
    }
}

void TrackView::BuildWave(int index, const Core::WaveSpan& wave, float groundY)
{
    const Across across = AcrossOf(wave, HalfWidth());
    Object& slab = AddShown("Wave_" + std::to_string(index), Crest(wave, across, _colors), nullptr);
    // A child of the crest, so that moving the slab in UpdateWaves takes the body with it.
    Object& body = slab.AddChild("Body");
    body.Add<MeshRenderer>(Body(wave, across, _colors).ToMesh("WaveBody"),
                           WaterMaterial ? WaterMaterial : OwnMaterial());
    for (Object* part : {&slab, &body})
        part->Get<MeshRenderer>()->CastsShadows = false;
    // Starts out of sight below the base, as it would be at level 0.
    slab.SetLocalPosition({0, groundY + WaveHidden, 0});
    _waveSlabs.push_back({&slab, wave, groundY});
}

// Water or lava that never goes.
void TrackView::BuildHarborWater(int index, const Core::WaveSpan& wave, float groundY, float end)
{
    const MaterialPtr& fresh =
        _look->Materials->FreshWaterMaterial ? _look->Materials->FreshWaterMaterial : WaterMaterial;
    const std::string name = "Harbor_" + std::to_string(index);
    // Ponds have their own painted sheet and end here. Lava and water on a deck skip the question.
    if (const RouteSite site = Site(); !wave.Lava && !wave.OnDeck && IsPondAt(site, wave.Start))
    {
        Spawn(name, PaintPond(site, {wave.Start, wave.End}, index), fresh).Get<MeshRenderer>()->CastsShadows = false;
        return;
    }
    constexpr float Ashore = 0.6f; // beyond both ends
    constexpr float Behind = 2.5f; // the course
    const Extent along{wave.Start - Ashore, end + Ashore};
    const Extent across{Quays::BasinFrontZ(HalfWidth()), 0.97f * HalfWidth() + Behind};
    const bool isShallow = _look->Course->HarborShallow;
    const Color32 color = wave.Lava ? Color32{255, 255, 255, 255} : ToColor32(_colors.Water); // lava has its own
    MeshLists water;
    // Shallow water is one flat face; elsewhere a box 0.6 deep also shows its sides.
    if (isShallow)
        TrackMesh::Face(water, {along.From, 0, across.From}, {along.From, 0, across.To}, {along.To, 0, across.To},
                        {along.To, 0, across.From}, color);
    else
        TrackMesh::AddBox(water, along, {-0.6f, 0}, across, color);
    Object& shown = Spawn(name, water, wave.Lava ? LavaRiverMaterial() : fresh);
    shown.SetLocalPosition({0, groundY + Quays::BasinDepth(*_look), 0});
    shown.Get<MeshRenderer>()->CastsShadows = false;
}

// To the eye the water of two basins is one where a boat floats between them.
float TrackView::HarborVisualEnd(const Profile& profile, int wave)
{
    constexpr float LargestGap = 17.2f;
    const auto& waves = profile.Waves();
    const auto index = static_cast<std::size_t>(wave);
    const float end = waves[index].End;
    // Tested before reading the next wave, which the last one does not have.
    if (waves[index].Lava || index + 1 == waves.size())
        return end;
    const Core::WaveSpan& next = waves[index + 1];
    const bool isBridged =
        std::ranges::any_of(profile.Ferries(), [&](const Core::FerrySpan& boat)
                            { return boat.Bob > 0 && boat.Start <= next.Start && next.Start <= boat.End; });
    return next.Permanent() && !next.Lava && !next.OnDeck && next.Start - end <= LargestGap && isBridged ? next.Start
                                                                                                         : end;
}

void TrackView::ClearWaves()
{
    // Destroying a slab takes its body along, and the list is emptied so that UpdateWaves finds
    // nothing stale.
    for (WaveSlab& slab : _waveSlabs)
        Kill(slab.Shown);
    _waveSlabs.clear();
}

void TrackView::UpdateWaves()
{
    const double now = Clock::Frame().Game;
    for (std::size_t i = 0; i < _waveSlabs.size(); ++i)
    {
        const WaveSlab& slab = _waveSlabs[i];
        if (!slab.Shown)
            continue;
        // The level follows the course's tick, while the bobbing follows the frame clock and
        // serves the eye alone.
        const float level = slab.Span.Level(_tick);
        const float s = SmoothStep(level);
        const float rise = (slab.Span.OnDeck ? DeckWaveRaised : WaveRaised) - WaveHidden;
        // The index shifts the phase, so that neighbouring waves do not bob together.
        const auto bob = static_cast<float>(std::sin(6 * now + static_cast<double>(i)));
        // Surge, rise and bobbing all grow with s. At s = 0.5 a ground wave is 0.8 along and at
        // -0.95 + 0.635 = -0.315, give or take 1.5 cm; at s = 0 it rests hidden and still.
        slab.Shown->SetLocalPosition({Surge * s, slab.GroundY + WaveHidden + rise * s + s * 0.03f * bob, 0});
    }
}

// A flowing copy of the water material, kept until its source or the look's crust changes. Without
// a water material the course's own is used.
MaterialPtr TrackView::LavaRiverMaterial()
{
    if (!WaterMaterial)
        return OwnMaterial();
    const float own = _look->Course->LavaRiverCrust;
    const float crust = own > 0 ? own : 0.82f;
    // Another crust may come with another scale, so both tell copies apart.
    if (_lavaRiver && _lavaRiverSource == WaterMaterial && _lavaRiverCrust == own)
        return _lavaRiver;
    _lavaRiver = WaterMaterial->Copy(WaterMaterial->Name + "_River");
    _lavaRiver->Set("_FlowDir", Vec4{1, 0, 0, 0});
    _lavaRiver->Set("_Speed", 0.55f);
    _lavaRiver->Set("_Scale", own > 0 ? 0.6f : 0.35f);
    _lavaRiver->Set("_CrustAmount", crust);
    _lavaRiver->Set("_Wave", 0.025f);
    _lavaRiver->Set("_WaveLen", 6.0f);
    if (own > 0)
        _lavaRiver->Set("_CrustEdge", 0.025f);
    _lavaRiverSource = WaterMaterial;
    // Keeps the look's value and not the crust in use. An unset 0 and a set 0.82 give the same
    // crust, but their scales are 0.35 and 0.6.
    _lavaRiverCrust = own;
    return _lavaRiver;
}
}
