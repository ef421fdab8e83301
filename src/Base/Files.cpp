/*
 * Reads, writes and tidies files through POSIX calls, turning most failures into FileError with
 * the path and the system's reason. Descriptors live in Handle, which closes them even when an
 * error is thrown. Replace swaps content in whole by writing a neighbour file and renaming it;
 * AppendToLog builds on it to shorten a log. UseKept reads a file, hands over its text and, when
 * the user of it objects, lets SetAside rename it, where FindSetAside can find it later.
 */
#include "Base/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

#include "Base/Errors.h"

namespace Tornik::Files
{
namespace
{
constexpr std::string_view BadEnding = ".bad";

// As a default argument, errno is read at the call, before the strings built here could change it.
[[noreturn]] void Fail(std::string_view what, const std::string& path, int error = errno)
{
    throw FileError(std::string(what) + " " + path + ": " + std::strerror(error));
}

mode_t ModeOf(Access access)
{
    return access == Access::Owner ? 0600 : 0644;
}

// An open file that closes itself.
class Handle
{
public:
    // O_CLOEXEC keeps the file from being passed on to programs started later. When the
    // constructor throws, the destructor doesn't run, so no invalid descriptor is closed.
    Handle(const std::string& path, int flags, mode_t mode = 0)
        : _path(path), _file(open(path.c_str(), flags | O_CLOEXEC, mode))
    {
        if (_file < 0)
            Fail("can't open", path);
    }
    // A copy would close the same descriptor twice.
    Handle(const Handle&) = delete;
    Handle& operator=(const Handle&) = delete;
    ~Handle() { close(_file); }

    void Write(std::string_view content) const
    {
        while (!content.empty())
        {
            // One call may take less than it was given: of 100 bytes perhaps 60, and the loop goes
            // on with the other 40. An interrupted call is repeated; a result of 0 counts as
            // failure, else the loop might not end.
            const ssize_t written = write(_file, content.data(), content.size());
            if (written < 0 && errno == EINTR)
                continue;
            if (written <= 0)
                Fail("can't write", _path);
            content.remove_prefix(static_cast<std::size_t>(written));
        }
    }
    void Flush() const
    {
        if (fsync(_file) != 0)
            Fail("can't flush", _path);
    }
    void SetMode(mode_t mode) const
    {
        if (fchmod(_file, mode) != 0)
            Fail("can't set the mode of", _path);
    }
    [[nodiscard]] std::string ReadAll() const
    {
        std::string content;
        char part[65536];
        for (;;)
        {
            const ssize_t length = read(_file, part, sizeof part);
            if (length < 0 && errno == EINTR)
                continue;
            if (length < 0)
                Fail("can't read", _path);
            if (length == 0)
                return content;
            content.append(part, static_cast<std::size_t>(length));
        }
    }

private:
    // Only a reference, so the string must outlive the Handle.
    const std::string& _path;
    int _file;
};

std::string FolderOf(const std::string& path)
{
    const std::string folder = std::filesystem::path(path).parent_path();
    // A bare file name has no parent, but Replace needs a folder it can open.
    return folder.empty() ? "." : folder;
}
}

bool Exists(const std::string& path)
{
    // Links are followed, so one that leads nowhere counts as missing, and so does a path that
    // can't be examined.
    std::error_code ignored;
    return std::filesystem::exists(path, ignored);
}

bool IsWritable(const std::string& path)
{
    return ::access(path.c_str(), W_OK) == 0;
}

std::int64_t Length(const std::string& path)
{
    struct stat status;
    // The -1 for a file that can't be examined lets AppendToLog go straight on to creating a new
    // log.
    return stat(path.c_str(), &status) == 0 ? static_cast<std::int64_t>(status.st_size) : -1;
}

std::string ReadText(const std::string& path)
{
    std::string text = Handle(path, O_RDONLY).ReadAll();
    // The UTF-8 byte order mark would otherwise stand before the first character of the text.
    // ReadBytes leaves it in.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.erase(0, 3);
    return text;
}

std::optional<std::string> TryReadText(const std::string& path)
{
    // Only what is known to be missing is none. A link that leads nowhere just now is something.
    struct stat status;
    // Any other failure goes on to ReadText, whose error tells the caller that the file may well
    // exist.
    if (lstat(path.c_str(), &status) != 0 && (errno == ENOENT || errno == ENOTDIR))
        return {};
    return ReadText(path);
}

std::vector<std::uint8_t> ReadBytes(const std::string& path)
{
    const std::string content = Handle(path, O_RDONLY).ReadAll();
    return {content.begin(), content.end()};
}

void Replace(const std::string& path, std::string_view content, Access access)
{
    const std::string folder = FolderOf(path);
    if (!Exists(folder))
        CreateFolder(folder, access);
    // In the same folder, because rename can't cross from one file system to another.
    const std::string beside = path + ".tmp";
    try
    {
        {
            const Handle file(beside, O_WRONLY | O_CREAT | O_TRUNC, ModeOf(access));
            file.SetMode(ModeOf(access)); // a left-over file keeps its old mode otherwise
            file.Write(content);
            // Must come before the move: otherwise a power cut could leave the new name with
            // content that never reached the disk.
            file.Flush();
        }
        // The rename swaps the files in one step, so a reader finds either the whole old content
        // or the whole new one.
        Move(beside, path);
    }
    catch (const FileError&)
    {
        unlink(beside.c_str()); // on a full disk the half of it would only be in the way
        throw;
    }
    // The new name is an entry of the folder, which has to reach the disk too. An error from here
    // comes after the swap, so the new content is already in place.
    Handle(folder, O_RDONLY | O_DIRECTORY).Flush();
}

void Replace(const std::string& path, std::span<const std::uint8_t> content, Access access)
{
    Replace(path, std::string_view(reinterpret_cast<const char*>(content.data()), content.size()), access);
}

void Append(const std::string& path, std::string_view content, Access access)
{
    // The mode counts only when the file is created here. Nothing is flushed, unlike in Replace.
    Handle(path, O_WRONLY | O_CREAT | O_APPEND, ModeOf(access)).Write(content);
}

void AppendToLog(const std::string& path, std::string_view content, std::int64_t mostBytes)
{
    // The size is checked before the new content is added, so a log may exceed the limit by what
    // was appended last.
    if (Length(path) > mostBytes)
    {
        const std::string text = ReadText(path);
        // Cuts at a line end so that no half line remains. In 1200 bytes the search starts at 600;
        // a line end at 640 keeps the 559 bytes from 641 on. With no line end in the second half,
        // everything goes.
        const std::size_t line = text.find('\n', text.size() / 2);
        Replace(path, line == std::string::npos ? std::string_view() : std::string_view(text).substr(line + 1));
    }
    Append(path, content);
}

void Truncate(const std::string& path, std::int64_t length)
{
    if (truncate(path.c_str(), length) != 0)
        Fail("can't shorten", path);
}

void Delete(const std::string& path)
{
    // A file that is already gone is as good as deleted.
    if (unlink(path.c_str()) != 0 && errno != ENOENT)
        Fail("can't delete", path);
}

void Move(const std::string& from, const std::string& to)
{
    if (rename(from.c_str(), to.c_str()) != 0)
        Fail("can't move", from);
}

std::string SetAside(const std::string& path)
{
    std::string free = path + std::string(BadEnding);
    std::error_code none;
    // Move would overwrite an existing target, so a free name is sought: x.bad, then x.bad-2,
    // x.bad-3. Looking at the link itself makes a dangling one count as taken.
    for (int place = 2; std::filesystem::exists(std::filesystem::symlink_status(free, none)); ++place)
        free = path + std::string(BadEnding) + "-" + std::to_string(place);
    Move(path, free);
    return free;
}

std::vector<std::string> FindSetAside(const std::string& path)
{
    std::vector<std::string> found;
    for (const Entry& entry : List(std::filesystem::path(path).parent_path()))
        if (entry.Path.starts_with(path + std::string(BadEnding)))
            found.push_back(entry.Path);
    return found;
}

// A missing file gives the default KeptFile. An Error from the callback, even a FileError, means
// damage, and the file is moved out of the way. If reading or that move fails, the outer handler
// answers Unread. Exceptions outside the Error family pass through to the caller.
KeptFile UseKept(const std::string& path, const std::function<void(const std::string& text)>& use)
{
    try
    {
        const auto text = TryReadText(path);
        if (!text)
            return {};
        try
        {
            use(*text);
            return {Kept::Used, {}};
        }
        catch (const Error& error)
        {
            SetAside(path);
            return {Kept::Damaged, error.what()};
        }
    }
    catch (const FileError& error)
    {
        return {Kept::Unread, error.what()};
    }
}

void CreateFolder(const std::string& path, Access access)
{
    if (path.empty() || Exists(path))
        return;
    // Parents come first, with the same access. For a/b/c with only a there, the calls go down to
    // a, return, then make a/b and a/b/c.
    CreateFolder(std::filesystem::path(path).parent_path(), access);
    // Someone else may have made the folder since the check, which is no failure.
    if (mkdir(path.c_str(), access == Access::Owner ? 0700 : 0755) != 0 && errno != EEXIST)
        Fail("can't create", path);
}

std::vector<Entry> List(const std::string& folder)
{
    std::vector<Entry> entries;
    std::error_code error;
    // With the error code, a folder that can't be opened gives an empty list instead of an
    // exception.
    for (const auto& item : std::filesystem::directory_iterator(folder, error))
    {
        struct stat status;
        const std::string path = item.path();
        // Follows links and takes regular files only; an entry that has vanished meanwhile is left
        // out.
        if (stat(path.c_str(), &status) == 0 && S_ISREG(status.st_mode))
            entries.push_back(
                {path, static_cast<std::int64_t>(status.st_size),
                 static_cast<std::int64_t>(status.st_mtim.tv_sec) * 1000 + status.st_mtim.tv_nsec / 1'000'000});
    }
    // The system lists entries in no particular order; sorting makes the result repeatable.
    std::sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.Path < b.Path; });
    return entries;
}

void SetWritten(const std::string& path, std::int64_t unixMs)
{
    const timespec time{static_cast<time_t>(unixMs / 1000), static_cast<long>(unixMs % 1000) * 1'000'000};
    // The first is the time of last access, the second that of last change, which List reports.
    const timespec times[2] = {time, time};
    if (utimensat(AT_FDCWD, path.c_str(), times, 0) != 0)
        Fail("can't set the time of", path);
}

std::string Join(std::string_view folder, std::string_view name)
{
    // An absolute name replaces the folder: "a" and "/b" give "/b".
    return (std::filesystem::path(folder) / std::filesystem::path(name)).string();
}
}
