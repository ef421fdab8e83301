#include "Track/Scenery/BackWalls.h"

#include "Engine/Math/Noise.h"
#include "Engine/Render/Renderer.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/GroundLook.h"
#include "Track/Scenery/SceneryShapes.h"

namespace Tornik::Track::BackWalls
{
namespace
{
constexpr Color32 RiftA{72, 70, 68, 255}, RiftB{64, 63, 63, 255}, RiftC{48, 47, 50, 255}, RiftShade{22, 23, 26, 255},
    RiftScoria{96, 64, 54, 255}, RiftLichen{92, 92, 86, 255}, RiftMoss{96, 122, 62, 255}, RiftMossDark{62, 84, 44, 255};
// Where each layer begins, as a part of the wall's height, and how large its blocks are: 0 fine, 2 coarse.
constexpr std::array<float, 5> RiftCuts = {0, 0.22f, 0.45f, 0.52f, 0.75f};
constexpr std::array<int, 5> RiftKinds = {0, 1, 2, 0, 1};

class RiftWall
{
public:
    explicit RiftWall(Scenery& s)
        : _s(s), _from(s.Look.Ground->RiftWallFrom * s.LevelLength), _to(s.Look.Ground->RiftWallTo * s.LevelLength)
    {
        float at = 70;
        for (int i = 1; i <= 12; ++i)
        {
            _notches.push_back(at);
            at += 120 + 60 * Hash(i, 27);
        }
    }

    void Build()
    {
        for (int layer = 0; layer < static_cast<int>(RiftCuts.size()); ++layer)
            BuildLayer(layer);
        _s.MakeMeshObject("RiftWall", std::move(_mesh), _s.Look.Materials->RockMaterial);
    }

private:
    struct Block
    {
        int Layer;
        int Kind;
        bool IsCrown;
        float X0, X1, Y0, Y1;
        float Z;
        float Foot;
        int Number; // of its chance

        [[nodiscard]] float Chance(int salt) const { return Hash(Number, salt); }
    };

    void BuildLayer(int layer)
    {
        const int kind = RiftKinds[static_cast<std::size_t>(layer)];
        int number = 7919 * layer;
        for (float x = _from; x < _to; ++number)
        {
            const float chance = Hash(number, 1);
            const float width = kind == 0   ? 0.65f + 0.7f * chance
                                : kind == 1 ? 1.4f + 1.9f * chance
                                            : 3.2f + 3.4f * chance;
            AddBlockAt(layer, kind, x, std::min(x + width, _to), number);
            x += width;
        }
    }

    void AddBlockAt(int layer, int kind, float x0, float x1, int number)
    {
        const float middle = (x0 + x1) / 2;
        const float height = HeightAt(middle);
        if (height < 0.9f)
            return;
        const bool isLast = layer + 1 == static_cast<int>(RiftCuts.size());
        const float ground = _s.WideHeight(middle), foot = ground - 3;
        const float bottom = layer == 0 ? foot : Cut(layer, middle) + 0.05f;
        float top = height + ground + (isLast ? (Hash(number, 2) - 0.5f) * 0.9f : 0);
        bool isCrown = isLast;
        if (!isLast)
        {
            const float cut = std::min(Cut(layer + 1, middle), top);
            isCrown = cut >= top - 0.01f;
            top = isCrown ? cut : std::max(cut, bottom + 0.35f);
        }
        if (top - bottom <= 0.25f)
            return;
        const int broken = kind == 2 && Hash(number, 19) < 0.38f ? 1 : kind;
        const float back = (Noise(0.011f * middle, 5.5f) - 0.5f) * 4.6f + (Noise(0.04f * middle, 2.2f) - 0.5f) * 1.4f;
        Add({layer, broken, isCrown, x0 - 0.04f, x1 + 0.04f, bottom, top, _s.Look.Ground->RiftWallZ + back, foot,
             number});
    }

    [[nodiscard]] float HeightAt(float x) const
    {
        const BiomeProfile& look = _s.Look;
        float taper = Clamp01(std::min(x - _from, _to - x) / 30);
        const float gapFrom = look.Ground->RiftNotchFrom * _s.LevelLength,
                    gapTo = look.Ground->RiftNotchTo * _s.LevelLength;
        if (gapTo > gapFrom)
            taper = std::min(taper, 0.06f + 0.94f * Clamp01(std::max(gapFrom - x, x - gapTo) / 22));
        return (0.2f + 0.8f * taper) * Notch(x - _from) *
               (look.Ground->RiftWallHeight * (0.55f + 0.45f * Noise(0.018f * x, 3.1f)) *
                    (0.72f + 0.56f * Noise(0.0061f * x, 9.3f)) +
                2.6f * (Noise(0.07f * x, 7.7f) - 0.5f));
    }

    [[nodiscard]] float Notch(float along) const
    {
        for (const float at : _notches)
            if (const float away = std::abs(along - at); away < 14)
                return 0.4f + 0.6f * SmoothStep((away - 3) / 11);
        return 1;
    }

    // The wavy border below a layer.
    [[nodiscard]] float Cut(int layer, float x) const
    {
        const auto number = static_cast<float>(layer);
        const float wave =
            (Noise(0.045f * x + 3.3f * number, 1.7f) - 0.5f) * 1.6f + (Noise(0.17f * x + number, 6.1f) - 0.5f) * 0.5f;
        const float wall = _s.Look.Ground->RiftWallHeight;
        return _s.WideHeight(x) + wall * RiftCuts[static_cast<std::size_t>(layer)] + wave * std::min(1.0f, wall / 14);
    }

    [[nodiscard]] static Color32 FaceOf(const Block& b)
    {
        const float chance = b.Chance(5);
        if (b.Kind == 2)
            return Mix(RiftScoria, RiftC, 0.4f * chance);
        if (b.Kind == 1)
            return chance < 0.25f ? RiftLichen : chance < 0.7f ? RiftA : RiftB;
        return chance < 0.5f ? RiftC : RiftB;
    }

    void Add(const Block& b)
    {
        const Color32 face = FaceOf(b);
        const Color32 shade = Mix(face, RiftShade, b.Kind != 0 ? 0.35f : 0.55f);
        const Color32 upper =
            b.IsCrown ? Mix(face, RiftMossDark, 0.25f + 0.25f * b.Chance(9)) : Mix(face, RiftA, 0.15f);
        const Color32 top = b.IsCrown ? (b.Chance(6) < 0.65f ? RiftMoss : RiftMossDark)
                                      : (b.Chance(6) < 0.6f ? RiftMossDark : Mix(face, RiftMossDark, 0.5f));
        const float width = b.X1 - b.X0;
        const float tilt = std::min(1.1f, 0.4f * width) * (b.Chance(17) - 0.5f) * Clamp01((b.Y1 - b.Y0) * 0.35f);
        const float left = b.Y1 + tilt, right = b.Y1 - tilt, high = std::max(left, right);
        const float front =
            b.Z + 0.55f * static_cast<float>(b.Layer) + (b.Kind != 0 ? 0.5f : 0.35f) * (b.Chance(3) - 0.5f);
        const float back = b.IsCrown ? b.Z + 6 : front + 1.2f;
        const auto quad = [&](const Vec3(&corners)[4], const Color32(&colors)[4], Vec3 normal)
        { AddQuad(_mesh, corners, colors, normal); };
        quad({{b.X0, left, front}, {b.X1, right, front}, {b.X1, b.Y0, front}, {b.X0, b.Y0, front}},
             {upper, upper, shade, shade}, {0, 0, -1});
        quad({{b.X0, left, back}, {b.X0, left, front}, {b.X0, b.Y0, front}, {b.X0, b.Y0, back}},
             {RiftShade, face, shade, RiftShade}, {-1, 0, 0});
        quad({{b.X1, right, front}, {b.X1, right, back}, {b.X1, b.Y0, back}, {b.X1, b.Y0, front}},
             {face, RiftShade, RiftShade, shade}, {1, 0, 0});
        AddQuad(_mesh, {{b.X0, left, back}, {b.X1, right, back}, {b.X1, right, front}, {b.X0, left, front}}, top);
        AddQuad(_mesh,
                {{b.X0 - 0.05f, high, back},
                 {b.X1 + 0.05f, high, back},
                 {b.X1 + 0.05f, b.Y0, back},
                 {b.X0 - 0.05f, b.Y0, back}},
                RiftShade, {0, 0, -1});
        if (b.IsCrown || b.Chance(7) < 0.55f)
            AddMoss(b, face, front, left, right);
        AddJoint(b, front, std::min(left, right));
        if (b.Layer == 0)
            AddScree(b, shade, front);
    }

    void AddMoss(const Block& b, Color32 face, float front, float left, float right)
    {
        const float width = std::max(0.01f, b.X1 - b.X0);
        const float drop =
            std::min(b.Y1 - b.Y0 - 0.1f, b.IsCrown ? 0.5f + 0.9f * b.Chance(8) : 0.25f + 0.45f * b.Chance(8));
        const float inset = 0.18f * width * b.Chance(10);
        const float y0 = Lerp(left, right, inset / width), y1 = Lerp(right, left, inset / 2 / width);
        const float x0 = b.X0 + inset, x1 = b.X1 - inset / 2;
        const Color32 moss = b.Chance(11) < 0.6f ? RiftMoss : RiftMossDark, end = Mix(moss, face, 0.55f);
        AddQuad(_mesh,
                {{x0, y0 + 0.04f, front - 0.04f},
                 {x1, y1 + 0.04f, front - 0.04f},
                 {x1 - 0.1f, y1 - (0.6f + 0.4f * b.Chance(12)) * drop, front - 0.03f},
                 {x0 + 0.1f, y0 - drop, front - 0.03f}},
                {moss, moss, end, end}, {0, 0, -1});
    }

    // Dark gullies from top to bottom, one in 37 metres, where chance wants one.
    void AddJoint(const Block& b, float front, float top)
    {
        constexpr float Pitch = 37;
        const float middle = (b.X0 + b.X1) / 2;
        const float place = (middle - _from - 22) / Pitch;
        const int number = RoundHalfEvenToInt(static_cast<double>(place));
        if (_to - middle <= 12 || middle - _from <= 12 || Hash(number, 23) >= 0.5f ||
            std::abs(place - static_cast<float>(number)) * Pitch >= (b.X1 - b.X0) / 2 + 0.3f)
            return;
        const float at = _from + 22 + Pitch * static_cast<float>(number), half = 0.22f + 0.18f * Hash(number, 13);
        const float x0 = std::max(b.X0, at - half), x1 = std::min(b.X1, at + half), z = front - 0.05f;
        if (x0 < x1)
            AddQuad(_mesh, {{x0, top - 0.02f, z}, {x1, top - 0.02f, z}, {x1, b.Y0, z}, {x0, b.Y0, z}}, RiftShade,
                    {0, 0, -1});
    }

    void AddScree(const Block& b, Color32 shade, float front)
    {
        const float more = 1 + 1.6f * (1 - Notch((b.X0 + b.X1) / 2 - _from));
        const auto height = [&](float x) { return (1.4f + 1.2f * Noise(0.08f * x, 4.4f)) * more; };
        const float base = b.Foot + 3.2f, x0 = b.X0 - 0.03f, x1 = b.X1 + 0.03f;
        const Color32 stone = Mix(shade, RiftA, 0.3f), moss = Mix(shade, RiftMossDark, 0.55f);
        AddQuad(_mesh,
                {{x0, base + height(b.X0), front - 0.02f},
                 {x1, base + height(b.X1), front - 0.02f},
                 {x1, base - 0.4f, front - 3.5f},
                 {x0, base - 0.4f, front - 3.5f}},
                {stone, stone, moss, moss}, {0, 0, -1});
    }

    Scenery& _s;
    const float _from, _to;
    std::vector<float> _notches;
    MeshData _mesh;
};

// Whether one sees it behind a landmark that the level is known for.
bool IsBehindMark(const Scenery& s, Extent along, float z)
{
    constexpr float Before = 20; // metres that the camera is still away
    const BiomeProfile& look = s.Look;
    for (std::size_t i = 0; i < std::min(look.LandmarkAt.size(), look.LandmarkHero.size()); ++i)
    {
        const float mark = look.LandmarkAt[i] * s.LevelLength;
        const float depth = i < look.LandmarkDepth.size() ? look.LandmarkDepth[i] : 0;
        if (look.LandmarkHero[i] && depth < z && along.Contains(mark + Before * (1 / RaceEye::Share(depth, z) - 1)))
            return true;
    }
    return false;
}

struct ValleyPiece
{
    Object* Shown;
    float Advance; // to the next one, which overlaps it
};
ValleyPiece PlaceValleyPiece(Scenery& s, const Template& what, float x, int number)
{
    constexpr float Varies = 0.3f;  // of its height
    constexpr float Humble = 0.62f; // of it behind a landmark
    constexpr float Advance = 0.88f;
    constexpr float Stagger = 5; // every second one stands further back
    constexpr float Sunk = 2;
    const GroundLook& look = *s.Look.Ground;
    Object& wall = s.Place(what, {});
    const Bounds box = Scenery::WorldBounds(wall);
    const float z = look.ValleyWallZ + Stagger * static_cast<float>(number % 2);
    float scale = look.ValleyWallRise * (1 + Varies * (Noise(0.71f * static_cast<float>(number), 2.3f) - 0.5f)) *
                  RaceEye::FrameTop(z) / std::max(1.0f, box.Size().Y);
    if (IsBehindMark(s, {x, x + scale * box.Size().X}, z))
        scale *= Humble;
    const float taken = std::max(1.0f, box.Size().X * scale), middle = x + taken / 2;
    wall.SetLocal({middle, s.WideHeight(middle) - Sunk, z - scale * box.Min.Z}, {}, Vec3{scale, scale, scale});
    Scenery::NoShadows(wall);
    return {&wall, taken * Advance};
}

// Behind the way out it may be another one, and its end one of its own: as many pieces as close it.
void BuildValleyWall(Scenery& s)
{
    const GroundLook& look = *s.Look.Ground;
    if (look.ValleyWall.empty() || !s.Track || look.ValleyWallTo <= look.ValleyWallFrom)
        return;
    const float end = look.ValleyWallTo * s.LevelLength, exit = look.ValleyWallExitFrom * s.LevelLength;
    int i = 0;
    for (float x = look.ValleyWallFrom * s.LevelLength; x < end; ++i)
    {
        const TemplatePtr& what = look.ValleyWallExit && x >= exit
                                      ? look.ValleyWallExit
                                      : look.ValleyWall[static_cast<std::size_t>(i) % look.ValleyWall.size()];
        if (!what)
            return;
        ValleyPiece piece = PlaceValleyPiece(s, *what, x, i);
        if (look.ValleyWallEnd && x + piece.Advance >= end)
        {
            piece.Shown->Destroy();
            piece = PlaceValleyPiece(s, *look.ValleyWallEnd, x, i);
        }
        x += piece.Advance;
    }
}
}

void BuildBackWalls(Scenery& s)
{
    if (s.Track && s.Look.Ground->RiftWallTo > s.Look.Ground->RiftWallFrom)
        RiftWall(s).Build();
    BuildValleyWall(s);
}
}
