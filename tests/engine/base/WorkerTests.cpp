/*
 * Checks that blocking work runs off the main thread and that its answers come back there. Both
 * sides append to one story string, so its final text records the order of events. Finish goes on
 * until neither work nor answers are left, while Deliver runs only what was posted before it.
 */
#include "engine/base/Log.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Worker.h"

#include <gtest/gtest.h>

#include <future>
#include <stdexcept>
#include <string>
#include <thread>

using namespace Engine;

namespace
{

const std::thread::id mainThread = std::this_thread::get_id();

// The call itself starts the coroutine up to its first wait. The file name comes by value, so it
// lives in the frame after the caller's temporary is gone.
Task<> WriteAsync(Worker& worker, std::string& story, std::string file)
{
    try
    {
        // The copy of the name keeps the work valid when a scope ends this coroutine before the
        // worker gets to it.
        co_await worker.RunAsync(
            [&story, file]
            {
                EXPECT_NE(std::this_thread::get_id(), mainThread);
                story += file + ' ';
                if (file == "bad")
                    throw std::runtime_error("disk-full");
            });
        story += file + "-written ";
    }
    catch (const std::runtime_error& error)
    {
        story += error.what() + std::string(" ");
    }
    EXPECT_EQ(std::this_thread::get_id(), mainThread);
}

} // namespace

TEST(Worker, WorksInOrderAndAnswersOnTheMainThread)
{
    Worker worker;
    std::string story;
    const Task<> tasks[] = {WriteAsync(worker, story, "a"), WriteAsync(worker, story, "bad"),
                            WriteAsync(worker, story, "b")};
    worker.Finish();
    EXPECT_EQ(story, "a bad b a-written disk-full b-written ");
    for (const Task<>& task : tasks)
        EXPECT_TRUE(task.IsDone());
}

TEST(Worker, FinishWaitsForWorkThatFollowsFromWork)
{
    Worker worker;
    std::string story;
    const auto writeTwice = [](Worker& worker, std::string& story) -> Task<>
    {
        for (const char* file : {"a", "b"})
        {
            co_await WriteAsync(worker, story, file);
        }
    };
    const Task<> task = writeTwice(worker, story);
    // The work for b is queued only after the answer for a, so emptying the queue once would stop
    // at "a a-written ".
    worker.Finish();
    EXPECT_EQ(story, "a a-written b b-written ");
}

TEST(Worker, WorkIsDoneAndItsErrorLoggedWhenNobodyWaitsAnyMore)
{
    std::string logged;
    const LogSink sink([&](LogLevel, std::string_view text) { logged += text; });
    std::string story;
    {
        Worker worker;
        TaskScope scene;
        std::promise<void> sceneEnded;
        // This holds up the worker, so a and bad are still queued when the scene ends.
        scene.Start(worker.RunAsync([&] { sceneEnded.get_future().wait(); }));
        scene.Start(WriteAsync(worker, story, "a"));
        scene.Start(WriteAsync(worker, story, "bad"));
        scene.End();
        sceneEnded.set_value();
        worker.Finish();
        EXPECT_EQ(story, "a bad ");
        EXPECT_TRUE(logged.ends_with("disk-full")) << logged;

        // The scene is destroyed before the worker, so this work runs without an answer and
        // "at-exit-written" is missing below.
        scene.Start(WriteAsync(worker, story, "at-exit"));
    }
    EXPECT_EQ(story, "a bad at-exit ");
}

TEST(Worker, RunsWhatOtherThreadsPostInTheNextDelivery)
{
    Worker worker;
    std::string story;
    std::thread(
        [&]
        {
            worker.Post(
                [&]
                {
                    story += "a ";
                    // Posted during a delivery, this waits for the next one. The throw below must
                    // not stop b.
                    worker.Post([&] { story += "later "; });
                    throw std::runtime_error("ends only this action");
                });
            worker.Post([&] { story += "b "; });
        })
        .join();
    EXPECT_EQ(story, "");
    worker.Deliver();
    EXPECT_EQ(story, "a b ");
    worker.Deliver();
    EXPECT_EQ(story, "a b later ");
}
