/*
 * Builds a short course under an altered copy of a world's look and checks what then stands in the
 * scene. BuildIn takes one card and a lambda that sets or clears prefabs and materials, applies
 * the look, builds the card between two flat stretches and runs one frame. Objects are then found
 * by name and judged by mesh name, material, colours or place. The tests of flags and geysers need
 * no course: they put objects straight into the current scene and measure them over many frames.
 */
#include "Engine/Render/Camera.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Kind.h"
#include "Engine/Scene/MoveValues.h"
#include "Track/Course/CourseLayout.h"
#include "Track/CourseViewTest.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Props/FlagWave.h"
#include "Track/Props/GeyserEruption.h"
#include "Track/Props/PropLook.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

// What a look may ask of a course and its props, though none of the game's levels does yet.
namespace Tornik::Track
{
namespace
{
using Kind = Core::TrackSegmentKind;

class CourseWishesTest : public CourseViewTest
{
protected:
    void BuildIn(const char* world, SegmentSpec card, const std::function<void(BiomeProfile&)>& wish)
    {
        auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find(world));
        wish(*look);
        // Applied before Build, so that the pieces are made with the changed prefabs and
        // materials.
        View.ApplyBiome(look);
        Build({SegmentSpec::Flat(40), card, SegmentSpec::Flat(40)});
        Frames(1);
    }
    // The number of a hazard of that kind, which its object has at the end of its name.
    [[nodiscard]] std::string NumberOf(Core::HazardKind kind) const
    {
        // The number counts hazards of all kinds, and the first one of this kind is taken. Without
        // a match it equals the size of the list, which is past the last hazard, so a caller has
        // to check what it finds by that name.
        const auto found = std::ranges::find(Course->Hazards(), kind, &Core::HazardSpan::Kind);
        return std::to_string(found - Course->Hazards().begin());
    }
    // A box of that size with a name and a material of its own.
    static TemplatePtr Thing(const char* name, Vec3 size = Vec3::One(), const MaterialPtr& material = nullptr)
    {
        // The box is centred on X and Z and stands on Y = 0: a size of {1, 2, 1} reaches from 0 to
        // 2 upwards. Its mesh bears the given name, by which ShapeOf tells shapes apart.
        MeshLists box;
        TrackMesh::AddBox(box, {-size.X / 2, size.X / 2}, {0, size.Y}, {-size.Z / 2, size.Z / 2}, {});
        return Template::Make(name, [mesh = box.ToMesh(name), material](Object& object)
                              { object.Add<MeshRenderer>(mesh, material); });
    }
    [[nodiscard]] static std::string ShapeOf(const Object* object)
    {
        const auto* const shown = object ? object->Get<MeshRenderer>() : nullptr;
        return shown && shown->Mesh ? shown->Mesh->Name : "";
    }
};
}

TEST_F(CourseWishesTest, SnowTunnelsAreOfPlainIceWithoutMounds)
{
    const auto drawn = [this](Color32 color) { return std::ranges::count(Track().Colors, color) > 0; };
    for (const bool hasMounds : {true, false})
    {
        // With the prefab kept, the track has the lit snow colour and there is no
        // Route_SnowTunnel_0; with it cleared, the reverse holds. Both branches of the conditional
        // must be void, hence void() for no change.
        BuildIn("Biome_Kuzey", {Kind::SnowTunnel, 76, 2.6f},
                [=](BiomeProfile& look) { hasMounds ? void() : look.Routes->SnowMoundPrefab.reset(); });
        EXPECT_EQ(drawn(CoursePalette::SnowLit), hasMounds); // on a bored one
        EXPECT_EQ(Find("Route_SnowTunnel_0") != nullptr, !hasMounds);
    }
}

// Nothing that hurts is unseen, and a look's own things are shown in place of plain ones.
TEST_F(CourseWishesTest, HazardsHaveTheShapesOfTheLook)
{
    for (const auto kind : {Core::HazardKind::Tram, Core::HazardKind::TramOncoming, static_cast<Core::HazardKind>(99)})
        EXPECT_EQ(Props.TemplateFor(kind), Template::Find("course/Saw")); // the tram that carries hurts nobody

    const auto sparks = std::make_shared<Material>("Sparks", "Toon"), rock = std::make_shared<Material>("Rock", "Toon");
    BuildIn("Biome_Izlanda", {Kind::GeyserFieldCard, 120, 2.4f},
            [&](BiomeProfile& look)
            {
                // Thing gives OwnMouth no material, so the rock that is expected on the vent's
                // Mouth has to come from the look's Materials.
                look.Props->BoardVentPrefab = look.Props->CreekPrefab = nullptr;
                look.Props->VentPrefab = Thing("OwnMouth");
                look.Materials->RockMaterial = rock;
            });
    const Object* vent = Find("SulfurVent_" + NumberOf(Core::HazardKind::SulfurVent));
    ASSERT_TRUE(vent && vent->FindChild("Mouth"));
    EXPECT_EQ(vent->FindChild("Mouth")->Get<MeshRenderer>()->GetMaterial(), rock);
    EXPECT_TRUE(vent->FindChild("Blade"));

    BuildIn("Biome_Izlanda", {Kind::LavaFallCard, 88, 2.2f},
            [&](BiomeProfile& look)
            {
                // Captured by reference, which holds because sparks belongs to the test's body and
                // outlives both the wish and the build.
                look.Props->Sparks =
                    Template::Make("Sparks", [&](Object& object) { object.Add<ParticleSystem>(sparks); });
                look.Routes->LavaArchPrefab = Thing("OwnArch");
            });
    const Object* fall = Find("LavaFall_" + NumberOf(Core::HazardKind::LavaFall));
    ASSERT_TRUE(fall && fall->FindChild("Spray"));
    EXPECT_EQ(fall->FindChild("Spray")->Get<ParticleSystem>()->GetMaterial(), sparks);
    EXPECT_EQ(ShapeOf(Find("Route_BasaltArch_0")), "OwnArch");
}

// It rolls off a ledge of the same rock.
TEST_F(CourseWishesTest, BouldersOfGneissLieOnGneiss)
{
    const auto rock = std::make_shared<Material>("Rock", "Toon");
    // The look's rock must reach the Blade in both passes, but the Pole only where the Kind says
    // more than plain "rock".
    for (const char* const kind : {"rock gneiss", "rock"})
    {
        BuildIn("Biome_Alpler", {Kind::Boulder, 16, 0},
                [&](BiomeProfile& look)
                {
                    look.Materials->RockMaterial = rock;
                    look.Props->BoulderPrefab = Template::Make("Boulder",
                                                               [kind](Object& object)
                                                               {
                                                                   object.Add<Tornik::Kind>(kind);
                                                                   for (const char* const part : {"Pole", "Blade"})
                                                                       Thing(part)->Place(object);
                                                               });
                });
        const Object* boulder = Find("Boulder_0");
        ASSERT_TRUE(boulder);
        EXPECT_EQ(boulder->FindChild("Blade")->Get<MeshRenderer>()->GetMaterial(), rock);
        EXPECT_EQ(boulder->FindChild("Pole")->Get<MeshRenderer>()->GetMaterial() == rock,
                  std::string_view(kind) != "rock");
    }
}

// One without a shape of its own is built, and all of them show one light at a time.
TEST_F(CourseWishesTest, BeachesMayHaveTwoKindsOfSignals)
{
    for (const bool hasOwn : {true, false})
    {
        Props.Templates.BeachSignal = nullptr;
        auto look = std::make_shared<BiomeProfile>(*BiomeProfile::Find("Biome_Izlanda"));
        if (hasOwn)
        {
            look->Props->SignalPrefab = Thing("Card");
            look->Props->SignalLampPrefab = Thing("Lights");
        }
        View.ApplyBiome(look);
        const SegmentSpec beach{Kind::SignalBeachCard, 60, 3};
        Build({SegmentSpec::Flat(40), beach, SegmentSpec::Flat(40), beach, SegmentSpec::Flat(40), beach});
        Frames(1);
        int wave = 0;
        for (int i = 0; i < static_cast<int>(Course->Hazards().size()); ++i)
            if (Course->IsSignalWave(i))
                for (const char* end : {"_0", "_1"})
                {
                    const Object* sign = Find("Signal_" + std::to_string(i) + end);
                    // For _1 the && skips its right side, so wave goes up once for each wave, at
                    // _0, which must therefore come first. The _0 ends of waves 0, 1 and 2 are
                    // Card, Lights, Card, and the _1 ends are Lights.
                    const bool isCard = std::string_view(end) == "_0" && wave++ != 1;
                    EXPECT_EQ(ShapeOf(sign), !hasOwn ? "SignalSign" : isCard ? "Card" : "Lights") << i << end;
                    // The boxes from Thing have no lamps, so the three children must be added to
                    // the sign whichever shape it shows.
                    int lit = 0;
                    for (const char* lamp : {"Green", "Yellow", "Red"})
                        lit += sign->FindChild(lamp)->IsActive() ? 1 : 0;
                    EXPECT_EQ(lit, 1);
                }
        EXPECT_EQ(wave, 3);
    }
}

TEST_F(CourseWishesTest, LooseStonesAreBentToTheGround)
{
    constexpr float Above = 0.2f;
    MeshLists stones; // on the slope that such models are made for
    // Each corner lies 0.2 over a slope that falls along X: at X = 0 SmoothStep gives 0.5, so Y is
    // 0.2 + 3.5 - 1.6 = 2.1. X rises from corner to corner, which the checks of both ends rely on.
    for (const float x : {-5.0f, -2.0f, 0.0f, 3.0f, 5.0f})
        stones.Add({x, Above + 3.5f - 3.2f * SmoothStep((x + 5.6f) / 11.2f), 0}, {});
    stones.AddTriangle(0, 1, 2);
    BuildIn("Biome_Izlanda", {Kind::ScreeCard, 60, 6},
            [&](BiomeProfile& look)
            {
                look.Routes->ScreePrefab = Template::Make("Stones", [mesh = stones.ToMesh("Stones")](Object& object)
                                                          { object.Add<MeshRenderer>(mesh, nullptr); });
            });
    const Object* laid = Find("Scree");
    ASSERT_TRUE(laid);
    const Core::ScreeSpan& scree = Course->Screes()[0];
    const auto& points = laid->Get<MeshRenderer>()->Mesh->Data().Positions;
    // The model is 10 m long, from -5 to 5, and must be fitted to the whole span: its first corner
    // comes to the start, its last to the end.
    EXPECT_NEAR(laid->Position().X + points.front().X, scree.Start, 0.01f);
    EXPECT_NEAR(laid->Position().X + points.back().X, scree.End, 0.01f);
    // The model's own slope must be gone: each corner keeps its 0.2 m and is lifted by 0.08, so it
    // lies 0.28 m above the course's ground.
    for (const Vec3 p : points)
        EXPECT_NEAR(p.Y, Course->HeightAt(laid->Position().X + p.X) + Above + 0.08f, 0.01f) << p.X;
}

TEST_F(CourseWishesTest, WinterHasAFallOfBoxesAndALakeBehindItsPlates)
{
    BuildIn("Biome_Kuzey", {Kind::IceFallCard, 60, 3.9f},
            [](BiomeProfile& look) { look.Routes->IceFallPrefab = nullptr; });
    ASSERT_TRUE(Find("Route_IceFallCode_0"));
    EXPECT_GT(WorldBoundsOf(*Find("Route_IceFallCode_0")).Max.Y, Course->Ledges()[0].TopY);

    BuildIn("Biome_Kuzey", {Kind::CrackLake, 90, 2},
            [](BiomeProfile& look) { look.Routes->LakePrefab = Thing("Lake"); });
    const Object* lake = Find("Route_Lake");
    ASSERT_TRUE(lake);
    EXPECT_LT(lake->LocalPosition().Y, Course->Plates()[0].TopY);
}

// All grass along the edges of a course is of one material, also over a mine.
TEST_F(CourseWishesTest, GrassOverAMineIsTheLipsMaterial)
{
    BuildIn("Biome_Alpler", {Kind::CaveIn, 70, 5},
            [](BiomeProfile& look) { look.Materials->LipMaterial = std::make_shared<Material>("Lip", "Toon"); });
    // Counts indices, so a corner shared by three triangles counts three times. Only those within
    // a millimetre of the plane at TunnelLipZ + 0.26 are taken.
    const auto edges = [this](std::size_t part)
    {
        return std::ranges::count_if(
            Track().Submeshes[part], [this](std::uint32_t corner)
            { return std::abs(Track().Positions[corner].Z - CourseLayout::TunnelLipZ - 0.26f) < 0.001f; });
    };
    ASSERT_GT(Track().Submeshes.size(), 1u);
    EXPECT_EQ(edges(0), 0);
    EXPECT_GT(edges(1), 100);
}

// In a strong wind a small flag is quick, a large one slow: their files say so.
TEST_F(CourseWishesTest, EachFlagWavesInItsOwnWay)
{
    Scenes::Current().Add("Eye").Add<Camera>().IsMain = true; // nobody sees other flags wave
    const auto swayOf = [this](const char* name)
    {
        Object& place = Scenes::Current().Add(name);
        Template::Find(name)->Place(place);
        FlagWave::AddToAll(place);
        const Object* cloth = place.Find("Cloth");
        // The farthest that a corner gets from the plane Z = 0 in 120 frames, which are two
        // seconds at the geyser test's 60 a second.
        float sway = 0;
        for (int i = 0; i < 120; ++i)
        {
            Frames(1);
            for (const Vec3 p : cloth->Get<MeshRenderer>()->Mesh->Data().Positions)
                sway = std::max(sway, std::abs(p.Z));
        }
        return sway;
    };
    EXPECT_GT(swayOf("north/KilUcUlkeTasi"), 1.3f * swayOf("istanbul/KizKulesi"));
}

// Each piece of a flag bends with its neighbours above, below and on it.
TEST_F(CourseWishesTest, WindTearsNoCrossFromItsFlag)
{
    Scenes::Current().Add("Eye").Add<Camera>().IsMain = true;
    for (const char* const name : {"north/KilUcUlkeTasi", "iceland/Varda_Flag", "istanbul/Bayrak"})
    {
        Object& place = Scenes::Current().Add(name);
        Template::Find(name)->Place(place);
        // A copy, taken before the waving starts, because the shown mesh is bent afterwards and
        // the positions at rest would be lost.
        const MeshData still = place.Find("Cloth")->Get<MeshRenderer>()->Mesh->Data();
        FlagWave::AddToAll(place);
        Frames(40);
        const MeshData& cloth = place.Find("Cloth")->Get<MeshRenderer>()->Mesh->Data();

        std::map<int, float> sways; // by millimetres from the pole
        const auto column = [&](std::size_t corner) { return RoundHalfEvenToInt(1000 * still.Positions[corner].X); };
        for (std::size_t i = 0; i < still.Positions.size(); ++i)
        {
            const float sway = cloth.Positions[i].Z - still.Positions[i].Z;
            // try_emplace stores the sway of a column's first corner and returns that same value
            // for the later ones, so each corner is compared with the first.
            EXPECT_NEAR(sways.try_emplace(column(i), sway).first->second, sway, 0.001f) << name;
        }
        // The last key is the column farthest from the pole. It must have moved, or a cloth that
        // hangs still would pass the other checks.
        EXPECT_GT(std::abs(sways.rbegin()->second), 0.01f) << name;
        for (const auto& part : still.Submeshes)
            for (std::size_t i = 0; i + 2 < part.size(); i += 3)
            {
                // With columns at 0, 250 and 500 mm, a triangle from 0 to 250 is fine, but one
                // from 0 to 500 would stay straight where its neighbours bend at 250. If from is
                // less than to, a next column exists, since both are keys of the map.
                const auto [from, to] = std::minmax({column(part[i]), column(part[i + 1]), column(part[i + 2])});
                EXPECT_TRUE(from == to || std::next(sways.find(from))->first == to)
                    << name << ": a piece from " << from << " to " << to << " mm can't bend with what is beside it";
            }
    }
}

TEST_F(CourseWishesTest, EachGeyserRestsAsLongAsItsFileSays)
{
    const auto burstsIn20Seconds = [this](std::map<std::string, float> moves)
    {
        Object& geyser = Scenes::Current().Add("Geyser");
        geyser.Add<MoveValues>(std::move(moves));
        for (const char* part : {"Dome", "Jet", "Cloud"})
            geyser.AddChild(part);
        GeyserEruption::AddToAll(geyser);
        int bursts = 0;
        for (int i = 0; i < 20 * 60; ++i)
        {
            const bool stood = geyser.FindChild("Dome")->IsActive();
            Frames(1);
            // Counts only the change from hidden to shown, so a dome that stays up for many frames
            // is one burst.
            bursts += !stood && geyser.FindChild("Dome")->IsActive() ? 1 : 0;
        }
        return bursts;
    };
    EXPECT_LE(burstsIn20Seconds({}), 2);
    EXPECT_GE(burstsIn20Seconds({{"least-gap", 4}, {"largest-gap", 5}}), 3);
}
}
