#include "Bots/DeterminismProbe.h"

#include <array>
#include <bit>
#include <cmath>
#include <memory>
#include <vector>

#include "Base/Format.h"
#include "Bots/BotInput.h"
#include "Core/Levels/LevelGrammar.h"
#include "Core/Levels/PieceLibrary.h"
#include "Core/Race/DMath.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Bots::DeterminismProbe
{
using namespace Core;

namespace
{
constexpr std::size_t TraceRoom = 1 << 20;

std::unique_ptr<RaceSim> ReferenceRace()
{
    const PieceList pieces = LevelGrammar::Generate(ReferenceLevel, ReferenceSeed, LevelGrammar::Mountain());
    const auto track = std::make_shared<const TrackProfile>(TrackProfile::Build(PieceLibrary::Specs(pieces)));
    std::vector<RaceEntrant> entrants;
    for (const BotProfile& profile :
         {BotProfile::Hard(), BotProfile::Medium(), BotProfile::Medium(), BotProfile::Easy()})
    {
        const auto i = static_cast<std::uint32_t>(entrants.size());
        entrants.push_back({.Name = Format("R{0}", i),
                            .Sim = std::make_shared<RunnerSim>(MovementParams{}, track),
                            .Input = std::make_shared<BotInput>(profile, ReferenceSeed + 31 * i),
                            .IsPlayer = i == 0});
    }
    return std::make_unique<RaceSim>(track, std::move(entrants), ReferenceSeed);
}

std::string Bits(float v)
{
    return FormatNumber(static_cast<std::int64_t>(std::bit_cast<std::uint32_t>(v)), "X8");
}
}

std::string Result::Short() const
{
    const auto start = [](std::uint64_t hash) { return SimHash::Hex(hash).substr(0, 8); };
    return Format("sim {0} · math {1} · libm {2} · {3} adim", start(Sim), start(Math), start(Libm), Ticks);
}

Result Run()
{
    const auto race = ReferenceRace();
    std::int32_t steps = 0;
    for (; steps < MaxTicks && !race->Finished(); ++steps)
        race->Step();
    return {race->Checksum(), MathProbe(), LibmProbe(), steps};
}

std::string Trace()
{
    const auto race = ReferenceRace();
    std::string text;
    text.reserve(TraceRoom);
    for (std::int32_t step = 0; step < MaxTicks && !race->Finished(); ++step)
    {
        race->Step();
        text += Format("{0} {1}", step, SimHash::Hex(race->Checksum()));
        for (std::size_t i = 0; i < race->Entrants().size(); ++i)
        {
            const RunnerState& s = race->StateOf(i);
            text += Format(" r{0}={1},{2},{3},{4},{5},{6}", i, Bits(s.X), Bits(s.Y), Bits(s.Speed), Bits(s.VelY),
                           Bits(s.StunRemaining), static_cast<std::int32_t>(s.HeldItem));
        }
        text += '\n';
    }
    return text;
}

std::uint64_t MathProbe()
{
    SimHash hash;
    float sum = 0.1f;
    for (int i = 0; i < 4096; ++i)
    {
        const float x = static_cast<float>(i) * 0.0137f - 28;
        const float c = DMath::Cos(x);
        const float s = DMath::Sin(x * 0.37f);
        const float a = DMath::Atan2(s, c + 1.5f);
        const float r = std::sqrt(x * x + 1);
        // Whoever fuses or reorders these gets another sum.
        sum = r * 0.001f + ((sum + (c * 1.0000001f + s * 0.9999999f)) * 0.5f + a * -0.25f);
        for (const float v : {c, s, a, r, sum})
            hash.Add(v);
    }
    return hash.Value;
}

std::uint64_t LibmProbe()
{
    SimHash hash;
    for (int i = 0; i < 1024; ++i)
    {
        const double a = i * 0.0193 - 9.7;
        for (const double v : {std::cos(a), std::sin(a), std::pow(std::abs(a) + 1, 0.37), std::exp(a * 0.1)})
            hash.Add(static_cast<float>(v));
    }
    return hash.Value;
}
}
