#pragma once

#include <string_view>

namespace Tornik::Services
{
// What the game says about itself. Information only where it is wanted: in development builds, unless switched on.
class GameLog
{
public:
    static constexpr const char* ErrorFile = "errors.txt";

    static void Info(std::string_view message);
    static void Warn(std::string_view message);
    static void Error(std::string_view message);

    [[nodiscard]] static bool InfoEnabled();
    static void SetInfoEnabled(bool enabled);

    // In development builds, from now on every warning and error of the main thread is also kept in ErrorFile.
    static void HookErrorFile();
};
}
