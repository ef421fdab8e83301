#pragma once

#include "Kit/QuickTaps.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// What came of the season that has ended, in the league and on the pass, told once.
class SeasonEndSheet final : public MenuSheet
{
public:
    explicit SeasonEndSheet(MenuContext& context);
    bool OpenIfPending(); // false when there is nothing to tell
    void Back() override;

private:
    void ShowLeague() const;
    void ShowPass() const;
    void AddRewards(Ui::Element& in) const;
    void Close(bool opensProfile);

    bool _hasLeague = false; // what it tells of
    bool _hasPass = false;
    QuickTaps _taps; // the first may have left the season before
};
}
