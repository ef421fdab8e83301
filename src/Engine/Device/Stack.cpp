#include "Engine/Device/Stack.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <cxxabi.h>
#include <execinfo.h>
#include <filesystem>
#include <memory>
#include <mutex>
#include <semaphore.h>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Text.h"

namespace Tornik::Stack
{
namespace
{
constexpr int AskSignal = SIGURG; // ignored by whoever doesn't know it

// Between the thread that asks and the one that answers, inside a signal: no memory, no locks.
struct Question
{
    std::array<void*, MostCalls> Calls{};
    std::atomic<int> Count = 0;
    std::atomic<int> Wanted = 0;
    std::atomic<pid_t> Thread = 0; // that is asked; 0: nobody waits for an answer
    sem_t IsAnswered{};
};
Question s_question;
std::atomic<bool> s_isWatched = false;
pid_t s_main = 0;

void Answer(int)
{
    const int error = errno;
    pid_t self = gettid(); // who comes too late must not answer for the next
    if (s_question.Thread.compare_exchange_strong(self, 0))
    {
        s_question.Count = backtrace(s_question.Calls.data(), s_question.Wanted);
        sem_post(&s_question.IsAnswered);
    }
    errno = error;
}

std::string ToText(std::span<void* const> calls)
{
    const std::unique_ptr<char*, decltype(&std::free)> lines(
        backtrace_symbols(calls.data(), static_cast<int>(calls.size())), std::free);
    std::string raw;
    for (std::size_t i = 0; lines && i < calls.size(); ++i)
        raw += std::string(lines.get()[i]) + "\n";
    return Readable(raw);
}

// The thread stops for a moment to answer, whatever it is at. Empty when it doesn't.
std::string Ask(pid_t thread, int calls, std::int64_t patienceMs)
{
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    while (sem_trywait(&s_question.IsAnswered) == 0)
    {
        // An answer that came too late for the question before.
    }
    // Loads what it needs, and takes memory for what a driver has compiled since the last time. A thread that is asked
    // while it takes some itself would wait for good.
    void* first = nullptr;
    backtrace(&first, 1);
    constexpr int ofTheSignal = 2; // calls that only the question has brought about
    s_question.Wanted = std::clamp(calls + ofTheSignal, 1, MostCalls);
    s_question.Thread = thread;
    if (tgkill(getpid(), thread, AskSignal) != 0)
        return {};
    std::timespec until{};
    clock_gettime(CLOCK_REALTIME, &until);
    const std::int64_t end = until.tv_nsec + patienceMs * 1'000'000;
    until.tv_sec += end / 1'000'000'000;
    until.tv_nsec = end % 1'000'000'000;
    int result = 0;
    do
        result = sem_timedwait(&s_question.IsAnswered, &until);
    while (result != 0 && errno == EINTR);
    if (result != 0)
    {
        s_question.Thread = 0;
        return {};
    }
    const auto found = std::span(s_question.Calls).first(static_cast<std::size_t>(s_question.Count.load()));
    return ToText(found.subspan(std::min<std::size_t>(found.size(), ofTheSignal)));
}

std::string FileOf(pid_t thread, const char* name)
{
    try
    {
        return Files::ReadText("/proc/self/task/" + std::to_string(thread) + "/" + name);
    }
    catch (const FileError&)
    {
        return {}; // the thread has ended since it was found
    }
}

// Drivers and sound servers keep signals from their threads.
bool Answers(pid_t thread)
{
    constexpr std::string_view title = "SigBlk:";
    const std::string status = FileOf(thread, "status");
    const std::size_t at = status.find(title);
    return at != std::string::npos &&
           (std::strtoull(status.c_str() + at + title.size(), nullptr, 16) >> (AskSignal - 1) & 1) == 0;
}

std::string Demangled(const std::string& name)
{
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> plain(
        abi::__cxa_demangle(name.c_str(), nullptr, nullptr, &status), std::free);
    return plain ? plain.get() : name;
}
}

// "/usr/lib/libc.so.6(abort+0xd3) [0x7f12]" is "libc.so.6 abort+0xd3", without a name "tornik+0x4a3f21".
std::string Readable(std::string_view raw)
{
    std::string text;
    for (const std::string& line : Text::Split(raw, '\n'))
    {
        const std::size_t open = line.find('(');
        const std::size_t close = line.find(')', open);
        if (close == std::string::npos)
            continue;
        const std::string module = line.substr(0, open).substr(line.substr(0, open).rfind('/') + 1);
        const std::string place = line.substr(open + 1, close - open - 1);
        const std::size_t plus = std::min(place.rfind('+'), place.size());
        const std::string name = Demangled(place.substr(0, plus));
        text += (text.empty() ? "" : "\n") + module + (name.empty() ? "" : " " + name) + place.substr(plus);
    }
    return text;
}

std::string Here(int calls)
{
    std::array<void*, MostCalls> found{};
    const int count = backtrace(found.data(), std::clamp(calls + 1, 1, MostCalls));
    return ToText(std::span(found).subspan(1, static_cast<std::size_t>(std::max(count - 1, 0))));
}

void WatchMainThread()
{
    s_main = gettid();
    if (s_isWatched.exchange(true))
        return;
    sem_init(&s_question.IsAnswered, 0, 0);
    struct sigaction action
    {
    };
    action.sa_handler = Answer;
    action.sa_flags = SA_RESTART;
    sigaction(AskSignal, &action, nullptr);
}

std::string OfMainThread(int calls)
{
    if (!s_isWatched || s_main == gettid())
        return s_isWatched ? Here(calls) : std::string();
    return Ask(s_main, calls, 1000);
}

std::string OfAllThreads(int calls)
{
    const std::string main = OfMainThread(calls);
    std::string all = main.empty() ? "" : "main:\n" + main;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator("/proc/self/task", none))
    {
        const pid_t thread = Text::ParseInt(entry.path().filename().string()).value_or(0);
        if (!s_isWatched || thread == s_main || thread == gettid() || !Answers(thread))
            continue;
        if (const std::string stack = Ask(thread, calls, 100); !stack.empty())
            all += "\n\n" + Text::Trim(FileOf(thread, "comm")) + ":\n" + stack;
    }
    return all;
}
}
