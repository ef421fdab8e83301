#pragma once

#include <string_view>

namespace Tornik::Services
{
// What the game says about itself. Information only in development builds.
class GameLog
{
public:
    static void Info(std::string_view message);
    static void Warn(std::string_view message);
    static void Error(std::string_view message);

    // In development builds, from now on every warning and error of the main thread is also kept in errors.txt.
    static void HookErrorFile();
};
}
