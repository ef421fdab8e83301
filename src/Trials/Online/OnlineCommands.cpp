#include "Trials/Online/OnlineCommands.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <vector>

#include "Base/Text.h"
#include "Core/Modes/RoomSetup.h"
#include "Core/Modes/Tournament.h"
#include "Services/Analytics.h"
#include "Services/AutoTest.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/GameLog.h"
#include "Services/GameSession.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "Track/Story/StoryCatalog.h"
#include "Trials/Online/OnlineTrial.h"
#include "Trials/Tours/WhenHere.h"
#include "UI/Lobby/InviteController.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/OnlineSession.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Modes::BotSkill;
using Core::Modes::MatchConfig;
using Core::Modes::SeatFill;
using Core::Modes::TournamentPlan;

namespace
{
constexpr Core::LevelRef Course{0, 2, true}; // of all that is hosted

MatchConfig WithBots(std::int32_t seats = 4)
{
    return MatchConfig::Friendly(seats, SeatFill::Bot, BotSkill::Medium);
}

std::int32_t Worlds()
{
    return static_cast<std::int32_t>(Track::StoryCatalog::OfTheGame().Worlds().size());
}
std::uint32_t Seed() // another one every time
{
    return static_cast<std::uint32_t>(std::chrono::steady_clock::now().time_since_epoch().count());
}

// For as long as this menu is there, whoever asks becomes a friend.
void AcceptFriends(MenuContext& menu)
{
    menu.Root->Every(1000,
                     []
                     {
                         auto* const friends = ServiceLocator::TryGet<Backend::IFriendsService>();
                         if (!friends)
                             return;
                         for (const Backend::FriendEntry& asking : std::vector(friends->Requests()))
                         {
                             Analytics::Log("autotest_accept", {{"nick", asking.Card.Nick}});
                             friends->Accept(asking.Card.Id);
                         }
                     });
}

std::int32_t IntegerAfter(const std::string& line, std::string_view word, std::int32_t otherwise)
{
    return Text::ParseInt(AutoTest::WordAfter(line, word)).value_or(otherwise);
}

// A room that is there already is gone on with.
template <typename Enter>
Command Online(std::string_view words, std::string_view does, Enter enter)
{
    return {.Words = words,
            .Does = does,
            .Open = [enter](MenuContext& menu, const std::string& line)
            {
                if (!menu.Net)
                    return false;
                const bool isInRoom =
                    menu.Net->SeriesActive() || menu.Net->IsEntering() || !menu.Net->RoomCode().empty();
                GameLog::Info("Online autotest: " + line);
                OnlineTrial::Visit(line);
                if (!isInRoom)
                    enter(menu, line);
                return true;
            }};
}

void OpenRoom(MenuContext& menu, const MatchConfig& match, const std::optional<TournamentPlan>& plan)
{
    menu.Lobby->OpenFriendlyRoom(
        Core::Modes::RoomSetup::FromRoom(Worlds(), Seed(), match, plan, Course.WorldIndex, Course.LevelIndex));
}

void Host(MenuContext& menu, const std::string& line)
{
    std::optional<TournamentPlan> plan;
    if (const std::int32_t races = std::min(IntegerAfter(line, "series", 1), TournamentPlan::MaxRaces); races > 1)
    {
        const std::vector<std::int32_t> worlds(static_cast<std::size_t>(races), Course.WorldIndex);
        const std::vector<std::int32_t> levels(static_cast<std::size_t>(races), Course.LevelIndex);
        plan = TournamentPlan::Manual(worlds, levels);
    }
    OpenRoom(menu, AutoTest::HasWord(line, "bots") ? WithBots() : menu.Net->Match, plan);
}

void Join(MenuContext& menu, const std::string& line)
{
    if (const std::string room = AutoTest::WordAfter(line, "join"); !room.empty())
        menu.Lobby->JoinInvite(room, {});
}

void PlaySeries(MenuContext& menu, const std::string& line)
{
    const auto plan = TournamentPlan::Mixed(IntegerAfter(line, "series", 3), Worlds(), Seed());
    OpenRoom(menu, WithBots(), plan);
    OnlineTrial::Visit(line, plan);
}

void PlaySeats(MenuContext& menu, const std::string& line)
{
    GameSession& session = GameSession::Current();
    session.Match = WithBots(IntegerAfter(line, "seats", 4));
    session.SelectedLevel = {PlayerProgress::World(), Course.LevelIndex, true};
    WhenHere(menu, [&menu] { menu.Play({}, {}); }).Forget();
}

// Whoever waits for others has to be reachable.
void Wait(MenuContext& menu, const std::string&)
{
    menu.Online->Prepare();
}
}

CommandList OnlineCommands()
{
    return {
        {.Words = "online RACES [friends|people|clan founds series pilot pace TIMES]",
         .Does = "a player who goes online by itself and says at the end what it has seen",
         .Build =
             [](Scene&, const std::string& line)
         {
             OnlineTrial::Start(line);
             return false;
         }},
        Online("host [ready SECONDS bots series RACES invite ID befriend ID again after pilot pace TIMES]",
               "makes a room, whose code it writes into online-code.txt, and starts when somebody has come; with ready "
               "it waits for everybody's word, with again it goes on after the race",
               &Host),
        Online("join ROOM [ready again after pilot pace TIMES]", "comes into the room of a host", &Join),
        Online("accept [uid ready again after pilot pace TIMES]",
               "comes along whenever a friend calls, and becomes everybody's friend", &Wait),
        Online("uid [accept ready]", "writes the player's id into online-uid.txt, for others to invite and befriend",
               &Wait),
        Online("befriend ID", "asks somebody to be friends", &Wait),
        Online("rejoin", "returns to a race that it was taken from", &Wait),
        Online("league [again pilot pace TIMES]", "looks for a race in the league",
               [](MenuContext& menu, const std::string&) { menu.Lobby->OpenQuickMatch(); }),
        Online("cup [again pilot pace TIMES]", "looks for a race in the weekly cup",
               [](MenuContext& menu, const std::string&) { menu.Lobby->OpenCupMatch(); }),
        Online("series RACES [pilot again after]",
               "a series in a room, with bots in the seats that stay free; it begins when somebody has joined",
               &PlaySeries),
        {.Words = "seats RUNNERS [pilot]",
         .Does = "a race offline with 2 to 8 runners",
         .Open =
             [](MenuContext& menu, const std::string& line)
         {
             PlaySeats(menu, line);
             return true;
         }},
        {.Words = "social",
         .Does = "the menu as it is, of a player whom others find and who befriends them all",
         .Open =
             [](MenuContext& menu, const std::string&)
         {
             OnlineTrial::GiveName();
             Analytics::Log("autotest_social", {{"nick", PlayerProfile::Nick()}});
             AcceptFriends(menu);
             return false;
         }},
    };
}
}
