// Says how tracks play: JudgeTracks FILE... lets bots run each of them, alone and against each other, and prints what
// they make of it. Ends with 1 if a track can't be run without falling.
#include <array>
#include <cstdio>
#include <string>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Bots/BalanceReport.h"
#include "Bots/BotInput.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Levels/TrackFile.h"

using namespace Tornik;
using namespace Tornik::Bots;

namespace
{
// A field of mixed skill, the best first.
const std::array Field = {BotProfile::Hard(),   BotProfile::Hard(), BotProfile::Medium(), BotProfile::Medium(),
                          BotProfile::Medium(), BotProfile::Easy(), BotProfile::Easy(),   BotProfile::Easy()};

BalanceReport Race(const std::shared_ptr<const Core::TrackProfile>& track)
{
    const auto bot = [](std::int32_t entrant, std::uint32_t seed)
    { return std::make_shared<BotInput>(Field[entrant], seed * 31 + static_cast<std::uint32_t>(entrant)); };
    return BalanceReport::Run({.Track = track, .Entrants = Field.size(), .Inputs = bot});
}

bool Judge(const std::string& path)
{
    const Core::TrackFile file = Core::TrackFile::Parse(Files::ReadText(path));
    const auto track = std::make_shared<const Core::TrackProfile>(Core::TrackProfile::Build(file.Specs()));
    const PlayabilityValidator::Result playable = PlayabilityValidator::Check(track);
    std::printf("%s: %s, %s\n", path.c_str(), playable.Passes() ? "ok" : "FAILS", playable.ToText().c_str());

    std::array<std::string, Field.size()> names;
    for (std::size_t i = 0; i < names.size(); ++i)
        names[i] = Field[i].Name;
    std::puts(Race(track).Summary(names).c_str());
    return playable.Passes();
}
}

int main(int argc, char** argv)
{
    if (argc < 2)
    {
        std::fputs("usage: JudgeTracks FILE...\n", stderr);
        return 2;
    }
    try
    {
        bool sound = true;
        for (int i = 1; i < argc; ++i)
            sound &= Judge(argv[i]);
        return sound ? 0 : 1;
    }
    catch (const Error& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
