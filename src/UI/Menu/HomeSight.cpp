#include "UI/Menu/HomeSight.h"

#include <utility>

#include "Services/Net/NetService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "UI/Film/IntroCinematic.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;

bool HomeSight::IsCovered()
{
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    return (flow && flow->IsLoading()) || SceneOverlay::Covering() || IntroCinematic::Playing();
}

bool HomeSight::LiesOpen() const
{
    return !_context.IsBusy() && !IsCovered();
}

bool HomeSight::IsSeen() const
{
    return _isSeen && LiesOpen();
}

Subscription HomeSight::Whenever(std::function<void()> tell)
{
    return _came.Subscribe(
        [this, tell = std::move(tell)]
        {
            if (IsSeen())
                tell();
        });
}

void HomeSight::Again()
{
    _isSeen = false;
}

void HomeSight::Look(bool leadsOn)
{
    const bool mayReturn = _context.Net && _context.Net->Offer() != Net::RejoinOffer::None;
    const bool isSeen = !leadsOn && !mayReturn && LiesOpen();
    if (!std::exchange(_isSeen, isSeen) && isSeen)
        _came();
}
}
