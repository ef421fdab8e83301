#include <SDL2/SDL.h>
#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <optional>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Device/RunRecord.h"
#include "Engine/Device/Stack.h"
#include "TestSupport.h"

using namespace Tornik;

namespace
{
// One variable of the environment, for one test.
class Variable
{
public:
    Variable(const char* name, const std::string& value) : _name(name)
    {
        if (const char* before = std::getenv(name))
            _before = before;
        setenv(name, value.c_str(), 1);
    }
    Variable(const Variable&) = delete;
    Variable& operator=(const Variable&) = delete;
    ~Variable() { _before ? setenv(_name, _before->c_str(), 1) : unsetenv(_name); }

private:
    const char* _name;
    std::optional<std::string> _before;
};
}

TEST(Device, FoldersFollowTheDesktopAndAreOnesOwn)
{
    const Tests::TemporaryFolder home;
    const Variable own("HOME", home.Path);
    const Variable data("XDG_DATA_HOME", home.File("data"));
    const Variable cache("XDG_CACHE_HOME", "relative/is/ignored");
    EXPECT_EQ(Device::PersistentDataFolder(), home.File("data/tornik"));
    EXPECT_EQ(Device::TemporaryCacheFolder(), home.File(".cache/tornik"));
    struct stat status
    {
    };
    ASSERT_EQ(stat(home.File("data/tornik").c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0700u);
}

TEST(Device, TheIdStays)
{
    const Tests::TemporaryFolder home;
    const Variable settings("XDG_CONFIG_HOME", home.Path);
    // Many that start at once agree on one.
    std::vector<std::string> ids(8);
    {
        std::vector<std::jthread> starts;
        for (std::string& id : ids)
            starts.emplace_back([&id] { id = Device::UniqueId(); });
    }
    EXPECT_EQ(ids[0].size(), 32u);
    for (const std::string& id : ids)
        EXPECT_EQ(id, Device::UniqueId());
    EXPECT_EQ(Files::List(Device::SettingsFolder()).size(), 1u);

    const Tests::TemporaryFolder other;
    const Variable elsewhere("XDG_CONFIG_HOME", other.Path);
    EXPECT_NE(Device::UniqueId(), ids[0]);
}

TEST(Device, TellsAMachineByItsNumberAndNobodyTheNumber)
{
    const Tests::TemporaryFolder folder;
    const std::string file = folder.File("machine-id");
    const std::string number = "0123456789abcdef0123456789abcdef";
    const auto idOf = [&](const std::string& text)
    {
        Files::Replace(file, text);
        return Device::MachineId(file);
    };
    const std::string id = idOf(number + "\n");
    EXPECT_EQ(id, idOf(number));
    EXPECT_EQ(id.size(), 64u);
    EXPECT_EQ(id.find(number.substr(0, 8)), std::string::npos);
    EXPECT_NE(id, idOf("1" + number.substr(1)));
    for (const char* const none : {"", "\n", "uninitialized\n", "0123"})
        EXPECT_EQ(idOf(none), "") << none;
    EXPECT_EQ(Device::MachineId(folder.File("nowhere")), "");
    EXPECT_EQ(Device::MachineId(folder.Path), "") << "can't be read";
}

TEST(Device, SpeaksTheSessionsLanguage)
{
    const struct
    {
        const char* All;
        const char* Lang;
        const char* Language;
        const char* Country;
    } cases[] = {
        {"", "tr_TR.UTF-8", "tr", "TR"},
        {"en_GB", "tr_TR.UTF-8", "en", "GB"},
        {"", "sr_RS@latin", "sr", "RS"},
        {"", "C.UTF-8", "", ""},
        {"", "", "", ""},
    };
    const Variable messages("LC_MESSAGES", "");
    for (const auto& [all, lang, language, country] : cases)
    {
        const Variable first("LC_ALL", all);
        const Variable last("LANG", lang);
        EXPECT_EQ(Device::Language(), language) << lang;
        EXPECT_EQ(Device::Country(), country) << lang;
    }
}

TEST(Device, OpensPlainWebAddressesOnly)
{
    const Tests::TemporaryFolder folder;
    const std::string opener = folder.File("xdg-open");
    Files::Replace(opener, "#!/bin/sh\nprintf '%s|' \"$@\" > " + folder.File("opened") + ".part && mv " +
                               folder.File("opened") + ".part " + folder.File("opened") + "\n");
    chmod(opener.c_str(), 0755);
    const Variable path("PATH", folder.Path.string() + ":" + std::getenv("PATH"));

    for (const char* refused :
         {"http://a.example/", "file:///etc/passwd", "--help", "https://a.example/ b", "https://a.example/\n"})
        EXPECT_FALSE(Device::OpenWebAddress(refused)) << refused;
    const std::string address = "https://a.example/?q=$(id)&r=`id`;id";
    EXPECT_TRUE(Device::OpenWebAddress(address));
    for (int i = 0; i < 200 && !Files::Exists(folder.File("opened")); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(Files::ReadText(folder.File("opened")), address + "|");
}

TEST(Device, KnowsTheMachine)
{
    const Application application({.OffScreen = true});
    EXPECT_FALSE(Device::Model().empty());
    EXPECT_NE(Device::OperatingSystem().find("Linux"), std::string::npos);
    EXPECT_FALSE(Device::Processor().empty());
    EXPECT_FALSE(Device::Graphics().Device.empty());
    EXPECT_EQ(Device::Graphics().Interface, "OpenGL ES");
    EXPECT_GT(Device::MachineMemory(), 100);
    const auto before = Device::Memory();
    EXPECT_GT(before.Used, 1 << 20);
    const std::vector<char> more(64 << 20, 'x');
    EXPECT_GE(Device::Memory().Used, before.Used + (60 << 20));
    EXPECT_GE(Device::Memory().Reserved, before.Reserved + (60 << 20));
    Device::SetClipboard("Şampiyon ✓");
    EXPECT_EQ(Device::Clipboard(), "Şampiyon ✓");
}

// The system ends the program: whoever saves hears of it first.
TEST(Device, ASignalQuitsInOrder)
{
    Application application({.OffScreen = true});
    std::string heard;
    const auto pause =
        application.PauseChanged.Subscribe([&](bool paused) { heard += paused ? "paused " : "resumed "; });
    const auto quit = application.Quitting.Subscribe([&] { heard += "quit"; });
    std::raise(SIGTERM);
    application.Run(5);
    EXPECT_EQ(heard, "paused quit");
}

// What the next start hears of a run that ended in `end`.
std::string LastWordsOf(void (*end)())
{
    const Tests::TemporaryFolder folder;
    Device::KeepFilesIn(folder.Path);
    const pid_t run = fork();
    if (run == 0)
    {
        const RunRecord record;
        end();
        _exit(0);
    }
    waitpid(run, nullptr, 0);
    const RunRecord next;
    const auto ends = RunRecord::BadEnds(0);
    return ends.empty() ? "" : ends.back();
}

TEST(RunRecord, TellsWhereAndWhyARunBrokeOff)
{
    const std::string nowhere = LastWordsOf(
        []
        {
            void (*volatile gone)() = nullptr;
            gone();
        });
    EXPECT_THAT(nowhere, testing::HasSubstr("Segmentation fault"));
    EXPECT_GT(std::ranges::count(nowhere, '\n'), 6) << "who called is missing: " << nowhere;
    EXPECT_THAT(LastWordsOf([] { std::thread([] { throw Error("the cable is cut"); }).join(); }),
                testing::HasSubstr("Aborted: the cable is cut"));
}

TEST(Stack, TellsWhereEachThreadIs)
{
    Stack::WatchMainThread();
    std::string all;
    std::atomic<bool> hasBegun = false; // before that a thread can't be asked
    std::jthread waits(
        [&](const std::stop_token& stop)
        {
            hasBegun = true;
            hasBegun.notify_one();
            while (!stop.stop_requested())
                std::this_thread::yield();
        });
    pthread_setname_np(waits.native_handle(), "Waiter");
    hasBegun.wait(false);
    std::thread([&] { all = Stack::OfAllThreads(20); }).join();
    EXPECT_TRUE(all.starts_with("main:\n")) << all;
    EXPECT_THAT(all, testing::HasSubstr("\n\nWaiter:\n"));
}

// As drivers do that compile while the game runs: how calls lead out of 300 functions.
extern "C" void __register_frame(void* calls);
extern "C" void __deregister_frame(void* calls);

[[noreturn]] void AskWhoTakesMemory()
{
    std::vector<std::uint32_t> calls{12, 0, 0x78010001, 16};
    for (std::uint32_t i = 1; i <= 300; ++i)
        calls.insert(calls.end(), {20, 4 * static_cast<std::uint32_t>(calls.size() + 1), 16 * i, 0, 16, 0});
    calls.push_back(0);
    Stack::WatchMainThread();
    const std::jthread asks(
        [&]
        {
            for (int i = 0; i < 20; ++i)
            {
                __register_frame(calls.data());
                if (Stack::OfMainThread(5).empty())
                    _exit(1);
                __deregister_frame(calls.data());
            }
            _exit(0);
        });
    for (std::size_t i = 0;; ++i)
    {
        void* volatile const memory = std::malloc(2000 + i % 9000);
        std::free(memory);
    }
}

TEST(Stack, StopsNobodyWhoTakesMemory)
{
    EXPECT_EXIT(AskWhoTakesMemory(), testing::ExitedWithCode(0), "");
}

TEST(Preferences, LastFromSaveOn)
{
    const Tests::TemporaryFolder folder;
    const std::string path = folder.File("preferences.json");
    {
        Preferences preferences(path);
        preferences.Set("count", 3);
        preferences.Set("share", 0.1f);
        preferences.Set("notice", "kapalı \"1\"");
        preferences.Save();
        preferences.Set("count", 4);
        EXPECT_EQ(preferences.Int("count"), 4);
    }
    Preferences preferences(path);
    EXPECT_EQ(preferences.Int("count"), 3);
    EXPECT_EQ(preferences.Float("share"), 0.1f);
    EXPECT_EQ(preferences.Text("notice"), "kapalı \"1\"");
    EXPECT_EQ(preferences.Int("notice", 7), 7);
    EXPECT_EQ(preferences.Text("none", "x"), "x");
    preferences.Delete("notice");
    EXPECT_FALSE(preferences.Has("notice"));

    Files::Replace(path, "{\"Entries\":[{\"Ke");
    EXPECT_FALSE(Preferences(path).Has("count"));
}
