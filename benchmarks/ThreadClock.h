#pragma once

#include <chrono>
#include <ctime>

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
