#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include "Base/Crypto.h"

namespace Tornik::Tests
{
// A file of the repository, by its path from the top: assets and fixtures.
std::string SourceFile(const std::string& path);

// A folder of its own for one test, gone with it.
class TemporaryFolder
{
public:
    TemporaryFolder() : Path(std::filesystem::temp_directory_path() / ("tornik-test-" + Crypto::RandomId()))
    {
        std::filesystem::create_directories(Path);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(Path, ignored);
    }
    [[nodiscard]] std::string File(const std::string& name) const { return Path / name; }

    const std::filesystem::path Path;
};
}
