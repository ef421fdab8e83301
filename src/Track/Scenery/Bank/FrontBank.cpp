#include "Track/Scenery/Bank/FrontBank.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/Alps/AlpsScenery.h"
#include "Track/Scenery/Bank/BankLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track
{
namespace
{
constexpr float ShoreReach = 7; // metres that the bank runs on into a lake
constexpr float ShoreRim = 6;   // metres before it that may be higher than the land there

std::size_t Entry(const std::vector<float>& table, float x)
{
    return static_cast<std::size_t>(
        std::clamp(RoundHalfEvenToInt(static_cast<double>(x)), 0, static_cast<int>(table.size()) - 1));
}
}

FrontBank::FrontBank(Scenery& s)
    : _s(s), _look(s.Look), _bridge(BridgeHump::Of(*s.Track, s.Look)), _rock(RockOf(s.Look)),
      _shade(s.Look.SnowSeat ? Color32{136, 134, 210, 255} : ToColor32(s.Look.Course->GrassLipDark)),
      _relief(ReliefOf(s.Look)), _groups(MeasureGroups(s.Track->Length()))
{
    constexpr int Window = 25;    // metres to each side whose lowest edge counts
    constexpr float Below = 0.6f; // it
    const int last = CeilToInt(s.Track->Length());
    for (int x = 0; x <= last; ++x)
        _lip.push_back(MeasureLip(static_cast<float>(x)));
    for (int x = 0; x <= last; ++x)
        _floor.push_back(
            *std::min_element(_lip.begin() + std::max(0, x - Window), _lip.begin() + std::min(last, x + Window) + 1) -
            Below);
    for (int x = 0; x <= last; ++x)
        _views.push_back(RaceEye::For(static_cast<float>(x), [this](float at) { return EdgeAt(at); }).Y);
    if (_look.Waters->FrontLake)
        _lakes = FrontWater::LakesOf(s);
    MeasureEnds();
}

bool FrontBank::IsCoast() const
{
    return _look.Waters->ShoreBreak && !_lakes.empty();
}

// In a tunnel that of its floor, not of the hill above.
float FrontBank::EdgeAt(float x) const
{
    float y = _s.CourseHeight(std::clamp(x, 0.0f, _s.Track->Length()));
    for (const Core::LedgeSpan& deck : _s.Track->Ledges())
        if (deck.Enclosed() && deck.Start <= x && x <= deck.End)
            y = std::min(y, deck.TopY);
    return y;
}

// Follows every slope, but begins to fall before a step does.
float FrontBank::MeasureLip(float x) const
{
    constexpr float Steepest = 1.2f; // of the slopes that runners climb
    float lip = EdgeAt(x);
    for (const float by : {-1.0f, -0.5f, 0.5f, 1.0f})
        lip = std::min(lip, EdgeAt(x + by) + Steepest * std::abs(by));
    return lip;
}

void FrontBank::MeasureEnds()
{
    constexpr float Slope = 5; // metres
    const int last = CeilToInt(_s.Track->Length()) + After;
    for (int x = -Before; x <= last; ++x)
        _whole.push_back(IsOpen(static_cast<float>(x)) ? 0.0f : 1.0f);
    const auto flatten = [](float& here, float beside) { here = std::min(here, beside + 1 / Slope); };
    for (std::size_t i = 1; i < _whole.size(); ++i)
        flatten(_whole[i], _whole[i - 1]);
    for (std::size_t i = _whole.size() - 1; i > 0; --i)
        flatten(_whole[i - 1], _whole[i]);
}

float FrontBank::WholeAt(float x) const
{
    return SmoothStep(_whole[Entry(_whole, x + static_cast<float>(Before))]);
}

void FrontBank::Build()
{
    MeshData ground, groups;
    AddGround(ground);
    if (IsCoast() && !_look.SnowSeat)
        AddTerraces(ground);
    else
        AddSteps(ground);
    AddGroups(groups);
    for (MeshData* const mesh : {&ground, &groups})
        if (!mesh->Positions.empty())
            _s.MakeMeshObject(mesh == &ground ? "ApronFront" : "ApronFrontGroups", std::move(*mesh));
    Strew();
}

float FrontBank::LipAt(float x) const
{
    return _lip[Entry(_lip, x)];
}
float FrontBank::FloorAt(float x) const
{
    return _floor[Entry(_floor, x)];
}
// Under all lines from the camera to the edge while a runner passes. Before the course falls the camera is low.
float FrontBank::HighestAt(float x, float z) const
{
    constexpr float Clear = 0.2f;
    constexpr int Behind = 10, Ahead = 1; // metres from the thing to the runner
    const float edge = std::min(LipAt(x), LipAt(x + 1));
    float camera = std::numeric_limits<float>::max();
    for (int by = -Behind; by <= Ahead; ++by)
        camera = std::min(camera, _views[Entry(_views, x + static_cast<float>(by))]);
    return RaceEye::LineAt(camera, edge, BackZ, z) - Clear;
}

// ---- Where there is none

bool FrontBank::OverLake(float x) const
{
    return std::ranges::any_of(_lakes,
                               [&](const FrontWater::Sheet& lake)
                               {
                                   const float from = HasShore(lake, lake.Along.From) ? ShoreReach : -0.5f,
                                               to = HasShore(lake, lake.Along.To) ? ShoreReach : -0.5f;
                                   return lake.Along.From + from <= x && x <= lake.Along.To - to;
                               });
}

// Whether the lake ends there, and doesn't run on beyond the course.
bool FrontBank::HasShore(const FrontWater::Sheet& lake, float end) const
{
    return lake.Level && end > 0 && end < _s.LevelLength;
}

bool FrontBank::IsOpen(float x) const
{
    const Core::TrackProfile& track = *_s.Track;
    const auto on = [&](float by) { return std::clamp(x + by, 0.0f, track.Length()); };
    for (const float by : {-1.2f, -0.6f, 0.0f, 0.6f, 1.2f})
        if (!track.HasGround(on(by)))
            return true;
    for (const float by : {-0.8f, 0.0f, 0.8f})
        if (track.BridgeIndexAt(on(by)) >= 0)
            return true;
    // Along a shore without bays one sees the rock below the course; only dunes run on before it.
    const auto& dunes = _look.Course->SandFaceSpans;
    const float part = Clamp01(x / track.Length());
    if (!FrontWater::HasBankShore(_look) && !dunes.empty() && !InSpans(dunes, part))
        return true;
    constexpr float Under = 6; // metres in which the bank sinks below ice, which has banks of its own, or at a cliff
    if (_look.Waters->FrontIce2From < _look.Waters->FrontIce2To &&
        _look.Waters->FrontIce2From * track.Length() + Under <= x && part <= _look.Waters->FrontIce2To)
        return true;
    constexpr float Foot = 9; // metres of bank under both ends of that bridge
    return _s.OnBridge(x) || OverLake(x) || WaterScenery::InCapeCliff(_s, x - Under) ||
           (_bridge.Contains(x - Foot) && _bridge.Contains(x + Foot));
}

// ---- Its shape

std::optional<FrontBank::Shore> FrontBank::ShoreAt(float x) const
{
    for (const FrontWater::Sheet& lake : _lakes)
        for (const auto& [end, in] :
             {std::pair{lake.Along.From, x - lake.Along.From}, {lake.Along.To, lake.Along.To - x}})
            if (HasShore(lake, end) && -ShoreRim < in && in < ShoreReach)
                return Shore{in, *lake.Level};
    return std::nullopt;
}

// It keeps the water in, where the course falls away beyond the lake, and runs down into it.
float FrontBank::ShoreHeight(float x, float z, float y, float top) const
{
    const auto shore = ShoreAt(x);
    if (!shore)
        return y;
    const float out = 2.9f * Clamp01((BackZ - z) / Depth);
    const float begins = 3.2f - out + (Noise(0.23f * x + 2.1f, 0.37f * z + 5.3f) - 0.5f) * 1.4f;
    const float rim = shore->Water + 0.18f;
    const float dry = std::max(y, Lerp(std::min(rim, top), y, SmoothStep(-shore->In / ShoreRim)));
    return Lerp(dry, shore->Water - 0.8f, SmoothStep((shore->In - begins) / 2.6f));
}

Vec3 FrontBank::PointAt(float x, float z) const
{
    constexpr float BelowLip = 0.2f;
    const float top = LipAt(x) - BelowLip;
    const float floor = std::min(FloorAt(x), top - 0.2f), height = top - floor;
    const float run = std::clamp(1.6f * height, 2.4f, 7.0f), share = 1 - SmoothStep((BackZ - z) / run);
    const float relief = (Noise(0.31f * x + 3.7f, 0.47f * z + 1.1f) - 0.5f) * 0.4f * share * (1 - share);
    // At a gap it sinks out of sight, or one would see that it is thin.
    const float y = Lerp(floor - 3, floor + height * share + relief, WholeAt(x));
    return {x, ShoreHeight(x, z, y, top), z};
}

// ---- Its colours

Color32 FrontBank::ShoreTone(Vec3 at, Color32 dry) const
{
    const auto shore = ShoreAt(at.X);
    if (!shore)
        return dry;
    const Color32 soil = ColorOr(_look.Course->Soil, {168, 160, 145, 255});
    const float ragged = (Noise(0.8f * at.X, 0.9f * at.Z) - 0.5f) * 0.15f, over = at.Y - shore->Water;
    if (IsCoast())
        return Mix(BeachTone(over + ragged, ColorOr(_look.Course->ApronSand, soil), dry), dry,
                   SmoothStep((2 - shore->In) / 3));
    if (over < ragged + 0.12f) // the land beyond may lie lower, but is dry
        return Mix(Mix(soil, {52, 56, 58, 255}, 0.55f), dry, 1 - shore->In);
    if (over < ragged + 0.75f)
    {
        const float inland = Clamp01(0.4f * (1.5f - shore->In) + 8 * ragged); // where grass begins
        return Mix(Mix(soil, {214, 208, 196, 255}, 0.35f), dry,
                   std::max(inland, 0.35f * Clamp01((over - 0.12f) / 0.63f)));
    }
    return dry;
}

Color32 FrontBank::ToneAt(Vec3 at) const
{
    const float lip = Clamp01((at.Z + 3.8f) / 0.6f);
    Color32 tone = Mix(Patch(_s.GroundTone(ToColor32(_look.Ground->Apron), at.X, at.Z), at.X, at.Z),
                       ToColor32(_look.Course->SoilDeep), 0.3f * lip);
    if (_look.Bank->AlpsFrontHigh)
        tone = Mix(tone, ColorOr(_look.Course->Stone, {150, 146, 140, 255}),
                   0.4f * Clamp01((Noise(0.09f * at.X + 5.3f, 0.31f * at.Z + 2.2f) - 0.38f) * 3));
    if (_look.AlpsRoutes || _look.SnowSeat) // calmer than the course, and more so towards the viewer
        tone = Mix(tone, _shade, 0.12f + 0.28f * SmoothStep((BackZ - at.Z) / 4.5f));
    tone = ShoreTone(at, tone);
    tone.A = 255;
    return tone;
}

void FrontBank::AddGround(MeshData& ground)
{
    struct Section // across the bank
    {
        std::array<Vec3, Rows.size()> Points;
        std::array<Color32, Rows.size()> Tones;
    };
    std::optional<Section> a; // none where the bank is open
    const int last = CeilToInt(_s.Track->Length()) + After;
    for (int column = -Before; column <= last; ++column)
    {
        const auto x = static_cast<float>(column);
        Loading::Pause();
        std::optional<Section> b;
        if (!IsOpen(x))
        {
            b.emplace();
            for (std::size_t i = 0; i < Rows.size(); ++i)
            {
                b->Points[i] = PointAt(x, BackZ - Depth * Rows[i]);
                b->Tones[i] = ToneAt(b->Points[i]);
            }
        }
        if (a && b && IsCoast() && ShoreAt(x - 1) && ShoreAt(x))
            AddBeach(ground, x - 1);
        else
            for (std::size_t i = 0; a && b && i + 1 < Rows.size(); ++i)
            {
                // Half upright: under a low sun single pieces of it lay in the shade.
                const Vec3 front = a->Points[i + 1], back = a->Points[i];
                AddQuad(ground, {front, back, b->Points[i], b->Points[i + 1]},
                        {a->Tones[i + 1], a->Tones[i], b->Tones[i], b->Tones[i + 1]},
                        Normalized(UpNormal(back - front, b->Points[i] - front) + Vec3::Up()));
            }
        if (a && b && !ShoreAt(x)) // the view steps back for who jumps high
        {
            constexpr Vec3 Nearer{0, 0, -4};
            const Vec3 left = a->Points.back(), right = b->Points.back();
            AddQuad(ground, {left + Nearer, left, right, right + Nearer},
                    {a->Tones.back(), a->Tones.back(), b->Tones.back(), b->Tones.back()});
        }
        auto& heights = _heights.emplace_back();
        if (b)
            std::ranges::transform(b->Points, heights.emplace().begin(), &Vec3::Y);
        a = b;
    }
}

std::optional<Vec3> FrontBank::OnGround(float x, float z, float over) const
{
    const float column = x + static_cast<float>(Before), part = (BackZ - z) / Depth;
    const int i = FloorToInt(column);
    if (i < 0 || i + 1 >= std::ssize(_heights) || part < 0 || part > 1)
        return std::nullopt;
    const auto &a = _heights[static_cast<std::size_t>(i)], &b = _heights[static_cast<std::size_t>(i) + 1];
    if (!a || !b)
        return std::nullopt;
    std::size_t row = 0;
    while (row + 2 < Rows.size() && Rows[row + 1] < part)
        ++row;
    const float across = (part - Rows[row]) / (Rows[row + 1] - Rows[row]);
    const float y = Lerp(Lerp((*a)[row], (*a)[row + 1], across), Lerp((*b)[row], (*b)[row + 1], across),
                         column - static_cast<float>(i));
    return Vec3{x, y + over, z};
}

// ---- What grows and stands on it

void FrontBank::Strew()
{
    if (_look.Bank->AlpsFrontKit.empty() || _look.SnowSeat) // there it stands in groves
        return;
    const float length = _s.Track->Length();
    float lastFence = std::numeric_limits<float>::lowest();
    for (float x = 3 * Hash(length) - 36; x < length + 40; x += 1.3f + 2.2f * Hash(1.7f * x))
    {
        const auto& kits = _look.Bank->AlpsFrontKit;
        const TemplatePtr& kit =
            kits[static_cast<std::size_t>(Hash(3.1f * x) * static_cast<float>(kits.size())) % kits.size()];
        const bool isGap = _look.IzlandaR2Views ? !IsBesideGroup(x)
                                                : !_look.Bank->AlpsFrontSteady && Noise(0.09f * x + 1.7f, 3.3f) < 0.28f;
        if (kit && !isGap && !IsOpen(x - 1.2f) && !IsOpen(x + 1.2f))
            PlaceKit(*kit, x, lastFence);
    }
}

void FrontBank::PlaceKit(const Template& kit, float x, float& lastFence) const
{
    constexpr float FenceGap = 7;
    constexpr float Least = 0.22f; // of room that a thing needs
    constexpr float LargestStone = 0.72f;
    const ThingKind kind = KindOf(kit);
    const bool isFence = kind == ThingKind::Fence, isStone = IsStone(kind);
    if (isFence && x - lastFence < FenceGap)
        return;
    const float z = -3.9f - (isFence || isStone ? 1.5f : 2.9f) * std::pow(Hash(5.7f * x), 0.8f);
    const float ground = PointAt(x, z).Y, highest = HighestAt(x, z), room = highest - ground;
    const auto shore = ShoreAt(x);
    if (room < Least || (shore && ground < shore->Water + 0.4f))
        return;
    const float along = isFence ? std::atan2(PointAt(x + 1, z).Y - PointAt(x - 1, z).Y, 2.0f) / Radians : 0;
    const float foot = ground - 0.04f;
    Object& thing = _s.Place(kit, {x, foot, z});
    thing.SetLocalRotation(Quaternion::Euler(0, (isFence ? 12.0f : 70.0f) * (Hash(7.3f * x) - 0.5f), along));
    const float fit = room / std::max(Scenery::WorldBounds(thing).Max.Y - foot, 0.2f);
    float scale = std::min(fit, std::clamp(fit, 0.45f, 1.05f) * (0.8f + 0.25f * Hash(9.1f * x)));
    if (isStone || IsCoast()) // what is near looks large
        scale = std::min(scale, LargestStone);
    thing.SetLocalScale(scale);
    Scenery::Move(thing, {0, std::min(0.0f, highest - Scenery::WorldBounds(thing).Max.Y), 0});
    Scenery::NoShadows(thing);
    if (isFence)
        lastFence = x;
}

void AlpsScenery::PlaceAlpsFront(Scenery& s)
{
    if (s.Look.Bank->AlpsFront && s.Track)
        FrontBank(s).Build();
}
}
