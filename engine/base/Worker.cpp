/*
 * Runs jobs one at a time on a background thread and brings their ends back to whoever calls
 * Deliver. RunAsync queues a job in _jobs, Run executes it and moves it to _deliveries, and
 * Deliver completes the waiting task; Post puts an action there directly. One mutex guards both
 * queues and _isEnding.
 */
#include "engine/base/Worker.h"

#include "engine/base/Log.h"

#include <utility>

namespace Engine
{

Worker::Worker()
    : _thread([this] { Run(); })
{
}

Worker::~Worker()
{
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _changed.notify_all();
    _thread.join();
    // The thread has been joined, so the list needs no lock.
    for (const Job& job : _deliveries)
        if (job.Error)
            ReportUnobserved(job.Error);
}

Task<> Worker::RunAsync(std::function<void()> work)
{
    // Only this task's frame owns the Completion. The job holds it weakly, so Deliver finds
    // nothing to complete once the task is gone.
    const auto done = std::make_shared<Completion<>>();
    {
        const std::lock_guard lock(_mutex);
        _jobs.push_back({std::move(work), done, nullptr});
    }
    _changed.notify_all();
    co_await *done;
}

void Worker::Post(std::function<void()> action)
{
    const std::lock_guard lock(_mutex);
    _deliveries.push_back({std::move(action), {}, nullptr});
}

void Worker::Deliver()
{
    // Swapped out so that actions run without the lock and may call Post; what they post waits for
    // the next Deliver.
    std::vector<Job> deliveries;
    {
        const std::lock_guard lock(_mutex);
        deliveries.swap(_deliveries);
    }
    for (const Job& job : deliveries)
    {
        try
        {
            // Run clears the Work of a finished job, so only posted actions still have one.
            if (job.Work)
                job.Work();
            else if (const auto done = job.Done.lock())
                job.Error ? done->Fail(job.Error) : done->Complete();
            else if (job.Error)
                ReportUnobserved(job.Error);
        }
        catch (...)
        {
            Log(LogLevel::Exception, std::current_exception());
        }
    }
}

void Worker::Finish()
{
    for (;;)
    {
        {
            std::unique_lock lock(_mutex);
            // A job leaves _jobs only once it is in _deliveries, so an empty queue means that none
            // is still at work.
            _changed.wait(lock, [this] { return _jobs.empty(); });
            if (_deliveries.empty())
                return;
        }
        Deliver();
    }
}

void Worker::Run()
{
    std::unique_lock lock(_mutex);
    for (;;)
    {
        _changed.wait(lock, [this] { return _isEnding || !_jobs.empty(); });
        // Reached only when ending with nothing left, so queued jobs still run after _isEnding is
        // set.
        if (_jobs.empty())
            return;
        // The reference holds while unlocked: push_back on a deque moves no elements, and only
        // this thread removes them.
        Job& job = _jobs.front();
        lock.unlock();
        try
        {
            job.Work();
        }
        catch (...)
        {
            job.Error = std::current_exception();
        }
        job.Work = nullptr;
        lock.lock();
        _deliveries.push_back(std::move(job));
        _jobs.pop_front();
        _changed.notify_all();
    }
}

} // namespace Engine
