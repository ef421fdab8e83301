// Says how tracks play: JudgeTracks FILE... runs bots over each of them.
#include <cstdio>
#include <string>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Bots/PlayabilityValidator.h"
#include "Core/Levels/TrackFile.h"

using namespace Tornik;
using namespace Tornik::Bots;

int main(int argc, char** argv)
{
    for (int i = 1; i < argc; ++i)
    {
        const Core::TrackFile file = Core::TrackFile::Parse(Files::ReadText(argv[i]));
        const auto result = PlayabilityValidator::Check(file.Names());
        std::printf("%s %s %s\n", argv[i], result.Passes() ? "ok" : "FAIL", result.ToText().c_str());
    }
}
