#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "Kit/QuickTaps.h"
#include "Services/Backend/IWalletService.h"
#include "UI/Menu/FigureTurn.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Season/SeasonGoals.h"
#include "UI/Season/SeasonInfo.h"
#include "UI/Season/SeasonRoad.h"

namespace Tornik::UI
{
// The season: the road of its rewards, what brings points, and the player's character, who wears the reward that was
// chosen; at first the greatest.
class EventsSheet final : public MenuSheet
{
public:
    explicit EventsSheet(MenuContext& context);

    void Open();
    void OpenGoals(); // with the pass behind them
    void Resume() override;
    void Hide() override;
    void Back() override;
    // The way into a race of the weekly cup, or a word on what is missing for it.
    static void StartCup(MenuContext& context);

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] MenuScene Scene() const override { return MenuScene::Room; }
    [[nodiscard]] bool TeachingBusy() const override;
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Season; }

private:
    using Place = SeasonRoad::Place;

    // ---- EventsSheet.cpp
    void Refresh(bool scrolls);
    void Follow();
    static std::array<std::int32_t, 3> Standing();
    void ShowProgress() const;
    void ShowLastWeek() const; // in which everybody catches up
    void EnterRoom();
    void ShowReward();
    void Fit();

    // ---- EventsSheet.Claims.cpp
    void Tap(Place place);
    bool Claim(Place place);
    void ClaimBonus();
    void ClaimAll();
    void Tell(const SeasonRoad::Reward& reward) const;
    void BuyTier();
    void TierBought(Services::Backend::BuyResult result);

    std::optional<SeasonRoad> _road;
    std::optional<SeasonGoals> _goals;
    std::optional<SeasonInfo> _info;
    Place _chosen;                           // none: the last one
    std::array<std::int32_t, 3> _standing{}; // that is shown
    std::int32_t _day = 0;                   // for which it is shown
    bool _isBuying = false;
    QuickTaps _taps;
    FigureTurn _turn;
};
}
