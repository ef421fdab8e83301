#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Core/Clan/ClanStripQueue.h"

namespace Tornik::UI
{
// Where a line of clan news leads.
enum class ClanStripGo : std::uint8_t
{
    Open = 0,  // to the clan
    Build = 1, // the player may open the room of the meet
    Join = 2
};

// Decides which clan news come up on the home screen as a line, and reminds of a meet that the player comes to: ten
// minutes before, at its start, and once more when everybody may open a room that nobody has opened. Nothing is kept
// for later while the player is elsewhere. What answers a bool says whether another line shows now, or none any more.
// `now` is in seconds of a clock that runs on, `atMs` the time of day in Unix milliseconds.
class ClanHomeStrip
{
public:
    struct Host
    {
        std::function<bool()> IsIdle;                         // the player looks at the home screen
        std::function<bool(const std::string& key)> WasShown; // a reminder, on this device
        std::function<void(const std::string& key)> MarkShown;
    };
    explicit ClanHomeStrip(Host host) : _host(std::move(host)) {}

    [[nodiscard]] const std::optional<Core::Clan::ClanStrip>& Showing() const { return _queue.Showing(); }
    bool Told(const Core::Clan::ClanNewsItem& item, double now);
    bool CheckMeet(const Core::Clan::ClanMeet& meet, std::string_view cid, std::string_view me, std::int64_t atMs,
                   double now);
    bool Tick(double now);
    void Clear() { _queue.Clear(); }

    [[nodiscard]] static std::int64_t NextWake(const Core::Clan::ClanMeet& meet, std::int64_t atMs); // 0: never
    [[nodiscard]] static ClanStripGo Go(const Core::Clan::ClanStrip& strip, const Core::Clan::ClanMeet* meet,
                                        std::string_view me, std::int64_t atMs);
    [[nodiscard]] static std::string Text(const Core::Clan::ClanStrip& strip, std::int64_t atMs); // with marks

private:
    Host _host;
    Core::Clan::ClanStripQueue _queue;
};
}
