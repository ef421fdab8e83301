#include "Bots/PlayabilityValidator.h"

#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Race/RunnerSim.h"

namespace Tornik::Bots::PlayabilityValidator
{
using namespace Core;

std::string Result::ToText() const
{
    return Format("usta temiz %{0:0} (dusus {1}, carpma {2}), orta temiz %{3:0} (dusus {4}), usta sure {5:0.0} s",
                  MasterClean * 100, MasterFalls, MasterCrashes, AverageClean * 100, AverageFalls, MasterSeconds);
}

Result Check(const std::shared_ptr<const TrackProfile>& track, std::int32_t runs)
{
    Result result{};
    std::int32_t masterClean = 0;
    std::int32_t averageClean = 0;
    float masterTicks = 0;
    for (std::int32_t i = 0; i < runs; ++i)
    {
        const SoloRun master = Run(track, BotProfile::Hard(), static_cast<std::uint32_t>(7001 + 13 * i));
        const SoloRun average = Run(track, BotProfile::Medium(), static_cast<std::uint32_t>(9001 + 17 * i));
        masterClean += master.End.FallCount == 0;
        averageClean += average.End.FallCount == 0;
        masterTicks += static_cast<float>(master.Ticks);
        result.MasterFalls += master.End.FallCount;
        result.AverageFalls += average.End.FallCount;
        result.MasterCrashes += master.End.ObstacleHits;
    }
    result.MasterClean = static_cast<float>(masterClean) / static_cast<float>(runs);
    result.AverageClean = static_cast<float>(averageClean) / static_cast<float>(runs);
    result.MasterSeconds = masterTicks / static_cast<float>(runs) * TickSeconds;
    return result;
}

Result Check(const PieceList& pieces, std::int32_t runs)
{
    return Check(std::make_shared<const TrackProfile>(TrackProfile::Build(PieceLibrary::Specs(pieces))), runs);
}

SoloRun Run(const std::shared_ptr<const TrackProfile>& track, const BotProfile& profile, std::uint32_t seed)
{
    constexpr float SlowestPace = 3; // metres per second
    constexpr std::int32_t Spare = 600;
    RunnerSim runner({}, track);
    BotInput bot(profile, seed);
    const std::int32_t limit = WholeTicks(track->Length() / SlowestPace) + Spare;
    std::int32_t tick = 0;
    for (; tick < limit && !runner.State().Finished; ++tick)
        runner.Step(bot.Next(runner.State(), runner.Track(), tick), tick);
    return {runner.State(), tick};
}
}
