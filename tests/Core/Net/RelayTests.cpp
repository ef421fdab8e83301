/*
 * Drives the relay's admission from the first knock to the open room, with signed tickets and
 * captured answers. A client sends its ticket, gets a challenge for its address, and sends the
 * ticket again with the cookie from it; then the gate opens or finds the room and answers. The
 * Relay helper is the sink for outgoing packets and holds the gate, so a test reads the answers
 * with Take in the order they were sent. Relay time and ticket time are separate clocks, passed in
 * by the test.
 */
#include <gtest/gtest.h>

#include <deque>

#include "Core/Net/RaceTicketGate.h"
#include "Core/Net/TicketExchange.h"

using namespace Tornik;
using namespace Tornik::Core::Net;

namespace
{
const std::string KeyText(64, 'a');
constexpr std::int64_t Now = 1'000'000;

RaceTicket TicketFor(std::int32_t slot)
{
    RaceTicket ticket;
    ticket.Rid = "race-1";
    ticket.Uid = "player-" + std::to_string(slot);
    ticket.Srv = "relay.1";
    ticket.Rs = RaceProtocol::Rules(0xABC);
    ticket.Jti = "t" + std::to_string(slot);
    ticket.Slot = slot;
    // 60 seconds is the longest life a ticket may have; a test below shows that 61 is refused.
    ticket.Iat = Now;
    ticket.Exp = Now + 60;
    // The setup is the same for each slot, because tickets of one race must agree on it to enter
    // the same room.
    ticket.Setup.World = 1;
    ticket.Setup.Level = 2;
    ticket.Setup.Humans = 2;
    ticket.Setup.Delay = 3;
    ticket.Setup.Seats = 4;
    ticket.Setup.Skill = 1;
    ticket.Setup.ElementCount = 4;
    return ticket;
}

struct Relay : IRoomSink
{
    void Send(const Endpoint&, RaceProtocol::Packet packet) override
    {
        Sent.emplace_back(packet.begin(), packet.end());
    }
    std::vector<std::uint8_t> Take()
    {
        // Needs a packet that is waiting: front on an empty deque is undefined. A test that
        // expects silence looks at Sent itself.
        auto packet = Sent.front();
        Sent.pop_front();
        return packet;
    }

    std::deque<std::vector<std::uint8_t>> Sent;
    std::int32_t Invalid = 0;
    AddressCookie Cookies;
    std::string LastRefusal;
    // Stays behind Sent, Invalid and Cookies, since members are built in the order of their
    // declaration and the gate is given Invalid and Cookies while it is being built.
    RaceTicketGate Gate{
        RaceTicket::ParseKeys("k1:" + KeyText, Invalid),
        "relay.1",
        RaceProtocol::Rules(0xABC),
        *this,
        [this](const std::string&, const RaceSetup& setup, const RaceProtocol::Key& key, const Endpoint&, double now)
        {
            return std::make_shared<RaceRoomHost>(std::make_unique<RaceRoom>(7, key, setup.Humans, setup.Delay, now),
                                                  *this, Cookies);
        },
        Cookies};

    Relay()
    {
        Gate.Refused = [this](std::string_view reason, const Endpoint&) { LastRefusal = reason; };
    }

    std::span<const std::uint8_t> Key() const { return Crypto::Bytes(KeyText); }
    TicketHandshake Handshake(const RaceTicket& ticket) const
    {
        return TicketHandshake(ticket.Encode("k1", Key()),
                               RaceTicket::SlotKey(Key(), ticket.Rid, ticket.Slot, ticket.Jti));
    }
    // Sends the handshake as it stands now, so the same object knocks without a cookie at first
    // and with one after OnChallenge. The port alone tells one sender from another.
    bool Knock(const TicketHandshake& handshake, std::uint16_t from, double now, std::int64_t unixNow = Now)
    {
        std::array<std::uint8_t, 1200> buffer;
        const auto length = static_cast<std::size_t>(handshake.Write(buffer));
        return Gate.Handle(std::span<const std::uint8_t>(buffer).first(length), Endpoint{{}, from}, now, unixNow);
    }
};
}

TEST(RaceTicket, VerifiesInTheOrderThatTellsForgersLeast)
{
    std::int32_t invalid = 0;
    // Of three entries one is kept: the key of k2 is too short, and the second k1 repeats a name.
    // Both count as invalid.
    const auto keys = RaceTicket::ParseKeys("k1:" + KeyText + "; k2:abc k1:" + KeyText, invalid);
    EXPECT_EQ(keys.size(), 1u);
    EXPECT_EQ(invalid, 2);
    const auto key = Crypto::Bytes(KeyText);
    RaceTicket ticket = TicketFor(1);
    ticket.Setup.BotLevels = {10, 20};
    ticket.Setup.BotLevelCount = 2;
    RaceTicket read;
    std::span<const std::uint8_t> signer;
    const auto verify = [&](const std::string& text, std::int64_t now = Now, const char* server = "relay.1")
    { return RaceTicket::Verify(text, keys, now, server, ticket.Rs, read, signer); };
    using Verdict = RaceTicket::Verdict;

    const std::string text = ticket.Encode("k1", key);
    EXPECT_EQ(verify(text), Verdict::Ok);
    EXPECT_EQ(read.Json(), ticket.Json());
    EXPECT_EQ(read.Setup.Match().BotLevels, (std::vector<std::int32_t>{10, 20}));
    // Clocks may differ by 5 seconds: the ticket ends at Now + 60, still passes at 65 and is
    // expired at 66, and 6 seconds before its issue is too early.
    EXPECT_EQ(verify(text, Now + 65), Verdict::Ok);
    EXPECT_EQ(verify(text, Now + 66), Verdict::Expired);
    EXPECT_EQ(verify(text, Now - 6), Verdict::NotYet);
    EXPECT_EQ(verify(text, Now, "relay.2"), Verdict::WrongServer);
    // The signer is set once the seal has proved right, even if the ticket is refused for another
    // reason, and is empty after a bad seal. This lets a caller decide whether an answer may give
    // the reason.
    EXPECT_FALSE(signer.empty());
    EXPECT_EQ(verify(text + ".x"), Verdict::Malformed);
    EXPECT_EQ(verify(ticket.Encode("k9", key)), Verdict::UnknownKey);
    EXPECT_EQ(verify(ticket.Encode("k1", Crypto::Bytes("other"))), Verdict::BadMac);
    EXPECT_TRUE(signer.empty());
    // The seal is right here, so the refusal comes from the life of 61 seconds alone.
    ticket.Exp = ticket.Iat + 61;
    EXPECT_EQ(verify(ticket.Encode("k1", key)), Verdict::BadPayload);
    // Back to a valid life, so that Fill is the one thing wrong with the next ticket.
    ticket.Exp = ticket.Iat + 60;
    ticket.Setup.Fill = 1; // bots that pose as players fill seats
    EXPECT_EQ(verify(ticket.Encode("k1", key)), Verdict::BadPayload);
}

TEST(RaceTicketGate, AdmitsWhoAnswersFromItsAddress)
{
    Relay relay;
    TicketHandshake first = relay.Handshake(TicketFor(0));
    // A first knock opens nothing, however good the ticket: it merely brings the challenge, whose
    // cookie is bound to address and port.
    EXPECT_FALSE(relay.Knock(first, 5, 100));
    const auto challenge = relay.Take();
    EXPECT_TRUE(first.OnChallenge(challenge));
    EXPECT_FALSE(relay.Knock(first, 6, 101)); // the cookie was for another place
    relay.Take();
    EXPECT_TRUE(relay.Knock(first, 5, 105));
    EXPECT_EQ(relay.Take()[0], static_cast<std::uint8_t>(RaceMsg::Joined));
    EXPECT_FALSE(relay.Knock(first, 5, 125)); // too old

    RaceTicket other = TicketFor(1);
    other.Setup.Seed = 99;
    TicketHandshake second = relay.Handshake(other);
    // Removes what earlier knocks left behind, or Take would hand an old packet to the second
    // handshake.
    relay.Sent.clear();
    relay.Knock(second, 9, 105);
    second.OnChallenge(relay.Take());
    // Ticket and cookie are in order, but the seed differs from the one the room was opened with,
    // so the player would run another race.
    EXPECT_FALSE(relay.Knock(second, 9, 105));
    EXPECT_EQ(relay.LastRefusal, "Setup");
}

TEST(RaceTicketGate, TellsOnlySealedTicketsWhyTheyFail)
{
    Relay relay;
    RaceTicket ticket = TicketFor(0);
    ticket.Srv = "relay.2";
    relay.Knock(relay.Handshake(ticket), 5, 100);
    EXPECT_EQ(relay.LastRefusal, "WrongServer");
    // The ticket's seal is right, so the sender is told the reason in a reject of two bytes.
    EXPECT_EQ(relay.Take(), (std::vector<std::uint8_t>{10, 8}));
    ticket = TicketFor(0);
    relay.Knock(TicketHandshake(ticket.Encode("k1", relay.Key()), {}), 5, 100);
    EXPECT_EQ(relay.LastRefusal, "SlotMac");
    relay.Knock(TicketHandshake(ticket.Encode("k7", relay.Key()), {}), 5, 100);
    EXPECT_EQ(relay.LastRefusal, "UnknownKey");
    // Neither a wrong slot seal nor an unknown key draws an answer; the reason stays with the
    // relay.
    EXPECT_TRUE(relay.Sent.empty());

    TicketHandshake good = relay.Handshake(ticket);
    relay.Knock(good, 1, 100);
    good.OnChallenge(relay.Take());
    EXPECT_TRUE(relay.Knock(good, 1, 100));
    relay.Gate.Close("race-1", 100);
    relay.Sent.clear();
    // The same ticket and cookie were good a second ago. The gate remembers the closed race, or
    // this knock would open a new room for it.
    EXPECT_FALSE(relay.Knock(good, 1, 101));
    EXPECT_EQ(relay.Take(), (std::vector<std::uint8_t>{10, 7}));
    // A closed race is remembered for 600 seconds: closed at 100, it is still known at 699 and
    // forgotten at 700, long after its tickets have expired.
    relay.Gate.Sweep(699);
    EXPECT_EQ(relay.Gate.ClosedRemembered(), 1);
    relay.Gate.Sweep(700);
    EXPECT_EQ(relay.Gate.ClosedRemembered(), 0);
}
