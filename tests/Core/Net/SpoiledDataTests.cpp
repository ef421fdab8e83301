/*
 * Feeds damaged datagrams, tickets, room messages and rejoin files to the code that reads them.
 * Spoiler makes the damage from a seeded generator; Ticket(), Datagrams() and RelayedRace supply
 * sound material to start from. Some tests damage data after it was sealed or signed, and expect
 * it to change nothing. Others seal or sign after the damage, so that it gets past the check and
 * reaches the parsers behind it, where only ranges can be asserted. Counters of what was
 * understood make sure that those parsers were really reached.
 */
#include <gtest/gtest.h>

#include "Base/Format.h"
#include "Core/Net/NetCodec.h"
#include "Core/Net/RaceClientProtocol.h"
#include "Core/Net/RaceTicketGate.h"
#include "Core/Net/RejoinRecord.h"
#include "Core/Net/RoomWire.h"
#include "Core/Race/DeterministicRandom.h"

// Whatever comes from outside may be broken or forged. These tests say little by themselves: they are for the
// sanitizers.
using namespace Tornik;
using namespace Tornik::Core;
using namespace Tornik::Core::Net;

namespace
{
using Bytes = std::vector<std::uint8_t>;

// Spoils data as bad lines, other versions and hostile people do. The same for the same seed.
class Spoiler
{
public:
    // The generator moves on with each call, so one Spoiler damages the same data differently from
    // round to round. An extra draw anywhere shifts all that follow.
    explicit Spoiler(std::uint32_t seed) : _dice(seed) {}

    // Works on its own copy and makes one to four changes. These can come to nothing, for instance
    // when a byte is overwritten with its own value, so callers have to compare before they count
    // the result as damaged.
    Bytes operator()(Bytes data)
    {
        for (std::int32_t changes = 1 + _dice.NextInt(4); changes > 0; --changes)
            Change(data);
        return data;
    }
    // Text is spoiled in its words too.
    std::string operator()(const std::string& text)
    {
        static const char* const words[] = {"null",        "true", "-1",    "1e308", "-1e999", "4294967296",
                                            "0.5",         "[]",   "[[[[[", "{}",    "\"\"",   "{\"",
                                            "\"\\ud800\"", "9e18", ",",     "NaN"};
        // One text in three is damaged byte by byte, which mostly breaks its syntax. The others
        // get a whole value exchanged and so have a better chance of reaching the checks behind
        // the parser.
        if (_dice.NextInt(3) == 0)
        {
            const Bytes spoiled = (*this)(Bytes(text.begin(), text.end()));
            return {spoiled.begin(), spoiled.end()};
        }
        // Looks for the start of a value from a random place on. If there is none, both ends fall
        // on the end of the text and the word is simply appended.
        const std::size_t from = std::min(text.find_first_of(":,[", Any(text.size())), text.size());
        const std::size_t to = std::min(text.find_first_of(",]}", std::min(from + 1, text.size())), text.size());
        // With from at the colon of {"m":1,"x":2} and to at the comma, the word null gives
        // {"m":null,"x":2}.
        return text.substr(0, std::min(from + 1, text.size())) + words[Any(std::size(words))] + text.substr(to);
    }

private:
    // A random index below count. For an empty range it gives 0, which is no valid index, so
    // whoever may have no data must check for that.
    std::size_t Any(std::size_t count)
    {
        return count == 0 ? 0 : static_cast<std::size_t>(_dice.NextInt(static_cast<std::int32_t>(count)));
    }
    void Change(Bytes& data)
    {
        // Values at which reading tends to go wrong, such as the largest and the smallest signed
        // byte, 0x7F and 0x80.
        static constexpr std::uint8_t edges[] = {0, 1, 4, 8, 0x7F, 0x80, 0xFF};
        const std::size_t at = Any(data.size());
        const auto place = data.begin() + static_cast<std::ptrdiff_t>(at);
        // Empty data has no byte to overwrite or remove, so it can only grow.
        switch (data.empty() ? 3 : _dice.NextInt(5))
        {
        case 0:
            *place = static_cast<std::uint8_t>(_dice.NextUInt());
            break;
        case 1:
            // The run of one to four bytes is cut off at the end of the data.
            std::fill(place, place + static_cast<std::ptrdiff_t>(std::min<std::size_t>(data.size() - at, 1 + Any(4))),
                      edges[Any(std::size(edges))]);
            break;
        case 2:
            // Takes out fewer bytes than there are from here to the end, possibly none, so the
            // last byte stays. Losing the end is left to the default case.
            data.erase(place, place + static_cast<std::ptrdiff_t>(Any(data.size() - at)));
            break;
        case 3:
            data.insert(place, 1 + Any(9), edges[Any(std::size(edges))]);
            break;
        default:
            // Keeps the bytes before the chosen place, so at least one is lost, and all of them if
            // the place is 0.
            data.resize(at);
            break;
        }
    }

    DeterministicRandom _dice;
};

constexpr int Rounds = 20000;
const std::string SigningKey(64, 'a');
constexpr std::int64_t Now = 1'000'000;
constexpr Endpoint Home = {{}, 5};
constexpr RaceProtocol::Key RoomKey = {1, 2, 3};
constexpr RaceProtocol::Key Token = {9, 9};

// A ticket that passes as it stands: issued at Now and good for 60 more, with the server and rules
// that the tests ask for. Two humans on four seats leave two bots, hence two bot levels.
RaceTicket Ticket()
{
    RaceTicket ticket;
    ticket.Rid = "race-1";
    ticket.Uid = "player-1";
    ticket.Srv = "relay.1";
    ticket.Rs = "rules";
    ticket.Jti = "ticket-1";
    ticket.Iat = Now;
    ticket.Exp = Now + 60;
    ticket.Setup = {.Humans = 2,
                    .Delay = 3,
                    .Seats = 4,
                    .Elements = {1, 2, 3, 4},
                    .ElementCount = 4,
                    .BotLevels = {5, 6},
                    .BotLevelCount = 2};
    return ticket;
}

// Swallows what a room or gate sends, so that they can run without a network.
struct Nowhere : IRoomSink
{
    void Send(const Endpoint&, RaceProtocol::Packet) override {}
};

// A race of two on the relay; both are there.
struct RelayedRace : Nowhere
{
    // Has to stay above Host, which is given a reference to it: members are built in the order of
    // their declaration.
    AddressCookie Cookies;
    RaceRoomHost Host{std::make_unique<RaceRoom>(7, RoomKey, 2, 3, 0), *this, Cookies};

    RelayedRace()
    {
        // Both drivers have the same address and token, so one sender and one token key can speak
        // for either seat.
        Host.Admit(0, Home, 0, 1, Token);
        Host.Admit(1, Home, 0, 1, Token);
    }
};

Bytes Sealed(Bytes body, const Crypto::HmacKey& key)
{
    // Makes room for the seal behind the body. Seal is then told the length without it, which is
    // the size the body had before. An empty body works too and yields nothing but a seal.
    body.resize(body.size() + RaceProtocol::MacBytes);
    RaceProtocol::Seal(body, static_cast<std::int32_t>(body.size()) - RaceProtocol::MacBytes, key);
    return body;
}

// One datagram of each kind, without its seal.
std::vector<Bytes> Datagrams(std::uint32_t room)
{
    namespace P = RaceProtocol;
    std::vector<Bytes> all;
    std::array<std::uint8_t, P::HistoryPacket> buffer;
    // Copies each datagram out at once, because the next one is written into the same buffer.
    const auto add = [&](std::int32_t length) { all.emplace_back(buffer.begin(), buffer.begin() + length); };
    const Bytes frames(400, 0x83);
    BotSpans spans(2);
    spans.Merge(1, 10, 20);
    P::StepTail tail;
    tail.DropCount = 1;
    tail.Drops[0] = {1, 10, 20};
    const P::Cookie cookie{};
    // The two allocation messages must stay first: NobodyTakesAnAllocation picks them by the
    // indices 0 and 1.
    add(P::WriteAllocate(buffer, Ticket().Setup, 55));
    add(P::WriteAllocated(buffer, room, {}));
    add(P::WriteJoin(buffer, room, 1));
    add(P::WriteJoined(buffer, room, 1, 2));
    add(P::WriteInput(buffer, room, 1, 70, 40, std::span(frames).first(8), 60, 1234));
    add(P::WriteStep(buffer, 20, 2, 18, frames, tail));
    add(P::WriteLeave(buffer, room, 1));
    add(P::WritePing(buffer, RaceMsg::Ping, room, 1, 1, 2));
    add(P::WritePing(buffer, RaceMsg::Pong, room, 1, 1, 2));
    add(P::WriteReject(buffer, P::RejectReason::RaceOver));
    add(P::WriteProbeReply(buffer, 1, 2, 3, 4));
    add(P::WriteRejoin(buffer, room, 1, 7, 30, nullptr));
    add(P::WriteRejoin(buffer, room, 1, 7, 30, &cookie));
    add(P::WriteRejoined(buffer, 60, spans));
    add(P::WriteHistoryReq(buffer, room, 1, 5));
    add(P::WriteHistory(buffer, 3, 100, 2, frames));
    add(P::WriteResume(buffer, room, 1));
    add(P::WriteChallenge(buffer, cookie));
    return all;
}

// All that a client knows of the inputs and drivers of its race.
std::string Known(const LockstepSession& session)
{
    // The state is put into text so that one comparison before and after covers all of it,
    // including what is predicted for each seat in the first 200 ticks.
    std::string text = Format("{0} {1} {2} {3}", session.ServerKnown(), session.ServerFrontier(), session.LateOwn(),
                              session.ServerDesync());
    for (std::int32_t slot = 0; slot < session.PlayerCount(); ++slot)
        for (std::int32_t tick = 0; tick < 200; ++tick)
            text += Format(" {0}{1}", session.Predict(slot, tick), session.IsDroppedAt(slot, tick) ? "b" : "");
    return text;
}

std::string Known(const RaceRoom& room)
{
    std::string text = Format("{0} {1} {2}", room.Tick(), room.Closed(), room.DesyncMask());
    for (std::int32_t slot = 0; slot < room.Players(); ++slot)
        text += Format(" {0} {1} {2} {3}", room.IsJoined(slot), room.HasLeft(slot), room.KnownUpTo(slot),
                       room.Bots().Count(slot));
    return text;
}
}

TEST(SpoiledData, ChangesNoRaceWithoutItsSeal)
{
    const Crypto::HmacKey right(RoomKey);
    const Crypto::HmacKey wrong(Token);
    Spoiler spoil(1);
    LockstepSession session(2, 1, 3);
    RaceReconnect policy(1, false);
    policy.Arm(0);
    RelayedRace race;
    RaceRoomHost& host = race.Host;
    // Brings the room to the time at which the datagrams will arrive, before its state is noted
    // down. Otherwise a change could come from the clock and not from a datagram.
    host.Tick(0.5);

    const std::string client = Known(session);
    const std::string relay = Known(host.Room());
    const auto all = Datagrams(7);
    for (int i = 0; i < Rounds; ++i)
    {
        const Bytes& whole = all[static_cast<std::size_t>(i) % all.size()];
        const bool isRejoin = whole[0] == static_cast<std::uint8_t>(RaceMsg::Rejoin);
        // Three ways to lack a good seal: none at all, one made with a key that doesn't fit, or a
        // fitting one with damage done afterwards.
        const Bytes packet = i % 3 == 0   ? whole
                             : i % 3 == 1 ? Sealed(whole, isRejoin ? right : wrong)
                                          : spoil(Sealed(whole, right));
        // A packet that still verifies is genuine and may well change the race. A Rejoin goes on
        // regardless, since the room key is not the one that counts for it.
        if (RaceProtocol::Verify(packet, right) && !isRejoin)
            continue; // the dice have changed nothing
        RaceClientProtocol::Apply(packet, right, &session, &policy, 1);
        host.Handle(packet, Home, 0.5);
    }
    EXPECT_EQ(Known(session), client);
    EXPECT_EQ(policy.Phase(), LinkPhase::Live);
    EXPECT_EQ(Known(host.Room()), relay);
}

// Room keys would travel in the clear in these.
TEST(SpoiledData, NobodyTakesAnAllocation)
{
    const Crypto::HmacKey key(RoomKey);
    RelayedRace race;
    LockstepSession session(2, 0, 3);
    for (const std::size_t kind : {0, 1})
    {
        Bytes packet = Datagrams(7)[kind];
        // Seat 0 exists, and the seal is made anew after this change. So neither a bad seat nor a
        // bad seal can be the reason for the refusal, only the kind of message.
        packet[5] = 0; // where others name their seat
        packet = Sealed(packet, key);
        EXPECT_FALSE(race.Host.Handle(packet, Home, 0));
        EXPECT_EQ(RaceClientProtocol::Apply(packet, key, &session, nullptr, 0).Type, RaceMsg::None);
    }
}

TEST(SpoiledData, WithAGoodSealStaysWithinBounds)
{
    const Crypto::HmacKey key(RoomKey);
    const Crypto::HmacKey tokenKey(Token);
    Spoiler spoil(2);
    const auto all = Datagrams(7);
    // Twenty fresh races of 1000 datagrams each, so that what one datagram does to a race ends
    // with its round. The Spoiler is shared, so the rounds don't repeat each other.
    for (int round = 0; round < 20; ++round)
    {
        LockstepSession session(2, 1, 3);
        RaceReconnect policy(1, false);
        RelayedRace race;
        RaceRoomHost& host = race.Host;
        for (int i = 0; i < Rounds / 20; ++i)
        {
            // Here the damage comes before the seal, so the seal fits and the contents have to be
            // checked for themselves. The body may end up empty, which is why its first byte is
            // looked at with care below.
            const Bytes body = spoil(all[static_cast<std::size_t>(i) % all.size()]);
            const bool isRejoin = !body.empty() && body[0] == static_cast<std::uint8_t>(RaceMsg::Rejoin);
            // A Rejoin is sealed with the driver's token, the others with the room key.
            const Bytes packet = Sealed(body, isRejoin ? tokenKey : key);
            RaceClientProtocol::Apply(packet, key, &session, &policy, i);
            host.Handle(packet, Home, i / 60.0);
            host.Tick(i / 60.0);
            (void)policy.Tick(i / 60.0, &session, true);
        }
        EXPECT_LE(session.ServerKnown(), LockstepSession::Capacity);
        EXPECT_LE(session.ServerFrontier(), LockstepSession::Capacity);
        // The room was called 1000 times, a 60th of a second apart. No datagram may have driven it
        // further than that.
        EXPECT_LE(host.Room().Tick(), Rounds / 20);
    }
}

TEST(SpoiledData, AdmitsNobodyWithAnotherTicket)
{
    const auto key = Crypto::Bytes(SigningKey);
    std::int32_t invalid = 0;
    const auto keys = RaceTicket::ParseKeys("k1:" + SigningKey, invalid);
    const AddressCookie cookies;
    Nowhere sink;
    // The callback hands out no room. The gate is expected to turn the packets away before one
    // matters.
    RaceTicketGate gate(
        keys, "relay.1", "rules", sink,
        [](const std::string&, const RaceSetup&, const RaceProtocol::Key&, const Endpoint&, double)
        { return std::shared_ptr<RaceRoomHost>(); },
        cookies);
    Spoiler spoil(3);
    const RaceTicket ticket = Ticket();
    const std::string text = ticket.Encode("k1", key);
    // Derived from the ticket's own fields, so that the packet is properly sealed before it gets
    // damaged.
    const RaceProtocol::Key slotKey = RaceTicket::SlotKey(key, ticket.Rid, ticket.Slot, ticket.Jti);
    std::array<std::uint8_t, RaceProtocol::MaxTicketPacket> buffer;
    const auto length = static_cast<std::size_t>(RaceProtocol::WriteTicket(buffer, text, nullptr));
    const Bytes packet =
        Sealed(Bytes(buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(length)), Crypto::HmacKey(slotKey));
    RaceTicket read;
    std::span<const std::uint8_t> signer;
    int understood = 0;
    for (int i = 0; i < Rounds; ++i)
    {
        // The signature itself can be written in more than one way; what it signs can't.
        if (RaceTicket::Verify(spoil(text), keys, Now, "relay.1", "rules", read, signer) == RaceTicket::Verdict::Ok)
        {
            ASSERT_EQ(read.Json(), ticket.Json());
        }
        // An unchanged packet would be a good ticket and might rightly be answered, which would
        // upset the count of challenges below.
        if (const Bytes changed = spoil(packet); changed != packet)
            gate.Handle(changed, Home, 1, Now);
        // And as if the backend itself had signed nonsense.
        if (RaceTicket::Parse(spoil(ticket.Json()), read))
        {
            ++understood;
            // Whatever Parse accepts must have its slot among the humans and no more humans than
            // there are slots, because code behind it relies on both.
            ASSERT_TRUE(read.Slot < read.Setup.Humans && read.Setup.Humans <= RaceProtocol::MaxSlots);
            (void)read.Setup.Match();
        }
    }
    EXPECT_EQ(gate.Challenges(), 0); // not even an answer
    // Without this the test would also pass if Parse refused everything.
    EXPECT_GT(understood, 0);
}

TEST(SpoiledData, MakesNoRoomMessageDangerous)
{
    const std::string key = Crypto::Base64Url(Token);
    const std::string series =
        R"({"played":1,"plan":{"pick":1,"worlds":[1,2],"levels":[2,3]},"rows":[{"id":"a","points":10,"pos":[1]}]})";
    const std::vector<std::string> messages = {
        R"({"st":"break","t":"priv","owner":"a","cd":9,"members":[{"uid":"a","el":1,"look":"AA=="},{"uid":"b"}],"bots":[{"id":"x"}],)"
        R"("track":{"w":1,"l":4},"match":{"n":4},"plan":{"worlds":[3,4],"levels":[5,6]},"clan":{"cid":"c","name":"n"},)"
        R"("vote":{"w":[0,1,2],"l":[2,3,4],"left":9,"votes":{"b":2,"x":1}},"series":)" +
            series + "}",
        R"({"race":{"w":2,"l":3,"s":7,"h":2,"d":3,"n":4,"f":0,"k":2,"ids":["a","b"],"names":["","Ali"],"looks":["",""],)"
        R"("e":[1,2,3,4],"parties":[0,1],"skills":[[25,8.3,0],[30,2,1]],"b":[10,20],"bn":["Can",""],"br":[900,1100],)"
        R"("bs":[1,2],"t":5,"clans":[null]},"ticket":{"ticket":"v1.x","host":"h","rid":"r1","port":9000,"slot":1,"exp":99,"slotKey":")" +
            key + R"(","roomKey":")" + key + R"("}})",
        R"({"rid":"r1","entrants":[{"slot":1,"rank":2,"ms":3,"id":"a","fin":true}],"clan":{"c":{"p":5}},"series":)" +
            series + "}",
        R"({"servers":[{"id":"r","host":"h","region":"x","port":1}],"room":"12345678-1234-1234-1234-123456789012.n","m":1})"};
    Spoiler spoil(4);
    int understood = 0;
    for (int i = 0; i < Rounds; ++i)
    {
        // The messages take turns, but each text goes to all the parsers, also to those it isn't
        // meant for.
        const std::string text = spoil(messages[static_cast<std::size_t>(i) % messages.size()]);
        if (const auto room = RoomWire::ParseState(text))
        {
            ++understood;
            // Four places in a room, shared by members and bots.
            ASSERT_LE(room->Members.size() + room->Bots.size(), 4u);
        }
        if (const auto race = RoomWire::ParseRace(text))
        {
            ++understood;
            ASSERT_TRUE(race->Ticket.Slot < race->Start.PlayerCount && race->Start.PlayerCount <= 4);
            ASSERT_LE(race->Start.Match.RunnerCount(race->Start.PlayerCount), 8);
        }
        understood += RoomWire::ParseResult(text) ? 1 : 0;
        (void)RoomWire::ParseServers(text);
        (void)RoomWire::ParseFollow(text);
        (void)RoomWire::ParseFollowMerge(text);
        (void)RoomWire::ParseError(text);
    }
    EXPECT_GT(understood, Rounds / 20);

    std::int32_t character = 0;
    const std::string look = RoomWire::LookText(Meta::Look(), 3);
    for (int i = 0; i < Rounds; ++i)
    {
        const bool read = RoomWire::ReadLook(spoil(look), character).has_value();
        // The variable keeps its value from one round to the next, so a failed read has to set -1
        // itself.
        ASSERT_TRUE(read ? character >= 0 && character <= 9 : character == -1);
    }
}

TEST(SpoiledData, LeadsBackIntoNoImpossibleRace)
{
    RejoinRecord record;
    record.Start.PlayerCount = 2;
    record.Start.Ids = {"a", "b"};
    record.Start.RoomId = 7;
    record.Start.ServerHost = "relay.example";
    record.Start.Match = Ticket().Setup.Match();
    record.Rid = "race-1";
    record.Series =
        Modes::SeriesInfo{Modes::TournamentPlan::WorldTour(3, 1), 1, {{.Id = "a", .Name = "Ali", .Places = {}}}};
    record.Looks[0] = {Meta::Look(), 3};
    const Bytes file = record.ToBytes();
    // If the sound file weren't read, the comparison in the loop would fail only where the damage
    // came to nothing.
    ASSERT_TRUE(RejoinRecord::FromBytes(file));
    Spoiler spoil(5);
    int understood = 0;
    for (int i = 0; i < Rounds; ++i)
    {
        const Bytes other = spoil(file);
        // Holds both ways: a changed file is refused, and one that came out unchanged is still
        // read.
        EXPECT_EQ(RejoinRecord::FromBytes(other).has_value(), other == file);
        // The check value keeps out accidents, not people: read on behind it.
        Bytes checked = spoil(Bytes(file.begin(), file.end() - 4));
        // The 32-bit FNV-1a hash, computed again over the damaged bytes. It has to match what
        // FromBytes expects, or nothing gets past the check and the count at the end fails.
        std::uint32_t check = 0x811C9DC5u;
        for (const std::uint8_t byte : checked)
            check = (check ^ byte) * 16777619u;
        // Lowest byte first: if no bytes were left, the start value 0x811C9DC5 would be appended
        // as C5, 9D, 1C, 81.
        for (int shift = 0; shift < 32; shift += 8)
            checked.push_back(static_cast<std::uint8_t>(check >> shift));
        if (const auto read = RejoinRecord::FromBytes(checked))
        {
            ++understood;
            // Whatever was accepted must also bear being written again and having its runners
            // counted.
            ASSERT_LE(read->Start.PlayerCount, 8);
            (void)read->ToBytes();
            (void)read->Start.Match.RunnerCount(read->Start.PlayerCount);
        }
    }
    EXPECT_GT(understood, Rounds / 100);
}
