#pragma once

#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
struct BiomeProfile;
struct TrackSurface;

// A piece of the face that the course turns to the camera: its edges run straight from one end to the other.
struct Face
{
    float X0;
    float Top0;
    float X1;
    float Top1;
    float Bottom0;
    float Bottom1;
    float Z;

    [[nodiscard]] float Along(float x) const { return X1 == X0 ? 0 : Clamp01((x - X0) / (X1 - X0)); }
    [[nodiscard]] float TopAt(float x) const { return Top0 + (Top1 - Top0) * Along(x); }
    [[nodiscard]] float BottomAt(float x) const { return Bottom0 + (Bottom1 - Bottom0) * Along(x); }
    [[nodiscard]] float Slope() const { return X1 == X0 ? 0 : (Top1 - Top0) / (X1 - X0); }
    [[nodiscard]] float Highest() const { return std::max(Top0, Top1); }
    [[nodiscard]] float Lowest() const { return std::min(Bottom0, Bottom1); }
    // What of it lies between two lines that have these heights at its ends.
    [[nodiscard]] Face Between(Vec2 low, Vec2 high) const
    {
        return {X0,
                std::clamp(high.X, Bottom0, Top0),
                X1,
                std::clamp(high.Y, Bottom1, Top1),
                std::clamp(low.X, Bottom0, Top0),
                std::clamp(low.Y, Bottom1, Top1),
                Z};
    }
    [[nodiscard]] bool IsThinner(float than) const { return std::max(Top0 - Bottom0, Top1 - Bottom1) < than; }
    [[nodiscard]] bool Holds(float x) const { return X0 <= x && x < X1; } // so that neighbours draw a thing once
};

// Cuts a face into layers between lines that undulate along the course: `line` tells the height of each by its number
// and x, and lies within `reach` of its number times the period. Calls with the number of the upper line and the layer.
template <typename Line, typename Paint>
void ForLayers(const Face& face, float period, float reach, Line&& line, Paint&& paint)
{
    constexpr float Thinnest = 0.005f;
    const auto at = [&](int row) { return Vec2{line(row, face.X0), line(row, face.X1)}; };
    const int first = FloorToInt((face.Lowest() - reach) / period);
    const int last = CeilToInt((face.Highest() + reach) / period) + 2;
    Vec2 low = at(first - 1);
    for (int row = first; row <= last; ++row)
    {
        const Vec2 high = at(row);
        if (const Face layer = face.Between(low, high); !layer.IsThinner(Thinnest))
            paint(row, layer);
        low = high;
    }
}

// What lies below the grass: beds of rock, walls, sand, columns of basalt, crusts of lava. A course paints one column
// of half a metre after the other; patterns follow from x alone, and so go on from each to the next.
class FacePainter
{
public:
    FacePainter(MeshLists& to, const TrackSurface& surface, const BiomeProfile& look, float courseLength)
        : _to(to), _surface(surface), _look(look), _courseLength(courseLength)
    {
    }

    void BedFace(const Face& whole); // beds, or what the look has in their place here
    void StrataFace(const Face& face);
    void ColumnFace(const Face& face);
    void LavaCrustFace(const Face& face);
    void RoughBedFace(const Face& face);
    void LipMaki(const Face& lip); // scrub that hangs over a rough face

    [[nodiscard]] bool InSandFace(float x0, float x1) const;

private:
    struct Tones
    {
        Color32 Tone;
        Color32 Shadow;
    };

    // ---- FacePainter.cpp: even beds
    void SoftBeds(const Face& face);
    void SoftCrack(const Face& face);
    [[nodiscard]] Tones SoftBed(Color32 tone, float shade, bool isMarl) const;
    [[nodiscard]] bool SoftCracks() const;
    [[nodiscard]] bool InAshlar(float x0, float x1) const;
    [[nodiscard]] float SandAt(const Face& face, float x) const;
    [[nodiscard]] bool IsWithin(const std::vector<Vec2>& spans, float x0, float x1) const;

    // ---- FacePainter.Walls.cpp: cut stone, and sand
    void AshlarFace(const Face& face);
    void AshlarDress(const Face& face, Color32 mortar);
    void SandFace(const Face& face);

    // ---- FacePainter.Rocks.cpp: rough beds, strata, columns
    void BlockBand(int row, const Face& band, const Tones& tones);
    void RoughFeatures(const Face& face);
    void RoughFeature(const Face& face, int cell);
    void RoughCracks(const Face& face);
    [[nodiscard]] float StackWave(float x, float height) const;
    [[nodiscard]] float Bound(int boundary, float x) const;

    // ---- FacePainter.Lava.cpp
    void LavaSeams(const Face& face);
    void LavaTongue(int cell, const Face& face);
    void MossCushion(int cell, const Face& face, Color32 moss);
    void LavaScree(int cell, const Face& face);

    // From the upper to the lower colour.
    void GradientQuad(const Face& quad, Color32 above, Color32 below);
    void GradientQuad(const Face& quad, const Tones& tones) { GradientQuad(quad, tones.Tone, tones.Shadow); }
    void Para(Vec2 top, Vec2 bottom, float halfWidth, float z, Color32 color);
    void Tri(Vec2 a, Vec2 b, Vec2 c, float z, Color32 color); // clockwise

    MeshLists& _to;
    const TrackSurface& _surface;
    const BiomeProfile& _look;
    float _courseLength;
};
}
