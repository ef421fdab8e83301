#include "UI/Results/ResultsScene.h"

#include "Base/Numbers.h"

#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameSession.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
namespace
{
constexpr float GroundY = -0.06f; // where the scenery begins, behind the podium

// Goes on before it, up to the camera.
void AddGround(Scene& scene, const Track::BiomeProfile& look)
{
    MeshData ground = Shapes::Plane(240, 40);
    const float patches = look.ApronAlt.A > 0 ? Clamp01(2 * look.ApronAlt.A - 0.9f) : 0; // most of the land's colour
    Shapes::Paint(ground, Lerp(look.Apron, look.ApronAlt.WithAlpha(1), patches));
    Object& object = scene.Add("Ground");
    object.SetPosition({0, GroundY - 0.01f, -14});
    object.Add<MeshRenderer>(std::make_shared<Mesh>("Ground", std::move(ground)), look.ApronMaterial);
}
}

void BuildResultsScene(Scene& scene)
{
    Object& sun = scene.Add("Sun");
    sun.SetRotation(Quaternion::Euler(40, -36, 0));
    auto& light = sun.Add<Light>(Light::Kind::Sun, Color::FromHex(0xFFF4DC), 1.15f);
    auto& eye = scene.Add("Camera").Add<Camera>();
    eye.IsMain = true;

    auto& backdrop = scene.Add("Backdrop").Add<Track::BackdropView>();
    backdrop.Biome = Ref<Track::BiomeView>(&scene.Add("Biome").Add<Track::BiomeView>());
    backdrop.Sun = Ref<Light>(&light);
    if (const auto& look = Services::GameSession::Current().Last.Biome)
        AddGround(scene, *look);
    auto& podium = scene.Add("Podium").Add<Runner::PodiumStage>();
    podium.Owner().SetPosition({0, GroundY, 0});
    podium.Eye = Ref<Camera>(&eye);
    podium.FillSlots();
    scene.Add("Results").Add<ResultsScreen>(ResultsScreen::Parts{.Backdrop = Ref<Track::BackdropView>(&backdrop),
                                                                 .Podium = Ref<Runner::PodiumStage>(&podium)});
}
}
