#include "Services/Progress/Booking.h"

#include <utility>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Services/GameLog.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Progress
{
using namespace Core::Meta;

Booking::Booking() : Purse(SaveService::State().Coins, SaveService::State().Gems), _booked(Purse) {}

// The rule has noted the reward as taken, so the player can't have it again.
Booking::~Booking()
{
    const std::int64_t coins = Purse.Coins() - _booked.Coins(), gems = Purse.Gems() - _booked.Gems();
    if (coins != 0 || gems != 0)
        GameLog::Error(Format("MetaProgress: odul istenmedi, kayboldu ({0} coin, {1} gem)", coins, gems));
}

Booking::Gain Booking::Take()
{
    const Gain gain = {Purse.Coins() - _booked.Coins(), Purse.Gems() - _booked.Gems()};
    _booked = Purse;
    MetaState& state = SaveService::State();
    state.Coins = Wallet::Clamp(state.Coins + gain.Coins);
    state.Gems = Wallet::Clamp(state.Gems + gain.Gems);
    SaveService::MarkDirty();
    return gain;
}

void Booking::Claim(std::string_view kind, std::string_view key, std::string_view item)
{
    const Gain gain = Take();
    if (WalletSync::Earn(SaveService::State(), kind, gain.Coins, gain.Gems, item, key))
        MetaProgress::Earned()();
}

void Booking::ClaimGrants()
{
    const Gain gain = Take();
    Gain named;
    bool earned = false;
    for (const RewardGrant& grant : std::exchange(Grants, {}))
    {
        named.Coins += grant.Coins;
        named.Gems += grant.Gems;
        earned |= WalletSync::Earn(SaveService::State(), grant.Kind, grant.Coins, grant.Gems, grant.Item, grant.Key);
    }
    if (named.Coins != gain.Coins || named.Gems != gain.Gems)
        GameLog::Warn(Format("MetaProgress: odul anahtarlari cuzdanla tutmuyor ({0}/{1} coin, {2}/{3} gem)",
                             named.Coins, gain.Coins, named.Gems, gain.Gems));
    if (earned)
        MetaProgress::Earned()();
}

void Booking::Predict(const std::string& race, bool marker)
{
    const Gain gain = Take();
    if (gain.Coins <= 0 && gain.Gems <= 0 && !marker)
        return;
    WalletSync::Predict(SaveService::State(), race, gain.Coins, gain.Gems, Dates::NowMs(), marker);
    MetaProgress::LeagueRaced()();
}

void Booking::ClaimItems(const std::vector<std::string>& ownedBefore, std::string_view kind, std::string_view key)
{
    bool earned = false;
    const std::vector<std::string> owned = SaveService::State().Owned;
    for (const std::string& item : owned)
        if (!Lists::Contains(ownedBefore, item))
            earned |= WalletSync::Earn(SaveService::State(), kind, 0, 0, item, key);
    if (earned)
        MetaProgress::Earned()();
}
}
