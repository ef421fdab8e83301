#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The files the game is made of: read-only, found by their path below the assets folder ("shaders/Toon.glsl"). The
// folder lies beside the executable or in a folder above it. A missing file raises FileError that names it.
namespace Tornik::Assets
{
[[nodiscard]] const std::string& Folder();
[[nodiscard]] std::string Path(const std::string& name);
[[nodiscard]] bool Exists(const std::string& name);
[[nodiscard]] std::string ReadText(const std::string& name);
[[nodiscard]] std::vector<std::uint8_t> ReadBytes(const std::string& name);
[[nodiscard]] std::vector<std::string>
List(const std::string& folder); // names of its files, in order, without the folder
}
