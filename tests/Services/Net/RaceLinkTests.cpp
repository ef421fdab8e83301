/*
 * Checks when a race link gives up its seat, once against a scripted relay and once against
 * silence. The fixture's socket counts the link's questions, and Refuse answers the last asker.
 * Time is simulated and moves only with the polls, so a test decides whether the link may ask
 * again.
 */
#include <array>
#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <mutex>
#include <thread>

#include "Engine/Net/UdpSocket.h"
#include "Services/Net/UdpRaceLink.h"

namespace Tornik::Services::Net
{
namespace
{
using namespace Core::Net;
using RaceProtocol::RejectReason;

// A relay that hears questions for a seat and answers only what the test says.
class RaceLinkTest : public testing::Test
{
protected:
    RaceLinkTest()
    {
        RejoinRecord record;
        record.Start.PlayerCount = 2;
        record.Start.RoomId = 7;
        record.Start.ServerHost = "127.0.0.1";
        record.Start.ServerPort = _socket.Port();
        Link.emplace(record, std::make_shared<LockstepSession>(2, 0, 3), _now);
        Link->Begin(_now);
    }

    void WaitForQuestion()
    {
        const int before = Questions();
        ASSERT_TRUE(Until([&] { return Questions() > before; }, 1.0 / 60));
    }
    // Needs an earlier question, which tells where to send the answer. The clock stands still
    // meanwhile, so no time passes for the link between refusals. The spaces around the number
    // keep a count of 1 from matching 10.
    void Refuse(RejectReason reason)
    {
        const std::array packet = {static_cast<std::uint8_t>(RaceMsg::Reject), static_cast<std::uint8_t>(reason)};
        _socket.Send(packet, _asker);
        const std::string heard = " red " + std::to_string(++_refusals) + " ";
        ASSERT_TRUE(Until([&] { return Link->Summary().find(heard) != std::string::npos; }, 0));
    }

    std::optional<UdpRaceLink> Link;

private:
    int Questions()
    {
        const std::lock_guard lock(_mutex);
        return _questions;
    }
    // Allows 20000 polls of at least a real millisecond each; with a step of a sixtieth, that is
    // about 333 simulated seconds.
    bool Until(const std::function<bool()>& isTrue, double step)
    {
        for (int i = 0; i < 20'000 && !isTrue(); ++i)
        {
            Link->Poll(_now += step);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isTrue();
    }

    std::mutex _mutex;
    int _questions = 0;
    Endpoint _asker;
    double _now = 10;
    int _refusals = 0;
    // Declared last, so that it is destroyed first, while the mutex and the counters that its
    // callback uses still exist.
    UdpSocket _socket{UdpSocket::Family::V4,
                      "TestRelay",
                      {.Received = [this](std::span<const std::uint8_t> packet, const Endpoint& from)
                       {
                           const std::lock_guard lock(_mutex);
                           _asker = from;
                           _questions += packet[0] == static_cast<std::uint8_t>(RaceMsg::Rejoin);
                       }}};
};

// Anybody can write the two bytes that refuse a seat.
TEST_F(RaceLinkTest, AsksOnceMoreBeforeItBelievesThatTheRaceIsLost)
{
    WaitForQuestion();
    // All five answer the same question, so together they count for no more than one.
    for (int i = 0; i < 5; ++i)
        Refuse(RejectReason::RaceOver);
    EXPECT_FALSE(Link->TakeTicketRequest());
    EXPECT_NE(Link->Phase(), LinkPhase::Gone);
    WaitForQuestion();
    EXPECT_FALSE(Link->TakeTicketRequest());
    Refuse(RejectReason::RaceOver);
    EXPECT_TRUE(Link->TakeTicketRequest());
}

TEST(RaceLink, GivesUpASilentRelayButNotForASleepingApp)
{
    SeatTicket ticket;
    ticket.Ticket = "ticket";
    ticket.Host = "127.0.0.1";
    ticket.Port = 9;
    double now = 10;
    UdpRaceLink link(ticket, std::make_shared<LockstepSession>(2, 0, 3), now);
    link.Begin(now);
    link.Poll(now);
    // A single jump of ten minutes between two polls looks like a sleeping app, not like a silent
    // relay.
    link.Poll(now += 600);
    EXPECT_FALSE(link.Failed());
    // Now the silence is watched: 42 polls, half a second apart, with no answer.
    for (const double end = now + 21; now < end; now += 0.5)
        link.Poll(now);
    EXPECT_TRUE(link.Failed());
}
}
}
