#pragma once

#include <utility>

#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/Tours/After.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
// Once the way into this menu is over: before that no way leads out of it.
template <typename Act>
Task<> WhenHere(MenuContext& menu, Act act)
{
    constexpr std::int64_t LookMs = 50;
    const auto* const flow = Services::ServiceLocator::TryGet<Services::SceneFlow>();
    while (flow && flow->IsLoading())
        co_await After(*menu.Root, LookMs);
    act();
}
}
