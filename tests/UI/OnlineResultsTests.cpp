#include "Core/Meta/Cups/LiveCup.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Services/GameSession.h"
#include "Services/Net/Players.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ResultsScene.h"

namespace Tornik::UI
{
namespace
{
using namespace Core::Modes;
using Services::GameScene;
using Services::GameSession;
using Services::Net::NetState;

// Ada looks at the results of races against Can and six bots.
class OnlineResults : public Tests::Online
{
protected:
    OnlineResults()
    {
        Application::Current().AddPart(_panel);
        Services::SaveService::WipeLocal();
        Services::ServiceLocator::Clear();
        Services::ServiceLocator::Register(std::make_shared<Services::SceneFlow>());
        Scenes::Kept().Add("Overlay").Add<Services::SceneOverlay>();
        Services::ServiceLocator::Register(*Ada.operator->());
        Scenes::Define("Results", BuildResultsScene);
        for (const char* const other : {"Race", "MainMenu"})
            Scenes::Define(other, [](Scene&) {});
        GameSession::Current().Clear();
    }
    ~OnlineResults() override
    {
        Services::ServiceLocator::Clear();
        Application::Current().RemovePart(_panel);
    }

    // Leaves what the race's scene would, as the room has told it, and goes on to the results.
    void EndRace()
    {
        ASSERT_TRUE(UntilAllAre(NetState::PostRace));
        Open();
    }
    void Open()
    {
        ASSERT_TRUE(Until([&] { return Ada->LastResult() && Ada->LastResult()->Rid == Ada->RaceRid(); }));
        GameSession& session = GameSession::Current();
        session.BeginRaceOutcome({});
        session.OnlineRace = true;
        std::vector<GameSession::ResultRow> rows;
        std::vector<std::string> ids(Ada->LastResult()->Entrants.size());
        std::vector<bool> bots(ids.size());
        for (const Core::Net::RoomEntrant& entrant : Ada->LastResult()->Entrants)
        {
            const auto seat = static_cast<std::size_t>(entrant.Slot);
            ids[seat] = entrant.Id;
            bots[seat] = entrant.Bot;
            rows.push_back({.Name = entrant.Id,
                            .Rank = entrant.Rank,
                            .IsPlayer = entrant.Id == "ada",
                            .Finished = entrant.Finished,
                            .FinishTime = static_cast<float>(entrant.Ms) / 1000,
                            .EntrantIndex = entrant.Slot});
        }
        session.DebugSetResults(std::move(rows));
        session.SetOnlineRunners(std::move(ids), std::move(bots));
        Services::ServiceLocator::Get<Services::SceneFlow>().LoadAsync(GameScene::Results).Forget();
        ASSERT_TRUE(Until([this] { return _panel.Root().Find("res-primary"); }));
    }
    void FinishRace()
    {
        ASSERT_NO_FATAL_FAILURE(EndRace());
        ASSERT_TRUE(Until([] { return !Services::ServiceLocator::Get<Services::SceneFlow>().IsLoading(); }));
    }
    [[nodiscard]] std::string TextOf(std::string_view name)
    {
        const auto* const element = _panel.Root().Find<Ui::TextElement>(name);
        return element ? element->Text() : "?";
    }
    void Tap(std::string_view name)
    {
        const Vec2 place = _panel.Root().Find(name)->WorldRect().Center();
        _panel.PointerDown(0, place);
        _panel.PointerUp(0, place);
        RunFor(0.5);
    }
    [[nodiscard]] std::size_t Rows(std::string_view list) { return _panel.Root().Find(list)->All("rc-row").size(); }

private:
    InputDevices _devices{Application::Current()};
    Ui::Panel _panel;
};

TEST_F(OnlineResults, ASeriesLeadsOverItsTableToTheCeremony)
{
    GatherInARoomOf(Ada);
    Ada->HostChangeRoom(MatchConfig::Friendly(8, SeatFill::Bot, BotSkill::Hard),
                        TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}), 1, 2);
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    ASSERT_NO_FATAL_FAILURE(FinishRace());
    EXPECT_EQ(TextOf("res-primary-text"), "SONRAKİ YARIŞ");
    EXPECT_EQ(Rows("res-rows"), 8u);
    RunFor(6); // the break has begun: the table opens by itself
    EXPECT_EQ(Rows("res-table-rows"), 8u);
    EXPECT_EQ(TextOf("res-next-label"), "SON YARIŞ · 2 / 2");
    Tap("res-ready-btn");
    EXPECT_EQ(TextOf("res-ready-text"), "HAZIRSIN ✓");
    EXPECT_TRUE(Can->SeriesIsReady("ada"));
    Can->SeriesReadyLocal();
    ASSERT_TRUE(Until([&] { return Scenes::Current().Name == "Race"; }));
    EXPECT_EQ(GameSession::Current().SelectedLevel.WorldIndex, 2);

    ASSERT_NO_FATAL_FAILURE(FinishRace());
    EXPECT_EQ(TextOf("res-primary-text"), "KUPA TÖRENİ");
    RunFor(5);
    Tap("res-primary");
    RunFor(9);
    EXPECT_EQ(TextOf("res-title"), "TURNUVA SONUCU · 2 YARIŞ");
    EXPECT_EQ(Rows("res-rows"), 8u);
    const ResultsRace seen;
    Tap("res-primary");
    EXPECT_EQ(Ada->Series(), nullptr);
    EXPECT_TRUE(seen.Series()) << "which is on the screen until its scene goes";
    EXPECT_TRUE(Until([] { return Scenes::Current().Name == "MainMenu"; }));
    EXPECT_TRUE(GameSession::Current().ReturnToRoomRequested);
}

// What it brought was booked behind the line, by a program that ended there.
TEST_F(OnlineResults, ShowTheCupPointsOfWhoCameBackToTheRace)
{
    for (Tests::Player* const player : Players)
        (*player)->CupMatch();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    ASSERT_NO_FATAL_FAILURE(FinishRace());
    const ResultsRace race;
    ASSERT_TRUE(race.Mine() && race.Mine()->Finished);
    EXPECT_EQ(race.PointsOf(*race.Mine()), Core::Meta::LiveCup::PointsFor(race.MyRank(), true, false));
    Ada->MarkBotFinished(Ada->LocalSlot());
    EXPECT_EQ(race.PointsOf(*race.Mine()), 0) << "it brought nothing";
}

TEST_F(OnlineResults, AreThoseOfTheLeagueThoughItsRoomHasClosedMeanwhile)
{
    for (Tests::Player* const player : Players)
        (*player)->QuickMatch();
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    Ada.HasResultsScreen = true;
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    ASSERT_TRUE(Until([&] { return Ada->LastResult() && Ada->LastResult()->Rid == Ada->RaceRid(); }));
    Rooms.Close(Ada->RoomCode());
    RunFor(0.5);
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_EQ(TextOf("res-primary-text"), "YENİDEN EŞLEŞ");
}

TEST_F(OnlineResults, LeadHomeWhenTheRoomClosesInTheBreakOfASeries)
{
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    ASSERT_NO_FATAL_FAILURE(FinishRace());
    RunFor(6);
    ASSERT_GT(Rows("res-table-rows"), 0u);
    Rooms.Close(Ada->RoomCode());
    EXPECT_TRUE(Until([] { return Scenes::Current().Name == "MainMenu"; }));
    EXPECT_TRUE(GameSession::Current().ReturnToRoomRequested) << "where they are told";
}

// A slow device, or one that caught up with the race late.
TEST_F(OnlineResults, MissNoRaceThatBeganBeforeThey)
{
    Rooms.BreakSeconds = 1;
    GatherInARoomOf(Ada);
    Ada->SetRoomPlan(TournamentPlan::Manual(std::vector{1, 2}, std::vector{2, 3}));
    ASSERT_TRUE(Until([&] { return Can->RoomPlan().has_value(); }));
    ASSERT_NO_FATAL_FAILURE(StartRace());
    const std::string first = Ada->RaceRid();
    Ada.HasResultsScreen = true;
    ASSERT_TRUE(Until([&] { return Ada->State() == NetState::PostRace; }));
    Ada.HasRaceScene = true;
    ASSERT_TRUE(Until([&] { return Can->RaceRid() != first; }));
    RunFor(1);
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_TRUE(Until([] { return Scenes::Current().Name == "Race"; }));
    EXPECT_EQ(Ada->RaceRid(), Can->RaceRid());
    EXPECT_EQ(Ada->SeriesRaceIndex(), 1) << "the first race counts once";
}

TEST_F(OnlineResults, FollowAPartyThatWentOnWhileTheyOpened)
{
    for (Tests::Player* const player : Players)
        (*player)->QuickMatch();
    ASSERT_TRUE(Until([&] { return Ada->Vote() && Can->Vote(); }));
    for (Tests::Player* const player : Players)
        (*player)->CastVote(1);
    ASSERT_NO_FATAL_FAILURE(EndRace());
    ASSERT_TRUE(Services::ServiceLocator::Get<Services::SceneFlow>().IsLoading());
    Ada->PartyCalled("can");
    EXPECT_TRUE(Until([] { return Scenes::Current().Name == "MainMenu"; }));
    EXPECT_TRUE(GameSession::Current().ReturnToRoomRequested);
}
}
}
