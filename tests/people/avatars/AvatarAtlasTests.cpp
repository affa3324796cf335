/*
 * Exercises how an atlas of avatar pictures hands out its slots, and how its index and picture
 * pass from one provider to the next. Time and background work move only when a test steps the
 * clock or finishes the worker, so it is known what can be written and when. The tests that reload
 * let a first provider go and build a second one over the same store and folder, then look at what
 * it has read.
 */
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "people/avatars/AvatarAtlasProvider.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <string>

namespace Vorsk::Shared
{

namespace
{

using namespace std::chrono_literals;

class AvatarAtlases : public testing::Test
{
protected:
    AvatarAtlases() { Engine::SetUserDataFolder(folder / ""); }

    void Finish()
    {
        // Takes 400 ms in all. The worker finishes after each step, so work that one step sets off
        // is done before the clock moves on.
        for (int step = 0; step < 4; ++step)
        {
            clock.Step(100ms);
            worker.Finish();
        }
    }

    // Declared first and so destroyed last, after the worker and the store that may still use its
    // files.
    Engine::TemporaryFolder folder;
    Engine::Worker worker;
    Engine::FrameClock clock;
    PureJsonDataStore<AvatarAtlas> index{worker, "avatar_atlas"};
};

} // namespace

TEST_F(AvatarAtlases, ReuseTheOldestSlots)
{
    AvatarAtlasProvider atlas(index, worker, clock);
    for (int user = 0; user < AvatarAtlasProvider::MaxAtlasAvatars; ++user)
        EXPECT_EQ(atlas.NextIndex(100 + user), user);
    // The atlas is full now, so user 7 gets slot 0, which user 100 held, and user 8 gets slot 1
    // from user 101.
    EXPECT_EQ(atlas.NextIndex(7), 0);
    EXPECT_EQ(atlas.NextIndex(8), 1);
    EXPECT_EQ(atlas.Metadata.entries[1], 8);
    atlas.DeleteAtlas();
    // Deleting also resets the order of reuse: without that, the next slot would be 2.
    EXPECT_EQ(atlas.NextIndex(9), 0);
}

TEST_F(AvatarAtlases, OutliveTheRun)
{
    {
        AvatarAtlasProvider atlas(index, worker, clock);
        const Engine::Task<> loading = atlas.LoadAsync();
        worker.Finish();
        atlas.NextIndex(5);
        atlas.SaveAtlas();
        atlas.Atlas->Change()[0] = {1, 2, 3, 255}; // in time for the same write
        atlas.SaveAtlas();
        Finish();
    }
    AvatarAtlasProvider next(index, worker, clock);
    const Engine::Task<> loading = next.LoadAsync();
    worker.Finish();
    EXPECT_EQ(next.Metadata.entries, std::vector<std::int64_t>{5});
    EXPECT_EQ(next.Atlas->Pixels()[0], (Engine::Pixel{1, 2, 3, 255}));
}

TEST_F(AvatarAtlases, KeepWhatIsDrawnWhileTheyAreWritten)
{
    {
        AvatarAtlasProvider atlas(index, worker, clock);
        const Engine::Task<> loading = atlas.LoadAsync();
        worker.Finish();
        atlas.NextIndex(5);
        atlas.SaveAtlas();
        // Time passes but the worker isn't finished, so the picture below changes after the first
        // save has begun and before its work is known to be done.
        clock.Step(256ms);
        atlas.NextIndex(6);
        atlas.Atlas->Change()[0] = {1, 2, 3, 255};
        atlas.SaveAtlas();
        Finish();
    }
    AvatarAtlasProvider next(index, worker, clock);
    const Engine::Task<> loading = next.LoadAsync();
    worker.Finish();
    EXPECT_EQ(next.Metadata.entries, (std::vector<std::int64_t>{5, 6}));
    EXPECT_EQ(next.Atlas->Pixels()[0], (Engine::Pixel{1, 2, 3, 255}));
}

TEST_F(AvatarAtlases, StartAfreshWithoutTheirPicture)
{
    for (const std::string picture : {"", "no picture"})
    {
        // The index names user 5 although no readable picture goes with it. Loading must then drop
        // the entry and still provide an atlas of full size.
        const Engine::Task<> saving = index.Save({.entries = {5}});
        worker.Finish();
        if (!picture.empty())
            Engine::WriteFileSafely(folder / "avatar_atlas.png", picture);
        AvatarAtlasProvider atlas(index, worker, clock);
        const Engine::Task<> loading = atlas.LoadAsync();
        worker.Finish();
        EXPECT_TRUE(atlas.Metadata.entries.empty());
        EXPECT_EQ(atlas.Atlas->Width(), AvatarAtlasProvider::AtlasSize);
    }
}

} // namespace Vorsk::Shared
