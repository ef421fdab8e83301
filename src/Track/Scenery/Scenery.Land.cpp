#include "Track/Scenery/Scenery.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Scenery/City/CityScenery.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/LandmarkClearance.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterScenery.h"

// The shape and the colours of the ground beside the course.
namespace Tornik::Track
{
namespace
{
constexpr float ApronFarHills = 30;
constexpr float ApronFarSea = 20;
constexpr float WideMargin = 400; // how far beyond the course something may ask for its height

bool IsFlatBackdrop(BackdropKind kind)
{
    return kind == BackdropKind::Sea || kind == BackdropKind::Volcano;
}

// A stretch of the level, softened by so much at both ends.
float WithinSpan(Vec2 span, float length, float x, float soft)
{
    return std::min(Clamp01((x - span.X * length) / soft + 1), Clamp01((span.Y * length - x) / soft + 1));
}
}

// ---- Heights

float Scenery::CourseHeight(float x) const
{
    return Track ? Track->HeightAt(x) : 0;
}

float Scenery::LipHeight(float x) const
{
    const float length = Track ? Track->Length() : 0;
    const auto height = [&](float at) { return CourseHeight(std::clamp(at, 0.0f, length)); };
    return std::min({height(x - 1.5f), height(x), height(x + 1.5f)});
}

float Scenery::Height(float x) const
{
    return Track ? LandmarkClearance::SmoothHeight(*Track, x) : 0;
}

void Scenery::MeasureWideHeights()
{
    constexpr int Reach = 30;
    constexpr int Step = 10;
    if (!Track)
        return;
    const int first = FloorToInt(From - WideMargin), last = CeilToInt(To + WideMargin);
    std::vector<float> heights;
    for (int x = first - Reach; x <= last + Reach; ++x)
        heights.push_back(Height(static_cast<float>(x)));
    for (int x = first; x <= last; ++x)
    {
        float sum = 0;
        for (int by = -Reach; by <= Reach; by += Step)
            sum += heights[static_cast<std::size_t>(x + by - first + Reach)];
        _wideHeights.push_back(sum / (2.0f * Reach / Step + 1));
    }
}

float Scenery::WideHeight(float x) const
{
    if (_wideHeights.empty())
        return 0;
    const float place =
        std::clamp(x - std::floor(From - WideMargin), 0.0f, static_cast<float>(_wideHeights.size() - 1));
    const auto i = static_cast<std::size_t>(place);
    return Lerp(_wideHeights[i], _wideHeights[std::min(i + 1, _wideHeights.size() - 1)], place - static_cast<float>(i));
}

float Scenery::ApronFar() const
{
    return IsFlatBackdrop(Look.Backdrop) ? ApronFarSea : ApronFarHills;
}

// Meets the exact course at its edge when the look wants that, and its smoothed height 6 m further back.
float Scenery::ApronBase(float x, float z) const
{
    const float smooth = Height(x);
    if (!Look.Ground->ApronHug || !Track)
        return smooth;
    const float back = Clamp01((z - ApronNear) / 6);
    return Lerp(CourseHeight(x), smooth, back * back);
}

bool Scenery::Sloped() const
{
    return Look.Ground->SlopeSteps > 0;
}
float Scenery::ApronStep() const
{
    return Look.Ground->ApronHug ? 2.0f : 4.0f;
}

float Scenery::ApronHeight(float x, float z) const
{
    constexpr float SunkenEnd = -4;      // of land in front of a cape
    constexpr float FallToFjord = -1.4f; // or nobody would see the water behind it
    if (const auto level = CityScenery::TerraceY(*this, x, z))
        return *level;
    const float back = Clamp01((z - ApronNear) / (ApronFar() - ApronNear));
    const float relief = Noise(0.045f * x + 11, 0.08f * z) - 0.5f;
    float rise = Look.Ground->ApronRise > 0 ? Look.Ground->ApronRise : 3.2f;
    if (WaterScenery::FarFjordOpen(*this))
        rise = FallToFjord;
    else if (IsFlatBackdrop(Look.Backdrop))
        rise = 0.35f;
    else if (Look.Ground->MarkHillDip)
        rise *= 1 - MarkDip(x, 16);
    rise = Lerp(rise, SunkenEnd, WaterScenery::CapeSink(*this, x) / 70);
    float y = ApronBase(x, z) - 0.06f + back * back * rise + back * relief * 1.6f;
    y = WaterScenery::StraitApron(*this, x, z, y);
    y = SlopeTerrace(x, z, y);
    return WaterScenery::HarborApron(*this, x, z, y);
}

float Scenery::TerraceRiseAt(float x, float width) const
{
    float highest = 0;
    for (int i = 0; i <= 4 && !City.Terraces.empty(); ++i)
        highest =
            std::max(highest, City.TerraceLevel(x + (0.25f * static_cast<float>(i) - 0.5f) * width) - WideHeight(x));
    return highest;
}

// ---- Dips: the land sinks before a landmark, so that more of it is seen

void Scenery::MeasureDips()
{
    constexpr float Around = 12;
    constexpr float UnknownHalf = 15;
    if (!Look.Ground->MarkHillDip)
        return;
    const float deepest = Look.Ground->MarkDipDepth > 0 ? Look.Ground->MarkDipDepth : 90;
    const std::size_t count = std::min({Look.Landmarks.size(), Look.LandmarkAt.size(), Look.LandmarkDepth.size()});
    for (std::size_t i = 0; i < count; ++i)
    {
        if (!Look.Landmarks[i] || Look.LandmarkDepth[i] > deepest)
            continue;
        const float half = MeshWidth(Look.Landmarks[i], 2 * UnknownHalf) / 2;
        const float scale = i < Look.LandmarkScales.size() && Look.LandmarkScales[i] > 0 ? Look.LandmarkScales[i] : 1;
        _dips.push_back({Clamp01(Look.LandmarkAt[i]) * LevelLength, scale * half + Around, Look.LandmarkDepth[i]});
    }
}

float Scenery::MarkDip(float x, float z) const
{
    float most = 0;
    for (const Dip& dip : _dips)
        if (z < dip.Depth + 10)
            most = std::max(most, 1 - Clamp01((std::abs(x - dip.X) - dip.Half) / 25));
    return SmoothStep(most);
}

float Scenery::MarkDipY(float x, float z, float y) const
{
    return Lerp(y, std::min(y, WideHeight(x) + 0.5f), MarkDip(x, z));
}

// ---- Terraces: each edge rises a wall's height, later ones more

float Scenery::SlopeEdge(int step) const
{
    return Look.Ground->SlopeStart + 5.5f * static_cast<float>(step);
}

float Scenery::SlopeWeight(float x, float z) const
{
    return (1 - 0.7f * MarkDip(x, z)) * SmoothStep(WithinSpan(Look.Ground->SlopeSpan, LevelLength, x, 20));
}

float Scenery::SlopeTerrace(float x, float z, float y) const
{
    float sum = 0;
    for (int i = 0; i < Look.Ground->SlopeSteps; ++i)
        sum += Clamp01((z - (SlopeEdge(i) - SlopeWall)) / SlopeWall) *
               (1 + Look.Ground->SlopeRiseGrow * static_cast<float>(i));
    return sum > 0 ? y + sum * Look.Ground->SlopeRise * SlopeWeight(x, z) : y;
}

Color32 Scenery::SlopeTone(Color32 color, float x, float z) const
{
    if (!Sloped() || SlopeWeight(x, z) < 0.25f)
        return color;
    for (int i = 0; i < Look.Ground->SlopeSteps; ++i)
    {
        const float edge = SlopeEdge(i);
        if (z < edge - 0.32f || z > edge + 0.02f)
            continue;
        if (z >= edge - 0.01f)
            return ToColor32(Look.Course->WallTop);
        return Mix(ToColor32(Look.Course->Wall), {70, 62, 52, 255},
                   0.25f + 0.2f * SeaHash(0.47f * x + static_cast<float>(i)));
    }
    return color;
}

// ---- Colours

Color32 Scenery::SandShift(Color32 color, float x) const
{
    float sand = 0;
    for (const Vec2 span : Look.Ground->ApronSandSpans)
        sand = std::max(sand, Clamp01(std::min(x - span.X * LevelLength, span.Y * LevelLength - x) * 0.125f + 0.5f));
    if (Look.Ground->ApronSandFrom > 0)
        sand = std::max(sand, Clamp01((x - Look.Ground->ApronSandFrom * LevelLength) / 12));
    return Mix(color, ToColor32(Look.Course->ApronSand), sand);
}

Color32 Scenery::GroundTone(Color32 color, float x, float z) const
{
    const Color32 ground = SlopeTone(SandShift(color, x), x, z);
    if (Look.Ground->ApronAlt.A <= 0)
        return ground;
    const float noise =
        0.75f * Noise(0.045f * x + 11.3f, 0.08f * z + 2.9f) + 0.25f * Noise(0.16f * x, 0.21f * z + 5.1f);
    Color32 mixed = Mix(ground, ToColor32(Look.Ground->ApronAlt), (noise - 0.72f + 0.5f * Look.Ground->ApronAlt.A) * 4);
    mixed.A = 255;
    return mixed;
}

Color32 Scenery::ApronTone(float x, float z) const
{
    const Color32 apron = ToColor32(Look.Ground->Apron);
    const Color32 tone = Mix(Darken(apron, 0.05f), Mix(apron, ToColor32(Look.Ground->HillFarA), 0.45f),
                             (z - ApronNear) / (ApronFar() - ApronNear));
    return Patch(GroundTone(tone, x, z), x, z);
}

std::vector<float> Scenery::ApronRows() const
{
    const float far = ApronFar();
    if (!Look.Ground->ApronFine && !Sloped())
        return {ApronNear, 5.5f, 9, 14, std::min(21.0f, far - 3), far};
    std::vector<float> rows;
    for (float z = ApronNear; z < far - 0.6f; z += 1.5f)
        rows.push_back(z);
    for (int i = 0; i < Look.Ground->SlopeSteps && SlopeEdge(i) < far - 0.5f; ++i)
        for (const float by : {-0.4f, -0.3f, 0.0f, 0.1f}) // both sides of its wall, and its coping
            rows.push_back(SlopeEdge(i) + by);
    rows.push_back(far);
    std::ranges::sort(rows);
    for (std::size_t i = rows.size() - 1; i > 0; --i)
        if (rows[i] - rows[i - 1] < 0.04f)
            rows.erase(rows.begin() + static_cast<std::ptrdiff_t>(i));
    return rows;
}

bool Scenery::ApronBare(float x) const
{
    return WaterScenery::InHarbor(*this, x) || InSpans(Look.Ground->ApronBareSpans, x / LevelLength);
}
}
