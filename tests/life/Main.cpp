/*
 * Runs simulated lives, each in a child process of its own, and tells which of them went wrong.
 * The steps of a life are planned from its seed and the options, and the child hands back a text
 * that is empty after a good life. The main loop keeps up to AtOnce children going and takes each
 * as it ends. For a single life without scenes, the fault is then narrowed down by running shorter
 * and shorter plans, and the shortest is run once more for its report.
 */
#include "engine/base/ParseNumber.h"
#include "life/Audit.h"
#include "life/Fork.h"
#include "life/Life.h"
#include "life/LifeByTouch.h"
#include "life/LifePlan.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <iostream>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

using namespace Vorsk::Tests;

namespace
{

using Steps = std::vector<LifeStep>;

struct Options
{
    std::uint32_t Seed = 1;
    std::uint32_t Lives = 1;
    int Days = 60;
    // A name counts wherever it occurs in this text, so any separator will do.
    std::string Without; // names of deeds, and of the server's habits
    bool HasScenes = false;
    bool Tells = false; // the log, the steps and the calls of the shortest life that goes wrong
    // The system may answer 0 when it doesn't know. At least one is needed, or the loop in main
    // would wait for children it never began.
    unsigned AtOnce = std::max(std::thread::hardware_concurrency(), 1u);
};

Dialect DialectOf(std::uint32_t seed, const Options& options)
{
    std::set<Habit> habits = DrawHabits(seed);
    std::erase_if(habits, [&](Habit habit)
                  { return options.Without.find(Engine::EnumName(habit)) != std::string::npos; });
    return Dialect(std::move(habits));
}

std::string LiveByTouch(std::uint32_t seed, const Steps& steps, const Options& options)
{
    LifeByTouch life(seed, DialectOf(seed, options));
    // Names the step under way, so that an exception can be told together with where it happened.
    std::string last;
    try
    {
        for (const LifeStep& step : steps)
        {
            last = ToString(step);
            if (options.Tells)
                std::cerr << "--- " << last << std::endl;
            life.Do(step);
        }
        last = "at the end";
        life.Settle();
        return "";
    }
    catch (const std::exception& error)
    {
        return last + ". " + error.what();
    }
}

// What was wrong; empty after a good life.
std::string Live(std::uint32_t seed, const Steps& steps, const Options& options)
{
    // Silences only the child that lives this life; the parent keeps its error stream.
    if (!options.Tells)
        dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
    if (options.HasScenes)
        return LiveByTouch(seed, steps, options);
    Life life(seed, DialectOf(seed, options));
    life.Server().Tells = options.Tells;
    for (const LifeStep& step : steps)
    {
        if (options.Tells)
            std::cerr << "--- " << ToString(step) << std::endl;
        life.Do(step);
    }
    life.Settle();
    if (options.Tells)
        std::cerr << Tell(life);
    return Audit(life);
}

// None can take the others with it.
Fork Begin(std::uint32_t seed, const Steps& steps, const Options& options)
{
    // The function holds seed, steps and options by reference, so it may only be called while the
    // caller's still exist.
    return {[&] { return Live(seed, steps, options); }, options.HasScenes ? 900 : 300};
}

// The order matters: a plan for scenes is shortened before the deeds of others are added, and the
// unwanted ones are taken out last, so that added deeds are dropped as well.
Steps Plan(std::uint32_t seed, const Options& options)
{
    Steps steps = LifePlan::Make(seed, options.Days);
    if (options.HasScenes)
        steps = LifeByTouch::Shorten(steps);
    steps = LifePlan::WithOthers(seed, steps);
    std::erase_if(steps, [&](const LifeStep& step)
                  { return options.Without.find(Engine::EnumName(step.Deed)) != std::string::npos; });
    // Kill is no deed of its own but a mark on other steps, so the steps stay and only the mark
    // goes.
    if (options.Without.find("Kill") != std::string::npos)
        for (LifeStep& step : steps)
            step.DiesAfter.reset();
    return steps;
}

// Its first line without the numbers.
std::string KindOf(const std::string& fault)
{
    // A shorter life often fails with other amounts: "12 gifts, not 13" and "2 gifts, not 3" are
    // the same kind.
    std::string kind = fault.substr(0, fault.find('\n'));
    std::erase_if(kind, [](char letter) { return letter >= '0' && letter <= '9'; });
    return kind;
}

// Leaves out whatever the fault doesn't need.
Steps Shrink(std::uint32_t seed, const std::string& fault, Steps steps, const Options& options)
{
    // Tries to leave out blocks of half the steps, then a quarter, down to single ones: 4, 2 and 1
    // for a plan of 8. Every try is a whole life in a child, and a block stays out only if the
    // same kind of fault still appears.
    for (std::size_t size = steps.size() / 2; size > 0; size /= 2)
        for (std::size_t begin = 0; begin < steps.size();)
        {
            Steps fewer = steps;
            fewer.erase(fewer.begin() + static_cast<std::ptrdiff_t>(begin),
                        fewer.begin() + static_cast<std::ptrdiff_t>(std::min(begin + size, steps.size())));
            if (KindOf(Begin(seed, fewer, options).Wait()) != KindOf(fault))
                begin += size;
            else
                steps = std::move(fewer);
        }
    return steps;
}

void Report(std::uint32_t seed, const std::string& fault, const Options& options)
{
    std::cout << "life " << seed << " (" << DialectOf(seed, options).Name() << "): " << fault << std::endl;
    if (options.Lives > 1 || options.HasScenes)
        return;
    // The tries stay quiet, and only the last run below tells what was asked for.
    Options silent = options;
    silent.Tells = false;
    const Steps steps = Shrink(seed, fault, Plan(seed, options), silent);
    std::cout << "with no more than this:\n";
    for (const LifeStep& step : steps)
        std::cout << "    " << ToString(step) << "\n";
    std::cout << Begin(seed, steps, options).Wait() << std::endl;
}

Options Read(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i)
    {
        const std::string_view name = arguments[i];
        if (name == "--tell")
        {
            options.Tells = true;
            continue;
        }
        if (name == "--scenes")
        {
            options.HasScenes = true;
            continue;
        }
        // A missing value becomes empty, which is no number, so a numeric option at the end of the
        // line leads to the usage text.
        const std::string value = i + 1 < count ? arguments[++i] : "";
        if (name == "--without")
        {
            options.Without = value;
            continue;
        }
        const auto number = Engine::ParseNumber<std::uint32_t>(value);
        if (name == "--seed" && number)
            options.Seed = *number;
        else if (name == "--lives" && number)
            options.Lives = *number;
        else if (name == "--at-once" && number)
            options.AtOnce = *number;
        else if (name == "--days" && number)
            options.Days = static_cast<int>(*number);
        else
        {
            std::cout << "life [--scenes] [--seed N] [--lives COUNT] [--days 60] [--at-once COUNT] "
                         "[--without Kill,SetClock,HasNulls] [--tell]\n";
            std::exit(EXIT_FAILURE);
        }
    }
    return options;
}

} // namespace

// Players live with the game for weeks: one seed, the same life again. What is wrong with a single one is
// told with the few steps that lead to it.
int main(int count, char** arguments)
{
    const Options options = Read(count, arguments);
    if (std::filesystem::exists("/dev/shm"))
        setenv("TMPDIR", "/dev/shm", 0);     // nothing has to outlive the machine
    setenv("SSL_CERT_FILE", "/dev/null", 1); // nobody is called, so nobody has to be trusted
    std::map<pid_t, std::pair<std::uint32_t, Fork>> running;
    std::uint32_t faults = 0;
    for (std::uint32_t begun = 0; begun < options.Lives || !running.empty();)
    {
        // Fills the free places first and waits only when all are taken or no life is left to
        // begin.
        if (begun < options.Lives && running.size() < options.AtOnce)
        {
            // With seed 7 and three lives these are 7, 8 and 9, so a faulty one can be run again
            // by its own seed.
            const std::uint32_t seed = options.Seed + begun++;
            const Fork life = Begin(seed, Plan(seed, options), options);
            running.emplace(life.Id(), std::pair(seed, life));
            continue;
        }
        int status = 0;
        // Takes whichever child ends first, so faults are reported in the order of ending. The
        // process id leads back to the seed.
        const auto ended = running.extract(wait(&status));
        const auto& [seed, life] = ended.mapped();
        const std::string fault = life.End(status);
        if (fault.empty())
            continue;
        ++faults;
        Report(seed, fault, options);
    }
    std::cout << options.Lives - faults << " of " << options.Lives << " lives went well" << std::endl;
    return faults == 0 ? EXIT_SUCCESS : EXIT_FAILURE;
}
