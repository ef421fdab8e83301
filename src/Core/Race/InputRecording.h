#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "Core/Race/IRunnerInput.h"

namespace Tornik::Core
{
// Passes on what another source says and keeps it: one packed frame per tick of the race.
class InputRecorder : public IRunnerInput
{
public:
    explicit InputRecorder(std::shared_ptr<IRunnerInput> inner) : _inner(std::move(inner)) { _frames.reserve(4096); }

    RunnerInputFrame Next(const RunnerState& state, const TrackQuery& track, std::int32_t tick) override
    {
        const RunnerInputFrame frame = _inner->Next(state, track, tick);
        _frames.push_back(frame.Pack());
        return frame;
    }

    [[nodiscard]] std::span<const std::uint8_t> Frames() const { return _frames; }

private:
    std::shared_ptr<IRunnerInput> _inner;
    std::vector<std::uint8_t> _frames;
};

// Steers by a recording. It gives the same race only with the same course, entrants, seed and tunings. After its end
// the runner does nothing more.
class InputReplay : public IRunnerInput
{
public:
    // The frames aren't copied.
    explicit InputReplay(std::span<const std::uint8_t> frames) : _frames(frames) {}

    RunnerInputFrame Next(const RunnerState&, const TrackQuery&, std::int32_t tick) override
    {
        const auto index = static_cast<std::size_t>(tick);
        return index < _frames.size() ? RunnerInputFrame::Unpack(_frames[index]) : RunnerInputFrame::None;
    }

private:
    std::span<const std::uint8_t> _frames;
};
}
