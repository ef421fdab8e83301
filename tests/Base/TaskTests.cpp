/*
 * Tests the coroutine tasks, the gate, the main-thread queue, events and the repeater. A
 * TaskSource stands for pending work: Complete resumes whoever waits before it returns, so most
 * tests need no threads and can check the outcome on the next line.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "Base/Event.h"
#include "Base/Log.h"
#include "Base/Repeater.h"
#include "Base/Task.h"

using namespace Tornik;

namespace
{
// Takes the task by value, so the copy lives in the coroutine's frame; a reference to the caller's
// temporary could dangle once the coroutine is suspended.
Task<int> Doubled(Task<int> from)
{
    co_return 2 * co_await from;
}
Task<> Failing(TaskSource<> after)
{
    co_await after.GetTask();
    throw InvalidOperationError("no");
}
}

TEST(Task, GoesOnAtOnceWhenTheResultIsThere)
{
    const TaskSource<int> source;
    const auto early = Doubled(source.GetTask());
    EXPECT_FALSE(early.IsDone());
    EXPECT_TRUE(source.Complete(21));
    EXPECT_FALSE(source.Complete(22));
    EXPECT_EQ(early.Result(), 42);
    EXPECT_EQ(Doubled(source.GetTask()).Result(), 42);
}

TEST(Task, HandsItsErrorToEveryoneWhoAwaits)
{
    const TaskSource<> start;
    const auto failing = Failing(start);
    const auto waiting = [](Task<> task) -> Task<bool>
    {
        try
        {
            co_await task;
        }
        catch (const InvalidOperationError&)
        {
            co_return true;
        }
        co_return false;
    };
    const auto first = waiting(failing);
    const auto second = waiting(failing);
    // Both waiters hang on one task, so a single completion throws once and must reach both catch
    // blocks.
    start.Complete();
    EXPECT_TRUE(first.Result());
    EXPECT_TRUE(second.Result());
}

TEST(Task, LogsAnErrorThatNobodyAwaits)
{
    // The count is shared by the whole process, so only the difference says something.
    const int before = Log::ErrorCount();
    TaskSource<> start;
    Failing(start).Forget();
    start.Complete();
    start = {};
    EXPECT_EQ(Log::ErrorCount(), before + 1);
}

TEST(Task, GoesWithWhatItWaitedFor)
{
    auto alive = std::make_shared<int>(1);
    const std::weak_ptr<int> watch = alive;
    {
        const TaskSource<> never;
        // The lambda is gone at the end of the statement, so the coroutine gets all it needs as
        // parameters, not captures. It then owns the only shared_ptr, and watch expires when its
        // frame is destroyed along with the source.
        [](Task<> task, std::shared_ptr<int>) -> Task<> { co_await task; }(never.GetTask(), std::move(alive)).Forget();
        EXPECT_FALSE(watch.expired());
    }
    EXPECT_TRUE(watch.expired());
}

TEST(TaskGate, LetsOneInAtATimeInOrder)
{
    TaskGate gate;
    std::string order;
    const auto enter = [&](char name, TaskSource<> until) -> Task<>
    {
        // The turn is held until the coroutine ends, so completing a lets b in, which adds its
        // letter at once.
        const auto turn = co_await gate.Enter();
        order += name;
        co_await until.GetTask();
    };
    const TaskSource<> a, b, c;
    enter('a', a).Forget();
    enter('b', b).Forget();
    enter('c', c).Forget();
    EXPECT_EQ(order, "a");
    a.Complete();
    EXPECT_EQ(order, "ab");
    b.Complete();
    c.Complete();
    // c is already complete, so this one enters, runs through and leaves within the call.
    enter('d', c).Forget();
    EXPECT_EQ(order, "abcd");
}

TEST(MainThread, RunsWhatOtherThreadsPost)
{
    std::string order;
    std::thread([&] { MainThread::Post([&] { order += "1"; }); }).join();
    MainThread::Post([] { throw InvalidOperationError("one piece fails"); });
    MainThread::Post(
        [&]
        {
            order += "2";
            // Posted during a run, so it waits for the next one: first "12", then "123".
            MainThread::Post([&] { order += "3"; });
        });
    MainThread::RunPosted();
    EXPECT_EQ(order, "12");
    MainThread::RunPosted();
    EXPECT_EQ(order, "123");
}

TEST(Event, LetsHandlersComeAndGoWhileItIsRaised)
{
    Event<int> event;
    std::string calls;
    Subscription second;
    Subscription late;
    auto first = event.Subscribe(
        [&](int)
        {
            calls += "1";
            // Ends the second handler before its turn, so it is skipped; the one added here is
            // first called by the next raise.
            second.End();
            late = event.Subscribe([&](int) { calls += "3"; });
        });
    second = event.Subscribe([&](int) { calls += "2"; });
    event(0);
    EXPECT_EQ(calls, "1");
    first.End();
    event(0);
    EXPECT_EQ(calls, "13");
}

TEST(Event, MayGoWhileItIsRaised)
{
    auto event = std::make_unique<Event<>>();
    auto first = event->Subscribe([&] { event.reset(); });
    bool wasCalled = false;
    auto second = event->Subscribe([&] { wasCalled = true; });
    (*event)();
    EXPECT_TRUE(wasCalled);
}

TEST(Event, LetsGoOfEndedHandlersThoughItIsNeverRaised)
{
    Event<> event;
    const auto held = std::make_shared<int>();
    for (int i = 0; i < 10; ++i)
        event.Subscribe([held] {}).End();
    // One count is held itself, so at most one of the ten ended handlers may still be stored.
    EXPECT_LE(held.use_count(), 2);
}

TEST(Repeater, EndsAloneWithWorkThatFails)
{
    std::atomic<int> failures = 0;
    std::atomic<int> rounds = 0;
    std::atomic<bool> isTold = false;
    const Subscription log = Log::Listen([&](Log::Level, const std::string& line)
                                         { isTold = isTold || line == "Broken has ended: no sensor"; });
    const Repeater broken("Broken", std::chrono::milliseconds(1),
                          [&]
                          {
                              ++failures;
                              throw Error("no sensor");
                          });
    const Repeater whole("Whole", std::chrono::milliseconds(1), [&] { ++rounds; });
    // The ten rounds of the other repeater give the broken one time to fail again if it went on.
    while (rounds < 10 || !isTold)
        std::this_thread::yield();
    EXPECT_EQ(failures, 1);
}
