/*
 * Plays both ends of a lockstep race in memory: a RaceRoom closes ticks and writes steps, and a
 * LockstepSession reads them and guesses what it has not heard yet. Packets pass through plain
 * buffers and time is a number handed to each call, so a lost, repeated or late packet is simply a
 * call left out, repeated or moved. The tests start with the byte codec and the seals, go on to
 * sessions, bot spans and the room's clock, and end with the policies for reconnecting and pacing.
 */
#include <gtest/gtest.h>

#include "Core/Net/LockstepSession.h"
#include "Core/Net/RaceClientProtocol.h"
#include "Core/Net/RaceProtocol.h"
#include "Core/Net/RaceReconnect.h"
#include "Core/Net/RaceRoom.h"
#include "Core/Net/TickPacing.h"

using namespace Tornik;
using namespace Tornik::Core::Net;

namespace
{
constexpr RaceProtocol::Key TestKey = {1, 2, 3};

// The body of the room's next Step for a seat, as the client reads it.
bool ApplyStep(LockstepSession& session, RaceRoom& room, std::int32_t slot)
{
    std::array<std::uint8_t, RaceProtocol::MaxPacket> buffer;
    const auto length = static_cast<std::size_t>(room.WriteStepFor(buffer, slot));
    // The first byte is the message type, which ApplyServerStep does not expect, so the reader
    // starts behind it.
    ByteReader reader(std::span<const std::uint8_t>(buffer).subspan(1, length - 1));
    return session.ApplyServerStep(reader);
}
}

TEST(ByteCodec, FailsOnceAndForAllAtTheEnd)
{
    std::array<std::uint8_t, 300> buffer;
    ByteWriter writer(buffer);
    // Values that do not fit are clamped and not wrapped: 70000 is read back as 65535 and -5 as 0.
    writer.U16(70000);
    writer.U16(-5);
    // 254 letters and a character of two bytes make 256 bytes; a cut at 255 would split that
    // character, so it is dropped whole.
    writer.Str(std::string(254, 'a') + "ş");
    ByteReader reader(std::span<const std::uint8_t>(buffer).first(writer.Position()));
    EXPECT_EQ(reader.U16(), 65535);
    EXPECT_EQ(reader.U16(), 0);
    EXPECT_EQ(reader.Str(), std::string(254, 'a')); // no half character
    EXPECT_FALSE(reader.Failed());
    // Reading past the end gives 0 and sets a failure that stays, so a caller may read several
    // fields and ask Failed once afterwards.
    EXPECT_EQ(reader.U32(), 0u);
    EXPECT_TRUE(reader.Failed());
    EXPECT_EQ(reader.Remaining(), 0);
    // At least 258 of the 300 bytes are taken by now, so another 100 cannot fit.
    writer.Bytes(std::vector<std::uint8_t>(100));
    EXPECT_TRUE(writer.Overflowed());
}

TEST(RaceProtocol, SealsEveryByte)
{
    std::array<std::uint8_t, 64> buffer;
    const Crypto::HmacKey key(TestKey);
    // WritePing runs first and leaves the body in the buffer; Seal then gets its length and
    // appends to the same buffer.
    const auto length = static_cast<std::size_t>(
        RaceProtocol::Seal(buffer, RaceProtocol::WritePing(buffer, RaceMsg::Ping, 7, 2, 99, 1234), key));
    const auto packet = std::span(buffer).first(length);
    EXPECT_EQ(length, 20u);
    EXPECT_TRUE(RaceProtocol::Verify(packet, key));
    // One flipped bit anywhere, in the body or in the seal, must break the check. The second flip
    // restores the byte, or the next round would fail because of the old damage.
    for (auto& byte : packet)
    {
        byte ^= 1;
        EXPECT_FALSE(RaceProtocol::Verify(packet, key));
        byte ^= 1;
    }
}

TEST(RaceProtocol, RefusesBodiesThatSayMoreThanTheyHold)
{
    std::int32_t a, b, c;
    const auto step = [&](std::vector<std::uint8_t> body)
    {
        ByteReader reader(body);
        return RaceProtocol::ReadStepHead(reader, a, b, c);
    };
    // The fifth and sixth byte are counts. 5 is refused although enough bytes follow, a count of 0
    // is refused too, and 4 with 48 promises 192 frames where three bytes are left.
    EXPECT_TRUE(step({0, 0, 0, 0, 1, 1, 0, 0, 0, 0}));
    EXPECT_FALSE(step({0, 0, 0, 0, 5, 1, 0, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_FALSE(step({0, 0, 0, 0, 1, 0, 0, 0, 0}));
    EXPECT_FALSE(step({0, 0, 0, 0, 4, 48, 0, 0, 0}));
    EXPECT_TRUE(RaceProtocol::RejoinLength(26) && RaceProtocol::RejoinLength(42) && !RaceProtocol::RejoinLength(30));
    // A history packet has room for 1184 frames, shared by the players and rounded down: three get
    // 394 ticks each. Zero players count as one, which avoids a division by zero.
    for (const auto& [players, ticks] : std::map<int, int>{{0, 1184}, {1, 1184}, {2, 592}, {3, 394}, {4, 296}})
        EXPECT_EQ(RaceProtocol::HistoryTicks(players), ticks);
    std::array<std::uint8_t, 1200> buffer;
    const RaceProtocol::Cookie cookie{};
    // The text may have 1172 bytes at most, with or without a cookie; one more and nothing is
    // written, which the 0 tells.
    EXPECT_EQ(RaceProtocol::WriteTicket(buffer, std::string(1172, 'x'), &cookie), 1192);
    EXPECT_EQ(RaceProtocol::WriteTicket(buffer, std::string(1173, 'x'), nullptr), 0);
}

TEST(LockstepSession, TakesStepsInAnyOrderAndTwice)
{
    RaceRoom room(1, TestKey, 2, 3, 0);
    room.Join(0, 0);
    room.Join(1, 0);
    LockstepSession session(2, 0, 3);
    std::array<std::uint8_t, 8> frames;
    frames.fill(0x83);
    // 11 is the newest tick of the eight frames, so they cover ticks 4 to 11, and tick 5 below is
    // one of them.
    room.ReceiveInput(1, 11, 0, frames, 0.05);
    room.ReceiveInput(0, 0, 12, {}, 0.05); // says that it holds more than it does
    room.Advance(20.5 / 60);
    EXPECT_TRUE(ApplyStep(session, room, 0)); // the window begins at tick 12: there is a gap
    // The first three ticks are known from the start because of the delay of 3. The frontier tells
    // how far the relay is, ServerKnown how far the session holds input without a gap, so only the
    // frontier moves here.
    EXPECT_EQ(session.ServerKnown(), 3);
    EXPECT_EQ(session.ServerFrontier(), 20);

    std::array<std::uint8_t, 1200> buffer;
    std::int32_t next = 0;
    // Asking from tick 3, the first one missing, closes the gap, and ServerKnown catches up with
    // the frontier.
    const auto length = static_cast<std::size_t>(room.WriteHistory(buffer, 3, next));
    ByteReader history(std::span<const std::uint8_t>(buffer).subspan(1, length - 1));
    EXPECT_TRUE(session.ApplyHistory(history));
    EXPECT_EQ(session.ServerKnown(), 20);
    std::uint8_t input = 0;
    EXPECT_TRUE(session.TryGetInput(1, 5, input));
    EXPECT_EQ(input, 0x83);
    // A guess repeats the last input without its lowest bit, the press: 0x83 becomes 0x82.
    // Otherwise one press would be guessed again on each tick ahead.
    EXPECT_EQ(session.Predict(1, 25), 0x82);

    const std::int32_t late = session.LateOwn();
    // The same step once more is accepted but must not count twice, neither as late input nor as a
    // server step.
    EXPECT_TRUE(ApplyStep(session, room, 0));
    EXPECT_EQ(session.LateOwn(), late);
    EXPECT_EQ(session.ServerSteps(), 1);
}

TEST(LockstepSession, LosesNoPressWhenTheDelayChanges)
{
    LockstepSession session(1, 0, 4);
    for (int i = 0; i < 100; ++i)
    {
        session.PushLocal(0);
        session.Advance();
    }
    // At tick 100 a delay of 2 aims at tick 102, which is already scheduled. A push without a
    // press can be dropped there, but the press has to move on to the first free tick, 104.
    session.SetDelay(2);
    session.PushLocal(0);
    session.PushLocal(1); // ticks up to 103 are scheduled
    EXPECT_EQ(session.Predict(0, 104), 1);
    session.SetDelay(10);
    // No tick has passed, so a delay of 10 aims at 110 and leaves 105 to 109 empty. These get the
    // 2 alone; the bits of 0x81 wait for tick 110, or the press would come several times.
    session.PushLocal(0x81 | 2);
    for (int tick = 105; tick < 110; ++tick)
        EXPECT_EQ(session.Predict(0, tick), 2) << tick;
    EXPECT_EQ(session.Predict(0, 110), 0x83);
}

TEST(BotSpans, FindTheirPlaceInAnyOrder)
{
    BotSpans spans(2);
    // Merge returns the first tick whose driver changes, from which a race has to be run again, or
    // -1 if nothing changes. Closing the open span therefore gives 530 and not 500.
    EXPECT_EQ(spans.Merge(0, 500, BotSpans::Open), 500);
    EXPECT_EQ(spans.Merge(0, 500, 530), 530);
    EXPECT_EQ(spans.Merge(0, 500, 530), -1);
    EXPECT_EQ(spans.Merge(0, 500, BotSpans::Open), -1); // said before its end, heard after
    EXPECT_FALSE(spans.IsOpen(0));
    EXPECT_EQ(spans.Merge(0, 100, 200), 100); // the older one arrives later
    EXPECT_TRUE(spans.BotAt(0, 150));
    EXPECT_FALSE(spans.BotAt(0, 300));
    // 150 to 250 overlaps the known 100 to 200 without being the same span, so it is refused and
    // counted as a conflict.
    EXPECT_EQ(spans.Merge(0, 150, 250), -1);
    EXPECT_EQ(spans.Conflicts(), 1);
    // Eight spans fill the seat; the ninth is refused, as is a seat outside the two that exist.
    for (int i = 0; i < 8; ++i)
        spans.Merge(1, i * 10, i * 10 + 5);
    EXPECT_EQ(spans.Merge(1, 100, 110), -1);
    EXPECT_EQ(spans.Merge(5, 0, 1), -1);
}

TEST(BotSpans, AreTheRelaysAgainAfterMissedSteps)
{
    RaceRoom room(1, TestKey, 2, 3, 0);
    room.Join(0, 0);
    room.Join(1, 0);
    LockstepSession session(2, 0, 3);
    const auto run = [&](double until)
    {
        // The clock goes on from the room's own tick, so a later run continues where the last one
        // stopped. Seat 0 is heard on each tick, while the silence of seat 1 hands it to a bot.
        for (double now = room.Tick() / 60.0; now < until; now += 1.0 / 60)
        {
            room.Heard(0, now);
            room.Advance(now);
        }
    };
    run(7);
    EXPECT_TRUE(ApplyStep(session, room, 0));
    EXPECT_TRUE(session.IsDropped(1));
    room.RequestHandover(1, 7); // from here on the client hears nothing
    run(8.5);
    room.Leave(1);
    run(8.6);
    // The session still believes in an open span. This single step has to tell it that the span
    // ended, or the ticks after the handover would differ from the relay's.
    EXPECT_TRUE(ApplyStep(session, room, 0));
    for (std::int32_t tick = 0; tick < room.Tick(); ++tick)
        ASSERT_EQ(session.IsDroppedAt(1, tick), room.Bots().BotAt(1, tick)) << tick;
}

// Who comes back with a new ticket hears steps only, and must run the race of the others.
TEST(BotSpans, AreAllNamedWithinAFewSteps)
{
    constexpr std::int32_t Spans = 6;
    RaceRoom room(1, TestKey, 4, 3, 0);
    for (std::int32_t slot = 0; slot < 4; ++slot)
        room.Join(slot, 0);
    double now = 0;
    for (std::int32_t span = 0; span < Spans; ++span)
    {
        // Seven seconds of silence are enough for seats 1 to 3 to be dropped; the handover after
        // them closes the span, so each round adds one span per seat.
        for (const double until = now + 7; now < until; now += 1.0 / 60)
        {
            room.Heard(0, now);
            room.Advance(now);
        }
        for (std::int32_t slot = 1; slot < 4; ++slot)
            room.RequestHandover(slot, now);
    }
    LockstepSession session(4, 0, 3);
    // The room does not advance between these steps, so what one step leaves out of the 18 spans
    // has to come with a later write.
    for (std::int32_t step = 0; step < Spans; ++step)
        EXPECT_TRUE(ApplyStep(session, room, 0));
    for (std::int32_t slot = 1; slot < 4; ++slot)
    {
        ASSERT_EQ(room.Bots().Count(slot), Spans);
        for (std::int32_t tick = 0; tick < room.Tick(); ++tick)
            ASSERT_EQ(session.IsDroppedAt(slot, tick), room.Bots().BotAt(slot, tick)) << tick;
    }
}

TEST(RaceRoom, ClosesTicksByTheClockAndHandsSilentSeatsToBots)
{
    RaceRoom room(1, TestKey, 4, 3, 100);
    for (int slot = 0; slot < 3; ++slot)
        room.Join(slot, 100);
    EXPECT_EQ(room.Advance(114.9), 0);
    // The room waits 15 seconds for the missing fourth player, then starts without it; seat 3
    // belongs to a bot from tick 0.
    EXPECT_EQ(room.Advance(115), 0); // begins now
    EXPECT_TRUE(room.IsDropped(3));
    EXPECT_EQ(room.DropTick(3), 0);
    EXPECT_EQ(room.Advance(116), 60);
    EXPECT_EQ(room.Advance(116), 0);
    EXPECT_TRUE(room.IsDropped(0)); // silent since second 100
    // While a bot drives, missing input is no longer late, so the count stands still although
    // ticks go on closing.
    const std::int32_t late = room.LateCount(0);
    room.Heard(1, 117);
    room.Advance(117);
    EXPECT_EQ(room.LateCount(0), late);

    const std::int32_t back = room.RequestHandover(0, 117);
    EXPECT_EQ(back, room.Tick() + RaceRoom::HandoverMarginTicks);
    // Asking again must not push the handover back, or a client that repeats its request would
    // never get its seat.
    EXPECT_EQ(room.RequestHandover(0, 117), back);
    // After 83 seconds without a word from anyone the room closes and does not run the 4980 ticks
    // it is behind.
    EXPECT_EQ(room.Advance(200), 0);
    EXPECT_TRUE(room.Closed());
}

TEST(RaceReconnect, RejoinsAfterSilenceAndGivesUpOnlyOnRepeatedRejects)
{
    RaceReconnect policy(1, false);
    LockstepSession session(2, 0, 3);
    policy.Arm(0);
    for (const double now : {0.1, 0.7, 1.3, 1.8}) // anybody can write these
        policy.OnReject(RaceProtocol::RejectReason::RaceOver, now);
    EXPECT_EQ(policy.Phase(), LinkPhase::Live);
    EXPECT_EQ(policy.Tick(1.9, &session, true), LinkAction::None);
    // Two seconds without a step start the rejoin on a fresh socket; repeats follow after a short
    // wait and keep that socket.
    EXPECT_EQ(policy.Tick(2, &session, true), LinkAction::FreshSocket | LinkAction::SendRejoin);
    EXPECT_EQ(policy.Tick(2.19, &session, true), LinkAction::None);
    EXPECT_EQ(policy.Tick(2.31, &session, true), LinkAction::SendRejoin);
    for (const double now : {3.0, 3.2, 3.5})
        policy.OnReject(RaceProtocol::RejectReason::RaceOver, now);
    EXPECT_NE(policy.Phase(), LinkPhase::Gone);
    // A reject for another reason neither ends the race nor wipes out the three RaceOver before
    // it; the fourth of those, 1.2 seconds after the first, does end it.
    policy.OnReject(RaceProtocol::RejectReason::Stale, 4.5);
    EXPECT_NE(policy.Phase(), LinkPhase::Gone);
    policy.OnReject(RaceProtocol::RejectReason::RaceOver, 4.2);
    EXPECT_EQ(policy.Phase(), LinkPhase::Gone);
}

// A relay that sends its steps to an old address answers pings from the new one.
TEST(RaceReconnect, TakesNoPongForALiveRace)
{
    const Crypto::HmacKey key(TestKey);
    RaceRoom room(1, TestKey, 1, 3, 0);
    room.Join(0, 0);
    room.Advance(0.5);
    LockstepSession session(1, 0, 3);
    RaceReconnect policy(1, false);
    policy.Arm(0);
    std::array<std::uint8_t, RaceProtocol::MaxPacket> buffer;
    const auto hear = [&](std::int32_t length, double now)
    {
        const auto sealed = static_cast<std::size_t>(RaceProtocol::Seal(buffer, length, key));
        return RaceClientProtocol::Apply(std::span(buffer).first(sealed), key, &session, &policy, now).Type;
    };
    const auto pong = [&](double now) { return hear(RaceProtocol::WritePing(buffer, RaceMsg::Pong, 1, 0, 0, 0), now); };

    EXPECT_EQ(pong(1.5), RaceMsg::Pong); // all that comes before the race begins
    EXPECT_EQ(policy.Tick(3, &session, true), LinkAction::None);
    EXPECT_EQ(hear(room.WriteStepFor(buffer, 0), 3), RaceMsg::Step);
    // The pong comes 0.1 seconds before the check, yet the two seconds are counted from the step
    // at 3.
    EXPECT_EQ(pong(4.9), RaceMsg::Pong);
    EXPECT_EQ(policy.Tick(5, &session, true), LinkAction::FreshSocket | LinkAction::SendRejoin);
}

TEST(TimeSync, SkipsAndCatchesUpGently)
{
    TimeSync sync;
    // A lag of 13 ticks is made up in one call, while being 6 ahead costs just three skipped
    // frames in 480.
    EXPECT_EQ(sync.Advance(0, 13, false), 13);
    sync.Reset();
    std::int32_t skipped = 0;
    for (int frame = 0; frame < 240 * 2; ++frame)
        skipped += sync.Advance(12, 6, false) == 0 ? 1 : 0;
    EXPECT_EQ(skipped, 3);
}

TEST(DelayGovernor, RisesAtOnceAndKeepsItsFloor)
{
    DelayGovernor lead(4, {1, 30, 2, 1, 20});
    EXPECT_TRUE(lead.SetFloor(8));
    EXPECT_EQ(lead.Delay(), 8);
    // However long all goes well, the delay does not sink below its floor of 8; two misses among
    // 120 then lift it to 10.
    for (int i = 0; i < 120 * 20 * 3; ++i)
        lead.Observe(true);
    EXPECT_EQ(lead.Delay(), 8);
    for (int i = 0; i < 120; ++i)
        lead.Observe(i != 50 && i != 51);
    EXPECT_EQ(lead.Delay(), 10);
}
