#include <gtest/gtest.h>

#include "Backend/Program.h"
#include "Backend/TestBackend.h"
#include "Services/Backend/Bank.h"

namespace Tornik::Tests
{
namespace
{
// Of a program that was given a second, on a device that nobody has used.
int StatusOf(Program& game)
{
    game.Wait();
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
                                      {"wheel tour", "wheel-05-collect.png"},
                                      {"lesson 3 watch", "tutorial-06-rehber-donus.png"},
                                      {"results tour", "results-league-double-ad.png"}})
    {
        Program game({}, Tour(words));
        EXPECT_EQ(StatusOf(game), 0) << words << ": " << game.LineWith("fault: ");
        EXPECT_TRUE(game.Has(file)) << words;
    }
}

// A player whose money lies with the backend, and who loses the save on the device.
TEST(Tours, FindAnAccountAgainPayWithItAndDeleteIt)
{
    Bank bank;
    TestBackend backend(
        [&](const std::string& user, const std::string& id,
            const std::string& body) -> std::optional<TestBackend::Reply>
        {
            if (id == "account_delete")
            {
                backend.Delete(user);
                return TestBackend::Reply{R"({"deleted":true})"};
            }
            if (id == "profile_set")
            {
                backend.Put(user, "profile", "public", "{}");
                return TestBackend::Reply{"{}"};
            }
            const auto reply = bank.Answer(id, body);
            return reply.Ok() ? std::optional(TestBackend::Reply{reply.Payload}) : std::nullopt;
        });
    Program game(backend.Settings(), Tour("wallet"));
    const auto ends = [&](const char* tells)
    {
        while (game.IsRunning())
            backend.Poll();
        EXPECT_EQ(WEXITSTATUS(game.Status()), 0) << game.LineWith("fault: ");
        EXPECT_NE(game.LineWith(tells), "") << game.Read("output");
    };
    ends("kazanc gitti +");
    game.Remove("save.json");
    game.Put("online-autotest.txt", "restore tour");
    game.Start();
    ends("cloud=1 settled=1");
    game.Put("online-autotest.txt", "delete tour");
    game.Start();
    ends("result=deleted");
}

TEST(Tours, FailWhenTheirWordsMeanNothing)
{
    for (const auto& [words, fault] : {std::pair{"tutorail tour", "fault: nothing begins with these words: "},
                                       {"demo Sow counter", "fault: there is no such item: "},
                                       {"step clam", "fault: "}})
    {
        Program game({}, Tour(words));
        EXPECT_EQ(StatusOf(game), 1);
        EXPECT_NE(game.LineWith(fault), "") << words;
    }
}
}
