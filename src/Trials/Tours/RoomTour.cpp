/*
 * Plays a fixed timetable of actions and pictures in the characters' room. The constructor picks
 * one plan by the words of the command, and the plan fills a list of steps through Do and its
 * shorthands. Walk then opens the room and runs the steps in turn, waiting out the time between
 * them. Some steps change the player's save directly to show locked or given things, so Walk puts
 * the player back before it closes the room.
 */
#include "Trials/Tours/RoomTour.h"

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/Looks.h"
#include "Core/Meta/Shop/Vehicles.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Services/AutoTest.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Trials/Tours/After.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/LookDrawer.h"
#include "UI/Characters/LookSlots.h"
#include "UI/Characters/LookTools.h"
#include "UI/Characters/RoomQuestion.h"
#include "UI/Characters/SkillShow.h"
#include "UI/Characters/SkillTry.h"

namespace Tornik::UI
{
namespace
{
using Core::Element;
using Core::Meta::CheerKind;
using Core::Meta::CosmeticSlot;
using Services::SaveService;
namespace InviteRewards = Core::Meta::InviteRewards;

// One bit for each element, at the element's own number, as in UnlockedCharacters. PlanLooks
// clears both bits to show the two as locked and sets them again afterwards.
constexpr std::int32_t ForCoins = 1 << static_cast<std::int32_t>(Element::Stone) | // two that can be opened
                                  1 << static_cast<std::int32_t>(Element::Nature);
constexpr std::int32_t Hat = 0;
constexpr std::int32_t Back = 3;

// Grants the three invite items, then puts them on the three characters that PlanInvites shows
// afterwards. A character added to that plan has to be added here too, or it appears without them.
void GiveInvited()
{
    auto& state = SaveService::State();
    const auto catalog = Services::CosmeticCatalog::OfTheShop().Rules();
    for (const auto item : {InviteRewards::Cheer, InviteRewards::Pattern, InviteRewards::Costume})
        Core::Meta::Cosmetics::Grant(state, item);
    for (const auto element : {Element::Water, Element::Fire, Element::Stone})
    {
        const auto who = static_cast<std::int32_t>(element);
        Core::Meta::Vehicles::SetPattern(state, who, true);
        Core::Meta::Cheers::Select(state, who, CheerKind::Invite);
        Core::Meta::Looks::Choose(state, who, CosmeticSlot::Back, InviteRewards::Costume, catalog);
    }
}
}

// The first word that matches wins, so a command with both "skills" and "try" plans the skills
// only.
RoomTour::RoomTour(CharactersSheet& room, const std::string& command) : _room(room)
{
    if (AutoTest::HasWord(command, "skills"))
        PlanSkills();
    else if (AutoTest::HasWord(command, "try"))
        PlanTry();
    else if (AutoTest::HasWord(command, "invite"))
        PlanInvites();
    else
        PlanLooks();
}

Task<TourEnd::Faults> RoomTour::Walk(CharactersSheet& room, std::string command, std::unique_ptr<KeptPlayer> player)
{
    // The steps hold this tour's address, so it has to stay here, unmoved, until the last of them
    // has run.
    const RoomTour tour(room, command);
    // Opens the characters that cost coins before the room does, so the plans can show them
    // whatever the player owns.
    SaveService::State().UnlockedCharacters |= Core::Meta::CharacterUnlocks::CoinMask;
    room.Open(tour._first);
    Services::GameLog::Info("Karakter odasi turu basladi: " + command);
    int ms = 0;
    for (const Step& step : tour._steps)
    {
        // Waits only for the difference: after a step at 4000 ms, one at 5500 waits 1500. The
        // exchange reads the old time and stores the new one. Steps with the same time run
        // straight after each other, in the order they were planned.
        if (step.Ms > ms)
            co_await After(*room.SheetElement(), step.Ms - std::exchange(ms, step.Ms));
        // The room may have been closed during the wait. The remaining steps are dropped, but the
        // player is still put back below.
        if (!room.IsOpen())
            break;
        step.Act();
    }
    player->PutBack(); // before the room closes, which tells others what is worn
    if (room.IsOpen())
        room.Hide();
    co_return TourEnd::Faults{};
}

// ---- Its steps

void RoomTour::Do(int ms, std::function<void()> act)
{
    // Nothing sorts the steps, so a plan has to add them by rising time. One that is too early
    // would run late, right after the step before it.
    _steps.push_back({ms, std::move(act)});
}
void RoomTour::Shot(int ms, std::string_view name)
{
    // The full name is built while planning, as the view may be gone when the step runs:
    // "01-default" becomes room-01-default.png.
    Do(ms, [file = "room-" + std::string(name) + ".png"] { Services::SaveShot(file).Forget(); });
}
void RoomTour::Drawer(int ms, std::int32_t slot)
{
    Do(ms, [this, slot] { _room.Drawer().Open(slot); });
}
void RoomTour::Show(int ms, Element who)
{
    Do(ms, [this, who] { _room.Show(who, true); });
}
void RoomTour::Skill(int ms, bool isSuper)
{
    Do(ms, [this, isSuper] { _room.Skill().Play(isSuper); });
}

void RoomTour::PlanLooks()
{
    // Only this plan opens with the player's own character; the others keep Water.
    _first = Services::PlayerProgress::SelectedElement();
    Shot(4000, "01-default");
    Drawer(5500, Hat);
    Shot(8000, "02-hat");
    Show(9500, Element::Fire);
    Shot(12500, "03-switch-open");
    Drawer(14000, LookSlots::Vehicle);
    Shot(17000, "04-vehicle");
    Drawer(17600, LookSlots::Flyer);
    Shot(18300, "04b-flyer");
    Show(18600, Element::Wind);
    Shot(20200, "04c-flyer-switch");
    Do(20500, [this] { _room.Drawer().Close(); });
    Show(20500, Element::Shadow);
    Shot(23500, "05-shadow");
    // Has to precede Show at the same time, so that the character is already locked when it
    // appears.
    Do(25000, [] { SaveService::State().UnlockedCharacters &= ~ForCoins; });
    Show(25000, Element::Nature);
    Shot(28000, "06-locked-coin");
    Show(29500, Element::Stone);
    Shot(32500, "07-locked-world");
    Do(34000, [] { SaveService::State().UnlockedCharacters |= ForCoins; });
    Show(34000, Element::Water);
    Do(34000, [this] { _room.Tools().AskForCopy(); });
    Shot(37000, "08-copy");
    // The question is closed before the dice are rolled, so it doesn't cover the next picture.
    Do(38500, [this] { _room.Question().Close(); });
    Do(38500, [this] { _room.Tools().Roll(); });
    Shot(41500, "09-dice");
    // An empty step still makes Walk wait: the room stays open for 1.5 seconds after the last
    // picture.
    Do(43000, [] {}); // a last look
}

// Each picture is timed from the skill before it: 750 and 1200 ms after the first one starts. When
// a skill moves, its pictures have to move along.
void RoomTour::PlanSkills()
{
    Skill(2000, false);
    Shot(2750, "01-nova-flight");
    Shot(3200, "02-nova-hit");
    Skill(6000, true);
    Shot(6900, "03-super-sweep");
    Shot(7900, "04-super-hit");
    Show(11500, Element::Lightning);
    Skill(13000, true);
    Shot(14900, "05-zip-storm");
    Show(18500, Element::Wind);
    Skill(20000, false);
    Shot(20600, "06-wind-nova");
    Skill(23000, true);
    Shot(23900, "07-wind-super");
    Do(28000, [] {}); // a last look
}

void RoomTour::PlanTry()
{
    // Stands in for the player's finger. The pictures follow the two presses by 1200 and 1300 ms,
    // and the one at 20500 needs no further press.
    const auto press = [this] { _room.Try().Press(); };
    Shot(3000, "try-00-room");
    Do(3500, [this] { _room.Try().Start(false, true); });
    Shot(4300, "try-01-single");
    Do(5000, press);
    Shot(6200, "try-02-nova");
    Shot(10400, "try-03-super");
    Do(11000, press);
    Shot(12300, "try-04-super");
    Shot(20500, "try-06-done");
    Do(21000, [] {}); // a last look
}

void RoomTour::PlanInvites()
{
    const auto cheer = [this] { _room.Drawer().PlayCheer(CheerKind::Invite); };
    // Takes the invite items away first, so the opening pictures show them locked even for a
    // player who has them.
    std::erase_if(SaveService::State().Owned, InviteRewards::IsItem);
    Drawer(2500, LookSlots::Cheer);
    Shot(4500, "invite-01-cheer-locked");
    Do(5000, cheer);
    Shot(5900, "invite-02-cheer-try");
    Drawer(8000, Back);
    Shot(10500, "invite-03-back-locked");
    Drawer(11000, LookSlots::Vehicle);
    Shot(13500, "invite-04-vehicle-locked");
    // From here on the same things are shown as owned. The four steps at 14000 ms depend on their
    // order: the items are given, the drawer closes, the character changes, and only then does the
    // drawer open again.
    Do(14000, GiveInvited);
    Do(14000, [this] { _room.Drawer().Close(); });
    Show(14000, Element::Water);
    Drawer(14000, LookSlots::Vehicle);
    Shot(17000, "invite-05-vehicle-pattern");
    Drawer(17500, LookSlots::Cheer);
    Do(18500, cheer);
    Shot(19400, "invite-06-cheer-owned");
    Drawer(21500, Back);
    Shot(24500, "invite-07-costume-water");
    Do(25000, [this] { _room.Drawer().Close(); });
    Show(25000, Element::Fire);
    Shot(28000, "invite-08-costume-fire");
    Show(28500, Element::Stone);
    Shot(31500, "invite-09-costume-stone");
    Drawer(32000, LookSlots::Vehicle);
    Shot(35000, "invite-10-stone-pattern");
    Do(36000, [] {}); // a last look
}
}
