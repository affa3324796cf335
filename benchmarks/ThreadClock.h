#pragma once

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <ctime>
#include <vector>

// The time that this thread has worked, whatever else the machine does.
struct ThreadClock
{
    using duration = std::chrono::nanoseconds;
    using time_point = duration;

    static time_point now()
    {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
    }

    static double Milliseconds(duration time)
    {
        return std::chrono::duration<double, std::milli>(time).count();
    }
};

// The frames of runs that are all the same. Each counts as in its quickest run, so that no busy machine
// shows.
class QuickestFrames
{
public:
    void Add(const std::vector<ThreadClock::duration>& run)
    {
        _frames.resize(std::max(_frames.size(), run.size()), ThreadClock::duration::max());
        for (std::size_t frame = 0; frame < run.size(); ++frame)
            _frames[frame] = std::min(_frames[frame], run[frame]);
    }
    double SlowestMilliseconds() const { return ThreadClock::Milliseconds(std::ranges::max(_frames)); }

private:
    std::vector<ThreadClock::duration> _frames;
};
