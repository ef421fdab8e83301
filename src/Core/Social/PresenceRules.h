#pragma once

#include <cstdint>
#include <optional>

#include "Core/GameScene.h"

namespace Tornik::Core::Social
{
// What friends see of a player.
enum class Presence : std::uint8_t
{
    Offline = 0,
    Online = 1,
    InLobby = 2,
    Racing = 3
};

namespace PresenceRules
{
// What going to a scene changes; none leaves the presence as it is.
[[nodiscard]] constexpr std::optional<Presence> OnSceneLoad(GameScene scene)
{
    return scene == GameScene::Race ? std::optional(Presence::Racing) : std::nullopt;
}
}
}
