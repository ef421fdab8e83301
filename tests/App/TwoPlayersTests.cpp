#include <chrono>
#include <cstdlib>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>
#include <thread>

#include "Backend/OnlineWorld.h"
#include "Backend/Program.h"
#include "Base/Json.h"
#include "Core/Meta/Save/SaveEnvelope.h"
#include "Engine/Device/Device.h"
#include "Race/StoryCourse.h"
#include "Services/Backend/SessionToken.h"

namespace Tornik::Tests
{
namespace
{
class TwoPlayers : public testing::Test
{
protected:
    TwoPlayers()
    {
        Device::KeepFilesIn(_own.Path);
        World.Rooms.FillSeconds = 40;
    }
    // Two programs draw and race at once. A machine that has other things to do needs the time that it says.
    [[nodiscard]] static int PaceFor(int most)
    {
        double load = 0;
        const bool isKnown = getloadavg(&load, 1) == 1;
        return isKnown && load > std::thread::hardware_concurrency() / 2.0 ? 1 : most;
    }
    [[nodiscard]] std::vector<std::string> Trial(const std::string& words) const { return Command("online " + words); }
    [[nodiscard]] std::vector<std::string> Command(const std::string& words) const
    {
        return {"--unattended", "3600", "--width",    "64",
                "--height",     "36",   "--autotest", words + " pilot pace " + std::to_string(Pace)};
    }
    // Gives up before ctest would: then one learns where the programs were.
    void Run(
        Program& ada, Program& can, const std::function<bool()>& until = [] { return false; })
    {
        while ((ada.IsRunning() || can.IsRunning()) && Seconds() * Pace < 840 && !until())
        {
            World.Tick(Seconds() * Pace);
            std::this_thread::sleep_for(std::chrono::microseconds(500));
        }
    }
    [[nodiscard]] static std::string Account(const Program& program, std::string_view field)
    {
        return Json::Document(program.Read("platform-account.json")).Root().Find(field).AsText().value_or("");
    }
    [[nodiscard]] static Core::Meta::MetaState SaveOf(const Program& program)
    {
        Core::Meta::SaveEnvelope envelope;
        FromJson(program.Read("save.json"), envelope);
        Core::Meta::MetaState state;
        FromJson(envelope.Data, state);
        return state;
    }
    // What the backend has in its books of the player.
    [[nodiscard]] PayOffice::Player& BooksOf(const Program& program)
    {
        return World.Pay.Of(Services::Backend::SessionToken::Read(Account(program, "Token"), "").UserId);
    }
    [[nodiscard]] bool HasWhatWasPaid(const Program& program)
    {
        if (Account(program, "Token").empty()) // it signs in anew
            return false;
        const Core::Meta::MetaState save = SaveOf(program);
        const Bank& books = BooksOf(program).Money;
        const bool isAllBooked =
            std::ranges::all_of(books.Races, [](const auto& race) { return race.second.IsBooked; });
        return isAllBooked && save.PendingClaims.empty() && save.PendingLeagues.empty() &&
               save.Coins == books.Wallet.Coins && save.Crowns == books.Wallet.Crowns;
    }

private:
    [[nodiscard]] double Seconds() const
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - _begun).count();
    }

    const TemporaryFolder _own;

protected:
    OnlineWorld World{StoryCourse};
    int Pace = PaceFor(4); // seconds that pass in one

private:
    const std::chrono::steady_clock::time_point _begun = std::chrono::steady_clock::now();
};

TEST_F(TwoPlayers, MeetVoteRaceAndRaceAgainAsFriends)
{
    Program ada(World.Backend.Settings(), Trial("2 friends"));
    Program can(World.Backend.Settings(), Trial("2 friends"));
    Run(ada, can);
    for (Program* program : {&ada, &can})
    {
        EXPECT_EQ(program->Status(), 0);
        EXPECT_THAT(program->LineWith("OnlineTrial: "),
                    testing::ContainsRegex("OnlineTrial: 2 races, [0-9]+ runners in the last, 1 friends seen"));
    }
    for (const char* const race : {"race-1", "race-2"})
    {
        const auto* const relayed = World.Relay.RoomOf(race);
        ASSERT_NE(relayed, nullptr) << race;
        EXPECT_EQ(relayed->Room().Players(), 2);
        EXPECT_TRUE(relayed->Referee->Finished());
        EXPECT_EQ(relayed->Room().DesyncMask(), 0) << "they didn't see the same race";
    }

    for (Program* program : {&ada, &can})
    {
        const Core::Meta::MetaState save = SaveOf(*program);
        EXPECT_TRUE(BooksOf(*program).Money.Races["race-1"].IsBooked);
        EXPECT_EQ(BooksOf(*program).Money.Races.size(), 1U) << "friends race for nothing";
        EXPECT_TRUE(HasWhatWasPaid(*program)) << save.Coins << " coins, not " << BooksOf(*program).Money.Wallet.Coins;
        EXPECT_EQ(save.Rating, BooksOf(*program).League.Rating);
        EXPECT_EQ(save.LeagueStars, BooksOf(*program).League.LeagueStars);
    }

    // What the makers of the game get to see of it says nothing of who they are.
    EXPECT_THAT(World.Reports, testing::HasSubstr(R"("yaris","Racing tick )"));
    std::vector<std::string> secrets = World.Office.Nicks();
    for (const Program* program : {&ada, &can})
        for (const char* const secret : {"DeviceId", "Token", "Refresh"})
            secrets.push_back(Account(*program, secret));
    for (const std::string& secret : secrets)
    {
        EXPECT_FALSE(secret.empty());
        EXPECT_EQ(World.Reports.find(secret), std::string::npos) << secret;
    }
}

TEST_F(TwoPlayers, AreCrownedOnceWhenTheWeekOfTheCupIsOverWhateverAnswersAreLost)
{
    World.Pay.FirstStars = 6;
    int answers = 0;
    World.Backend.Befalls = [&answers](const TestBackend::Request& request)
    {
        const bool isMoney = request.Path.ends_with("league_get") || request.Path.ends_with("reward_claim");
        const int turn = isMoney ? ++answers % 4 : -1;
        return TestBackend::Mishap{
            .ComesTwice = turn == 0, .IsAnswerLost = turn == 1 || turn == 2, .LateSeconds = turn == 3 ? 3.0 : 0.0};
    };
    Program ada(World.Backend.Settings(), Command("cup"));
    Program can(World.Backend.Settings(), Command("cup"));
    Run(ada, can,
        [&]
        {
            return World.Pay.Players.size() == 2 && std::ranges::all_of(World.Pay.Players, [](const auto& player)
                                                                        { return !player.second.Money.Races.empty(); });
        });
    ada.End();
    can.End();
    World.Backend.ClockOffMs += 7 * Dates::DayMs;
    ada.Start();
    can.Start();
    const auto isCrowned = [this](const Program& program)
    { return SaveOf(program).Crowns > 0 && HasWhatWasPaid(program); };
    Run(ada, can, [&] { return isCrowned(ada) && isCrowned(can); });
    EXPECT_EQ(SaveOf(ada).Crowns + SaveOf(can).Crowns, 75) << "for the first and the second of two";

    // Another device of the same player.
    const std::int64_t crowns = SaveOf(ada).Crowns;
    ada.End();
    can.End();
    can.Put("platform-account.json", ada.Read("platform-account.json"));
    for (const char* const file : {"save.json", "save.json.last", "cloud-sync.json"})
        can.Remove(file);
    can.Start();
    bool hasAll = false;
    Run(can, can, [&] { return hasAll = can.Has("save.json") && isCrowned(can); });
    EXPECT_TRUE(hasAll) << SaveOf(can).Coins << " coins, not " << BooksOf(can).Money.Wallet.Coins;
    EXPECT_EQ(SaveOf(can).Crowns, crowns);
}

TEST_F(TwoPlayers, MeetInARoomByItsCodeAndGoOnAfterTheRace)
{
    Program ada(World.Backend.Settings(), Command("host ready 1 again"));
    Run(ada, ada, [&ada] { return !ada.LineWith("Online autotest: oda ").empty(); });
    Program can(World.Backend.Settings(), Command("join " + ada.Read("online-code.txt") + " ready again"));
    Run(ada, can, [this] { return World.Relay.RoomOf("race-2") != nullptr; });
    const auto* const first = World.Relay.RoomOf("race-1");
    ASSERT_NE(first, nullptr);
    EXPECT_EQ(first->Room().Players(), 2);
    EXPECT_TRUE(first->Referee->Finished());
    EXPECT_NE(World.Relay.RoomOf("race-2"), nullptr);
}

TEST_F(TwoPlayers, BecomeFriendsAreCalledAndPlayASeriesToItsEnd)
{
    Program can(World.Backend.Settings(), Command("accept uid ready again after"));
    Run(can, can, [&can] { return can.Has("online-uid.txt"); });
    const std::string id = can.Read("online-uid.txt");
    Program ada(World.Backend.Settings(), Command("host ready 0 series 2 befriend " + id + " invite " + id + " again"));
    const auto areBack = [&] { return !can.LineWith("odaya donuldu").empty(); };
    Run(ada, can, areBack);
    EXPECT_TRUE(areBack()) << "from the ceremony";
    for (const char* const race : {"race-1", "race-2"})
    {
        const auto* const relayed = World.Relay.RoomOf(race);
        ASSERT_NE(relayed, nullptr) << race;
        EXPECT_EQ(relayed->Room().Players(), 2);
        EXPECT_TRUE(relayed->Referee->Finished());
    }
}

TEST_F(TwoPlayers, FindEachOtherByNameAndCodeMeetForgetAndBlock)
{
    Program ada(World.Backend.Settings(), Trial("1 people founds"));
    Program can(World.Backend.Settings(), Trial("1 people"));
    Run(ada, can);
    for (Program* program : {&ada, &can})
        EXPECT_THAT(program->LineWith("OnlineTrial: "), testing::HasSubstr("6 with a friend"));
}

TEST_F(TwoPlayers, FoundAClanTalkMeetInItsRoomOpenItsChestAndLeaveOverABadLine)
{
    World.Office.WeekMs = 60'000;
    World.Office.ChestLevels = {10, 20, 40, 80, 160};
    std::mt19937 random; // a rhythm could hit the same one of the programs' regular calls each time
    World.Backend.Befalls = [&random](const TestBackend::Request& request) {
        return TestBackend::Mishap{.IsAnswerLost =
                                       request.Path.find("/clan_") != std::string::npos && random() % 5 == 0};
    };
    Program ada(World.Backend.Settings(), Trial("1 clan founds"));
    Program can(World.Backend.Settings(), Trial("1 clan"));
    Run(ada, can);
    for (Program* program : {&ada, &can})
        EXPECT_THAT(program->LineWith("OnlineTrial: "), testing::HasSubstr("4 things done in a clan"));
}

TEST_F(TwoPlayers, ComeBackIntoARaceAfterTheProgramWasTakenAway)
{
    Pace = PaceFor(2);
    Program ada(World.Backend.Settings(), Trial("1"));
    Program can(World.Backend.Settings(), Trial("1"));
    Run(ada, can,
        [&] // in the middle of the race, by the relay's steps: whoever has to catch up tells nothing of theirs
        {
            const auto* const race = World.Relay.RoomOf("race-1");
            return race && race->Room().Tick() > 600 && can.Has("rejoin.bin");
        });
    can.End();
    can.Start();
    Run(ada, can);
    for (Program* program : {&ada, &can})
        EXPECT_THAT(program->LineWith("OnlineTrial: "), testing::HasSubstr("1 races, 4 runners"));
    EXPECT_EQ(World.Relay.RoomOf("race-2"), nullptr) << "it was the same race";
    const auto* const relayed = World.Relay.RoomOf("race-1");
    ASSERT_NE(relayed, nullptr);
    EXPECT_EQ(relayed->Room().Players(), 2);
    EXPECT_EQ(relayed->Room().DesyncMask(), 0);
}
}
}
