/*
 * Runs a predicting client against a relay in the same process and compares race checksums.
 * Device.Hear closes one relay tick and hands the resulting step to the session, and the stepper's
 * Advance or FastForward then moves the race, going back where a guess was wrong. Two devices that
 * heard the same inputs must reach the same checksum at the same tick, whenever each of them
 * learned of a bot span. Further tests cover the lead after a fast-forward, single presses, the
 * finish and heap use.
 */
#include <gtest/gtest.h>

#include "../Race/RaceScene.h"
#include "Core/Net/PredictiveStepper.h"
#include "Core/Net/RaceRoom.h"
#include "Core/Net/RemoteInput.h"
#include "HeapUse.h"

using namespace Tornik;
using namespace Tornik::Core;
using namespace Tornik::Core::Net;

namespace
{
constexpr double Frame = 1.0 / 60;

// A device in a race of two. The relay hears inputs that only chance knows, so most guesses are wrong.
class Device : public ILockstepLink
{
public:
    explicit Device(std::int32_t lead = 4)
    {
        _room.Join(0, 0);
        _room.Join(1, 0);
        const auto track = CatalogueCourse(0, 10);
        std::vector<RaceEntrant> entrants;
        for (std::int32_t seat = 0; seat < 2; ++seat)
            entrants.push_back(
                {.Name = "",
                 .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                 .Input = std::make_shared<RemoteInput>(Session, seat, std::make_shared<RestlessInput>(seat)),
                 .IsPlayer = true});
        _race = std::make_unique<RaceSim>(track, std::move(entrants), 7);
        // The device is its own link: what the stepper sends ends in Sent and does not reach the
        // room, which gets the inputs of Hear instead.
        Stepper = std::make_unique<PredictiveStepper>(*Session, *_race, *this, 2, lead, 240, 6);
    }

    void RunTo(std::int32_t tick)
    {
        // The relay's tick decides the end, not the session's, which runs ahead by the lead.
        while (_room.Tick() < tick)
        {
            Hear();
            Stepper->Advance(Frame, 0);
        }
    }
    void Hear() // of one more tick
    {
        // Half a tick beyond the boundary keeps rounding from closing one tick too few or too
        // many: at tick 10 the time is 11.5 frames, and the room closes up to 11.
        const double now = (_room.Tick() + 1.5) * Frame;
        for (std::int32_t seat = 0; seat < 2; ++seat)
        {
            const auto input = static_cast<std::uint8_t>(_dice.NextUInt() & 0x87);
            _room.ReceiveInput(seat, _room.Tick() + 1, 0, {&input, 1}, now);
        }
        _room.Advance(now);
        std::array<std::uint8_t, RaceProtocol::MaxPacket> buffer;
        const auto length = static_cast<std::size_t>(_room.WriteStepFor(buffer, 0));
        ByteReader step(std::span<const std::uint8_t>(buffer).subspan(1, length - 1));
        ASSERT_TRUE(Session->ApplyServerStep(step));
    }
    [[nodiscard]] std::uint64_t Checksum() const { return _race->Checksum(); }
    [[nodiscard]] std::uint64_t ChecksumAt(std::int32_t tick) const
    {
        std::uint64_t checksum = 0;
        // A tick that is not confirmed, or no longer kept, fails the test here; without this two
        // zeros could pass for equal checksums.
        EXPECT_TRUE(Stepper->ConfirmedChecksumAt(tick, checksum));
        return checksum;
    }
    void SendInputs(const LockstepSession&, std::int32_t startTick, std::span<const std::uint8_t> frames) override
    {
        // A tick that is sent again overwrites its own entry, so counting in Sent counts ticks and
        // not packets.
        for (const std::uint8_t frame : frames)
            Sent[static_cast<std::size_t>(startTick++)] = frame;
    }

    std::shared_ptr<LockstepSession> Session = std::make_shared<LockstepSession>(2, 0, 3);
    std::unique_ptr<PredictiveStepper> Stepper;
    std::vector<std::uint8_t> Sent = std::vector<std::uint8_t>(LockstepSession::Capacity); // by tick

private:
    RaceRoom _room{1, {}, 2, 3, 0};
    // The same seed for each device, and two draws per Hear, give them the same inputs, which is
    // what makes their checksums comparable.
    DeterministicRandom _dice{3};
    std::unique_ptr<RaceSim> _race;
};
}

TEST(PredictiveStepper, MendsWhatItLearnsLate)
{
    Device late;
    late.RunTo(900);
    late.Session->ApplyBotSpan(1, 420, 500); // far behind the kept ticks
    late.RunTo(950);
    late.Session->ApplyBotSpan(1, 640, 700); // whose keyframe was saved twice, at first without the other span
    late.RunTo(1000);

    // Knows both spans before the first tick, so it needs rollbacks for wrong guesses but no
    // resync.
    Device early;
    early.Session->ApplyBotSpan(1, 420, 500);
    early.Session->ApplyBotSpan(1, 640, 700);
    early.RunTo(1000);
    EXPECT_EQ(late.ChecksumAt(960), early.ChecksumAt(960));
    EXPECT_EQ(late.Stepper->Counts().Resyncs, 2);
    EXPECT_EQ(early.Stepper->Counts().Resyncs, 0);
    EXPECT_GT(early.Stepper->Counts().Rollbacks, 100);

    // Shows that the spans do change the race; if they did not, the equal checksums above would
    // prove nothing.
    Device without;
    without.RunTo(1000);
    EXPECT_NE(without.ChecksumAt(960), early.ChecksumAt(960));
}

// A rollback that ends where a fast-forward has stopped changes the state that was saved there.
TEST(PredictiveStepper, GoesOnFromTheMendedStateAfterAFastForward)
{
    Device late;
    Device early;
    early.Session->ApplyBotSpan(1, 100, 200);
    for (Device* const device : {&late, &early})
    {
        // 700 ticks are heard before any is run, so the race starts with a backlog that
        // FastForward works off.
        for (int tick = 0; tick < 700; ++tick)
            device->Hear();
        while (device->Session->Tick() < 300)
            device->Stepper->FastForward(120);
    }
    late.Session->ApplyBotSpan(1, 100, 200);
    late.Stepper->FastForward(10);
    EXPECT_EQ(late.ChecksumAt(300), early.ChecksumAt(300));
    // Both devices return to a saved state. If late had kept the one from before its mend, the
    // span from 100 to 200 would be missing again at tick 720.
    late.Session->ApplyBotSpan(1, 305, 306); // back to the keyframe
    early.Session->ApplyBotSpan(1, 305, 306);
    late.RunTo(750);
    early.RunTo(750);
    EXPECT_EQ(late.ChecksumAt(720), early.ChecksumAt(720));
}

// Who comes back waits for that: until then a bot goes on driving.
TEST(PredictiveStepper, LeadsAgainRightAfterAFastForward)
{
    // 60 backlogs in a row are tried, because what remains after portions of 30 differs with each;
    // a single Advance must then restore the full lead of 4.
    for (int missed = 61; missed <= 120; ++missed)
    {
        Device device;
        for (int tick = 0; tick < missed; ++tick)
            device.Hear();
        while (device.Stepper->NeedsFastForward())
            device.Stepper->FastForward(30);
        device.Stepper->Advance(Frame, 0);
        EXPECT_GE(device.Session->Tick(), device.Session->ServerKnown() + 4) << missed;
    }
}

TEST(PredictiveStepper, KeepsOneTapOnePress)
{
    constexpr std::uint8_t tap = 1 | LockstepSession::HeldMask;
    Device device(20);
    std::array<std::uint8_t, 4> frames{};
    std::array<std::uint8_t, RaceProtocol::MaxPacket> buffer;
    // A step written by hand, two frames for each of two seats, starts the race without the room.
    const auto length = static_cast<std::size_t>(RaceProtocol::WriteStep(buffer, 1, 2, 2, frames, {}));
    ByteReader step(std::span<const std::uint8_t>(buffer).subspan(1, length - 1));
    ASSERT_TRUE(device.Session->ApplyServerStep(step));
    const std::int32_t steps = device.Stepper->Advance(Frame, tap); // the race begins: up to the lead at once
    EXPECT_GT(steps, 20);
    // One call runs more than 20 ticks with the same input. Just the first may carry the press,
    // and the others go on holding; copying the input would press on each of them.
    EXPECT_EQ(std::ranges::count(device.Sent, tap), 1);
    EXPECT_GE(std::ranges::count(device.Sent, LockstepSession::HeldMask), steps - 2);
}

TEST(PredictiveStepper, TakesNoGuessForTheFinish)
{
    Device device(8);
    const auto isOver = [&] { return device.Stepper->FinishedConfirmed(); };
    while (!isOver())
    {
        // Stops a race that never ends, and does so before a tick could index past the end of
        // Sent.
        ASSERT_LT(device.Session->Tick(), LockstepSession::Capacity - 100);
        for (int tick = 0; tick < 6 && !isOver(); ++tick) // the truth comes between two frames, too
            device.Hear();
        for (int tick = 0; tick < 6 && !isOver(); ++tick)
            device.Stepper->Advance(Frame, 0);
    }
    // The finish rests on confirmed input, so a further Advance must leave the race as it is.
    const std::uint64_t finish = device.Checksum();
    device.Stepper->Advance(Frame, 0);
    EXPECT_EQ(device.Checksum(), finish);
}

TEST(PredictiveStepper, TakesNoMemoryBetweenKeyframes)
{
    Device device;
    device.RunTo(610);
    // Measured after 610 ticks, when the buffers have grown to their size. The count of rollbacks
    // below shows that the stretch did the work that could have taken memory.
    const int before = Tests::HeapUse();
    const std::int32_t rollbacks = device.Stepper->Counts().Rollbacks;
    device.RunTo(890);
    EXPECT_EQ(Tests::HeapUse(), before);
    EXPECT_GT(device.Stepper->Counts().Rollbacks, rollbacks + 50);
}
