#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"

#include <condition_variable>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace Engine
{

// The way from the main thread to the background and back. Work that would hold up a frame, such as writing a
// file, runs one after the other on a thread of its own.
class Worker
{
public:
    Worker();
    // Finishes all work that it was given. Nobody is resumed any more.
    ~Worker();
    Worker(const Worker&) = delete;
    Worker& operator=(const Worker&) = delete;

    // The work is done even when nobody waits for it any more. The task ends, or fails with the work's error,
    // in a later Deliver.
    Task<> RunAsync(std::function<void()> work);

    // From any thread: runs something on the main thread, in the next Deliver.
    void Post(std::function<void()> action);

    // The frame loop calls this once a frame, on the main thread.
    void Deliver();

    // Waits until all work is done, and delivers. For tests, and before the application sleeps.
    void Finish();

private:
    struct Job
    {
        std::function<void()> Work;
        std::weak_ptr<Completion<>> Done;
        std::exception_ptr Error;
    };

    void Run();

    std::mutex _mutex;
    std::condition_variable _changed;
    std::deque<Job> _jobs; // the first one is at work
    std::vector<Job> _deliveries;
    bool _isEnding = false;
    std::thread _thread;
};

} // namespace Engine
