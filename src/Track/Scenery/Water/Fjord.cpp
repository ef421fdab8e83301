/*
 * Builds a sheet of water behind the land, the shore that leads down to it, two rows of peaks and,
 * if the look asks for it, a town in front of them. The pieces hang on two values: FarFjordZ is
 * the z of the near waterline, from which the others are offset, and FjordLevel(s, x) is the
 * height of the water. PeakBuilder turns a PeakRow into one mesh, column by column, and also
 * serves the separate massif row, which stands on WideHeight instead.
 */
#include "Engine/Math/Noise.h"
#include "Engine/Scene/Loading.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/Backdrop.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"
#include "Track/Scenery/Water/WaterShapes.h"

// Water between the land and steep peaks, and the town on its far shore.
namespace Tornik::Track::WaterScenery
{
using namespace WaterShapes;

namespace
{
struct PeakRow
{
    const char* Name;
    // The stretch that matters; PeakBuilder::Build adds 260 m at both ends.
    Extent Along;
    float Z;
    float Base; // of its crest over the ground
    float Amp;
    float Freq;
    float Seed;
    Color32 Snow;
    Color32 Rock;
    // Height on which the row stands at x, so that the same builder can follow the water or the
    // land.
    float (*Ground)(const Scenery&, float x);
};

// Steep faces below a broken crest, with snow where it can lie.
class PeakBuilder
{
public:
    // A reach of 20 or less falls back to 60, so the soft rim of 20 m in Clipped fits inside it.
    PeakBuilder(Scenery& s, const PeakRow& row)
        : _s(s), _row(row), _wet(Mix(row.Rock, {8, 12, 20, 255}, 0.6f)), _talus(Mix(row.Snow, row.Rock, 0.35f)),
          _clip(s.Look.Ground->MassifClipReach > 20 ? s.Look.Ground->MassifClipReach : 60)
    {
    }

    void Build()
    {
        constexpr float Margin = 260;
        constexpr float Step = 3.5f;
        MeshData peaks;
        Column left = ColumnAt(_row.Along.From - Margin);
        for (float x = left.X + Step; x < _row.Along.To + Margin + Step; x += Step)
        {
            const Column right = ColumnAt(x);
            for (std::size_t band = 0; band + 1 < left.Points.size(); ++band)
                AddBand(peaks, left, right, band);
            // The right column becomes the next left one, so neighbouring quads share their points
            // exactly and each column is worked out once.
            left = right;
            Loading::Pause();
        }
        _s.MakeMeshObject(_row.Name, std::move(peaks));
    }

private:
    // One upright cut through the row, with its points in order from the foot to the crest.
    struct Column
    {
        float X;
        float Ground;
        float Crest; // over the ground
        std::array<Vec3, 4> Points;
    };

    [[nodiscard]] float CrestAt(float x) const
    {
        const float f = _row.Freq, seed = _row.Seed, amp = _row.Amp;
        // Folds the noise into a ridge: 0.5 gives 1, 0.4 gives 0.8, and both 0 and 1 give 0. The
        // floor at 0 matters, as pow with a broken exponent has no real result below it.
        const auto sharp = [](float n) { return std::max(0.0f, 1 - std::abs(2 * n - 1)); };
        const float large = sharp(Noise(f * x + seed, 0.37f * seed));
        const float middle = sharp(Noise(2.9f * f * x + 1.9f * seed, seed));
        // Broad dips between the peaks: none up to a noise of 0.62, full from 0.82 on.
        const float pass = SmoothStep((Noise(0.45f * f * x + 3.1f * seed, 4.4f) - 0.62f) * 5);
        const float fine = Noise(9 * f * x, 2.3f * seed) - 0.5f;
        // With Base 1.5 and Amp 24, large at 1 and middle at 0 give 1.5 + 0.85 * 24 = 21.9; a full
        // pass takes 45% off the part above Base and leaves about 12.7.
        const float crest =
            _row.Base + (0.85f * std::pow(large, 1.7f) + 0.4f * std::pow(middle, 2.2f)) * amp * (1 - 0.45f * pass);
        return Clipped(x, crest + fine * amp * 0.12f);
    }

    // Lower before a landmark that stands behind it.
    [[nodiscard]] float Clipped(float x, float crest) const
    {
        constexpr float Soft = 20;
        const BiomeProfile& look = _s.Look;
        const float low = 0.6f * _row.Base;
        // The three lists belong together by index and may differ in length, so only entries
        // present in all of them count.
        const std::size_t count = std::min({look.Landmarks.size(), look.LandmarkAt.size(), look.LandmarkDepth.size()});
        for (std::size_t i = 0; i < count; ++i)
        {
            const float away = std::abs(x - look.LandmarkAt[i] * _s.LevelLength);
            // Counts only landmarks more than 20 m behind the row. With a reach of 60 the crest is
            // held to low up to 40 m from the landmark and returns over the last 20: at 50 m it is
            // halfway. The min keeps a crest that is already below low from being raised.
            if (look.LandmarkDepth[i] > _row.Z + 20 && away < _clip)
                crest = std::min(crest, Lerp(low, crest, SmoothStep((away - (_clip - Soft)) / Soft)));
        }
        return crest;
    }

    [[nodiscard]] Column ColumnAt(float x) const
    {
        // Shares of the crest and distances before it, from foot to top: the foot lies 30 m nearer
        // than the crest, and the slope steepens upwards.
        constexpr std::array<float, 4> Heights = {-0.08f, 0.3f, 0.72f, 1}, Depths = {-30, -19, -8, 0};
        Column column{x, _row.Ground(_s, x), CrestAt(x), {}};
        for (std::size_t i = 0; i < Heights.size(); ++i)
        {
            const auto row = static_cast<float>(i);
            const float part = Heights[i];
            const float rough = i == 1 || i == 2 ? (Noise(0.31f * x + 3.7f * row, _row.Seed) - 0.5f) * 0.6f : 0;
            // A negative share is a fixed drop of 0.8 m, which with the 1.5 below puts the foot
            // 2.3 m under the ground, so no gap shows there. The added 1.5 cancels at the top: a
            // crest of 20 ends at 20, and the share 0.3 at 4.95.
            const float up = part < 0 ? 10 * part : (column.Crest + 1.5f) * part;
            column.Points[i] = {x, column.Ground - 1.5f + rough + up,
                                _row.Z + Depths[i] + (Noise(0.07f * x + row, _row.Seed + 1) - 0.5f) * 3};
        }
        return column;
    }

    void AddBand(MeshData& to, const Column& left, const Column& right, std::size_t band)
    {
        const Vec3 a = left.Points[band], b = right.Points[band], c = left.Points[band + 1], d = right.Points[band + 1];
        const Vec3 face = FrontNormal(c - a, b - a);
        // Bends the face's normal towards one shared direction, so the light differs less from
        // quad to quad; the colours below still go by the true face.
        const Vec3 normal = Normalized((face + Vec3{0, 0.35f, -0.94f}) * 0.5f);
        // The mean height as a share of the crest. Even the top band stays below 1, since its
        // lower points count too: about 0.79 for a crest of 20. The floor of 1 guards the division
        // where the crest is very low.
        const float height = ((a.Y + b.Y + c.Y + d.Y) / 4 - left.Ground) / std::max(1.0f, left.Crest + 1.5f);
        AddQuad(to, {a, c, d, b},
                _s.Look.AlpsRoutes ? AlpineColor(left.X, height, face) : FjordColor(left.X, height, face, band),
                normal);
    }

    [[nodiscard]] Color32 FjordColor(float x, float height, Vec3 face, std::size_t band) const
    {
        // The foot band is wet below low crests and scree below high ones: without roughness, a
        // crest of 10 gives a height below 0 and one of 25 about 0.08.
        if (band == 0)
            return height < 0.06f ? _wet : _talus;
        const float seed = _row.Seed;
        // Runs in x only, with a wave about 11 m long, so snow forms upright streaks. Above the
        // line a streak over 0.5 is enough; lower down, from 0.3 on, only the narrow peaks over
        // 0.93 carry it.
        const float streak = std::sin(3 * Noise(0.04f * x, seed) + 0.55f * x);
        const float flat = 0.55f + 0.1f * Noise(0.2f * x, seed + static_cast<float>(band));
        const float line = 0.55f + (Noise(0.05f * x, seed + 7) - 0.5f) * 0.36f;
        const bool isFlat = face.Y > flat;
        if ((height > line && (streak > 0.5f || isFlat)) || (height > 0.3f && streak > 0.93f) ||
            (isFlat && height > 0.45f))
            return Mix(_row.Snow, _row.Rock, (1 - face.Y) * 0.12f);
        // Faces turned towards smaller x are the shaded side.
        return face.X < -0.25f ? Mix(_row.Rock, {14, 18, 28, 255}, 0.35f) : _row.Rock;
    }

    // Woods below, then rock, and snow above.
    [[nodiscard]] Color32 AlpineColor(float x, float height, Vec3 face) const
    {
        const float ownLine = _s.Look.Ground->AlpsSnowLine;
        // The look's own snow line wins when it is above 0. Noise moves it by up to 0.14 either
        // way, and woods reach up to half of it: about 0.36 for 0.72.
        const float line = (ownLine > 0 ? ownLine : 0.72f) + (Noise(0.05f * x, _row.Seed + 7) - 0.5f) * 0.28f;
        const Color32 rock = Mix(_row.Rock, face.X < -0.25f ? Color32{40, 50, 96, 255} : _row.Snow, 0.25f);
        if (height > line)
            return Mix(_row.Snow, rock, face.X < -0.25f ? 0.3f : 0.04f);
        return height < 0.5f * line ? Mix(rock, ToColor32(_s.Look.Ground->HillMidA), 0.85f) : rock;
    }

    Scenery& _s;
    const PeakRow _row;
    const Color32 _wet, _talus;
    const float _clip;
};

// Houses with lit windows and lamps along a quay, too far away for more.
void BuildFjordCity(Scenery& s)
{
    constexpr float Margin = 120;
    constexpr Color32 Light{255, 196, 107, 255};
    constexpr Vec3 Front{0, 0, -1};
    const Color32 far = ToColor32(s.Look.Ground->HillFarB);
    const Color32 wall = Mix(far, {30, 34, 48, 255}, 0.5f), roof = Mix(ToColor32(s.Look.Ground->HillFarA), far, 0.4f);
    // Houses stand 52 to 58 m behind the near waterline, just before the foot of the front peaks,
    // which lies near 92 - 30 = 62. Moving either one has to keep that order.
    const float back = s.Look.Waters->FarFjordZ + 52;
    MeshData houses, lights;
    const auto face = [](MeshData& to, float x, float y, float z, Vec2 size, Color32 color) {
        AddQuad(to, {{x, y, z}, {x, y + size.Y, z}, {x + size.X, y + size.Y, z}, {x + size.X, y, z}}, color, Front);
    };
    for (float x = s.From - Margin; x < s.To + Margin;)
    {
        // The product of two draws makes tall houses rare: two halves give 2.2 + 3.2 * 0.25 = 3 m,
        // and 5.4 m is the limit. All of this is drawn before the gap is decided.
        const float width = 3 + 4 * s.Next01(), tall = s.Next01(), taller = s.Next01(), ground = FjordLevel(s, x),
                    z = back + 6 * s.Next01();
        if (s.Next01() < 0.18f)
        {
            x += width + 6 + 10 * s.Next01();
            continue;
        }
        const float y = ground + 0.4f, top = y + 2.2f + 3.2f * tall * taller, end = x + width;
        // Starts 1 m below y, thus 0.6 m under the water level, so the wall never floats.
        face(houses, x, y - 1, z, {width, top - y + 1}, wall);
        const Vec3 gable{x + width / 2, top + 0.35f * width, z};
        // The gable is given twice, which folds the quad into a triangle.
        AddQuad(houses, {{x - 0.2f, top, z}, gable, gable, {end + 0.2f, top, z}}, roof, Front);
        // A house 4 m wide and 3 m tall has rows at 0.6 and 1.8 and columns at 0.5, 1.6 and 2.7:
        // six windows, each lit with a chance of 0.4. They hang 5 cm before the wall.
        for (float up = y + 0.6f; up < top - 0.5f; up += 1.2f)
            for (float at = x + 0.5f; at < end - 0.5f; at += 1.1f)
                if (s.Next01() < 0.4f)
                    face(lights, at, up, z - 0.05f, {0.45f, 0.55f}, Light);
        x = end + 0.4f + 2 * s.Next01();
    }
    for (float x = s.From - Margin; x < s.To + Margin; x += 9 + 8 * s.Next01())
    {
        const float y = FjordLevel(s, x), z = back - 2;
        face(lights, x, y + 1.9f, z, {0.4f, 0.5f}, Light);
        // A strip lying flat, 0.24 m above the water level and in front of the lamp, carries its
        // light forward.
        AddQuad(lights,
                {{x + 0.05f, y + 0.24f, z - 1.5f},
                 {x + 0.05f, y + 0.24f, z - 0.2f},
                 {x + 0.35f, y + 0.24f, z - 0.2f},
                 {x + 0.35f, y + 0.24f, z - 1.5f}},
                Light);
    }
    s.MakeMeshObject("FjordCity", std::move(houses));
    s.MakeMeshObject("FjordCityLights", std::move(lights), s.Look.Materials->GlowMaterial);
}

// Where the course dips below the water, a ridge stands before it: one would look at the water from below.
void AddRidgeBeforeWater(MeshData& shore, const Scenery& s, Extent along)
{
    constexpr float Step = 4;
    // The foot keeps at least 3.5 m to the water, so the slope has room even where the land
    // reaches further.
    const float water = s.Look.Waters->FarFjordZ, foot = std::min(s.ApronFar() - 0.6f, water - 3.5f);
    const Color32 crest = ToColor32(s.Look.Ground->HillMidB);
    const auto pointsAt = [&](float x)
    {
        const float level = FjordLevel(s, x), ground = s.ApronHeight(x, foot);
        // Ground 0.3 m or more above the water keeps the crest 1.5 m below both, where it stays
        // buried. Ground 1.2 m or more below the water raises it to 0.6 to 3 m above the level,
        // and the stretch between blends the two.
        const float top = Lerp(std::min(ground, level) - 1.5f, level + 0.6f + 2.4f * Noise(0.05f * x, 8.1f),
                               SmoothStep((level - ground + 0.3f) / 1.5f));
        return std::array<Vec3, 4>{{{x, ground - 0.1f, foot},
                                    {x, Lerp(ground, top, 0.65f) - 0.1f, Lerp(foot, water, 0.45f)},
                                    {x, top, water},
                                    {x, std::min(top, level) - 1, water + 3}}};
    };
    const auto toneAt = [&](float x, std::size_t row)
    {
        const float up = static_cast<float>(row) / 3;
        return Mix(s.ApronTone(x, foot + 9 * up), crest, 0.8f * up);
    };
    for (float x = along.From; x < along.To; x += Step)
    {
        const auto left = pointsAt(x), right = pointsAt(x + Step);
        for (std::size_t row = 0; row + 1 < left.size(); ++row)
            AddQuad(shore, {left[row], right[row], right[row + 1], left[row + 1]},
                    {toneAt(x, row), toneAt(x + Step, row), toneAt(x + Step, row + 1), toneAt(x, row + 1)},
                    {0, 0.8f, -0.6f});
    }
}
}

bool FarFjord(const Scenery& s)
{
    return s.Look.Waters->FarFjordZ > 0;
}

bool FarFjordOpen(const Scenery& s)
{
    constexpr float Open = 36; // nearer than that, hills have no room
    return FarFjord(s) && s.Look.Waters->FarFjordZ < Open;
}

// Its foot lies near z 88, 30 m before the crest, which can rise to 14 + 1.25 * 26 = 46.5 m before
// the fine noise.
void FjordPeakRow(Scenery& s)
{
    PeakBuilder(s, {"PeaksMassif",
                    {s.From - 160, s.To + 160},
                    118,
                    14,
                    26,
                    0.0105f,
                    5.3f,
                    ToColor32(s.Look.Ground->PeakSnow),
                    ToColor32(s.Look.Ground->PeakRock),
                    [](const Scenery& of, float x) { return of.WideHeight(x); }})
        .Build();
}

void BuildFarFjord(Scenery& s)
{
    constexpr float Depth = 110;
    constexpr float Step = 8;
    const BiomeProfile& look = s.Look;
    const Extent along{s.From - 140, s.To + 140};
    const Color32 near = ColorOr(look.Waters->BackdropA, {46, 84, 110, 255}),
                  far = ColorOr(look.Waters->BackdropB, {20, 44, 70, 255}),
                  foam = ColorOr(look.Waters->BackdropC, {220, 232, 240, 255}), land = ToColor32(look.Ground->Apron);
    const float z = look.Waters->FarFjordZ, edge = s.ApronFar();
    MeshData water, shore;
    Sweep(water, along, Step, {near, far},
          [&](float x, std::size_t row) {
              return Vec3{x, FjordLevel(s, x), row == 0 ? z : z + Depth};
          });
    // Foam along the near waterline. It lies 2 cm above the water, or the two would flicker, and
    // its far edge wanders with the noise.
    Sweep(water, along, Step, {foam, near},
          [&](float x, std::size_t row) {
              return Vec3{x, FjordLevel(s, x) + 0.02f, row == 0 ? z - 0.3f : z + 1.1f + 0.8f * Noise(0.05f * x, 1.7f)};
          });
    Sweep(shore, along, Step, {land, Mix(land, ToColor32(look.Ground->HillMidB), 0.25f), {44, 48, 56, 255}},
          [&](float x, std::size_t row)
          {
              // Row 0 slips under the land's edge, row 1 is a bumpy slope about halfway, and row 2
              // ends 0.4 m under the water behind the waterline, so both seams are covered.
              const float level = FjordLevel(s, x);
              if (row == 2)
                  return Vec3{x, level - 0.4f, z + 0.4f};
              const float ground = s.ApronHeight(x, edge);
              if (row == 0)
                  return Vec3{x, ground - 0.05f, edge - 0.5f};
              return Vec3{x, Lerp(ground, level, 0.55f) + 0.25f * Noise(0.11f * x, 3.1f), Lerp(edge, z, 0.55f)};
          },
          {0, 0.6f, -0.8f});
    // Goes into the same mesh as the shore, so it has to come before shore is moved away.
    AddRidgeBeforeWater(shore, s, along);
    s.MakeMeshObject("FarFjord", std::move(water), look.Materials->WaterMaterial);
    s.MakeMeshObject("FarFjordShore", std::move(shore), look.Materials->ApronMaterial);

    const Color32 snow = ColorOr(look.Ground->PeakSnow, {242, 240, 242, 255}),
                  rock = ColorOr(look.Ground->PeakRock, {58, 63, 74, 255});
    // The back row can rise to about 42 m and the front one to about 31, so it shows above it. Its
    // colours lean towards the far hills, which makes it look more distant.
    PeakBuilder(s, {"FjordPeaksBack",
                    {s.From, s.To},
                    z + 150,
                    5,
                    30,
                    0.011f,
                    31.3f,
                    Mix(snow, ToColor32(look.Ground->HillFarA), 0.35f),
                    Mix(rock, ToColor32(look.Ground->HillFarB), 0.55f),
                    FjordLevel})
        .Build();
    PeakBuilder(s, {"FjordPeaks", {s.From, s.To}, z + 92, 1.5f, 24, 0.016f, 12.7f, snow, rock, FjordLevel}).Build();
    if (look.Waters->FarFjordCity)
        BuildFjordCity(s);
}
}
