#pragma once

#include <cstdint>
#include <string>

#include "Core/Meta/Season/DailyLogin.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The season's calendar of gifts, one for each day, and the road of ads that pay.
class DailySheet final : public MenuSheet
{
public:
    explicit DailySheet(MenuContext& context);

    void Open();
    void OpenIfDue(); // when a gift waits for somebody who is no newcomer

private:
    using LoginView = Core::Meta::LoginView;
    using LoginReward = Core::Meta::LoginReward;

    void Refresh();
    void Follow();
    void AddTile(Ui::Element& row, std::int32_t gift);
    void ShowClaim();
    void ShowFeature() const;
    void Claim();

    void ShowRoad();
    void Watch();

    [[nodiscard]] LoginReward RewardOf(std::int32_t gift) const;

    LoginView _view;        // as it shows
    std::int32_t _open = 0; // gifts to be taken now
    bool _hasItem = false;  // the player owns the calendar's item
};
}
