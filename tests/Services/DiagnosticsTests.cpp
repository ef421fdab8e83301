/*
 * Checks two text files that the game writes beside its other data: the list of warnings and
 * errors, and the table of the performance probe. Both tests let the code write into the folder of
 * the fixture and then read the file back as a whole.
 */
#include "Base/Files.h"
#include "Base/Text.h"
#include "Engine/Scene/Scene.h"
#include "Services/GameLog.h"
#include "Services/PerfProbe.h"
#include "ServicesTest.h"

namespace Tornik::Services
{
namespace
{
using DiagnosticsTest = Tests::ServicesTest;

TEST_F(DiagnosticsTest, WarningsAndErrorsAreKeptInAFile)
{
    GameLog::HookErrorFile();
    // Hooked twice on purpose. The pattern has to match the whole file, so a message written twice
    // would fail it, as would the one from Info.
    GameLog::HookErrorFile();
    GameLog::Info("all is well");
    GameLog::Warn("low on disk");
    GameLog::Error("out of disk");
    EXPECT_THAT(
        Files::ReadText(Folder.File("errors.txt")),
        testing::MatchesRegex("\\[..:..:..\\] Warning: low on disk\n\n\n\\[..:..:..\\] Error: out of disk\n\n\n"));
}

TEST_F(DiagnosticsTest, TheProbeFillsALineOfItsTableEveryTwoSeconds)
{
    Scenes::Current().Add("Probe").Add<PerfProbe>();
    // Five seconds at 60 frames each, so rows fall due after two and four seconds. With two lines
    // of header and the empty piece behind the last line break, the split gives five.
    Frames(5 * 60);
    const auto lines = Text::Split(Files::ReadText(Folder.File("perf.txt")), '\n');
    ASSERT_EQ(lines.size(), 5u) << "two of a header, two of numbers, and the end";
    const auto values = Text::Split(lines[3], ' ');
    EXPECT_EQ(values.size() + 1, Text::Split(lines[1], ' ').size()) << "the header begins with a sign of its own";
    EXPECT_EQ(values[1], "60.0");
    EXPECT_EQ(values[13], "-") << "there is no camera";
}
}
}
