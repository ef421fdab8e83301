#include "PictureTest.h"

#include <epoxy/gl.h>

#include "Base/Log.h"
#include "Engine/Assets.h"
#include "Engine/Render/GpuMesh.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Lines.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Shader.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Render/StaticBatch.h"
#include "Engine/Render/TextMesh.h"

using namespace Tornik;
using namespace Tornik::Tests;

TEST_F(PictureTest, EveryShaderCompilesWithEachOfItsKeywords)
{
    const int before = Log::ErrorCount();
    int count = 0;
    for (const std::string folder : {"", "Tornik/"})
        for (const std::string& file : Assets::List("shaders/" + folder))
        {
            const std::string name = folder + file.substr(0, file.find('.'));
            if (name == "Common" || name == "Globals")
                continue;
            const ShaderPtr shader = Shader::Find(name);
            for (int bit = 0; bit < 32; ++bit)
                EXPECT_NE(shader->Program(ShaderPass::Color, 1u << bit).Id, 0u);
            EXPECT_NE(shader->Program(ShaderPass::Color, ~0u).Id, 0u);
            ++count;
        }
    EXPECT_GT(count, 8);
    EXPECT_EQ(Log::ErrorCount(), before);
}

TEST_F(PictureTest, ParticlesAreTheSameForTheSameSeed)
{
    const auto puffs = [&](std::uint32_t seed)
    {
        auto& system = Here().Add("Steam").Add<ParticleSystem>(std::make_shared<Material>("Steam", "Puff"));
        system.Settings = {.Lifetime = {0.5f, 1}, .Speed = {1, 2}, .Seed = seed, .Rate = 30};
        system.Simulate(0.9f);
        std::vector<float> heights;
        for (const Particle& particle : system.Particles())
            heights.push_back(particle.Position.Y);
        return heights;
    };
    const auto first = puffs(7);
    EXPECT_GT(first.size(), 10u);
    EXPECT_LT(first.size(), 28u);
    EXPECT_EQ(puffs(7), first);
    EXPECT_NE(puffs(8), first);
}

TEST_F(PictureTest, ParticlesAreFedOneByOneUpToTheirCapacity)
{
    auto& system = Here().Add("Sparks").Add<ParticleSystem>(std::make_shared<Material>("Sparks", "Plain"));
    system.Settings = {.Lifetime = 0.05f, .Speed = 0, .InWorld = true, .Capacity = 3};
    system.Emit({.Position = Vec3{2, 0, 5}, .Size = 1.0f, .Color = Red, .Custom = {1, 2, 3, 4}});
    EXPECT_EQ(system.Particles().back().Custom, (Vec4{1, 2, 3, 4}));
    EXPECT_THAT(At(2, 0), IsNear(Red));
    system.Emit(5);
    EXPECT_EQ(system.Count(), 3);
    for (int i = 0; i < 4; ++i)
        Frame();
    EXPECT_EQ(system.Count(), 0);
}

TEST_F(PictureTest, ParticlesKeepTheirOrderHoweverFarApartTheyAre)
{
    auto& system = Here().Add("Sparks").Add<ParticleSystem>(std::make_shared<Material>("Sparks", "Plain"));
    system.Settings = {.Lifetime = 9, .Speed = 0, .InWorld = true};
    const auto add = [&](float x, Color32 color) {
        system.Emit({.Position = Vec3{x, 0, 5}, .Size = 2.0f, .Color = color});
    };
    add(0.1f, Red);
    add(-0.1f, Green);
    const Color32 inFront = At(0, 0);
    add(-100, Red);
    add(100, Red);
    Frame();
    EXPECT_THAT(At(0, 0), IsNear(inFront));
}

TEST_F(PictureTest, LinesAndLettersAreSeenWhereTheyStand)
{
    auto& line = Here().Add("Line").Add<LineRenderer>(std::make_shared<Material>("Line", "Plain"));
    line.Points = {{-4, 3, 5}, {4, 3, 5}};
    line.SetWidth(1, 1);
    line.SetColor(Color::FromHex(0xFF0000), Color::FromHex(0x0000FF));
    EXPECT_THAT(At(-3.9f, 3.3f), IsNear({252, 0, 28, 255}));
    EXPECT_THAT(At(0, 3.7f), IsNear(Black));
    line.Points.push_back({-4, 3, 5});
    line.SetColor(Color::FromHex(0x00FF00), Color::FromHex(0x00FF00));
    Frame();
    EXPECT_THAT(At(3.9f, 3.4f), IsNear({0, 255, 0, 255})) << "it is as wide where it turns round";
    line.Points.clear();

    Object& sign = Here().Add("Sign");
    sign.SetLocalPosition({0, -2, 5});
    auto& text = sign.Add<TextMesh>("III", TextStyle{.Height = 3, .Fill = Color::FromHex(0x00FF00)});
    const Bounds bounds = text.WorldBounds();
    EXPECT_NEAR(bounds.Size().Y, 3, 0.2f);
    Frame();
    EXPECT_GT(At(0, -2).G, 150); // the middle letter
    EXPECT_THAT(At(bounds.Max.X + 0.2f, -2), IsNear(Black));
}

TEST_F(PictureTest, WhatIsMergedLooksTheSameAndLeavesWhenItMoves)
{
    Here().Add("Sun").Add<Light>();
    Object& town = Here().Add("Town");
    std::vector<Object*> houses;
    for (int i = 0; i < 30; ++i)
    {
        Object& house = town.AddChild("House");
        house.SetLocal({static_cast<float>(i % 6) * 1.6f - 4, static_cast<float>(i / 6) * 1.6f - 3.2f, 6},
                       Quaternion::Euler(0, 20, static_cast<float>(i) * 10), {i % 2 ? -1.0f : 1.0f, 1, 1});
        MeshData box = Shapes::Box({1, 0.7f, 1});
        Shapes::Paint(box, Color{static_cast<float>(i) / 30, 0.6f, 0.3f, 1});
        house.Add<MeshRenderer>(std::make_shared<Mesh>("House", std::move(box)), Material::Find("Toon"));
        houses.push_back(&house);
    }
    Object& street = town.AddChild("Street"); // so long that it is cut into pieces
    street.SetLocalPosition({0, -4.4f, 6});
    street.Add<MeshRenderer>(std::make_shared<Mesh>("Street", Shapes::Plane(300, 2, 40)), Material::Find("Toon"));
    const Picture before = Draw();
    const int drawsBefore = Rendering::LastFrame().Draws;
    const auto& batch = town.Add<StaticBatch>();
    EXPECT_EQ(batch.Count(), 31);
    EXPECT_THAT(Draw().Pixels, testing::Pointwise(testing::Truly(
                                                      [](const auto& pair)
                                                      {
                                                          const auto& [now, then] = pair;
                                                          return std::abs(Brightness(now) - Brightness(then)) < 40;
                                                      }),
                                                  before.Pixels));
    EXPECT_LT(Rendering::LastFrame().Draws, drawsBefore / 4);

    const Vec3 place = houses[0]->Position();
    houses[0]->SetPosition({0, 4.5f, 6});
    Frame();
    EXPECT_THAT(At(place.X, place.Y), IsNear(Black));
    EXPECT_GT(Brightness(At(0, 4.5f)), 100);
    EXPECT_EQ(batch.Count(), 30);
}

// The second road is one piece that begins far outside of the picture.
TEST_F(PictureTest, OfALongMeshOnlyWhatIsSeenIsDrawn)
{
    Add(Shapes::Plane(300, 2, 30), "Plain", {0, -2, 5}, Red).Owner().SetLocalRotation(Quaternion::Euler(-90, 0, 0));
    Frame();
    EXPECT_LT(Rendering::LastFrame().Triangles, 30 * 30 * 2 / 4);
    MeshData road = Shapes::Plane(300, 2, 30);
    road.Append(Shapes::Plane(300, 2, 1), Matrix::FromParts({0, 0, 4}, {}, Vec3::One()));
    Add(road, "Plain", {0, 0, 5}, Green).Owner().SetLocalRotation(Quaternion::Euler(-90, 0, 0));
    for (const float x : {0.0f, -140.0f, 135.0f})
    {
        Eye->Owner().SetLocalPosition({x, 0, 0});
        Frame();
        for (const float edge : {-4.8f, 0.0f, 4.8f})
        {
            EXPECT_THAT(At(edge, -2), IsNear(Red)) << x;
            EXPECT_THAT(At(edge, 0), IsNear(Green)) << x;
            EXPECT_THAT(At(edge, 4), IsNear(Green)) << x;
        }
    }
}

// Or software renderers would compile each shader anew for every length of a list.
TEST_F(PictureTest, VerticesOfAKindAreSentAlikeHoweverManyThereAre)
{
    const auto places = [](int parts)
    {
        const Mesh mesh("Plane", Shapes::Plane(1, 1, parts));
        GpuMesh::Of(mesh).Bind();
        std::array<void*, 5> offsets{};
        for (unsigned list = 0; list < offsets.size(); ++list)
            glGetVertexAttribPointerv(list, GL_VERTEX_ATTRIB_ARRAY_POINTER, &offsets[list]);
        return offsets;
    };
    EXPECT_EQ(places(1), places(30));
}

TEST_F(PictureTest, InkRunsWhereDepthJumpsAtEveryQualityThatHasIt)
{
    ScreenPass ink(std::make_shared<Material>("Ink", "EdgeOutline"));
    Add(Shapes::Card(10, 10), "Plain", {0, 0, 20});
    Add(Shapes::Card(4, 4), "Plain", {0, 0, 5});
    const auto hasInk = [&]
    {
        Frame();
        EXPECT_GT(Brightness(At(0, 0)), 750);
        EXPECT_GT(Brightness(At(4, 0)), 750);
        return Brightness(At(1.95f, 0)) < 600;
    };
    const bool expected[] = {false, true, true};
    for (int level = 0; level < Rendering::QualityLevels; ++level)
    {
        Rendering::SetQualityLevel(level); // the lowest also draws fewer pixels
        EXPECT_EQ(hasInk(), expected[level]) << level;
    }
    ink.IsActive = false;
    EXPECT_FALSE(hasInk());
}
