#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "Services/Perf/FramePolicy.h"
#include "Services/Perf/PerfSummary.h"
#include "Services/Perf/PowerWatch.h"

namespace Tornik::Services::Perf
{
// Sums up how the game runs, from when the player comes until they go. Then it is a line that waits to be sent.
class PerfTelemetry
{
public:
    static constexpr const char* LastFile = "perf-last.json";
    static constexpr std::size_t MostPending = 20;
    static constexpr double ShortestSeconds = 5;

    static inline std::function<std::string()> PadReport; // the gamepads of this run, when there is anybody to ask

    void Begin(std::int32_t panelHz);
    void Frame(FrameContext context, float ms, std::int32_t thermalStep);
    void Note(const PowerReading& power, std::int32_t thermalStep);
    void Note(GraphicsChoice choice); // and what is applied now
    void NoteRaceRate(std::int32_t rate);
    void End(); // writes it down

    // The race that runs, or the last one.
    struct Race
    {
        FrameStats Frames;
        std::int32_t HottestStep = 0;
    };
    void BeginRace();
    [[nodiscard]] const Race& LastRace() const { return _race; }

private:
    PerfSummary _summary;
    Race _race;
    double _begun = 0; // real time
};
}
