#include <chrono>
#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "Backend/Program.h"
#include "Backend/TestBackend.h"

namespace Tornik::Tests
{
namespace
{
// The game at work, with a backend that takes its reports.
class BadEnds : public testing::Test
{
protected:
    bool Until(const std::function<bool()>& isTrue)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
        while (!isTrue() && std::chrono::steady_clock::now() < end)
        {
            _backend.Poll();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isTrue();
    }
    void Rest()
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        Until([&] { return std::chrono::steady_clock::now() > end; });
    }
    [[nodiscard]] int Told(const std::string& what) const
    {
        int count = 0;
        for (std::size_t at = 0; (at = _reports.find(what, at)) != std::string::npos; ++at)
            ++count;
        return count;
    }
    // The reports of a kind, up to what the game did before. A busy machine adds hangs of its own to the one asked for.
    [[nodiscard]] std::vector<std::string> ReportsOf(const std::string& kind) const
    {
        const std::string begin = R"("kind":")" + kind + '"';
        std::vector<std::string> reports;
        for (std::size_t at = 0; (at = _reports.find(begin, at)) != std::string::npos; ++at)
            reports.push_back(_reports.substr(at, _reports.find(R"("crumbs")", at) - at));
        return reports;
    }

private:
    std::string _reports;
    TestBackend _backend{[this](const std::string&, const std::string& id, const std::string& body)
                         {
                             if (id == "diag_upload")
                                 _reports += body;
                             return std::optional(TestBackend::Reply{"{}", false});
                         }};

protected:
    Program Game{_backend.Settings(), {"--unattended", "100000", "--width", "64", "--height", "36"}};
};
}

TEST_F(BadEnds, AreToldAtTheNextStartAndOnce)
{
    constexpr const char* selfTest = "diag-selftest.txt";
    ASSERT_TRUE(Until([&] { return !Game.LineWith("Acilis: ").empty(); }));
    Game.End(); // taken away, without a word

    Game.Put(selfTest, "hang 5");
    Game.Start();
    ASSERT_TRUE(Until([&] { return !Game.LineWith("oz-test hatasi").empty(); }));
    Rest();
    Game.End();

    Game.Put(selfTest, "crash");
    Game.Start();
    ASSERT_TRUE(Until([&] { return !Game.IsRunning(); }));

    Game.Put(selfTest, "");
    const std::string obstacle = Game.File("settings/bad-ends.txt.tmp"); // as on a full disk
    Files::CreateFolder(obstacle);
    Game.Start();
    ASSERT_TRUE(Until([&] { return !Game.LineWith("can't be told yet").empty(); }));
    Rest();
    Game.End();
    std::filesystem::remove(obstacle);
    Game.Start();
    ASSERT_TRUE(Until([&] { return Told(R"("desc":"Aborted")") > 0; }));
    Rest(); // until the game knows, too, that it was told
    Game.End();
    Game.Start();
    ASSERT_TRUE(Until([&] { return Told(R"("reason":"signaled")") == 4; }));
    EXPECT_EQ(Told(R"("desc":"Aborted")"), 1);
    for (const char* const kind : {"hang", "hangEnd"})
    {
        const std::vector<std::string> reports = ReportsOf(kind);
        EXPECT_FALSE(reports.empty()) << kind;
        EXPECT_EQ(std::set(reports.begin(), reports.end()).size(), reports.size()) << kind << " was told twice";
    }
}
}
