#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Engine/Ui/Controls.h"
#include "UI/Kit/Painted/HandGlyph.h"

namespace Tornik::Core
{
enum class Element : std::uint8_t;
}

namespace Tornik::UI
{
struct MenuContext;

// The buttons and readouts that lie over the home stage: who one is, what one has, where one can go, and the way into
// the next race. It finds them by their names in the menu's document and does without those that aren't there. A button
// that leads nowhere yet isn't shown.
class HomeScreen
{
public:
    explicit HomeScreen(MenuContext& context);

    void InitSelection();
    void Select(Core::Element element, bool hop);

    // After what they show has changed.
    void RefreshAll();
    void RefreshProfile();
    void RefreshWallet();
    void RefreshAdventureCard();
    void RefreshFirstSteps();

    void RevealIfDue(); // once, after the first steps of a new player
    void ClaimFirstSteps();
    void SetChromeVisible(bool visible);
    // Coins or gems fly from an element to the wallet.
    void FlyReward(const Ui::Element* from, std::int32_t count, bool gem);

    [[nodiscard]] bool CampMode() const { return _isCampMode; } // all but the training camp is locked
    [[nodiscard]] bool GuidedFirst() const;                     // the next race is the one that teaches

private:
    using FirstStep = Core::Meta::FirstStep;

    // ---- HomeScreen.cpp
    void Bind(std::string_view button, bool isLockable, std::function<void()> act);
    void HideUnbound();
    [[nodiscard]] bool IsLocked(std::string_view tile) const; // and says so
    void FollowShape();
    void RefreshCampMode();
    void SetText(std::string_view label, std::string_view text) const;
    void SetHidden(std::string_view element, bool hidden) const;
    void RevealTiles() const;

    // ---- HomeScreen.Steps.cpp
    void InitFirstSteps();
    void RefreshDaily() const;
    void RefreshHint() const;
    void FillRoad();
    void AddStep(FirstStep step, bool isCurrent);
    void DoStep(FirstStep step);
    void FillRookieCard() const;
    void TickHand();
    void ShowHand();
    void HideHand();

    MenuContext& _context;
    Ui::Element& _root;
    std::vector<Ui::Button*> _bound;
    bool _isCampMode = false;
    std::string _artClass;
    std::string _stampClass;

    Ref<Ui::Element> _road;
    Ref<Ui::Element> _roadNodes;
    Ref<Ui::Element> _currentNode;
    std::optional<FirstStep> _current;
    Ref<HandGlyph> _hand;
    bool _wasHandShown = false; // one is enough for a visit
    double _touchedAt = 0;      // real time
    Ui::Job _watch;
    Ui::Job _bob;
    Subscription _homeShown;
    Subscription _wallet;
};
}
