#include "Engine/Device/RunRecord.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <exception>
#include <execinfo.h>
#include <fcntl.h>
#include <type_traits>
#include <ucontext.h>
#include <unistd.h>
#include <utility>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Stack.h"

namespace Tornik
{
namespace
{
constexpr char Between = '\x1F';
constexpr char LineEnd = '\x1E'; // of a stack, so that each run has one line
constexpr std::size_t MostEnds = 16;
constexpr std::size_t StackBytes = 12'000;

// As phones number them.
enum Reason : std::int32_t
{
    Signaled = 2,
    Crash = 4,
    CrashNative = 5,
    NoAnswer = 6,
    Other = 13
};
constexpr std::int32_t Foreground = 100;
constexpr std::int32_t Background = 400;

// What lies in the run's file for as long as it runs; the stack of a crash follows. Written by signals too, so it is
// plain bytes.
struct Mark
{
    std::array<char, 8> Kind = {'r', 'u', 'n', '1'};
    std::int64_t SeenMs = 0; // Unix: the last sign of life
    std::int64_t MemoryKb = 0;
    std::int32_t Signal = 0; // that ended it
    bool IsForeground = true;
    bool IsHanging = false;
    std::array<char, 40> Boot{}; // of the machine
    std::array<char, 400> Why{};
};
static_assert(std::is_trivially_copyable_v<Mark>);

Mark s_mark;
int s_file = -1;
std::atomic<bool> s_isCrashing = false;

constexpr std::array CrashSignals = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
std::array<struct sigaction, CrashSignals.size()> s_before;
std::terminate_handler s_terminateBefore = nullptr;

std::string MarkPath()
{
    return Files::Join(Device::SettingsFolder(), "this-run");
}
std::string EndsPath()
{
    return Files::Join(Device::SettingsFolder(), "bad-ends.txt");
}

std::int64_t NowMs() // inside of signals too
{
    std::timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    return std::int64_t{now.tv_sec} * 1000 + now.tv_nsec / 1'000'000;
}

void Write()
{
    if (s_file >= 0)
        (void)!pwrite(s_file, &s_mark, sizeof s_mark, 0);
}

template <std::size_t Size>
void Copy(std::string_view from, std::array<char, Size>& into)
{
    into = {};
    std::copy_n(from.begin(), std::min(from.size(), Size - 1), into.begin());
}

std::string BootOfMachine()
{
    try
    {
        return Text::Trim(Files::ReadText("/proc/sys/kernel/random/boot_id"));
    }
    catch (const FileError&)
    {
        return {};
    }
}

// A call into nowhere leaves no frame that leads back. Its return address lies on the stack, as if the call had just
// returned: from there the way is known.
void ReturnFromNowhere(const siginfo_t& info, ucontext_t& context)
{
#ifdef __x86_64__
    auto& registers = context.uc_mcontext.gregs;
    if (reinterpret_cast<greg_t>(info.si_addr) != registers[REG_RIP])
        return;
    registers[REG_RIP] = *reinterpret_cast<const greg_t*>(registers[REG_RSP]);
    registers[REG_RSP] += sizeof(greg_t);
#elif defined(__aarch64__)
    if (reinterpret_cast<std::uint64_t>(info.si_addr) == context.uc_mcontext.pc)
        context.uc_mcontext.pc = context.uc_mcontext.regs[30];
#endif
}

void OnCrash(int signal, siginfo_t* info, void* context)
{
    if (s_isCrashing.exchange(true))
        for (;;)
            pause(); // another thread crashes already and ends the program
    std::signal(SIGALRM, SIG_DFL);
    alarm(3); // whatever hangs below
    s_mark.SeenMs = NowMs();
    s_mark.Signal = signal;
    Write();
    if (signal == SIGSEGV || signal == SIGBUS)
        ReturnFromNowhere(*info, *static_cast<ucontext_t*>(context));
    std::array<void*, Stack::MostCalls> calls{};
    const int count = backtrace(calls.data(), Stack::MostCalls);
    if (s_file >= 0 && lseek(s_file, sizeof s_mark, SEEK_SET) > 0)
        backtrace_symbols_fd(calls.data(), count, s_file);
    for (std::size_t i = 0; i < CrashSignals.size(); ++i)
        sigaction(CrashSignals[i], &s_before[i], nullptr);
    raise(signal); // ends the program once this has returned
}

// An error that nobody caught, on whatever thread: its words are all that tells it from other ends.
[[noreturn]] void OnTerminate()
{
    try
    {
        if (std::current_exception())
            std::rethrow_exception(std::current_exception());
    }
    catch (const std::exception& error)
    {
        Copy(error.what(), s_mark.Why);
    }
    catch (...)
    {
        Copy("something else than an exception was thrown", s_mark.Why);
    }
    if (s_terminateBefore)
        s_terminateBefore(); // says it in the terminal, too
    std::abort();
}

void CatchCrashes()
{
    static bool s_isCatching = false;
    if (std::exchange(s_isCatching, true)) // or who caught them before would be forgotten
        return;
    s_terminateBefore = std::set_terminate(OnTerminate);
    static std::array<char, 65536> room; // a stack that is full has no more
    const stack_t stack{.ss_sp = room.data(), .ss_flags = 0, .ss_size = room.size()};
    sigaltstack(&stack, nullptr);
    void* first = nullptr;
    backtrace(&first, 1); // loads what it needs, which a signal couldn't
    struct sigaction action
    {
    };
    action.sa_sigaction = OnCrash;
    action.sa_flags = SA_ONSTACK | SA_SIGINFO;
    for (std::size_t i = 0; i < CrashSignals.size(); ++i)
        sigaction(CrashSignals[i], &action, &s_before[i]);
}

std::string Describe(const Mark& mark, std::int32_t reason)
{
    switch (reason)
    {
    case CrashNative:
        return strsignal(mark.Signal) + (mark.Why[0] == '\0' ? "" : std::string(": ") + mark.Why.data());
    case Crash:
        return mark.Why.data();
    case NoAnswer:
        return "ended while its main thread didn't answer";
    case Signaled:
        return "ended from outside";
    default:
        return "the machine went down";
    }
}

std::string RowOf(const Mark& mark, const std::string& stack, std::int64_t after)
{
    const bool isSameBoot = BootOfMachine() == mark.Boot.data();
    const std::int32_t reason = mark.Signal != 0      ? CrashNative
                                : mark.Why[0] != '\0' ? Crash
                                : !isSameBoot         ? Other
                                : mark.IsHanging      ? NoAnswer
                                                      : Signaled;
    const std::int32_t importance = reason == Other ? 0 : mark.IsForeground ? Foreground : Background;
    std::string row;
    // Later than those before it, whatever the clock was set to.
    for (const std::int64_t number : {std::max(mark.SeenMs, after + 1), std::int64_t{reason},
                                      std::int64_t{reason == Signaled ? SIGKILL : mark.Signal},
                                      std::int64_t{importance}, std::int64_t{0}, mark.MemoryKb})
        row += std::to_string(number) + Between;
    return row + Describe(mark, reason) + Between + Stack::Readable(stack);
}

std::int64_t TimeOf(const std::string& row)
{
    return Text::ParseInt64(row.substr(0, row.find(Between))).value_or(0);
}

std::vector<std::string> ReadEnds()
{
    std::vector<std::string> rows = Text::Split(Files::TryReadText(EndsPath()).value_or(""), '\n');
    std::erase(rows, "");
    return rows;
}

// What a run has left behind, if it didn't end well.
void AddRun(const std::string& path, std::vector<std::string>& rows)
{
    const auto left = Files::TryReadText(path);
    Mark mark;
    if (!left || left->size() < sizeof mark || std::memcmp(left->data(), mark.Kind.data(), mark.Kind.size()) != 0)
        return;
    std::memcpy(&mark, left->data(), sizeof mark);
    mark.Boot.back() = mark.Why.back() = '\0';
    const std::string stack = left->substr(sizeof mark, left->find('\0', sizeof mark) - sizeof mark);
    std::string row = RowOf(mark, stack, rows.empty() ? 0 : TimeOf(rows.back()));
    std::ranges::replace(row, '\n', LineEnd);
    rows.push_back(std::move(row));
}

// What can't be told yet, since the disk is full, waits beside: a new name needs no room.
void KeepLastRuns()
{
    if (Files::Exists(MarkPath()))
        Files::SetAside(MarkPath());
    std::vector<std::string> left = Files::FindSetAside(MarkPath());
    std::ranges::sort(left);
    std::vector<std::string> rows = ReadEnds();
    const std::size_t known = rows.size();
    for (const std::string& path : left)
        AddRun(path, rows);
    if (rows.size() > known)
    {
        rows.erase(rows.begin(), rows.end() - static_cast<std::ptrdiff_t>(std::min(rows.size(), MostEnds)));
        Files::Replace(EndsPath(), Text::Join(rows, "\n") + "\n");
    }
    for (const std::string& path : left)
        Files::Delete(path);
}
}

RunRecord::RunRecord()
{
    try
    {
        KeepLastRuns();
    }
    catch (const FileError& error)
    {
        Log::Warning(Format("How the last run ended can't be told yet: {0}", error.what()));
    }
    s_mark = {};
    Copy(BootOfMachine(), s_mark.Boot);
    s_file = open(MarkPath().c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    const std::string room(sizeof s_mark + StackBytes, '\0');
    if (s_file >= 0)
        (void)!write(s_file, room.data(), room.size()); // taken now: a crash may come with a full disk
    SignOfLife(true, false);
    CatchCrashes();
}

RunRecord::~RunRecord()
{
    if (std::uncaught_exceptions() == 0)
        unlink(MarkPath().c_str());
}

void RunRecord::Fail(std::string_view why)
{
    Copy(why, s_mark.Why);
    Write();
}

void RunRecord::SignOfLife(bool isForeground, bool isHanging)
{
    if (s_isCrashing)
        return;
    s_mark.SeenMs = NowMs();
    s_mark.MemoryKb = Device::Memory().Used / 1024;
    s_mark.IsForeground = isForeground;
    s_mark.IsHanging = isHanging;
    Write();
}

std::vector<std::string> RunRecord::BadEnds(std::int64_t afterMs)
{
    std::vector<std::string> rows = ReadEnds();
    std::erase_if(rows, [&](const std::string& row) { return TimeOf(row) <= afterMs; });
    for (std::string& row : rows)
        std::ranges::replace(row, LineEnd, '\n');
    return rows;
}
}
