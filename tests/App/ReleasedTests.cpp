#include <filesystem>
#include <gtest/gtest.h>
#include <regex>
#include <set>

#include "Backend/Program.h"
#include "Base/Files.h"
#include "TestSupport.h"

namespace Tornik::Tests
{
namespace
{
// What only the sources of the trials say: the names of their classes as the linker has them, and of files they write.
std::set<std::string> TrialMarks()
{
    constexpr std::size_t LeastLetters = 8; // shorter ones are anybody's words
    const std::regex file("\"([a-z]+-[a-z-]+\\.txt)\"");
    std::set<std::string> marks;
    for (const auto& source : std::filesystem::recursive_directory_iterator(SourceFile("src/Trials")))
    {
        if (!source.is_regular_file())
            continue;
        const std::string name = source.path().stem();
        const std::string text = Files::ReadText(source.path());
        const bool hasClass = text.find("class " + name) != std::string::npos;
        if (source.path().extension() == ".h" && hasClass && name.size() >= LeastLetters)
            marks.insert(std::to_string(name.size()) + name);
        for (std::sregex_iterator found(text.begin(), text.end(), file); found != std::sregex_iterator(); ++found)
            marks.insert((*found)[1]);
    }
    return marks;
}

std::set<std::string> MarksIn(const char* program)
{
    const std::string bytes = Files::ReadText(program);
    std::set<std::string> found;
    for (const std::string& mark : TrialMarks())
        if (bytes.find(mark) != std::string::npos)
            found.insert(mark);
    return found;
}

// What a player sees first, by what the game notes of it.
std::vector<std::string> FirstMinute(const std::string& words)
{
    std::vector<std::string> options = {"--unattended", "14", "--width", "64", "--height", "36"};
    if (!words.empty())
        options.insert(options.end(), {"--autotest", words});
    Program game({}, options, TORNIK_RELEASED_PROGRAM);
    game.End();
    if (!words.empty())
        game.Put("online-autotest.txt", words);
    game.Start();
    game.Wait();
    EXPECT_EQ(game.Status(), 0);
    const std::string notes = game.Read("analytics.jsonl");
    const std::regex event("\"e\":\"([a-z_]+)\"");
    std::vector<std::string> events;
    for (std::sregex_iterator found(notes.begin(), notes.end(), event); found != std::sregex_iterator(); ++found)
        events.push_back((*found)[1]);
    return events;
}
}

TEST(ReleasedGame, HasNothingOfTheTrials)
{
    EXPECT_EQ(MarksIn(TORNIK_RELEASED_PROGRAM), std::set<std::string>());
    EXPECT_GT(MarksIn(TORNIK_PROGRAM).size(), TrialMarks().size() / 2) << "what is looked for can't be found at all";
}

TEST(ReleasedGame, PlaysOnAsWithoutTheWordsOfTrials)
{
    const auto events = FirstMinute("");
    EXPECT_NE(std::ranges::find(events, "name_shown"), events.end()) << "the film is over, and a newcomer has no name";
    EXPECT_EQ(FirstMinute("level 0 2 pilot"), events);
}
}
