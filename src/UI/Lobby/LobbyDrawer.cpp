/*
 * Shows the lobby's character tray, with a tag on each card that somebody holds, and turns a tap
 * on a card into a request to the network service. Who holds what is read from that service at
 * every refresh, so the drawer itself keeps only whether it is open. Opening it closes the
 * invitation list, which does the same in return. Separately, KeepSeatsInView passes the stage the
 * free band between the top bar and whatever lies below the characters.
 */
#include "UI/Lobby/LobbyDrawer.h"

#include <algorithm>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Race/NearestElement.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/LobbyStage.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
namespace CharacterUnlocks = Core::Meta::CharacterUnlocks;

namespace
{
constexpr float Air = 10; // panel units, around what the characters stand between

std::string NameOf(Core::Element element)
{
    return ElementThemes::Shared().Get(element).CharacterName;
}
}

// The handlers hold `this`, so the drawer must stay at its address for as long as the buttons and
// the tray can call it.
LobbyDrawer::LobbyDrawer(MenuContext& context, LobbyScreen& lobby, Ui::Element& root)
    : _context(context), _lobby(lobby), _root(root), _drawer(root.Find("lobby-drawer")),
      _buttons(root.Find("lobby-buttons"))
{
    if (auto* const tray = root.Find("lobby-chars"))
        _tray = std::make_unique<PortraitTray>(*tray, [this](Core::Element element) { Pick(element); });
    if (auto* const mine = root.Find<Ui::Button>("lobby-mychar"))
        Kit::OnClick(*mine, [this] { Toggle(); });
    if (auto* const close = root.Find<Ui::Button>("lobby-drawer-close"))
        Kit::OnClick(*close, [this] { SetOpen(false); });
}

void LobbyDrawer::SetOpen(bool isOpen)
{
    _isOpen = isOpen;
    if (!_drawer)
        return;
    _drawer->SetClass("hidden", !isOpen);
    _root.SetClass("lobby--drawer", isOpen);
    if (!isOpen || !_tray)
        return;
    // Ends there: closing the list doesn't call back into the drawer, only opening it does.
    _lobby.Invites().SetOpen(false);
    RefreshTray();
    _tray->Select(Mine());
}

std::int32_t LobbyDrawer::Mine() const
{
    // Negative means that the room has given the player no character; the saved choice stands in
    // until then.
    const std::int32_t element = _context.Net->LocalElement();
    return element >= 0 ? element : static_cast<std::int32_t>(PlayerProgress::SelectedElement());
}

void LobbyDrawer::Refresh() const
{
    const std::int32_t mine = Mine();
    Portrait::SetFace(_root.Find("lobby-mychar-face"), mine);
    Kit::SetText(_root, "lobby-mychar-label",
                 L::T("KARAKTERİM") + " · " + L::Upper(NameOf(Core::NearestElement(mine))) + " ›");
    // A closed tray may go stale, since SetOpen refreshes it on the way up.
    if (_isOpen)
        RefreshTray();
}

void LobbyDrawer::RefreshTray() const
{
    if (!_tray)
        return;
    _tray->RefreshLocks();
    for (std::int32_t i = 0; i < std::ssize(Core::ElementNames); ++i)
    {
        const auto index = static_cast<std::size_t>(i);
        const bool isTaken = _context.Net->IsElementTaken(i);
        // Taken wins over mine. With no element in the room and 2 as the saved choice, card 2
        // shows its holder's name if somebody has it, not the player's tag.
        const bool isMine = !isTaken && Mine() == i;
        _tray->Card(index)->SetClass("portrait--taken", isTaken);
        _tray->Card(index)->SetClass("portrait--selected", isMine);
        const std::string owner = isMine ? L::T("SEN") : isTaken ? OwnerOf(i) : std::string();
        _tray->Tag(index)->SetText(owner);
        // Also hides the tag of a taken card whose holder isn't in the roster, as OwnerOf is empty
        // then.
        _tray->Tag(index)->SetClass("hidden", owner.empty());
        _tray->Tag(index)->SetClass("portrait__tag--me", isMine);
    }
}

std::string LobbyDrawer::OwnerOf(std::int32_t element) const
{
    const auto& roster = _context.Net->Roster();
    const auto owner = std::ranges::find_if(roster, [element](const auto& peer) { return peer->Element == element; });
    return owner == roster.end() ? std::string() : (*owner)->Name;
}

void LobbyDrawer::Pick(Core::Element element)
{
    const auto index = static_cast<std::int32_t>(element);
    // The lock is tested before the holder, so a locked character that somebody else has gives the
    // hint on how to unlock it. Both refusals leave the drawer open for another try.
    if (!CharacterUnlocks::IsUnlocked(SaveService::State(), index))
    {
        _context.Toast(LockedHint(element));
        UiSound::Click();
    }
    else if (_context.Net->IsElementTaken(index))
    {
        const std::string owner = OwnerOf(index);
        _context.Toast(owner.empty() ? L::T("Bu yaratık alınmış") : NameOf(element) + " · " + owner);
        UiSound::Click();
    }
    else
    {
        if (_context.Home)
            _context.Home->Select(element, false);
        if (_context.Net->RequestElement(index))
            UiSound::Click();
        // Closes whether or not the request went out; only the sound depends on that.
        SetOpen(false);
    }
}

std::string LobbyDrawer::LockedHint(Core::Element element)
{
    const std::int32_t world = CharacterUnlocks::RequiredWorld(static_cast<std::int32_t>(element));
    const std::string name = TrackText::World(world);
    // Without a world's name only the price can be told; with one, finishing that world is offered
    // as the other way.
    return name.empty() ? L::F("{0} kilitli · {1} coin ile açılır", NameOf(element), L::Number(CharacterUnlocks::Price))
                        : L::F("{0} kilitli · {1} dünyasını bitir ya da coin ile aç", NameOf(element), name);
}

void LobbyDrawer::KeepSeatsInView()
{
    auto* const stage = _context.Line ? _context.Line->Stage() : nullptr;
    const Ui::Element* const below = _isOpen ? _drawer.Get() : _buttons.Get();
    if (!stage || !below || !below->Panel())
        return;
    const Vec2 screen = below->Panel()->Size();
    const Rect place = below->WorldRect();
    // Written as a negation so that a height of NaN, which fails every comparison, returns here
    // just like zero does.
    if (!(place.Height > 0))
        return;
    const Vec2 plate = _lobby.Seats().LargestPlate();
    // All three are shares of the screen, the plate's size being left free above and at the side.
    // On 1000 x 2000 units, with the top bar ending at 100, a plate of 190 x 80 and the drawer
    // starting at 1400, they are 190 / 2000 = 0.095, 1390 / 2000 = 0.695 and 200 / 1000 = 0.2.
    stage->FitBand((_lobby.Seats().TopBarBottom() + plate.Y + Air) / screen.Y, (place.Y - Air) / screen.Y,
                   (plate.X + Air) / screen.X);
}
}
