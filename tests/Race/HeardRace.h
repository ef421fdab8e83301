#pragma once

#include <gtest/gtest.h>
#include <memory>
#include <vector>

#include "Base/Files.h"
#include "Bots/BotInput.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Race/IConfirmedView.h"
#include "Core/Race/RaceEvents.h"
#include "Race/RaceCues.h"
#include "TestSupport.h"

namespace Tornik::Race
{
// A race of eight bots, as the first of them hears it.
class HeardRace : public testing::Test, public Core::IConfirmedView
{
protected:
    HeardRace()
    {
        const auto file = Core::TrackFile::Parse(Files::ReadText(Tests::SourceFile("assets/tracks/alpler-02.json")));
        const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(file.Specs()));
        std::vector<Core::RaceEntrant> entrants;
        for (std::uint32_t i = 0; i < 8; ++i)
            entrants.push_back({.Name = "bot",
                                .Sim = std::make_shared<Core::RunnerSim>(Core::MovementParams(), track),
                                .Input = std::make_shared<Bots::BotInput>(Bots::BotProfile::Hard(), i + 1),
                                .IsPlayer = i == 0});
        Race = std::make_unique<Core::RaceSim>(track, std::move(entrants), 7);
        Cues = std::make_unique<RaceCues>(*Race, *this, Elements);
    }

    std::int32_t PlayerIndex() const override { return 0; }
    const Core::RunnerState& ConfirmedRunner(std::int32_t runner) const override { return Runner(runner); }
    std::int32_t ConfirmedTick() const override { return Race->Tick(); }
    float ConfirmedLagSeconds() const override { return 0; }
    const Core::RaceEvents& Events() const override { return News; }

    Core::RunnerState& Runner(std::int32_t runner) const
    {
        return Race->Entrants()[static_cast<std::size_t>(runner)].Sim->State();
    }
    std::vector<RaceCue> Hear(float seconds = 1.0f / 60)
    {
        News.Look(*Race, *this);
        const auto cues = Cues->Observe({seconds, Race->RankOf(0), 0});
        return {cues.begin(), cues.end()};
    }
    std::vector<Services::Audio::SfxKind> HearKinds(float seconds = 1.0f / 60)
    {
        std::vector<Services::Audio::SfxKind> kinds;
        for (const RaceCue& cue : Hear(seconds))
            kinds.push_back(cue.Kind);
        return kinds;
    }

    const std::vector<Core::Element> Elements = std::vector(8, Core::Element::Ice);
    std::unique_ptr<Core::RaceSim> Race;
    Core::RaceEvents News;
    std::unique_ptr<RaceCues> Cues;
};
}
