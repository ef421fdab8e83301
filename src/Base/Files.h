#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Files in UTF-8 without a mark. What fails raises FileError with the path and the system's reason.
namespace Tornik::Files
{
// Owner: readable and writable by the user alone. Saves, keys and tokens are always Owner.
enum class Access : std::uint8_t
{
    Owner,
    Shared
};

[[nodiscard]] bool Exists(const std::string& path); // false also when nobody can tell
[[nodiscard]] bool IsWritable(const std::string& path);
[[nodiscard]] std::int64_t Length(const std::string& path);                    // bytes; -1 without the file
[[nodiscard]] std::string ReadText(const std::string& path);                   // a byte-order mark is left out
[[nodiscard]] std::optional<std::string> TryReadText(const std::string& path); // none only when it isn't there
[[nodiscard]] std::vector<std::uint8_t> ReadBytes(const std::string& path);

// Writes the whole content beside the place, flushes it to the disk and moves it into place: after a crash at any
// moment the old file or the new one is there, whole. Missing folders are made.
void Replace(const std::string& path, std::string_view content, Access access = Access::Owner);
void Replace(const std::string& path, std::span<const std::uint8_t> content, Access access = Access::Owner);
void Append(const std::string& path, std::string_view content, Access access = Access::Owner);
// The same for a log that has an end: a file of more than so many bytes first loses its older half.
void AppendToLog(const std::string& path, std::string_view content, std::int64_t mostBytes);
void Truncate(const std::string& path, std::int64_t length);

void Delete(const std::string& path);                      // a missing file is no error
void Move(const std::string& from, const std::string& to); // replaces what is there
// For a file that can't be used but may be mended by hand: moves it beside those that were before it, to "PATH.bad",
// "PATH.bad-2" and so on, and tells its new path.
std::string SetAside(const std::string& path);
[[nodiscard]] std::vector<std::string> FindSetAside(const std::string& path);
void CreateFolder(const std::string& path, Access access = Access::Owner); // with its parents

// What the game keeps for the player, and will write again.
enum class Kept : std::uint8_t
{
    Used,
    Missing,
    Damaged, // and set aside
    Unread   // there may be something that is back at the next start: nothing may take its place
};
struct KeptFile
{
    Kept Is = Kept::Missing;
    std::string Error; // why it isn't used
};
// Hands its text to `use`, which raises an Error for one that is no good.
[[nodiscard]] KeptFile UseKept(const std::string& path, const std::function<void(const std::string& text)>& use);

struct Entry
{
    std::string Path;
    std::int64_t Length = 0;
    std::int64_t WrittenMs = 0; // since 1970
};
[[nodiscard]] std::vector<Entry> List(const std::string& folder); // files only, by name
void SetWritten(const std::string& path, std::int64_t unixMs);

[[nodiscard]] std::string Join(std::string_view folder, std::string_view name);
}
