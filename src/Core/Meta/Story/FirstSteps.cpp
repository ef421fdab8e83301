/*
 * Runs the first week's checklist. Done works from the race count and FriendStep, while
 * FirstStepsClaimed and FirstStepsHand keep a bit per step of what was paid and marked. Next and
 * Active decide what is displayed and may depend on the day; GrantCompleted doesn't, so a step
 * done after the week still pays. SeedVeteran has to run before GrantCompleted, or an experienced
 * player is paid for old races.
 */
#include "Core/Meta/Story/FirstSteps.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Numbers.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Story/PlayerMastery.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Core/Meta/Wallet/RewardKeys.h"
#include "Core/Meta/Wallet/Wallet.h"

namespace Tornik::Core::Meta::FirstSteps
{
namespace
{
using Dates::DaySeconds;
// By saved number, so the third race's grant comes before the second's when both fall due
// together.
constexpr std::array InNumberOrder = {FirstStep::FirstRace, FirstStep::ThirdRace, FirstStep::SecondRace,
                                      FirstStep::AddFriend};

bool IsPast(const MetaState& state, std::int64_t now, std::int32_t days)
{
    // Exactly `days` days after the install already counts as past.
    return SaturatingAdd(now, -state.InstallUnix) >= days * DaySeconds;
}
}

bool Done(const MetaState& state, FirstStep step)
{
    switch (step)
    {
    case FirstStep::FirstRace:
        return state.RacesPlayed > 0;
    case FirstStep::SecondRace:
        return state.RacesPlayed > 1;
    case FirstStep::ThirdRace:
        return state.RacesPlayed > 2;
    case FirstStep::AddFriend:
        return state.FriendStep;
    }
    return true;
}
bool Claimed(const MetaState& state, FirstStep step)
{
    return (state.FirstStepsClaimed & Bit(step)) != 0;
}
bool AllClaimed(const MetaState& state)
{
    return (state.FirstStepsClaimed & All) == All;
}
std::int32_t DoneCount(const MetaState& state)
{
    return static_cast<std::int32_t>(std::ranges::count_if(Road, [&](FirstStep step) { return Done(state, step); }));
}

bool FriendStepOpen(const MetaState& state, Now now)
{
    // Without a time or an install date the step is open, since the day can't be told.
    return !now || state.InstallUnix <= 0 || IsPast(state, *now, FriendDay);
}
std::optional<FirstStep> Next(const MetaState& state, Now now)
{
    const auto next = std::ranges::find_if(Road, [&](FirstStep step) { return !Done(state, step); });
    // The friend comes last in Road, so three races on the install day leave nothing to show until
    // a day has passed.
    if (next == Road.end() || (*next == FirstStep::AddFriend && !FriendStepOpen(state, now)))
        return {};
    return *next;
}
bool Active(const MetaState& state, Now now)
{
    return !state.Veteran && !AllClaimed(state) && (!now || state.InstallUnix <= 0 || !IsPast(state, *now, Days));
}
bool RoadActive(const MetaState& state, Now now)
{
    return Active(state, now) && Next(state, now);
}

bool GuidedOwed(const MetaState& state)
{
    return !state.TutorialDone && state.RacesPlayed <= 0;
}
bool HandSeen(const MetaState& state, FirstStep step)
{
    return (state.FirstStepsHand & Bit(step)) != 0;
}
void MarkHand(MetaState& state, FirstStep step)
{
    state.FirstStepsHand |= Bit(step);
}

std::int32_t GrantCompleted(MetaState& state, Wallet& wallet, std::vector<RewardGrant>& grants)
{
    std::int32_t coins = 0;
    for (const FirstStep step : InNumberOrder)
    {
        if (!Done(state, step) || Claimed(state, step))
            continue;
        // Set along with the payment, so a second call finds nothing to pay. After three races
        // without a friend the bits are 7 and the coins 150.
        state.FirstStepsClaimed |= Bit(step);
        wallet.AddCoins(Coins);
        coins += Coins;
        grants.push_back({.Kind = std::string(ClaimKinds::FirstSteps),
                          .Key = RewardKeys::FirstStep(static_cast<std::uint8_t>(step)),
                          .Coins = Coins});
    }
    return coins;
}

void SeedVeteran(MetaState& state)
{
    if (!state.Veteran && state.RacesPlayed < PlayerMastery::VeteranRaces)
        return;
    state.FriendStep = true;
    state.RefillDone = true;
    state.SingleCardSeen = true;
    // Claimed without coins, which makes Active false and leaves GrantCompleted nothing to pay.
    state.FirstStepsClaimed |= All;
    state.FirstStepsHand |= All;
    state.SuperUses = std::max(1, state.SuperUses);
    ScreenCards::MarkAll(state);
}

std::string_view Title(FirstStep step, bool campOwed, bool campStarted)
{
    switch (step)
    {
    case FirstStep::FirstRace:
        // campStarted matters just while the camp is owed.
        return !campOwed ? "İLK YARIŞ" : campStarted ? "ANTRENMANA DEVAM" : "ANTRENMAN";
    case FirstStep::SecondRace:
        return "İKİNCİ YARIŞ";
    case FirstStep::ThirdRace:
        return "ÜÇÜNCÜ YARIŞ";
    case FirstStep::AddFriend:
        return "ARKADAŞINI EKLE";
    }
    return {};
}
std::string_view ShortTitle(FirstStep step, bool campOwed)
{
    switch (step)
    {
    case FirstStep::FirstRace:
        return campOwed ? "ANTRENMAN" : "İLK YARIŞ";
    case FirstStep::SecondRace:
        return "2. YARIŞ";
    case FirstStep::ThirdRace:
        return "3. YARIŞ";
    case FirstStep::AddFriend:
        return "ARKADAŞ";
    }
    return {};
}
}
