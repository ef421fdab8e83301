#include "UI/Rewards/Earnings.h"

#include <algorithm>

#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/L.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t CoinsEach = 12; // that fly
constexpr std::int32_t MostCoins = 9;
constexpr std::int32_t GemsToFly = 4;
}

std::string Earnings::Text() const
{
    const std::string coins = Coins > 0 ? L::F("+{0} coin", L::Number(Coins)) : std::string();
    const std::string gems = Gems > 0 ? L::N("+{0} gem", Gems) : std::string();
    return coins + (coins.empty() || gems.empty() ? "" : " · ") + gems;
}

void Earnings::Fly(const MenuContext& context, const Ui::Element* from, const Ui::Element* to) const
{
    const auto fly = [&](std::int32_t count, bool isGems)
    {
        if (!to && context.Home)
            context.Home->FlyReward(from, count, isGems);
        else
            SheetFx::FlyCoins(context.Root.Get(), from, to, count, isGems, UiSound::Reward);
    };
    if (Coins > 0)
        fly(static_cast<std::int32_t>(std::min<std::int64_t>(Coins / CoinsEach, MostCoins)), false);
    if (Gems > 0)
        fly(GemsToFly, true);
    if (to && context.Mascot && Coins + Gems > 0)
        context.Mascot->Cheer();
}
}
