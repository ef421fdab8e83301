/*
 * Follows two friends from one league race towards the next and checks who waits for whom, and for
 * how long. RaceTogether brings them through a first race and leaves Can waiting for Ada; the
 * tests then let her host again, leave or restart, and watch Can's state and room code. Other
 * tests start from a shared lobby or a running race instead.
 */
#include <gtest/gtest.h>

#include "Players.h"

namespace Tornik::Tests
{
namespace
{
using Core::Modes::LobbyMode;

// Two friends who have raced in the league together. Ada has led them there.
class Party : public Online
{
protected:
    void RaceTogether()
    {
        GatherInARoomOf(Ada);
        ASSERT_EQ(Ada->HostPartyLeague(), 1);
        ASSERT_TRUE(UntilAllAre(NetState::Racing));
        ASSERT_TRUE(UntilAllAre(NetState::PostRace));
        for (Player* const player : Players)
            (*player)->ApplyPending(); // as the results do
        // Kept before anybody moves on, so that a different code later proves a new room.
        First = Can->RoomCode();
        ASSERT_TRUE(Can->AwaitLeader());
    }
    std::string First; // the room of that race
};

TEST_F(Party, AGuestWaitsForTheLeader)
{
    // An assertion that fails in a helper ends only the helper; this wrapper ends the test as
    // well.
    ASSERT_NO_FATAL_FAILURE(RaceTogether());
    EXPECT_EQ(Can->AwaitedLeader()->Id, "ada");
    EXPECT_EQ(Can->InLobby().size(), 2u) << "their rivals have gone their own ways";
    EXPECT_TRUE(Can->LobbyBots().empty());
    RunFor(15); // the leader reads the results
    EXPECT_EQ(Ada->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return Can->State() == NetState::Lobby && Can->RoomCode() != First; }));
    EXPECT_EQ(Ada->RoomCode(), Can->RoomCode());
    EXPECT_FALSE(Can->RematchWaiting());
    EXPECT_TRUE(UntilAllAre(NetState::Racing));
}

TEST_F(Party, ItsSearchIsTimedWhateverTheOldRoomStillSays)
{
    GatherInARoomOf(Ada);
    Can->RequestReady(true);
    RunFor(0.15); // the room's word of it is on its way
    ASSERT_EQ(Ada->HostPartyLeague(), 1);
    ASSERT_TRUE(Until([&] { return Ada->Mode() == LobbyMode::Public && !Ada->IsEntering(); }));
    RunFor(1);
    // One second has been run since she entered, and the tolerance admits 0.9 to 1.5, which leaves
    // some time for entering.
    EXPECT_NEAR(Ada->SearchSeconds(), 1.2f, 0.3f);
}

TEST_F(Party, TwoPressesOfAnImpatientLeaderAreOne)
{
    GatherInARoomOf(Ada);
    ASSERT_NO_FATAL_FAILURE(StartRace());
    Ada->LeaveRace(false);
    Ada->HostPartyLeague();
    Ada->HostPartyLeague();
    ASSERT_TRUE(Until([&] { return Ada->RematchWaiting(); }));
    RunFor(1);
    EXPECT_EQ(Ada->State(), NetState::PostRace) << "their friend still races";
    // Can has to finish the race first, so this may take many simulated seconds.
    EXPECT_TRUE(Until([&] { return Can->Mode() == LobbyMode::Public && Can->RoomCode() == Ada->RoomCode(); }));
}

TEST_F(Party, AGuestSearchesAloneOnceTheLeaderHasGoneHome)
{
    ASSERT_NO_FATAL_FAILURE(RaceTogether());
    RunFor(3);
    Ada->Leave();
    ASSERT_TRUE(
        Until([&] { return Can->State() == NetState::Lobby && Can->RoomCode() != First && !Can->RoomCode().empty(); }));
    EXPECT_FALSE(Can->RematchWaiting());
}

TEST_F(Party, AGuestSearchesAloneOnceTheLeadersProgramHasEnded)
{
    ASSERT_NO_FATAL_FAILURE(RaceTogether());
    // The dot restarts the whole device; an arrow would reach its NetService.
    Ada.Restart();
    RunFor(15);
    EXPECT_TRUE(Can->AwaitedLeader()) << "who may be back";
    ASSERT_TRUE(
        Until([&] { return Can->State() == NetState::Lobby && Can->RoomCode() != First && !Can->RoomCode().empty(); }));
    EXPECT_FALSE(Can->RematchWaiting());
}

TEST_F(Party, IsGoneWithItsRoom)
{
    GatherInARoomOf(Ada);
    ASSERT_EQ(Ada->HostPartyLeague(), 1);
    ASSERT_TRUE(UntilAllAre(NetState::Racing));
    RunFor(3);
    EXPECT_EQ(Ada->PartyMatesInRoom(), 1);
    // Ends the race from the server's side, with neither player leaving.
    Rooms.Close(Ada->RoomCode());
    ASSERT_TRUE(UntilAllAre(NetState::PostRace));
    EXPECT_EQ(Ada->PartyMatesInRoom(), 0) << "nobody is there to be led into another race";
    EXPECT_FALSE(Can->AwaitLeader());
}
}
}
