#pragma once

#include <cstdint>
#include <string_view>

namespace Tornik::Core
{
// The places of the game, one at a time. The engine's scenes bear these names.
enum class GameScene : std::int32_t
{
    Boot = 0,
    MainMenu = 1,
    Race = 2,
    Results = 3
};

[[nodiscard]] constexpr std::string_view NameOf(GameScene scene)
{
    constexpr std::string_view names[] = {"Boot", "MainMenu", "Race", "Results"};
    return names[static_cast<std::size_t>(scene)];
}

namespace GameSceneFlow
{
// Menu, race, results, menu.
[[nodiscard]] constexpr GameScene Next(GameScene current)
{
    return current == GameScene::Race       ? GameScene::Results
           : current == GameScene::MainMenu ? GameScene::Race
                                            : GameScene::MainMenu;
}
}
}
