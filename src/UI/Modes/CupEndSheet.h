#pragma once

#include <functional>
#include <optional>

#include "Base/Event.h"
#include "Core/Meta/Cups/CupLiveState.h"
#include "Core/Meta/Shop/PendingWheel.h"
#include "Kit/QuickTaps.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
class WheelDisc;

// How the player did in a cup that is over, told once.
class CupEndSheet final : public MenuSheet
{
public:
    explicit CupEndSheet(MenuContext& context);

    // False when there is nothing to tell. `after` runs when the player has seen it, and the wheel that it may lead to.
    bool OpenIfPending(std::function<void()> after);
    void Back() override;

private:
    void Fill(const Core::Meta::CupWeekResult& result);
    void ShowBadge(const Core::Meta::CupWeekResult& result) const;
    void AddChips(const Core::Meta::CupWeekResult& result) const;
    void Close(bool opensWheel);

    Ref<WheelDisc> _disc;
    std::function<void()> _after;
    std::optional<Core::Meta::PendingWheel> _wheel; // that waits to be opened
    Subscription _homeShown;
    QuickTaps _taps; // the first may have left what came before it
};
}
