#pragma once

namespace Tornik::UI
{
// The game's scenes, under the names of Core::GameScene.
void DefineScenes();
}
