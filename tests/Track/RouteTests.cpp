/*
 * Small courses and plain height functions are fed to the route helpers, and the numbers or meshes
 * that come back are held against limits. Nothing is drawn and no scene is needed. The tests share
 * no state. The mesh builders append to the lists they are given, so each check walks over the
 * finished vertices.
 */
#include <gtest/gtest.h>

#include "Core/Track/TrackProfile.h"
#include "Track/Course/BoxSight.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Props/GeyserEruption.h"
#include "Track/Routes/BridgeHump.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/RiverIce.h"

namespace Tornik::Track
{
using Core::SegmentSpec;

// Seen by a runner who comes towards the box, a lamp before it hides it, and one that was passed doesn't.
TEST(BoxSight, TellsWhatHidesABox)
{
    const auto course = Core::TrackProfile::Build(
        std::vector{SegmentSpec::Flat(100), SegmentSpec::ItemBox(4, 0), SegmentSpec::Flat(100)});
    ASSERT_FALSE(course.ItemBoxes().empty());
    const float box = course.ItemBoxes()[0];
    // A post 0.52 m wide and 4.7 m high; x counts from the box, z is its depth beside the lanes.
    const auto lampAt = [&](float x, float z = 3.12f) {
        return Bounds{{box + x - 0.26f, 0, z - 0.26f}, {box + x + 0.26f, 4.7f, z + 0.26f}};
    };
    EXPECT_EQ(BoxSight::Blocking(course, lampAt(-1), BoxSight::NearDepth), 0);
    EXPECT_EQ(BoxSight::Blocking(course, lampAt(3), BoxSight::NearDepth), 0);
    EXPECT_EQ(BoxSight::Blocking(course, lampAt(8), BoxSight::NearDepth), -1);
    // The same x as the first lamp, which did hide the box, so depth alone decides here.
    EXPECT_EQ(BoxSight::Blocking(course, lampAt(-1, 31), BoxSight::NearDepth), -1);

    // SignX is told no width. The bounds below, 1.8 m to each side of the answer, are what has to
    // stay clear of the box.
    const float x = BoxSight::SignX(course, box, 3.4f, 3.9f, 5.4f);
    EXPECT_NE(x, box);
    EXPECT_EQ(BoxSight::Blocking(course, {{x - 1.8f, 0, 3.4f}, {x + 1.8f, 5.4f, 3.9f}}, BoxSight::NearDepth), -1);
    // At 20 the box is over 80 m away, and an x that needs no move comes back exactly as it went
    // in.
    EXPECT_EQ(BoxSight::SignX(course, 20, 3.4f, 3.9f, 5.4f), 20);
}

TEST(GeyserEruption, SwellsBurstsAndSinks)
{
    EXPECT_EQ(GeyserEruption::At(0.45f, false).Jet, 0);
    EXPECT_EQ(GeyserEruption::At(0.45f, false).Dome, 0.5f);
    EXPECT_GT(GeyserEruption::At(1.6f, false).Jet, 0.99f);
    EXPECT_EQ(GeyserEruption::At(1.6f, false).Dome, 0);
    EXPECT_EQ(GeyserEruption::At(4, false).Jet, 0);
    EXPECT_GT(GeyserEruption::At(4, true).Jet, 0.99f); // it bursts again
    EXPECT_EQ(GeyserEruption::At(9, true).Cloud, 0);
}

TEST(LedgeShelf, CarriesRunnersFromItsLipToTheRock)
{
    constexpr float Top = 3, FrontZ = -0.6f, Slab = 0.5f;
    for (const LedgeStyle style :
         {LedgeStyle::LavaRock, LedgeStyle::WetRock, LedgeStyle::Sinter, LedgeStyle::SinterR2, LedgeStyle::WetRockR2})
    {
        MeshLists shelf;
        int piece = 40;
        LedgeShelf{LavaTones, style, Top, Slab, FrontZ, 3.7f}.Add(shelf, {10, 17}, piece);
        // The shelf moves the caller's counter on by 20, from 40 to 60, whatever the style.
        EXPECT_EQ(piece, 60);
        ASSERT_EQ(shelf.Positions.size(), shelf.Colors.size());
        for (const Vec3 p : shelf.Positions)
        {
            EXPECT_LE(p.Y, Top + 0.01f);
            EXPECT_GE(p.Y, Top - 1.5f);
            EXPECT_GE(p.Z, FrontZ - 0.65f); // the nearest lane stays free
        }
        float walkable = 0; // square metres that face up at the top
        for (std::size_t i = 0; i < shelf.Triangles.size(); i += 3)
        {
            const Vec3 a = shelf.Positions[shelf.Triangles[i]], b = shelf.Positions[shelf.Triangles[i + 1]],
                       c = shelf.Positions[shelf.Triangles[i + 2]];
            // The cross product is twice as long as the triangle's area, so half its Y is the area
            // seen from above. Faces that look down would subtract.
            const Vec3 up = Cross(b - a, c - a);
            if (a.Y == Top && b.Y == Top && c.Y == Top)
                walkable += up.Y / 2;
        }
        // Seven metres long and 4.3 deep makes 30.1 square metres; the limit above leaves 0.6 m
        // more depth, 34.3 in all.
        EXPECT_GE(walkable, 7 * (3.7f - FrontZ) - 0.01f);
        EXPECT_LE(walkable, 7 * (3.7f - FrontZ + 0.6f));
    }
}

TEST(RiverIce, LeavesPlatesFreeAndHasBanksOnlyAtItsEnds)
{
    const auto course = Core::TrackProfile::Build(std::vector{
        SegmentSpec::Flat(40), SegmentSpec{Core::TrackSegmentKind::CrackLake, 90, 2}, SegmentSpec::Flat(40)});
    const Core::IceSpan& river = course.IceStrips()[0];
    MeshLists ice, banks;
    RiverIce{course, 3, {124, 200, 242, 255}, {226, 246, 255, 255}, 1}.Add(ice, banks, {river.Start, river.End});
    ASSERT_FALSE(ice.IsEmpty() || banks.IsEmpty());
    // The centimetre lets a vertex lie on a plate's very edge.
    for (const Vec3 p : ice.Positions)
        for (const Core::PlateSpan& plate : course.Plates())
            EXPECT_FALSE(plate.Start + 0.01f < p.X && p.X < plate.End - 0.01f) << p.X;
    for (const Vec3 p : banks.Positions)
        EXPECT_LT(std::min(std::abs(p.X - river.Start), std::abs(p.X - river.End)), 2);
}

TEST(BridgeHump, ReachesFromFootToFoot)
{
    // The top is 10 high at 50 and falls half a metre per metre, so the feet are at 30 and 70.
    const auto hill = [](float x) { return std::max(0.0f, 10 - std::abs(x - 50) * 0.5f); };
    const Extent hump = FindHump({10, 90}, hill);
    EXPECT_NEAR(hump.From, 30, 1.01f);
    EXPECT_NEAR(hump.To, 70, 1.01f);
    const Extent half = FindHump({50, 90}, hill);
    EXPECT_EQ(half.From, 50) << "a stretch may begin at the top";
    EXPECT_NEAR(half.To, 70, 1.01f);
    const Extent level = FindHump({10, 90}, [](float) { return 3.0f; });
    // Without a rise the extent is empty, which is how a caller can tell that there's no hump.
    EXPECT_EQ(level.From, level.To);
}
}
