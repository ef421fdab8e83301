/*
 * Tests what a look gives to a course, from obstacles, air and music to the hour of day, and that
 * the looks and levels that ship with the game are whole. The small tests fill profiles by hand
 * and ask for a choice or a blend. Those of the game's own data load everything and compare the
 * count of logged errors before and after, so that a problem that is only logged fails too.
 */
#include <gtest/gtest.h>

#include "Base/Log.h"
#include "Engine/Assets.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Look/BiomeMusic.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/SoundLook.h"
#include "Track/Props/PropLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Story/IntroCourse.h"
#include "Track/Story/LevelHours.h"
#include "Track/Story/ServerLevelsJson.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
namespace
{
// A template that adds nothing to its object; the tests only compare which one was picked.
TemplatePtr Thing(const char* name)
{
    return Template::Make(name, [](Object&) {});
}
std::vector<ClipPtr> Clips(std::size_t count)
{
    // All entries share one silent clip of two samples. Its name is what tells a level's music
    // from none.
    return std::vector<ClipPtr>(count, AudioClip::FromSamples("Drums", std::array{0.0f, 0.0f}, 1, 48000));
}
}

TEST(BiomeProfile, PicksObstaclesByHeightAndDistrict)
{
    BiomeProfile look;
    EXPECT_FALSE(look.WallFor(0.5f));
    look.Props->WallPrefab = Thing("Wall");
    EXPECT_EQ(look.WallFor(0.5f), look.Props->WallPrefab);
    look.Props->LowWallPrefab = Thing("LowWall");
    // The limit belongs to the low wall: 0.6 still gets it, 0.61 gets the full one.
    EXPECT_EQ(look.WallFor(0.6f), look.Props->LowWallPrefab);
    EXPECT_EQ(look.WallFor(0.61f), look.Props->WallPrefab);

    look.Props->HurdlePrefab = Thing("Hurdle");
    // Out of order on purpose, and the third has no bar. At 0.1 no district has begun, so the
    // hurdle of the look is used. At 0.9 all three have begun, and the last in the list that has a
    // bar is the second.
    look.City->Districts = {
        {.From = 0.5f, .Bar = Thing("Late")}, {.From = 0.2f, .Bar = Thing("Early")}, {.From = 0.3f}};
    EXPECT_EQ(look.BarAt(0.1f), look.Props->HurdlePrefab);
    EXPECT_EQ(look.BarAt(0.2f), look.City->Districts[1].Bar);
    EXPECT_EQ(look.BarAt(0.9f), look.City->Districts[1].Bar); // the last in the list wins, not the last on the way
    EXPECT_FALSE(look.SlidePassAt(0.9f));
}

// Everything that the game's looks name can be read, and a course never comes out black.
TEST(BiomeProfile, LooksOfTheGameAreWhole)
{
    const int errors = Log::ErrorCount();
    const auto files = Assets::List("looks");
    EXPECT_GE(files.size(), 5u);
    for (const std::string& file : files)
    {
        // The name of a look is its file name without the ending.
        const auto look = BiomeProfile::Find(file.substr(0, file.rfind('.')));
        ASSERT_TRUE(look) << file;
        // A colour with any other alpha than 1 fails, as one that was left clear would.
        for (const LookColor& color :
             {look->Course->TrackTop,   look->Course->TrackInk, look->Course->SkirtA,      look->Course->SkirtB,
              look->Course->GroundFill, look->Course->DeckTop,  look->Course->DeckSide,    look->Course->GatePost,
              look->Course->GateBar,    look->Course->Obstacle, look->Course->ObstacleTop, look->Course->Wall,
              look->Course->WallTop,    look->Course->Tunnel,   look->Course->TunnelTop,   look->Course->Boost,
              look->Course->BoostAlt,   look->Course->Water,    look->Course->WaterFoam,   look->Course->Ice,
              look->Course->IceAlt,     look->Course->Ash,      look->Course->AshAlt,      look->Air->AmbientSky,
              look->Air->FogColor})
            EXPECT_EQ(color.A, 1) << file;
        for (const TemplatePtr& obstacle :
             {look->Props->FinishGate, look->Props->HurdlePrefab, look->Props->WallPrefab})
            EXPECT_TRUE(obstacle) << file;
    }
    EXPECT_EQ(Log::ErrorCount(), errors);
}

TEST(BiomeEnvironment, GoesFromOneLookToAnother)
{
    Scene scene("Air");
    auto& sun = scene.Add("Sun").Add<Light>(Light::Kind::Sun);
    BiomeProfile day, night;
    day.Air->FogEnd = 100;
    day.Air->EdgeFadeEnd = 7;
    day.Air->LightEuler = {40, 0, 0};
    night.Air->FogEnd = 200;
    night.Air->LightEuler = {80, 0, 0};
    night.Air->LightIntensity = 0.05f;

    // The edge fade isn't mixed but changes over at one half: at 0.49 it is still the 7 of the
    // day, at 0.5 the 0 of the night.
    BiomeEnvironment::Blend(&day, &night, 0.49f, scene, &sun, nullptr);
    EXPECT_EQ(ShaderGlobals::Get("_TornikEdgeFade").Y, 7);
    BiomeEnvironment::Blend(&day, &night, 0.5f, scene, &sun, nullptr);
    EXPECT_EQ(ShaderGlobals::Get("_TornikEdgeFade").Y, 0);
    // Halfway between 100 and 200. The light is mixed likewise: 0.55 is the middle of the night's
    // 0.05 and a default of 1.05, and the sun stands at 60 degrees, between 40 and 80.
    EXPECT_FLOAT_EQ(scene.Environment.FogEnd, 150);
    EXPECT_FLOAT_EQ(sun.Intensity, 0.55f);
    EXPECT_NEAR(Angle(sun.Owner().Rotation(), Quaternion::Euler(60, 0, 0)), 0, 0.1f);

    // Without a second look, or without any, nothing changes, so the fog stays at the 150 of the
    // blend before. A missing sun doesn't keep the rest of the look from being applied.
    BiomeEnvironment::Blend(&day, nullptr, 1, scene, &sun, nullptr);
    BiomeEnvironment::Apply(nullptr, scene, &sun);
    EXPECT_FLOAT_EQ(scene.Environment.FogEnd, 150);
    BiomeEnvironment::Apply(&night, scene, nullptr);
    EXPECT_FLOAT_EQ(scene.Environment.FogEnd, 200);
}

TEST(BiomeMusic, TakesALevelsOwnOnlyWhenItIsComplete)
{
    BiomeProfile level, world;
    // The two stems of the world can be told from the four of the level by their number. Three
    // main stems beside four intro stems don't make a whole set, so the world's music is taken.
    world.Sounds->MusicStems = Clips(2);
    level.Sounds->MusicIntroStems = Clips(4);
    level.Sounds->MusicStems = Clips(3);
    EXPECT_EQ(BiomeMusic::Resolve(&level, &world).Stems.size(), 2u);
    EXPECT_EQ(BiomeMusic::Resolve(&level, &world).Name(), "");
    level.Sounds->MusicStems = Clips(4);
    EXPECT_EQ(BiomeMusic::Resolve(&level, &world).Name(), "Drums");
    // An empty entry spoils the set just as a missing one does, and with no world to fall back on
    // there is no music.
    level.Sounds->MusicStems.back() = nullptr;
    EXPECT_FALSE(BiomeMusic::Resolve(&level, nullptr).HasAny());
}

TEST(LevelHours, FollowTheNameOfTheLook)
{
    struct Case
    {
        const char* Name;
        int Level;
        std::optional<HourKind> Hour;
    };
    // For Istanbul the level's number sets the hour, and the ending is ignored, even gece.
    // Elsewhere the ending alone decides: it must be in small letters, and an empty or unknown one
    // gives no hour.
    for (const Case& c : {Case{"", 1, {}},
                          {"Biome_Istanbul_gece", 0, HourKind::Morning},
                          {"Biome_Istanbul_x", 3, HourKind::MidMorning},
                          {"Biome_Istanbul_x", 12, HourKind::Sunset},
                          {"Biome_Kuzey_gece", 3, HourKind::Night},
                          {"Biome_Kuzey_Gece", 3, {}},
                          {"Biome_Kuzey_", 3, {}},
                          {"tipi", 3, HourKind::Blizzard}})
        EXPECT_EQ(LevelHours::FromBiomeName(c.Name, c.Level), c.Hour) << c.Name;
    EXPECT_EQ(LevelHours::Of(nullptr, 3), HourKind::Day);
    EXPECT_EQ(LevelHours::Label(HourKind::Night), "Gece");
    EXPECT_EQ(LevelHours::Icon(HourKind::Eruption), "flame");
    // A value outside the enum gets plain white.
    EXPECT_EQ(LevelHours::Tint(static_cast<HourKind>(77)), 0xFFFFFFu);
}

TEST(IntroCourse, IsAHillWithAFlatTopAcross)
{
    EXPECT_EQ(IntroCourse::Height(-9), 0);
    EXPECT_EQ(IntroCourse::Height(7), 0);
    EXPECT_FLOAT_EQ(IntroCourse::Height(0), 2.6f);
    // Half of the 2.6 at the top, so -4.5 lies midway up the slope.
    EXPECT_FLOAT_EQ(IntroCourse::Height(-4.5f), 1.3f);
    EXPECT_FLOAT_EQ(IntroCourse::Ground(0, -1.6f), 2.6f);
    // Across the course the top is flat near the middle and then falls away smoothly: at 8.6 it is
    // down to 2.6 / e, about 0.956.
    EXPECT_NEAR(IntroCourse::Ground(0, 8.6f), 2.6f / 2.71828f, 1e-4f);
}

TEST(StoryCatalog, HoldsFiveWorldsOfTenTracks)
{
    const int errors = Log::ErrorCount();
    const StoryCatalog& story = StoryCatalog::OfTheGame();
    Scene scene("Test");
    Object& camera = scene.Add("Camera");
    ASSERT_EQ(story.Worlds().size(), 5u);
    EXPECT_TRUE(story.CampBiome());
    for (int world = 0; world < 5; ++world)
        for (int number = 1; number <= 10; ++number)
        {
            const LevelDefinition* level = story.Get({world, number});
            ASSERT_TRUE(level);
            EXPECT_FALSE(level->Title().empty() || level->IntroLine().empty());
            EXPECT_GT(level->Track()->BuildProfile().Length(), 500);
            // Holds in both directions: the tenth track is a final, and no other track is.
            EXPECT_EQ(level->Difficulty() == LevelDifficulty::Final, number == 10);
            // A level's own look goes before that of its world.
            const BiomeProfilePtr& look =
                level->Biome() ? level->Biome() : story.Worlds()[static_cast<std::size_t>(world)]->Biome();
            Object* const air = BiomeEnvironment::SpawnWeather(look.get(), &camera);
            EXPECT_TRUE(air && !air->GetAllBelow<MeshRenderer>().empty()) << "nothing is in the air";
        }
    EXPECT_EQ(Log::ErrorCount(), errors);

    // One step outside each end of both ranges: level 0, world 5, world -1 and level 11.
    for (const Core::LevelRef none : {Core::LevelRef{0, 0}, {5, 1}, {-1, 1}, {0, 11}})
        EXPECT_FALSE(story.Get(none)) << none.WorldIndex << "-" << none.LevelIndex;
}

TEST(ServerLevelsJson, WritesEveryLevel)
{
    auto segment = std::make_shared<TrackSegmentDefinition>();
    segment->Configure(Core::TrackSegmentKind::Flat, 20, 1.5f, 2);
    auto track = std::make_shared<TrackDefinition>();
    // The empty entry is left out of the text, while the default segment is written with length 20
    // and height 0 and without a tag.
    track->Configure("Test", {segment, nullptr, std::make_shared<TrackSegmentDefinition>()});
    auto level = std::make_shared<LevelDefinition>();
    level->Configure("One", track, LevelDifficulty::Easy, Core::Element::Ice, "");
    auto world = std::make_shared<WorldDefinition>();
    // In the text the quote is dropped and the backslash doubled. The missing level is still
    // written, as one without segments, so that the levels after it would keep their numbers.
    world->Configure("The \"A\\", "", {level, nullptr}, nullptr);
    StoryCatalog catalog;
    catalog.Configure({world, std::make_shared<WorldDefinition>()});

    EXPECT_EQ(ServerLevelsJson::Build(catalog),
              "{ \"worlds\": [\n"
              "  { \"name\": \"The A\\\\\", \"signature\": 0, \"levels\": [\n"
              "    { \"segments\": [{ \"kind\": 0, \"length\": 20, \"height\": 1.5, \"tag\": 2 }, "
              "{ \"kind\": 0, \"length\": 20, \"height\": 0 }] },\n"
              "    { \"segments\": [] }\n"
              "  ] },\n"
              "  { \"name\": \"Dünya\", \"signature\": 0, \"levels\": [\n\n"
              "  ] }\n"
              "] }\n");
}
}
