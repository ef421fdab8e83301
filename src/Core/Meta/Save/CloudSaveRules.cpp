#include "Core/Meta/Save/CloudSaveRules.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Cosmetics.h"

namespace Tornik::Core::Meta
{
SaveSummary SaveSummary::Of(const MetaState& state)
{
    SaveSummary summary{.Races = state.RacesPlayed,
                        .Wins = state.TotalWins,
                        .Element = state.Element,
                        .Coins = state.Coins,
                        .Gems = state.Gems,
                        .Nick = state.Nick};
    for (const std::int32_t stars : state.Stars)
        summary.Stars = SaturatingAdd(summary.Stars, stars);
    for (std::int32_t character = 0; character < Cosmetics::CharacterCount; ++character)
        summary.Characters += CharacterUnlocks::IsOwned(state, character);
    return summary;
}

namespace CloudSaveRules
{
CloudSyncAction Decide(bool cloudExists, std::int64_t cloudRev, std::int32_t cloudSchema, std::int64_t baseRev,
                       bool localChanged, bool localFresh)
{
    if (!cloudExists)
        return CloudSyncAction::Push;
    if (cloudSchema > MetaState::CurrentVersion)
        return CloudSyncAction::Skip;
    if (cloudRev == baseRev)
        return localChanged ? CloudSyncAction::Push : CloudSyncAction::None;
    const bool neverSynced = baseRev < 0;
    return !localFresh && (neverSynced || localChanged) ? CloudSyncAction::Ask : CloudSyncAction::Adopt;
}

std::int64_t EffectiveBaseRev(std::int64_t storedBaseRev, bool localStartedFresh)
{
    return localStartedFresh ? -1 : storedBaseRev;
}
std::int64_t NextRev(std::int64_t cloudRev, std::int64_t baseRev)
{
    return SaturatingAdd<std::int64_t>(std::max(cloudRev, baseRev), 1);
}

bool IsFresh(const MetaState& state)
{
    return state.RacesPlayed <= 0 && state.TotalWins <= 0 && state.FriendlyCups <= 0 &&
           std::ranges::none_of(state.Stars, [](std::int32_t stars) { return stars >= 1; });
}

void CopyDeviceLocal(const MetaState& from, MetaState& to)
{
    // Before the stream: a claim id that this device has issued must never come again.
    to.WalletSeq = to.WalletStream == from.WalletStream ? std::max(to.WalletSeq, from.WalletSeq) : from.WalletSeq;
    to.WalletStream = from.WalletStream;
    to.WheelOpening = from.WheelOpening;
    to.BookedRid = from.BookedRid; // its way back into that race may still lie here
    // What this device has paid for isn't in the other save: the backend is asked how many there are.
    for (const std::int32_t season : LeftSeasons::AskingTier(from))
        LeftSeasons::AskTier(to, season);
    if (from.SeasonIndex >= 0 && from.TiersBought > (to.SeasonIndex == from.SeasonIndex ? to.TiersBought : 0))
        LeftSeasons::AskTier(to, from.SeasonIndex);

    to.ControlScheme = from.ControlScheme;
    to.Sfx = from.Sfx;
    to.Music = from.Music;
    to.Haptics = from.Haptics;
    to.HapticStrength = from.HapticStrength;
    to.ReduceMotion = from.ReduceMotion;
    to.ShakeLevel = from.ShakeLevel;
    to.Graphics = from.Graphics;
    to.AutoTier = from.AutoTier;
    to.AutoTierModel = from.AutoTierModel;
    to.AutoRace30 = from.AutoRace30;
    to.AutoSlowStreak = from.AutoSlowStreak;
    to.ClockOffMs = from.ClockOffMs;
    to.Language = from.Language;
    to.OpeningSong = from.OpeningSong;
    to.AccountId = from.AccountId;
    to.AccountProvider = from.AccountProvider;
    to.UsageOff = to.UsageOff || from.UsageOff; // who refused once has refused
    to.CampV2Seen = to.CampV2Seen || from.CampV2Seen;
}
}
}
