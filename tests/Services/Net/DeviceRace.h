#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "../../Core/Race/RaceScene.h"
#include "Bots/OnlineLineup.h"
#include "Core/Net/PredictiveStepper.h"
#include "Core/Net/RemoteInput.h"

// An online race as the race scene runs it, without pictures.
namespace Tornik::Tests
{
struct Course
{
    std::shared_ptr<const Core::TrackProfile> Track;
    Core::ItemKind SignatureItem = Core::ItemKind::None; // of its world
};
using FindCourse = std::function<Course(std::int32_t world, std::int32_t level)>;

// A short one stands for every level.
inline Course ShortCourse(std::int32_t world, std::int32_t level)
{
    return {Core::CatalogueCourse(static_cast<std::size_t>(world * 7 + level), 6)};
}

// Whoever takes part, and the relay's referee, make the same race of the same start.
inline std::unique_ptr<Core::RaceSim> OnlineRaceOf(const std::shared_ptr<Core::Net::LockstepSession>& session,
                                                   const Course& course, std::uint32_t seed,
                                                   std::span<const std::int32_t> elements,
                                                   const Core::Modes::MatchConfig& match)
{
    const auto input = [&](std::int32_t seat, std::shared_ptr<Bots::BotInput> fallback)
    { return std::make_shared<Core::Net::RemoteInput>(session, seat, std::move(fallback)); };
    auto entrants = Bots::OnlineLineup::Build(
        course.Track, {},
        {.Count = session->PlayerCount(), .Player = session->LocalSlot(), .Elements = elements, .Input = input}, match,
        seed, [](std::int32_t) { return std::string(); });
    auto race = std::make_unique<Core::RaceSim>(course.Track, std::move(entrants), seed);
    race->Items().SignatureItem = course.SignatureItem;
    return race;
}

// One device in its race, with a player who presses buttons by chance.
class DeviceRace
{
public:
    DeviceRace(std::shared_ptr<Core::Net::LockstepSession> session, std::unique_ptr<Core::RaceSim> race,
               Core::Net::ILockstepLink& link)
        : _session(std::move(session)), _race(std::move(race)), _stepper(*_session, *_race, link, 2, 1, 240, 6),
          _fingers(50 + static_cast<std::uint32_t>(_session->LocalSlot()))
    {
    }

    void Frame()
    {
        constexpr std::int32_t catchUpTicks = 120;
        if (_stepper.NeedsFastForward())
        {
            _stepper.FastForward(catchUpTicks);
            return;
        }
        const auto pressed = _fingers.Next(_race->Entrants()[0].Sim->State(), _race->Query(), 0);
        _stepper.Advance(1.0 / 60, pressed.Pack());
    }

    struct Report
    {
        std::int32_t Tick;
        std::uint64_t Checksum;
    };
    // For the relay, every second of the race once.
    std::optional<Report> TakeReport()
    {
        const std::int32_t tick = _stepper.Confirmed() / 60 * 60;
        std::uint64_t checksum = 0;
        if (tick <= _reported || !_stepper.ConfirmedChecksumAt(tick, checksum))
            return {};
        _reported = tick;
        return Report{tick, checksum};
    }

    [[nodiscard]] bool CaughtUp() const
    {
        return !_stepper.NeedsFastForward() && _stepper.Begun() && _stepper.Behind() == 0;
    }
    [[nodiscard]] bool Done() const { return _stepper.FinishedConfirmed(); }
    [[nodiscard]] const Core::RaceSim& Race() const { return *_race; }
    [[nodiscard]] const Core::Net::PredictiveStepper& Stepper() const { return _stepper; }

private:
    std::shared_ptr<Core::Net::LockstepSession> _session;
    std::unique_ptr<Core::RaceSim> _race;
    Core::Net::PredictiveStepper _stepper;
    Core::RestlessInput _fingers;
    std::int32_t _reported = 0;
};
}
