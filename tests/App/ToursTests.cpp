#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "Backend/Program.h"

namespace Tornik::Tests
{
namespace
{
// Of a program that was given a second, on a device that nobody has used.
int StatusOf(Program& game)
{
    while (game.IsRunning())
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return WEXITSTATUS(game.Status());
}
std::vector<std::string> Tour(const char* words)
{
    return {"--unattended", "1", "--width", "640", "--height", "360", "--autotest", words};
}
}

TEST(Tours, RunToTheirEndAndLeaveTheirPictures)
{
    for (const auto& [words, file] : {std::pair{"tutorial tour skip", "tutorial-05-home-after.png"},
                                      {"level 0 2 phantom", "phantom-03-dokunus.png"},
                                      {"wheel tour", "wheel-05-collect.png"}})
    {
        Program game({}, Tour(words));
        EXPECT_EQ(StatusOf(game), 0) << words << ": " << game.LineWith("fault: ");
        EXPECT_TRUE(game.Has(file)) << words;
    }
}

TEST(Tours, FailWhenTheirWordsMeanNothing)
{
    Program game({}, Tour("tutorail tour"));
    EXPECT_EQ(StatusOf(game), 1);
    EXPECT_EQ(game.LineWith("fault: "), "fault: nothing begins with these words: tutorail tour");
}
}
