#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Social/RaceInvite.h"

namespace Tornik::Core::Social
{
enum class InviteArrival : std::uint8_t
{
    Ignored = 0,
    Shown = 1,
    Queued = 2,
    Refreshed = 3,
    Missed = 4
};

// Invitations that the player got. The oldest one that still holds is on top, and its card comes up by itself. Times
// are Unix seconds.
class InviteInbox
{
public:
    static constexpr std::int64_t BannerSeconds = 10;
    static constexpr std::int64_t ReopenSeconds = 5;
    static constexpr std::int64_t MinShowSeconds = 10; // what has less time left is missed at once
    static constexpr std::size_t MaxMissed = 8;

    bool Muted = false; // no card comes up; all else goes on

    [[nodiscard]] std::size_t LiveCount() const { return _live.size(); }
    [[nodiscard]] RaceInviteRef Active() const { return _live.empty() ? nullptr : _live.front().Invite; }
    [[nodiscard]] RaceInviteRef LiveAt(std::size_t index) const { return _live.at(index).Invite; }
    [[nodiscard]] std::span<const RaceInviteRef> Missed() const { return _missed; } // the newest first
    [[nodiscard]] static std::int64_t SecondsLeft(const RaceInviteRef& invite, std::int64_t now);

    InviteArrival Receive(const RaceInviteRef& invite, std::int64_t now);
    bool Tick(std::int64_t now); // whether another one is on top, or none any more
    [[nodiscard]] bool IsBanner(std::int64_t now) const;
    void Reopen(std::int64_t now);
    void Accept(const RaceInviteRef& invite);
    void Decline(); // the one on top
    void ForgetMissed(std::string_view fromId);
    // All that some senders have sent; whether there was anything.
    bool Forget(const std::function<bool(const std::string& fromId)>& isUnwanted);

private:
    struct Entry
    {
        RaceInviteRef Invite;
        std::int64_t ShownAt = 0;
        std::int64_t ReopenUntil = 0;
        bool Quiet = false; // on top because the player put away the one before
    };

    void FileMissed(const RaceInviteRef& invite);

    std::vector<Entry> _live; // one for each sender, the oldest first
    std::vector<RaceInviteRef> _missed;
};
}
