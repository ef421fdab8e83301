#include <gmock/gmock.h>
#include <sys/stat.h>

#include "Base/Files.h"
#include "Base/Text.h"
#include "Players.h"
#include "Services/AppLifecycle.h"
#include "Services/Net/RejoinStore.h"
#include "Services/SaveService.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core;
using namespace Core::Modes;
using namespace Core::Net;
using namespace Services::Net;

TEST_F(Online, FriendsRaceAndComeBackToTheirRoom)
{
    GatherInARoomOf(Ada);
    EXPECT_TRUE(Ada->IsHost());
    EXPECT_EQ(Ada->LocalElement(), 3);
    EXPECT_NE(Can->LocalElement(), 3); // taken
    EXPECT_FALSE(Can->RequestElement(3));
    EXPECT_TRUE(Can->RequestElement(7));
    const auto match = MatchConfig::Friendly(4, SeatFill::Bot, BotSkill::Hard);
    EXPECT_EQ(Can->HostChangeRoom(match, {}, 2, 5), RoomChange::Refused);
    EXPECT_EQ(Ada->HostChangeRoom(match, {}, 2, 5), RoomChange::ReadyReset);
    EXPECT_EQ(Ada->HostChangeRoom(match, {}, 2, 5), RoomChange::Unchanged);
    ASSERT_TRUE(Until([&] { return Can->TrackLevel() == 5 && Ada->Roster()[1]->Element == 7; }));
    EXPECT_EQ(Ada->Roster()[1]->LookElement, 7);
    ASSERT_TRUE(Until([&] { return Rooms.DistanceReports.size() == 2; }));

    Ada->RequestReady(true);
    Can->RequestReady(true);
    ASSERT_TRUE(Until([&] { return Can->CountdownSeconds() > 0; }));
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_EQ(Ada->Start()->World, 2);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Ada->LastResult() && Can->LastResult(); }));
    EXPECT_EQ(Ada->LastResult()->Entrants.size(), 4u); // two bots among them
    EXPECT_EQ(Relay.RoomOf(Ada->RaceRid())->Room().DesyncMask(), 0);

    EXPECT_TRUE(Ada->ReturnToRoom());
    EXPECT_TRUE(Can->ReturnToRoom());
    Ada->RequestReady(true);
    EXPECT_TRUE(Until([&] { return Can->ReadyCount() == 1; }));
}

TEST_F(Online, TheReportTellsWhoseRaceWasAnotherOne)
{
    GatherInARoomOf(Ada);
    Can.HasOtherRules = true;
    ASSERT_NO_FATAL_FAILURE(StartRace());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    EXPECT_EQ(Ada->DesyncCount(), 0);
    EXPECT_EQ(Can->DesyncCount(), 1);
    EXPECT_FALSE(Can->OwnChecksums().empty());
    for (std::int32_t second = 1000; second < 1100; ++second)
        Can->ReportChecksum(60 * second, 0);
    EXPECT_EQ(Can->OwnChecksums().size(), 64u);
    EXPECT_EQ(Can->OwnChecksums().begin()->first, 60 * 1036);

    Can.HasOtherRules = false;
    for (Player* const player : Players)
        EXPECT_TRUE((*player)->ReturnToRoom());
    ASSERT_NO_FATAL_FAILURE(StartRace());
    EXPECT_EQ(Can->DesyncCount(), 0);
}

TEST_F(Online, ASeriesAddsUpForEveryone)
{
    GatherInARoomOf(Ada);
    Ada->HostChangeRoom(MatchConfig::Friendly(3, SeatFill::Bot, BotSkill::Easy),
                        TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}), 1, 2);
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    EXPECT_EQ(Can->Series()->PlayedRaces, 0);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ASSERT_TRUE(Until([&] { return Ada->IntermissionActive() && Can->SeriesRaceIndex() == 1; }));
    const std::int32_t points = Ada->Series()->Find("ada")->Points;
    const RaceOutcome outcomes[] = {{"ada", "ada", false, 1, true, 60}, {"bot:2", "Vida", true, 2, true, 61}};
    for (Player* const player : Players)
        (*player)->ReportRace(outcomes); // the room has counted it, but knows no names of bots
    EXPECT_EQ(Ada->Series()->Find("ada")->Points, points);

    Ada->SeriesReadyLocal();
    ASSERT_TRUE(Until([&] { return Can->SeriesIsReady("ada"); }));
    Can->SeriesReadyLocal();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_TRUE(Ada->SeriesBreakEndedEarly());
    EXPECT_EQ(Ada->Start()->World, 2);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Ada->Series()->Done() && Can->Series()->Done(); }));
    EXPECT_EQ(Ada->Series()->Ranked(), Can->Series()->Ranked());
    EXPECT_EQ(Ada->Series()->Find("bot:2")->Name, "Vida");

    for (Player* const player : Players)
        EXPECT_TRUE((*player)->ReturnToRoom());
    ASSERT_TRUE(Until([&] { return !Ada->Series() && !Can->Series(); }));
    EXPECT_EQ(Ada->HostChangeRoom(Ada->Match, {}, 3, 4), RoomChange::ReadyReset);
    EXPECT_TRUE(Until([&] { return Can->TrackWorld() == 3 && !Can->ActivePlan(); })) << "for the host alone";
    ASSERT_NO_FATAL_FAILURE(StartRace());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ASSERT_TRUE(Until([&] { return Can->LastResult()->Rid == Can->RaceRid(); }));
    EXPECT_FALSE(Can->Series()) << "it was a race by itself";
}

TEST_F(Online, TheNextRaceOfASeriesWaitsForWhoIsStillInTheLast)
{
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    const std::string first = Can->RaceRid();
    Can.HasRaceScene = true; // which stands still
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::PostRace; }));
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::Racing; }));
    RunFor(1);
    EXPECT_EQ(Can->RaceRid(), first);
    EXPECT_EQ(Can->State(), NetState::Racing);

    Can->EndRace();
    Can.HasRaceScene = false;
    Can->ApplyPending(); // as the results do
    EXPECT_EQ(Can->RaceRid(), Ada->RaceRid());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
}

TEST_F(Online, WhoClosesTheGameComesBackToTheSameRace)
{
    Ada->QuickMatch();
    Can->QuickMatch();
    ASSERT_TRUE(Until([&] { return Ada->Vote() && Can->Vote(); }));
    EXPECT_EQ(Ada->LobbyBots().size(), 2u); // they pose as players
    Ada->CastVote(2);
    Can->CastVote(2);
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_TRUE(Can->Start()->HiddenBots());
    RunFor(9);

    struct stat file
    {
    };
    ASSERT_EQ(stat(Can.File("rejoin.bin").c_str(), &file), 0);
    EXPECT_EQ(file.st_mode & 0777, 0600u); // it holds live keys
    Can.Restart();
    RunFor(8); // a bot has taken over
    EXPECT_TRUE(Can->ProbeRejoin());
    ASSERT_TRUE(Until([&] { return Can->Offer() == RejoinOffer::Ready; }));
    Can->AcceptRejoin();
    // He runs himself again; once the race is over and nobody sends, a bot may stand in for anyone.
    ASSERT_TRUE(Until([&] { return !Relay.RoomOf(Ada->RaceRid())->Room().IsDropped(Can->LocalSlot()); }));
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    EXPECT_EQ(Can->RoomCode(), Ada->RoomCode());
    EXPECT_FALSE(Can->ProbeRejoin());
}

TEST_F(Online, TheWayBackStaysOpenWhileTheAppSleeps)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(8);
    Can.Restart();
    Relay.Line.Lost = 1;
    EXPECT_TRUE(Can->ProbeRejoin());
    RunFor(1);
    Services::AppLifecycle::PauseChanged()(true);
    Now += 30;
    Services::AppLifecycle::PauseChanged()(false);
    RunFor(1);
    EXPECT_EQ(Can->Offer(), RejoinOffer::Checking);
    RunFor(20);
    EXPECT_EQ(Can->Offer(), RejoinOffer::None);
    EXPECT_EQ(std::exchange(NetService::PendingNotice, {}), "Sunucuya ulaşılamadı");
}

TEST_F(Online, NobodyComesBackToARaceThatIsOver)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(8);
    Can.Restart();
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::PostRace; }));
    EXPECT_TRUE(Can->ProbeRejoin());
    ASSERT_TRUE(Until([&] { return Can->Offer() == RejoinOffer::None; }));
    EXPECT_EQ(std::exchange(NetService::PendingNotice, {}), "Yarış bitti");
    EXPECT_FALSE(Can->ProbeRejoin());
}

// They may have crossed the line before the program ended.
TEST_F(Online, WhoDoesntGoBackToALeagueRaceLetsTheBackendTellHowItEnded)
{
    auto& state = Services::SaveService::State();
    const struct
    {
        const char* What;
        std::function<void()> Way;
        std::int32_t Age = 0; // seconds
        LobbyMode Mode = LobbyMode::Public;
        const char* Booked = "";
        const char* Unseen = "race";
    } cases[] = {{"declined", [&] { Can->DeclineRejoin(); }},
                 {"went elsewhere", [&] { Can->Leave(); }},
                 {"came back too late", [] {}, RejoinRecord::MaxAgeSeconds + 1},
                 {"has seen the end", [&] { Can->DeclineRejoin(); }, 0, LobbyMode::Public, "race", ""},
                 {"raced in the cup", [&] { Can->DeclineRejoin(); }, 0, LobbyMode::Cup},
                 {"raced friends", [&] { Can->DeclineRejoin(); }, 0, LobbyMode::Private, "", ""}};
    for (const auto& c : cases)
    {
        state.UnseenRids.clear();
        state.BookedRid = c.Booked;
        RejoinRecord record;
        record.SavedUnix = RejoinStore::NowUnix() - c.Age;
        record.Mode = c.Mode;
        record.Rid = "race";
        record.Start.PlayerCount = 2;
        record.Start.RoomId = 7;
        record.Start.ServerHost = "127.0.0.1";
        Files::Replace(Can.File("rejoin.bin"), record.ToBytes());
        RunFor(Frame); // with his files
        EXPECT_EQ(Can->ProbeRejoin(), c.Age == 0) << c.What;
        c.Way();
        EXPECT_EQ(Text::Join(state.UnseenRids, ","), c.Unseen) << c.What;
        EXPECT_FALSE(Can->ProbeRejoin()) << c.What;
    }
    state = {};
}

TEST_F(Online, WhoNeverHeardOfTheStartIsLedIntoTheRace)
{
    GatherInARoomOf(Ada);
    Rooms.Unreached = "can";
    ASSERT_NO_FATAL_FAILURE(StartRace());
    EXPECT_EQ(Can->RaceRid(), Ada->RaceRid());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
}

TEST_F(Online, WhoNeverHeardThatTheSeriesGoesOnIsLedIntoTheNextRace)
{
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    Rooms.Unreached = "can"; // who looks at the table
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    EXPECT_EQ(Can->RaceRid(), Ada->RaceRid());
}

TEST_F(Online, WhoPicksACharacterOnTheWayIntoARoomRacesWithThatOne)
{
    GatherInARoomOf(Ada);
    Can->Leave();
    RunFor(1);
    Can->JoinRoom(Ada->RoomCode());
    while (Can->State() != NetState::Lobby)
    {
        Can->RequestElement(7);
        RunFor(Frame);
    }
    EXPECT_TRUE(Until([&] { return Ada->Roster().size() == 2 && Ada->Roster()[1]->Element == 7; }));
}

TEST_F(Online, AnswersToReadyAreNotWaitedFor)
{
    GatherInARoomOf(Ada);
    Ada->RequestElement(5);
    RunFor(0.15); // the room's word of it is on its way
    Can->RequestReady(true);
    EXPECT_TRUE(Can->LocalReady());
    for (int frame = 0; frame < 60; ++frame)
    {
        RunFor(Frame);
        EXPECT_TRUE(Can->LocalReady()) << "older words took it back";
    }
    EXPECT_EQ(Ada->ReadyCount(), 1);
    Ada->SetTrack(3, 4); // for which everybody has to be ready again
    EXPECT_TRUE(Until([&] { return !Can->LocalReady(); }));
}

TEST_F(Online, ANewTicketLeadsBackWhereNothingElseDoes)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(8);
    Relay.Line.Lost = 1;
    RunFor(8); // silent for so long that both ask the room
    EXPECT_THAT(Ada->RaceLinkSummary(), testing::HasSubstr("yeni bilet istegi"));
    Relay.Line.Lost = 0;
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
}

TEST_F(Online, ARaceThatTheRelayGaveUpIsOver)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    RunFor(2);
    Relay.Line.Lost = 1;
    ASSERT_TRUE(Until([&] { return Ada->RacePhase() == LinkPhase::Gone; }));
    EXPECT_EQ(Ada->RaceGoneReason(), RaceProtocol::RejectReason::RaceOver);
    EXPECT_THAT(Ada.Notices, testing::Contains("race_lost"));
    Ada->LeaveRace(false); // as the race scene does
    EXPECT_TRUE(Ada->ReturnToRoom());
}

Course EndlessCourse(std::int32_t, std::int32_t)
{
    const std::vector course = {SegmentSpec::Flat(TrackProfile::MaxLength)};
    return {std::make_shared<const TrackProfile>(TrackProfile::Build(course))};
}

class OnAnEndlessCourse : public Online
{
protected:
    OnAnEndlessCourse() : Online(EndlessCourse) {}
};

TEST_F(OnAnEndlessCourse, TheRaceEndsForWhoStillRuns)
{
    GatherInARoomOf(Ada);
    Relay.Line = {.Lost = 0.1f, .Delayed = 0.2f, .MostDelay = 0.2};
    ASSERT_NO_FATAL_FAILURE(StartRace());
    while (Now < 390)
    {
        Now += 5; // both apps sleep a little
        RunFor(1);
    }
    EXPECT_EQ(Ada->State(), NetState::Racing);
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ExpectOneRace();
    ASSERT_TRUE(Until([&] { return Ada->LastResult() && Can->LastResult(); }));
    EXPECT_TRUE(std::ranges::none_of(Can->LastResult()->Entrants, &RoomEntrant::Finished));
}

TEST_F(Online, TheNewerDeviceOfAnAccountTakesItsPlace)
{
    GatherInARoomOf(Ada);
    Player other("can", Rooms, Courses, Now);
    Players.push_back(&other);
    other->JoinRoom(Ada->RoomCode());
    ASSERT_TRUE(Until([&] { return other->State() == NetState::Lobby; }));
    EXPECT_EQ(Can->State(), NetState::Connected);
    EXPECT_EQ(Can.Notices, std::vector<std::string>{"replaced"});
    EXPECT_EQ(Ada->Roster().size(), 2u);
}

TEST_F(Online, APartySearchesOnWhenItsRaceIsOver)
{
    GatherInARoomOf(Ada);
    EXPECT_EQ(Can->HostPartyLeague(), 0); // not the host
    EXPECT_EQ(Ada->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return Can->PartyMates() == std::vector<std::string>{"ada"}; }));
    const std::string first = Ada->RoomCode();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(5);
    Ada->LeaveRace(false);
    EXPECT_TRUE(Ada->LeftRace(Ada->LocalSlot()));
    ASSERT_TRUE(Until([&] { return Can->LeftRace(Ada->LocalSlot()); }));
    Ada->HostPartyLeague();
    ASSERT_TRUE(Until([&] { return Ada->RematchWaiting(); })); // for Can, who still runs
    ASSERT_TRUE(Until(
        [&]
        {
            Can->ApplyPending(); // as the results do
            return Can->State() == NetState::Lobby && Ada->State() == NetState::Lobby;
        }));
    EXPECT_EQ(Ada->RoomCode(), Can->RoomCode());
    EXPECT_NE(Ada->RoomCode(), first);
}

TEST_F(Online, AnswersToWhatWasLeftChangeNothing)
{
    Rooms.Holds = true;
    Ada->CreateRoom();
    RunFor(1);
    Ada->Leave();
    Rooms.Holds = false;
    RunFor(1);
    EXPECT_EQ(Ada->State(), NetState::Connected);
    EXPECT_TRUE(Ada->RoomCode().empty());

    Rooms.Holds = true;
    Ada->QuickMatch();
    RunFor(1);
    Rooms.Holds = false;
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::Lobby; }));
    Can->CupMatch();
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Lobby; }));
    EXPECT_NE(Ada->RoomCode(), Can->RoomCode());

    Rooms.Refusal = "maintenance";
    Can->Leave();
    Can->JoinRoom(Ada->RoomCode());
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Error; }));
    EXPECT_EQ(Can->Error(), "maintenance");
}

TEST_F(Online, AMergedRoomThatIsFullMeansAnotherSearch)
{
    Ada->QuickMatch();
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::Lobby; }));
    const std::string first = Ada->RoomCode();
    Rooms.Refusal = "full";
    Rooms.Merge(first, "12345678-1234-1234-1234-123456789012.node1");
    ASSERT_TRUE(Until([&] { return Ada->MergeMoving(); }));
    ASSERT_TRUE(Until([&] { return !Ada->MergeMoving(); }));
    Rooms.Refusal.clear();
    EXPECT_TRUE(Until([&] { return Ada->State() == NetState::Lobby && Ada->RoomCode() != first; }));
}
}
}
