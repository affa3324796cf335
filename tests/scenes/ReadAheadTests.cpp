/*
 * Checks that files are read and sounds unpacked on a worker before a frame needs them. ReadAhead
 * is ticked once a frame; the tests decide when the worker gets on, and count what is built
 * meanwhile or look at what is ready afterwards. The last test takes FilesAhead alone and watches
 * it open several files at the same time.
 */
#include "engine/base/Sound.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/Template.h"
#include "engine/stage/sound/Sounds.h"
#include "scenes/FilesAhead.h"
#include "scenes/ReadAhead.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <fcntl.h>
#include <filesystem>
#include <future>
#include <string>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace Vorsk::Shared
{

// The frame that plays a sound first has no time to read it.
TEST(ReadingAhead, UnpacksSoundsBeforeTheyAreHeard)
{
    const Engine::TemporaryFolder content;
    const auto file = content / "sounds/match_3_b.ogg";
    std::filesystem::create_directory(file.parent_path());
    std::filesystem::copy(Engine::ContentFolder() / "sounds/match_3_b.ogg", file);
    Engine::Assets assets;
    assets.SetLoader<Engine::Template>([](const std::string&) { return nullptr; }, nullptr);
    Engine::AddSounds(assets, content / "");
    Engine::Worker worker;
    ReadAhead reading(assets, worker, content / "");
    for (int frame = 0; frame < 20; ++frame)
    {
        reading.Tick();
        // Waits for the work of this frame, so the outcome doesn't depend on how fast the machine
        // is.
        worker.Finish();
    }
    // With the file gone, the samples can only come from what was unpacked before.
    std::filesystem::remove(file);
    EXPECT_GT(std::ranges::max(assets.Get<Engine::SoundClip>("match_3_b")->Packed->Samples()), 1000);
}

// Nor has any frame the time to wait for a slow disk.
TEST(ReadingAhead, BuildsNothingFromFilesThatAreStillToBeRead)
{
    Engine::Assets assets;
    int built = 0;
    assets.SetLoader<Engine::Template>(
        [&](const std::string&)
        {
            ++built;
            return nullptr;
        },
        nullptr);
    // Declared before the worker, so it outlives the job that waits for it.
    std::promise<void> disk;
    Engine::Worker worker;
    const Engine::Task<> busy = worker.RunAsync([&] { disk.get_future().wait(); });
    const Engine::TemporaryFolder content;
    ReadAhead reading(assets, worker, content / "");
    const auto pass = [&](int frames)
    {
        for (; frames > 0; --frames)
        {
            // Finish has to wait until the disk has answered, as the blocked job would hold it up;
            // Deliver lets the frames go on.
            worker.Deliver();
            reading.Tick();
        }
    };
    pass(20);
    EXPECT_EQ(built, 0);
    disk.set_value();
    worker.Finish();
    pass(20);
    EXPECT_GT(built, 0);
}

TEST(ReadingAhead, GoesOnAfterWhatCannotBeRead)
{
    const Engine::TemporaryFolder content;
    std::filesystem::create_directory(content / "home");
    // The link points to itself, so opening it fails, and the building must start all the same.
    std::filesystem::create_symlink("loop", content / "home/loop");
    Engine::Assets assets;
    bool isBuilding = false;
    assets.SetLoader<Engine::Template>(
        [&](const std::string&)
        {
            isBuilding = true;
            return nullptr;
        },
        nullptr);
    Engine::Worker worker;
    ReadAhead reading(assets, worker, content / "");
    worker.Finish();
    reading.Tick();
    EXPECT_TRUE(isBuilding);
}

// The files are pipes, whose readers wait until all of them have one.
TEST(ReadingAhead, AsksASlowDiskForManyFilesAtATime)
{
    const Engine::TemporaryFolder content;
    std::filesystem::create_directory(content / "home");
    const std::vector<std::filesystem::path> paths{content / "home/a", content / "home/b",
                                                   content / "home/c"};
    for (const auto& path : paths)
        ASSERT_EQ(mkfifo(path.c_str(), 0600), 0);
    const FilesAhead files(content / "", {"home"});
    std::vector<int> pipes;
    for (const auto& path : paths)
    {
        int pipe = -1;
        // Opening a pipe for writing without blocking fails until it has a reader. The write ends
        // stay open meanwhile, so no reader comes to an end: if the files were read one by one,
        // the first would never finish and this loop would wait for the second for ever.
        while ((pipe = open(path.c_str(), O_WRONLY | O_NONBLOCK)) < 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        pipes.push_back(pipe);
    }
    // Closing gives each reader its end of file, so that the reading can finish.
    for (const int pipe : pipes)
        close(pipe);
    files.Reading().wait();
}

} // namespace Vorsk::Shared
