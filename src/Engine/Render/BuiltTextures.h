#pragma once

#include <string>

#include "Engine/Render/Texture.h"

// Textures that are worked out instead of painted:
//
//     white, black, gray   one colour
//     noise                soft grey clouds whose edges fit each other
//     disc                 white, round, its alpha falling off to the rim
//     puffs                four clouds of steam, two by two; red is the light on them
namespace Tornik::BuiltTextures
{
// One of these, else a file of the assets. Never none: what can't be read is reported and white.
[[nodiscard]] TexturePtr Get(const std::string& name);
}
