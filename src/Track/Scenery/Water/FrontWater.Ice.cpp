#include "Track/Scenery/Water/FrontWater.h"
#include "Core/Track/TrackProfile.h"
#include "Engine/Math/Noise.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/MaterialLook.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"

// Frozen water before the course: snow on it, bare ice here and there, a bank along the runners, a rink.
namespace Tornik::Track
{
using namespace WaterShapes;

// One level up to where the ground falls away.
void FrontWater::MeasureIce()
{
    constexpr float Step = 4;
    constexpr float DeepestFall = 3;
    std::optional<float> first;
    float end = _sheet.Along.From;
    for (int i = WindowOf(_sheet.Along.From); static_cast<float>(i) * _window < _sheet.Along.To; ++i)
    {
        const float from = std::max(static_cast<float>(i) * _window, _sheet.Along.From),
                    to = std::min(static_cast<float>(i + 1) * _window, _sheet.Along.To);
        const auto ground = [this](float x) { return _s.CourseHeight(std::clamp(x, 0.0f, _s.Track->Length())); };
        float low = ground(to);
        for (float x = from; x < to; x += Step)
            low = std::min(low, ground(x));
        if (first && low < *first - DeepestFall)
            break;
        _iceLow = first ? std::min(_iceLow, low) : low;
        first = first.value_or(low);
        end = to;
    }
    _sheet.Along.To = end;
}

Vec3 FrontWater::IceAt(float x, float z, float level) const
{
    constexpr float BelowLip = 0.4f;
    constexpr float Taper = 4;
    const auto ground = [&](float at) { return _s.CourseHeight(std::clamp(at, 0.0f, _s.Track->Length())); };
    const float lip = std::min({ground(x - 1.5f), ground(x), ground(x + 1.5f)});
    const float highest = _s.Look.Waters->FrontBankHeight > 0 ? _s.Look.Waters->FrontBankHeight : 2.2f;
    const float bank = std::min(highest, lip - BelowLip - level) *
                       Clamp01(std::min(x - _sheet.Along.From, _sheet.Along.To - x) / Taper);
    if (bank < 0.15f)
        return {x, level, z};
    const float up = 1 - SmoothStep((NearZ - z) / std::clamp(1.8f * bank, 1.4f, 6.8f));
    return {x, level + bank * up + Noise(0.5f * x, 0.8f * z) * 0.06f * up * (1 - up), z};
}

Color32 FrontWater::IceTone(Vec3 at, float level) const
{
    const Color32 bare = Mix(_sheet.Near, _sheet.Far, 0.7f);
    const float flat = Clamp01(1 - (at.Y - level) / 0.3f), away = Clamp01((NearZ - at.Z) / 1.4f),
                out = Clamp01((NearZ - at.Z) / 7.45f);
    const float patch = Clamp01(
        (Noise(0.045f * at.X + 7.3f, 0.55f * at.Z + 1.7f) + 0.25f * Noise(0.16f * at.X, 1.3f * at.Z + 4.1f) - 0.52f) /
        0.12f);
    const float ice = flat * away * patch * 0.95f;
    return Mix(Mix(_sheet.Shallow, bare, ice), _sheet.Far, ice * out * 0.18f + flat * out * 0.06f);
}

void FrontWater::AddIce(float from, float to, float level)
{
    constexpr int Rows = 8, Columns = 3;
    for (int i = 0; i < Rows; ++i)
        for (int j = 0; j < Columns; ++j)
        {
            const auto corner = [&](int column, int row)
            {
                return IceAt(Lerp(from, to, static_cast<float>(column) / Columns),
                             Lerp(NearZ, FarZ, static_cast<float>(row) / Rows), level);
            };
            const Vec3 a = corner(j, i), b = corner(j + 1, i), c = corner(j + 1, i + 1), d = corner(j, i + 1);
            AddQuad(_water, {a, b, c, d}, {IceTone(a, level), IceTone(b, level), IceTone(c, level), IceTone(d, level)},
                    UpNormal(d - a, b - a));
        }
    AddCrack(from, level);
}

// A white line that jogs over the ice, or none.
void FrontWater::AddCrack(float x, float level)
{
    constexpr int Pieces = 3;
    constexpr float Half = 0.035f, Over = 0.012f;
    if (Noise(1.7f * x, 3.9f) < 0.5f)
        return;
    const float way = Noise(0.9f * x, 8.2f) < 0.5f ? 1.0f : -1.0f;
    Vec3 at{x, level + Over, Lerp(-4.9f, -7.6f, Noise(2.3f * x, 6.6f))};
    for (int i = 0; i < Pieces; ++i)
    {
        const auto n = static_cast<float>(i);
        const Vec3 next = at + Vec3{1.1f + Noise(x + n, 1.1f), 0, way * (i % 2 == 0 ? 0.7f : -0.15f)};
        const Vec3 side{0, 0, Half};
        AddQuad(_water, {at - side, next - side, next + side, at + side}, Lighten(_sheet.Near, 0.5f));
        at = next;
    }
}

void FrontWater::AddIceRidge(float x, float top, float bottom)
{
    constexpr int Strips = 6;
    constexpr float Crest = 0.35f;
    const float half = std::clamp(0.9f * (top - bottom), 1.6f, 4.5f);
    const Color32 snow = _sheet.Shallow, shade = Mix(snow, {158, 179, 214, 255}, 0.4f);
    struct Cut // across the ridge
    {
        Vec3 Left, CrestLeft, CrestRight, Right;
    };
    const auto cut = [&](int i)
    {
        const float z = -3.1f - 7.5f * static_cast<float>(i) / Strips, y = top + 0.12f * std::sin(2.1f * z),
                    wild = 0.3f * Noise(x, z);
        return Cut{
            {x - half, bottom, z}, {x - Crest + wild, y, z}, {x + Crest + wild, y - 0.05f, z}, {x + half, bottom, z}};
    };
    for (int i = 0; i < Strips; ++i)
    {
        const Cut a = cut(i), b = cut(i + 1);
        AddQuad(_water, {a.Left, a.CrestLeft, b.CrestLeft, b.Left}, {shade, snow, snow, shade},
                UpNormal(a.CrestLeft - a.Left, b.Left - a.Left));
        AddQuad(_water, {a.CrestLeft, a.CrestRight, b.CrestRight, b.CrestLeft}, snow);
        AddQuad(_water, {a.CrestRight, a.Right, b.Right, b.CrestRight}, {snow, shade, shade, snow},
                UpNormal(a.Right - a.CrestRight, b.CrestRight - a.CrestRight));
    }
}

// On high banks, and never above the line from the camera over the course's edge.
void FrontWater::PlaceBankTrees()
{
    constexpr float High = 3;
    const std::vector<TemplatePtr>& trees = _s.Look.Decor->GroveTrees;
    if (_s.Look.Waters->FrontBankHeight <= High || trees.empty())
        return;
    for (float x = _sheet.Along.From + 3 + 2 * _s.Next01(); x < _sheet.Along.To - 3; x += 1.6f + 2.2f * _s.Next01())
    {
        const float level = LevelAt(x), ground = _s.CourseHeight(x);
        if (ground - level < High || Noise(0.13f * x + 2.1f, 5.5f) < 0.32f)
            continue;
        const float z = -4.6f - 3.2f * _s.Next01(), foot = IceAt(x, z, level).Y;
        const TemplatePtr what = _s.Pick(trees);
        const float room = RaceEye::HighestBefore(ground, z) - 0.3f - foot;
        if (!what || room < 1.2f)
            continue;
        Object& tree = _s.Place(*what, {x, foot - 0.15f, z}, 360 * _s.Next01());
        const float height = std::max(Scenery::WorldBounds(tree).Size().Y, 0.5f);
        tree.SetLocalScale(std::clamp(room / height, 0.25f, 0.9f) * (0.75f + 0.25f * _s.Next01()));
        Scenery::NoShadows(tree);
    }
}

void FrontWater::BuildRink(float middle)
{
    constexpr int Segments = 28;
    constexpr float Z = -4.9f;
    const BiomeProfile& look = _s.Look;
    const float ground = IceAt(middle, Z, LevelAt(middle)).Y, y = ground + 0.02f;
    const Color32 ice = Mix(ToColor32(look.Course->IceAlt), ToColor32(look.Course->Ice), 0.35f),
                  bank = ToColor32(look.Ground->Apron), rim = Mix(bank, ToColor32(look.Ground->HillMidB), 0.5f),
                  marks = Lighten(ToColor32(look.Course->Ice), 0.2f);
    const Color aurora = look.Air->Sky && look.Air->Sky->Has("_AuroraColor") ? look.Air->Sky->GetColor("_AuroraColor")
                                                                             : Color{0, 0, 0, 0};
    const Color32 sheen = aurora.A > 0 ? Mix(ice, ToColor32(aurora), 0.28f) : Lighten(ice, 0.35f); // of the sky
    const auto at = [&](Vec2 radius, float angle, float height) {
        return Vec3{middle + radius.X * std::cos(angle), height, Z + radius.Y * std::sin(angle)};
    };
    MeshData rink;
    for (int k = 0; k < Segments; ++k)
    {
        constexpr Vec2 Ice{17, 1.5f}, Wall{17.9f, 2.1f}, Foot{18.8f, 2.7f};
        const float a = 2 * Pi * static_cast<float>(k) / Segments, b = 2 * Pi * static_cast<float>(k + 1) / Segments;
        const auto top = [&](float angle) { return at(Wall, angle, y + 0.22f + 0.06f * std::sin(5 * angle)); };
        const Vec3 lift{0, 0.01f, 0};
        AddQuad(rink, {{middle, y, Z}, at(Ice, b, y), at(Ice, b, y), at(Ice, a, y)}, ice);
        AddQuad(rink, {at(Ice, a, y) + lift, at(Ice, b, y) + lift, top(b), top(a)}, {rim, rim, bank, bank});
        AddQuad(rink, {top(a), top(b), at(Foot, b, ground), at(Foot, a, ground)}, {bank, bank, rim, rim});
    }
    for (int i = 0; i < 9; ++i) // rings of skaters
        for (int j = 0; j < 10; ++j)
        {
            const float part = 0.35f + 0.075f * static_cast<float>(i);
            const float angle = 0.7f * static_cast<float>(i) + 0.32f * static_cast<float>(j);
            const Vec3 a = at({17 * part, 1.5f * part}, angle, y + 0.006f),
                       b = at({17 * part, 1.5f * part}, angle + 0.3f, y + 0.006f), half{0, 0, 0.03f};
            AddQuad(rink, {a - half, b - half, b + half, a + half}, marks);
        }
    for (int i = 0; i < 4; ++i)
    {
        const float x = middle - 10.2f + 6.46f * static_cast<float>(i), half = i % 2 == 0 ? 0.5f : 0.8f,
                    height = y + 0.004f;
        AddQuad(rink,
                {{x - half, height, -3.7f},
                 {x + half, height, -3.7f},
                 {x + 0.6f * half, height, -6.1f},
                 {x - 0.6f * half, height, -6.1f}},
                sheen);
    }
    _s.MakeMeshObject("IceRink", std::move(rink), look.Materials->ApronMaterial);
}
}
