#include "PictureTest.h"

#include <SDL2/SDL.h>

#include "Base/Log.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Shader.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Animator.h"

using namespace Tornik;
using namespace Tornik::Tests;

// A card faces -z, towards the camera. Turned around it shows its back; mirrored it still shows its front.
TEST_F(PictureTest, ShowsTheFrontOfFacesAlsoWhenMirrored)
{
    struct Case
    {
        const char* What;
        Vec3 Scale;
        float Turn;
        float Cull;
        bool IsSeen;
    };
    const Case cases[] = {
        {"front", {1, 1, 1}, 0, 2, true},
        {"back", {1, 1, 1}, 180, 2, false},
        {"mirrored front", {-1, 1, 1}, 0, 2, true},
        {"mirrored back", {-1, 1, 1}, 180, 2, false},
        {"back, two-sided", {1, 1, 1}, 180, 0, true},
        {"no size", {0, 0, 0}, 0, 0, false},
    };
    float x = -4;
    for (const Case& one : cases)
    {
        auto& card = Add(Shapes::Card(1, 1), "Plain", {x++, 0, 5}, Red);
        card.Owner().SetLocal({x, 0, 5}, Quaternion::Euler(0, one.Turn, 0), one.Scale);
        card.GetMaterial()->Set("_Cull", one.Cull);
    }
    x = -4;
    for (const Case& one : cases)
        EXPECT_THAT(At(++x, 0), IsNear(one.IsSeen ? Red : Black)) << one.What;
}

// Scenery winds its faces either way. Whatever their own winding and scale, both sides are lit as they are seen.
TEST_F(PictureTest, LightsBothSidesOfAFaceAlike)
{
    Here().Add("Sun").Add<Light>(); // shines along z, onto what faces the camera
    MeshData turned = Shapes::Card(1, 1);
    std::swap(turned.Triangles()[1], turned.Triangles()[2]);
    std::swap(turned.Triangles()[4], turned.Triangles()[5]);
    turned.RecalculateNormals();
    Add(Shapes::Card(1, 1), "Toon", {-3, 0, 5});
    Add(turned, "Toon", {-1, 0, 5});
    Add(turned, "Toon", {1, 0, 5}).Owner().SetLocalScale({-1, 1, 1});
    Add(Shapes::Card(1, 1), "Toon", {3, 0, 5}).Owner().SetLocalScale({1, 1, -1});
    const Color32 lit = At(-3, 0);
    EXPECT_GT(Brightness(lit), 700);
    for (const float x : {-1.0f, 1.0f, 3.0f})
        EXPECT_THAT(At(x, 0), IsNear(lit)) << x;
}

TEST_F(PictureTest, FogBeginsAndEndsWhereTheSceneSays)
{
    Here().Environment.HasFog = true;
    Here().Environment.FogColor = Color::FromHex(0x0000FF);
    Here().Environment.FogStart = 10;
    Here().Environment.FogEnd = 30;
    for (int i = 0; i < 4; ++i)
        Add(Shapes::Card(1, 1), "Plain", {static_cast<float>(2 * i) - 3, 0, static_cast<float>(10 * i) + 10}, Red);
    EXPECT_THAT(At(-3, 0), IsNear(Red));
    EXPECT_THAT(At(-1, 0), IsNear({188, 0, 187, 255})); // half of each, in linear light
    EXPECT_THAT(At(1, 0), IsNear(Blue));
    EXPECT_THAT(At(3, 0), IsNear(Blue));
}

TEST_F(PictureTest, ShadowsFallUnlessSomebodySaysNo)
{
    Eye->Owner().SetLocal({0, 20, 0}, Quaternion::Euler(90, 0, 0));
    Object& sun = Here().Add("Sun");
    sun.SetLocalRotation(Quaternion::Euler(90, 0, 0));
    auto& light = sun.Add<Light>();
    auto& ground = Add(Shapes::Plane(10, 10), "Toon", {});
    auto& roof = Add(Shapes::Plane(2, 2), "Toon", {0, 3, 0});
    roof.GetMaterial()->Set("_Cull", 2.0f);
    roof.Owner().SetLocalRotation(Quaternion::Euler(180, 0, 0)); // seen from above it isn't there, but for its shadow
    light.Owner().SetLocalRotation(Quaternion::Euler(90, 0, 0));

    const auto isDark = [&]
    {
        Frame();
        return Brightness(At(0, 0)) < Brightness(At(3, 3)) - 150;
    };
    roof.GetMaterial()->Set("_Cull", 0.0f);
    roof.Owner().SetLocalPosition({0, 25, 0}); // behind the camera
    EXPECT_TRUE(isDark());
    ground.ReceivesShadows = false;
    EXPECT_FALSE(isDark());
    ground.ReceivesShadows = true;
    roof.CastsShadows = false;
    EXPECT_FALSE(isDark());
    roof.CastsShadows = true;
    light.ShadowStrength = 0;
    EXPECT_FALSE(isDark());
}

TEST_F(PictureTest, LampsLightWhatIsNear)
{
    for (const auto& [x, color] : {std::pair{-3.0f, 0xFF0000u}, {3.0f, 0x0000FFu}})
    {
        Object& lamp = Here().Add("Lamp");
        lamp.SetLocalPosition({x, 0, 3});
        lamp.Add<Light>(Light::Kind::Point, Color::FromHex(color), 1.0f, 4.0f);
    }
    Here().Environment.AmbientSky = Here().Environment.AmbientEquator = Here().Environment.AmbientGround =
        Color::Black();
    Add(Shapes::Card(10, 10), "Toon", {0, 0, 5});
    EXPECT_GT(At(-3, 0).R, At(-3, 0).B + 100);
    EXPECT_GT(At(3, 0).B, At(3, 0).R + 100);
    EXPECT_THAT(At(0, 4.8f), IsNear(Black));
}

TEST_F(PictureTest, SeesThroughFromTheBackToTheFront)
{
    const auto glass = [&](Vec3 at, Color32 color)
    {
        auto& card = Add(Shapes::Card(2, 2), "Sprite", at, color);
        card.GetMaterial()->Set("_BaseColor", Color::White().WithAlpha(0.75f));
    };
    glass({-2, 0, 4}, Red);
    glass({-2, 0, 6}, Blue);
    glass({2, 0, 6}, Blue);
    glass({2, 0, 4}, Red);
    glass({0, 3, 6}, Blue);
    Add(Shapes::Card(2, 2), "Plain", {0, 3, 4}, Green);
    EXPECT_GT(At(-2, 0).R, At(-2, 0).B + 80);
    EXPECT_THAT(At(2, 0), IsNear(At(-2, 0)));
    EXPECT_THAT(At(0, 3), IsNear(Green));
}

TEST_F(PictureTest, ColoursOfManyThingsAreKeptApart)
{
    const auto mesh = std::make_shared<Mesh>("Card", Shapes::Card(0.4f, 0.4f));
    const auto material = std::make_shared<Material>("Shared", "Plain");
    const Color colors[] = {Color::FromHex(0xFF0000), Color::FromHex(0x00FF00), Color::FromHex(0x0000FF)};
    for (int i = 0; i < 400; ++i)
    {
        Object& object = Here().Add("Thing");
        object.SetLocalPosition(
            {static_cast<float>(i % 20) * 0.5f - 4.75f, static_cast<float>(i / 20) * 0.5f - 4.75f, 5});
        object.Add<MeshRenderer>(mesh, material).Properties.Set("_BaseColor", colors[i % 3]);
    }
    const Color32 expected[] = {Red, Green, Blue};
    for (int i = 0; i < 400; i += 37)
        EXPECT_THAT(At(static_cast<float>(i % 20) * 0.5f - 4.75f, static_cast<float>(i / 20) * 0.5f - 4.75f),
                    IsNear(expected[i % 3]))
            << i;
    EXPECT_LE(Rendering::LastFrame().Draws, 5);
}

// An arm of two bones, bent after the animator has posed it: the skin follows in the same frame, and the animator
// starts from its own pose in the next.
TEST_F(PictureTest, SkinFollowsALateTurnOfABone)
{
    class Bend final : public Component
    {
    public:
        void LateFrame() override { Owner().Turn(Quaternion::Euler(0, 0, 90)); }
    };
    Object& arm = Here().Add("Arm");
    arm.SetLocalPosition({-2, 0, 5});
    Object& elbow = arm.AddChild("Elbow");
    elbow.SetLocalPosition({2, 0, 0});
    MeshData data;
    data.Append(Shapes::Box({2, 0.4f, 0.4f}), Matrix::FromParts({1, 0, 0}, {}, Vec3::One()));
    data.Append(Shapes::Box({2, 0.4f, 0.4f}), Matrix::FromParts({3, 0, 0}, {}, Vec3::One()));
    data.Colors.assign(data.Positions.size(), Red);
    for (const Vec3 position : data.Positions)
        data.Bones.push_back({{static_cast<std::uint8_t>(position.X > 1.99f && data.Bones.size() >= 24 ? 1 : 0)}, {1}});
    data.BindPoses = {Matrix{}, Matrix::FromParts({-2, 0, 0}, {}, Vec3::One())};
    auto& skin =
        arm.Add<SkinnedRenderer>(std::make_shared<Mesh>("Arm", data), std::make_shared<Material>("Arm", "Plain"),
                                 std::vector<Ref<Object>>{&arm, &elbow});
    EXPECT_THAT(At(1, 0), IsNear(Red));
    EXPECT_THAT(At(0, 1.5f), IsNear(Black));

    const auto straight = std::make_shared<AnimationClip>(AnimationClip{"Straight", 1, true, {{"Elbow", {{}}}}});
    arm.Add<Animator>(std::vector<Animator::State>{{"Straight", straight}});
    elbow.Add<Bend>();
    Frame();
    EXPECT_THAT(At(1, 0), IsNear(Black));
    EXPECT_THAT(At(0, 1.5f), IsNear(Red));
    EXPECT_NEAR(skin.WorldBounds().Max.Y, 2, 0.01f);

    MeshData baked;
    skin.BakePose(baked);
    const Bounds pose = baked.MeasureBounds();
    EXPECT_NEAR(pose.Max.Y, 2, 0.01f);
    EXPECT_NEAR(pose.Max.X, 2.2f, 0.01f);
}

TEST_F(PictureTest, APictureDrawnOverSeveralFramesOfALoadIsWhole)
{
    std::vector<std::vector<Color32>> pictures;
    for (const double share : {std::numeric_limits<double>::infinity(), 0.0})
    {
        const auto target = std::make_shared<RenderTexture>("Trial", 40, 40);
        Scenes::Define("Trial",
                       [&](Scene& scene)
                       {
                           scene.Add("Sun").Add<Light>(Light::Kind::Sun, Color::White(), 1.0f);
                           auto& camera = scene.Add("Camera").Add<Camera>();
                           camera.Target = target;
                           for (const char* shader : {"Toon", "Plain", "Glow"})
                           {
                               Object& box = scene.Add(shader);
                               box.SetLocalPosition({static_cast<float>(scene.RootCount()) - 4, 0, 6});
                               box.Add<MeshRenderer>(std::make_shared<Mesh>("Box", Shapes::Box({1, 3, 1})),
                                                     std::make_shared<Material>("Box", shader));
                           }
                           camera.Render();
                           pictures.push_back(target->Read().Pixels);
                       });
        Scenes::SetFrameShare(share);
        for (const auto load = Scenes::Load("Trial"); !load->IsDone();)
            Frame();
    }
    ASSERT_EQ(pictures.size(), 2u);
    EXPECT_TRUE(pictures[0] == pictures[1]);
    EXPECT_NE(pictures[0][40 * 20 + 12], pictures[0][0]) << "nothing is in the picture";
}

// What has stood outside of the picture for a while isn't looked at again, until it changes in any way.
TEST_F(PictureTest, ShowsWhatComesIntoThePictureAfterALongRest)
{
    Object& cart = Here().Add("Cart");
    const auto rest = [&](float y, const char* name) -> MeshRenderer&
    {
        auto& card = Add(Shapes::Card(1, 1), "Plain", {20, y, 5}, Red);
        card.Owner().Name = name;
        card.GetMaterial()->Set("_Cull", 0.0f);
        return card;
    };
    MeshRenderer& moved = rest(4, "moved");
    MeshRenderer& carried = rest(2, "carried");
    carried.Owner().SetParent(&cart);
    MeshRenderer& exchanged = rest(0, "exchanged");
    MeshRenderer& edited = rest(-2, "edited");
    MeshRenderer& left = rest(-4, "left");
    MeshRenderer& renewed = rest(3, "renewed");
    for (int i = 0; i < 80; ++i)
        Frame();
    for (const float y : {4.0f, 3.0f, 2.0f, 0.0f, -2.0f, -4.0f})
        EXPECT_THAT(At(0, y), IsNear(Black)) << y;

    const MeshPtr wide = std::make_shared<Mesh>("Wide", Shapes::Card(50, 1));
    moved.Owner().SetLocalPosition({0, 4, 5});
    cart.SetLocalPosition({-20, 0, 0});
    exchanged.Mesh = wide;
    renewed.Mesh.reset(); // the next one lies where it was
    renewed.Mesh = std::make_shared<Mesh>("Wide", wide->Data());
    edited.Mesh->Edit() = wide->Data();
    left.Owner().Destroy();
    Frame();
    for (const float y : {4.0f, 3.0f, 2.0f, 0.0f, -2.0f})
        EXPECT_THAT(At(0, y), Not(IsNear(Black))) << y;
    EXPECT_THAT(At(0, -4), IsNear(Black));
}

TEST_F(PictureTest, CamerasDrawIntoTextures)
{
    const auto target = std::make_shared<RenderTexture>("Portrait", 40, 40, 2);
    EXPECT_FALSE(target->IsCreated());
    Add(Shapes::Card(5, 5), "Plain", {0, 0, 5}, Red);
    Camera& second = Here().Add("Second").Add<Camera>();
    second.IsOrthographic = true;
    second.ClearsTo = Camera::Clear::Color;
    second.Background = Color::Clear();
    second.Target = target;
    second.SetEnabled(false);
    second.Render();
    RenderTexture copy("Copy", 40, 40);
    target->CopyTo(copy);
    target->Release();
    EXPECT_FALSE(target->IsCreated());
    const Picture picture = copy.Read();
    EXPECT_EQ(picture.At(20, 20), Red);
    EXPECT_EQ(picture.At(2, 2).A, 0);
}

TEST_F(PictureTest, ComesBackAfterTheDeviceWasLost)
{
    Here().Add("Sun").Add<Light>();
    Add(Shapes::Sphere({4, 4, 4}), "Toon", {0, 0, 5}, Red).GetMaterial()->Set("_OutlineWidth", 0.2f);
    const Picture before = Draw();
    Window& window = TheApplication.Window();
    window.Recover();
    EXPECT_EQ(Draw().Pixels, before.Pixels);

    // On a phone the system makes the new one, and tells of it.
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    SDL_GL_MakeCurrent(window.Handle(), SDL_GL_CreateContext(window.Handle()));
    SDL_Event event{.type = SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&event);
    Frame();
    EXPECT_EQ(Draw().Pixels, before.Pixels);
}

TEST_F(PictureTest, GoesOnWithoutWhatIsMissingOrBroken)
{
    std::vector<std::string> lines;
    const auto listening = Log::Listen([&](Log::Level, const std::string& line) { lines.push_back(line); });
    EXPECT_EQ(Shader::Find("Nowhere"), nullptr);
    EXPECT_EQ(Texture::Find("textures/nowhere.png"), nullptr);
    EXPECT_EQ(Material::Find("Nowhere"), nullptr);
    Add(Shapes::Card(2, 2), "Nowhere", {0, 0, 5}, Red);
    Add(Shapes::Card(2, 2), "Plain", {3, 0, 5}, Red)
        .SetMaterial(
            std::make_shared<Material>("Wrong", Shader::FromText("Wrong", "vec3 Place(vec3 p) { return q; }")));
    EXPECT_THAT(At(0, 0), IsNear(Red));
    EXPECT_THAT(At(3, 0), IsNear(Red));
    EXPECT_THAT(lines, testing::ElementsAre(
                           testing::HasSubstr("textures/nowhere.png"), testing::HasSubstr("materials/Nowhere.xml"),
                           testing::HasSubstr("shaders/Nowhere.glsl"), testing::HasSubstr("shaders/Wrong.glsl: 0:1")));
}
