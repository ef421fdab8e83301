/*
 * Keeps live invitations in a queue with one entry for each sender, and those that ran out in a
 * short list of missed ones. Receive adds or refreshes, Tick moves what has expired to the missed
 * list, and Accept, Decline and Forget take entries away. The front entry alone decides whether
 * the card is up, by its ShownAt, ReopenUntil and Quiet, unless Muted is set. The clock is passed
 * in, so expired entries stay live until Tick is called.
 */
#include "Core/Social/InviteInbox.h"

#include <algorithm>

#include "Core/Social/SocialRules.h"

namespace Tornik::Core::Social
{
std::int64_t InviteInbox::SecondsLeft(const RaceInviteRef& invite, std::int64_t now)
{
    return invite ? std::max<std::int64_t>(0, invite->SentUnix + SocialRules::InviteTtlSeconds - now) : 0;
}

InviteArrival InviteInbox::Receive(const RaceInviteRef& invite, std::int64_t now)
{
    if (!invite || invite->FromId.empty() || !SocialRules::InviteIsFresh(invite->SentUnix, now))
        return InviteArrival::Ignored;
    const auto known =
        std::ranges::find(_live, invite->FromId, [](const Entry& entry) { return entry.Invite->FromId; });
    if (known != _live.end())
    {
        // On top, a new Entry restarts the card's time and clears Quiet; further back only the
        // invitation changes and its place stays.
        if (known == _live.begin())
            *known = {invite, now};
        else
            known->Invite = invite;
        return InviteArrival::Refreshed;
    }
    if (SecondsLeft(invite, now) < MinShowSeconds)
    {
        FileMissed(invite);
        return InviteArrival::Missed;
    }
    // A sender's older missed invitation goes, now that a live one takes its place.
    ForgetMissed(invite->FromId);
    _live.push_back({invite, now});
    return _live.size() == 1 ? InviteArrival::Shown : InviteArrival::Queued;
}

void InviteInbox::FileMissed(const RaceInviteRef& invite)
{
    ForgetMissed(invite->FromId);
    _missed.insert(_missed.begin(), invite);
    if (_missed.size() > MaxMissed)
        _missed.pop_back();
}

bool InviteInbox::Tick(std::int64_t now)
{
    // Held before the loop, since expiry may take the front away and the comparison below has to
    // see that.
    const RaceInviteRef top = Active();
    // From the newest on, so that the oldest is missed last and leads the list.
    for (std::size_t i = _live.size(); i-- > 0;)
        if (SecondsLeft(_live[i].Invite, now) < 1)
        {
            FileMissed(_live[i].Invite);
            _live.erase(_live.begin() + static_cast<std::ptrdiff_t>(i));
        }
    if (Active() == top)
        return false;
    // A fresh Entry gives the next one its full card time, counted from now and not from when it
    // arrived.
    if (!_live.empty())
        _live.front() = {_live.front().Invite, now};
    return true;
}

bool InviteInbox::IsBanner(std::int64_t now) const
{
    if (Muted || _live.empty())
        return false;
    const Entry& top = _live.front();
    // With ShownAt 100 the card is up through 109; Reopen at 120 brings it back through 124, even
    // if Quiet.
    return (!top.Quiet && now - top.ShownAt < BannerSeconds) || now < top.ReopenUntil;
}

void InviteInbox::Reopen(std::int64_t now)
{
    if (!_live.empty())
        _live.front().ReopenUntil = now + ReopenSeconds;
}

void InviteInbox::Accept(const RaceInviteRef& invite)
{
    if (!invite)
        return;
    const RaceInviteRef accepted = invite; // may stand in a list
    const bool wasTop = Active() == accepted;
    std::erase_if(_live, [&](const Entry& entry) { return entry.Invite == accepted; });
    ForgetMissed(accepted->FromId);
    if (wasTop && !_live.empty())
        _live.front().Quiet = true;
}

void InviteInbox::Decline()
{
    if (_live.empty())
        return;
    _live.erase(_live.begin());
    if (!_live.empty())
        _live.front().Quiet = true;
}

bool InviteInbox::Forget(const std::function<bool(const std::string& fromId)>& isUnwanted)
{
    const RaceInviteRef top = Active();
    const std::size_t live = std::erase_if(_live, [&](const Entry& entry) { return isUnwanted(entry.Invite->FromId); });
    const std::size_t missed =
        std::erase_if(_missed, [&](const RaceInviteRef& invite) { return isUnwanted(invite->FromId); });
    if (Active() != top && !_live.empty())
        _live.front().Quiet = true;
    return live + missed > 0;
}

void InviteInbox::ForgetMissed(std::string_view fromId)
{
    std::erase_if(_missed, [&](const RaceInviteRef& missed) { return missed->FromId == fromId; });
}
}
