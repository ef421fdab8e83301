/*
 * Provides the fixture for tests with two players, a relay and a room server in one process. Until
 * drives them all in a fixed order, one simulated frame at a time, and the other helpers wait
 * through it. The players act only inside these calls, so a test presses buttons between them.
 */
#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "Player.h"

namespace Tornik::Tests
{
// Two people who play online on this machine, with rooms and relay.
class Online : public testing::Test
{
public:
    explicit Online(FindCourse courses = ShortCourse) : Courses(std::move(courses)) {}

    // Runs everything until the condition holds, for a minute and a half of the players' time at most.
    template <typename Condition>
    [[nodiscard]] bool Until(const Condition& condition)
    {
        // The condition is tested before each frame, so one that already holds costs no time. It
        // is not tested again once the limit is reached.
        for (const double limit = Now + 90; Now < limit; Now += Frame)
        {
            if (condition())
                return true;
            _application.RunFrame();
            Relay.Poll(Now);
            Rooms.Tick(Now);
            for (Player* player : Players)
                player->RunFrame();
            do
                std::this_thread::sleep_for(std::chrono::microseconds(50)); // the sockets' threads want their turn
            while (TestRelay::HasUnread());
        }
        return false;
    }
    // Runs for 90 seconds at most, the limit of Until; a longer time would be cut short without a
    // failure.
    void RunFor(double seconds)
    {
        (void)Until([end = Now + seconds, this] { return Now >= end; });
    }
    [[nodiscard]] bool UntilAllAre(NetState state)
    {
        return Until([&] { return std::ranges::all_of(Players, [&](Player* p) { return (*p)->State() == state; }); });
    }
    void GatherInARoomOf(Player& host)
    {
        host->CreateRoom();
        ASSERT_TRUE(Until([&] { return host->State() == NetState::Lobby; }));
        for (Player* player : Players)
            if (player != &host)
                (*player)->JoinRoom(host->RoomCode());
        // The host's roster fills first; each guest must then see itself in the lobby too.
        ASSERT_TRUE(Until([&] { return host->Roster().size() == Players.size(); }));
        ASSERT_TRUE(UntilAllAre(NetState::Lobby));
    }
    void StartRace()
    {
        for (Player* player : Players)
            (*player)->RequestReady(true);
        ASSERT_TRUE(UntilAllAre(NetState::Racing));
    }
    void ExpectOneRace() const
    {
        for (const Player* player : Players)
            EXPECT_EQ(player->Finish, Players.front()->Finish);
        // Without this, two players who never finished would agree on an empty hash.
        EXPECT_FALSE(Players.front()->Finish.empty());
    }

private:
    Application _application{{.Width = 16, .Height = 16, .OffScreen = true, .DrawnFrames = 1 << 30}};

public:
    // Order matters from here on: the players keep references to Now, Courses and Rooms, so these
    // are built before them and destroyed after them.
    double Now = 10;
    FindCourse Courses;
    TicketOffice Tickets;
    TestRelay Relay{{.Keys = Tickets.Keys(), .Referee = TestReferee::For(Courses)}};
    RoomServer Rooms{Relay, Tickets};
    Player Ada{"ada", Rooms, Courses, Now};
    Player Can{"can", Rooms, Courses, Now};
    std::vector<Player*> Players = {&Ada, &Can};
};

}
