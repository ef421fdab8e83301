#include "Trials/Online/FriendsVisit.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Social/FriendCode.h"
#include "Engine/Ui/Controls.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/GameLog.h"
#include "Services/Net/NetService.h"
#include "Trials/Online/Finger.h"
#include "UI/Friends/People.h"

namespace Tornik::UI
{
using namespace Finger;
using Core::Social::FriendState;

namespace
{
constexpr std::int32_t SteadyLooks = 4;
constexpr std::int32_t OthersLooks = 20; // until the other one has seen it, too, on however busy a machine
constexpr std::int32_t AloneLooks = 30;  // in which the other one asks again

bool TapTab(int tab) // false when it is shown
{
    const auto* const tabs = Root().Find("friends-tabs");
    return tabs && tab < tabs->Count() && !tabs->Child(tab)->HasClass("friends__tab--on") && Tap(tabs->Child(tab));
}
}

// ---- How far they are

void FriendsVisit::Look(const Services::Net::NetService& net)
{
    for (const auto& entry : People::Friends().Friends())
        if (entry.State == FriendState::Friend)
            _other = entry.Card.Id;
    _hasMet = _hasMet || net.Roster().size() > 1;
    _steady = IsReached() ? _steady + 1 : 0;
    // What the next stage undoes. Who asks leads, so the other one may miss it.
    const bool mustBeSeen =
        _stage == Stage::Meet || (_isAsking && (_stage == Stage::Forget || _stage == Stage::FindAgain));
    if (_steady < (_stage == Stage::LeaveAlone ? AloneLooks : mustBeSeen ? OthersLooks : SteadyLooks))
        return;
    _steady = 0;
    _stage = static_cast<Stage>(static_cast<std::int32_t>(_stage) + 1);
    Services::GameLog::Info(Format("FriendsVisit: {0} done", Done()));
}

bool FriendsVisit::IsReached() const
{
    const auto& friends = People::Friends();
    const bool isFriend = friends.RelationTo(_other) == FriendState::Friend;
    switch (_stage)
    {
    case Stage::Find:
    case Stage::FindAgain:
        return isFriend;
    case Stage::Meet:
        return _hasMet;
    case Stage::Forget:
    case Stage::Block:
        return !isFriend;
    case Stage::LeaveAlone:
        return friends.Requests().empty() && friends.Friends().empty() && (_isAsking || _hasAsked);
    case Stage::Over:
        break;
    }
    return false;
}

// ---- What they do

void FriendsVisit::Go(const Services::Net::NetService& net)
{
    Look(net);
    if (IsShown("lobby"))
    {
        if (_stage > Stage::Meet)
            Tap("lobby-back");
    }
    else if (!Tap("friends"))
        _isAsking ? Ask() : Answer();
}

void FriendsVisit::Ask()
{
    switch (_stage)
    {
    case Stage::Find:
        FindByName();
        break;
    case Stage::Meet:
        if (!Tap("friends-search-close") && !TapTab(0))
            TapPart("friends-list", "friends__action");
        break;
    case Stage::Forget:
        Part(0);
        break;
    case Stage::FindAgain:
        FindByCode();
        break;
    case Stage::Block:
        Part(1);
        break;
    default:
        break;
    }
}

void FriendsVisit::Answer()
{
    if (_stage == Stage::LeaveAlone)
        FindByName();
    else if (_stage > Stage::Meet)
        Tap("friends-close"); // nobody is told that they were forgotten: they see it when they look again
    else if (!Tap("invite-join") && !People::Friends().Requests().empty() && !TapTab(1))
        TapPart("friends-list", "friends__action");
}

void FriendsVisit::FindByName()
{
    auto* const query = Root().Find<Ui::TextField>("friends-query");
    if (_hasAsked || !People::Friends().Friends().empty())
        return;
    if (!IsShown("friends-search"))
        Tap("friends-byname");
    else if (query->Value() != "oyuncu")
        query->SetValue("oyuncu");
    else if (TapPart("friends-results", "friends__action"))
        _hasAsked = _stage == Stage::LeaveAlone;
}

// Who is new in the game names with it who has brought them, which makes them friends, too.
void FriendsVisit::FindByCode()
{
    if (People::Friends().RelationTo(_other) == FriendState::Friend)
        return;
    if (Tap("ref-go") || Tap("friends-kp-send") || Tap("friends-bycode") || !IsShown("friends-keypad"))
        return;
    const std::string code = Core::Social::FriendCode::FromId(_other);
    const auto slots = Root().Find("friends-kp-slots")->All<Ui::Label>("friends__slot");
    const auto next = std::ranges::find_if(slots, [](const auto* slot) { return slot->Text().empty(); });
    if (next == slots.end())
        return;
    const std::string letter = code.substr(static_cast<std::size_t>(next - slots.begin()), 1);
    for (const Ui::Button* const key : Root().Find("friends-keys")->All<Ui::Button>())
        if (key->Text() == letter && Tap(key))
            return;
}

void FriendsVisit::Part(std::size_t way)
{
    if (!IsShown("player-card-sheet"))
    {
        if (!Tap("friends-kp-close") && !TapTab(0))
            TapPart("friends-list", "friends__row");
        return;
    }
    const auto ways = Root().Find("player-card-box")->All<Ui::Button>("pc2__menu-item");
    way < ways.size() ? Tap(ways[way]) : TapPart("player-card-box", "pc2__more");
}
}
