/*
 * Puts a made-up race invitation into the real inbox, as if it had just come or had been waiting.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "Core/Social/PlayerCard.h"
#include "Core/Social/RaceInvite.h"
#include "UI/Lobby/InviteController.h"

namespace Tornik::UI
{
// Given as secondsAgo, it makes a call as old as a banner's whole time.
constexpr std::int64_t CardIsGone = Core::Social::InviteInbox::BannerSeconds;

// Somebody calls the player into a room, or has done so some seconds ago.
inline void SampleCall(const Core::Social::PlayerCard& caller, std::int64_t secondsAgo = 0, bool isToClan = false)
{
    const auto call = std::make_shared<Core::Social::RaceInvite>();
    call->FromId = caller.Id;
    call->FromNick = caller.Nick;
    call->FromElement = caller.Element;
    call->RoomCode = "DEMO1";
    call->SentUnix = InviteController::Now() - secondsAgo;
    call->Clan = isToClan;
    // Received at the time it was sent, not now, so an older call has aged in the inbox too.
    InviteController::Inbox().Receive(call, call->SentUnix);
}
}
