// Makes the fifty story tracks from the level sets: BuildTracks ASSETS writes those that changed below that folder and
// says what is wrong with any of them, by the rules for levels and item boxes and by letting bots run them.
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/LevelRules.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Track/TrackProfile.h"

using namespace Tornik;
using namespace Tornik::Core;

namespace
{
struct Job
{
    const BoxWorld* World;
    int Level;
    TrackFile File = {};
    float Length = 0;
    float Seconds = 0; // that a strong bot takes, alone
    std::vector<std::string> Faults = {};
};

bool IsAboutBoxes(LevelRules::Rule rule)
{
    using enum LevelRules::Rule;
    return rule == FirstBox || rule == BoxGap || rule == FinalBox;
}

bool IsTutorial(const Job& job)
{
    return job.World->World == 0 && job.Level == 1;
}

void Build(Job& job)
{
    try
    {
        const PieceList pieces = job.World->Pieces(job.Level);
        job.File = {job.World->ChapterName(job.Level), {pieces.begin(), pieces.end()}};
        const auto track = std::make_shared<const TrackProfile>(TrackProfile::Build(job.File.Specs()));
        job.Length = track->Length();
        job.Faults = BoxLayoutGrammar::Check(*track);
        std::ranges::move(BoxLayoutGrammar::PlacementIssues(*track), std::back_inserter(job.Faults));
        bool areBoxesBad = !job.Faults.empty();
        for (const auto& violation : IsTutorial(job) ? LevelRules::CheckTutorial(*track) : LevelRules::Check(*track))
        {
            job.Faults.push_back(violation.ToText());
            areBoxesBad |= IsAboutBoxes(violation.Broken);
        }
        const auto bots = Bots::PlayabilityValidator::Check(track);
        job.Seconds = bots.MasterSeconds;
        if (!bots.Passes())
            job.Faults.push_back(bots.ToText());
        if (areBoxesBad) // they may have had no better place
            std::ranges::move(LevelScript::ExplainPlacement(*job.World, job.World->Scenes(job.Level)),
                              std::back_inserter(job.Faults));
        if (const float target = job.World->TargetSeconds[job.Level - 1];
            std::abs(job.Seconds - target) > LevelRules::TargetSlack * target)
            job.Faults.emplace_back("takes too long or too short for its TargetSeconds");
    }
    catch (const Error& error)
    {
        job.Faults.push_back(error.what());
    }
}

std::vector<Job> BuildAll()
{
    std::vector<Job> jobs;
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
            jobs.push_back({.World = world, .Level = level});

    // The last levels take longest, so they begin first.
    std::atomic<int> next = static_cast<int>(jobs.size());
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back(
            [&]
            {
                for (int job = --next; job >= 0; job = --next)
                    Build(jobs[job]);
            });
    workers.clear();
    return jobs;
}

void Report(const Job& job)
{
    std::puts(Format("{0,-9} {1,2} {2,5:0} m {3,4:0} s of {4:0} {5}", job.World->Key, job.Level, job.Length,
                     job.Seconds, job.World->TargetSeconds[job.Level - 1], job.Faults.empty() ? "ok" : "")
                  .c_str());
    for (const std::string& fault : job.Faults)
        std::puts(("    " + fault).c_str());
}
}

int main(int argc, char** argv)
{
    if (argc != 2)
    {
        std::fputs("usage: BuildTracks ASSETS\n", stderr);
        return 2;
    }
    bool sound = true;
    for (const Job& job : BuildAll())
    {
        Report(job);
        sound &= job.Faults.empty();
        const std::string path = std::string(argv[1]) + "/" + TrackFile::PathOf(*job.World, job.Level);
        if (const std::string text = job.File.ToText(); job.Length > 0 && Files::TryReadText(path) != text)
            Files::Replace(path, text, Files::Access::Shared);
    }
    return sound ? 0 : 1;
}
