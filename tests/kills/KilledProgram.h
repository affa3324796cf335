#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace Vorsk::Tests
{

// A program that stands beside the test's own and tells what it does line by line, until it is killed.
class KilledProgram
{
public:
    KilledProgram(const std::string& name, std::vector<std::string> texts)
    {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
        texts.insert(texts.begin(), program);
        std::vector<char*> arguments;
        for (std::string& text : texts)
            arguments.push_back(text.data());
        arguments.push_back(nullptr);

        std::array<int, 2> pipe{};
        EXPECT_EQ(pipe2(pipe.data(), O_CLOEXEC), 0);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, pipe[1], STDOUT_FILENO);
        posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        EXPECT_EQ(posix_spawn(&_process, program.c_str(), &actions, nullptr, arguments.data(), environ), 0);
        posix_spawn_file_actions_destroy(&actions);
        close(pipe[1]);
        _output = fdopen(pipe[0], "r");
    }

    ~KilledProgram() { std::fclose(_output); }
    KilledProgram(const KilledProgram&) = delete;
    KilledProgram& operator=(const KilledProgram&) = delete;

    // An empty line is the end.
    std::string ReadLine()
    {
        std::array<char, 1000> line{};
        return std::fgets(line.data(), line.size(), _output) ? line.data() : "";
    }

    void Kill()
    {
        kill(_process, SIGKILL);
        int status = 0;
        waitpid(_process, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "ended by itself: " << status;
    }

private:
    pid_t _process = 0;
    std::FILE* _output = nullptr;
};

} // namespace Vorsk::Tests
