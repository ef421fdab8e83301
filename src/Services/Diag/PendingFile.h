#pragma once

#include <cstddef>
#include <cstdint>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Tornik::Services::Diag
{
// What the device noted about itself and nobody has taken yet, in a file of the data folder: a line for each object,
// its Unix seconds before it. Lines stay until the backend has answered, so the program may end at any moment. From any
// thread; what fails raises FileError.
class PendingFile
{
public:
    explicit PendingFile(std::string_view name) : _name(name) {}

    // False, and nothing is written, when the file would grow beyond so many bytes.
    bool Add(std::int64_t unixSeconds, const std::string& json, std::int64_t mostBytes);
    // The oldest lines make room for the new one.
    void AddLatest(std::int64_t unixSeconds, const std::string& json, std::size_t mostLines);

    [[nodiscard]] std::vector<std::string> Lines() const; // the oldest first
    void Remove(std::span<const std::string> lines);      // those that are still there
    void Clear();

private:
    [[nodiscard]] std::string Path() const;
    [[nodiscard]] std::vector<std::string> Read() const;
    void Write(const std::vector<std::string>& lines) const;

    const std::string _name;
    mutable std::mutex _mutex;
    bool _mayBeTorn = true; // its last line: the disk was full, or the program ended meanwhile
};

// Many lines as one object for the backend, each object a member of its own: "r1766567000_3".
struct PendingBatch
{
    std::string Json = "{}";
    std::int32_t Rows = 0;

    // Lines that can't be read are left out. `before`: rows of the batches before, which the numbers go on from.
    [[nodiscard]] static PendingBatch Of(std::span<const std::string> lines, char prefix, std::int32_t before);
};
}
