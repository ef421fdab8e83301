#include <map>
#include <utility>

#include <gmock/gmock.h>

#include "Base/Format.h"
#include "Engine/Assets.h"
#include "Engine/Math/Contrast.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/PaintPicture.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/VectorPicture.h"
#include "FakeAds.h"
#include "Kit/ScreenFixture.h"
#include "Services/GameSession.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "Trials/Shows/MadeUpRace.h"
#include "Trials/Shows/ResultsShow.h"
#include "UI/Home/HomeSetMovers.h"
#include "UI/Results/ChampionTrophyView.h"
#include "UI/Results/ClanLine.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ResultsScene.h"
#include "UI/Results/ResultsScreen.h"
#include "UI/Results/SeriesMemory.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
using Services::GameSession;

namespace
{
class ResultsTest : public ScreenTest
{
protected:
    ResultsTest()
    {
        Services::SaveService::WipeLocal();
        Services::ServiceLocator::Clear();
        Services::ServiceLocator::Register(std::make_shared<Services::SceneFlow>());
        DefineHomeSetMovers();
        Scenes::Define("Results", BuildResultsScene);
        Scenes::Define("Race", [](Scene&) {});
        Scenes::Define("MainMenu", [](Scene&) {});
    }
    ~ResultsTest() override
    {
        MadeUpRace::Forget();
        Services::ServiceLocator::Clear();
    }

    // A won race of the story, as its driver leaves it.
    static GameSession& WinLevel(std::int32_t level)
    {
        GameSession& session = GameSession::Current();
        session.Clear();
        session.SelectedLevel = {0, level, false};
        session.BeginRaceOutcome({});
        session.DebugSetResults({{.Name = "a", .Rank = 1, .IsPlayer = true, .Finished = true, .FinishTime = 60},
                                 {.Name = "b", .Rank = 2, .Finished = true, .FinishTime = 61.5f, .EntrantIndex = 1}});
        session.Last.Stars = 3;
        session.Last.PreviousStars = 0;
        session.RecordReward({}, {.Reward = {.StarCoins = 30}});
        Services::SaveService::State().SetStars(0, level, 3);
        Services::SaveService::State().RacesPlayed = 1;
        return session;
    }
    void ShowResults()
    {
        (void)Scenes::Load("Results");
        Frames(3);
    }
    [[nodiscard]] std::string TextOf(std::string_view name)
    {
        const auto* const element = Panel.Root().Find<Ui::TextElement>(name);
        return element ? element->Text() : "?";
    }
    void Tap(Vec2 at)
    {
        ScreenTest::Tap(at);
        Frames(2);
    }
    void Tap(std::string_view name) { Tap(Panel.Root().Find(name)->WorldRect().Center()); }
};

TEST_F(ResultsTest, OneTapLeadsOnToTheNextRace)
{
    const GameSession& session = WinLevel(2);
    ShowResults();
    EXPECT_EQ(TextOf("res-word"), "BİRİNCİ!");
    EXPECT_EQ(TextOf("res-primary-text"), "SIRADAKİ YARIŞ");
    Tap("res-primary"); // which isn't there yet
    EXPECT_EQ(Scenes::Current().Name, "Results");
    Seconds(5);
    auto* const coins = dynamic_cast<Ui::Label*>(Panel.Root().FindClass("rc-coin__num"));
    ASSERT_TRUE(coins);
    EXPECT_EQ(coins->Text(), "+30");
    Tap("res-primary");
    Frames(5);
    EXPECT_EQ(Scenes::Current().Name, "Race");
    EXPECT_EQ(session.SelectedLevel.LevelIndex, 3);
}

TEST_F(ResultsTest, ATapBringsEverythingInAtOnce)
{
    WinLevel(1);
    Services::SaveService::State().RacesPlayed = 9;
    ShowResults();
    Frames(10);
    Tap({700, 700});
    for (const char* const name : {"rc-stamp--in", "rc-card--in", "rc-row--in", "rc-ticket--in", "res-btn--in"})
        EXPECT_TRUE(Panel.Root().FindClass(name)) << name;
    EXPECT_EQ(dynamic_cast<Ui::Label&>(*Panel.Root().FindClass("rc-coin__num")).Text(), "+30");
    EXPECT_EQ(TextOf("res-primary-text"), "HARİTA");
    Tap("res-second"); // the finger that skipped the show, still at it
    Frames(30);
    EXPECT_EQ(Scenes::Current().Name, "Results");
    Tap("res-second"); // the same course again
    Frames(5);
    EXPECT_EQ(Scenes::Current().Name, "Race");
    EXPECT_EQ(GameSession::Current().SelectedLevel.LevelIndex, 1);
}

TEST_F(ResultsTest, CoinsFlyInFrontOfTheList)
{
    WinLevel(1);
    ShowResults();
    Frames(234);
    const Ui::Element* const coin = Panel.Root().FindClass("rc-fly");
    ASSERT_TRUE(coin);
    const auto& layers = Panel.Root().Find("res")->Children(); // the later ones are drawn over the others
    const auto layerOf = [&layers](const Ui::Element* element)
    { return std::ranges::find_if(layers, [element](const auto& layer) { return layer.get() == element; }); };
    EXPECT_GT(layerOf(coin->Parent()), layerOf(Panel.Root().Find("res-col")));
}

TEST_F(ResultsTest, AMouseFlingsTheCupAsFarAsAFinger)
{
    const auto fling = [this](int movesPerFrame)
    {
        auto& cup = Scenes::Current().Add("Cup").Add<ChampionTrophyView>();
        cup.BeginDrag();
        for (int i = 0; i < 6 * movesPerFrame; ++i)
        {
            cup.DragBy(10.0f / static_cast<float>(movesPerFrame));
            if ((i + 1) % movesPerFrame == 0)
                Frames(1);
        }
        cup.EndDrag();
        const Quaternion released = cup.Owner().Child(0).LocalRotation();
        Frames(30);
        return Angle(released, cup.Owner().Child(0).LocalRotation());
    };
    const float byFinger = fling(1);
    EXPECT_GT(byFinger, 50);
    EXPECT_NEAR(fling(8), byFinger, 1);
}

TEST_F(ResultsTest, LeadsToTheCharacterThatTheLastLevelOfAWorldOpens)
{
    auto& state = Services::SaveService::State();
    for (const bool isLast : {false, true})
    {
        const GameSession& session = WinLevel(4);
        for (std::int32_t level = 1; level <= 9; ++level)
            state.SetStars(0, level, 1);
        if (isLast)
            state.SetStars(0, 10, 1);
        ShowResults();
        Frames(10);
        Tap({700, 700});
        ASSERT_EQ(Panel.Root().Find("res-character") != nullptr, isLast);
        if (!isLast)
            continue;
        Seconds(1);
        Tap("res-character");
        Frames(5);
        EXPECT_EQ(Scenes::Current().Name, "MainMenu");
        EXPECT_EQ(session.RoomRequested, Core::Element::Ice);
    }
}

TEST_F(ResultsTest, ALeagueRacePaysTwiceForAnAdThatWasWatched)
{
    const auto ads = std::make_shared<FakeAds>();
    Services::ServiceLocator::Register<Services::IAdsService>(ads);
    Services::SaveService::State().AdConsentAnswer = 1;
    ASSERT_TRUE(ResultsShow::Prepare("results 3 1 4"));
    GameSession& session = GameSession::Current();
    session.Last.Gains.Progress = {};
    session.RecordReward({.Rank = 1, .Finished = true, .IsRated = true, .Rid = "race"}, {.Reward = {.RankCoins = 25}});
    ShowResults();
    Seconds(6);
    const auto coins = [this] { return dynamic_cast<Ui::Label&>(*Panel.Root().FindClass("rc-coin__num")).Text(); };
    ads->Outcome = Services::AdOutcome::Skipped;
    Tap("res-double");
    EXPECT_EQ(ads->Reference, "race");
    EXPECT_EQ(coins(), "+25") << "it was skipped";
    ads->Outcome = Services::AdOutcome::Paid;
    Tap("res-double");
    EXPECT_EQ(coins(), "+75") << "what was paid, not what was offered";
    EXPECT_FALSE(Panel.Root().Find("res-double"));
}

// Every kind of results, with few and many runners, in both languages and the narrowest window.
TEST_F(ResultsTest, NothingSticksOutOfItsPlace)
{
    struct Case
    {
        const char* Command;
        const char* Primary;
    };
    for (const L::Language language : {L::Language::Turkish, L::Language::English})
        for (const Case& c : {Case{"results 0 8 8", "SIRADAKİ YARIŞ"},
                              {"results 1 1 1", "TEKRAR"},
                              {"results 2 2 2", "TEKRAR DENE"},
                              {"results 3 2 4", "YENİDEN EŞLEŞ"},
                              {"results 3 1 8", "YENİDEN EŞLEŞ"},
                              {"results 4 3 4", "ODAYA DÖN"},
                              {"results 5 4 8", "SONRAKİ YARIŞ"},
                              {"results 6 1 3", "KUPA TÖRENİ"},
                              {"results 7 1 8", "ODAYA DÖN"},
                              {"results 7 2 4", "ODAYA DÖN"},
                              {"results 8 1 4", "DEVAM"},
                              {"results 9 3 8", "TEKRAR KOŞ"}})
        {
            L::Override(language);
            SCOPED_TRACE(Format("{0} {1}", c.Command, L::T(c.Primary)));
            ASSERT_TRUE(ResultsShow::Prepare(c.Command));
            ShowResults();
            ResultsShow::Open(*Scenes::Current().GetAll<ResultsScreen>().front(), c.Command);
            Seconds(9.5);
            EXPECT_EQ(TextOf("res-primary-text"), L::T(c.Primary));
            const Ui::Element& root = Panel.Root();
            const auto placeOf = [&](const char* name) { return root.Find(name)->WorldRect(); };
            const Rect rows = placeOf("res-rows");
            for (const Ui::Element* const row : Panel.Root().Find("res-rows")->All("rc-row"))
            {
                const Rect place = row->WorldRect();
                EXPECT_GE(place.Height, 56);
                EXPECT_LE(place.Bottom(), rows.Bottom() + 1);
                EXPECT_LE(row->Child(row->Count() - 1)->WorldRect().Right(), place.Right());
            }
            EXPECT_LE(placeOf("res-panel").Bottom(), placeOf("res-ticket").Y);
            EXPECT_LE(placeOf("res-ticket").Bottom(), placeOf("res-primary").Y);
            for (const Ui::Element* const part : Panel.Root().Find("res-parts")->All("rc-part"))
                EXPECT_LE(part->WorldRect().Right(), placeOf("res-parts").Right() + 1);
            EXPECT_LE(placeOf("res-word").Right(), placeOf("res-col").X);
            EXPECT_LT(placeOf("res-primary-text").Right(), placeOf("res-primary").Right());
            for (const Ui::Element* const tag : Panel.Root().All("rc-tag"))
                EXPECT_GE(tag->WorldRect().Y, placeOf("res-plate").Bottom());
            EXPECT_TRUE(root.Find("res-trophy")->HasClass("hidden") ||
                        !placeOf("res-trophy").Overlaps(placeOf("res-plate")));
        }
    L::Override(L::Language::Auto);
}

TEST_F(ResultsTest, NamesOnThePodiumKeepCalm)
{
    for (const auto& [width, race] : {std::pair{1920, "results 3 4 4 0 clan"},
                                      {2400, "results 5 4 4 0"}}) // where they lose their points when two come close
    {
        Panel.Resize(width, 1080);
        ASSERT_TRUE(ResultsShow::Prepare(race));
        ShowResults();
        std::map<const Ui::Element*, Vec2> before;
        for (int frame = 0; frame < 9 * 60; ++frame)
        {
            Frames(1);
            for (const Ui::Element* const tag : Panel.Root().All("rc-tag--in"))
            {
                const Vec2 place{tag->WorldRect().X, tag->WorldRect().Y};
                const auto [from, isNew] = before.try_emplace(tag, place);
                EXPECT_LT(Length(place - std::exchange(from->second, place)), 12) << race << ": " << frame;
            }
        }
        EXPECT_EQ(before.size(), 4u);
    }
}

TEST_F(ResultsTest, ATapWhileSomebodyFallsThrowsNoNameUp)
{
    for (const int tapAt : {70, 130}) // the third falls, and the winner
    {
        Panel.Resize(1440, 1080);
        ASSERT_TRUE(ResultsShow::Prepare("results 2 4 4 0 clan"));
        ShowResults();
        Frames(tapAt);
        Tap({400, 500});
        const auto tags = Panel.Root().All("rc-tag--in");
        ASSERT_EQ(tags.size(), 4u);
        std::vector<float> heights;
        for (const Ui::Element* const tag : tags)
            heights.push_back(tag->WorldRect().Y);
        Seconds(2);
        for (std::size_t i = 0; i < tags.size(); ++i)
            EXPECT_NEAR(heights[i], tags[i]->WorldRect().Y, 60) << tapAt << ": " << i;
    }
}

TEST_F(ResultsTest, WhoHasWonEverythingInASeriesReadsAllOfIt)
{
    L::Override(L::Language::Turkish);
    for (const std::string order : {"0123", "01234567"})
    {
        SCOPED_TRACE(order);
        MadeUpRace race{.Kind = Core::Results::ResultsMode::TournamentFinal, .Level = {2, 1, true}};
        race.Runners = {{.Name = "Yıldırım Can", .Me = true, .Time = 64.22f, .Hits = 12}};
        while (race.Runners.size() < order.size())
            race.Runners.push_back({.Name = "Gölgeli Cano", .Time = race.Runners.back().Time + 1});
        race.Earlier = {order, order};
        race.SeriesRaces = 3;
        race.Remember();
        ShowResults();
        Scenes::Current().GetAll<ResultsScreen>().front()->OpenCeremony();
        Seconds(9.5);
        Ui::Element& row = *Panel.Root().Find("res-rows")->Child(0);
        std::vector<std::string> chips;
        for (const auto* const chip : row.All<Ui::Label>("rc-chip"))
        {
            chips.push_back(chip->Text());
            EXPECT_GE(chip->WorldRect().Y, row.WorldRect().Y);
            EXPECT_LE(chip->WorldRect().Bottom(), row.WorldRect().Bottom());
        }
        EXPECT_THAT(chips, testing::ElementsAre("SEN", "3 BİRİNCİLİK", "EN ÇOK VURAN · 36", "EN HIZLI · 64,22 sn"));
        EXPECT_LE(Panel.Root().Find("res-panel")->WorldRect().Bottom(), Panel.Root().Find("res-ticket")->WorldRect().Y);
    }
    L::Override(L::Language::Auto);
}

// The place in the cup comes later than the race's own points.
TEST_F(ResultsTest, ACupRaceSaysWhatItBroughtBeforeItsPlaceIsKnown)
{
    ASSERT_TRUE(ResultsShow::Prepare("results 9 3 8"));
    ShowResults();
    Seconds(5);
    auto& points = dynamic_cast<Ui::Label&>(*Panel.Root().FindClass("rc-texts--last")->FindClass("rc-text"));
    EXPECT_EQ(points.Text(), "+6 kupa puanı");
    EXPECT_TRUE(points.IsShown());
    EXPECT_GT(points.WorldRect().Width, 100);
}

TEST_F(ResultsTest, TheSeriesTableCountsUpAndSortsItself)
{
    ASSERT_TRUE(ResultsShow::Prepare("results 5 1 4"));
    ShowResults();
    Seconds(5);
    Tap("res-primary");
    const auto* const series = Scenes::Current().GetAll<ResultsScreen>().front()->Race().Series();
    const std::string leader = series->Ranked().front().Name;
    const auto namesAndPoints = [this]
    {
        std::map<float, std::string> rows; // from above
        for (const Ui::Element* const row : Panel.Root().Find("res-table-rows")->All("rc-row"))
            rows[row->WorldRect().Y] = dynamic_cast<Ui::Label&>(*row->FindClass("rc-name")).Text() + " " +
                                       dynamic_cast<Ui::Label&>(*row->FindClass("rc-total")).Text();
        return rows;
    };
    Frames(3);
    EXPECT_FALSE(namesAndPoints().begin()->second.starts_with(leader)) << "as before the race";
    Seconds(4);
    EXPECT_EQ(namesAndPoints().begin()->second, leader + " " + std::to_string(series->Ranked().front().Points));
}

// Also for who sees no colours: on the ticket, whose yellow is a won star's.
TEST(ResultsStars, WonAndMissingOnesDifferInBrightness)
{
    const auto brightnessOf = [](const std::string& icon)
    {
        const Ui::VectorPicture drawing = Ui::ReadVectorPicture(Assets::ReadText(icon), icon);
        const Color32 middle = Ui::PaintPicture(56, 56,
                                                [&](Ui::Painter& painter) {
                                                    drawing.Paint(painter, {56, 56});
                                                })
                                   .At(28, 34);
        const Color star{middle.R / 255.0f, middle.G / 255.0f, middle.B / 255.0f, 1};
        return Luminance(Lerp(Color::FromHex(0xFFE48A), star, middle.A / 255.0f));
    };
    EXPECT_GT(Contrast(brightnessOf("ui/icons/star.svg"), brightnessOf("ui/icons/star-off.svg")), 2);
}

TEST(ClanLine, NamesWhoseItIs)
{
    for (const auto& [name, whose] : {std::pair{"Kartal", "Kartal'ın"},
                                      {"Deniz", "Deniz'in"},
                                      {"Kurt", "Kurt'un"},
                                      {"Gök", "Gök'ün"},
                                      {"Efe", "Efe'nin"},
                                      {"ŞAHİN", "ŞAHİN'in"},
                                      {"Kartallar 34", "Kartallar 34"},
                                      {"", ""}})
        EXPECT_EQ(ClanLine::Genitive(name), whose);
}

TEST(ShowClock, FiresEachCueOnceAndInOrder)
{
    ShowClock show;
    std::string log;
    const auto cue = [&](float at, char name) { show.Cue(at, [&log, name] { log += name; }); };
    cue(2, 'c');
    cue(1, 'a');
    cue(1, 'b');
    cue(4.05f, 'd');
    cue(5, 'e');
    show.SkipTo(9, 100);
    EXPECT_EQ(log, "") << "it hasn't begun";
    show.Begin(100.1, 6);
    show.Tick(101.2);
    EXPECT_EQ(log, "ab");
    show.SkipTo(4.05f, 101.3);
    EXPECT_EQ(log, "abcd");
    show.SkipTo(3, 101.4);
    show.Tick(101.5);
    EXPECT_EQ(log, "abcd");
    EXPECT_FALSE(show.Rested());
    show.Tick(102.5);
    EXPECT_TRUE(show.Rested());
}

TEST(SeriesMemory, ForgetsTheSeriesBefore)
{
    const std::map<std::string, std::int32_t> entrants = {{"a", 0}, {"b", 1}};
    const auto race = [&](const char* room, std::int32_t played, float a, float b, std::int32_t hits)
    {
        std::vector<Core::Modes::RaceOutcome> outcomes(2);
        std::vector<GameSession::ResultRow> rows(2);
        outcomes[0].Id = "a";
        outcomes[1].Id = "b";
        outcomes[0].Finished = true;
        outcomes[1].Finished = b > 0;
        rows[0].FinishTime = a;
        rows[1].FinishTime = b;
        rows[0].HitsDealt = hits;
        rows[1].EntrantIndex = 1;
        SeriesMemory::Record(room, Core::Modes::TournamentPlan::Single(0, 2), played, outcomes, rows, entrants);
    };
    race("first", 1, 60, 59, 2);
    race("first", 2, 58, 0, 1);
    EXPECT_EQ(SeriesMemory::Fastest()->Id, "a");
    EXPECT_EQ(SeriesMemory::Fastest()->Seconds, 58);
    EXPECT_EQ(SeriesMemory::MostHits()->Count, 3);
    race("second", 3, 70, 69, 0); // joined late
    EXPECT_EQ(SeriesMemory::Fastest()->Seconds, 69);
    EXPECT_FALSE(SeriesMemory::MostHits());
    race("second", 1, 80, 81, 0); // the next one in the same room
    EXPECT_EQ(SeriesMemory::Fastest()->Seconds, 80);
}
}
}
