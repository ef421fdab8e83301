/*
 * Checks that a built course shows its runners, bears them and signs its forks rightly. Sight
 * gathers the triangles of the course in world space and answers two questions with the same ray
 * test: whether a runner is seen from the camera, and whether a deck is under his feet. It is a
 * snapshot, so the tests make a new one after each build. The other tests compare heights from
 * CourseLayout, or build one card under a chosen look and examine the objects by name, bounds and
 * corners.
 */
#include <set>
#include <unordered_map>

#include "CourseViewTest.h"
#include "Track/Course/BoxSight.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/RouteLook.h"

namespace Tornik::Track
{
namespace
{
constexpr float PlayerZ = -1.8f; // the nearest lane

// What a course, as it was last built, hides from the camera.
class Sight
{
public:
    // Takes the owner's own mesh and those of its direct children, not of their children.
    // Destroyed parts may still be in the list and would hide runners behind things that are gone.
    // Rubble of a cave-in is left out, so it counts neither as cover nor as floor.
    explicit Sight(const TrackView& view)
    {
        Add(view.Owner());
        for (int i = 0; i < view.Owner().ChildCount(); ++i)
            if (const Object& part = view.Owner().Child(i);
                !part.IsDestroyed() && !part.Name.starts_with("CaveInRubble"))
                Add(part);
    }

    // Feet or head, while the camera is as far ahead as it is at cruise speed.
    [[nodiscard]] bool ShowsRunner(Vec3 feet, float cameraY) const
    {
        // The eye is 3.2 m further along X than the feet, as IsHidden needs it. One visible point
        // of the two, 0.3 m or 1.25 m above the feet, is enough.
        const Vec3 eye{feet.X + 3.2f, cameraY, -11};
        return !IsHidden(feet + Vec3{0, 0.3f, 0}, eye) || !IsHidden(feet + Vec3{0, 1.25f, 0}, eye);
    }

    // Planks have joints.
    [[nodiscard]] bool Bears(Vec3 feet) const
    {
        // Looks straight down from 0.4 m above the feet to 0.4 m below them; a face in between
        // that is turned upwards is the floor. If the first line falls into a joint, a second one
        // 0.15 m further on may still hit.
        constexpr Vec3 Near{0, 0.4f, 0};
        return IsHidden(feet - Near, feet + Near) ||
               IsHidden(feet - Near + Vec3{0.15f, 0, 0}, feet + Near + Vec3{0.15f, 0, 0});
    }

private:
    using Triangle = std::array<Vec3, 3>;

    void Add(const Object& part)
    {
        const auto* shown = part.Get<MeshRenderer>();
        if (!shown || !shown->Mesh)
            return;
        const Matrix place = part.LocalToWorld();
        const MeshData& mesh = shown->Mesh->Data();
        for (const auto& corners : mesh.Submeshes)
            for (std::size_t i = 0; i < corners.size(); i += 3)
            {
                const auto at = [&](std::size_t k) { return place.Point(mesh.Positions[corners[i + k]]); };
                const Triangle face{at(0), at(1), at(2)};
                const auto [from, to] = std::minmax({face[0].X, face[1].X, face[2].X});
                // A face is listed under each metre that it touches: one from X = 3.8 to 5.1 is
                // under 3, 4 and 5. A line then needs only the metres it crosses.
                for (int metre = FloorToInt(from); metre <= FloorToInt(to); ++metre)
                    _byMetre[metre].push_back(face);
            }
    }
    // The point must not be further along X than the eye, or the loop never runs and nothing
    // counts as hidden. A face listed under several metres may be tested again, which doesn't
    // change the answer.
    [[nodiscard]] bool IsHidden(Vec3 point, Vec3 eye) const
    {
        for (int metre = FloorToInt(point.X); metre <= FloorToInt(eye.X); ++metre)
            if (const auto found = _byMetre.find(metre);
                found != _byMetre.end() &&
                std::ranges::any_of(found->second, [&](const Triangle& face) { return Hides(face, eye, point); }))
                return true;
        return false;
    }
    // Only faces turned to the eye hide something; for others, and for those parallel to the line,
    // way stays 0 and is refused, which also avoids dividing by zero. Between the eye at 0 and the
    // point at 1, way is where the line meets the plane: an eye at 5.4, a point at 4.6 and a deck
    // at 5 give -0.4 / -0.8 = 0.5. Hits on an edge count, so no line slips between two triangles
    // that share it.
    static bool Hides(const Triangle& face, Vec3 eye, Vec3 point)
    {
        const Vec3 normal = Cross(face[1] - face[0], face[2] - face[0]);
        const float facing = Dot(normal, point - eye);
        const float way = facing < 0 ? Dot(normal, face[0] - eye) / facing : 0;
        const Vec3 hit = eye + (point - eye) * way;
        const auto isInside = [&](std::size_t i)
        { return Dot(Cross(face[(i + 1) % 3] - face[i], hit - face[i]), normal) >= 0; };
        return 0 < way && way < 1 && isInside(0) && isInside(1) && isInside(2);
    }

    std::unordered_map<int, std::vector<Triangle>> _byMetre;
};
}

TEST(CourseLayout, KeepsHeadsInSight)
{
    // The line of sight from 1.7 m above a deck at 2 m to a head at 1.3 m, where a cover begins 11 m from the camera.
    const auto under = CourseLayout::LowerRunnerMargin(2, 1.75f, 0, 1.3f);
    // The line drops 2.4 m in 12.8 m, so after 11 m it is at 3.7 - 2.0625 = 1.6375, which leaves
    // 0.1125 m below the cover at 1.75.
    EXPECT_NEAR(under.Sight, 1.75f - (3.7f - 11 * 2.4f / 12.8f), 1e-5f);
    EXPECT_NEAR(under.Head, 0.45f, 1e-5f);
    // A tunnel is shown 2.2 m high where its hill has room for that.
    EXPECT_NEAR(CourseLayout::TunnelHeadMargin(4, 0, 1.6f, 1).Head, 2.2f - 1.6f, 1e-5f);
    // With 2 in place of 4 the tunnel is only 1.7 m high, and a head at 1.6 m keeps 0.1 m.
    EXPECT_NEAR(CourseLayout::TunnelHeadMargin(2, 0, 1.6f, 1).Head, 1.7f - 1.6f, 1e-5f);
    EXPECT_GT(CourseLayout::TunnelHeadMargin(4, 0, 1.6f, 1).Sight, 0);

    // The rail starts 0.9 m below the deck, at 4.1, and is still there at 12. At 25, midway
    // between start and end, half the rise of 3 is added, and at 60, past the end, all of it.
    const Core::FerrySpan car{.Start = 10, .End = 40, .DeckLength = 10, .TopY = 5, .Rise = 3};
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 12), 4.1f);
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 25), 5.6f);
    EXPECT_FLOAT_EQ(CourseLayout::RackRailY(car, 60), 7.1f);
}

// Nothing of a deck is over or in the nearest lane, and whoever runs below it or through a tunnel is seen, at least his
// feet or his head.
TEST_F(CourseViewTest, LeavesTheNearestLaneFreeBelowEveryDeck)
{
    constexpr float LipReach = 0.6f; // of natural rock
    const float front = Lanes::UpperDeckFrontZ(View.HalfWidth()) - LipReach;
    const auto isGround = [](const std::string& name)
    {
        return std::ranges::any_of(std::array{"Route_QuayPit", "Route_Stair", "Route_Coast", "Route_Kordon",
                                              "Route_HarborFace", "Route_GalataBridge", "Route_GalataAbutment",
                                              "Route_GalataWater", "Route_MudField", "Route_PondRim",
                                              "Route_KuzeyBridge"},
                                   [&](const char* ground) { return name.starts_with(ground); });
    };
    std::set<Core::DeckKind> seen;
    ForEveryLevel(
        [&]
        {
            for (int i = 0; i < View.Owner().ChildCount(); ++i)
            {
                const Object& part = View.Owner().Child(i);
                const auto* shown = part.Get<MeshRenderer>();
                if (!shown || part.IsDestroyed() || !part.Name.starts_with("Route") || isGround(part.Name))
                    continue;
                // Runners keep in front of the trams on it.
                const float limit = part.Name.starts_with("Route_Pasaj_") ? Lanes::TramDeckFrontZ : front;
                // Starts at the limit and changes only when a corner is nearer to the camera, so
                // the exact comparison holds if none is, and otherwise the message shows how far
                // the part stands out.
                float nearest = limit;
                for (const Vec3 corner : shown->Mesh->Data().Positions)
                    nearest = std::min(nearest, part.LocalToWorld().Point(corner).Z);
                EXPECT_EQ(nearest, limit) << part.Name;
            }
            const Sight sight(View);
            for (const Core::LedgeSpan& deck : Course->Ledges())
                for (float x = deck.Start + 0.25f; x < deck.End; x += 1)
                {
                    constexpr float Headroom = 1.2f;
                    // The lower of the two ways is tested, be it the ground below a deck or a deck
                    // below the ground. With the ground at 0 and the deck at 3, the feet are at 0
                    // and the eye at 1.7. Where the two are less than 1.2 m apart, nobody fits
                    // between them.
                    const float ground = Course->HeightAt(x), floor = std::min(ground, deck.TopY);
                    if (!Course->HasGround(x) || std::abs(ground - deck.TopY) < Headroom)
                        continue;
                    seen.insert(deck.Kind);
                    EXPECT_TRUE(sight.ShowsRunner({x, floor, PlayerZ}, floor + 1.7f))
                        << "kind " << static_cast<int>(deck.Kind) << " at " << x;
                }
        });
    // Only kinds that got as far as the sight check are in the set, so the test can't pass by
    // skipping nearly all decks.
    EXPECT_GT(seen.size(), 15u);
}

TEST_F(CourseViewTest, BearsRunnersOfAllLanesOnEveryDeck)
{
    std::set<Core::DeckKind> seen;
    ForEveryLevel(
        [&]
        {
            const Sight sight(View);
            for (std::size_t i = 0; i < Course->Ledges().size(); ++i)
            {
                const Core::LedgeSpan& deck = Course->Ledges()[i];
                // DepthOf turns a lane into a Z for a given runner and course, so this one is put
                // on the deck by index, height and X.
                Core::RunnerState runner;
                runner.LedgeIndex = static_cast<std::int32_t>(i);
                runner.Y = deck.TopY;
                // Staying 0.6 m away from both ends keeps the two HasFloor checks on the deck. A
                // place with a hole that close on either side is let pass, and the others must
                // bear.
                for (runner.X = deck.Start + 0.6f; runner.X < deck.End - 0.6f; ++runner.X)
                    for (const float lane : {-1.8f, -0.6f, 1.8f})
                        EXPECT_TRUE(!deck.HasFloor(runner.X - 0.6f) || !deck.HasFloor(runner.X + 0.6f) ||
                                    sight.Bears({runner.X, runner.Y, Lanes::DepthOf(lane, runner, *Course)}))
                            << "kind " << static_cast<int>(deck.Kind) << " at " << runner.X << ", lane " << lane;
                seen.insert(deck.Kind);
            }
        });
    EXPECT_GT(seen.size(), 20u);
}

TEST_F(CourseViewTest, ShowsRunnersOfAllLanesInTunnels)
{
    for (const auto& [world, kind, height] : {std::tuple{"Biome_Kuzey", Core::TrackSegmentKind::SnowTunnel, 2.6f},
                                              {"Biome_Alpler", Core::TrackSegmentKind::CaveIn, 4.0f}})
    {
        View.ApplyBiome(BiomeProfile::Find(world));
        Build({SegmentSpec::Flat(40), {kind, 76, height}, SegmentSpec::Flat(40)});
        Frames(1);
        const Sight sight(View);
        const Core::LedgeSpan& tunnel = Course->Ledges()[0];
        // The eye is 1.9 m above the course's HeightAt, while the feet are at the tunnel's own
        // TopY.
        for (float x = tunnel.Start + 0.25f; x < tunnel.End; x += 0.5f)
            for (const float z : {PlayerZ, 0.0f, 1.8f})
                EXPECT_TRUE(sight.ShowsRunner({x, tunnel.TopY, z}, Course->HeightAt(x) + 1.9f))
                    << world << " at " << x << ", " << z;
    }
}

// Where a builder declines, because its world is another's: on piers behind the lanes, with darts along its front.
TEST_F(CourseViewTest, PutsAPlainSlabWhereAWorldHasNoBetter)
{
    const std::vector jump = {SegmentSpec::Flat(40), SegmentSpec::SkiJump(120, 4), SegmentSpec::Flat(40)};
    Build(jump);
    ASSERT_TRUE(Find("Route_Landing_0"));
    const Core::LedgeSpan& deck = Course->Ledges()[0];
    const MeshData& slab = Find("Route_Landing_0")->Get<MeshRenderer>()->Mesh->Data();
    float foot = deck.TopY;
    for (const Vec3 p : slab.Positions)
    {
        foot = std::min(foot, p.Y);
        // Over the lanes the slab may reach only 0.51 m below the deck's top; what goes deeper has
        // to stand behind them.
        EXPECT_TRUE(p.Z >= Lanes::DeepLaneBackZ || p.Y >= deck.TopY - 0.51f) << p.X;
    }
    EXPECT_LT(foot, Course->HeightAt(deck.Start + 0.8f));
    // Each dart is one triangle with three corners of its own, so these are five darts of one
    // colour and four of the other.
    EXPECT_EQ(std::ranges::count(slab.Colors, ToColor32(TrackColors{}.Boost)), 3 * 5);
    EXPECT_EQ(std::ranges::count(slab.Colors, ToColor32(TrackColors{}.BoostAlt)), 3 * 4);

    View.ApplyBiome(BiomeProfile::Find("Biome_Alpler"));
    Build(jump);
    Frames(1);
    EXPECT_TRUE(Find("Route_Landing_0"));
    EXPECT_TRUE(Find("ForkSign_Landing"));
}

// Ready-made pieces join without gaps, and bear runners where the race does.
TEST_F(CourseViewTest, FillsDecksWithPieces)
{
    using Kind = Core::TrackSegmentKind;
    View.ApplyBiome(BiomeProfile::Find("Biome_Izlanda"));
    for (const auto& [card, name, boards] :
         {std::tuple{SegmentSpec{Kind::BoardwalkCard, 56, 3}, "Route_Boardwalk_0_", 0.5f},
          {{Kind::CurtainCard, 60, 2.4f}, "Route_CavePath_0_", 0.13f}})
    {
        Build({SegmentSpec::Flat(40), card, SegmentSpec::Flat(40)});
        Frames(1);
        const Core::LedgeSpan& deck = Course->Ledges()[0];
        float end = deck.Start;
        // Runs until a number has no piece. Each piece must begin where the last one ended, and if
        // there are none, end stays at the deck's start and the check after the loop fails.
        for (int i = 0; Object* piece = Find(name + std::to_string(i)); ++i)
        {
            EXPECT_FLOAT_EQ(piece->LocalPosition().Y, deck.TopY - boards);
            const Bounds shown = WorldBoundsOf(*piece);
            EXPECT_NEAR(shown.Min.X, end, 0.1f) << name << i;
            end = shown.Max.X;
        }
        EXPECT_NEAR(end, deck.End, 0.1f) << name;
    }
}

TEST_F(CourseViewTest, BuildsDecksOfSnowAndLavaInEveryWorld)
{
    using Kind = Core::TrackSegmentKind;
    // Elsewhere is the object expected under the look that the fixture starts with, AtHome the one
    // under World. Two cards have the same name in both.
    struct Case
    {
        SegmentSpec Card;
        const char* Elsewhere;
        const char* World;
        const char* AtHome;
    };
    const std::array cases = {
        Case{{Kind::SnowTunnel, 76, 2.6f}, "Route_SnowTunnel_0", "Biome_Kuzey", "Route_Tykky_0_0"},
        Case{{Kind::CrackLake, 90, 2}, "Route_Shore_0", "Biome_Kuzey", "Route_SnowSnow_0"},
        Case{{Kind::AvalancheBridge, 78, 2}, "Route_IceBridge_0", "Biome_Kuzey", "Route_SnowIce_0"},
        Case{{Kind::IceFallCard, 60, 3.9f}, "Route_IceCap_0", "Biome_Kuzey", "Route_IceFall_0"},
        Case{{Kind::ConvoyCard, 80, 3.4f}, "Route_SnowDrift_0", "Biome_Kuzey", "Route_SnowDrift_0"},
        Case{{Kind::LavaRiverCard, 84, 2.6f}, "Route_AshPath_0", "Biome_Izlanda", "Route_NaturalLedge_0"},
        Case{{Kind::SignalBeachCard, 60, 3}, "Route_BasaltSteps_0", "Biome_Izlanda", "Route_BasaltSteps_0_0"},
        Case{{Kind::LavaFallCard, 88, 2.2f}, "Route_BasaltArch_0", "Biome_Izlanda", "Route_BasaltArch_0"},
    };
    const auto build = [&](const SegmentSpec& card)
    {
        Build({SegmentSpec::Flat(40), card, SegmentSpec::Flat(40)});
        Frames(1);
    };
    // This loop has to come first, as an applied look stays for the builds that follow.
    for (const Case& c : cases)
    {
        build(c.Card);
        EXPECT_TRUE(Find(c.Elsewhere)) << c.Elsewhere;
    }
    for (const Case& c : cases)
    {
        View.ApplyBiome(BiomeProfile::Find(c.World));
        build(c.Card);
        EXPECT_TRUE(Find(c.AtHome)) << c.AtHome;
    }
}

// The sign shows an arch only where the bridge has one.
TEST_F(CourseViewTest, SignsAnIceBridgeAsItIsBuilt)
{
    auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Kuzey"));
    // Both passes share one look, and the cleared prefab is not put back, so the plain bridge must
    // be the second.
    for (const bool isPlain : {false, true})
    {
        if (isPlain)
            look->Routes->SnowBridgePrefab = nullptr;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::AvalancheBridge, 78, 2}, SegmentSpec::Flat(40)});
        Frames(1);
        ASSERT_TRUE(Find("ForkSign_IceBridge"));
        EXPECT_EQ(Find("ForkSign_IceBridge")->FindChild("Up")->IsActive(), isPlain);
    }
}

TEST_F(CourseViewTest, SignsForksWhereNoBoxIsHidden)
{
    int signs = 0;
    for (const Core::LevelRef level : {Core::LevelRef{1, 5}, {1, 9}, {2, 6}, {3, 2}})
    {
        BuildLevel(level);
        for (Object* const sign : ForkSigns())
        {
            ++signs;
            // A result below 0 means that the sign hides no box.
            EXPECT_LT(BoxSight::Blocking(*Course, WorldBoundsOf(*sign), BoxSight::NearDepth), 0)
                << sign->Name << " at " << WorldBoundsOf(*sign).Center().X;
        }
    }
    EXPECT_GT(signs, 12);
}

// A board with a box below sends one down there.
TEST_F(CourseViewTest, SignsABoxOnlyWhereOneLies)
{
    int promises = 0;
    for (const Core::LevelRef level : {Core::LevelRef{2, 6}, {2, 7}, {4, 8}, {4, 9}})
    {
        BuildLevel(level);
        for (Object* const sign : ForkSigns())
        {
            if (!sign->FindChild("Box")->IsActive())
                continue;
            ++promises;
            const float x = sign->LocalPosition().X;
            // Takes the first deck that ends beyond the sign, which is the right one only if the
            // ledges are in order along the course.
            const auto first = std::ranges::find_if(Course->Ledges(), [x](const auto& deck) { return deck.End > x; });
            ASSERT_NE(first, Course->Ledges().end());
            float end = first->End; // of all decks that the fork leads to
            for (auto deck = first; deck != Course->Ledges().end() && deck->ForkStart == first->ForkStart; ++deck)
                end = deck->End;
            // A box counts if it lies within the fork's decks and more than 1 m below the first
            // one's top. With the ground at 0, a box 0.8 above it and a deck at 3, 0.8 < 2 holds.
            bool hasBox = false;
            for (std::size_t box = 0; box < Course->ItemBoxes().size(); ++box)
                if (const float at = Course->ItemBoxes()[box]; first->Start < at && at < end)
                    hasBox |= Course->HeightAt(at) + Course->ItemBoxHeights()[box] < first->TopY - 1;
            EXPECT_TRUE(hasBox) << sign->Name << " at " << x;
        }
    }
    EXPECT_GT(promises, 6);
}

// What one slides under begins where the race says that it does, whatever it is built of.
TEST_F(CourseViewTest, RoofsPassagesWithoutModels)
{
    for (const auto& [world, isSnow, name] : {std::tuple{"Biome_Akdeniz", false, "RockArch_0"},
                                              {"Biome_Alpler", false, "AlpsArch_0"},
                                              {"Biome_Kuzey", true, "SnowArch_0"}})
    {
        auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find(world));
        look->Props->SlidePassPrefab = nullptr;
        look->Routes->SnowArch = isSnow;
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), {Core::TrackSegmentKind::Tunnel, 14, 0.8f}, SegmentSpec::Flat(40)});
        Frames(1);
        const Object* arch = Find(name);
        ASSERT_TRUE(arch) << name;
        const Core::ObstacleSpan& pass = Course->Obstacles()[0];
        // If no corner lies inside the passage and over the lanes, this stays at 100 and the check
        // fails. Corners exactly at either end are left out.
        float lowest = 100; // over the lanes
        for (const Vec3 p : arch->Get<MeshRenderer>()->Mesh->Data().Positions)
            if (pass.Start < p.X && p.X < pass.End && p.Z < Lanes::DeepLaneBackZ)
                lowest = std::min(lowest, p.Y);
        EXPECT_NEAR(lowest, pass.Bottom, 0.4f) << name;
        EXPECT_TRUE(Find("SlideMark_0")) << name; // rock alone doesn't say what to do
    }
}
}
