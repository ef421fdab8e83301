/*
 * Deletes an account in one menu and checks the result in the next, so Run is called in both. The
 * first call finds s_old empty and starts Delete, which waits for the account's things on the
 * backend, notes them in s_old and presses the buttons in the settings. The next call finds s_old
 * filled and starts LookAfter, which compares and reports. After that s_isOver makes further calls
 * do nothing. All this lives in static variables, so both menus must belong to one run of the
 * program.
 */
#include "Trials/Tours/DeleteTour.h"

#include <optional>
#include <string>
#include <vector>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Social/NickRules.h"
#include "Engine/Clock.h"
#include "Engine/Device/Device.h"
#include "Kit/PointerTap.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/PlatformProbe.h"
#include "Services/Backend/PlatformSession.h"
#include "Services/DebugShot.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TourEnd.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Settings/SettingsSheet.h"

namespace Tornik::UI::DeleteTour
{
using namespace Services;
using Backend::PlatformProbe;
using Backend::PlatformSession;

namespace
{
// Both are limits, not fixed waits: polling stops as soon as what it looks for is there.
constexpr double PrepSeconds = 45;  // for the old account's things
constexpr double AfterSeconds = 30; // for the new one
constexpr std::int64_t PollMs = 1000;
constexpr std::int64_t ShotMs = 1200;
constexpr std::int32_t AccountTopic = 3; // of the settings

// The account that goes, as it was.
struct Old
{
    std::string User;
    std::string Nick;
    bool HadCard = false;
    bool HadSave = false;
};
// Also tells Run which half of the tour is due.
std::optional<Old> s_old;
bool s_isOver = false; // whoever plays on has nothing to do with it

int Flag(bool is)
{
    return is ? 1 : 0;
}
std::string_view Word(bool is)
{
    return is ? "True" : "False";
}
// Turns the question round: "1" for gone, "0" for still there, and "?" when there was no answer.
std::string_view Gone(std::optional<bool> isThere)
{
    return !isThere ? "?" : *isThere ? "0" : "1";
}

// An empty list of faults means that the tour went well; the report is written either way.
void Finish(const std::string& report, const std::vector<std::string>& faults)
{
    GameLog::Info("Silme turu: " + report);
    Files::Replace(Device::DataFile("delete-done.txt"), report);
    TourEnd::Tell(faults);
}

Task<> Delete(MenuContext& menu)
{
    // LookAfter takes a missing name as a sign of a new beginning, which says something only if
    // the old account had one.
    if (!PlayerProfile::HasNick())
        PlayerProfile::SetNick(
            Core::Social::NickRules::Generate(static_cast<std::int32_t>(Clock::Frame().Real * 1000)));
    SaveService::Save();
    const auto session = ServiceLocator::TryGetShared<PlatformSession>();
    Old old;
    // Running out of time is no failure here: the tour goes on, and the report says what was never
    // seen. Without a session the loop doesn't run at all.
    for (const double until = Clock::Frame().Real + PrepSeconds;
         session && Clock::Frame().Real < until && !(old.HadCard && old.HadSave);)
    {
        co_await After(*menu.Root, PollMs);
        old.User = session->UserId();
        // No user yet, so there is nothing to ask for; the next round waits and looks again.
        if (old.User.empty())
            continue;
        const auto card = co_await PlatformProbe::ObjectExists(session, "profile", "public", old.User);
        const auto save = co_await PlatformProbe::ObjectExists(session, "save", "main", old.User);
        // No answer counts as not there, so the next round asks once more.
        old.HadCard = card.value_or(false);
        old.HadSave = save.value_or(false);
    }
    old.Nick = PlayerProfile::Nick();
    GameLog::Info(
        Format("Silme turu: hazir users={0} saves={1} uid={2}", Word(old.HadCard), Word(old.HadSave), old.User));
    // Set before the deletion is confirmed, because the next menu's Run decides by it.
    s_old = old;

    auto& settings = *menu.Nav.Get<SettingsSheet>();
    settings.Open(AccountTopic);
    const auto press = [&settings](std::string_view button)
    { PointerTap::Tap(*settings.SheetElement()->Find<Ui::Button>(button)); };
    co_await After(*menu.Root, ShotMs);
    press("acct-delete");
    co_await After(*menu.Root, ShotMs);
    // The picture isn't awaited; the pause after it gives it time before the card is confirmed.
    SaveShot("delete-01-card.png").Forget();
    co_await After(*menu.Root, ShotMs);
    press("del-confirm");
    // Waits once before the first look at Running, so that the deletion can get going.
    do
        co_await After(*menu.Root, PollMs); // and the next menu goes on
    while (Backend::AccountDeletion::Running);
    // A scene that is loading means that the next menu is on its way and will report. Still being
    // here without one means that the deletion failed.
    const auto* const flow = ServiceLocator::TryGet<SceneFlow>();
    if (flow && flow->IsLoading())
        co_return;
    const std::string report =
        Format("result=failed prep_users={0} prep_saves={1} old={2}", Word(old.HadCard), Word(old.HadSave), old.User);
    Finish(report, {report});
}

// Takes its own copy of the old account, which lasts through all the waits.
Task<> LookAfter(MenuContext& menu, Old old)
{
    const auto session = ServiceLocator::TryGetShared<PlatformSession>();
    // Reads the session without a check, so each use asks for the session first.
    const auto isNew = [&] { return !session->UserId().empty() && session->UserId() != old.User; };
    for (const double until = Clock::Frame().Real + AfterSeconds; session && Clock::Frame().Real < until && !isNew();)
        co_await After(*menu.Root, PollMs);
    const bool hasNewAccount = session && isNew();
    const auto user = co_await PlatformProbe::UserExists(session, old.User);
    const auto card = co_await PlatformProbe::ObjectExists(session, "profile", "public", old.User);

    const auto& state = SaveService::State();
    const auto* const people = ServiceLocator::TryGet<Backend::IFriendsService>();
    // -1 tells a missing service from an empty list; the verdict below accepts both.
    const std::int64_t friends = people ? std::ssize(people->Recent()) + std::ssize(people->Friends()) : -1;
    const bool hasRecent = Files::Exists(Device::DataFile("recent.json"));
    const bool needsName = Core::Meta::FirstLaunch::NeedsName(state);
    const std::string report =
        Format("result=deleted old={0} old_nick={1} once_users={2} once_saves={3} new={4} new_account={5} ", old.User,
               old.Nick, Flag(old.HadCard), Flag(old.HadSave), session ? session->UserId() : std::string(),
               Flag(hasNewAccount)) +
        Format("users_old_gone={0} profiles_old_gone={1} needs_name={2} ", Gone(user), Gone(card), Flag(needsName)) +
        Format("races={0} coins={1} friends={2} recent_file={3}", state.RacesPlayed, state.Coins, friends,
               Flag(hasRecent));
    co_await After(*menu.Root, ShotMs);
    SaveShot("delete-02-after.png").Forget();
    co_await After(*menu.Root, ShotMs);

    // An empty answer doesn't equal false, so a "?" for the card in the report is a fault, not a
    // success. The coins are reported but not judged.
    const bool isGone = user == false && card == false && hasNewAccount && needsName && state.RacesPlayed == 0 &&
                        friends <= 0 && !hasRecent;
    s_isOver = true;
    Finish(report, isGone ? std::vector<std::string>() : std::vector{report});
}
}

void Run(MenuContext& menu)
{
    if (s_isOver)
        return;
    TourEnd::Expect();
    TourEnd::OnError(s_old ? LookAfter(menu, *s_old) : Delete(menu));
}
}
