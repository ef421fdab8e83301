#include <chrono>
#include <thread>

#include <gtest/gtest.h>

#include "../../Core/Race/RaceScene.h"
#include "Core/Net/PredictiveStepper.h"
#include "Core/Net/RemoteInput.h"
#include "Engine/Clock.h"
#include "Services/Net/UdpRaceLink.h"
#include "TestRelay.h"

namespace Tornik::Tests
{
namespace
{
using namespace Core;
using namespace Core::Net;
using Services::Net::UdpRaceLink;

constexpr std::int32_t Humans = 4;
constexpr double Frame = 1.0 / 60;

// One player at one device: the race as the race scene runs it, without pictures.
class Client
{
public:
    Client(const SeatTicket& ticket, std::shared_ptr<const TrackProfile> track, double now)
        : Client(ticket.Slot, std::move(track))
    {
        _link = std::make_unique<UdpRaceLink>(ticket, _session, now);
        Begin(now);
    }
    // After the game was closed and started again.
    Client(const RejoinRecord& record, std::shared_ptr<const TrackProfile> track, double now)
        : Client(record.Slot, std::move(track))
    {
        _link = std::make_unique<UdpRaceLink>(record, _session, now);
        Begin(now);
    }

    void RunFrame(double now)
    {
        _link->Poll(now);
        if (_stepper->NeedsFastForward())
        {
            _link->CaughtUp = false;
            _stepper->FastForward(120);
            return;
        }
        _link->CaughtUp = _stepper->Begun() && _stepper->Behind() == 0;
        const RunnerInputFrame pressed = _fingers.Next(_race->Entrants()[0].Sim->State(), _race->Query(), 0);
        _stepper->Advance(Frame, pressed.Pack());
        const std::int32_t confirmed = _stepper->Confirmed() / 60 * 60;
        std::uint64_t checksum = 0;
        if (confirmed > _reported && _stepper->ConfirmedChecksumAt(confirmed, checksum))
            _link->SetChecksum(_reported = confirmed, checksum);
    }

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

    [[nodiscard]] bool Done() const { return _stepper->FinishedConfirmed(); }
    [[nodiscard]] const RaceSim& Race() const { return *_race; }
    [[nodiscard]] UdpRaceLink& Link() const { return *_link; }
    [[nodiscard]] const PredictiveStepper& Stepper() const { return *_stepper; }
    [[nodiscard]] const LockstepSession& Session() const { return *_session; }

private:
    Client(std::int32_t slot, std::shared_ptr<const TrackProfile> track)
        : _session(std::make_shared<LockstepSession>(Humans, slot, TestRelay::Delay)), _fingers(50 + slot)
    {
        std::vector<RaceEntrant> entrants;
        for (std::int32_t seat = 0; seat < Humans; ++seat)
            entrants.emplace_back("", std::make_shared<RunnerSim>(MovementParams{}, track),
                                  std::make_shared<RemoteInput>(_session, seat, std::make_shared<RestlessInput>(seat)),
                                  true);
        _race = std::make_unique<RaceSim>(track, std::move(entrants), 77);
    }
    void Begin(double now)
    {
        _link->Begin(now);
        _stepper = std::make_unique<PredictiveStepper>(*_session, *_race, *_link, 2, 1, 240, 6);
    }

    std::shared_ptr<LockstepSession> _session;
    std::unique_ptr<RaceSim> _race;
    std::unique_ptr<UdpRaceLink> _link;
    std::unique_ptr<PredictiveStepper> _stepper;
    RestlessInput _fingers;
    std::int32_t _reported = 0;
};

// Two rooms of four, since a room holds no more people.
class OnlineRace : public testing::TestWithParam<std::uint32_t>
{
public:
    void Join()
    {
        for (const char* race : {"race-1", "race-2"})
        {
            for (std::int32_t slot = 0; slot < Humans; ++slot)
            {
                Tickets.push_back(Relay.TicketFor(race, slot, Humans));
                Clients.push_back(std::make_unique<Client>(Tickets.back(), Track, Now));
            }
        }
        _pause = std::chrono::milliseconds(1); // finding an address takes its own time
        RunUntilAll([](const Client& client) { return client.Link().Joined(); });
        _pause = std::chrono::microseconds(30);
    }
    void RunFor(double seconds)
    {
        for (const double end = Now + seconds; Now < end; Now += Frame)
            RunFrame();
    }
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
            if (client)
                client->RunFrame(Now);
        }
        std::this_thread::sleep_for(_pause); // the sockets' threads want their turn
    }
    void ExpectOneRaceEach() const
    {
        for (std::size_t i = 0; i < Clients.size(); ++i)
        {
            EXPECT_TRUE(Clients[i]->Race().Finished());
            EXPECT_EQ(SimHash::Hex(Clients[i]->Race().Checksum()),
                      SimHash::Hex(Clients[i / Humans * Humans]->Race().Checksum()))
                << "client " << i;
        }
    }

    std::shared_ptr<const TrackProfile> Track = CatalogueCourse(0, 6);
    TestRelay Relay{{.Seed = GetParam(), .Lost = 0.1f, .Doubled = 0.05f, .Delayed = 0.2f, .MostDelay = 0.3}};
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
}

TEST_P(OnlineRace, TakesBackWhoWasAwayOrStartedAnew)
{
    Join();
    RunFor(8);
    Clients[1]->Link().DebugBlackout(3); // long enough for another socket, and so another address
    Clients[2]->Link().DebugBlackout(9); // long enough for a bot to take over
    const RejoinRecord record = Clients[5]->WayBack(Tickets[5]);
    const RaceRoom& room = RoomOf(5);
    Clients[5] = nullptr;
    RunFor(7);
    EXPECT_TRUE(room.IsDropped(1));
    Clients[5] = std::make_unique<Client>(record, Track, Now);
    RunToTheEnd();
    ExpectOneRaceEach();
    EXPECT_FALSE(RoomOf(2).IsDropped(2));
    EXPECT_FALSE(room.IsDropped(1));
}

INSTANTIATE_TEST_SUITE_P(Seeds, OnlineRace, testing::Range(1u, 4u));
}
}
