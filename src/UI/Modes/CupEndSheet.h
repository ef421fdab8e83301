#pragma once

#include <optional>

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

    bool OpenIfPending(); // false when there is nothing to tell
    void Back() override;

private:
    void Fill(const Core::Meta::CupWeekResult& result);
    void ShowBadge(const Core::Meta::CupWeekResult& result) const;
    void AddChips(const Core::Meta::CupWeekResult& result) const;
    void Close(bool opensWheel);

    Ref<WheelDisc> _disc;
    std::optional<Core::Meta::PendingWheel> _wheel; // that waits to be opened
    QuickTaps _taps;                                // the first may have left what came before it
};
}
