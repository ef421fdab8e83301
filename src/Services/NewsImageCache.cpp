/*
 * Turns the address of a news picture into a file on disk, and that file into an image for the UI.
 * A request passes the address check and the set of refused addresses, then looks on disk; only a
 * miss waits at the gate, where downloads run one after another. What was downloaded must pass a
 * check of its size and pixels before it is written, and each successful write trims the folder by
 * write time, which a later use renews. Refusals live in memory alone, so a new run starts without
 * them.
 */
#include "Services/NewsImageCache.h"

#include <algorithm>
#include <thread>

#include "Base/Crypto.h"
#include "Base/Dates.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Core/Meta/News/NewsLinks.h"
#include "Engine/Device/Device.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/Reply.h"
#include "Services/GameLog.h"
#include "Services/TryOrWarn.h"

namespace Tornik::Services
{
namespace
{
// Takes a body up to the limit and no byte more.
class CappedBody final : public Http::IBodyReader
{
public:
    // Catches a body that announces itself as too large before any of it is kept; one without an
    // announced length is left to Data.
    void Length(std::uint64_t announced) override { IsOver = announced > NewsImageCache::MaxBytes; }
    bool Data(std::span<const std::uint8_t> part) override
    {
        // Tested before the insert, so Bytes never grows past the limit: with 199 000 held, a part
        // of 1 000 still fits and one of 1 001 doesn't. Once over, it stays over for all later
        // parts.
        IsOver = IsOver || Bytes.size() + part.size() > NewsImageCache::MaxBytes;
        if (!IsOver)
            Bytes.insert(Bytes.end(), part.begin(), part.end());
        return !IsOver;
    }

    NewsImageCache::Bytes Bytes;
    bool IsOver = false;
};

struct PixelSize
{
    std::uint32_t Width = 0; // 0 for no picture
    std::uint32_t Height = 0;
};

// Big-endian, as both file formats store their numbers: FF D8 gives 0xFFD8. More than four bytes
// would push the first ones out.
std::uint32_t ReadBig(std::span<const std::uint8_t> bytes)
{
    std::uint32_t value = 0;
    for (const std::uint8_t byte : bytes)
        value = value << 8 | byte;
    return value;
}

// Walks from marker to marker until a frame header tells the size. Anything malformed or cut short
// ends as 0 x 0, which Fits turns down.
PixelSize SizeOfJpeg(std::span<const std::uint8_t> file)
{
    if (file.size() < 6 || ReadBig(file.first(2)) != 0xFFD8)
        return {};
    // The marker and the two length bytes after it must lie inside the file.
    for (std::size_t at = 2; at + 3 < file.size();)
    {
        if (file[at] != 0xFF)
            return {};
        const std::uint8_t marker = file[at + 1];
        if (marker == 0xFF)
        {
            ++at; // filling
            continue;
        }
        if (marker == 0x01 || (marker >= 0xD0 && marker <= 0xD8))
        {
            at += 2; // nothing belongs to it
            continue;
        }
        const std::uint32_t length = ReadBig(file.subspan(at + 2, 2));
        // The length counts its own two bytes, so less than 2 is broken. After the start of the
        // scan (DA) comes coded data that can't be walked this way, and D9 is the end of the
        // image.
        if (length < 2 || marker == 0xD9 || marker == 0xDA)
            return {};
        // C4, C8 and CC lie in the range of frame headers but aren't any: tables, a reserved code
        // and arithmetic coding conditions.
        const bool isFrame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        // After marker, length and one byte of precision come the height at +5 and the width at
        // +7, hence the swapped order; +8 is the last byte read.
        if (isFrame)
            return at + 8 < file.size() ? PixelSize{ReadBig(file.subspan(at + 7, 2)), ReadBig(file.subspan(at + 5, 2))}
                                        : PixelSize{};
        // The marker's two bytes aren't part of the length: one of 16 moves on by 18.
        at += 2 + length;
    }
    return {};
}

// As the file's head says, before anything is decoded.
PixelSize SizeOf(std::span<const std::uint8_t> file)
{
    constexpr std::uint32_t png = 0x89504E47;
    constexpr std::uint32_t header = 0x49484452;
    // In a PNG the header chunk comes first, with its name at 12, the width at 16 and the height
    // at 20, so 24 bytes are enough.
    if (file.size() >= 24 && ReadBig(file.first(4)) == png && ReadBig(file.subspan(12, 4)) == header)
        return {ReadBig(file.subspan(16, 4)), ReadBig(file.subspan(20, 4))};
    return SizeOfJpeg(file);
}

// Decodes on a thread of its own, so the caller's thread isn't held up; the result or the
// exception comes back through the reply.
Task<Picture> Load(std::string path)
{
    Reply<Picture> reply;
    // Taken before the reply moves into the thread.
    auto loaded = reply.GetTask();
    std::thread(
        [reply = std::move(reply), path]() mutable
        {
            try
            {
                reply.Complete(Picture::Load(path));
            }
            catch (...)
            {
                // An exception that left the thread's function would end the whole process.
                reply.Fail(std::current_exception());
            }
        })
        .detach();
    return loaded;
}
}

NewsImageCache::NewsImageCache(std::string folder, std::int64_t capBytes, Download download)
    : _folder(std::move(folder)), _cap(capBytes), _download(std::move(download))
{
}

NewsImageCache& NewsImageCache::Default()
{
    // Never deleted, so tasks still running at exit don't lose it.
    static auto& cache =
        *new NewsImageCache(Files::Join(Device::TemporaryCacheFolder(), "news"), CapBytes, &NewsImageCache::FromWeb);
    return cache;
}

std::string NewsImageCache::PathFor(const std::string& url) const
{
    // The hash makes a name of fixed length without characters that a path can't take.
    return Files::Join(_folder, Crypto::Sha1Hex(url) + (url.ends_with(".jpg") ? ".jpg" : ".png"));
}

bool NewsImageCache::Fits(std::span<const std::uint8_t> file)
{
    const PixelSize size = SizeOf(file);
    return file.size() <= MaxBytes && size.Width >= 1 && size.Width <= MaxWidth && size.Height >= 1 &&
           size.Height <= MaxHeight;
}

// A file with a good head can still fail to decode. It is then deleted, or the next run would find
// it again, and its address refused, or this run would download it again.
Task<std::shared_ptr<const Ui::Image>> NewsImageCache::Image(std::string url)
{
    const std::string path = co_await FileFor(url);
    if (path.empty())
        co_return nullptr;
    try
    {
        Picture picture = co_await Load(path);
        co_return Ui::Image::FromPicture(url, std::move(picture));
    }
    catch (const Error& error)
    {
        GameLog::Warn(std::string("News: gorsel acilamadi, siliniyor: ") + error.what());
    }
    TryOrWarn("News: bozuk gorsel silinemedi", [&] { Files::Delete(path); });
    Refuse(url, "cozulemedi");
    co_return nullptr;
}

Task<std::string> NewsImageCache::FileFor(std::string url)
{
    const std::string path = PathFor(url);
    if (!Core::Meta::NewsLinks::ImageUrlOk(url) || Refused(url))
        co_return std::string();
    if (Touch(path))
        co_return path;
    // Held until this coroutine ends. Whoever waited here looks at the disk and the refusals
    // again, as the one before may have settled the same address.
    const auto turn = co_await _one.Enter();
    // Somebody else may have wanted it too.
    if (Touch(path))
        co_return path;
    if (Refused(url))
        co_return std::string();
    const std::optional<Bytes> file = co_await _download(url);
    // A failed download isn't refused, so a later request may try again.
    if (!file)
        co_return std::string();
    if (!Fits(*file))
    {
        Refuse(url, file->empty() ? "200 000 bayti asiyor" : "sinira uymuyor");
        co_return std::string();
    }
    co_return Store(path, *file) ? path : std::string();
}

Task<std::optional<NewsImageCache::Bytes>> NewsImageCache::FromWeb(std::string url)
{
    const auto body = std::make_shared<CappedBody>();
    std::string trouble;
    try
    {
        Http::Request request;
        request.Url = std::move(url);
        request.Seconds = TimeoutSeconds;
        request.Reader = body;
        const Http::Response response = co_await Http::Send(std::move(request));
        if (response.Status != 200)
            trouble = "HTTP " + std::to_string(response.Status);
    }
    catch (const std::exception& error)
    {
        trouble = error.what();
    }
    // Comes before the look at trouble, since breaking off the transfer may itself show up as an
    // error. Too large must be told as empty, which leads to a refusal, and not as a failure,
    // which is tried again.
    if (body->IsOver)
        co_return Bytes();
    if (trouble.empty())
        co_return std::move(body->Bytes);
    GameLog::Warn("News: gorsel inmedi: " + trouble);
    co_return std::nullopt;
}

bool NewsImageCache::Store(const std::string& path, const Bytes& file)
{
    if (!TryOrWarn("News: gorsel yazilamadi", [&] { Files::Replace(path, file); }))
        return false;
    Trim(path);
    return true;
}

void NewsImageCache::Trim(const std::string& keep) const
{
    try
    {
        std::vector<Files::Entry> files = Files::List(_folder);
        std::int64_t total = 0;
        for (const Files::Entry& file : files)
            total += file.Length;
        // Least recently used first. With a cap of 500 and three files of 200, the oldest goes and
        // the remaining 400 end the loop.
        std::ranges::sort(files, {}, &Files::Entry::WrittenMs);
        for (const Files::Entry& file : files)
        {
            if (total <= _cap)
                return;
            // The file just stored stays even if its time sorts it early, because FileFor is about
            // to return its path.
            if (file.Path == keep)
                continue;
            Files::Delete(file.Path);
            total -= file.Length;
        }
    }
    catch (const FileError& error)
    {
        GameLog::Warn(std::string("News: gorsel onbellegi temizlenemedi: ") + error.what());
    }
}

// When a file was last of use is when it was last written.
bool NewsImageCache::Touch(const std::string& path)
{
    if (!Files::Exists(path))
        return false;
    // If the time can't be renewed the file still counts as found; it only looks older to Trim.
    TryOrWarn("News: gorsel ani tazelenemedi", [&] { Files::SetWritten(path, Dates::NowMs()); });
    return true;
}

void NewsImageCache::Refuse(const std::string& url, const char* why)
{
    if (_refused.insert(url).second)
        GameLog::Warn(std::string("News: gorsel reddedildi (") + why + "), bu oturumda yeniden inmez: " + url);
}
}
