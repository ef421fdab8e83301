#pragma once

#include <memory>
#include <vector>

#include "Core/Net/RaceRoomHost.h"
#include "Core/Net/RaceTicket.h"
#include "DeviceRace.h"
#include "TestRelay.h"

namespace Tornik::Tests
{
// Runs the race from what the relay has closed, and so knows what every client should see.
class TestReferee final : public Core::Net::IRoomReferee
{
public:
    TestReferee(const Core::Net::RaceRoom& room, const Core::Net::RaceSetup& setup, const Course& course)
        : _room(room), _session(std::make_shared<Core::Net::LockstepSession>(setup.Humans, 0, setup.Delay)),
          _race(OnlineRaceOf(_session, course, setup.Seed, setup.Elements, setup.Match()))
    {
        _race->LastTick = Core::Net::LockstepSession::LastTick;
    }

    void StepTo(std::int32_t tick) override
    {
        const Core::Net::BotSpans& bots = _room.Bots();
        for (std::int32_t slot = 0; slot < _room.Players(); ++slot)
        {
            for (std::int32_t k = 0; k < bots.Count(slot); ++k)
                _session->ApplyBotSpan(slot, bots.From(slot, k), bots.To(slot, k));
            for (std::int32_t known = _session->KnownUpTo(slot); known < tick; ++known)
            {
                std::uint8_t input = 0;
                (void)_room.TryFrame(slot, known, input); // where a bot drives nobody asks for it
                _session->ReceiveInputsStrided(slot, known, {&input, 1}, 0, 1, 1);
            }
        }
        while (_session->Tick() < tick && !_race->Finished())
        {
            if (_session->Tick() % 60 == 0)
                _checksums.push_back(_race->Checksum());
            _race->Step();
            _session->Advance();
        }
    }
    bool Check(std::int32_t tick, std::uint64_t checksum) override
    {
        const auto second = static_cast<std::size_t>(tick / 60);
        return tick % 60 == 0 && (second >= _checksums.size() || _checksums[second] == checksum);
    }
    [[nodiscard]] bool Finished() const override { return _race->Finished(); }

    [[nodiscard]] const Core::RaceSim& Race() const { return *_race; }

    // For every race that a relay opens.
    [[nodiscard]] static TestRelay::MakeReferee For(FindCourse courses)
    {
        return [courses = std::move(courses)](const Core::Net::RaceRoom& room, const Core::Net::RaceSetup& setup)
        { return std::make_unique<TestReferee>(room, setup, courses(setup.World, setup.Level)); };
    }

private:
    const Core::Net::RaceRoom& _room;
    std::shared_ptr<Core::Net::LockstepSession> _session;
    std::unique_ptr<Core::RaceSim> _race;
    std::vector<std::uint64_t> _checksums; // at the start of every second
};
}
