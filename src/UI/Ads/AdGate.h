#pragma once

#include <functional>
#include <string>

#include "Services/Ads/IAdsService.h"

namespace Tornik::UI
{
struct MenuContext;

// The way of every screen to an ad that pays. In the menus it asks for consent where that is due, and says why there
// was no reward.
namespace AdGate
{
[[nodiscard]] bool Offers(Services::AdKind kind, const std::string& reference = {});
[[nodiscard]] bool Shows();                             // any ads at all
[[nodiscard]] std::int32_t Left(Services::AdKind kind); // today
[[nodiscard]] bool Busy();
void Watch(MenuContext& context, Services::AdKind kind, const std::string& reference,
           std::function<void(const Services::AdReward&)> done);

// Where no sheet can ask: nothing is offered as long as the answer is due, and the caller says what came of it.
[[nodiscard]] bool OffersOutsideMenu(Services::AdKind kind, const std::string& reference);
void WatchOutsideMenu(Services::AdKind kind, const std::string& reference,
                      std::function<void(const Services::AdReward&)> done);
}
}
