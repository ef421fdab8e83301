#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tornik::Core::Meta
{
// One session's events in short: when each first happened and how often. Small whatever happens: many failures in the
// camp never push out the ordinary events.
class FtueFunnel
{
public:
    using Pairs = std::span<const std::pair<std::string, std::string>>; // values as text

    static constexpr std::size_t MaxKeys = 48;
    static constexpr std::size_t DetailMaxKeys = 32;
    static constexpr std::string_view GateFailEvent = "camp_gate_fail";

    void Begin(std::int32_t session, std::int64_t ageSeconds);
    void Record(std::string_view name, Pairs pairs, float seconds);
    void Observe(std::string_view key, float seconds, bool detail = false);

    [[nodiscard]] bool Seen(std::string_view key) const { return CountOf(key) > 0; }
    [[nodiscard]] std::int32_t CountOf(std::string_view key) const; // 0 when it isn't there
    [[nodiscard]] float FirstOf(std::string_view key) const;        // seconds; -1 when it isn't there
    [[nodiscard]] std::size_t Keys() const { return _entries.size(); }
    [[nodiscard]] std::size_t DetailKeys() const;
    [[nodiscard]] std::string ToJson() const;

    [[nodiscard]] static bool
    IsGuideEvent(std::string_view name); // of the camp, the album, the story path and the like
    [[nodiscard]] static std::string KeyOf(std::string_view name, Pairs pairs);
    [[nodiscard]] static std::string Clean(std::string_view key);

    std::int32_t Session = 0;
    std::int64_t AgeSeconds = 0; // since the installation

private:
    struct Entry
    {
        std::string Key;
        float First = 0;
        std::int32_t Count = 1;
        bool Detail = false;
    };
    [[nodiscard]] const Entry* Find(std::string_view key) const;
    bool MakeRoom();

    std::vector<Entry> _entries;
};
}
