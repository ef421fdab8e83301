/*
 * Meshes are checked by what can be measured on them: the volume they enclose, their counts of
 * vertices and triangles, their colours and how far they reach. The volume finds holes and faces
 * turned the wrong way without a look at single triangles. The counts rest on a fixed number of
 * vertices for each part, so a builder that shares or splits vertices differently needs new
 * numbers here.
 */
#include <gtest/gtest.h>

#include <array>

#include "Core/Track/TrackProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
namespace
{
constexpr Color32 Red{255, 0, 0, 255}, Blue{0, 0, 255, 255};
const TrackMesh::PaintCorner PaintRed = [](int, float, float) { return Red; };

// What the triangles enclose when all of them face outwards; less with holes or with faces turned inwards.
float Volume(const MeshLists& lists)
{
    // Each triangle and the origin span a tetrahedron, and the product is six times its signed
    // volume. Over a closed body the parts outside cancel out, wherever the body lies.
    float six = 0;
    const auto at = [&](std::size_t i) { return lists.Positions[lists.Triangles[i]]; };
    for (std::size_t i = 0; i < lists.Triangles.size(); i += 3)
        six += Dot(at(i), Cross(at(i + 1), at(i + 2)));
    return six / 6;
}

Core::TrackProfile FlatCourse()
{
    return Core::TrackProfile::Build(std::array{Core::SegmentSpec::Flat(100)});
}
}

TEST(TrackMesh, BodiesAreClosedAndFaceOutwards)
{
    MeshLists box;
    TrackMesh::AddBox(box, {1, 3}, {2, 5}, {-1, 4}, Red, Blue);
    // Two by three by five metres.
    EXPECT_FLOAT_EQ(Volume(box), 30);
    // Vertices 8 to 11 are the top, as 8 / 4 to 11 / 4 all give 2, so the order of the sides
    // matters here.
    for (std::size_t i = 0; i < box.Colors.size(); ++i) // four to a side; the top alone has its own colour
        EXPECT_EQ(box.Colors[i], i / 4 == 2 ? Blue : Red);

    // Drawn either way round, and with a corner that goes inwards.
    const std::vector<Vec2> arrow = {{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}};
    // The arrow's area is 10, its notch taken off. As the volume is 10 too, the 0.5 is half the
    // depth and the body is 1 m thick.
    for (const auto& outline : {arrow, std::vector<Vec2>(arrow.rbegin(), arrow.rend())})
    {
        MeshLists body;
        TrackMesh::ExtrudePolygon(body, outline, 0.5f, PaintRed);
        EXPECT_NEAR(Volume(body), 10, 1e-4f);
    }

    MeshLists rock;
    TrackMesh::RockLump(rock, {10, 2, 1}, {2, 1, 1}, 5, {Red, Red, Red});
    // Turned inside out, the lump would come out negative.
    EXPECT_GT(Volume(rock), 2);
}

TEST(TrackMesh, LargeOutlinesKeepWithinTheirLimit)
{
    // A circle's ends are its corners less two. With more than 1003 they stay open.
    for (const auto& [corners, triangles] : {std::pair{1003, 1001u}, {1004, 1000u}})
    {
        std::vector<Vec2> circle;
        for (int i = 0; i < corners; ++i)
        {
            const float angle = 2 * Pi * static_cast<float>(i) / static_cast<float>(corners);
            circle.push_back({100 * std::cos(angle), 100 * std::sin(angle)});
        }
        MeshLists body;
        TrackMesh::ExtrudePolygon(body, circle, 1, PaintRed);
        // Two ends and two triangles for each side. Both cases come to 4008, since the sides are
        // complete even where an end stays open.
        EXPECT_EQ(body.Triangles.size() / 3, 2 * triangles + 2 * static_cast<unsigned>(corners));
    }
}

TEST(TrackMesh, MarksFitTheirStretch)
{
    const Core::TrackProfile course = FlatCourse();
    struct Case
    {
        float Length;
        std::size_t Chevrons;
        std::size_t Streaks; // of sheen on ice
    };
    // A stretch too short for a mark gets none, rather than one that sticks out: 1.2 m is too
    // little for a chevron, 1.7 m holds one.
    for (const Case& c : {Case{1.2f, 0, 0}, {1.7f, 1, 0}, {3.5f, 2, 2}})
    {
        MeshLists marks, ice;
        TrackMesh::Chevrons(marks, course, 10, 10 + c.Length, 3, Red, Blue);
        // Eight vertices make one chevron.
        EXPECT_EQ(marks.Positions.size(), c.Chevrons * 8) << c.Length;
        if (c.Chevrons == 2)
        {
            EXPECT_EQ(marks.Colors.front(), Red);
            EXPECT_EQ(marks.Colors.back(), Blue);
        }
        TrackMesh::IceSheet(ice, course, 10, 10 + c.Length, 3, Red, Blue);
        // Only the sheen is Blue, with four vertices to a streak.
        EXPECT_EQ(std::ranges::count(ice.Colors, Blue), static_cast<std::ptrdiff_t>(c.Streaks * 4)) << c.Length;
        float end = 0;
        for (const Vec3 p : ice.Positions)
            end = std::max(end, p.X);
        // The sheet itself ends exactly with its stretch, also where there's no room for streaks.
        EXPECT_FLOAT_EQ(end, 10 + c.Length);
    }
}
}
