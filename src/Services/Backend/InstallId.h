#pragma once

#include <string>

namespace Tornik::Services::Backend::InstallId
{
constexpr const char* FileName = "install-id.txt";

// Tells installations apart for as long as the game is installed, whoever is signed in.
[[nodiscard]] std::string Read();
// The same for the backend, which can't tell the id from it.
[[nodiscard]] const std::string& Trace();
}
