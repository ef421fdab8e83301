#pragma once

#include "Track/Course/PitPainter.h"

namespace Tornik::Track
{
class QuayLevels;

// What a city's course turns to the camera: a coping, masonry that darkens with depth, and on it what its part of the
// town has: moorings, windows, niches with fountains, or the marble of a palace. Like all faces it is painted column by
// column, and what stands on it follows from x alone.
class CityWall
{
public:
    // Some of it goes to `painted`, triangles that are shown smooth.
    CityWall(const CoursePaint& paint, std::vector<std::uint32_t>& painted, const Core::TrackProfile& profile,
             const QuayLevels* quays);

    void Add(const Face& wall);

    // Where the quay behind the course is open, and so deep that water runs on below the course. A part of it: 0..1.
    [[nodiscard]] static bool IsOpenDeep(const BiomeProfile& look, float part);

private:
    enum class Style : std::uint8_t
    {
        Plain,
        Waterside,
        Windows,
        Palace
    };
    enum class StreetPiece : std::uint8_t
    {
        Rest,
        Fountain, // in a niche
        Niche,
        Basement,
        Ivy,
        Tiles
    };

    // ---- CityWall.cpp: the wall itself
    void AddCoping(const Face& wall);
    void AddMasonry(const Face& wall);
    bool AddPontoon(const Face& wall);
    [[nodiscard]] Color32 ToneAt(float x, float depth) const;
    [[nodiscard]] Style StyleAt(float x) const;
    [[nodiscard]] bool HasWaterBefore(float x) const;
    [[nodiscard]] bool IsQuayOpen(float x) const;
    // On a flight of steps the pattern follows its slope, not each step.
    [[nodiscard]] const Core::StairSpan* StairsAt(float x) const;
    [[nodiscard]] float LineAt(const Face& wall, float x) const;

    // ---- CityWall.Details.cpp
    void AddDetails(const Face& wall);
    void AddStones(const Face& wall);
    void AddStringCourse(const Face& wall, Style style);
    void AddRichBand(const Face& wall, Vec2 y, bool leavesNiches);
    [[nodiscard]] static StreetPiece StreetPieceAt(int bay);
    void AddStreetLife(float x, int bay, float top);
    void AddPilaster(float x, Extent y, Style style);
    void AddPanels(const Face& wall);
    void AddBasementWindow(float x, float top);
    void AddRing(float x, float y);
    void AddWindow(float x, float top, bool hasBox);
    void AddNiche(float x, float top, bool hasFountain);
    void AddFountain(float x, float bottom, float backZ, float frontZ);

    // ---- CityWall.Quay.cpp: by turns, in the middle of a bay
    void AddQuayLife(float x, int bay);
    [[nodiscard]] bool IsLevelBay(float x) const;
    [[nodiscard]] bool ReachesWater(float x) const; // with what stands before a wall
    // What a wall has comes in turns of four bays: a pair of some kind, and a rest.
    struct Turn
    {
        std::size_t Bay; // within it
        std::size_t Kind;
        bool IsDressed;
    };
    [[nodiscard]] static Turn TurnOf(int bay, std::size_t kinds);
    [[nodiscard]] static bool EndsTurn(int pilaster);
    void AddBoatArch(float x, float top);
    void AddIvy(float x, float top);
    void AddTiles(float x, float top);
    void AddQuaySteps(float x, float top);
    void AddLandingStage(float x, float top);

    // Shapes. A top is higher than its bottom, unless it lies behind it: then one looks down on it.
    void Front(Extent x, Vec2 top, Vec2 bottom, float topZ, float bottomZ, Color32 color);
    void Front(Extent x, Extent y, float z, Color32 color) { Front(x, {y.To, y.To}, {y.From, y.From}, z, z, color); }
    void Side(float x, Extent y, Extent z, Color32 color); // seen from both sides
    template <typename At>
    void Ring(int segments, float turn, float inner, float outer, At&& at, Color32 color)
    {
        const auto on = [&](int i, float radius)
        {
            const float angle = turn * static_cast<float>(i) / static_cast<float>(segments);
            return at(radius * std::cos(angle), radius * std::sin(angle));
        };
        for (int i = 0; i < segments; ++i)
            TrackMesh::Face(_to, on(i + 1, inner), on(i + 1, outer), on(i, outer), on(i, inner), color);
    }
    void Paint(std::size_t from);
    [[nodiscard]] std::size_t Now() const { return _to.Triangles.size(); }

    MeshLists& _to;
    std::vector<std::uint32_t>& _painted;
    const CoursePaint _paint;
    const TrackSurface& _surface;
    const TrackColors& _colors;
    const BiomeProfile& _look;
    const Core::TrackProfile& _profile;
    const QuayLevels* const _quays; // of a city by the sea
    const float _z;
};
}
