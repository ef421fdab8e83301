#include "Engine/Assets.h"

#include <filesystem>

#include "Base/Errors.h"
#include "Base/Files.h"

namespace Tornik::Assets
{
namespace
{
std::string FindFolder()
{
    std::error_code none;
    for (auto folder = std::filesystem::read_symlink("/proc/self/exe", none).parent_path(); !folder.empty();
         folder = folder.parent_path())
    {
        if (std::filesystem::is_directory(folder / "assets", none))
            return folder / "assets";
        if (folder == folder.root_path())
            break;
    }
    throw FileError("the assets folder is neither beside the program nor in a folder above it");
}
}

const std::string& Folder()
{
    static const std::string folder = FindFolder();
    return folder;
}

std::string Path(const std::string& name)
{
    return Files::Join(Folder(), name);
}
bool Exists(const std::string& name)
{
    return Files::Exists(Path(name));
}
std::string ReadText(const std::string& name)
{
    return Files::ReadText(Path(name));
}
std::vector<std::uint8_t> ReadBytes(const std::string& name)
{
    return Files::ReadBytes(Path(name));
}

std::vector<std::string> List(const std::string& folder)
{
    std::vector<std::string> names;
    for (const auto& entry : Files::List(Path(folder)))
        names.push_back(std::filesystem::path(entry.Path).filename());
    return names;
}
}
