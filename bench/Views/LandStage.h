#pragma once

#include <functional>

#include "Engine/Application.h"
#include "Engine/Render/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Scenery/BiomeView.h"
#include "Track/Story/StoryCatalog.h"

namespace Tornik::Track
{
// The land of a level without its race, and a camera that passes it.
class LandStage
{
public:
    LandStage(const Application::Options& options, Core::LevelRef level,
              const std::function<void(BiomeProfile&)>& change)
        : App(options), _course(StoryCatalog::OfTheGame().Get(level)->Track()->BuildProfile())
    {
        auto look = std::make_shared<BiomeProfile>(*StoryCatalog::OfTheGame().Get(level)->Biome());
        change(*look);
        _eye.IsMain = true;
        auto& land = _stage.Add<BiomeView>();
        land.ApplyBiome(look);
        land.Build(_course);
        App.RunFrame();
    }
    ~LandStage()
    {
        _stage.Destroy();
        App.RunFrame();
    }
    LandStage(const LandStage&) = delete;
    LandStage& operator=(const LandStage&) = delete;

    Application App;

    void GoOn(float by)
    {
        _x = _x + by < _course.Length() ? _x + by : 0;
        _eye.Owner().SetPosition({_x, _course.HeightAt(_x) + 3, -11});
    }

private:
    const Core::TrackProfile _course;
    Object& _stage = Scenes::Current().Add("Stage");
    Camera& _eye = _stage.AddChild("Eye").Add<Camera>();
    float _x = 0;
};
}
