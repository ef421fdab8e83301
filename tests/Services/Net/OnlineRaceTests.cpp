/*
 * Plays whole races between eight clients and a relay whose line loses, doubles and delays
 * datagrams, and expects everybody in a room to end with the same checksum. Join hands out the
 * tickets and waits for the seats; after that RunFrame polls the relay and then the clients at the
 * simulated time Now, which the loops advance by a sixtieth of a second. The sockets work in real
 * time on their own threads, so a frame ends with short real pauses until nothing is left unread.
 */
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "DeviceRace.h"
#include "Services/Net/UdpRaceLink.h"
#include "TestReferee.h"
#include "TicketOffice.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core;
using namespace Core::Net;
using Services::Net::UdpRaceLink;

constexpr std::int32_t Humans = 4;
constexpr double Frame = 1.0 / 60;

RaceSetup SetupOf(std::uint32_t seed)
{
    RaceSetup setup;
    setup.Humans = Humans;
    setup.Seats = Humans;
    setup.Delay = 3;
    setup.Seed = seed;
    setup.Elements = {0, 1, 2, 3};
    setup.ElementCount = Humans;
    return setup;
}

// One player at one device.
class Client
{
public:
    // The private constructor makes the session first, since the link is built with it. Begin
    // comes last, because the race is handed the finished link.
    Client(const SeatTicket& ticket, const RaceSetup& setup, double now) : Client(ticket.Slot, setup)
    {
        _link = std::make_unique<UdpRaceLink>(ticket, _session, now);
        Begin(setup, now);
    }
    // After the game was closed and started again.
    Client(const RejoinRecord& record, const RaceSetup& setup, double now) : Client(record.Slot, setup)
    {
        _link = std::make_unique<UdpRaceLink>(record, _session, now);
        Begin(setup, now);
    }

    void RunFrame(double now)
    {
        _link->Poll(now);
        // Describes the race as the previous frame left it, since this frame's step follows below.
        _link->CaughtUp = _race->CaughtUp();
        _race->Frame();
        if (const auto report = _race->TakeReport())
            _link->SetChecksum(report->Tick, report->Checksum);
    }

    // Needs a living client, because the room and the token come from its link. The trip through
    // bytes leaves just what a stored record would carry over to the next start.
    [[nodiscard]] RejoinRecord WayBack(const SeatTicket& ticket) const
    {
        RejoinRecord record;
        record.Start.ServerHost = ticket.Host;
        record.Start.ServerPort = ticket.Port;
        record.Start.Key = ticket.RoomKey;
        record.Start.RoomId = _link->RoomId();
        record.Start.PlayerCount = Humans;
        record.Slot = ticket.Slot;
        record.Rid = ticket.Rid;
        record.Token = _link->Token();
        return RejoinRecord::FromBytes(record.ToBytes()).value();
    }

    [[nodiscard]] bool Done() const { return _race->Done(); }
    [[nodiscard]] DeviceRace::Presses CountPresses() const { return _race->CountPresses(); }
    [[nodiscard]] const RaceSim& Race() const { return _race->Race(); }
    [[nodiscard]] UdpRaceLink& Link() const { return *_link; }

private:
    Client(std::int32_t slot, const RaceSetup& setup)
        : _session(std::make_shared<LockstepSession>(Humans, slot, setup.Delay))
    {
    }
    void Begin(const RaceSetup& setup, double now)
    {
        _link->Begin(now);
        auto race =
            OnlineRaceOf(_session, ShortCourse(setup.World, setup.Level), setup.Seed, setup.Elements, setup.Match());
        _race = std::make_unique<DeviceRace>(_session, std::move(race), *_link);
    }

    // Members are destroyed in reverse order, so the race goes before the link it was given.
    std::shared_ptr<LockstepSession> _session;
    std::unique_ptr<UdpRaceLink> _link;
    std::unique_ptr<DeviceRace> _race;
};

// Two rooms of four, since a room holds no more people.
class OnlineRace : public testing::TestWithParam<std::uint32_t>
{
public:
    void Join()
    {
        Relay.Poll(Now); // tickets are of its time
        for (const char* race : {"race-1", "race-2"})
        {
            for (std::int32_t slot = 0; slot < Humans; ++slot)
            {
                // Clients 0 to 3 sit in race-1 and 4 to 7 in race-2, so client 5 has slot 1 of the
                // second room.
                Tickets.push_back(Office.Issue(Relay, race, "player-" + std::to_string(slot), slot, Setup));
                Clients.push_back(std::make_unique<Client>(Tickets.back(), Setup, Now));
            }
        }
        _pause = std::chrono::milliseconds(1); // finding an address takes its own time
        RunUntilAll([](const Client& client) { return client.Link().Joined(); });
        _pause = std::chrono::microseconds(50);
    }
    void RunFor(double seconds)
    {
        for (const double end = Now + seconds; Now < end; Now += Frame)
            RunFrame();
    }
    // Gives up after 240 simulated seconds, about 14400 frames. The assertion leaves only this
    // function, so a caller goes on even after it has failed. No entry of Clients may be null
    // here, as the condition gets a reference to each.
    template <typename Condition>
    void RunUntilAll(const Condition& condition)
    {
        const double limit = Now + 240;
        while (!std::ranges::all_of(Clients, [&](const auto& client) { return condition(*client); }))
        {
            RunFrame();
            Now += Frame;
            ASSERT_LT(Now, limit) << "somebody never gets there";
        }
    }
    void RunToTheEnd()
    {
        RunUntilAll([](const Client& client) { return client.Done(); });
    }
    [[nodiscard]] const RaceRoom& RoomOf(std::size_t client) const
    {
        return Relay.Room(Clients[client]->Link().RoomId()).Room();
    }
    void RunFrame()
    {
        Relay.Poll(Now);
        for (const auto& client : Clients)
        {
            // An entry is null while its player's game is closed; the others race on without it.
            if (client)
                client->RunFrame(Now);
        }
        do
            std::this_thread::sleep_for(_pause); // the sockets' threads want their turn
        while (TestRelay::HasUnread());
    }
    void ExpectOneRaceEach() const
    {
        for (std::size_t i = 0; i < Clients.size(); ++i)
        {
            EXPECT_TRUE(Clients[i]->Race().Finished());
            // The integer division finds the first client of the same room: 6 / 4 * 4 is 4, and 3
            // / 4 * 4 is 0. The two rooms are not compared with each other.
            EXPECT_EQ(SimHash::Hex(Clients[i]->Race().Checksum()),
                      SimHash::Hex(Clients[i / Humans * Humans]->Race().Checksum()))
                << "client " << i;
        }
    }

    RaceSetup Setup = SetupOf(GetParam());
    // Declared before Relay, whose initializer asks it for the keys.
    TicketOffice Office;
    TestRelay Relay{{.Keys = Office.Keys(),
                     .Line = {.Seed = GetParam(), .Lost = 0.1f, .Doubled = 0.05f, .Delayed = 0.2f, .MostDelay = 0.3}}};
    std::vector<SeatTicket> Tickets;
    std::vector<std::unique_ptr<Client>> Clients;
    double Now = 100;

private:
    std::chrono::microseconds _pause{};
};

TEST_P(OnlineRace, IsTheSameForEveryoneOverABadConnection)
{
    Join();
    RunToTheEnd();
    ExpectOneRaceEach();
    // A third of all datagrams comes late or never, yet hardly a press: each travels eight times.
    for (const auto& client : Clients)
    {
        const DeviceRace::Presses presses = client->CountPresses();
        EXPECT_GT(presses.All, 100);
        // Fewer than a tenth may be lost: of 101 presses, 10 pass as 100 < 101, but 11 do not.
        EXPECT_LT(presses.Lost * 10, presses.All);
    }
}

TEST_P(OnlineRace, TakesBackWhoWasAwayOrStartedAnew)
{
    Join();
    RunFor(8);
    Clients[1]->Link().DebugBlackout(3); // long enough for another socket, and so another address
    Clients[2]->Link().DebugBlackout(9); // long enough for a bot to take over
    // The record and the room are both reached through the link of client 5, so they are fetched
    // before that client is destroyed.
    const RejoinRecord record = Clients[5]->WayBack(Tickets[5]);
    const RaceRoom& room = RoomOf(5);
    Clients[5] = nullptr;
    // Client 1 is heard again within these seven seconds, while the blackout of client 2 lasts two
    // more and ends during the final run.
    RunFor(7);
    EXPECT_TRUE(room.IsDropped(1));
    Clients[5] = std::make_unique<Client>(record, Setup, Now);
    RunToTheEnd();
    ExpectOneRaceEach();
    EXPECT_FALSE(RoomOf(2).IsDropped(2));
    EXPECT_FALSE(room.IsDropped(1));
}

TEST_P(OnlineRace, GoesOnForWhoHoldsABadTicket)
{
    Join();
    // The keys are the same, so the ticket is bad only in being issued for a relay other than the
    // one the client races on.
    const TestRelay another({.Keys = Office.Keys(), .Id = "another"});
    Clients[0]->Link().Renew(Office.Issue(another, "race-1", "player-0", 0, Setup));
    RunFor(22);
    EXPECT_EQ(Clients[0]->Link().Phase(), LinkPhase::Live);
}

// The end of the range is left out, so the seeds are 1, 2 and 3. Each sets both the race and the
// faults of the line.
INSTANTIATE_TEST_SUITE_P(Seeds, OnlineRace, testing::Range(1u, 4u));
}
}
