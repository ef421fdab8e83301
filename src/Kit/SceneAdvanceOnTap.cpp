#include "Kit/SceneAdvanceOnTap.h"

#include <algorithm>

#include "Engine/Input/InputDevices.h"
#include "Services/GameLog.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
using Services::SceneFlow;
using Services::ServiceLocator;

void SceneAdvanceOnTap::Created()
{
    if (!ServiceLocator::TryGet<SceneFlow>())
        Services::GameLog::Warn("SceneAdvanceOnTap: SceneFlow yok — sahne Boot uzerinden acilmadi.");
}

void SceneAdvanceOnTap::Frame()
{
    auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (!flow || flow->IsLoading())
        return;
    if (std::ranges::any_of(InputDevices::Current().Touches(), &Touch::WentDown))
        flow->LoadNextAsync().Forget();
}
}
