#pragma once

#include <functional>
#include <map>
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
class DeviceRace final : private Core::Net::ILockstepLink
{
public:
    DeviceRace(std::shared_ptr<Core::Net::LockstepSession> session, std::unique_ptr<Core::RaceSim> race,
               Core::Net::ILockstepLink& link)
        : _session(std::move(session)), _race(std::move(race)), _link(link),
          _stepper(*_session, *_race, *this, 2, 1, 240, 6),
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

    // Buttons pressed while the player drove, and how many of them the others never saw.
    struct Presses
    {
        std::int32_t All = 0;
        std::int32_t Lost = 0;
    };
    [[nodiscard]] Presses CountPresses() const
    {
        Presses presses;
        for (const auto& [tick, sent] : _sent)
        {
            std::uint8_t seen = 0;
            if ((sent & ~Core::Net::LockstepSession::HeldMask) == 0 ||
                !_session->TryGetInput(_session->LocalSlot(), tick, seen))
                continue;
            ++presses.All;
            presses.Lost += seen != sent ? 1 : 0;
        }
        return presses;
    }

    [[nodiscard]] bool CaughtUp() const
    {
        return !_stepper.NeedsFastForward() && _stepper.Begun() && _stepper.Behind() == 0;
    }
    [[nodiscard]] bool Done() const { return _stepper.FinishedConfirmed(); }
    [[nodiscard]] const Core::RaceSim& Race() const { return *_race; }
    [[nodiscard]] const Core::Net::PredictiveStepper& Stepper() const { return _stepper; }

private:
    void SendInputs(const Core::Net::LockstepSession& session, std::int32_t startTick,
                    std::span<const std::uint8_t> frames) override
    {
        for (std::size_t i = 0; i < frames.size(); ++i)
            _sent[startTick + static_cast<std::int32_t>(i)] = frames[i];
        _link.SendInputs(session, startTick, frames);
    }

    std::shared_ptr<Core::Net::LockstepSession> _session;
    std::unique_ptr<Core::RaceSim> _race;
    Core::Net::ILockstepLink& _link;
    std::map<std::int32_t, std::uint8_t> _sent; // by tick
    Core::Net::PredictiveStepper _stepper;
    Core::RestlessInput _fingers;
    std::int32_t _reported = 0;
};
}
