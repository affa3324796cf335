/*
 * Checks what standard error and the registered sinks get from a log entry. A LogSink hears
 * entries while it exists, so each test keeps one as a local and collects what the callback gets
 * in a variable that outlives it.
 */
#include "engine/base/Log.h"

#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

using namespace Engine;

TEST(Log, AnEntryIsOneLineAndSinksGetItAsItIs)
{
    std::string received;
    const LogSink sink([&](LogLevel level, std::string_view text)
                       { received += std::to_string(static_cast<int>(level)) + std::string(text); });
    testing::internal::CaptureStderr();
    Log(LogLevel::Warning, "a\nerror: b");
    Log(LogLevel::Exception, std::make_exception_ptr(std::runtime_error("c")));
    // The line break inside the text comes out as a backslash and an n, so "error: b" can't pass
    // for an entry of its own.
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: a\\nerror: b\nexception: c\n");
    EXPECT_EQ(received, "1a\nerror: b3c");
}

TEST(Log, SinksMayLogFailAndEndEachOther)
{
    std::string received;
    std::optional<LogSink> second;
    const LogSink first(
        [&](LogLevel, std::string_view text)
        {
            received += text;
            Log(LogLevel::Error, "from the sink");
            // The second sink goes while "a" is still being handed out, and must not hear even
            // that entry.
            second.reset();
            throw std::runtime_error("broken");
        });
    second.emplace([&](LogLevel, std::string_view) { received += "ended"; });
    Log(LogLevel::Information, "a");
    Log(LogLevel::Information, "b");
    EXPECT_EQ(received, "ab");
}

TEST(Log, ManyThreadsWriteWholeEntries)
{
    int received = 0;
    // The counter is a plain int, so the 4 * 500 entries add up to 2000 reliably only if calls of
    // the sink don't overlap.
    const LogSink sink([&](LogLevel, std::string_view) { ++received; });
    testing::internal::CaptureStderr();
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back(
                []
                {
                    for (int entry = 0; entry < 500; ++entry)
                        Log(LogLevel::Information, "text");
                });
    }
    std::string expected;
    for (int entry = 0; entry < 2000; ++entry)
        expected += "information: text\n";
    EXPECT_EQ(testing::internal::GetCapturedStderr(), expected);
    EXPECT_EQ(received, 2000);
}
