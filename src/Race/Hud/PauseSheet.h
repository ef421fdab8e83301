#pragma once

#include <functional>
#include <string_view>

#include "Base/Event.h"
#include "Engine/Ui/Controls.h"
#include "Race/RaceController.h"

namespace Tornik::Race
{
// The pause button and the sheet it opens. An offline race stands still behind it and goes on after a countdown; an
// online one runs on, and the sheet says what leaving costs.
class PauseSheet
{
public:
    // `root` is the race's document and outlives the sheet. Where it has no layer for the sheet, nothing pauses.
    PauseSheet(RaceController& race, Ui::Element& root);

    void Update(); // every frame
    [[nodiscard]] Ui::Element* OpenLayer() const { return _menuOpen ? _pauseLayer : nullptr; }
    std::function<void(Ui::Element*)> FocusOn; // may be none; told which button comes first when others are shown

private:
    void BindButtons();
    void OpenMenu();
    void CloseMenu(); // leaves the race as it is
    void Resume();
    void ShowSkip(bool show); // asks whether the guide is really to be skipped
    void AutoPause();         // the player has turned to something else
    void ShowOnline(Core::Modes::RaceKind kind);
    void ShowOffline(Core::Modes::RaceKind kind);
    void ReadKeys();
    void CountDown();
    [[nodiscard]] bool IsCountingDown() const { return _resumeAt >= 0; }

    void SetText(std::string_view name, std::string_view text);
    void SetHidden(std::string_view name, bool isHidden);

    RaceController& _race;
    Ui::Button* _pauseBtn;
    Ui::Element* _pauseLayer;
    bool _hasBegun = false;
    bool _menuOpen = false;
    bool _isAskingToSkip = false;
    double _resumeAt = -1; // real time; -1 without a countdown
    std::int32_t _shownResume = -1;
    Subscription _focus;
    Subscription _background;
};
}
