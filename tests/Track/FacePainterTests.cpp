/*
 * Lets FacePainter draw columns of rock, wall and sand into plain mesh lists and examines the
 * triangles, without a scene. The first test draws a whole hilly course with each way of painting
 * and looks for holes, wrongly turned faces and corners above the ground. The second draws single
 * columns and finds large stones by their depth.
 */
#include <gtest/gtest.h>

#include "Track/Course/CourseLook.h"
#include "Track/Course/FacePainter.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/TrackSurface.h"

namespace Tornik::Track
{
namespace
{
// Looks at the triangles from the front: Z is dropped, and it doesn't matter which way they are
// turned.
bool IsCovered(const MeshLists& lists, Vec2 point)
{
    for (std::size_t i = 0; i < lists.Triangles.size(); i += 3)
    {
        const auto corner = [&](std::size_t k)
        {
            const Vec3 p = lists.Positions[lists.Triangles[i + k]];
            return Vec2{p.X, p.Y};
        };
        if (TrackMesh::PointInTri(point, corner(0), corner(1), corner(2)))
            return true;
    }
    return false;
}
}

// Column after column, up hill and down: the camera must never look through a face, nor at the back of one, and
// nothing may stand out over the ground.
TEST(FacePainter, CoversAllBelowTheGroundAndNothingAbove)
{
    BiomeProfile beds, rough, blocks, ashlar, sand, dune;
    rough.Course->StrataRough = blocks.Course->StrataRough = blocks.Course->StrataBlocks = ashlar.Course->AshlarVary =
        true;
    ashlar.Course->AshlarSpans = sand.Course->SandFaceSpans = {{0, 1}};
    dune.Course->StrataRough = true;
    // Spans are fractions of the course: with a length of 12 the sand lies from 3.6 to 7.2, so
    // both its borders fall inside a column and are tested too.
    dune.Course->SandFaceSpans = {{0.3f, 0.6f}};
    const struct
    {
        const char* Name;
        const BiomeProfile* Look;
        void (FacePainter::*Paint)(const Face&);
    } faces[] = {{"beds", &beds, &FacePainter::BedFace},      {"rough", &rough, &FacePainter::BedFace},
                 {"blocks", &blocks, &FacePainter::BedFace},  {"ashlar", &ashlar, &FacePainter::BedFace},
                 {"sand", &sand, &FacePainter::BedFace},      {"dune", &dune, &FacePainter::BedFace},
                 {"strata", &beds, &FacePainter::StrataFace}, {"columns", &beds, &FacePainter::ColumnFace},
                 {"lava", &beds, &FacePainter::LavaCrustFace}};
    constexpr float Length = 12, Depth = 4, Grass = 0.32f;
    const auto top = [](float x) { return 3 * std::sin(x * 0.4f); };
    for (const auto& face : faces)
    {
        TrackSurface surface;
        surface.HasLenses = true;
        MeshLists lists;
        FacePainter painter(lists, surface, *face.Look, Length);
        for (float x = 0; x < Length; x += 0.5f)
            (painter.*face.Paint)({x, top(x), x + 0.5f, top(x + 0.5f), top(x) - Depth, top(x + 0.5f) - Depth, -3.08f});
        for (float x = 0.13f; x < Length; x += 0.31f)
            for (float down = 0.3f; down < Depth - 0.1f; down += 0.17f)
                ASSERT_TRUE(IsCovered(lists, {x, top(x) - down})) << face.Name << " at " << x << ", " << down;
        for (std::size_t i = 0; i < lists.Triangles.size(); i += 3)
        {
            const Vec3 a = lists.Positions[lists.Triangles[i]];
            const Vec3 b = lists.Positions[lists.Triangles[i + 1]] - a, c = lists.Positions[lists.Triangles[i + 2]] - a;
            // This is the Z of the face's normal, which must not point away from the camera.
            // Corners at (0, 0), (0, 1) and (1, 0) give 0 - 1 = -1 and pass, as do faces seen
            // edge-on.
            ASSERT_LE(b.X * c.Y - b.Y * c.X, 1e-4f) << face.Name;
        }
        for (const Vec3 p : lists.Positions)
            ASSERT_LT(p.Y, top(p.X) + Grass) << face.Name << " at " << p.X;
    }
}

// A wall gets large stones where it begins and where it ends, and nowhere else.
TEST(FacePainter, SetsQuoinsAtTheEndsOfAWall)
{
    BiomeProfile look;
    look.Course->AshlarVary = true;
    // On a course of 40 m the wall stands from 10 to 30, so the columns at 10 and 29.5 hold its
    // ends.
    look.Course->AshlarSpans = {{0.25f, 0.75f}};
    const auto quoins = [&](float x)
    {
        MeshLists lists;
        FacePainter(lists, {}, look, 40).BedFace({x, 0, x + 0.5f, 0, -4, -4, 0});
        // The column's front is at Z = 0, so corners at exactly -0.045 are those of stones that
        // stand out from it.
        return std::ranges::count_if(lists.Positions, [](Vec3 p) { return p.Z == -0.045f; });
    };
    EXPECT_GT(quoins(10), 0);
    EXPECT_EQ(quoins(20), 0);
    EXPECT_GT(quoins(29.5f), 0);
    EXPECT_EQ(quoins(31), 0);

    // One that begins with the course goes on before its start.
    look.Course->AshlarSpans = {{0, 0.5f}};
    EXPECT_EQ(quoins(0), 0);
    EXPECT_EQ(quoins(-20), 0);
    EXPECT_GT(quoins(19.5f), 0);
}
}
