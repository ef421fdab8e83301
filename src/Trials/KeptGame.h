#pragma once

#include "Base/Dates.h"
#include "Core/Meta/Save/MetaState.h"
#include "Engine/Device/Preferences.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/TrialPad.h"
#include "UI/Lobby/InviteController.h"

namespace Tornik::UI
{
// The player as they are now, and the day. Whatever a trial does to them is gone with the end of this, and none of it
// is ever written.
class KeptPlayer
{
public:
    KeptPlayer() { ++s_kept; }
    KeptPlayer(const KeptPlayer&) = delete;
    KeptPlayer& operator=(const KeptPlayer&) = delete;
    ~KeptPlayer()
    {
        PutBack();
        --s_kept;
    }

    [[nodiscard]] static bool IsAnyKept() { return s_kept > 0; }

    void PutBack() const
    {
        Services::SaveService::State() = _state;
        Dates::SetClockOff(_clockOff);
    }

private:
    static inline int s_kept = 0;

    const Services::SaveTogether _unwritten;
    const Core::Meta::MetaState _state = Services::SaveService::State();
    const std::int64_t _clockOff = Dates::ClockOff();
};

// With the services, the language and whatever else a trial makes up: for as long as a scene stands.
class KeptGame
{
public:
    KeptGame() = default;
    KeptGame(const KeptGame&) = delete;
    KeptGame& operator=(const KeptGame&) = delete;
    ~KeptGame() { PutBack(); }

    void PutBack() const
    {
        _player.PutBack();
        Services::GameSession::Current() = _session;
        Services::ServiceLocator::PutBack(_services);
        InviteController::Inbox() = _invites;
        Preferences::Default() = _notes;
        L::Override(_language);
        Services::Backend::NickRegistryBase::Suppressed = _noNicks;
        SamplePad.reset();
    }

private:
    const KeptPlayer _player;
    const Services::GameSession _session = Services::GameSession::Current();
    const Services::ServiceLocator::All _services = Services::ServiceLocator::Kept();
    const Preferences _notes = Preferences::Default();
    const Core::Social::InviteInbox _invites = InviteController::Inbox();
    const L::Language _language = L::Overriding();
    const bool _noNicks = Services::Backend::NickRegistryBase::Suppressed;
};
}
