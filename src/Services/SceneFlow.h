#pragma once

#include <cstdint>
#include <string>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Core/GameScene.h"

namespace Tornik::Services
{
using Core::GameScene;
namespace GameSceneFlow = Core::GameSceneFlow;

// Leads from one scene to the next behind the curtain: the save is flushed, friends are told, then the scene loads. One
// load at a time; a request meanwhile is ignored.
class SceneFlow
{
public:
    // Done when the new scene is there and the curtain open, or at once when ignored. A failure opens the curtain
    // again, raises Failed and goes to whoever awaits.
    Task<> LoadAsync(GameScene scene, std::string title = {}, std::string subtitle = {});
    Task<> LoadNextAsync() { return LoadAsync(GameSceneFlow::Next(_current)); }

    // There is no scene now: whoever listens offers the player a way on.
    [[nodiscard]] static Event<GameScene, const std::string&>& Failed(); // which one, and why

    [[nodiscard]] GameScene Current() const { return _current; }
    [[nodiscard]] bool IsLoading() const { return _isLoading; }
    // A race runs or a scene loads: no moment for what can wait.
    [[nodiscard]] static bool IsRacing();
    [[nodiscard]] static Task<> RaceIsOver();                   // or none was running
    [[nodiscard]] std::int32_t Loads() const { return _loads; } // accepted so far

private:
    Task<> Run(GameScene scene, std::string title, std::string subtitle);

    GameScene _current = GameScene::Boot;
    bool _isLoading = false;
    std::int32_t _loads = 0;
};
}
