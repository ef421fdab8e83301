#pragma once

#include <optional>
#include <utility>

#include "Core/Clan/ClanFeedCard.h"
#include "Core/Clan/ClanMeet.h"

namespace Tornik::Core::Clan
{
// A line of clan news on the home screen.
struct ClanStrip
{
    ClanFeedCard Card;
    ClanMeetPhase Phase = ClanMeetPhase::None; // of a reminder

    [[nodiscard]] bool CarriesJoin() const
    {
        return Phase == ClanMeetPhase::None ? Card.Kind == ClanFeedKind::Room : Phase == ClanMeetPhase::Now;
    }
};

// One line shows and one waits; a newer one takes the place of the one that waits. Times are seconds of the caller's
// clock.
class ClanStripQueue
{
public:
    static constexpr double Seconds = 4;

    void Push(ClanStrip strip, double now)
    {
        if (_showing)
            _waiting = std::move(strip);
        else
            Show(std::move(strip), now);
    }
    void Show(ClanStrip strip, double now) // at once
    {
        _showing = std::move(strip);
        _until = now + Seconds;
    }
    bool Tick(double now) // whether another line shows, or none any more
    {
        if (!_showing || now < _until)
            return false;
        _showing = std::exchange(_waiting, std::nullopt);
        _until = now + Seconds;
        return true;
    }
    void Clear()
    {
        _showing.reset();
        _waiting.reset();
    }

    [[nodiscard]] const std::optional<ClanStrip>& Showing() const { return _showing; }
    [[nodiscard]] const std::optional<ClanStrip>& Waiting() const { return _waiting; }

private:
    std::optional<ClanStrip> _showing;
    std::optional<ClanStrip> _waiting;
    double _until = 0;
};
}
