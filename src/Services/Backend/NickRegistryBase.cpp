/*
 * Carries a nickname from chosen to reserved, with the save's flags as its memory. Commit stores
 * the name and whether it is verified, SyncPending later tries to reserve an unverified one, and
 * ReportTaken marks a conflict and tells the listeners.
 */
#include "Services/Backend/NickRegistryBase.h"

#include "Core/Social/NickRules.h"
#include "Engine/Clock.h"
#include "Services/Analytics.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Diag/FieldReports.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
using Core::Meta::MetaState;
namespace NickRules = Core::Social::NickRules;

void NickRegistryBase::Commit(std::string nick, NickCheck result)
{
    const bool isVerified = result == NickCheck::Available;
    PlayerProfile::SetNick(nick, isVerified);
    MetaState& state = SaveService::State();
    // An unverified name leaves the old key in place, and SyncPending hands that to Reserve along
    // with the new name.
    if (isVerified)
        state.NickKey = NickRules::Key(nick);
    state.NickConflict = false;
    SaveService::Save();
}

Task<> NickRegistryBase::SyncPending()
{
    const auto self = shared_from_this();
    // A copy, to compare with the state after the wait.
    const std::string nick = SaveService::State().Nick;
    if (Suppressed || AccountDeletion::Running || !SaveService::State().NickUnverified || !NickRules::IsValid(nick) ||
        Clock::RealNow() < _retryAt)
        co_return;
    const NickCheck result = co_await Reserve(nick, SaveService::State().NickKey);
    MetaState& state = SaveService::State();
    if (state.Nick != nick) // the answer is for a name that the player has given up
        co_return;
    switch (result)
    {
    case NickCheck::Available:
        state.NickUnverified = false;
        state.NickKey = NickRules::Key(nick);
        SaveService::Save();
        Diag::FieldReports::Crumb("ad: bulutta rezerve edildi");
        break;
    case NickCheck::Taken:
        ReportTaken("sync");
        break;
    case NickCheck::Unknown:
        // An Unknown at second 1000 blocks further tries until 1600, unless RetrySoon lifts that.
        _retryAt = Clock::RealNow() + RetrySeconds;
        break;
    }
}

void NickRegistryBase::ReportTaken(const char* why)
{
    MetaState& state = SaveService::State();
    // No longer unverified, so SyncPending stops asking for this name.
    state.NickUnverified = false;
    state.NickConflict = true;
    SaveService::Save();
    Analytics::Log("name_taken", {{"why", why}});
    // Listeners get a reference, and one that commits another name would change state.Nick under
    // it.
    const std::string nick = state.Nick;
    _taken(nick);
}
}
