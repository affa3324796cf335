#include "life/Fork.h"

#include <array>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <stdexcept>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Vorsk::Tests
{

namespace
{

std::string Tell(const std::function<std::string()>& work)
{
    try
    {
        return work();
    }
    catch (const std::exception& error)
    {
        return error.what();
    }
}

} // namespace

Fork::Fork(const std::function<std::string()>& work, int busySeconds)
{
    std::array<int, 2> pipe{};
    if (pipe2(pipe.data(), O_CLOEXEC) != 0 || (_process = fork()) < 0)
        throw std::runtime_error("Can't start a life");
    if (_process == 0)
    {
        // Whether it is busy for ever or waits for ever: others may need the machine too.
        const itimerval busy{.it_interval = {}, .it_value = {.tv_sec = busySeconds}};
        setitimer(ITIMER_PROF, &busy, nullptr);
        alarm(3 * 60 * 60);
        const std::string told = Tell(work);
        const bool isTold = write(pipe[1], told.data(), told.size()) >= 0;
        _exit(told.empty() && isTold ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    close(pipe[1]);
    _output = pipe[0];
}

std::string Fork::End(int status) const
{
    std::string told;
    std::array<char, 4096> part{};
    for (ssize_t size; (size = read(_output, part.data(), part.size())) > 0;)
        told.append(part.data(), static_cast<std::size_t>(size));
    close(_output);
    if (WIFSIGNALED(status))
    {
        const int signal = WTERMSIG(status);
        told += signal == SIGALRM || signal == SIGPROF ? "hangs" : strsignal(signal);
    }
    else if (told.empty() && status != 0)
        told = "ends early, as sanitizers let it; --tell shows their report";
    return told;
}

std::string Fork::Wait() const
{
    int status = 0;
    waitpid(_process, &status, 0);
    return End(status);
}

} // namespace Vorsk::Tests
