/*
 * Runs the stored story tracks from the assets folder through the level rules, the box grammar and
 * the race simulation. The same files are compared with the text that the level sets produce now,
 * so a change there shows up until the files are written again. Loops go over each world and level
 * and keep going after a failure, naming the track concerned. The last tests cover the lesson
 * boxes of the first track and the errors of the file parser.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/LevelRules.h"
#include "Core/Levels/LevelSets.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Race/RunnerSim.h"
#include "TestSupport.h"

using namespace Tornik;
using namespace Tornik::Core;
using testing::IsEmpty;

namespace
{
// Reads from the source tree, so the tests see the files as they are kept there.
std::string StoredText(const BoxWorld& world, int level)
{
    return Files::ReadText(Tests::SourceFile("assets/" + TrackFile::PathOf(world, level)));
}
}

TEST(StoryTracks, AllFiftyFollowTheRules)
{
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
        {
            SCOPED_TRACE(testing::Message() << world->Key << " " << level);
            const TrackProfile track = TrackProfile::Build(TrackFile::Parse(StoredText(*world, level)).Specs());
            // Only the first level of the first world is held to the tutorial rules; the rest get
            // the general ones.
            const bool tutorial = world->World == 0 && level == 1;
            // ADD_FAILURE does not end the test, so one run lists all broken rules of all tracks.
            for (const auto& broken : tutorial ? LevelRules::CheckTutorial(track) : LevelRules::Check(track))
                ADD_FAILURE() << broken.ToText();
            EXPECT_THAT(BoxLayoutGrammar::Check(track), IsEmpty());
            EXPECT_THAT(BoxLayoutGrammar::PlacementIssues(track), IsEmpty());
        }
}

// The files are what the level sets give: whoever changes those runs BuildTracks.
TEST(StoryTracks, AreUpToDate)
{
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
        {
            const PieceList pieces = world->Pieces(level);
            const TrackFile file{world->ChapterName(level), {pieces.begin(), pieces.end()}};
            // The whole text is compared, so a change in how ToText lays out a file fails here
            // too, even with the same pieces.
            EXPECT_EQ(file.ToText(), StoredText(*world, level)) << world->Key << " " << level;
        }
}

// Whatever one keeps tapping: after a few crashes the help leads past every obstacle.
TEST(StoryTracks, AreFinishedByWhoeverKeepsTapping)
{
    constexpr RunnerInputFrame Jump = {.JumpPressed = true}, Duck = {.SlamPressed = true, .SlidePressed = true};
    const struct
    {
        int Every; // ticks
        std::vector<RunnerInputFrame> InTurn;
    } habits[] = {{13, {Jump}}, {13, {Duck}}, {5, {Jump}}, {7, {Jump, Duck, Duck}}};
    // 36,000 ticks; a runner that gets stuck ends in a failure instead of an endless loop.
    constexpr int Limit = 10 * 60 * 60;
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
            for (const auto& habit : habits)
            {
                const TrackFile file = TrackFile::Parse(StoredText(*world, level));
                // Each habit gets a new runner, so crashes of one don't bring help to the next.
                RunnerSim runner({}, std::make_shared<const TrackProfile>(TrackProfile::Build(file.Specs())));
                // Input comes on multiples of Every and is empty in between. With {7, {Jump, Duck,
                // Duck}} that is a jump at tick 0, ducks at 7 and 14 and the next jump at 21.
                for (int tick = 0; !runner.State().Finished && tick < Limit; ++tick)
                    runner.Step(tick % habit.Every == 0
                                    ? habit.InTurn[static_cast<std::size_t>(tick / habit.Every) % habit.InTurn.size()]
                                    : RunnerInputFrame::None,
                                tick);
                EXPECT_TRUE(runner.State().Finished)
                    << world->Key << " " << level << ", every " << habit.Every << " ticks, at " << runner.State().X;
            }
}

TEST(StoryTracks, TheFirstOneHasItsFourLessonBoxes)
{
    const TrackProfile track = TrackProfile::Build(TrackFile::Parse(StoredText(AlpsLevels::Box, 1)).Specs());
    std::vector<BoxType> types;
    for (const int box : AlpsLevels::GuidedLessonBoxes(track))
        types.push_back(track.BoxTypeAt(box));
    // The order matters: the boxes are compared one by one along the lesson.
    EXPECT_THAT(types, testing::ElementsAre(BoxType::Defense, BoxType::Attack, BoxType::Defense, BoxType::Attack));
    const SegmentSpec twoBoxes[] = {SegmentSpec::ItemBox(8, 0)};
    // A track of one box segment gives an empty list, not a part of the lesson.
    EXPECT_THAT(AlpsLevels::GuidedLessonBoxes(TrackProfile::Build(twoBoxes)), IsEmpty());
}

TEST(TrackFile, RefusesWhatIsNoTrack)
{
    EXPECT_EQ(TrackFile::Parse(R"({"DisplayName":"Deneme","Pieces":["Gap_6"]})").Specs().size(), 1u);
    EXPECT_THROW((void)TrackFile::Parse(R"({"Pieces":["Gap_7"]})"), FormatError);
    // Text that is no JSON raises the same error type as JSON that gives no track.
    EXPECT_THROW((void)TrackFile::Parse("Gap_6"), FormatError);
}
