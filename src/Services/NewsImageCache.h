#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Base/Task.h"
#include "Engine/Ui/Image.h"

namespace Tornik::Services
{
// Pictures of the news, kept in the cache folder: one download at a time, none too large, and the least used ones go
// when the folder is full. What is no fit picture isn't asked for again in this run.
class NewsImageCache
{
public:
    static constexpr std::size_t MaxBytes = 200'000;
    static constexpr std::uint32_t MaxWidth = 1024;
    static constexpr std::uint32_t MaxHeight = 512;
    static constexpr std::int64_t CapBytes = 5'242'880;
    static constexpr double TimeoutSeconds = 15;

    using Bytes = std::vector<std::uint8_t>;
    // None when it failed; empty when it is larger than MaxBytes.
    using Download = std::function<Task<std::optional<Bytes>>(std::string url)>;

    // Must outlive what it is asked for.
    NewsImageCache(std::string folder, std::int64_t capBytes, Download download);
    [[nodiscard]] static NewsImageCache& Default();

    Task<std::shared_ptr<const Ui::Image>> Image(std::string url); // none when there is none to be had
    Task<std::string> FileFor(std::string url);                    // empty when there is none
    [[nodiscard]] bool Refused(const std::string& url) const { return _refused.contains(url); }
    [[nodiscard]] std::string PathFor(const std::string& url) const;

    [[nodiscard]] static Task<std::optional<Bytes>> FromWeb(std::string url);
    [[nodiscard]] static bool Fits(std::span<const std::uint8_t> file);

private:
    void Refuse(const std::string& url, const char* why);
    bool Store(const std::string& path, const Bytes& file);
    void Trim(const std::string& keep) const;
    [[nodiscard]] static bool Touch(const std::string& path);

    const std::string _folder;
    const std::int64_t _cap;
    const Download _download;
    TaskGate _one;
    std::set<std::string> _refused;
};
}
