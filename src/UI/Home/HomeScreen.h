#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Painted/HandGlyph.h"
#include "Kit/WhenReleased.h"

namespace Tornik::Core
{
enum class Element : std::uint8_t;
}

namespace Tornik::Core::Social
{
struct PlayerCard;
struct RaceInvite;
}

namespace Tornik::UI
{
class HomeClan;
class RingGauge;
class WheelDisc;
struct MenuContext;

// The buttons and readouts that lie over the home stage: who one is, what one has, where one can go, and the way into
// the next race. It finds them by their names in the menu's document and does without those that aren't there. A button
// that nobody offers leads nowhere and isn't shown:
//
//     home.Offer("shop", true, [&] { nav.Get<ShopSheet>()->Open(); });
class HomeScreen
{
public:
    explicit HomeScreen(MenuContext& context);
    ~HomeScreen();
    HomeScreen(const HomeScreen&) = delete;
    HomeScreen& operator=(const HomeScreen&) = delete;

    // A lockable one stays shut until a new player has been through the training.
    void Offer(std::string_view button, bool isLockable, std::function<void()> act);

    void InitSelection();
    void Select(Core::Element element, bool hop);

    // After what they show has changed.
    void RefreshAll();
    void RefreshProfile();
    void RefreshWallet();
    void RefreshAdventureCard();
    void RefreshFirstSteps();
    void RefreshWheelChip();
    void RefreshDailyChip() const;
    void RefreshShopBadge() const;
    void RefreshEventsBadge() const;
    void RefreshNewsDot() const;
    void RefreshFriends();
    void RefreshInvite(const Core::Social::RaceInvite* invite, std::int64_t secondsLeft) const; // none: nobody calls

    void PlaceNamePlate() const;
    static constexpr std::int64_t RevealMs = 1800;
    bool RevealIfDue(); // once, after the first steps of a new player; whether it begins now
    void ClaimFirstSteps();
    void SetChromeVisible(bool visible);
    // What lies over the stage waits outside the screen, and comes in.
    void PrepareEntrance();
    void PlayEntrance();
    // Coins or gems fly from an element to the wallet.
    void FlyReward(const Ui::Element* from, std::int32_t count, bool gem);

    [[nodiscard]] bool CampMode() const { return _isCampMode; } // all but the training camp is locked
    [[nodiscard]] bool GuidedFirst() const;                     // the next race is the one that teaches

private:
    using FirstStep = Core::Meta::FirstStep;

    // ---- HomeScreen.cpp
    template <typename Sheet>
    void OfferSheet(std::string_view button, void (Sheet::*open)(), bool isLockable = true);
    void HideAll() const;
    [[nodiscard]] Ui::Element* Offered(std::string_view button) const; // none when it isn't shown
    [[nodiscard]] bool IsLocked(std::string_view tile) const;          // and says so
    void RefreshCampMode();
    void SetText(std::string_view label, std::string_view text) const;
    void SetHidden(std::string_view element, bool hidden) const;
    void RevealTiles() const;

    // ---- HomeScreen.Chips.cpp
    void InitChips();
    void InitNews();
    void RefreshChips();
    void FollowDay();
    void SetTimer(std::string_view label, std::string_view text) const;
    void SetBadge(std::string_view label, std::int32_t count) const;

    // ---- HomeScreen.Friends.cpp
    void InitFriends();
    void ShowFriends(Ui::Element& faces);
    void AddFace(Ui::Element& faces, const Core::Social::PlayerCard& card) const;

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
    bool _isCampMode = false;
    std::int32_t _day = -1;   // that home shows
    std::string _emblemClass; // of the league; classes that show, as the next
    std::string _artClass;
    std::string _stampClass;
    Ref<WheelDisc> _wheel;
    std::int32_t _wheelTier = -1; // that it shows
    Ref<RingGauge> _passRing;

    Ref<Ui::Element> _road;
    Ref<Ui::Element> _roadNodes;
    Ref<Ui::Element> _currentNode;
    std::optional<FirstStep> _current;
    Ref<HandGlyph> _hand;
    bool _wasHandShown = false; // once is enough for a road
    double _touchedAt = 0;      // real time
    Ui::Job _watch;
    Ui::Job _bob;
    Subscription _seen;
    Subscription _wallet;
    Subscription _news;
    std::array<Subscription, 2> _friends;
    WhenReleased _whenReleased;
    std::unique_ptr<HomeClan> _clan;
};
}
