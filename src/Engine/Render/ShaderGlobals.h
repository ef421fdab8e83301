#pragma once

#include <span>
#include <string>

#include "Engine/Render/Material.h"

// How the renderer gets at what ShaderGlobals::Set left. Values are declared by //@ lines of
// assets/shaders/Globals.glsl.
namespace Tornik::ShaderGlobals
{
[[nodiscard]] const std::string& Text(); // the file and names for its values, to stand before every shader
void Fill(std::span<Vec4> values);       // colours linear
[[nodiscard]] std::uint32_t Keywords();  // those that are on, features included
[[nodiscard]] std::uint32_t KnownKeywords();
}
