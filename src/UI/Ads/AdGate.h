#pragma once

#include <functional>
#include <string>

#include "Services/Ads/IAdsService.h"

namespace Tornik::UI
{
struct MenuContext;

// The way of every menu to an ad that pays: asks for consent where it is due, and says why there was no reward.
namespace AdGate
{
[[nodiscard]] bool Offers(Services::AdKind kind, const std::string& reference = {});
[[nodiscard]] std::int32_t Left(Services::AdKind kind); // today
[[nodiscard]] bool Busy();
void Watch(MenuContext& context, Services::AdKind kind, const std::string& reference,
           std::function<void(const Services::AdReward&)> done);
}
}
